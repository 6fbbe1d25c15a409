import type {ApiMethod} from '@/core/api'
import {printOperations} from '@/core/api/operations/print'
import {apiTable} from '@/core/api/table'
import {injectable} from '@/core/inject'
import {request} from '@/core/request/client'
import {atServer} from '@/core/session/atServer'

const printerServer = () => atServer('confc/api.do', process.env.EXPO_PUBLIC_PRINTER_SERVER)
const customerServer = () => atServer('cs/api.do', process.env.EXPO_PUBLIC_CUSTOMER_SERVER)

/**
 * What is printed by the server. A bill takes `printConfigId` (the id of `PrintStore.PCConfig`) and `billId`; it is
 * printed when the request has succeeded.
 */
@injectable()
export class PrintApi extends apiTable(printOperations) {
  /** Takes `mac` and `printerType`. The makers' firmware is kept by a server of its own. */
  firmwareCheckUpgrade: ApiMethod = params =>
    request.postFullUrl(printerServer(), {apiKey: printOperations.firmwareCheckUpgrade, ...params})

  /** Takes the account's `sn`; answers the addresses of the printers that it has bought. */
  getMyPrinterMacs: ApiMethod = params =>
    request.postFullUrl(customerServer(), {interfaceid: printOperations.getMyPrinterMacs, ...params})
}
