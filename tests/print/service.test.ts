/*
 * Drives the print service against played printers and a played host, and checks the results, the
 * paper, the open connections and what was posted. Most tests follow one path: `detectBleDevice`
 * makes a printer the current one, `setBleDeviveIdByScene` binds it to a scene, and a print for
 * that scene connects to it again if it was let go. The fakes are changed in mid-test, for
 * instance `printers.status` or `printers.inReach`, to bring about a failure. The clock is faked,
 * so whatever waits for a timer goes on only when a test moves the time.
 */
import {toBase64} from 'print-module/engine/bytes'
import {printerTypes} from 'print-module/engine/models'
import {typeOfName} from 'print-module/engine/prefixes'
import {clickThrottle, type PrintResult} from 'print-module/service'
import {afterEach, beforeEach, expect, test, vi} from 'vitest'
import {billOf} from './engine'
import {testHost} from './host'
import {jv98, service, tl54} from './startService'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/**
 * Tickets reach the printer in a Chinese encoding, so the paper has to be decoded with it before
 * it can be compared.
 */
const text = (bytes: Uint8Array) => new TextDecoder('gb18030').decode(bytes)

test('a printer’s name tells its type', () => {
  const names = ['JV98-01', 'JV-TL58-1', 'JV-Z4', 'SP-L53i-3', 'SPP-R418', 'POS587-2', 'CC4-1', 'SP-X', 'ABC']
  // The start of a name has to be specific enough: `SP-L53i-3` has a type and `SP-X` has none,
  // though both begin with `SP-`.
  expect(names.map(typeOfName)).toEqual([460, 440, 600, 270, 610, 200, 310, undefined, undefined])
  expect(printerTypes).toHaveLength(16)
})

test('from no printer to a ticket: found, matched, bound, printed, let go', async () => {
  const {svc, print, printers, host} = await service()
  // A print without a printer resolves with code -1 and a message; it doesn't reject.
  expect(await print('A')).toMatchObject({code: -1, message: '打印机未连接或未选择打印机类型'})

  await svc.startScan()
  const titles = async () => (await svc.bleSectionData(true)).map(({title}) => title)
  expect(await titles()).toEqual(['连接模式', '搜索到的蓝牙设备（2台）'])
  await svc.detectBleDevice(jv98)
  // The matched printer has moved to a section of its own, so the count of found devices falls
  // from 2 to 1.
  expect(await titles()).toEqual(['连接模式', '打印机类型', '当前匹配的打印机', '搜索到的蓝牙设备（1台）'])
  expect(svc.currDefaultPrinterType).toEqual({id: 460, name: '沃岚98', printername: 'JV98-1'})
  await svc.setBleDeviveIdByScene('2')
  await vi.advanceTimersByTimeAsync(3000)
  expect(printers.connected.size).toBe(0) // another phone may want it now

  expect(await print('菲票')).toEqual({code: 0, message: '打印成功'})
  expect(text(printers.paper('AA:01'))).toBe('菲票')
  expect(printers.connected.size).toBe(1)
  // The connection outlives the ticket for a while, so that a next one needn't connect again, and
  // is gone after 11 s.
  await vi.advanceTimersByTimeAsync(11_000)
  expect(printers.connected.size).toBe(0)
  // Of a job the server learns what became of it, and nobody else the session.
  const report = host.posts.findLast(({params}) => params.apiKey === 'qz-print-data-report')
  expect(report?.params.jsonParam).toMatchObject({eventName: 'success'})
  expect(JSON.stringify(host.reports)).not.toContain('secret')
})

test('each caller hears of his own ticket, and what the printer says', async () => {
  const {svc, print, printers} = await service()
  await svc.detectBleDevice(jv98)
  await svc.setBleDeviveIdByScene('2')
  // All three are handed over before the first is awaited, so they wait in the queue together, and
  // each promise must still get its own outcome.
  const [first, second, third] = ['1', '2', '3'].map(content => print(content, {retry: false}))
  // The first write works and the second breaks the connection. The third ticket has to get
  // through all the same.
  printers.fates.write = ['works', 'drops']
  expect(await first).toMatchObject({code: 0})
  expect(await second).toMatchObject({code: 999, message: expect.stringContaining('数据传输失败')})
  expect(await third).toMatchObject({code: 0})

  expect(svc.failePrinterTasks).toMatchObject([{content: '2'}]) // to be printed again, whatever came after

  // The printer answers with this status when asked, and 2 is reported as being out of paper.
  printers.status = 2
  expect(await print('4', {retry: false})).toMatchObject({message: '打印机缺纸，请装好纸后重试'})
  await vi.advanceTimersByTimeAsync(12_000)
  expect(printers.connected.size).toBe(0) // a failed ticket holds no printer
})

