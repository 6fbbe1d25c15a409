// @vitest-environment happy-dom
import {once} from 'node:events'
import net, {type AddressInfo} from 'node:net'
import {deviceInfoOf, PrintDeviceSvc} from 'print-module/service'
import {afterEach, expect, test, vi} from 'vitest'
import {container} from '@/core/inject'
import type {LanSockets} from '@/platform/lan-sockets'
import {AddDeviceStore} from '@/print/host/addDeviceStore'
import {subtitleOf} from '@/print/host/printBleDeviceView'
import {templateQuery} from '@/print/host/printBleTemplateView'
import {askPrintProgram} from '@/print/host/printProgram'

// Replaces the global qxlog with a function that does nothing, so a call to it during these tests
// neither throws nor prints.
vi.stubGlobal('qxlog', () => {})
// One test installs fake timers. Left in place they would stop the clock for the tests after it,
// such as the last one, whose server sends half of its answer from a timeout.
afterEach(() => void vi.useRealTimers())

async function opened(given?: Parameters<AddDeviceStore['open']>[0]) {
  const store = container.resolve(AddDeviceStore)
  await store.open(given)
  return store
}

test('a host’s printer as lists show it', () => {
  const printer = deviceInfoOf({id: 3, connectTypeId: 2, scene: 3, printerInfo: {name: 'L36'}})
  expect(subtitleOf(printer)).toBe('打印程序(快递)-L36')
  // Numbers from the host become strings, and a printer without a scene gets scene '1'.
  expect(deviceInfoOf({id: 3, connectTypeId: 1})).toMatchObject({id: '3', scene: '1'})
  const params = JSON.stringify({serverIp: '10.0.0.2', serverPort: 22222, rem: '前台'})
  // What belongs to the connection is unpacked from the JSON text in params: serverIp turns up as
  // ipaddr, and the numeric port as a string.
  expect(deviceInfoOf({id: 3, connectTypeId: 4, params})).toMatchObject({
    ipaddr: '10.0.0.2',
    port: '22222',
    rem: '前台',
  })
  // A lone brace does not parse. It must neither throw nor cost the printer its other fields.
  expect(deviceInfoOf({id: 3, connectTypeId: 1, code: 'A', params: '{'})).toMatchObject({code: 'A', scene: '1'})
  // Values that were not given, here jvCode and appName, stay in the query as empty parameters,
  // and code is sent as printerNo.
  expect(templateQuery({sessionid: 's', sn: 'n'}, {printerConfigId: '3', code: 'C', scenes: '2'})).toBe(
    'sessionId=s&sn=n&jvCode=&appName=&printerConfigId=3&printerNo=C&scenes=2',
  )
})

test('kinds and uses follow the host; what was entered for a kind is there again', async () => {
  expect((await opened()).kinds.map(({name}) => name)).toEqual(['蓝牙直连', '云打印'])
  // Set on the class and not on a store, so the expectation of just two kinds has to come before
  // it.
  PrintDeviceSvc.setConfig({getEnableBTServer: () => '1', getEnablePrintApp: () => '1', getSupportScene: () => [2, 9]})
  const store = await opened()
  expect(store.kinds.map(({type}) => type)).toEqual(['1', '2', '4', '3'])
  // Of the two scenes that the host supports, only one yields a use.
  expect(store.uses.map(({name}) => name)).toEqual(['条码'])
  store.chooseKind('3')
  store.set({code: 'YL-1'})
  store.chooseKind('2')
  // Kind '2' brings its own port and its own use, and the code entered under kind '3' must not
  // show through.
  expect([store.device.port, store.device.code, store.uses.map(({name}) => name)]).toEqual([
    '22222',
    undefined,
    ['小票'],
  ])
  store.chooseKind('3')
  expect(store.device.code).toBe('YL-1')
})

