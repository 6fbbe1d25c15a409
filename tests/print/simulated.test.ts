/*
 * Feeds print commands to simulated printers and checks the tickets, the notes about what went
 * wrong and the answers to the phone. Most tests talk to a printer directly through `connected`:
 * they write bytes and then call `printed`, which disconnects and so ends the job, and therefore
 * comes last. Codes are checked by drawing a ticket and scanning its picture. The last test goes
 * over the network, with `phone` as the client of the server's socket and plain requests for the
 * settings and the outbox.
 */
import {once} from 'node:events'
import sharp from 'sharp'
import {expect, onTestFinished, test} from 'vitest'
import {WebSocket} from 'ws'
import type {PrinterNews, SimulatedPrinter} from '@/platform/bluetooth/messages'
import {startServer} from '../../server/main'
import {Outbox} from '../../server/outside/outbox'
import {Printers} from '../../server/played/printers/printers'
import {pictureOf, type Ticket} from '../../server/played/printers/sheet'
import {codesIn} from '../server/barcodes'

type Answer = {printers?: SimulatedPrinter[]; error?: string}

const lines = (...texts: string[]) => Buffer.from(texts.map(text => `${text}\r\n`).join(''))
/**
 * Node stops at the first character that isn't a hex digit and gives no error, so the spaces that
 * make the commands readable have to go first.
 */
const hex = (text: string) => Buffer.from(text.replace(/\s/g, ''), 'hex')

/** A printer that doesn't take its time, and a phone connected to it. */
function connected(name = 'JV98-01') {
  const outbox = new Outbox()
  // The last argument is the password that some printers want to hear before they print.
  const printers = new Printers(outbox, '888888')
  const printer = printers.find(name)
  printer.speed = Number.POSITIVE_INFINITY
  const answers: string[] = []
  // The printer knows a phone by this object, so connecting, writing and disconnecting must all
  // use the same one. Latin-1 keeps each answered byte as one character.
  const link = {heard: (bytes: Uint8Array) => answers.push(Buffer.from(bytes).toString('latin1')), lost: () => {}}
  printer.connect(link)
  const write = (...parts: Uint8Array[]) => printer.write(link, Buffer.concat(parts))
  /** Its last job, once the phone has gone. */
  const printed = () => {
    printer.disconnect(link)
    const [entry] = outbox.entries
    // The empty list stands in when nothing was printed and there is no entry; otherwise the
    // entry's own tickets replace it.
    return {tickets: [], ...entry}
  }
  return {outbox, printer, link, answers, write, printed}
}

/**
 * Barcode readers need a blank margin beside a code, and one that reaches the edge of the paper
 * would have none.
 */
const png = (ticket: Ticket) => sharp(Buffer.from(pictureOf(ticket))).extend({left: 30, right: 30, background: 'white'})

/**
 * Sorted, because the order in which a reader finds the codes on a picture says nothing.
 */
const scanned = async (ticket?: Ticket) =>
  ticket && (await codesIn(new Blob([new Uint8Array(await png(ticket).png().toBuffer())]))).sort()

test('a receipt: sizes, alignment, codes, a cut', async () => {
  const {write, answers, printed} = connected()
  // In the barcode the byte 0A is a length and covers the ten bytes from 7B42 to 38. After 7B43
  // each byte stands for two digits, so 0C 22 38 reads 12, 34, 56.
  await write(
    hex('1B40 1B6101 1C210C 1B2130 D6D0 41 0A'), // centred, twice as large: 中A
    hex('1C2100 1B2100 1B6100 BACFBCC6 20 31322E35 8139EE39 0D0A'), // 合计 12.5㐀
    hex('1D6850 1D7702 1D6B490A 7B42 4E6F2E 7B43 0C2238'), // the manual's example: No.123456
    hex('1B4A28 1D286B03003143 06 1D286B0B00315030 4142436162633132 1D286B0300315130'),
    hex('0A 1007 35 1D4941 1D5631'),
  )
  const {tickets, kind, to, notes} = printed()
  expect({kind, to, notes}).toEqual({kind: '打印', to: 'JV98-01', notes: undefined})
  expect(tickets).toMatchObject([{kind: '小票', width: 576, copies: 1, text: '中A\n合计 12.5㐀'}])
  expect(await scanned(tickets[0])).toEqual(['Code128 No.123456', 'QRCode ABCabc12'])
  // Only the two questions in the last row are answered. The first gets S and its own last byte
  // back, 35 being the character 5.
  expect(answers).toEqual(['S5', 'V1.06'])
})

