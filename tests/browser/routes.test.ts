/*
 * Opens the screens of the route table one after another and expects no complaint: in a browser
 * with an example factory, in a browser with an empty one, and in the built Android app. A screen
 * that names `needs` is visited twice in the first test, without its record and then with the one
 * from `examples`. In the browser parameters travel through the session storage, and the app's log
 * tells when a screen has been entered; on Android `open` takes them directly. The first and the
 * third test share `factory`, from whose store the examples are read as the tests load.
 */
import {globSync} from 'node:fs'
import {expect, test} from 'vitest'
import {publishBill} from '../../server/docs/bills'
import {handsOf} from '../phone/hands'
import {startPhone} from '../phone/phone'
import {asOwner} from '../server/factory'
import {openAt, type Phone, startApp} from './app'
import {asFiveYearsAgo} from './older'

const [factory, newFactory] = [await startApp(), await startApp({seed: false})]
const {fetchScreens, routes} = await import('@/routes')
const screens = await fetchScreens()
/**
 * HomeScreen is left out because it lies beneath each of the others: signing in leads to it, and
 * back returns to it.
 */
const built = Object.keys(routes).filter(name => name !== 'HomeScreen') as (keyof typeof routes)[]
/**
 * A screen is had by calling its entry. One without `needs` is expected to open with no parameters
 * at all.
 */
const needsOf = (name: keyof typeof routes) => (screens[name]() as {needs?: string[]}).needs

const {books} = asOwner(factory.server.house)
/**
 * Should a table have no row, the id becomes undefined, and it is the test of that screen that
 * fails, not the loading of all of them.
 */
const role = {id: books.where('role', {})[0]?.id}
const plan = books.where('producePlan', {flag: 1})[0]
const cuttingRecord = books.where('cuttingRecord', {})[0]
/**
 * The id is that of the sheet which the record belongs to, not the record's own. The screens below
 * take it bare, as `listItem` or as `productInfo`.
 */
const cutSheet = {id: cuttingRecord?.relBillId, croppingFlag: 1}
const fabricId = books.where('fabric', {})[0]?.id
/**
 * Wide enough to hold the example records on whatever day the tests run.
 */
const always = {billTimeGte: '2020-01-01', billTimeLte: '2099-01-01'}
/** A record of the example factory for each screen that can't do without one. */
const examples: {[name in keyof typeof routes]?: object} = {
  PayBillDetailScreen: {id: books.where('providerPayBill', {})[0]?.id},
  BalanceAdjustDetailScreen: {id: books.where('balanceAdjust', {})[0]?.id},
  ReceiveBillBalanceDetailScreen: {id: books.where('clientPayBill', {})[0]?.id},
  ProductPurinDetailScreen: {billInfo: {billId: books.where('garmentPurBill', {})[0]?.id}},
  FinBillDetailScreen: {
    vuzavadInfo: {traderId: books.where('provider', {})[0]?.id, traderType: 2, traderName: '供应商'},
  },
  FinBillBlanceScreen: {bills: [{id: 1, billType: 2000, traderId: books.where('provider', {})[0]?.id, restMoney: 100}]},
  ReceiveBillBalanceScreen: {bills: [{id: 1, traderId: 1, restMoney: 100}]},
  ProductionPlanDetailScreen: {id: plan?.id},
  PrintFenFaCardScreen: {producePlanId: plan?.id, productId: plan?.productId},
  ProductionPlanSumDetailScreen: {
    producePlan: {id: plan?.id, productId: plan?.productId},
    titleItem: {key: 'outSource', title: '外发'},
  },
  CutSheetsDetailScreen: {listItem: cutSheet},
  CutSheetsCroppingScreen: cutSheet,
  CutSheetsCroppingDetailScreen: {listItem: {id: cuttingRecord?.id}, productInfo: cutSheet},
  ProcessTrackScreen: {id: books.where('bundle', {})[0]?.id},
  WorkerSalaryDetailScreen: {recordItem: {staffId: books.where('wageLine', {})[0]?.workerId}},
  OrderDetailScreen: {id: books.where('salesOrder', {})[0]?.id},
  BalanceScreen: {orderInfo: {orderId: books.where('salesOrder', {})[0]?.id, settlementMoney: 100}},
  DeliverDetailScreen: {deliverType: 'byStyle', orderTimeGte: '2020-01-01', orderTimeLte: '2099-01-01'},
  DeliverRecordDetailScreen: {id: books.where('salesDeliver', {})[0]?.id},
  FabricPurchaseDetailScreen: {id: books.where('fabricPurOrder', {})[0]?.id, billType: 1},
  MatSumDetailScreen: {goodsItem: {productId: plan?.productId}, ...always},
  FabricSumDetailScreen: {fabricId: books.where('fabric', {})[0]?.id, ...always},
  AuthcodeDetailsScreen: {phone: '13800000001'},
  BatchPurchaseDetailScreen: {producePlanId: plan?.id, skus: []},
  FabricListScreen: {id: plan?.id, producePlan: {flag: 1}},
  OrderByProductDetailScreen: {productInfo: {productId: plan?.productId, productCode: 'MS7101'}},
  DefectiveRepairDetailScreen: {id: books.where('repairOut', {})[0]?.id},
  PermissionSettingScreen: role,
  SensitiveSettingScreen: role,
  MatMaterialSettingScreen: {weightsSource: {data: [], value: []}},
  MatFabricEditScreen: {spec1Infos: {ids: '1,2', names: '黑色,本白'}},
  ProcessPurInDetailScreen: {id: books.where('processOutBill', {})[0]?.id},
  ProcessOutSourceDetailScreen: {outBillId: books.where('processReceiveBill', {})[0]?.id},
  WattingForPurInDetailScreen: {id: books.where('outsourceProduceBill', {})[0]?.id},
  WattingForPurInEditScreen: {id: books.where('outsourceProduceBill', {})[0]?.id},
  ProductionPlanPurinDetailScreen: {purInRecord: {planInvBill: books.where('planStockIn', {})[0]}},
  CurInvScreen: {id: fabricId},
  FabricProcessDetailScreen: {id: books.where('invInOut', {})[0]?.id},
  InvOutRecordDetailScreen: {id: books.where('materialIssue', {matType: 1})[0]?.id},
  InvOutDetailScreen: {producePlan: plan, materialType: 0},
  FabricCurInvScreen: {id: fabricId},
  AccessoriesCurInvScreen: {id: books.where('accessories', {})[0]?.id},
  ProductCurInvScreen: {productInfo: {id: books.where('style', {})[0]?.id}},
  CommonFormScreen: {type: 'unit'},
  CommonFormEditScreen: {typeId: '633', name: '成衣单位'},
}

