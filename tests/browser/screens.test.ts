/*
 * Plays through what people do in the signed-in app: leaving a form, scrolling, dragging,
 * touching, and losing the network or the scripts on the way. The tests share one page unless they
 * need another device, another window or a broken start. Before each one that page goes back to
 * the tab 我的 and its errors are cleared. Records are put straight into the store through `books`
 * and stay for the tests after it, which is why each test uses names or amounts of its own.
 */
import {beforeEach, expect, test} from 'vitest'
import {asOwner} from '../server/factory'
import {openAt, startApp} from './app'
import {repeat} from './hands'

const app = await startApp()
const {books} = asOwner(app.server.house)

const phone = await app.newPhone()
const {page, errors} = phone
/**
 * Looked up anew at each use, so it means whichever dialog is topmost at that moment.
 */
const dialog = page.getByRole('alertdialog').last()

async function answer(name: string) {
  await dialog.getByRole('button', {name, exact: true}).click()
  // A dialog that is still closing would catch the next press.
  await dialog.waitFor({state: 'detached'})
}
/**
 * Screens below the open one stay in the page and may have a button of the same name; the last one
 * belongs to the topmost screen.
 */
const press = (name: string) => page.getByRole('button', {name, exact: true}).last().click()
const title = (name: string) => page.getByRole('heading', {name, exact: true}).waitFor()
const open = (path: string) => openAt(phone, path)
/** For requests from now on: those under way are still answered, or any of them could complain in between. */
const cutNetwork = () => page.route('**/api.do', route => route.abort())
/**
 * Takes away whatever was set for this pattern, even if the network was cut twice. Only calls of
 * the API are concerned: pages and scripts kept coming.
 */
const mendNetwork = () => page.unroute('**/api.do')

beforeEach(async () => {
  // Emptied in place, because the phone goes on writing to this same list.
  errors.length = 0
  // The page is blank only before the first test, so signing in happens once.
  if (page.url() === 'about:blank') await app.signIn(phone)
  else await open('/')
  await page.getByRole('tab', {name: '我的'}).click()
})

test('unsaved input is left only after a question, whichever way out is taken', async () => {
  // Functions, as each way is taken twice. The first two lead back to the list, where the next
  // round can begin; the last one leads home and so has to stand at the end.
  const ways: [leave: () => Promise<unknown>, leadsTo: string][] = [
    [() => press('返回'), '仓库设置'],
    [() => page.goBack(), '仓库设置'],
    [() => press('首页'), '我的'],
  ]
  await press('仓库设置')
  for (const [leave, leadsTo] of ways) {
    await press('新增仓库')
    const name = page.getByLabel('名称', {exact: true})
    await name.fill('三号仓')
    // The first time the question is refused and the input must still be there; the second time it
    // is confirmed and the form must go.
    await leave()
    await answer('取消')
    expect(await name.inputValue()).toBe('三号仓')
    await leave()
    await answer('返回')
    await name.waitFor({state: 'detached'})
    if (leadsTo !== '我的') await title(leadsTo)
  }
  await page.getByRole('tab', {name: '我的'}).waitFor()
  expect(errors).toEqual([])
})

test('the second tap of a double tap presses nothing on the screen that has just opened', async () => {
  await open('/InvManageScreen')
  const add = page.getByRole('button', {name: '新增仓库'})
  const {x = 0, y = 0, width = 0, height = 0} = (await add.boundingBox()) ?? {}
  const spot = [x + width / 2, y + height / 2]
  const pressedBy = ([x = 0, y = 0]: number[]) => document.elementFromPoint(x, y)?.closest('[role=button]')?.textContent
  // Not awaited yet: the observer has to be watching before the click. It looks at the spot in the
  // very change that brings the new form, sooner than a second tap could come.
  const atOnce = page.evaluate(
    ([x = 0, y = 0]) =>
      new Promise(resolve =>
        new MutationObserver((_changes, observer) => {
          if (!document.querySelector('[aria-label="名称"]')) return
          observer.disconnect()
          resolve(document.elementFromPoint(x, y)?.closest('[role=button]')?.textContent ?? 'nothing')
        }).observe(document, {childList: true, subtree: true}),
      ),
    spot,
  )
  await add.click()
  expect(await atOnce).toBe('nothing')
  // A little later 保存 does lie on this spot, so a second tap would have hit it if nothing held it
  // off.
  await expect.poll(() => page.evaluate(pressedBy, spot)).toBe('保存')
})

