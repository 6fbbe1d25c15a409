/*
 * Prints a long mixed queue on two simulated printers while random trouble hits them, over both
 * kinds of Bluetooth. The engine talks to a real local server on the real clock, with its own
 * delays shortened. Each label carries its number, so the states of the tasks can be compared with
 * the paper afterwards. Each run then prints a verdict with its counts, and for a bad one also the
 * list of troubles that led to it.
 */
import {PrintLogUtl} from 'print-module/engine/log'
import {BTType, type PrintTask} from 'print-module/engine/types'
import {expect, onTestFinished, test} from 'vitest'
import {openBluetooth} from '@/platform/bluetooth'
import {startServer} from '../../server/main'
import type {Printer} from '../../server/printers/printer'
import {startEngine, taskOf} from './engine'

/**
 * The engine's delays are divided by this, so a wait of 4 s takes 100 ms. The naps of the test
 * itself are not shortened.
 */
const fast = 40
const nap = (ms: number) => new Promise(done => setTimeout(done, ms))

/**
 * The thirty bars add 390 bytes, which makes a label long enough to be interrupted partway.
 */
const label = (text: string) =>
  `SIZE 60 mm,40 mm\r\nCLS\r\n${'BAR 1,1,9,9\r\n'.repeat(30)}TEXT 20,20,"TSS24.BF2",0,1,1,"${text}"\r\nPRINT 1\r\n`

async function day(btType: BTType) {
  const {house, url, close} = await startServer({web: 'nowhere'})
  // Registered right after the start, so the server is closed however the test ends.
  onTestFinished(close)
  house.printers.password = '888888'
  // Takes the place of the host's own timer and, like it, returns a function that cancels.
  const after = (ms: number, action: () => void) => {
    const timer = setTimeout(action, ms / fast)
    return () => clearTimeout(timer)
  }
  const engine = await startEngine(
    {btType},
    {...openBluetooth(`${url}/dadurad/`), after, post: async () => ({data: {result: false}})},
  )
  for (const printer of house.printers.all) printer.speed = 400_000
  const [a, b] = ['JV98-01', 'XT423-1'].map(name => house.printers.find(name)) as [Printer, Printer]
  // The entries are copied and then reversed, so the texts run from the oldest to the newest and
  // the outbox itself keeps its order.
  const paper = (printer: Printer) =>
    [...house.outbox.entries]
      .reverse()
      .filter(({to}) => to === printer.model.name)
      .flatMap(({tickets = []}) => tickets.map(({text}) => text))
  const notes = () => house.outbox.entries.flatMap(({notes = []}) => notes)
  // The printed text is the index of the task, which is how a lost, repeated or misplaced label is
  // recognised later.
  const tasks = (printer: Printer, count = 100) =>
    Array.from({length: count}, (_, i) =>
      taskOf(`${printer.model.name}/${i}`, {deviceId: printer.model.id, content: label(`${i}`)}),
    )
  return {...engine, house, a, b, paper, notes, tasks}
}

type Day = Awaited<ReturnType<typeof day>>
const troubles: Record<string, (day: Day) => Promise<void>> = {
  async none() {},
  async stalls({a}) {
    await nap(30)
    a.set({stalls: true})
    await nap(100)
    a.set({stalls: false})
  },
  async stallsLong({a}) {
    await nap(30)
    a.set({stalls: true})
    await nap(700)
    a.set({stalls: false})
  },
  async paper({a}) {
    await nap(30)
    a.set({isOutOfPaper: true})
    await nap(60_000 / fast)
    a.set({isOutOfPaper: false})
  },
  async drops({a}) {
    await nap(30)
    a.set({dropsAfter: 700})
    await nap(30)
    a.set({dropsAfter: 1700})
  },
  async off({a}) {
    await nap(30)
    a.set({isOff: true})
    await nap(100)
    a.set({isOff: false})
  },
  async taken({a}) {
    await nap(30)
    a.drop()
    const other = {heard() {}, lost() {}}
    a.connect(other)
    await nap(100)
    a.disconnect(other)
  },
  async background({a, b, svc}) {
    await nap(30)
    svc.disconnect(a.model.id)
    svc.disconnect(b.model.id)
    await nap(50)
    void svc.connect(a.model.id)
  },
  async connects({a, b, svc}) {
    for (let i = 0; i < 30; i++) {
      await nap(7)
      if (i % 10 === 5) a.drop()
      svc.connect(a.model.id).catch(() => {})
      svc.connect(b.model.id).catch(() => {})
    }
  },
}


const pick = <T>(list: T[]) => list[Math.floor(Math.random() * list.length)] as T
/**
 * Holds a printer as a second phone would. It is one shared object, so a later act can release
 * what an earlier one took.
 */
const other = {heard() {}, lost() {}}
/**
 * Does 60 random acts with up to 25 ms before each, so it lasts about 1.5 s at most, and returns
 * their names in order.
 */
