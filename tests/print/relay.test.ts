/*
 * Lets a label travel from one phone through a real server and MQTT to a phone that holds the
 * printer, and checks that it comes out once even when messages are doubled or answers lost.
 * twoPhones builds that whole way, with a job already printed when it returns. The other tests
 * take single parts of it: the server's bookkeeping of jobs in fake time, the cutting of messages
 * on the local network, the sockets between phones and the address that a phone tells the server.
 */
import {once} from 'node:events'
import {createRequire} from 'node:module'
import net, {type AddressInfo} from 'node:net'
import {printerTypes} from 'print-module/engine/models'
import {TamroPrintSvc} from 'print-module/engine/tamroPrintSvc'
import {PrintSvc} from 'print-module/service'
import {expect, onTestFinished, test, vi} from 'vitest'
import {request} from '@/core/request/client'
import {openBluetooth} from '@/platform/bluetooth'
import type {LanSockets} from '@/platform/lan-sockets'
import {networkState} from '@/platform/network'
import type {RelayJob} from '@/print/relay/commands'
import {MessageReader} from '@/print/relay/lanMessages'
import {MqttSvc} from '@/print/relay/mqttSvc'
import {Schedule} from '@/print/relay/schedule'
import {TcpSvc} from '@/print/relay/tcpSvc'
import {startServer} from '../../server/main'
import {Phones, topicsOf} from '../../server/outside/phones'
import {newWindow, startSession} from '../../server/people/sessions'
import {asOwner, testFactory} from '../server/factory'
import {testHost} from './host'

vi.stubGlobal('qxlog', () => {})
// vi.mock is moved above the imports, so the relay gets this version from the start. By default it
// knows no address; the last test gives it one for a single call.
vi.mock('@/platform/network', () => ({networkState: vi.fn(async () => ({}))}))
// An import would find the package's part for browsers.
vi.mock('mqtt', () => ({default: createRequire(import.meta.url)('mqtt')}))
const bytes = (text: string) => new TextEncoder().encode(text)

/** One phone holds a printer; another one wants to print there. */
async function twoPhones() {
  const {house, url, close} = await startServer({web: 'nowhere', plays: true})
  // Registered right after the start, so that the server is closed even if a later step of the
  // setup throws.
  onTestFinished(close)
  const printUrl = `${url}/dadurad/api.do`
  const {owner} = asOwner(house)
  // Two sessions of one user: the first holds the printer, the second asks for prints.
  const [holder = '', sender = ''] = [owner, owner].map(user => startSession(house.db, user))
  const post = async (sessionId: string, apiKey: string, jsonParam: object) =>
    (await request.postFullUrl(printUrl, {apiKey, sessionId, jsonParam})).data

  testHost({
    ...openBluetooth(() => `${url}/dadurad/`),
    // Whatever the engine posts goes out in the holder's name.
    post: (address, params) => request.postFullUrl(address, {...params, sessionId: holder}),
  })
  // The simulated printers take no time, so the waits below depend on the connection alone.
  for (const printer of house.printers.all) printer.speed = Number.POSITIVE_INFINITY
  // Both services are singletons. One left from the test before would still have that test's
  // server address and session, so getInstance has to build new ones.
  for (const Svc of [TamroPrintSvc, PrintSvc]) Reflect.set(Svc, 'instance', undefined)
  const svc = PrintSvc.getInstance()
  await svc.setConfig({
    needScene: true,
    getPrinterTypes: () => printerTypes,
    productInfo: {sn: 'HF1', url: printUrl, sessionid: holder},
  })
  await svc.startScan()
  const {id, name} = house.printers.find('JV98-01').model
  await svc.setBleOne2MoreModel(false)
  await svc.detectBleDevice({id, name})
  // The same scene as in the label and in printByData below; there the print is addressed to it.
  await svc.setBleDeviveIdByScene('2')

  const jobs: RelayJob[] = []
  // Collects the server's address at each connection and the command name of each message, in the
  // order they come.
  const news: string[] = []
  const relay = new MqttSvc(new TcpSvc(undefined))
  const product = {product: 'printAppAndroid', productVersion: '1', productCode: 'x', printUrl, sessionId: holder}
  await relay.init(product, {
    printByData(job) {
      // Noted before it is printed, so jobs counts what reached the phone, whatever the printer
      // does with it.
      jobs.push(job)
      const {content = '', macOrName, globalId} = job
      // With retry off, a print that fails here isn't offered to the server again, from where it
      // has just come.
      svc.printCommand(content, () => {}, {sceneId: '2', macAddress: macOrName, globalIds: globalId, retry: false})
    },
    disConnectPrinter: () => {},
    uploadLogFile: () => {},
    onMqttConnect: ({server}) => void news.push(server),
    onReceivedMessage: ({message}) => void news.push(JSON.parse(message).command_name),
  })
  onTestFinished(() => relay.stop())

  const content = 'SIZE 60 mm,40 mm\r\nCLS\r\nTEXT 20,20,"TSS24.BF2",0,1,1,"裤 \\["]M\\["]"\r\nPRINT 1\r\n'
  const label = {globalId: 'g1', sceneId: '2', contentType: 'barcode', content, macOrName: name}
  const reprint = (more: object = {}) => post(sender, 'qz-print-schedule-rePrint', {...label, ...more})
  // What came out of this one printer, as opposed to what was sent to the phone.
  const tickets = () => house.outbox.entries.flatMap(({to, tickets = []}) => (to === name ? tickets : []))
  // Asks until the phone is connected and has printed. Each test that uses this therefore begins
  // with g1 printed and one entry in jobs.
  await vi.waitFor(async () => expect(await reprint()).toEqual({result: true}), 8000)
  const [device = ''] = house.phones.listening
  return {house, url, holder, device, relay, jobs, news, name, content, reprint, tickets, post}
}

