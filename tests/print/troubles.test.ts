import {BTType} from 'print-module/engine/types'
import {expect, onTestFinished, test, vi} from 'vitest'
import {openBluetooth} from '@/platform/bluetooth'
import {startServer} from '../../server/main'
import {startEngine, taskOf} from './engine'

/** The phone's clock runs so many times as fast. */
const haste = 20
const after = (milliseconds: number, action: () => void) => {
  const timer = setTimeout(action, milliseconds / haste)
  return () => clearTimeout(timer)
}

const label = (number: number) =>
  `SIZE 60 mm,40 mm\r\nCLS\r\n${'BAR 1,1,9,9\r\n'.repeat(30)}TEXT 20,20,"TSS24.BF2",0,1,1,"${number}"\r\nPRINT 1\r\n`

test.each([BTType.SPP, BTType.BLE])(
  'a bad day with 120 labels (%s): what came out is what was reported',
  async btType => {
    const {house, url, close} = await startServer({web: 'nowhere'})
    onTestFinished(close)
    const refuse = async () => ({data: {result: false}})
    const {svc} = await startEngine({btType}, {...openBluetooth(`${url}/dadurad/`), after, post: refuse})
    const [troubled, other] = ['JV98-01', 'SP-TL54-01'].map(name => house.printers.find(name))
    for (const printer of [troubled, other]) printer.speed = 400_000

    const tasks = Array.from({length: 120}, (_, i) =>
      taskOf(`${i}`, {deviceId: (i % 6 ? troubled : other).model.id, content: label(i)}),
    )
    const anotherPhone = {heard: () => {}, lost: () => {}}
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
        troubled.connect(anotherPhone)
      },
    }
    svc.printCallBack.refreshPrintTask = ({globalId, state}) => {
      if (state !== 'printing') return
      troubles[Number(globalId)]?.()
      delete troubles[Number(globalId)]
    }

    const paperOf = ({model}: typeof other) =>
      [...house.outbox.entries]
        .reverse()
        .flatMap(({to, tickets = []}) => (to === model.name ? tickets.map(({text}) => Number(text)) : []))
    const printed = (printer: typeof other) =>
      tasks.flatMap(({state, deviceId}, i) => (state === 'success' && deviceId === printer.model.id ? i : []))

    await Promise.allSettled(tasks.map(task => svc.addPrintTask(task)))
    for (const printer of [troubled, other]) await vi.waitFor(() => expect(paperOf(printer)).toEqual(printed(printer)))
    expect(printed(other)).toHaveLength(20)
    expect(svc.getFailPrintTasks()).toEqual(tasks.filter(({state}) => state === 'fail'))
    expect(svc.getFailPrintTasks().length + printed(troubled).length).toBe(100)

    troubled.disconnect(anotherPhone)
    for (const {taskId = ''} of [...svc.getFailPrintTasks()]) svc.rePrintTaskById(taskId)
    await vi.waitFor(() => expect(paperOf(troubled)).toHaveLength(100), 5000)
    expect(new Set(paperOf(troubled)).size).toBe(100)
  },
)
