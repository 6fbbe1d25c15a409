/*
 * Starts a fresh print engine on a test host and builds small bills and tasks for it. The host is
 * set before the engine is made, because an engine keeps listening to the printers of the host it
 * started with.
 */
import {toBase64, toUtf8} from 'print-module/engine/bytes'
import {TamroPrintSvc} from 'print-module/engine/tamroPrintSvc'
import {type PrintTask, type ProductInfo, TcpContentType} from 'print-module/engine/types'
import {testHost} from './host'

const product = {
  product: 'factory',
  printUrl: 'https://print.test/api.do',
  sessionId: 'secret',
  sn: 'HF1',
  deviceNo: '9',
}

/** A new engine with its host. `changes` is what the host heard of the tasks. */
export async function startEngine(info: ProductInfo = {}, overrides?: Parameters<typeof testHost>[0]) {
  const host = testHost(overrides)
  host.printers.status = 0
  // getInstance would otherwise hand back the engine of an earlier test, with its queue and
  // connections.
  Reflect.set(TamroPrintSvc, 'instance', undefined)
  const svc = TamroPrintSvc.getInstance()
  const changes: string[] = []
  const refreshPrintTask = ({globalId, state}: PrintTask) => void changes.push(`${globalId} ${state}`)
  await svc.init({...product, ...info}, {refreshPrintTask})
  return {host, svc, changes, printers: host.printers}
}

/** A bill of one row. */
export const billOf = (text: string) => `<main><row type="text">${toBase64(toUtf8(text))}</row></main>`

/**
 * The content is the id and a full stop, so the paper shows which task was printed. Given fields
 * replace the defaults.
 */
export const taskOf = (globalId: string, fields: Partial<PrintTask> = {}): PrintTask => ({
  globalId,
  deviceId: 'A',
  contentType: TcpContentType.barcode,
  content: `${globalId}.`,
  ...fields,
})
