import {printHost} from './host'
import {logJson, withoutSecrets} from './json'
import {PrintLogUtl} from './log'
import type {ConnectState, PrinterDevice, PrintTask, ProductInfo} from './types'
import {filterEmptyValue, isHttps} from './util'

type Subject = {productInfo?: ProductInfo; communicateSvc?: {connectedDevices: Map<string, PrinterDevice>}}
let subject: Subject = {}
/** Whose printers reports speak of. */
export const tellOf = (svc: Subject) => {
  subject = svc
}

function recordOf(eventName: string, data: object) {
  const {productInfo, communicateSvc} = subject
  const {device, platform} = printHost()
  return {
    type: 'md',
    event: 'ble_print_log',
    eventName,
    product: productInfo?.product,
    user: {...productInfo, ...device, platform: platform === 'android' ? 'Android' : 'iOS'},
    printer: [...(communicateSvc?.connectedDevices.values() ?? [])],
    printData: filterEmptyValue({...data}),
  }
}

/** Reports in passing: whatever becomes of it, the caller goes on. */
export function report(eventName: string, recordOf: () => object) {
  try {
    const {telemetryUrl} = printHost().settings
    if (!telemetryUrl) return
    if (!isHttps(telemetryUrl)) throw new Error('地址不是https')
    const record = withoutSecrets(recordOf()) as Record<string, unknown>
    printHost()
      .report(telemetryUrl, record)
      .catch(error => PrintLogUtl.i(`数据埋点失败 ${logJson(error)}`))
  } catch (error) {
    PrintLogUtl.i(`埋点失败 ${eventName} ${(error as Error).message}`)
  }
}

export const printMd = (eventName: string, data: object = {}) => report(eventName, () => recordOf(eventName, data))

export const printerLogMd = (connect: ConnectState, deviceId: string) => printMd('connect', {connect, deviceId})

/** Without the content, which belongs to the factory. */
export const printEventMd = ({content: _, ...task}: PrintTask) => printMd('sdkPrint', task)
