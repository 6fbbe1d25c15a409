/*
 * Drives the app in browser pages through first start, sign-in, sign-out, reload and going back.
 * Two servers start while the file loads: an unseeded one for the first test and a seeded one for
 * the tests after it, so what a test changes in the seeded house is still there for the next. A
 * test takes its own phone or phones, signs in and then goes from one visible text or role to the
 * next. The waits are checks as well, since a locator that never reaches its state throws and
 * fails the test.
 */
import {expect, test} from 'vitest'
import {permissionMap} from '@/core/permissionMap'
import {ownerMobile} from '../../server/house'
import {asOwner} from '../server/factory'
import {holdBack, type Phone, startApp} from './app'
import {repeat} from './hands'

const newFactory = await startApp({seed: false})
const factory = await startApp()

const openTab = ({page}: Phone, name: string) => page.getByRole('tab', {name}).click()

test('a new factory: from the first start to the workbench, and out again', async () => {
  const phone = await newFactory.newPhone()
  const {page, errors} = phone
  await newFactory.signIn(phone)

  await page.getByRole('radio', {name: '布料+毛纱'}).click()
  await page.getByRole('button', {name: '确定'}).click()
  await page.getByRole('alertdialog').getByRole('button', {name: '确定'}).click()

  await openTab(phone, '首页')
  await page.getByText('快捷功能').waitFor()
  await openTab(phone, '工作台')
  await page.getByPlaceholder('请输入名称搜索').fill('采购')
  await page.getByRole('button', {name: '辅料采购'}).waitFor()
  // The search keeps what contains the typed characters: 辅料采购 has 采购 in it and stays, 成衣库存 has not
  // and must leave the page.
  await page.getByRole('button', {name: '成衣库存'}).waitFor({state: 'detached'})
  // With 采购 still in the field the entry 客户, which is needed next, would stay filtered out.
  await page.getByPlaceholder('请输入名称搜索').fill('')

  // A screen has its address: reload and back do what they do on any page.
  await page.getByRole('button', {name: '客户', exact: true}).click()
  await page.getByRole('button', {name: '新增客户'}).waitFor()
  await page.reload()
  await page.getByRole('button', {name: '新增客户'}).waitFor()
  await page.goBack()
  await page.getByPlaceholder('请输入名称搜索').waitFor()

  // Opened again another day, the app does not ask who one is.
  const again = await page.context().newPage()
  // A second page of the same browser context shares its storage and cookies, so it must find the
  // tabs without signing in.
  await again.goto(newFactory.server.url)
  await again.getByRole('tab', {name: '我的'}).click()
  await again.getByRole('button', {name: '设置', exact: true}).click()
  await again.getByText('退出登录').click()
  await again.getByRole('alertdialog').getByRole('button', {name: '确定'}).click()
  await again.getByRole('button', {name: '发送验证码'}).waitFor()
  await expect.poll(() => again.getByRole('textbox', {name: '手机号'}).inputValue()).toContain('138')
  // Whoever comes next begins at home, not in the settings.
  await expect.poll(() => new URL(again.url()).pathname).toBe('/')
  await again.getByRole('button', {name: '上传日志'}).click()
  await again.getByRole('heading', {name: '上传日志'}).waitFor()
  await again.goBack()
  await again.getByRole('button', {name: '发送验证码'}).waitFor()
  expect(errors).toEqual([])
})