test('a label that one phone can’t print comes out of the printer that another one holds, once', async () => {
  const {house, url, holder, device, relay, jobs, news, name, content, reprint, tickets, post} = await twoPhones()
  // The same globalId again: the answer is yes, but no second job goes to the phone.
  expect(await reprint()).toEqual({result: true})
  expect(jobs).toHaveLength(1)
  expect(jobs[0]?.content).toBe(content)
  // The escaped quotes of the command are plain ones on paper.
  expect(tickets().map(({text}) => text)).toEqual(['裤 "M"'])

  expect(news).toEqual([url.replace('http://', ''), 'PRINT'])
  const told = vi.spyOn(house.phones, 'hear')
  relay.publishMessageAll({shop: 'A'})
  await vi.waitFor(() =>
    expect(told).toHaveBeenLastCalledWith(
      device,
      expect.stringMatching(/properties\/report$/),
      expect.stringMatching(/"runTime":\d+.*"shop":"A"/),
    ),
  )

  // The app leaves the screen and comes back.
  const {listening} = house.phones
  relay.disconnectMqtt()
  await vi.waitFor(() => expect(listening.size).toBe(0))
  relay.reConnectMqtt()
  await vi.waitFor(() => expect([...listening]).toEqual([device]), 5000)

  expect(await reprint({globalId: 'g2', macOrName: 'CC3-7'})).toEqual({result: false}) // nobody holds it
  house.printers.find(name).set({isOutOfPaper: true})
  // The phone's own reason comes back with the refusal.
  expect(await reprint({globalId: 'g3'})).toEqual({result: false, error: '打印机缺纸，请装好纸后重试'})
  await post(holder, 'qz-print-printer-disconnect', {})
  expect(await reprint({globalId: 'g4'})).toEqual({result: false})
  // g1 and g3. Nobody held a printer for g2 and g4, so these never reached the phone.
  expect(jobs).toHaveLength(2)
})

test('on a bad network a job comes out once; neither a short break nor nonsense keeps others from coming', async () => {
  const {house, device, relay, news, jobs, reprint, tickets} = await twoPhones()
  // A server address has a colon in it, a command name has none.
  const connections = () => news.filter(one => one.includes(':'))
  // Cuts the socket without an MQTT goodbye. The client has to notice and connect again by itself.
  Reflect.get(relay, 'client').stream.destroy()
  await vi.waitFor(() => expect(connections()).toHaveLength(2), 8000)
  // Taken before send is replaced below; the replacement calls it twice for each message.
  const {send} = house.phones
  const nonsense = [
    'null',
    '{',
    '{"command_name":"PRINT","paras":null}',
    '{"command_name":"PRINT","paras":{"content":5}}',
  ]
  // Neither text that doesn't parse nor a command with the wrong content may stop the listener:
  // the job below still has to come through.
  for (const message of nonsense) send(`${topicsOf(device)}sys/messages/down`, message)
  house.phones.send = (...message) => {
    for (const _ of ['sent', 'sent again']) send(...message)
  }
  vi.spyOn(house.phones, 'hear').mockReturnValue() // the phone's answer is lost
  // The server no longer hears what the phone says over MQTT, so the result has to reach it by
  // another way.
  expect(await reprint({globalId: 'g2'})).toEqual({result: true})
  // g1 and g2, each once, although the message for g2 was delivered twice.
  expect([jobs.length, tickets().length]).toEqual([2, 2])
})