test('a label is scanned back from its picture', async () => {
  const {write, printed} = connected()
  // Sizes in mm become 8 dots each, so 60 by 40 mm is 480 by 320. The text spells a quotation mark
  // as \["] because a bare one would end it. TURN is no command: it is noted, and what follows is
  // still carried out.
  await write(
    lines('SIZE 60 mm,40 mm', 'GAP 2 mm', 'DIRECTION 0', 'REFERENCE 10,10', 'CLS '),
    Buffer.concat([Buffer.from('TEXT 10,0,"TSS24.BF2", 0,2,2,"'), hex('BFEEBAC5'), Buffer.from(' A\\["]1"\r\n')]),
    lines('BOX 0,0,450,300,2', 'BAR 10,60,400,2', 'BARCODE 20,80,"EAN13",80,2,0,2,4,"4006381333931"'),
    lines('QRCODE 300,80,H,4,A,0,"ABCabc123"', 'TURN 1', 'PRINT 1,3'),
    // Not cleared, so it is there once more.
    lines('BARCODE 20,200,"128",50,0,0,2,4,"A-001"', 'PRINT 1'),
  )
  const {tickets, notes} = printed()
  expect(notes).toEqual(['未知命令 TURN 1'])
  expect(tickets).toMatchObject([
    {kind: '标签', width: 480, height: 320, copies: 3, text: '款号 A"1'},
    {copies: 1, text: '款号 A"1'},
  ])
  expect(await scanned(tickets[0])).toEqual(['EAN13 4006381333931', 'QRCode ABCabc123'])
  expect(await scanned(tickets[1])).toEqual(['Code128 A-001', 'EAN13 4006381333931', 'QRCode ABCabc123'])
})

test('a page of a portable printer', async () => {
  const {write, printed} = connected('CC3-7')
  // The first line gives the height of 320 dots and 2 copies. The stray spaces around some
  // commands must not matter, except inside the text, where both of them are kept.
  await write(
    lines('! 0 200 200 320 2 ', 'PAGE-WIDTH 480', 'SETMAG 2 2', 'SETBOLD 0', 'CENTER'),
    Buffer.concat([Buffer.from('T 24 0 0 10 '), hex('B2C3B4B2'), Buffer.from('  01\r\n')]),
    lines('LEFT', 'BARCODE-TEXT 7 0 5 ', 'BARCODE 128 2 1 50 30 80 HORIZ.', ' BARCODE-TEXT OFF '),
    lines('B QR 330 80 M 2 U 5 ', 'MA,QR code ABC123', 'ENDQR', 'BOX 0 0 480 320 2', 'FORM', 'PRINT'),
  )
  const {tickets, notes} = printed()
  expect(notes).toBeUndefined()
  expect(tickets).toMatchObject([{kind: '标签', width: 480, height: 320, copies: 2, text: '裁床  01'}])
  expect(await scanned(tickets[0])).toEqual(['Code128 HORIZ.', 'QRCode QR code ABC123'])
})

test('a pause page tears a receipt off; without one a page is a part of it', async () => {
  const {write, printed} = connected()
  // Its lines end without a carriage return, unlike those of `page`, and have to be understood as
  // well.
  const pause = '! 0 200 200 5 1\nWAIT 24 \nTEXT 5 0 0 20 DELAY 3 SECONDS \nPRINT \n'
  const page = lines('! 0 200 200 40 1', 'T 24 0 0 0 B', 'PRINT')
  // B is a page in the middle of a receipt and joins A and C on one ticket. After the pause page D
  // starts a second one, and the pause page itself leaves no ticket.
  await write(hex('1B40 410A'), page, hex('1B6100 430A'), Buffer.from(pause), hex('1B40 440A'))
  expect(printed().tickets.map(({text}) => text)).toEqual(['A\nB\nC', 'D'])
})