test('a page that fails is asked for again, and one that lost a row skips none', async () => {
  const trader = books.save('provider', {mainBean: {name: '锦绣纺织', typeId: 1}})
  const account = books.save('finAccount', {mainBean: {typeId: 0, name: '现金', acctNo: '1', money: 9000}})
  // The amounts run from ¥101.50 to ¥145.50 without repeating, so that an amount stands for one
  // row. The newest comes first.
  for (let i = 1; i <= 45; i++)
    books.save('providerPayBill', {
      mainBean: {traderId: trader.id, traderType: 2, acctId: account.id, totalMoney: 100.5 + i},
      details: [],
    })
  await open('/PayBillScreen')
  const amount = (money: number) => page.getByText(`¥${money}.50`, {exact: true})
  await amount(145).waitFor()

  // Whoever comes back from a record finds its row's actions, though the mouse hasn't left the row.
  await amount(144).click()
  await title('付款单详情')
  await page.goBack()
  // The second row: ¥145.50 is above it.
  const actions = page.getByRole('button', {name: '更多操作'}).nth(1)
  await repeat(async () => {
    // Going from one text to another in the same row gives the page a movement of the mouse
    // without leaving the row.
    for (const text of [amount(144), page.getByText('锦绣纺织').nth(1)]) await text.hover()
    expect(await actions.evaluate(button => getComputedStyle(button).opacity)).toBe('1')
  })
  await actions.click()
  await page.getByRole('menuitem', {name: '作废'}).click()
  await answer('确定')
  // The list has one row less than when its first page was read. The rest has moved up by one, so
  // going on at the old position would skip a row.
  await amount(144).waitFor({state: 'detached'})

  await cutNetwork()
  // Either of the two ends that a list can have; which one it was is compared afterwards.
  const end = page.getByText(/没有更多了|点此重试/)
  async function scrollToEnd() {
    const scroll = () => page.mouse.wheel(0, 600).then(() => end.count())
    await expect.poll(scroll).toBe(1)
    return end.innerText()
  }
  await page.mouse.move(180, 400)
  // Scrolls until the next page is asked for and fails, which the dialog tells.
  await expect.poll(() => page.mouse.wheel(0, 600).then(() => dialog.count())).toBe(1)
  await answer('确定')
  await mendNetwork()
  expect(await scrollToEnd()).toBe('加载失败，点此重试')
  await end.click()
  // The old message has to go first, or the next look at the end would find it again.
  await end.waitFor({state: 'detached'})
  expect(await scrollToEnd()).toBe('没有更多了')
  // Whoever opens a row while the list still moves finds it there again.
  await page.mouse.wheel(0, -60)
  // The third row from the bottom. Rows far from sight aren't drawn, so a list that had gone back
  // to its top wouldn't have it on return.
  await amount(103).click()
  await title('付款单详情')
  await page.waitForTimeout(200)
  await page.goBack()
  await title('付款单')
  await page.waitForTimeout(300)
  await amount(103).waitFor()
  // Rows far from sight aren't drawn: they are read on the way back to the top.
  const all = new Set<string>()
  async function readUpwards() {
    const amounts = await page.getByText(/^¥1\d\d\.50$/).allInnerTexts()
    // No amount may be drawn twice at a time. The set gathers what each stretch of the way shows.
    expect(new Set(amounts).size).toBe(amounts.length)
    for (const amount of amounts) all.add(amount)
    await page.mouse.wheel(0, -300)
    return all.size
  }
  // 45 payments less the cancelled one. Had a row been skipped between the pages, this would stop
  // at 43.
  await expect.poll(readUpwards).toBe(44)
})

test('a tablet shows the next page where the first one leaves room below it', async () => {
  for (let i = 1; i <= 30; i++) books.save('fabric', {mainBean: {code: `宽幅${i}`, name: '棉布', typeId: 1}})
  const tablet = await app.newPhone({viewport: {width: 768, height: 1024}})
  await app.signIn(tablet, '13800000005')
  await tablet.page.getByRole('tab', {name: '我的'}).click()
  await openAt(tablet, '/FabricInvScreen?type=choose')
  await tablet.page.getByText('宽幅30', {exact: true}).waitFor()
  // The 23rd row, counted from 宽幅30 at the top. It has to come although nobody scrolls.
  await tablet.page.getByText('宽幅8', {exact: true}).waitFor()
  await tablet.page.context().close()
})

