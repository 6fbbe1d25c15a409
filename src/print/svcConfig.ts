import {osVersion} from 'expo-device'
import type {HostProduct, PrintSvcConfig} from 'print-module/service'
import {Platform} from 'react-native'
import {alert} from '@/component/dialogs/alert'
import {messageOf} from '@/component/dialogs/busy'
import {noteError} from '@/core/crash'
import {envConfig, getDeviceType, getProductCode} from '@/core/env'
import {request} from '@/core/request/client'
import type {UserStore} from '@/core/session/userStore'
import {appVersion} from '@/platform/app-info'
import type {PrintApi} from './printApi'

const noted = (what: string, request: Promise<unknown>) => request.catch(error => qxlog(`${what} ${messageOf(error)}`))

/** The app and who is signed in, as the print service knows them. */
export function productOf({user, serverConfig, isReviewer}: UserStore): HostProduct {
  const url = `${request.serverInUse(serverConfig)}api.do`
  return {
    deviceType: getDeviceType(),
    product: getProductCode(),
    productVersion: appVersion,
    systemVersion: osVersion ?? String(Platform.Version ?? ''),
    sn: user.uniCode,
    shop: user.depName,
    deviceno: user.mobile,
    url,
    printUrl: url,
    sessionid: user.sessionId || undefined,
    isReviewer,
  }
}

/** What the app does for the print service, in the name of one user. */
export const svcConfig = (product: HostProduct, printApi: PrintApi): Partial<PrintSvcConfig> => ({
  needScene: true,
  applicationName: '禾帆工厂版',
  isProduct: envConfig.IS_PRODUCT_ENV,
  productInfo: product,
  getProductInfo: () => product,
  logHandle: text => qxlog(`打印log: ${text}`),
  getPrinterTypes: async () => (await import('./printing')).printing.printerTypes,
  async checkFirmwareUpgrade(mac, printerType) {
    const {data} = await printApi.firmwareCheckUpgrade({mac, printerType}).catch(() => ({data: undefined}))
    qxlog(`检查固件升级 ${JSON.stringify(data)}`)
    return data ?? {upgradeFlag: 0}
  },
  disConnectNotiy: () => noted('disConnectNotiy', printApi.printerDisconnect({...product})),
  savePrinterMac: request => noted('savePrinterMac', printApi.savePrintConfig(request as object)),
  printStateHandle: message => void alert(message),
  async sentryHandle(error, errorType, errorCode) {
    const {svc} = (await import('./printing')).printing
    const kind = {'print-error-type': errorType, 'print-error-code': errorCode}
    noteError(error, false, {type: 'print-error', ...kind, 'printer-type': String(svc.getUserSelectedPrinterTypeId())})
  },
  async getmySelfBleMacs() {
    const answer = await printApi.getMyPrinterMacs({sn: product.sn})
    return (answer as {row?: string[]}).row ?? answer.data?.row
  },
})
