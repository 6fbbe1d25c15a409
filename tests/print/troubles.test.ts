/*
 * Runs the print engine against a real server whose simulated printers lose connections, run out
 * of paper or refuse, and compares what the printers put out with what the engine reported. The
 * engine reaches them through openBluetooth with the server's address, and the server collects the
 * printed tickets in its outbox. Each label carries its number as text, which makes a lost,
 * doubled or misplaced one visible. Every test starts its own server and closes it at the end,
 * also when it fails.
 */
import {join, toBase64, toUtf8} from 'print-module/engine/bytes'
import {BTType, TcpContentType} from 'print-module/engine/types'
import {expect, onTestFinished, test, vi} from 'vitest'
import {request} from '@/core/request/client'
import {openBluetooth} from '@/platform/bluetooth'
import {labelCommands} from '../../server/docs/labelCommands'
import {startServer} from '../../server/main'
import {startSession} from '../../server/people/sessions'
import {asOwner} from '../server/factory'
import {startEngine, taskOf} from './engine'

/** The phone's clock runs so many times as fast. */
const haste = 20
/**
 * Returns the function that cancels the timer, which is the form in which the engine takes its
 * clock.
 */
const after = (milliseconds: number, action: () => void) => {
  const timer = setTimeout(action, milliseconds / haste)
  return () => clearTimeout(timer)
}

/**
 * The thirty bars make a label long enough for a connection to break in the middle of it; the
 * number at the end is what the outbox is searched for.
 */
const label = (number: number) =>
  `SIZE 60 mm,40 mm\r\nCLS\r\n${'BAR 1,1,9,9\r\n'.repeat(30)}TEXT 20,20,"TSS24.BF2",0,1,1,"${number}"\r\nPRINT 1\r\n`

test.each([BTType.SPP, BTType.BLE])(
  'a bad day with 120 labels (%s): what came out is what was reported',
  async btType => {
    const {house, url, close} = await startServer({web: 'nowhere', plays: true})
    onTestFinished(close)
    const refuse = async () => ({data: {result: false}})
    const {svc} = await startEngine({btType}, {...openBluetooth(() => `${url}/dadurad/`), after, post: refuse})
    const [troubled, other] = ['JV98-01', 'SP-TL54-01'].map(name => house.printers.find(name))
    for (const printer of [troubled, other]) printer.speed = 400_000

    // Every sixth label, 20 of 120, goes to the printer without troubles; the remaining 100 go to
    // the troubled one.
    const tasks = Array.from({length: 120}, (_, i) =>
      taskOf(`${i}`, {deviceId: (i % 6 ? troubled : other).model.id, content: label(i)}),
    )
    const anotherPhone = {heard: () => {}, lost: () => {}}
    // Keyed by the task whose printing sets the trouble off. Tasks 30 and 90 belong to the other
    // printer, since both divide by six, yet they trouble the first one just the same.
    const troubles: Record<number, () => void> = {
      10: () => troubled.set({dropsAfter: 700}),
      30: () => {
        troubled.set({isOutOfPaper: true})
        after(15_000, () => troubled.set({isOutOfPaper: false}))
      },
      50: () => svc.disconnect(troubled.model.id), // the app leaves the screen
      70: () => troubled.drop(),
      90: () => {
        troubled.drop()
        // Another phone now holds the printer, so the labels still waiting for it can't connect
        // until that phone lets go further down.
        troubled.connect(anotherPhone)
      },
    }
    svc.printCallBack.refreshPrintTask = ({globalId, state}) => {
      if (state !== 'printing') return
      troubles[Number(globalId)]?.()
      // A task can get to printing more than once when it is tried again, and the trouble must not
      // come back with it.
      delete troubles[Number(globalId)]
    }

    const paperOf = ({model}: typeof other) =>
      [...house.outbox.entries]
        .reverse()
        .flatMap(({to, tickets = []}) => (to === model.name ? tickets.map(({text}) => Number(text)) : []))
    const printed = (printer: typeof other) =>
      tasks.flatMap(({state, deviceId}, i) => (state === 'success' && deviceId === printer.model.id ? i : []))

    // Some of these promises reject by design, so Promise.all would stop waiting at the first of
    // them.
    await Promise.allSettled(tasks.map(task => svc.addPrintTask(task)))
    for (const printer of [troubled, other])
      await vi.waitFor(() => expect(paperOf(printer)).toEqual(printed(printer)), 5000)
    expect(printed(other)).toHaveLength(20)
    expect(svc.getFailPrintTasks()).toEqual(tasks.filter(({state}) => state === 'fail'))
    // No task may be left between the two: each of the 100 has either failed or been printed.
    expect(svc.getFailPrintTasks().length + printed(troubled).length).toBe(100)

    troubled.disconnect(anotherPhone)
    // The list is copied because printing a task again may change it while it is being walked.
    for (const {taskId = ''} of [...svc.getFailPrintTasks()]) svc.rePrintTaskById(taskId)
    await vi.waitFor(() => expect(paperOf(troubled)).toHaveLength(100), 5000)
    // 100 tickets with 100 different numbers: printing again has filled the gaps and doubled
    // nothing.
    expect(new Set(paperOf(troubled)).size).toBe(100)
  },
)