/** The app notes every screen that it enters. */
const followScreens = ({page}: Phone) =>
  page.evaluate(() => {
    // The app's log is wrapped: the text is noted and still passed on. Each text replaces the one
    // before, so `entered` holds only the newest.
    const log = globalThis.qxuilog
    globalThis.qxuilog = text => {
      Object.assign(globalThis, {entered: text})
      log(text)
    }
  })

/** What a reload finds: parameters that no address could hold are kept so too. */
const remember = ({page}: Phone, name: string, params: object) =>
  page.evaluate(
    ([name, params]) => {
      // The home screen lies below, as if the user had come from there, and `path` names the
      // address that is opened next. JSON leaves out parameters that are undefined.
      const kept = [{name: 'HomeScreen'}, {name, params}]
      sessionStorage.setItem('vuzavad-openScreens', JSON.stringify({path: `/${name}`, kept}))
    },
    [name, params] as const,
  )

/**
 * Lays down the parameters, if there are any, opens the address, and waits for the app's own note
 * of entering and then for the network to rest. Errors are looked at last, since a late answer can
 * still cause one. The page must have gone through `followScreens` before, or the note is never
 * seen.
 */
async function open(phone: Phone, name: string, params?: object) {
  const {page, errors} = phone
  if (params) await remember(phone, name, params)
  await openAt(phone, `/${name}`)
  // This runs in the page, where `name` doesn't exist, so the text has to be handed over as an
  // argument.
  const isEntered = (text: string) => (globalThis as {entered?: string}).entered === text
  const entered = page.waitForFunction(isEntered, `--- enter screen: ${name} ---`)
  // The same line waits for dozens of screens; without the name in the message nobody could tell
  // which one failed to open.
  await entered.catch(error => {
    throw new Error(`${name}: ${error}`)
  })
  await page.waitForLoadState('networkidle')
  expect(errors, name).toEqual([])
}

/** Opened without its record a form may say that there is none. */
async function dismissMessage({page}: Phone) {
  const message = page.getByRole('alertdialog')
  // Counting doesn't wait, so this belongs after `open`, when the screen has settled. The message
  // has to be gone before the next screen, as it would cover that one.
  if (!(await message.count())) return
  await message.getByRole('button').last().click()
  await message.waitFor({state: 'detached'})
}