/** Several may complain of the network: an address opens the home screen anew as well. */
const dismissAll = () =>
  expect
    .poll(async () => {
      // Zero is returned only by a look that found no dialog, so after closing one there is
      // another round. If a dialog goes away by itself meanwhile, the failed click is passed over.
      const open = await dialog.count()
      if (open) await dialog.getByRole('button').click({timeout: 1000}).catch(String)
      return open
    })
    .toBe(0)

test('without the network every screen says so; it works again, and nothing typed is lost', async () => {
  // Each path comes with a text that only its loaded rows can show.
  const lists: [path: string, shown: string][] = [
    ['/ClientListScreen', '杭州云裳服饰'],
    ['/DepartmentManageScreen', '裁床车间'],
    ['/InvManageScreen', '纱线仓'],
    ['/ProcessFlowManageScreen', '毛衫全流程'],
    ['/OverDueListScreen', '生产计划'],
    ['/ChooseSizeScreen', '童装码'],
    ['/SizeGroupDetailScreen', '3XL'],
  ]
  for (const [path, shown] of lists) {
    await cutNetwork()
    await open(path)
    // In place of its rows; the home screen below may complain, too.
    await page.getByText('网络不可用，请检查网络后重试').last().waitFor()
    await dismissAll()
    // Mended before 重试 is pressed, as that press has to bring the rows.
    await mendNetwork()
    await press('重试')
    await page.getByText(shown, {exact: true}).last().waitFor()
  }

  await open('/AddClientScreen')
  const name = page.getByRole('textbox', {name: '客户名称'})
  await name.fill('断网前输入的客户')
  const save = page.getByRole('button', {name: '保存', exact: true}).last()
  await cutNetwork()
  // A late complaint may cover the button, so the dialogs are cleared before each try. Once a
  // press has gone through, its own failure must show up in a dialog.
  await repeat(async () => {
    await dismissAll()
    await save.click({timeout: 500})
  })
  await dialog.waitFor()
  await dismissAll()
  expect(await name.inputValue()).toBe('断网前输入的客户')
  await mendNetwork()
  // The button takes no second press within a second; a screen that closes takes none at all.
  await repeat(async () => {
    await dismissAll()
    // A press that isn't taken doesn't matter: the try succeeds when the field is gone, which
    // means that the form has closed.
    await save.click({timeout: 500}).catch(() => {})
    await name.waitFor({state: 'detached', timeout: 1000})
  })
  // However often the button was pressed, the client is stored once.
  expect(books.where('client', {name: '断网前输入的客户'})).toHaveLength(1)
})

test('after an update the scripts of an open page are gone: it loads the app anew', async () => {
  const {page: old} = await app.newPhone()
  const {url} = app.server
  const statusOf = async (path: string) => (await fetch(`${url}/${path}`)).status
  // Files that don't exist must be refused, even with a query behind the name. The third path is a
  // screen whose only dot is in the query, so it gets the page.
  expect(
    await Promise.all(['_expo/static/js/web/main-old.js', 'gone.png?a=1', 'StaffListScreen?a=b.c'].map(statusOf)),
  ).toEqual([404, 404, 200])
  const scripts = /\/_expo\/.*\/main-/
  await old.route(scripts, route => route.fulfill({status: 404}))
  // Has a list of errors of its own, since a script that is missing may well be reported there.
  await app.signIn({page: old, errors: []}, '13800000002')
  await old.getByText('网络不可用，请检查网络后重试').waitFor()
  await old.unroute(scripts)
  await old.getByRole('button', {name: '重试'}).click()
  await old.getByRole('tab', {name: '我的'}).waitFor()
})

