/*
 * Checks the bytes and the timing of bills printed from XML templates. `templateEngine` connects a
 * pretend printer, `svc.printBill` writes to it, and `paper()` gives back what arrived, without
 * the opening question about the printer's state. Time is faked: `through` runs the timers until a
 * bill is done, while tests that look at a moment in between advance the clock by hand. Unless the
 * printer answers that question, a bill starts only after 300 ms, which many of the numbers below
 * include.
 */
import {toBase64, toUtf8} from 'print-module/engine/bytes'
import svc, {BTType, DeviceType} from 'print-module/template-engine'
import {afterEach, beforeEach, describe, expect, test, vi} from 'vitest'
import {templateEngine, through} from './templateEngine'

beforeEach(() => void vi.useFakeTimers())
// The count has to be taken while the fake timers are still installed. A timer left here would be
// a wait or time-out that the engine forgot to clear.
afterEach(() => {
  expect(vi.getTimerCount(), 'timers left over').toBe(0)
  vi.useRealTimers()
})

const {SPRT_890, SPRT_587, SPRT_L53I, SPRT_TL54, SPRT_TL54_80, ZK_CD41, JV_98, HY_N31BT} = DeviceType

/** Without any space at the end, so that only what a test is about shows. */
const billOf = (rows: string, attributes = '') => `<main marginBottom="0" ${attributes}>${rows}</main>`
const letters = (hex: string) => new TextDecoder().decode(Uint8Array.from(Buffer.from(hex, 'hex')))

describe('what a row becomes', () => {
  // The expected bytes are hexadecimal, with spaces just for reading. Text is in a Chinese
  // encoding, not UTF-8: 中 is `d6d0`, and the rare 㐀 takes the four bytes `8139ee39`.
  test.each([
    ['text', '<row align="center" font="2">A中B</row>', '1b6101 1b2130 41 1c210c d6d0 1b2130 42 0a'],
    ['plain text', '<row>AB</row>', '1b2100 4142 0a'],
    ['a rare name', '<row>㐀</row>', '1c2100 8139ee39 1b2100 0a'],
    ['an empty row', '<row/>', '1b2100 0a'],
    ['a text with commands', '<row>A&#27;@&#16;B</row>', '1b2100 414042 0a'],
    ['printer commands', '<row cpcl="1" align="center">中&#13;&#10;A</row>', 'd6d0 0d0a 41'],
    [
      'codes',
      '<row><image imagetype="qrcode" url="Q" toprem="扫"/><image imagetype="barcode" url="1"/></row>',
      '0a c9a8 0a 1d5a02 1b5a005108 0100 51 1d6850 1d7702 1d6b08 31 000a',
    ],
  ])('%s', async (_what, row, bytes) => {
    const {paper} = await templateEngine()
    await through(svc.printBill(billOf(row), {id: HY_N31BT}))
    // `1b40` resets the printer at the start of a copy, and the last `0a` is there even with a
    // bottom margin of 0.
    expect(paper()).toBe(`1b40${bytes.replaceAll(' ', '')}0a`)
  })
})

// `showInNum` counts copies from 0 and an empty one means no limit, so B is in the first and third
// copy. `pageOfNotPrintBarcode` counts from 1 and names the first copy without images: 2 leaves
// them in one copy, 1 in none, and -1 sets no end.
test.each([
  ['shown in some copies', '<row>A</row><row showInNum="0, 2">B</row><row showInNum="">C</row>', '', 'ABC AC ABC'],
  ['images up to the second copy', '<row>A</row><row><image imagetype="barcode" url="9"/></row>', '2', 'A9 A A'],
  ['images never', '<row>A</row><row><image imagetype="barcode" url="9"/></row>', '1', 'A A A'],
  ['images always', '<row>A</row><row><image imagetype="barcode" url="9"/></row>', '-1', 'A9 A9 A9'],
])('rows of each copy: %s', async (_name, rows, firstWithout, copies) => {
  const {paper} = await templateEngine()
  await through(svc.printBill(billOf(rows, `printnum="3" pageOfNotPrintBarcode="${firstWithout}"`)))
  // The reset marks where a copy starts; the piece before the first one is empty and dropped.
  const printed = paper().split('1b40').slice(1)
  expect(printed.map(copy => letters(copy).replace(/[^A-C9]/g, '')).join(' ')).toBe(copies)
})

// Numbers in these commands have their low byte first: `4002` is 0x0240, a width of 576 dots, and
// `2000` is a margin of 32. The model with a margin gets no `1b40` at all.
test.each([
  ['none known', undefined, '1b40'],
  ['logo', SPRT_L53I, '1b401d6c03'],
  ['page width', SPRT_TL54_80, '1b401d574002'],
  ['left margin', ZK_CD41, '1d4c20001d57f002'],
])('a copy begins as its model wants it: %s', async (_name, id, beginning) => {
  const {paper} = await templateEngine()
  // The 3 comes back as the last byte of `1d6c03`, for the model that prints a logo; the other
  // beginnings ignore it.
  svc.setLogoType(3)
  await through(svc.printBill(billOf(''), {id}))
  expect(paper()).toMatch(new RegExp(`^${beginning}0a`))
})