test('paper that runs out when the printer has taken all of it is told too, unless more follows', async () => {
  const told: string[] = []
  const {svc, print, printers} = await service({printStateHandle: message => told.push(message)})
  await svc.detectBleDevice(jv98)
  await svc.setBleDeviveIdByScene('2')
  expect(await print('1')).toMatchObject({code: 0})
  // Ten quiet seconds after a ticket that went well must bring no message.
  await vi.advanceTimersByTimeAsync(10_000)
  expect(told).toEqual([])
  expect(await print('2')).toMatchObject({code: 0})
  // The ticket has already been reported as printed, so `printStateHandle` is the one way left to
  // tell the user that the paper ran out.
  printers.status = 2
  await vi.advanceTimersByTimeAsync(10_000)
  expect(told).toEqual([expect.stringContaining('打印机缺纸，可能还没有打完')])
  expect(printers.connected.size).toBe(0)

  printers.status = 0
  expect(await print('3')).toMatchObject({code: 0})
  printers.drop(jv98.id) // switched off
  await vi.advanceTimersByTimeAsync(10_000)
  // A connection that is lost after the last ticket is told as well, with a different reason. The
  // length checked next proves that nothing was told twice.
  expect(told[1]).toContain('打印机断开了连接，可能还没有打完')
  expect(told).toHaveLength(2)
})

test('a test page needs paper too; neither it nor a firmware that fails keeps the printer from other phones', async () => {
  const {svc, printers} = await service()
  await svc.detectBleDevice(jv98)
  printers.status = 2
  await expect(svc.printerTest()).rejects.toThrow('打印机缺纸，请装好纸后重试')
  // With a faked clock `waitFor` moves the time on a little at each check, about a second in all.
  // So this passes only if the failed page lets go at once and doesn't hold the printer for the
  // ten seconds of a printed one.
  await vi.waitFor(() => expect(printers.connected.size).toBe(0))
  printers.status = 0
  await svc.printerTest()
  expect(text(printers.paper(jv98.id))).toContain('打印测试')
  await vi.advanceTimersByTimeAsync(9000)
  expect(printers.connected.size).toBe(1) // a phone that lets go at once forgets what it hasn't sent yet
  await vi.advanceTimersByTimeAsync(1000)
  // The printed page has let go after ten seconds, so the upgrade gets a fresh connection, which
  // its failure must release.
  await svc.connect(jv98.id)
  await expect(svc.upgradeFirmware('', '', {emit: () => {}})).rejects.toThrow('固件下载失败')
  await vi.waitFor(() => expect(printers.connected.size).toBe(0))
})

test('of a printer that nobody can ask it is only said that it has the tickets', async () => {
  const {svc, print, printers} = await service()
  const cc3 = {id: 'AA:03', name: 'CC3-7'}
  printers.inReach.push(cc3)
  printers.unpaired.add(cc3.id)
  await svc.detectBleDevice(cc3)
  await svc.setBleDeviveIdByScene('2')
  // The status changes nothing here: the result has code 0, but its message only says that the
  // ticket was sent, not that it was printed.
  printers.status = 2 // without paper
  expect(await print('1')).toEqual({code: 0, message: '已发送到打印机'})
  expect(text(printers.paper(cc3.id))).toBe('1')
})

test('the printer that the user has saved holds on each of his phones, whoever printed there before', async () => {
  const {svc, print, printers} = await service()
  await svc.detectBleDevice(tl54)
  await svc.setBleDeviveIdByScene('2')
  // The address is in lower case while the printer's id is in upper case, so the two must be
  // compared without regard to case.
  const params = JSON.stringify({name: jv98.name, mac: jv98.id.toLowerCase()}) // as an iPhone writes it
  // This scene is bound to the other printer on this phone, and the saved one has to win over that
  // binding.
  svc.printerList = [{id: 1, connectTypeId: 1, scene: '2', printerTypeId: 460, params}]
  await print('A')
  expect([text(printers.paper(jv98.id)), printers.paper(tl54.id).length]).toEqual(['A', 0])
})

