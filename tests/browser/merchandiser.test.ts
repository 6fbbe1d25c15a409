/*
 * Follows one client order across two people: the merchandiser binds its sizes to a style and
 * makes a plan of it, then the manager starts the plan and downloads its sheet. Each has a phone
 * of his own on the same server, so the second sees only what the first has really saved. The
 * quantity of 40 is the thread: order, new plan and the manager's home must all show it.
 */
import {expect, test} from 'vitest'
import {startApp} from './app'
import {handsOn} from './hands'

const app = await startApp()
const [merchandiser, manager] = ['13800000007', '13800000002']

test("a client's order is matched with a style and becomes a plan, which the manager starts and hands on", async () => {
  const phone = await app.newPhone()
  const {page} = phone
  const {press, tab, title, sheet, shows, behind, text} = handsOn(phone)
  await app.signIn(phone, merchandiser)
  await tab('工作台')
  await press('款式订单')

  // What the client calls by his own names is one of ours.
  await press(/存在未绑定的款式订单/)
  await title('绑定款号')
  // Each size is bound on its own. A bound one leaves the list, and that is waited for before the
  // next is looked up.
  for (const size of ['130', '120', '110']) {
    await text(new RegExp(`尺码：${size}`)).click()
    await title('选择款式')
    await text('TZ7601').click()
    await sheet('选择规格')
    const choose = (name: string) => page.getByRole('dialog').last().getByText(name, {exact: true}).click()
    await choose('姜黄')
    await choose(size)
    await press('确认选择')
    await page.getByText(new RegExp(`尺码：${size}`)).waitFor({state: 'detached'})
  }
  await press('返回')
  await shows(['TZ7601', '待下单'], 40)

  await press('TZ7601')
  await title('款式订单详情')
  await press('童趣小屋')
  await press('确认生成计划单')
  await title('新增生产计划单')
  await shows(['合计'], 40)
  await press('保存')
  await title('款式订单详情')
  await page.getByText('暂无数据').last().waitFor()
  await press('返回')
  // Once planned, the order must no longer stand in the list.
  await expect.poll(() => behind('TZ7601')).toBeUndefined()

  // The manager finds it among the plans, starts it and shares its sheet.
  const other = await app.newPhone()
  const hands = handsOn(other)
  await app.signIn(other, manager)
  await hands.tab('首页')
  await hands.shows(['TZ7601 童装连帽卫衣', '下单'], 40)
  await hands.press('查看更多')
  await hands.title('生产计划列表')
  await other.page.getByRole('button', {name: '生效', exact: true}).first().click()
  await hands.confirm()
  await other.page.getByRole('button', {name: '更多', exact: true}).first().click()
  await other.page.getByRole('menuitem', {name: '计划单'}).click()
  // The wait begins before the press, as a download that starts sooner would be missed.
  const shared = other.page.waitForEvent('download')
  await hands.press('分享')
  expect((await shared).suggestedFilename()).toMatch(/^生产单SC\d+\.pdf$/)
  expect([...phone.errors, ...other.errors]).toEqual([])
})