test('a screen whose script can’t be had says so, can be left, and opens once it can', async () => {
  const phone = await app.newPhone()
  const {page: cut} = phone
  // The main script isn't among these, so the app starts and only what it loads later fails.
  const scripts = /\/_expo\/.*\/(screens|parts)-/
  await cut.route(scripts, route => route.abort())
  await app.signIn(phone, '13800000003')
  await cut.getByRole('tab', {name: '我的'}).waitFor()
  await openAt(phone, '/AboutScreen')
  const failure = cut.getByText('网络不可用，请检查网络后重试')
  await failure.waitFor()
  await cut.getByRole('button', {name: '返回'}).last().click()
  await failure.waitFor({state: 'detached'})
  await cut.getByRole('button', {name: '查看图片'}).first().click()
  await failure.waitFor()
  await cut.getByRole('button', {name: '关闭'}).click()
  await failure.waitFor({state: 'detached'})
  // Opened once more after it was left, the screen says the same again, and this time it is
  // retried on the spot.
  await openAt(phone, '/AboutScreen')
  await failure.waitFor()
  await cut.unroute(scripts)
  await cut.getByRole('button', {name: '重试'}).click()
  await cut.getByText('关于我们').last().waitFor()
})

test('in a report a factory’s name stands beside its rows, in their middle', async () => {
  await page.getByRole('tab', {name: '统计'}).click()
  await page.getByText('加工厂统计').click()
  await page.getByText('待入：这段时间').waitFor()
  // The vertical middle of each place where the text stands; those that aren't laid out have no
  // box and drop out.
  const middlesOf = async (text: string) => {
    const found = await page.getByText(text, {exact: true}).all()
    const boxes = await Promise.all(found.map(one => one.boundingBox()))
    return boxes.flatMap(box => (box ? box.y + box.height / 2 : []))
  }
  // The dashboard below has it, too. Of its three styles this is the second.
  const name = (await middlesOf('大朗毛织加工厂')).at(-1) ?? 0
  // With rows whose middles are at 420, 460 and 500, a name in the middle is at 460 and the second
  // row is 0 away. A name at the top would be 40 away and fail.
  const distances = (await middlesOf('WJ7701')).map(row => Math.abs(row - name))
  expect(Math.min(...distances)).toBeLessThan(20)
})

test('processes are dragged into their order', async () => {
  await open('/ProcessFlowManageScreen')
  await page.getByText('印花卫衣', {exact: true}).click()
  const names = async () => {
    const handles = await page.getByRole('button', {name: /^移动/}).all()
    const places = await Promise.all(
      handles.map(async handle => [(await handle.boundingBox())?.y, await handle.getAttribute('aria-label')] as const),
    )
    // Sorted by where the rows are seen, which needn't be their order in the document while they
    // are being dragged. `slice(2)` takes 移动 off the label: 移动裁剪 becomes 裁剪.
    return places.toSorted(([a = 0], [b = 0]) => a - b).map(([, label]) => label?.slice(2))
  }
  const first = page.getByRole('button', {name: '移动裁剪'})
  await first.waitFor()
  const before = await names()
  const {x = 0, y = 0, height = 0} = (await first.boundingBox()) ?? {}
  await page.mouse.move(x + 10, y + height / 2)
  const frame = page.getByText('裁剪', {exact: true}).last().locator('..')
  await expect
    .poll(async () => {
      // Lets go of a try that failed before pressing again. When the frame turns red the row has
      // been taken up, and the button stays down for the movement below.
      await page.mouse.up()
      await page.mouse.down()
      await page.waitForTimeout(400) // a hold, not a tap
      return frame.evaluate(element => getComputedStyle(element).borderTopColor)
    })
    .toBe('rgb(255, 80, 80)')
  // 22 small steps with a drawn frame after each, so that the app can follow. 110 pixels carry the
  // first row past two others.
  for (let way = 5; way <= 110; way += 5) {
    await page.mouse.move(x + 10, y + height / 2 + way)
    await page.evaluate(() => new Promise(requestAnimationFrame))
  }
  await page.mouse.up()
  const [cut, print, sew, ...rest] = before
  await expect.poll(names).toEqual([print, sew, cut, ...rest])
  await press('保存')
  await title('工序流程管理')
  // Opened again after saving, the order has to be the new one, so it wasn't just moved on the
  // screen.
  await page.getByText('印花卫衣', {exact: true}).click()
  await first.waitFor()
  expect(await names()).toEqual([print, sew, cut, ...rest])
  expect(errors).toEqual([])
})