test('an iPhone has a name of its own for the printer that it has saved', async () => {
  const {svc} = await service({}, {platform: 'ios'})
  await svc.startScan()
  await svc.detectBleDevice(jv98)
  await svc.setBleDeviveIdByScene('2')
  const saved = {id: 1, connectTypeId: 1, scene: '2', printerTypeId: 460}
  // No printer in reach has this address, so the saved one can be recognised by its name only.
  // What is kept is the id that this phone uses.
  await svc.useSaved({...saved, params: {name: jv98.name, mac: 'dc:01'}})
  expect([svc.currMatchBleDeviceID, svc.currentPrintName]).toEqual([jv98.id, jv98.name])
})

test('an iPhone tells the address by which other phones know the printer, also once it was let go', async () => {
  const {svc, printers} = await service({}, {platform: 'ios'})
  // The address is in the last six of these seven bytes: dc, 0d, 30, 00, 00, 01. The leading 0
  // isn't a part of it.
  const manufacturerData = toBase64(Uint8Array.of(0, 0xdc, 0x0d, 0x30, 0, 0, 1))
  printers.inReach = [{...jv98, manufacturerData}]
  await svc.startScan()
  await svc.detectBleDevice(jv98)
  // The list is read only after the connection has gone, which shows that the address was
  // remembered and isn't asked of the printer again.
  await vi.waitFor(() => expect(printers.connected.size).toBe(0))
  const pair = (await svc.bleSectionData()).find(({type}) => type === 'PrinterPair')
  expect(pair?.data).toMatchObject([{id: jv98.id, mac: 'dc:0d:30:00:00:01'}])
})

test('a browser has a name of its own for its printer too, which no other one knows', async () => {
  const {svc, printers} = await service()
  const printer = {id: '0', name: 'SPP-1'}
  printers.inReach = [printer]
  await svc.startScan()
  await svc.detectBleDevice(printer)
  await svc.setBleDeviveIdByScene('2')
  const saved = {id: 1, connectTypeId: 1, scene: '2', printerTypeId: 610, params: {name: printer.name, mac: '0'}}
  expect([await svc.useSaved(saved), svc.currMatchBleDeviceID]).toEqual([true, '0'])
  // The same printer is refused for a scene to which nothing was bound here.
  expect(await svc.useSaved({...saved, scene: '1'})).toBe(false)
})

test('a phone that keeps its printer keeps that one alone, and none without a configuration', async () => {
  const {svc, printers} = await service()
  // With false the service stays connected to its printer and doesn't let it go after each job.
  await svc.setBleOne2MoreModel(false)
  await svc.detectBleDevice(jv98)
  await svc.setBleDeviveIdByScene('2')
  await svc.detectBleDevice(tl54) // only tried
  // Trying another printer releases the first one, so that never more than one is held.
  expect([...printers.connected]).toEqual([tl54.id])
  // Leaving the trial drops the printer that was tried. The bound one comes back only with the
  // connect that follows.
  await svc.returnTo('2')
  await vi.waitFor(() => expect(printers.connected.size).toBe(0))
  await svc.printConnnect(undefined, '2')
  expect([...printers.connected]).toEqual([jv98.id])
  // Without its binding the printer is released, and a later connect has nothing left to go to, so
  // it rejects.
  await svc.deleteBleCacheID('2')
  await vi.waitFor(() => expect(printers.connected.size).toBe(0))
  await expect(svc.printConnnect(undefined, '2')).rejects.toThrow('打印机未连接或未选择打印机类型')
})

test('a job for another phone goes to the printer that it names, if this phone holds it', async () => {
  const {svc, print, printers} = await service()
  expect(await print('A', {macAddress: 'aa:01'})).toMatchObject({message: '当前无打印机连接'})
  await svc.detectBleDevice(jv98)
  await svc.setBleDeviveIdByScene('2')
  await print('A')
  await vi.advanceTimersByTimeAsync(1000) // it is about to be let go
  // The release after the ticket is already pending. Switching to a kept printer has to call it
  // off, or the jobs below would find no connection after 30 s.
  await svc.setBleOne2MoreModel(false)
  await vi.advanceTimersByTimeAsync(30_000)
  // A job may name the printer by address or by name, and in lower case too.
  for (const macAddress of ['aa:01', 'jv98-1']) expect(await print('B', {macAddress})).toMatchObject({code: 0})
  // One A and two Bs: the first attempt, made before a printer was bound, left nothing on the
  // paper.
  expect(text(printers.paper(jv98.id))).toBe('ABB')
})

