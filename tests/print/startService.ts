/*
 * Gives tests a print service on a test host: `newService` leaves it without configuration, while
 * `service` builds on that, awaits `setConfig` and adds a `print` that can be awaited.
 */
import {printerTypes} from 'print-module/engine/models'
import {TamroPrintSvc} from 'print-module/engine/tamroPrintSvc'
import {PrintSvc, type PrintSvcConfig} from 'print-module/service'
import {testHost} from './host'

export const [jv98, tl54] = [
  {id: 'AA:01', name: 'JV98-1'},
  {id: 'AA:02', name: 'SP-TL54-2'},
]

/** A new print service that no host has set up yet. */
export function newService(overrides?: Parameters<typeof testHost>[0]) {
  const host = testHost(overrides)
  host.printers.inReach = [jv98, tl54]
  host.printers.status = 0
  // Without this, `getInstance` could hand back the service of an earlier test, together with its
  // state.
  for (const Svc of [TamroPrintSvc, PrintSvc]) Reflect.set(Svc, 'instance', undefined)
  return {svc: PrintSvc.getInstance(), host}
}

export async function service(config: Partial<PrintSvcConfig> = {}, overrides?: Parameters<typeof testHost>[0]) {
  const {svc, host} = newService(overrides)
  const productInfo = {sn: 'HF1', url: 'https://factory.test/api.do', sessionid: 'secret', deviceno: '138'}
  await svc.setConfig({needScene: true, getPrinterTypes: () => printerTypes, productInfo, ...config})
  // Settles with what `printCommand` hands to its callback, so awaiting it hangs if that callback
  // is never called.
  const print = (content: string, options = {}) =>
    new Promise(done => void svc.printCommand(content, done, {sceneId: '2', ...options}))
  return {svc, host, print, ...host}
}