test('a printer whose binding can’t be read is shown without it', async () => {
  // This printConfig is no JSON. The remark and the kind survive, and the port falls back to
  // 35555.
  const {device} = await opened({id: '4', connectTypeId: '4', scene: '1', rem: '前台', printConfig: 'x'})
  expect(device).toMatchObject({rem: '前台', connectTypeId: '4', port: '35555'})
})

// JSON without a kind counts as kind '4' and gets port 35555. A kind inside the JSON wins, and for
// '3' the clientId becomes the code. From a web address the deviceId parameter is taken.
test.each([
  ['{"clientId":"P1","serverIp":"10.0.0.3"}', {connectTypeId: '4', clientId: 'P1', ipaddr: '10.0.0.3', port: '35555'}],
  ['{"clientId":"P1","connectTypeId":3}', {connectTypeId: '3', code: 'P1'}],
  ['https://x.cn/?a=1&deviceId=D7', {connectTypeId: '3', code: 'D7'}],
])('the code %s binds a printer', async (content, device) => {
  const store = await opened()
  expect(await store.read(content)).toBe('bound')
  expect(store.device).toMatchObject(device)
  expect(await store.read(content)).toBeUndefined() // scanned again at once
})

test('of a printer that was bound before nothing stays with the next one', async () => {
  const program = '{"clientId":"P1","serverIp":"10.0.0.3"}'
  const cloud = {connectTypeId: '3', code: 'D7', clientId: 'D7', printConfig: '{"clientId":"D7"}'}
  const store = await opened()
  vi.useFakeTimers()
  const read = async (content: string) => {
    await store.read(content)
    // Puts two seconds between the readings, since a code that is scanned again at once is
    // ignored.
    vi.advanceTimersByTime(2000)
    return store.device
  }
  await read(program)
  expect(await read('https://x.cn/?deviceId=D7')).toMatchObject(cloud)
  // Naming code as undefined makes the match fail if the D7 of the cloud printer is still there.
  expect(await read(program)).toMatchObject({connectTypeId: '4', clientId: 'P1', printConfig: program, code: undefined})
  store.chooseKind('3')
  expect(store.device).toMatchObject(cloud)
  // Has to replace the clientId along with the code, or the device would still carry D7 in one of
  // them.
  store.setCloudPrinter('D8')
  expect(store.device).toMatchObject({code: 'D8', clientId: 'D8'})
})

test('a printer’s label names it; other codes are refused', async () => {
  const store = await opened()
  // The label has three parts, divided by &. The line break and the final L drop out of the first,
  // which leaves JV98-01.
  expect(await store.read('JV98-\n01L&1234&AA:01')).toBe('label')
  expect(store.bleInfo).toEqual({name: 'JV98-01', password: '1234', mac: 'AA:01'})
  // Both numbers consist of digits alone, yet the five digits and the seven are refused for
  // different reasons.
  for (const [text, why] of [
    ['https://x.cn/', '二维码数据异常'],
    ['12345', '无效的二维码'],
    ['1234567', '不包含打印机信息'],
  ] as const)
    await expect((await opened()).read(text)).rejects.toThrow(why)
})

test('a print program in the network says who it is', async () => {
  const heard: string[] = []
  const program = net.createServer(socket => {
    socket.on('data', data => {
      heard.push(String(data))
      // The answer comes in two pieces, 20 milliseconds apart. The first is no complete JSON, so
      // whoever asks has to go on collecting.
      socket.write('{"client')
      setTimeout(() => socket.write('Id":"P9"}'), 20)
    })
  })
  // Port 0 lets the system choose a free one, which is known only once the server listens.
  await once(program.listen(0, '127.0.0.1'), 'listening')
  const {port} = program.address() as AddressInfo
  expect(await askPrintProgram('127.0.0.1', port, net as unknown as LanSockets)).toBe('{"clientId":"P9"}')
  expect(heard).toEqual(['{"tcpType":"printTest"} \n'])
  // From here on new connections are refused, which has to end in undefined and not in a
  // rejection.
  program.close()
  expect(await askPrintProgram('127.0.0.1', port, net as unknown as LanSockets)).toBeUndefined()
})