test('pictures are black where the printer burns, in each language', async () => {
  const {write, printed} = connected()
  // The left half of sixteen dots, twice below each other. The third byte could be taken for the end of a line.
  await write(
    hex('1D763000 0200 0200 FF00 FF0A 0A 1D5631'),
    lines('SIZE 16 dot,8 dot', 'CLS'),
    Buffer.concat([Buffer.from('BITMAP 0,0,2,2,0,'), hex('00FF00F5 0D0A')]),
    lines('PRINT 1', '! 0 200 200 8 1', 'PAGE-WIDTH 16', 'EG 2 2 0 0 FF00FF0A', 'PRINT', '! 0 200 200 8 1', 'PW 16'),
    Buffer.concat([Buffer.from('CG 2 2 0 0 '), hex('FF00FF0A 0D0A')]),
    lines('PRINT'),
  )
  const {tickets, notes} = printed()
  expect(notes).toBeUndefined()
  // One ticket for each way of sending the picture. BITMAP takes 0 for black, so its bytes are the
  // inverse of the others: 00FF00F5 against FF00FF0A.
  for (const ticket of tickets) {
    const dots = await sharp(Buffer.from(pictureOf(ticket)))
      .extract({left: 0, top: 0, width: 16, height: 2})
      .greyscale()
      .raw()
      .toBuffer()
    const rows = [dots.subarray(0, 16), dots.subarray(16)].map(row =>
      [...row].map(dot => (dot < 128 ? '#' : '.')).join(''),
    )
    // The last byte of the second row is 0A, or 00001010 in bits, which gives `....#.#.` when the
    // highest bit is leftmost.
    expect(rows).toEqual(['########........', '########....#.#.'])
  }
  expect(tickets).toHaveLength(4)
})

test('what can’t be printed is said', async () => {
  const {write, printed} = connected()
  // The zero after 31 32 ends the barcode, so the 30 behind it is ordinary text. That is the 0 on
  // the ticket, and it shows that printing goes on after a bad code.
  await write(hex('1B40 1B7F 410A 1D7706 1D6B08'), Buffer.from('A-very-long-code-0001\0'), hex('1D6B0231320030'))
  await write(
    lines('', 'SIZE 60 mm,40 mm', 'TEXT x,1,"TSS24.BF2",0,1,1,"A"', 'TEXT 1,1,"none",0,1,1,"A"', 'BAR 1,1,9,9'),
  )
  const {tickets, notes} = printed()
  expect(tickets.map(({text}) => text)).toEqual(['A\n0'])
  // The notes follow the order of the commands. The missing PRINT comes last, because it is
  // certain only once the phone has gone.
  expect(notes).toEqual([
    '未知命令 1B 7F',
    '条码比纸宽，没有打印 Code128 A-very-long-code-0001',
    '条码内容有误 EAN13 12',
    '数字有误 x',
    '没有字体 none',
    '没有收到 PRINT，最后一张标签没有打印',
  ])
})

test('a hundred labels are one entry of the outbox', async () => {
  const {outbox, write, printed} = connected()
  // Each label is a write of its own, but the phone stays connected, and it is the connection that
  // makes them one job.
  for (let i = 0; i < 100; i++) await write(lines('CLS', `TEXT 0,0,"3",0,1,1,"${i}"`, 'PRINT 1'))
  expect(printed().tickets.map(({text}) => text)).toEqual(Array.from({length: 100}, (_, i) => String(i)))
  expect(outbox.entries).toHaveLength(1)
})

test('a receipt without an end is torn off now and then', async () => {
  const {write, printed} = connected()
  await write(Buffer.from('A\n'.repeat(2000)))
  const lengths = printed().tickets.map(({text}) => text.split('\n').length)
  // The paper is torn off after 800 lines, so 2000 lines give two full pieces and a rest of 400.
  expect(lengths).toEqual([800, 800, 400])
})

test('a full buffer keeps the phone waiting until there is paper again', async () => {
  const {printer, link, answers, write, printed} = connected()
  printer.set({isOutOfPaper: true, isOpen: true})
  // These 4096 bytes are taken at once though nothing can be printed. The next write finds the
  // buffer full and has to wait.
  await write(Buffer.alloc(4096, 'A'))
  let isTaken = false
  const taken = write(hex('0A 1D5631')).then(() => {
    isTaken = true
  })
  // Lets everything that is ready run first; without it the flag would be false even if the write
  // had been taken.
  await new Promise(setImmediate)
  expect(isTaken).toBe(false)
  // Answered in spite of all that waits.
  void printer.write(link, hex('10084A56'))
  expect(answers).toEqual(['\x03'])
  printer.set({isOutOfPaper: false, isOpen: false})
  await taken
  // The row of As is wider than the paper and gets broken into lines, so the breaks are removed
  // before counting that no byte was lost.
  expect(printed().tickets[0]?.text.replaceAll('\n', '')).toBe('A'.repeat(4096))
})

test('some printers print nothing before they have heard the password', async () => {
  const {printer, link, write, printed, outbox} = connected('XT423-1')
  await write(Buffer.from('A\n'))
  printer.disconnect(link)
  // What comes before the password is thrown away and leaves no entry, not even an empty one.
  expect(outbox.entries).toEqual([])
  printer.connect(link)
  // The password is split over two writes and the second also carries the first text, so it has to
  // be recognised across writes and cut off exactly.
  await write(Buffer.from('8888'))
  await write(Buffer.from('88B\n'))
  expect(printed().tickets.map(({text}) => text)).toEqual(['B'])
})