test('a job that another phone has taken is not called lost because it takes long', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const {db, house, books} = testFactory()
  const {owner} = asOwner(house)
  const [holder = '', sender = ''] = [owner, owner].map(user => startSession(db, user))
  const phones = new Phones(db)
  const device = newWindow(holder)
  // No MQTT connection exists in this test, so the phone is entered as listening by hand.
  phones.listening.add(device)
  // An older app doesn't say under which name it listens.
  phones.update({...books.who, sessionId: holder}, '138', [{name: 'JV98-01'}])
  const sent: {paras: {globalId: string; content: RelayJob}}[] = []
  phones.send = (_topic, message) => void sent.push(JSON.parse(message))
  // The printer's name is in lower case here and in capitals where it was announced; both must
  // count as the same.
  const print = (globalId = 'g') =>
    phones.print({...books.who, sessionId: sender}, {globalId, macOrName: 'jv98-01', sceneType: 2, content: 'X'})
  const report = (result: boolean) => phones.report({...books.who, sessionId: holder}, 'g', {result})
  // Messages without content only ask about a job. Those with content could be printed, so they
  // alone are counted.
  const jobs = () => sent.filter(({paras}) => paras.content.content).length

  const first = print()
  // Answers the message sent last, in the form in which a phone replies to a command.
  const answer = (exec: number) => {
    const paras = {globalId: sent.at(-1)?.paras.globalId, printResult: {exec}}
    phones.hear(device, `$oc/devices/${device}/sys/commands/response/request_id=1`, JSON.stringify({paras}))
  }
  answer(1)
  await vi.advanceTimersByTimeAsync(70_000)
  // Taken but without a result after 70 s: the sender is told that it is still being printed, not
  // that it failed.
  expect(await first).toEqual({result: false, isPrinting: true})
  // The second request joins the job under way; the report then settles it, and a third gets the
  // known result at once.
  const second = print()
  report(true)
  expect(await second).toEqual({result: true})
  expect(await print()).toEqual({result: true})
  expect(jobs()).toBe(1)

  expect(await phones.waitFor(books.who, 'g')).toEqual({result: true})

  // Its first answer was lost, and the app there was closed in the middle: it doesn't know of the job any more.
  const told = {result: false, error: expect.stringContaining('可能已打印了一部分')}
  const third = print('h')
  await vi.advanceTimersByTimeAsync(10_000)
  answer(2)
  // The repeated request gets the same warning and sends nothing, since a part may be on paper
  // already.
  expect([await third, await print('h')]).toEqual([told, told])
  // A new object on the same database knows the outcome, so it doesn't live in memory alone.
  expect(await new Phones(db).waitFor(books.who, 'g')).toEqual(told) // after a start of the server
  // Nobody hears of the phone any more.
  const fourth = print('i')
  await vi.advanceTimersByTimeAsync(40_000)
  expect(await fourth).toEqual(told)
  // g, h and i, each sent with its content once, however often it was asked for.
  expect(jobs()).toBe(3)
})

test('each window of a browser has its own connection, and the printers that it holds', async () => {
  const {house, holder, name, reprint, post, tickets} = await twoPhones()
  const {connectInfo} = await post(holder, 'qz-print-schedule-connect', {})
  const {userName, clientId, password} = connectInfo
  // The name is new and not yet listening, so it differs from that of the holder's first window,
  // although both share a session.
  expect([clientId, house.phones.listening.has(clientId), password]).toEqual([userName, false, holder])
  // An empty list from this window must not take away the printer that the other window holds.
  await post(holder, 'qz-print-schedule-update', {userName, bluetoothInfo: []})
  // Nobody else's name is taken.
  await post(holder, 'qz-print-schedule-update', {userName: 'x', bluetoothInfo: []})
  expect(house.phones.held).toEqual([name])
  expect(await reprint({globalId: 'g2'})).toEqual({result: true})
  expect(tickets()).toHaveLength(2)
})