test('of two windows of one browser, the one that was signed out asks who it is, also when somebody else is in by then', async () => {
  const {books} = asOwner(factory.server.house)
  // Without a matching row the empty object keeps the destructuring from throwing, and roleIds is
  // undefined.
  const {roleIds} = books.where('staff', {authPhone: ownerMobile})[0] ?? {}
  const mobile = '13800000088'
  // The inner save runs first and yields the id. The change then gives that new person a number to
  // sign in with and the owner's roles, all without the screens.
  books.change('staff', books.save('staff', {mainBean: {name: '新人', staffType: 1}}).id, {authPhone: mobile, roleIds})

  const phone = await factory.newPhone({viewport: {width: 1280, height: 600}})
  const {page} = phone
  await factory.signIn(phone, mobile)
  await page.getByRole('tab', {name: '工作台'}).waitFor()
  await page.reload()
  await page.getByRole('tab', {name: '工作台'}).click()

  // A wheel beside the page turns it, too.
  const entry = page.getByRole('button', {name: '客户', exact: true})
  await entry.waitFor()
  const topOf = async () => (await entry.boundingBox())?.y ?? 0
  const before = await topOf()
  // At x = 8 of 1280 the pointer is at the left edge of the window, beside the page and not over
  // it.
  await page.mouse.move(8, 300)
  await page.mouse.wheel(0, 150)
  // A turn of 150 has to lift the entry by more than 100 pixels: from 400 it must come to lie
  // above 300. It is polled because scrolling goes on after the wheel call returns.
  await expect.poll(topOf).toBeLessThan(before - 100)

  const other = await page.context().newPage()
  await other.goto(factory.server.url)
  await other.getByRole('tab', {name: '我的'}).click()
  await other.getByRole('button', {name: '设置', exact: true}).click()
  await other.getByText('退出登录').click()
  await other.getByRole('alertdialog').getByRole('button', {name: '确定'}).click()
  // Signs in through the second window: the spread keeps the rest of the phone and puts the other
  // page in place of the first.
  await factory.signIn({...phone, page: other}, '13800000004', {stays: true})
  await other.getByRole('tab', {name: '工作台'}).waitFor()

  // The first window still shows the workbench of the user who was signed out. Its next press must
  // end at the sign-in and not go on under the account that the other window has now.
  await entry.click()
  await page.getByRole('alertdialog').getByRole('button', {name: '确定'}).click()
  await page.getByRole('button', {name: '发送验证码'}).waitFor()
})

test('while home waits for its figures the tabs can be used, also by a slow finger', async () => {
  const phone = await factory.newPhone()
  const {page} = phone
  await factory.signIn(phone, '13800000003')
  await page.getByRole('tab', {name: '工作台'}).waitFor()
  // Has to stand before the reload, or the request for the figures could be gone before anything
  // holds it.
  const answer = await holdBack(page, 'qz-fact-erp-inv-invRealTimeSum')
  await page.reload()
  await page.getByText('加载中').waitFor()
  // The delay is the time between pressing and letting go. If home replaced the tab within those
  // 700 ms, press and release would not meet the same element and the click would be lost.
  await page.getByRole('tab', {name: '工作台'}).click({delay: 700, timeout: 20_000})
  await page.getByPlaceholder('请输入名称搜索').waitFor()
  // It tells of home.
  await page.getByText('加载中').waitFor({state: 'detached'})
  // Only now may the held answer go on, so everything above was seen while it was still
  // outstanding.
  await answer('continue')
})

test('two roles see two apps, and a right that is taken away is gone at once', async () => {
  const {books} = asOwner(factory.server.house)
  const [role] = books.where('role', {name: '设计师'})
  // Writes the codes read at the start plus those passed in: from '1,2', grant('9') stores '1,2,9'
  // and grant() stores '1,2' again. Calling it with nothing therefore takes the added right away.
  const grant = (...codes: string[]) =>
    books.change('role', Number(role?.id), {funcCodes: [role?.funcCodes, ...codes].join(',')})
  grant(permissionMap.workbench.provider.client.add.id)

  const [owner, designer] = [await factory.newPhone(), await factory.newPhone()]
  await factory.signIn(owner, ownerMobile)
  await factory.signIn(designer, '13800000005')
  const tabs = async ({page}: Phone) => {
    // The dashboard has tabs of its own above the bar.
    const bar = page.getByRole('tablist').last().getByRole('tab')
    // Reading all texts does not wait and would give an empty list on a page that is still being
    // drawn.
    await bar.first().waitFor()
    return bar.allInnerTexts()
  }
  expect(await tabs(owner)).toEqual(['首页', '工作台', '看板', '统计', '我的'])
  expect(await tabs(designer)).toEqual(['首页', '工作台', '我的'])

  const button = ({page}: Phone, name: string) => page.getByRole('button', {name, exact: true})
  for (const phone of [owner, designer]) {
    await openTab(phone, '工作台')
    await button(phone, '客户').waitFor()
  }
  await button(owner, '供应商').waitFor()
  // A count does not wait either. It means something here because 客户 on the same workbench was
  // waited for in the loop above.
  expect(await button(designer, '供应商').count()).toBe(0)

  await button(designer, '客户').click()
  await button(designer, '新增客户').click()
  await designer.page.getByRole('textbox', {name: '客户名称'}).fill('锦程服饰')
  // The right goes while the form is open and filled in, so it is the saving that has to be
  // refused.
  grant()
  await button(designer, '保存').click()
  await designer.page.getByText('您没有此操作的权限，请联系管理员').waitFor()
  const dialog = designer.page.getByRole('alertdialog')
  // Names no button, which works only while the dialog has a single one: a click on a locator with
  // several matches throws.
  await dialog.getByRole('button').click()
  await dialog.waitFor({state: 'detached'})
  expect(await designer.page.getByRole('textbox', {name: '客户名称'}).inputValue()).toBe('锦程服饰')
  // The typed name is not saved, so going back first brings up a dialog that has to be confirmed.
  await designer.page.goBack()
  await dialog.getByRole('button', {name: '返回'}).click()
  await designer.page.getByText('杭州云裳服饰').waitFor()
  await expect.poll(() => button(designer, '新增客户').count()).toBe(0)
  expect([...owner.errors, ...designer.errors]).toEqual([])
})