test('bills go one after another, each under its number; the first that fails ends it', async () => {
  const {svc, host} = await service()
  await svc.detectBleDevice(jv98)
  await svc.setBleDeviveIdByScene('1')
  const print = (bills: string[], globalIds: string) =>
    new Promise(done => void svc.printBills(bills, done, {sceneId: '1', globalIds, retry: false}))
  expect(await print([billOf('A'), billOf('B')], 'a,b')).toMatchObject({code: 0})
  // The second bill is broken markup. The first has been printed by then, the second fails, and
  // the third is never begun, so its number `e` appears in no report.
  expect(await print([billOf('A'), '<main><row>', billOf('C')], 'c,d,e')).toMatchObject({code: 999})
  const reports = host.posts.flatMap(({params}) =>
    params.apiKey === 'qz-print-data-report' ? [params.jsonParam as any] : [],
  )
  // The numbers are matched to the bills by position, so `a,b` gives the first bill a and the
  // second b.
  expect(reports.map(({eventName, printData}) => `${printData.globalId} ${eventName}`)).toEqual([
    'a success',
    'b success',
    'c success',
    'd fail',
  ])
})

test('a printer that can’t be matched says why; silence is given up after 20 s', async () => {
  const {svc, printers, host} = await service()
  // A connection fails in three ways: a reason that says enough is passed on as it is, a general
  // failure becomes advice on what to check, and one that never answers runs into the time limit.
  host.spp.connectToDevice = async () => Promise.reject(new Error('打印机正在被其他手机使用'))
  await expect(svc.detectBleDevice(jv98)).rejects.toThrow('打印机正在被其他手机使用')
  host.spp.connectToDevice = async () => Promise.reject(new Error('蓝牙连接失败'))
  await expect(svc.detectBleDevice(jv98)).rejects.toThrow('1.请确认打印机是否打开')
  host.spp.connectToDevice = () => new Promise(() => {})
  // The expectation is attached before the clock moves. Otherwise the promise would reject with
  // nobody listening, and the run would count that as an error.
  const late = expect(svc.detectBleDevice(jv98)).rejects.toThrow('打印机连接超时')
  await vi.advanceTimersByTimeAsync(20_000)
  await late
  // An attempt that was given up leaves neither a matched printer nor an open connection.
  expect([svc.currMatchBleDeviceID, printers.connected.size]).toEqual([undefined, 0])
})

test('what a host prints without a scene goes to the current printer: a bill, a command, labels from their document', async () => {
  const {svc, printers} = await service()
  const nobody = await new Promise(done => svc.printBill(billOf('A'), done))
  expect(nobody).toMatchObject({code: -1})
  await svc.detectBleDevice(jv98)
  expect(await new Promise(done => svc.printBill(billOf('A'), done))).toEqual({code: 0, message: '打印成功'})
  expect(await svc._printCommand('B', {retry: false})).toMatchObject({code: 0})
  const label = '<main leftSize="16"><label printnum="2"><row>裤</row></label></main>'
  const tagged = new Promise<PrintResult | Error>(done => svc.printTag(label, {high: 30, width: 50}, done))
  expect(await tagged).toMatchObject({code: 0})
  // The bill and the command stand first as AB. The label is 30 mm high, which at 8 dots per mm
  // gives the 240 in its first line, and `printnum` gives the 2 copies there. The s flag lets the
  // dots run across line ends.
  expect(text(printers.paper(jv98.id))).toMatch(/^AB! 0 200 200 240 2 \r\nPAGE-WIDTH 384\r\n.*裤.*PRINT\r\n$/s)
  expect([svc.currConnDeviceId(), await svc.getMacAddress()]).toEqual([jv98.id, undefined]) // bound to no scene
})

