/*
 * Takes in print jobs that reach this phone from other devices. One function describes the phone
 * and its session to the relay; the other hands an arriving job to the print service, as bills for
 * scene 1 and as a command for the others.
 */
import type {PrintSvc} from 'print-module/service'
import {Platform} from 'react-native'
import {alert} from '@/component/dialogs/alert'
import {Toast} from '@/component/dialogs/toast'
import type {UserStore} from '@/core/session/userStore'
import type {RelayJob} from './relay/commands'
import type {RelayProduct} from './relay/schedule'
import {productOf} from './svcConfig'

/** Who prints here for others. */
export function relayProductOf(userStore: UserStore): RelayProduct {
  const {product = '', productVersion = '', deviceno, sn, url = '', sessionid} = productOf(userStore)
  return {
    product: Platform.OS === 'ios' ? 'printAppIOS' : 'printAppAndroid',
    productVersion,
    deviceNo: deviceno,
    sn,
    productCode: product,
    printUrl: url,
    sessionId: sessionid,
  }
}

/** Whoever has sent it hears from the server what became of it; here only the printer's own user is told. */
export async function printRelayed(svc: PrintSvc, job: RelayJob) {
  const {sceneType, content = '', globalId, macOrName, reTry, fromClientDeviceNo} = job
  qxlog(`收到打印任务 ${globalId}`)
  // A missing scene and scene 0 both end here, after the log line but before anything is shown or
  // printed.
  if (!sceneType) return
  if (fromClientDeviceNo) Toast.show(`收到来自${fromClientDeviceNo}设备的打印任务`, 3)
  const options = {sceneId: String(sceneType), globalIds: globalId, macAddress: macOrName, retry: reTry}
  // Only an `Error` handed to this callback is shown; other results pass silently. A rejection of
  // the print call itself isn't caught here and reaches the caller.
  const told = (result: unknown) => void (result instanceof Error && alert(result.message))
  if (sceneType === 1) await svc.printBills([content], told, options)
  else await svc.printCommand(content, told, options)
}