test('messages between phones are put together however they are cut; a peer has no say in another’s', () => {
  // Feeds the chunks to one reader and returns, for each chunk, the messages that it completed.
  const cut = (...chunks: string[]) => {
    const reader = new MessageReader()
    return chunks.map(chunk => reader.read(bytes(chunk)))
  }
  expect(cut('a \nb \n')).toEqual([['a', 'b']])
  // A message ends with a space and a line break, and even these two may arrive apart.
  expect(cut('a ', '\nb', ' \n')).toEqual([[], ['a'], ['b']])
  // A line break without the space before it belongs to the message; an empty message is dropped.
  expect(cut('a\n', 'b \n \n')).toEqual([[], ['a\nb']])
  const reader = new MessageReader()
  const chinese = bytes('裤 \n')
  // 裤 has three bytes in UTF-8 and is cut after the second, so bytes have to be kept and not
  // decoded chunk by chunk.
  expect([reader.read(chinese.slice(0, 2)), reader.read(chinese.slice(2))]).toEqual([[], ['裤']])
  // Without an end in sight the reader would have to keep everything, so it gives up instead.
  expect(() => reader.read(new Uint8Array(70_000))).toThrow('too long')
})

test('phones of one network ask each other to let a printer go', async () => {
  const servers: net.Server[] = []
  const sockets = {
    ...net,
    // A phone's library loses what is written just before the end.
    createConnection(options: net.TcpNetConnectOpts, connected: () => void) {
      const socket = net.createConnection(options, connected)
      // Writes nothing and reports success. The requests below arrive all the same, so they must
      // be handed over with the end of the connection.
      socket.write = () => true
      return socket
    },
    createServer: (accept: (socket: net.Socket) => void) => {
      const server = net.createServer(accept)
      servers.push(server)
      return server
    },
  } as unknown as LanSockets
  const asked: unknown[] = []
  // With port 0 the system picks a free one, which is read from the server below.
  const tcp = new TcpSvc(sockets, 0)
  const callBack = {disConnectPrinter: (request: object) => asked.push(request)}
  tcp.startSocket(callBack)
  // A second start must not open a second server.
  tcp.startSocket(callBack)
  expect(servers).toHaveLength(1)
  const [server] = servers
  // The event comes once; waiting for it after the server is listening would never end.
  if (server && !server.listening) await once(server, 'listening')
  const {port} = (server?.address() ?? {}) as AddressInfo
  // What follows the question mark is the printer to let go. Without it the request names none.
  await tcp.askToRelease([`127.0.0.1:${port}?JV98-01`, `127.0.0.1:${port}`])
  await vi.waitFor(() => expect(asked).toHaveLength(2))
  // Two connections may be served in either order.
  expect(asked).toEqual(expect.arrayContaining([{macOrName: 'JV98-01'}, {}]))
  // The second argument is the phone's own address, which is left out. The count at the end proves
  // that nothing arrived.
  await tcp.askToRelease([`127.0.0.1:${port}?own`], '127.0.0.1')

  const peer = net.connect(port, '127.0.0.1')
  // The nonsense is skipped and the request behind it, in the same chunk, still answered.
  peer.write('nonsense \n{"tcpType":"getPrinterInfo"} \n')
  const [answer] = await once(peer, 'data')
  expect(JSON.parse(String(answer))).toBeInstanceOf(Array)
  // A server closes only when its last connection has ended, so the peer goes first.
  peer.destroy()
  tcp.disconnectSocket()
  if (server) await once(server, 'close')
  expect(asked).toHaveLength(2)
})

test('other phones learn from this one where it is: a server elsewhere sees only the way out of the factory', async () => {
  const told = vi.spyOn(request, 'postFullUrl').mockResolvedValue({code: 0, data: {serverIp: '61.1.1.1'}})
  onTestFinished(() => told.mockRestore())
  const schedule = new Schedule({product: 'printAppAndroid', productVersion: '1', productCode: 'x', printUrl: ''})
  // Without an address of its own the phone has to take the one that the server saw.
  expect(await schedule.update([], 36666)).toBe('61.1.1.1')
  vi.mocked(networkState).mockResolvedValueOnce({address: '192.168.1.7', wifiName: '车间'})
  // Now its own address wins, though the server still answers with the other one.
  expect(await schedule.update([], 36666, '61.1.1.1')).toBe('192.168.1.7')
  const jsonParam = expect.objectContaining({serverIp: '192.168.1.7', wifiName: '车间'})
  expect(told).toHaveBeenLastCalledWith('', expect.objectContaining({jsonParam}), {timeout: 3000})
})