async function chaos(it: Day) {
  const done: string[] = []
  for (let i = 0; i < 60; i++) {
    await nap(Math.random() * 25)
    // The first printer is listed twice and so gets about two thirds of the trouble; it also has
    // five times as many tasks.
    const printer = pick([it.a, it.a, it.b])
    const {id} = printer.model
    // Built anew in each round, because the acts refer to the printer just picked.
    const acts: Record<string, () => unknown> = {
      stall: () => printer.set({stalls: true}),
      unstall: () => printer.set({stalls: false}),
      paper: () => printer.set({isOutOfPaper: true}),
      refill: () => printer.set({isOutOfPaper: false}),
      refuse: () => printer.set({refuses: true}),
      accept: () => printer.set({refuses: false}),
      dropsAfter: () => printer.set({dropsAfter: 1 + Math.floor(Math.random() * 2000)}),
      drop: () => printer.drop(),
      // Connecting can throw, for instance when the printer is already in use, and that must not
      // end the run.
      taken: () => { try { printer.connect(other) } catch {} },
      free: () => printer.disconnect(other),
      connect: () => void it.svc.connect(id).catch(() => {}),
      connect2: () => void it.svc.connect(id).catch(() => {}),
      disconnect: () => it.svc.disconnect(id),
      now: () => void it.svc.disconnectImmediately(id)?.catch(() => {}),
      scan: () => void it.svc.startScan(() => {}).catch(() => {}),
    }
    const name = pick(Object.keys(acts))
    done.push(`${printer === it.a ? 'a' : 'b'}.${name}`)
    acts[name]?.()
  }
  // Lifts all lasting trouble, so whatever is still queued has a chance to finish and a hang is
  // the engine's own.
  for (const printer of [it.a, it.b]) { printer.disconnect(other); printer.set({stalls: false, isOutOfPaper: false, refuses: false, dropsAfter: 0}) }
  return done
}
// Makes rejections that nobody handled visible among the verdicts.
process.on('unhandledRejection', e => console.log('UNHEARD', e))
for (const btType of [BTType.SPP, BTType.BLE])
  test.each(Array.from({length: 25}, (_, i) => i))(`${btType} %s`, async () => {
    const it = await day(btType)
    const [ofA, ofB] = [it.tasks(it.a), it.tasks(it.b, 20)]
    // One task for the second printer follows each task whose index is divisible by 5: a0, b0, a1
    // to a4, a5, b1 and so on. That uses up exactly 20 for 100.
    const mixed = ofA.flatMap((task, i) => (i % 5 ? [task] : [task, ofB[i / 5] as PrintTask]))
    const trouble = chaos(it)
    // Adds a task every 5 ms without waiting for its result, then calls once without a task and
    // polls until printing has stopped. Rejections are ignored here because the report reads the
    // state of each task instead.
    const all = (async () => { for (const task of mixed) { void it.svc.addPrintTask(task).catch(() => {}); await nap(5) } await it.svc.addPrintTask().catch(() => {}); while (it.svc.printTaskSvc.isPrinting) await nap(5) })()
    // A queue that has not finished after 18 s counts as hanging.
    const end = await Promise.race([all.then(() => 'over'), nap(18_000).then(() => 'hangs')])
    const acts = await trouble
    await nap(150)
    // Its number is above all indexes, so it can be told apart and left out of the report. It
    // shows whether the engine still prints once the trouble is over.
    const last = taskOf('last', {deviceId: it.a.model.id, content: label('1000')})
    const lastEnd = await Promise.race([it.svc.addPrintTask(last).then(() => 'over', e => e.message), nap(3000).then(() => 'hangs')])
    await nap(50)
    // Compares tasks with paper. Lost labels were reported as printed but are missing, and extra
    // ones are on paper without success. If 0, 1 and 2 succeeded and the paper shows 0, 2, 2, then
    // 1 is lost, one label is printed twice, and the order fails because each number must exceed
    // the one before.
    const report = (printer: Printer, tasks: PrintTask[]) => {
      const done = tasks.flatMap(({state}, i) => (state === 'success' ? [String(i)] : []))
      const open = tasks.filter(({state}) => state !== 'success' && state !== 'fail').length
      const paper = it.paper(printer).filter(t => t !== '1000')
      return {done: done.length, open, lost: done.filter(i => !paper.includes(i)).join(' '), extra: paper.filter(i => !done.includes(i)).join(' '), twice: paper.length - new Set(paper).size, ordered: paper.every((t, i) => !i || Number(t) > Number(paper[i - 1]))}
    }
    const [ra, rb] = [report(it.a, ofA), report(it.b, ofB)]
    const bad = [ra, rb].some(r => r.open || r.lost || r.extra || r.twice || !r.ordered) || end !== 'over' || lastEnd !== 'over'
    console.log(bad ? 'BAD' : 'ok', btType, end, lastEnd, JSON.stringify(ra), JSON.stringify(rb), bad ? acts.join(' ') : '')
  }, 40_000)
