/*
 * Checks that a job which breaks off part way doesn't spoil the ones behind it. The first test
 * cuts sample jobs at every byte, sends the ending from `endOf` and two whole jobs, and compares
 * the paper that an interpreter of printer commands produces. The other two go through the engine,
 * with writes that drop or stall, and look at the bytes it sent afterwards.
 */
import {toBase64, toGb18030} from 'print-module/engine/bytes'
import {endOf} from 'print-module/engine/taskCommands'
import {TcpContentType} from 'print-module/engine/types'
import {expect, test, vi} from 'vitest'
import {labelCommands} from '../../server/docs/labelCommands'
import {Interpreter} from '../../server/played/printers/interpreter'
import type {Ticket} from '../../server/played/printers/sheet'
import {startEngine, taskOf} from './engine'

const bytes = (...parts: (string | number[])[]) =>
  Buffer.concat(parts.map(part => (typeof part === 'string' ? toGb18030(part) : Buffer.from(part))))
/**
 * Every seventh byte, from the first on, is 10, a line feed, so the picture holds bytes that would
 * end a line if they were read as commands. The 40 bytes have to match the sizes in the jobs: 5
 * bytes across times 8 rows.
 */
const dots = Array.from({length: 40}, (_, i) => (i % 7 ? 255 : 10))

/**
 * Each job serves both as the broken one and as the one that follows, so an added job is tried
 * against all others and itself. It needs one of the letters A to D in its text, which the test
 * looks for.
 */
const jobs = {
  'a label of the server': bytes(
    labelCommands([{title: '款号 A-1', lines: ['颜色 红', '尺码 L'], qr: 'FP0001', copies: 1}], 460),
  ),
  'a label with a picture': bytes('! 0 200 200 320 1\r\nT 24 0 0 100 B\r\nCG 5 8 0 0 ', dots, '\r\nPRINT\r\n'),
  'a label of another language': bytes(
    'SIZE 60 mm,40 mm\r\nCLS\r\nTEXT 0,90,"TSS24.BF2",0,1,1,"裤 C"\r\nBITMAP 0,0,5,8,0,',
    dots,
    '\r\nQRCODE 300,80,H,4,A,0,"C1"\r\nPRINT 1\r\n',
  ),
  'a receipt': bytes(
    [0x1b, 0x40, 0x1b, 0x61, 1],
    '合计 12.5 D\n',
    [0x1d, 0x76, 0x30, 0, 5, 0, 8, 0],
    dots,
    [0x1d, 0x5a, 2, 0x1b, 0x5a, 0, 0x51, 8, 2, 0],
    'D1',
    [0x1d, 0x6b, 8],
    'D-2\0\n',
    '! 0 200 200 5 1\nWAIT 24 \nTEXT 5 0 0 20 DELAY 3 SECONDS \nPRINT \n',
  ),
}

/** What stands on the paper of a printer that reads on, whatever becomes of the connection. */
function print(...sent: Uint8Array[]) {
  const tickets: Ticket[] = []
  const print = (ticket: Ticket) => void tickets.push(ticket)
  const silent = {note: () => {}, answer: () => {}, status: () => 0, version: () => '', install: () => {}}
  const printer = new Interpreter({paperWidth: 576, print, ...silent})
  for (const part of sent) printer.read(part)
  printer.end()
  // The break in front of each line matters to `endsWith`: left-over text stuck to the start of
  // the next ticket's line makes the comparison fail.
  const paper = (lines: (ticket: Ticket) => string[]) =>
    tickets
      .flatMap(lines)
      .map(line => `\n${line}`)
      .join('')
  return {text: paper(({text}) => [text]), codes: paper(({codes}) => codes)}
}

test.each(Object.entries(jobs))('%s that breaks off anywhere leaves the next two whole', (_, broken) => {
  const end = endOf(toBase64(broken))
  for (const next of Object.values(jobs)) {
    const whole = print(next, next)
    // The same letter has to appear twice, so that two empty papers can't pass as equal.
    expect(whole.text).toMatch(/([ABCD]).*\1/s)
    // Cuts run from 0 bytes to one short of the whole. The places that fail are collected, so a
    // failure lists them all.
    const spoilt = [...broken.keys()].filter(place => {
      const {text, codes} = print(broken.subarray(0, place), end, next, next)
      // Only the end is compared, since the broken part may have printed something of its own
      // before.
      return !text.endsWith(whole.text) || !codes.endsWith(whole.codes)
    })
    expect(spoilt).toEqual([])
  }
})

// The picture's header has 8 bytes: three for the command, one for the mode, two each for width
// and height. These cuts fall from just after the command to just before the last size byte.
test.each([3, 4, 5, 6, 7])(
  'a picture whose size breaks off after %d bytes doesn’t swallow what comes next',
  async place => {
    // The engine's waits run a hundred times faster, so 3000 ms take 30. The returned function
    // cancels the wait.
    const after = (milliseconds: number, action: () => void) => {
      const timer = setTimeout(action, milliseconds / 100)
      return () => clearTimeout(timer)
    }
    const {svc, printers} = await startEngine({}, {after})
    printers.status = undefined // the question how it is counts as data too
    // The first write is the status query and works; the second is the picture, and drops.
    printers.fates.write = ['works', 'drops']
    const picture = bytes([0x1d, 0x76, 0x30, 0, 5, 0, 8, 0], dots)
    const task = (globalId: string, content: Uint8Array) =>
      taskOf(globalId, {
        contentType: TcpContentType.base64Cmd,
        content: toBase64(content),
        printerType: 460,
        reTry: false,
      })
    const [broken, ...next] = [task('1', picture), task('2', bytes('A\n')), task('3', bytes('B\n'))]
    await expect(svc.addPrintTask(broken)).rejects.toThrow()
    for (const one of next) await svc.addPrintTask(one)
    const [query, _half, ...rest] = printers.written.map(({bytes}) => bytes)
    // The recorded second write is swapped for the picture cut at `place`, so each length is tried
    // with what the engine really sent around it. Only A and B may stand on the paper.
    expect(print(query, picture.subarray(0, place), ...rest).text).toBe('\nA\nB')
  },
)

test('a ticket during which the app was closed ends before the next one, once', async () => {
  const stored = new Map<string, unknown>()
  // Both engines share this store, as two runs of the app share the phone's storage.
  const store = {
    load: async (key: string) => stored.get(key),
    save: async (key: string, value: unknown) => void stored.set(key, value),
    remove: async (key: string) => void stored.delete(key),
  }
  const closed = await startEngine({}, {store})
  // The stalled write keeps the first task open, so its promise isn't awaited; the `catch` takes a
  // late rejection.
  closed.printers.fates.write = ['stalls']
  closed.svc.addPrintTask(taskOf('1', {content: 'SIZE 60 mm,40 mm\r\n'})).catch(() => {}) // minutes later
  await vi.waitFor(() => expect(stored.size).toBe(1))
  const {svc, printers} = await startEngine({}, {store})
  for (const id of ['2', '3']) await svc.addPrintTask(taskOf(id))
  // The line end closes what the first run left open. It goes out once, before ticket 2, and not
  // again before ticket 3.
  expect(printers.written.map(({bytes}) => String.fromCharCode(...bytes))).toEqual(['\r\n', '2.', '3.'])
})