test('colours are dragged into their order', async () => {
  await open('/SizeManageScreen?colorSizeType=color')
  const order = () =>
    books.where('dict', {typeId: '601', flag: 1}).toSorted((a, b) => (a.showOrder ?? 0) - (b.showOrder ?? 0))
  const before = order().map(({codeName}) => codeName)
  await press('排序')
  // Finds a tile by the colour that had this place at first, so `boxOf(0)` goes on following the
  // dragged one wherever it lies.
  const boxOf = async (place: number) => {
    const tile = page.getByText(before[place] ?? '', {exact: true}).last()
    const {x = 0, y = 0} = (await tile.boundingBox()) ?? {}
    return [x + 5, y + 5] as const
  }
  const [[fromX, y], [toX]] = [await boxOf(0), await boxOf(2)]
  await repeat(async () => {
    await page.mouse.move(fromX, y)
    await page.mouse.down()
    await page.waitForTimeout(400) // a hold, not a tap
    for (let x = fromX; x <= toX + 10; x += 8) {
      await page.mouse.move(x, y)
      await page.evaluate(() => new Promise(requestAnimationFrame))
    }
    await page.mouse.up()
    // The drag counts only if the first colour is now well to the right; otherwise it is done
    // again from the start.
    await expect.poll(async () => (await boxOf(0))[0], {timeout: 1000}).toBeGreaterThan(fromX + 50)
  })
  // A changed order is unsaved input too: leaving asks, refusing stays, and 完成 stores it.
  await press('返回')
  await answer('取消')
  await press('完成')
  const [first, second, third, ...rest] = before
  await expect.poll(() => order().map(({codeName}) => codeName)).toEqual([second, third, first, ...rest])
  // Left before the answer has come, the screen would ask.
  await page.getByRole('button', {name: '排序', exact: true}).waitFor()
  expect(errors).toEqual([])
})

