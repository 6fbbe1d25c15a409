/*
 * Prints 120 labels on two simulated printers while something disturbs them, once for each trouble
 * and Bluetooth type, and compares what the engine says of each task with what came out on paper.
 * `day` starts a server and an engine joined to it, and the trouble runs alongside the jobs on
 * that same `day`. Delays that go through `after` are forty times shorter, while `nap` counts real
 * milliseconds. What is asserted is that the tasks settle in time; the other figures are logged to
 * be read.
 */
import {PrintLogUtl} from 'print-module/engine/log'
import {BTType, type PrintTask} from 'print-module/engine/types'
import {expect, onTestFinished, test} from 'vitest'
import {openBluetooth} from '@/platform/bluetooth'
import {startServer} from '../../server/main'
import type {Printer} from '../../server/printers/printer'
import {startEngine, taskOf} from './engine'

const fast = 40
const nap = (ms: number) => new Promise(done => setTimeout(done, ms))

/**
 * Thirty bars of 13 bytes add 390 bytes to each label, so a trouble has a chance to strike in the
 * middle of one.
 */
const label = (text: string) =>
  `SIZE 60 mm,40 mm\r\nCLS\r\n${'BAR 1,1,9,9\r\n'.repeat(30)}TEXT 20,20,"TSS24.BF2",0,1,1,"${text}"\r\nPRINT 1\r\n`

async function day(btType: BTType) {
  const {house, url, close} = await startServer({web: 'nowhere'})
  onTestFinished(close)
  const after = (ms: number, action: () => void) => {
    const timer = setTimeout(action, ms / fast)
    return () => clearTimeout(timer)
  }
  const engine = await startEngine(
    {btType},
    {...openBluetooth(`${url}/dadurad/`), after, post: async () => ({data: {result: false}})},
  )
  for (const printer of house.printers.all) printer.speed = 400_000
  const [a, b] = ['JV98-01', 'SP-TL54-01'].map(name => house.printers.find(name)) as [Printer, Printer]
  // Entries stand newest first, so they are copied and reversed to get the texts in the order of
  // printing.
  const paper = (printer: Printer) =>
    [...house.outbox.entries]
      .reverse()
      .filter(({to}) => to === printer.model.name)
      .flatMap(({tickets = []}) => tickets.map(({text}) => text))
  const notes = () => house.outbox.entries.flatMap(({notes = []}) => notes)
  // The index is both the end of a task's id and the text on its label, so `report` can tell from
  // the paper which task was printed.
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
    // Through `after` this is as long as 28 s, against 4 s in `stalls`.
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

for (const btType of [BTType.SPP, BTType.BLE])
  test.each(Object.keys(troubles))(
    `${btType} %s`,
    async name => {
      const it = await day(btType)
      const lines: string[] = []
      PrintLogUtl.setDebug(true, line => lines.push(line))
      const [ofA, ofB] = [it.tasks(it.a), it.tasks(it.b, 20)]
      // Every fifth label for A brings one for B along: A0, B0, A1 to A4, A5, B1. The 20 labels of
      // B thus just suffice for the 100 of A.
      const mixed = ofA.flatMap((task, i) => (i % 5 ? [task] : [task, ofB[i / 5] as PrintTask]))
      const trouble = troubles[name]?.(it)
      const start = Date.now()
      const all = Promise.allSettled(mixed.map(task => it.svc.addPrintTask(task)))
      // Giving up after 15 s, well within the test's limit of 30 s, leaves time to log the report
      // of a queue that hangs.
      const end = await Promise.race([all.then(() => 'over'), nap(15_000).then(() => 'hangs')])
      await trouble
      await nap(200)
      // `lost` lists tasks reported as printed but missing on paper, `extra` paper without a
      // reported success. Paper 0, 1, 1, 2 gives `twice` 1 and `ordered` false, since each number
      // must exceed the one before.
      const report = (printer: Printer, tasks: PrintTask[]) => {
        const done = tasks.flatMap(({state}, i) => (state === 'success' ? [String(i)] : []))
        const failed = tasks.flatMap(({state}, i) => (state === 'fail' ? [String(i)] : []))
        const paper = it.paper(printer)
        return {
          paper: paper.length,
          done: done.length,
          failed: failed.join(' '),
          lost: done.filter(i => !paper.includes(i)).join(' '),
          extra: paper.filter(i => !done.includes(i)).join(' '),
          twice: paper.length - new Set(paper).size,
          ordered: paper.every((t, i) => !i || Number(t) > Number(paper[i - 1])),
        }
      }
      console.log(
        btType,
        name,
        end,
        Date.now() - start,
        'ms',
        JSON.stringify(report(it.a, ofA)),
        JSON.stringify(report(it.b, ofB)),
        [...new Set(it.notes())].join('|').slice(0, 200),
      )
      PrintLogUtl.setDebug(false)
      expect(end).toBe('over')
    },
    30_000,
  )