test('every route opens, without an error; one that needs a record says so, and shows it when it is there; all in a browser of five years ago', async () => {
  const phone = await factory.newPhone()
  const {page} = phone
  await asFiveYearsAgo(page)
  await factory.signIn(phone)
  await page.getByRole('tab', {name: '首页'}).waitFor()
  // The wrapper calls the log that it finds, so the app has to have started by now.
  await followScreens(phone)
  const missing = page.getByText('没有找到', {exact: true})
  for (const name of built) {
    await open(phone, name)
    if (!needsOf(name)) {
      await dismissMessage(phone)
      continue
    }
    // Without its record the screen must say so, and not stay blank or break.
    await missing.last().waitFor()
    // A new screen with `needs` but no example fails here by its name. Otherwise `open` would get
    // undefined, lay down no parameters and just repeat the first visit.
    expect(examples, `an example for ${name}`).toHaveProperty(name)
    // Another screen in between replaces the note in `entered`. Without it the note of the first
    // visit would still match, and the second visit would count as entered before it has begun.
    await open(phone, 'AboutScreen')
    await open(phone, name, examples[name])
    expect(await page.getByRole('alertdialog').count(), name).toBe(0)
    expect(await missing.count(), name).toBe(0)
  }
  const {url: shareUrl} = publishBill(books, 'salesOrder', books.where('salesOrder', {flag: 1})[0]?.id ?? 0)
  await open(phone, 'AboutScreen')
  // The viewer breaks off what it has begun to read, after which the browser never says that it rests.
  await remember(phone, 'PreviewFDFScreen', {shareUrl})
  await openAt(phone, '/PreviewFDFScreen')
  await page.frameLocator('iframe').locator('canvas').waitFor()
  // This screen went past `open`, which otherwise looks at the errors, so they are checked here.
  expect(phone.errors).toEqual([])
})

test('in a factory that has nothing yet every screen opens too', async () => {
  const phone = await newFactory.newPhone()
  const {page} = phone
  await newFactory.signIn(phone)
  // A new factory has to confirm twice before it gets to the home screen: on the page, then in the
  // dialog. Both buttons have the same name, so the second is looked for within the dialog.
  await page.getByRole('button', {name: '确定'}).click()
  await page.getByRole('alertdialog').getByRole('button', {name: '确定'}).click()
  await page.getByRole('tab', {name: '首页'}).waitFor()
  await followScreens(phone)
  // Examples would be of no use here, as there are no records. Any screen may have a message to
  // close, whether it names `needs` or not.
  for (const name of built) {
    await open(phone, name)
    await dismissMessage(phone)
  }
})

test('the Android app signs in at a server in the house and opens every screen; back closes what lies on top alone', async () => {
  // The app has to be built beforehand. Without a bundle the test fails and names the command, so
  // that it can't pass by having run nothing.
  const [bundle] = globSync('dist/android/_expo/static/js/android/*.js')
  if (!bundle) throw new Error('dist/android is missing: npm run build:android')
  const phone = startPhone(bundle)
  const {until, shown, gone, clear, signIn, open} = handsOf(phone)
  await signIn(factory.server)
  await clear('首页')

  // Kept to be compared by identity: back on the home screen, the phone must have this very object
  // again. One step back has to be enough, so a screen that opened another on top of itself is
  // noticed in `leave`.
  const home = phone.navigation
  async function leave(name: string) {
    phone.back()
    await until(() => phone.navigation === home, `back from ${name}`)
  }
  for (const name of built) {
    await open(name)
    await leave(name)
    // A screen without an example is done after one visit. The others are opened once more from
    // the home screen, now with their record.
    if (!examples[name]) continue
    await open(name, examples[name])
    expect(phone.has('没有找到'), name).toBe(false)
    await leave(name)
  }

  await open('CutSheetPackScanScreen')
  // Only bundles that nobody has yet, since this screen is about giving them to a worker. One with
  // the id 12 would be scanned as FP12.
  const [first, second] = books.where('bundle', {}).filter(({workerId}) => !workerId)
  // Scanning is tried until it succeeds, because the field takes a code only once it has the
  // focus.
  await until(() => phone.scan(`FP${first?.id}`), 'the field for scanners has the focus')
  await shown('分配给')
  phone.press('请选择人员')
  await shown('选择工人')
  await until(() => phone.scan(`FP${second?.id}`), 'none is lost that is scanned under a sheet')
  await until(() => phone.text.includes('2 包'), 'both are read')
  // Back closes the sheet and leaves the screen with its two bundles. The field takes codes again
  // then, but the keys must stay away until a finger touches it.
  phone.back()
  await gone('选择工人')
  expect(phone.hasKeys).toBe(false)
  await phone.touch('条码')
  await until(() => phone.hasKeys, 'a finger brings the keys')
  // The two bundles count as unsaved input, so leaving asks first.
  phone.press('返回')
  await shown('有数据没有保存，是否返回?')
  phone.press('确定')
  await until(() => phone.navigation === home, 'back from scanning')

  await open('ProductionPlanListScreen')
  // The last plan that is cut: nobody is proposed for it yet.
  await shown('锁眼钉扣')
  phone.press('裁剪')
  await shown('选择加工厂/工人')
  phone.press('选择加工厂/工人')
  await shown('新增加工厂')
  await clear('选择加工厂')
  // Two sheets lie on top of each other. The first back closes the upper one and 外发并分享 on the
  // lower one stays; the second closes that, and the comparison with `home` shows that the screen
  // itself is still open.
  phone.back()
  await gone('新增加工厂')
  expect(phone.has('外发并分享')).toBe(true)
  phone.back()
  await gone('外发并分享')
  expect(phone.navigation).not.toBe(home)
  await leave('ProductionPlanListScreen')
})