// The pause is the printer's, the phone's or replaced by a cut, depending on the model. An
// interval of 2 is sent as a delay of 3 seconds with `WAIT 24`, and one of 5 has no command, so
// nothing is sent for it.
test.each([
  ['the printer waits', SPRT_TL54, 2, '! 0 200 200 5 1\nWAIT 24 \nTEXT 5 0 0 20 DELAY 3 SECONDS \nPRINT \n', 0],
  ['the printer knows no such pause', SPRT_TL54, 5, '', 0],
  ['the phone waits', SPRT_587, 2, '', 2000],
  ['the paper is cut', SPRT_890, 2, '\x1dV1', 0],
])('between copies: %s', async (_name, id, seconds, between, milliseconds) => {
  const {paper} = await templateEngine()
  const bill = svc.printBill(billOf('', `printnum="2" paperInterval="${seconds}"`), {id})
  // Nobody answers the question about the state, so the first copy goes out exactly when its 300
  // ms are over.
  await vi.advanceTimersByTimeAsync(300)
  expect(letters(paper()).startsWith(`\x1b@\n${between}`)).toBe(true)
  // Only the phone's own pause needs this time; in the other cases the second copy is already
  // there.
  await vi.advanceTimersByTimeAsync(milliseconds)
  expect(letters(paper())).toContain(`\x1b@\n${between}\x1b@\n`)
  await through(bill)
})

test('a bill can begin with the pause too', async () => {
  const {paper} = await templateEngine()
  // The last argument puts the pause before the first copy; one copy alone would otherwise have
  // none.
  const bill = svc.printBill(billOf('', 'paperInterval="4"'), {id: SPRT_TL54}, undefined, undefined, true)
  await through(bill)
  expect(letters(paper())).toContain('WAIT 32 \nTEXT 5 0 0 20 DELAY 4 SECONDS \nPRINT \n\x1b@')
})

test('with a writer of its own, a bill goes there in one go, and its copies are not kept apart', async () => {
  const {paper} = await templateEngine()
  const write = vi.fn(async () => {})
  await through(svc.printBill(billOf('', 'printnum="2" paperInterval="2"'), {id: SPRT_TL54}, write, undefined, true))
  expect(paper()).toBe('')
  const copy = toBase64(toUtf8('\x1b@\n'))
  // Neither the interval of 2 nor the opening pause shows up in these calls, although the model
  // has a command for it. What the third call holds is left open.
  expect(write.mock.calls).toEqual([
    [copy, true],
    [copy, true],
    [expect.any(String), true],
  ])
})

// The answer is a set of bits: 3 has two of them set and gives two lines of trouble. Silence has a
// state of its own, -1, so that it can't be taken for 0, all well.
test.each([
  ['trouble', 3, {state: 2, val: '打印机 开盖\n缺纸\n'}],
  ['all well', 0, {state: 0, val: ''}],
  ['silence', undefined, {state: -1, val: '获取状态超时'}],
])('the printer is asked how it is, and the bill is printed after its answer: %s', async (_name, answer, state) => {
  const {printers, paper} = await templateEngine()
  const onState = vi.fn()
  const bill = svc.printBill(billOf('<row/>'), {}, undefined, undefined, false, onState)
  // One millisecond short of the time-out: the state is told either by the answer or by the next
  // tick, not before.
  await vi.advanceTimersByTimeAsync(299)
  expect(onState).not.toHaveBeenCalled()
  if (answer === undefined) await vi.advanceTimersByTimeAsync(1)
  else printers.answered.tell('A', Uint8Array.of(answer))
  // No timer is run here, so the bill must finish without any further wait once the state is
  // known.
  await bill
  expect(onState.mock.calls).toEqual([[state]])
  expect(paper()).not.toBe('')
})

test('a bill ends when the printer says that it has printed, or after a while', async () => {
  const {printers, paper} = await templateEngine()
  const onEnd = vi.fn()
  svc.printBill(billOf(''), {id: JV_98}).then(onEnd)
  await vi.advanceTimersByTimeAsync(300)
  // For this model the bill ends with a request that carries a number from 0 to 7, and the printer
  // repeats that number when it gets there.
  const asked = Number.parseInt(paper().match(/10070([0-7])$/)?.[1] ?? '', 8)
  // A number that belongs to another request must not end this bill; the remainder keeps it in
  // range, so 7 is followed by 0.
  printers.answered.tell('A', Uint8Array.of(0x53, (asked + 1) % 8))
  await vi.advanceTimersByTimeAsync(2000)
  expect(onEnd).not.toHaveBeenCalled()
  printers.answered.tell('A', Uint8Array.of(0x53, asked))
  await vi.advanceTimersByTimeAsync(0)
  expect(onEnd).toHaveBeenCalled()

  const start = Date.now()
  await through(svc.printBill(billOf(''), {id: JV_98}, undefined, undefined, false, undefined, 5000))
  // 300 ms of silence about the state, then the 5000 ms given as the longest wait for the
  // printer's word.
  expect(Date.now() - start).toBe(5300)
})

