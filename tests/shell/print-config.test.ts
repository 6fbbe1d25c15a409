// @vitest-environment happy-dom
import {beforeEach, expect, test, vi} from 'vitest'
import {UserApi} from '@/core/api'
import {container, useGlobalData} from '@/core/inject'
import {UserStore} from '@/core/session/userStore'
import {AppPrintSvc} from '@/print/appPrintSvc'
import {PrintApi} from '@/print/printApi'
import {PrintStore} from '@/print/printStore'
import {BLESettingStore} from '@/print/settings/bleSettingStore'
import type {NearbyPrinters} from '@/print/settings/nearbyPrinters'
import {productOf, svcConfig} from '@/print/svcConfig'
import {appWithServer} from './appWithServer'

/**
 * Checks how the configured printers are loaded into `PrintStore`, where print requests go, and
 * how a printer is saved or let go. Most tests set `answer`, which every request then gets, and
 * read what was asked from `app.sent`. The test that saves a printer needs data that lasts between
 * requests, so it sets up a second app with its server.
 */
let app: ReturnType<typeof appWithServer>
let answer: object

beforeEach(() => {
  app = appWithServer()
  useGlobalData(UserStore).setupLoginInfo({userId: 7})
  // Stubbed after `appWithServer`, so that `answer` is what the requests get.
  vi.stubGlobal('fetch', async (address: string, {body}: {body: string}) => {
    // The fields of the body lie next to the address in one flat object, which lets a test match
    // both together.
    app.sent.push({address, ...JSON.parse(body)})
    return Response.json(answer)
  })
})

/**
 * The params are JSON text here, and the name in them must not be the one shown.
 */
const pc = {id: 12, connectTypeId: 4, params: '{"proxyId":"PC-1","name":"不显示"}'}

test('bills go through the first PC program, whose id is text; printers go by their names', async () => {
  // A name is taken from the params; with empty or absent params the printer is called '蓝牙直连'.
  const printers = [
    {id: 3, connectTypeId: 1, params: {name: 'L36-0815'}},
    {id: 4, connectTypeId: 1, params: ''},
    {id: 5, connectTypeId: 1},
  ]
  // Of the two PC programs, 12 and 13, the first becomes `PCConfig`, with its number turned into
  // the text '12'.
  answer = {code: 0, data: {rows: [...printers, pc, {...pc, id: 13}]}}
  await useGlobalData(AppPrintSvc).getPrintConfig()
  const {PCConfig, allConfigs} = useGlobalData(PrintStore)
  expect(PCConfig).toEqual({id: '12', name: 'PC打印程序', connectTypeId: 4})
  expect(allConfigs?.map(({name}) => name)).toEqual(['L36-0815', '蓝牙直连', '蓝牙直连', 'PC打印程序', 'PC打印程序'])
  expect(app.sent[0]).toMatchObject({apiKey: 'qz-print-printer-list', clientDeviceNo: 7, flag: 1})
})

// The rows may be empty, the rows may be missing, or the data as a whole.
test.each([{data: {rows: []}}, {data: {}}, {}])(
  'nothing to print with is no value, not an empty list: %o',
  async none => {
    const store = useGlobalData(PrintStore)
    // Loads a printer first, so that `undefined` afterwards means it was cleared and not that it
    // was never there.
    answer = {code: 0, data: {rows: [pc]}}
    await store.fetchPrinterConfigs()
    answer = {code: 0, ...none}
    expect(await store.fetchPrinterConfigs()).toBeUndefined()
    expect([store.printerConfigs, store.allConfigs, store.PCConfig]).toEqual([undefined, undefined, undefined])
  },
)

test('a failed load keeps what was there', async () => {
  answer = {code: 0, data: {rows: [pc]}}
  await useGlobalData(AppPrintSvc).getPrintConfig()
  answer = {code: -1, msg: '服务器维护中'}
  await expect(useGlobalData(PrintStore).fetchPrinterConfigs()).rejects.toThrow('服务器维护中')
  // The store passes the failure on, but the service must not: this line would throw if it did.
  await useGlobalData(AppPrintSvc).getPrintConfig()
  expect(useGlobalData(PrintStore).PCConfig?.id).toBe('12')
})