test('a printer whose paper ends amid its tickets is missed after ten seconds, and goes on once it is refilled', async () => {
  const {house, url, close} = await startServer({web: 'nowhere', plays: true})
  onTestFinished(close)
  const told: string[] = []
  const printer = house.printers.find('JV98-01')
  // A busy machine is no printer without paper: as long as there is some, nobody's patience ends.
  const afterLacking = (milliseconds: number, action: () => void) => {
    const look = () => {
      if (printer.condition.isOutOfPaper) action()
      else stop = after(milliseconds, look)
    }
    let stop = after(milliseconds, look)
    return () => stop()
  }
  const {svc} = await startEngine(
    {btType: BTType.SPP},
    {
      ...openBluetooth(() => `${url}/dadurad/`),
      after: afterLacking,
      keepScreenOn() {
        told.push('screen on')
        return () => told.push('screen off')
      },
      tellStuck() {
        told.push('stuck')
        // Refilling within the alarm lets the engine go on, so 'goes on' can only follow 'stuck'.
        printer.set({isOutOfPaper: false})
        return () => told.push('goes on')
      },
    },
  )
  printer.speed = 400_000
  const content = Array.from({length: 300}, (_, i) => ticketOf(String(i))).join('')
  // The paper ends with 280 of the 300 tickets still to come. All 300 must be printed later, none
  // lost or doubled at the gap.
  const onTaken = (count: number) => count === 20 && printer.set({isOutOfPaper: true})
  await svc.addPrintTask(taskOf('1', {deviceId: printer.model.id, content, onTaken}))
  expect(told).toEqual(['screen on', 'stuck', 'goes on', 'screen off'])
  const printed = () => house.outbox.entries.flatMap(({tickets = []}) => tickets).length
  await vi.waitFor(() => expect(printed()).toBe(300), 5000)
})

/** 80 × 100 dots, all white, and a text below. */
const picture = join([Uint8Array.of(0x1d, 0x76, 0x30, 0, 10, 0, 100, 0), new Uint8Array(1000), toUtf8('a picture\n')])

const ticketOf = (title: string) => labelCommands([{title, lines: [], qr: 'FP1', copies: 1}])

test.each([
  ['a picture', TcpContentType.base64Cmd, toBase64(picture), 500],
  ['a line of a label', TcpContentType.barcode, label(1).replace('60', '40'), 100],
  ['a code of a ticket', TcpContentType.barcode, ticketOf('1'), ticketOf('1').indexOf('ENDQR')],
])('a printer that reads on after a connection broke in %s prints the next ticket whole', async (...row) => {
  const [, contentType, content, dropsAfter] = row
  const {house, url, close} = await startServer({web: 'nowhere', plays: true})
  onTestFinished(close)
  const refuse = async () => ({data: {result: false}})
  const {svc} = await startEngine({}, {...openBluetooth(() => `${url}/dadurad/`), post: refuse})
  const printer = house.printers.find('JV98-01')
  printer.speed = Number.POSITIVE_INFINITY
  // With readsOn the printer takes the next connection's bytes as the rest of what broke off, so
  // the engine has to end the half-read command before a new ticket starts.
  printer.set({readsOn: true, dropsAfter})
  const deviceId = printer.model.id
  const broken = taskOf('1', {deviceId, contentType, content})
  await expect(svc.addPrintTask(broken)).rejects.toThrow()
  expect(broken.stateMsg).toContain('可能已打印了一部分')
  await svc.addPrintTask(taskOf('2', {deviceId, content: label(2)}))
  const tickets = () => house.outbox.entries.flatMap(({tickets = []}) => tickets.filter(({text}) => text)) // half a picture has none
  // The second label is 60 mm wide, 480 dots at 8 per mm. The broken label was set to 40 mm, so a
  // size left over from it would show as 320.
  await vi.waitFor(() => expect(tickets()).toMatchObject([{text: '2', width: 480}]))
})

test('a firmware is written whole, or the printer keeps the old one', async () => {
  const {house, url, close} = await startServer({web: 'nowhere', plays: true})
  onTestFinished(close)
  const sessionId = startSession(house.db, asOwner(house).owner)
  const {svc} = await startEngine(
    {},
    {
      ...openBluetooth(() => `${url}/dadurad/`),
      after,
      settings: {firmwareServerUrl: `${url}/`},
      // The server wants to know who asks, so each request carries the session of the owner.
      post: (address, params) => request.postFullUrl(address, {...params, sessionId}),
      download: async address => {
        const answer = await fetch(address)
        return {status: answer.status, base64: toBase64(new Uint8Array(await answer.arrayBuffer()))}
      },
    },
  )
  const printer = house.printers.find('JV98-01')
  printer.speed = 400_000
  const shares: number[] = []
  const eventBus = {emit: (_event: string, share: number) => shares.push(share)}
  const upgrade = () => svc.upgradeFirmware({id: printer.model.id, type: 460, eventBus})

  printer.set({refuses: true})
  await expect(upgrade()).rejects.toThrow('打印机拒绝了连接')
  printer.set({refuses: false, dropsAfter: 20_000, readsOn: true})
  await expect(upgrade()).rejects.toThrow()
  // With zero digits closeTo accepts anything less than 0.5 away, so this only shows that the
  // upgrade stopped well before its end.
  expect([printer.version, shares.at(-1)]).toEqual(['V1.06', expect.closeTo(0.4, 0)])
  // A label between the two attempts proves that the printer hasn't taken the rest of a firmware
  // for granted and still prints.
  await svc.addPrintTask(taskOf('1', {deviceId: printer.model.id, content: label(1)}))
  await upgrade()
  await vi.waitFor(() => expect([printer.version, printer.isConnected]).toEqual(['V1.07', false]))
  expect(shares.at(-1)).toBe(1)
  await expect(upgrade()).rejects.toThrow('固件下载失败') // there is none any more
  // Only the label has come out: no part of the firmware was printed as text.
  expect(house.outbox.entries.flatMap(({tickets = []}) => tickets.map(({text}) => text))).toEqual(['1'])
})
