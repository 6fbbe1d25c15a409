import {toHex} from 'print-module/engine/bytes'
import svc, {BTType} from 'print-module/template-engine'
import {vi} from 'vitest'
import {testHost} from './host'

/** The template engine, connected to printer A. Timers have to be fake ones. */
export async function templateEngine(type = BTType.SPP, overrides?: Parameters<typeof testHost>[0]) {
  const host = testHost(overrides)
  await svc.init(type)
  await svc.connect('A')
  const {printers} = host
  return {
    host,
    printers,
    /** All that the printer got, as hexadecimal text, but for the question how it is. */
    paper: () => toHex(printers.paper()).replace(/^10084a56/, ''),
  }
}

/** Lets time pass until the work is done. */
export async function through<T>(work: Promise<T>): Promise<T> {
  const [result] = await Promise.all([work, vi.runAllTimersAsync()])
  return result
}