test('a finger scrolls what can be pushed aside or dragged too', async () => {
  for (let i = 1; i <= 30; i++) books.save('client', {mainBean: {name: `批发${i}`, level: 1}})
  for (let i = 1; i <= 60; i++) books.save('dict', {mainBean: {typeId: '601', codeName: `花色${i}`}})
  // Takes over the cookies and storage of the shared phone and is signed in with them.
  const touched = await app.newPhone({
    hasTouch: true,
    isMobile: true,
    storageState: await phone.page.context().storageState(),
  })
  // Playwright's own touchscreen only taps, so a moving finger is sent through the browser's
  // developer protocol. The end of a touch has no points.
  const devtools = await touched.page.context().newCDPSession(touched.page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', y?: number, x = 180) =>
    devtools.send('Input.dispatchTouchEvent', {type, touchPoints: y === undefined ? [] : [{x, y}]})
  const isScrolled = async (text: string) => {
    const first = touched.page.getByText(text, {exact: true})
    await first.waitFor()
    // Far enough away a list no longer has the row.
    const place = () => first.evaluateAll(([row]) => row?.getBoundingClientRect().y ?? -1)
    await repeat(async () => {
      // From 600 up to 210 in steps of 10. Sideways the finger drifts from 180 to 172 at the first
      // step and stays at 150 from 560 on.
      await touch('touchStart', 600)
      // Thumbs begin aslant.
      for (let y = 590; y > 200; y -= 10) await touch('touchMove', y, Math.max(150, 180 - 0.8 * (600 - y)))
      await touch('touchEnd')
      await expect.poll(place, {timeout: 1000}).toBeLessThan(0)
    })
  }
  await touched.page.goto(`${app.server.url}/ClientListScreen`)
  await isScrolled('批发30')

  const rows = touched.page.getByText(/^批发\d+$/)
  const disable = touched.page.getByRole('button', {name: '停用', exact: true})
  // The slanting start mustn't have pushed a row aside while the list was scrolled.
  await disable.waitFor({state: 'detached'})
  // Gives the row's distance from the top of the window, where the finger has to go.
  const heightOf = async (place: number) => (await rows.nth(place).boundingBox())?.y ?? 0
  const pushed = (place: number) =>
    repeat(async () => {
      const y = await heightOf(place)
      await touch('touchStart', y, 300)
      for (let x = 290; x > 100; x -= 10) await touch('touchMove', y, x)
      await touch('touchEnd')
      await disable.waitFor({timeout: 1000})
    })
  await pushed(10)
  // A tap on it only puts it back.
  await touched.page.touchscreen.tap(180, await heightOf(10))
  await disable.waitFor({state: 'detached'})
  await pushed(11)
  const name = await rows.nth(11).innerText()
  // The question names the client, which shows that the button belongs to the row that was pushed.
  const question = touched.page.getByRole('alertdialog').getByText(name, {exact: true})
  // Right after a push the browser takes no tap.
  await repeat(async () => {
    // Tapped only while no question is there, as it would lie over the button.
    if (!(await question.count())) await disable.tap({timeout: 1000})
    await question.waitFor({timeout: 1000})
  })
  await touched.page.getByRole('button', {name: '取消'}).tap()

  await touched.page.goto(`${app.server.url}/SizeManageScreen?colorSizeType=color`)
  await touched.page.getByRole('button', {name: '排序'}).click()
  await touched.page.getByText('(拖拽进行排序)').waitFor()
  await isScrolled('花色1')
  expect(touched.errors).toEqual([])
})

test('a list stays where it was when a record in it has been changed; the keyboard covers no field', async () => {
  for (let i = 1; i <= 50; i++) books.save('client', {mainBean: {name: `零售${i}`, level: 1}})
  await open('/ClientListScreen')
  const row = page.getByText('零售12', {exact: true})
  await page.mouse.move(180, 400)
  await repeat(async () => {
    await page.mouse.wheel(0, 900)
    await row.waitFor({timeout: 500})
  })
  await row.click()
  const note = page.getByLabel('备注', {exact: true})
  await note.fill('月结')
  const place = async () => (await note.boundingBox())?.y ?? 0
  // The window shrinks as it does when a keyboard opens, and the field has to move up into what is
  // left.
  await page.setViewportSize({width: 375, height: 360})
  await expect.poll(place).toBeLessThan(300)
  await page.setViewportSize({width: 375, height: 812})
  await page.getByLabel('客户名称', {exact: true}).fill('零售十二')
  await press('保存')
  await note.waitFor({state: 'detached'})
  // Read without any scrolling: the renamed row must lie within the window's 812 pixels, so the
  // list neither jumped to its top nor kept the old name.
  const box = await page.getByText('零售十二', {exact: true}).boundingBox()
  expect(box?.y).toBeGreaterThan(0)
  expect(box?.y).toBeLessThan(812)
  expect(errors).toEqual([])
})

test('the browser stays in the app when unsaved input is kept above its first page', async () => {
  const context = page.context()
  const first = await context.newPage()
  // Opened by its address in a new window, so the history holds no earlier page of the app to fall
  // back on.
  await first.goto(`${app.server.url}/InvManageScreen`)
  await first.getByRole('button', {name: '新增仓库'}).click()
  const name = first.getByLabel('名称', {exact: true})
  await name.fill('四号仓')
  const question = first.getByRole('alertdialog')
  // The same step back is taken twice. After the first refusal the input must still be guarded,
  // and after the second only the form may close, with the list below it left open.
  for (const answer of ['取消', '返回']) {
    await first.goBack()
    await question.getByRole('button', {name: answer, exact: true}).click()
    await question.waitFor({state: 'detached'})
  }
  await name.waitFor({state: 'detached'})
  await first.getByRole('button', {name: '新增仓库'}).waitFor()
  await first.close()
})

test('what opens as a screen closes stays open', async () => {
  await open('/ProcessFlowManageScreen')
  await press('新增工序流程')
  await press('添加路径')
  await page.getByRole('checkbox', {name: '车缝', exact: true}).click()
  // The form for a new process opens over the choice, and saving closes it again while the choice
  // has to stay.
  await press('新增')
  await page.getByLabel('工序名称', {exact: true}).fill('打枣')
  await press('保存')
  // What was ticked before is still there, and the new one with it.
  await page.getByRole('checkbox', {name: '打枣', checked: true}).waitFor()
  await press('确认选择')
  for (const name of ['移动车缝', '移动打枣']) await page.getByRole('button', {name}).waitFor()
  expect(errors).toEqual([])
})