// A copy has 308 bytes: 2 for the reset, 305 letters and a line feed. In pieces of at most 120
// that makes 120, 120 and 68.
test.each([
  ['classic Bluetooth', BTType.SPP, 'android', JV_98, [308]],
  ['Bluetooth LE', BTType.BLE, 'ios', HY_N31BT, [120, 120, 68]],
  ['Bluetooth LE in large pieces', BTType.BLE, 'ios', JV_98, [308]],
] as const)('over %s a copy goes in its pieces', async (_name, type, platform, id, sizes) => {
  const {printers} = await templateEngine(type, {platform})
  await through(svc.printBill(billOf(`<row cpcl="">${'A'.repeat(305)}</row>`), {id}))
  // The first write is the question about the state, which is no part of the copy.
  expect(printers.sizes().slice(1, 1 + sizes.length)).toEqual(sizes)
})

test('an iPhone sends some printers command by command', async () => {
  const {paper, printers} = await templateEngine(BTType.BLE, {platform: 'ios'})
  const image = '<row><image imagetype="qrcode" url="Q" toprem="A"/></row>'
  const rows = `<row align="right">A</row><row>${'B'.repeat(200)}</row>${image}<row cpcl="">C</row>`
  await through(svc.printBill(billOf(rows), {id: SPRT_890}))
  // After the 4 bytes of the question there is one write per command. The long row has 3 + 200 + 1
  // = 204 bytes and is still split, into 120 and 84.
  expect(printers.sizes()).toEqual([4, 2, 3, 5, 120, 84, 1, 1, 1, 11, 1, 3])
  expect(paper()).toBe(
    `1b40 1b6102 1b2100410a 1b2100${'42'.repeat(200)}0a 0a 410a 1d5a021b5a0051080100 51 43 1d5631`.replaceAll(' ', ''),
  )
})

test('a write that fails ends the bill; a broken document prints nothing', async () => {
  const {printers, paper} = await templateEngine()
  // One fate per write: the question and the first copy get through, the second copy fails, and
  // the other three are not tried.
  printers.fates.write = ['works', 'works', 'refuses']
  const bill = svc.printBill(billOf('', 'printnum="5" paperInterval="0"'))
  await expect(through(bill)).rejects.toThrow('数据传输失败\n与打印机连接可能已断开，请重试')
  expect(paper()).toBe('1b400a')
  for (const xml of ['<main><row></main>', '<bill><row/></bill>'])
    await expect(through(svc.printBill(xml))).rejects.toThrow()
  expect(paper()).toBe('1b400a')
})

test('a template that asks for too much keeps neither the phone nor the printer busy', async () => {
  const {paper} = await templateEngine()
  await expect(through(svc.printBill(billOf('', 'printnum="1e9"')))).rejects.toThrow('打印份数有误')
  expect(paper()).toBe('')
  const onImageFailed = vi.fn()
  // Far more text than a QR code can hold, so making the code fails once in each of the two
  // copies.
  const code = `<row><image imagetype="qrcode" url="${'y'.repeat(70_000)}"/></row>`
  // The byte order mark and the line break before the root must not stop the document from being
  // read.
  const bill = `\ufeff\n<main marginBottom="1e9" printnum="2" paperInterval="1e9">${code}<row>B</row></main>`
  const start = Date.now()
  await through(svc.printBill(bill, {id: SPRT_587}, undefined, onImageFailed))
  // This is faked time. It shows that the interval of 1e9 is limited, as the length of the paper
  // shows for the margin.
  expect(Date.now() - start).toBeLessThan(2 * 60_000)
  expect(onImageFailed).toHaveBeenCalledTimes(2)
  expect(paper().length).toBeLessThan(1000)
})

test('after a bill that broke off the printer is told so, before it is asked or sent anything', async () => {
  const {printers} = await templateEngine()
  // Reading empties the list, so each call gives just the writes since the one before.
  const sent = () => printers.written.splice(0).map(({bytes}) => letters(Buffer.from(bytes).toString('hex')))
  printers.fates.write = ['works', 'drops']
  await expect(through(svc.printBill(billOf('<row>ABC</row>')))).rejects.toThrow('数据传输失败')
  const [question, half = ''] = sent()
  expect(half).toContain('\x1b@')
  // The first round expects the closing bytes ahead of the question, the second expects none: the
  // printer is told once, not before every later bill.
  for (const end of [[expect.stringContaining('\0\r\n\x1b@')], []]) {
    // The failed write has let the printer go, so it has to be connected again.
    await svc.connect('A')
    await through(svc.printBill(billOf('<row>D</row>')))
    expect(sent()).toEqual([...end, question, '\x1b@\x1b!\0D\n\n'])
  }
})

test('bills wait for one another', async () => {
  const {paper} = await templateEngine()
  // Both bills are started before either is awaited. Without a queue their copies could mix, as in
  // ABAB.
  const bills = ['A', 'B'].map(text => svc.printBill(billOf(`<row cpcl="">${text}</row>`, 'printnum="2"')))
  await through(Promise.all(bills))
  expect(letters(paper()).replace(/[^AB]/g, '')).toBe('AABB')
})