test('what concerns the printers themselves goes to servers of their own', async () => {
  const printApi = container.resolve(PrintApi)
  answer = {code: 0}
  await printApi.printSalesDeliverBill({printConfigId: '12', billId: 5})
  await printApi.firmwareCheckUpgrade({mac: 'AA:BB', printerType: 310})
  await printApi.getMyPrinterMacs({sn: 'F1'})
  expect(app.sent).toMatchObject([
    {apiKey: 'qz-fact-erp-trade-printSalesDeliverBill', printConfigId: '12', billId: 5},
    {address: expect.stringMatching(/confc\/api.do$/), apiKey: 'qz-print-printerFirmware-checkUpgrade', mac: 'AA:BB'},
    {interfaceid: 'cs-findBoughtPrinterBySn', sn: 'F1'},
  ])
  // `toMatchObject` overlooks surplus fields, so the absence of the key has to be checked by
  // itself.
  expect(app.sent[2]).not.toHaveProperty('apiKey')
})

test('the server hears whose phone lets its printer go', async () => {
  answer = {code: 0}
  const user = useGlobalData(UserStore)
  user.setupLoginInfo({userId: 7, mobile: '13800000001', uniCode: 'F1', depName: '裁剪'})
  // If the config had no such function, nothing would be sent and the check of `app.sent` would
  // fail.
  await svcConfig(productOf(user), container.resolve(PrintApi)).disConnectNotiy?.()
  const whose = {sn: 'F1', shop: '裁剪', deviceno: '13800000001', deviceType: '70', product: 'hfnVuzavadIOS'}
  const url = expect.stringMatching(/api.do$/)
  expect(app.sent).toMatchObject([{apiKey: 'qz-print-printer-disconnect', ...whose, url, printUrl: url}])
})

test('the printer that was chosen last is saved, though another of his phones has saved one meanwhile', async () => {
  // Takes the place of the fixed `answer`, so that what one store saves can be read by the next.
  const real = appWithServer()
  await real.signIn()
  const printers = {
    matched: {id: 'AA:01', name: 'JV98-1'},
    type: {id: 460, name: '沃岚98'},
    hasChosen: true,
    bind: async () => {},
  }
  // Makes a new store for each opening, as each phone has its own. Without `info` it starts a new
  // printer, with it an existing one is edited.
  const open = async (info?: object) => {
    const svc = {getPrintConfig: async () => {}} as AppPrintSvc
    const [userApi, user] = [container.resolve(UserApi), useGlobalData(UserStore)]
    const store = new BLESettingStore(userApi, user, svc, printers as unknown as NearbyPrinters)
    await store.open({info: info as {id: number}})
    return store
  }
  await (await open()).save()
  const saved = () => useGlobalData(PrintStore).fetchPrinterConfigs()
  const [seen] = (await saved()) ?? []
  // Both are opened from the same record before either saves, so the second holds an outdated one
  // by the time it is saved.
  const [first, second] = [await open(seen), await open(seen)]
  await first.save()
  // Waits until the first has saved, since all stores were handed the same `printers` object.
  Object.assign(second.printers, {matched: {id: 'AA:02', name: 'JV98-2'}})
  await second.save()
  expect(JSON.parse(String((await saved())?.[0]?.params))).toMatchObject({name: 'JV98-2'})
})

test('a phone keeps no printer for a user who has none', async () => {
  const [app, store] = [useGlobalData(AppPrintSvc), useGlobalData(PrintStore)]
  const svc = {
    bleOne2MoreModel: false,
    disMatchBleDevice: vi.fn(),
    returnTo: vi.fn(),
    printConnnect: vi.fn(async () => {}),
  }
  // Sets the member by its name, past the type check, so that `returnToOwn` gets this service.
  Reflect.set(app, 'loading', Promise.resolve({svc}))
  await app.returnToOwn()
  // The pair counts the calls of letting go and of connecting. With no printer configured it is 1
  // and 0.
  expect([svc.disMatchBleDevice, svc.printConnnect].map(({mock}) => mock.calls.length)).toEqual([1, 0])
  answer = {code: 0, data: {rows: [{id: 3, connectTypeId: 1, scene: '2'}]}}
  await store.fetchPrinterConfigs()
  await app.returnToOwn()
  // The counts add up over both calls: letting go stays at 1, and connecting rises to 1.
  expect([svc.disMatchBleDevice, svc.printConnnect].map(({mock}) => mock.calls.length)).toEqual([1, 1])
})