test('phones use the printers over the network, one at a time; a job that broke off is sent again', async () => {
  const {url, outbox, house, close} = await startServer({plays: true})
  onTestFinished(close)
  // The server takes phones both at its root and under this path.
  const [anna, ben] = [await phone(url), await phone(`${url}/dadurad`)]
  const found = (await anna.ask({do: 'search'})).printers ?? []
  const {id} = found.find(({name}) => name === 'JV98-01') ?? {id: ''}
  expect(found).toHaveLength(6)
  // An answer carries the number of its call. The search was 1, so this is 2, and a success has
  // nothing more to say.
  expect(await anna.ask({do: 'connect', id})).toEqual({call: 2})
  expect(await ben.ask({do: 'connect', id})).toMatchObject({error: '打印机正在被其他手机使用'})
  // Only the phone that holds the connection can write.
  expect(await ben.ask({do: 'write', id, data: 'QQ=='})).toMatchObject({error: '数据传输失败'})
  expect(await ben.ask({do: 'connect', id: 'x'})).toMatchObject({error: '没有这台打印机'})

  const set = (changes: object) =>
    fetch(`${outbox}/printers/${id}`, {
      method: 'PATCH',
      headers: {'content-type': 'application/json'},
      body: JSON.stringify(changes),
    })
  // The switch takes true or false; a 1 is refused.
  expect(await (await set({isOff: 1})).json()).toMatchObject({code: -1})
  // The first two commands take 23 bytes, so a break after 30 falls inside TEXT. The entry then
  // says that the last command is incomplete, and nothing was printed.
  expect(await (await set({dropsAfter: 30})).json()).toEqual({code: 0})
  const data = lines('SIZE 60 mm,40 mm', 'CLS', 'TEXT 0,0,"3",0,1,1,"A"', 'PRINT 1').toString('base64')
  expect(await anna.ask({do: 'write', id, data})).toMatchObject({error: '数据传输失败'})
  expect(anna.events).toEqual([{event: 'disconnected', id}])
  expect(house.outbox.entries).toMatchObject([{title: '没有打印出来', notes: ['最后一条指令不完整']}])

  await anna.ask({do: 'connect', id})
  // The same bytes go through now: the break befell one connection and doesn't repeat itself on
  // the next.
  await anna.ask({do: 'write', id, data})
  await anna.ask({do: 'write', id, data: hex('1007 31').toString('base64')})
  await expect.poll(() => anna.events[1]).toEqual({event: 'data', id, data: 'UzE='})
  const [entry] = await (await fetch(`${outbox}/entries`)).json()
  expect(entry).toMatchObject({title: '标签', to: 'JV98-01', sheetCount: 1, tickets: [{text: 'A'}]})
  const picture = await fetch(`${outbox}/entries/${entry.id}/tickets/0`)
  expect((await sharp(await picture.arrayBuffer()).metadata()).width).toBe(480)

  // Switching a printer off ends its connection and hides it from a search. A phone that still
  // knows its id is told that it doesn't respond.
  await set({isOff: true})
  await expect.poll(() => anna.events[2]).toEqual({event: 'disconnected', id})
  expect((await ben.ask({do: 'search'})).printers).toHaveLength(5)
  expect(await ben.ask({do: 'connect', id})).toMatchObject({error: expect.stringContaining('没有响应')})
  // A message without a call number can't be answered, and the server closes the socket.
  ben.socket.send('{"do":"search"}')
  await once(ben.socket, 'close')
  await expect(phone(`${url}/printer`)).rejects.toThrow()
})

/**
 * Connects to the server and sorts what it sends: news with an `event` is collected in order, the
 * rest is handed to the call whose number it bears. If the socket fails to open, `once` rejects,
 * and so does this.
 */
async function phone(url: string) {
  const socket = new WebSocket(`${url.replace('http', 'ws')}/printers`)
  const events: PrinterNews[] = []
  const answers = new Map<number, (answer: Answer) => void>()
  let last = 0
  socket.on('message', message => {
    const news = JSON.parse(String(message))
    if (news.event) events.push(news)
    else answers.get(news.call)?.(news)
  })
  await once(socket, 'open')
  const ask = (call: object) =>
    new Promise<Answer>(answered => {
      // The number is raised before it is used, so calls count from 1. The waiting entry is stored
      // before sending, so that no answer can come too early.
      answers.set(++last, answered)
      socket.send(JSON.stringify({call: last, ...call}))
    })
  return {socket, events, ask}
}