test('reports: an event and an outcome stand on top; a failed request counts as one', async () => {
  const {svc, host} = await service({cluster: 'c1'})
  await svc.postPrintEvent({event: 'print_client_update_log', tag: {a: 1}})
  svc.postApiErrorEvent(new Error('offline'))
  // Two calls make four reports: one for the first event, and for the error one of its own and two
  // of a print job, `fetch` and `fail`. The second call isn't awaited, hence the waiting here.
  await vi.waitFor(() => expect(host.reports).toHaveLength(4))
  const bodies = host.reports.map(({body}) => body)
  expect(bodies[0]).toMatchObject({
    ...{event: 'print_client_update_log', key: 'success', msg: 'success', value: 1, type: 'md', sn: 'HF1'},
    tag: {a: 1, cluster: 'c1'},
  })
  expect(bodies[1]).toMatchObject({event: 'ble-print', key: 'api-error', msg: 'offline', 'connect-type': 1})
  expect(bodies.slice(2).map(({eventName}) => eventName)).toEqual(['fetch', 'fail'])
  expect(bodies[2]).toMatchObject({event: 'ble_print_log', data: {user: {sn: 'HF1'}, printData: {globalId: ''}}})
  expect(JSON.stringify(bodies)).not.toContain('secret')
  expect(['1', '2', '3', '4'].map(kind => svc.getPrinterRem(kind as '1', '1'))).toEqual([
    '打印小票',
    '打印程序',
    '云打印',
    '蓝牙程序',
  ])
})

test('an iPhone waits for a printer that says it is busy, but not for one that was let go since', async () => {
  const {svc, printers} = await service({}, {platform: 'ios', requestBluetoothPermission: async () => true})
  const a80 = {id: 'X', name: 'A80-1'}
  printers.inReach = [a80]
  const say = (state: number) => printers.answered.tell(a80.id, Uint8Array.of(2, state, 3))
  const [busy, free] = [0x13, 0x11]
  const print = (text: string) => new Promise(done => void svc.printBills([billOf(text)], done, {sceneId: '1'}))
  // The connection has to last from the match to the print, for what the printer says in between
  // is heard over it.
  await svc.setBleOne2MoreModel(false)
  await svc.detectBleDevice(a80)
  await svc.setBleDeviveIdByScene('1')
  say(busy)
  const first = print('A')
  await vi.advanceTimersByTimeAsync(5000)
  // Five seconds have passed and not a byte was sent, so the job waits before it writes anything.
  expect(printers.written).toEqual([])
  say(free)
  await vi.advanceTimersByTimeAsync(1000)
  expect(await first).toMatchObject({code: 0})
  say(busy)
  // The last word of the printer was that it is busy. This has to be forgotten with the
  // connection, or B would wait for a printer that may long be free.
  printers.drop(a80.id)
  expect(await print('B')).toMatchObject({code: 0})
})

test('the server learns which printer was connected, and of prints also where the host can’t say who it is', async () => {
  // The host can't say who it is, so the device number has to come from the `productInfo` given at
  // the start.
  const getProductInfo = async () => Promise.reject(new Error('offline'))
  const {svc, host} = await service({getProductInfo, productInfo: {deviceno: '138'}})
  await svc.detectBleDevice(tl54)
  await svc.detectBleDevice(jv98)
  await svc.postPrintEvent({event: 'ble-print'})
  const connections = () =>
    host.posts.flatMap(({params}) => (params.apiKey === 'qz-log-add-bluetooth-printer-conn' ? [params.jsonParam] : []))
  await vi.waitFor(() => expect(connections()).toHaveLength(2))
  // There is one record for each printer, in the order in which they were connected.
  expect(connections()).toMatchObject(
    [tl54, jv98].map(({id, name}) => ({jvCode: '138', bluetoothMac: id, bluetoothName: name, connStatus: '1'})),
  )
  expect(host.reports.at(-1)?.body).toMatchObject({event: 'ble-print', deviceno: '138'})
})

// Each row holds `leading`, `trailing` and the taps that get through. Of the quick a, b, c the
// first counts with `leading` and the last with `trailing`; b never does.
test.each([
  [true, false, ['a', 'd']],
  [false, true, ['c', 'd']],
  [true, true, ['a', 'c', 'd']],
])('quick taps, with the first one %s and the last one %s', async (leading, trailing, counted) => {
  testHost()
  const taps: string[] = []
  const tap = clickThrottle((name: string) => void taps.push(name), 500, leading, trailing)
  for (const name of ['a', 'b', 'c']) tap(name)
  // More than two spans of 500 ms, so d starts anew. With both edges on it still counts once,
  // since no other tap follows it.
  await vi.advanceTimersByTimeAsync(1100)
  tap('d')
  await vi.advanceTimersByTimeAsync(600)
  expect(taps).toEqual(counted)
})