test('who opens a link, and has to sign in for it, gets to where it leads', async () => {
  const phone = await factory.newPhone()
  await phone.page.goto(`${factory.server.url}/AboutScreen`)
  await factory.signIn(phone, '13800000007', {stays: true})
  await phone.page.getByRole('heading', {name: '关于我们'}).waitFor()
  expect(phone.errors).toEqual([])
})

test('the next user meets nothing of the last one by going back, and each back press does something', async () => {
  const phone = await factory.newPhone()
  const {page, errors} = phone
  // Screens opened earlier can stay in the document below the present one, so the last match is
  // the one on top.
  const button = (name: string) => page.getByRole('button', {name, exact: true}).last()
  const path = () => page.evaluate(() => location.pathname)
  await factory.signIn(phone, '13800000006')
  await openTab(phone, '工作台')
  await button('客户').click()
  await button('新增客户').click()
  await page.getByRole('textbox', {name: '客户名称'}).waitFor()

  // A reload finds the form again. What lies below it is there as well, and going back builds none of it anew.
  let starts = 0
  // Listens before the reload, so that the start it causes is counted. That one has to remain the
  // only one through all the steps back and forward: the count goes from 0 to 1 and stays there.
  page.on('request', request => {
    if (request.postData()?.includes('checkUpgrade')) starts++
  })
  await page.reload()
  await page.getByRole('textbox', {name: '客户名称'}).fill('新客户')
  await button('保存').click()
  await page.getByText('新客户').last().waitFor()
  await page.goBack()
  await page.getByPlaceholder('请输入名称搜索').waitFor()
  await page.goForward()
  await button('新增客户').waitFor()
  await page.goBack()
  await page.getByPlaceholder('请输入名称搜索').waitFor()
  await page.goBack()
  await page.getByText('快捷功能').waitFor()
  await expect.poll(() => starts).toBe(1)

  await openTab(phone, '我的')
  await button('设置').click()
  await page.getByText('退出登录').click()
  await page.getByRole('alertdialog').getByRole('button', {name: '确定'}).click()
  await button('发送验证码').waitFor()
  // As an old link or the browser's own memory would have it.
  await page.evaluate(() => history.replaceState(history.state, '', '/ClientListScreen'))
  await factory.signIn(phone, '13800000002', {stays: true})
  await openTab(phone, '工作台')
  // The address was set to the client list before this sign-in, and yet the tab has to lead to the
  // workbench's own path.
  await expect.poll(path).toBe('/tab/WorkbenchScreen')
  await button('工序管理').click()
  await page.getByText('选择常用的工序').waitFor()
  await page.goBack()
  await page.getByPlaceholder('请输入名称搜索').waitFor()
  await page.goBack()
  await page.getByText('快捷功能').waitFor()
  // Nothing of this user's lies further back: the browser leaves the app, and comes back to it.
  await page.goBack()
  await expect.poll(() => page.url()).toBe('about:blank')
  // The browser may still be busy with leaving.
  await repeat(async () => void (await page.goForward()))
  await page.getByRole('tab', {name: '我的'}).waitFor()
  await expect.poll(path).not.toContain('Client')
  expect(errors).toEqual([])
})
