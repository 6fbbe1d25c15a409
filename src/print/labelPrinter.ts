import {setPrintHost} from 'print-module/engine/host'
import {TamroPrintSvc} from 'print-module/engine/tamroPrintSvc'
import {TcpContentType} from 'print-module/engine/types'
import {alertConfirm} from '@/component/dialogs/alert'
import {Toast} from '@/component/dialogs/toast'
import {appNavigation} from '@/component/screens/screen/appNavigation'
import {getProductCode} from '@/core/env'
import {useGlobalData} from '@/core/inject'
import {appPrintHost} from './printHost'
import {PrintStore} from './printStore'

/** The printer that is connected, or else the one that the user has set up. */
function printerId(engine: TamroPrintSvc) {
  const [connected] = engine.communicateSvc.connectedDevices.values()
  return connected?.id ?? useGlobalData(PrintStore).printerAddress
}

/**
 * Prints labels, which the server has made as printer commands, on the printer beside the phone. Settles when they are
 * out; rejects with what the printer has to say.
 */
export async function printBarCode(printData: string) {
  const engine = TamroPrintSvc.getInstance()
  setPrintHost(appPrintHost)
  await engine.init({product: getProductCode()})
  const deviceId = printerId(engine)
  if (!deviceId) {
    if (await alertConfirm('未连接打印机，去连接？')) appNavigation.push('PrinterListScreen')
    return
  }
  await engine.addPrintTask({content: printData, contentType: TcpContentType.barcode, deviceId, reTry: false})
  Toast.show('打印成功')
}
