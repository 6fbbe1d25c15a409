import {DefaultTheme} from '@/component/basics/theme'
import {AlertModal, alert} from '@/component/dialogs/alert'
import {busy, messageOf} from '@/component/dialogs/busy'
import {Toast} from '@/component/dialogs/toast'
import type {ApiMethod} from '@/core/api'
import {useGlobalData} from '@/core/inject'
import {PermissionSvc} from '@/core/permissionSvc'
import {AppPrintSvc} from '@/print/appPrintSvc'
import {type PrinterConfigItem, PrintStore, printConnectType} from '@/print/printStore'

/** Whether the user has something to print tickets with, and may print them. Whoever sees a bundle may print its own. */
export const canPrintTickets = (right?: {id: string}) =>
  !!useGlobalData(PrintStore).allConfigs && (!right || useGlobalData(PermissionSvc).hasPermission(right.id))

const inviting = {color: DefaultTheme.colors.primaryThemeColor}
const quiet = {color: DefaultTheme.colors.secondaryInfoColor}

async function choosePrinter(title: string, about?: string) {
  let chosen: PrinterConfigItem | undefined
  const buttons = (useGlobalData(PrintStore).allConfigs ?? []).map(config => ({
    text: config.name,
    textStyle: inviting,
    onPress() {
      chosen = config
    },
  }))
  await AlertModal.alert({title, about, maskClosable: false, buttons: [...buttons, {text: '取消', textStyle: quiet}]})
  return chosen
}

/**
 * Asks on which printer, and has the tickets of a cutting record or of one bundle printed there: `print` says which.
 * Rejects where the server makes none. The printer itself is not waited for.
 */
export async function printTickets(print: ApiMethod, id: unknown, title = '确认打印吗？', about?: string) {
  const config = await choosePrinter(title, about)
  if (!config) return
  const done = Toast.loading()
  try {
    const {data} = await print({id, printConfigId: config.id, printerType: config.connectTypeId})
    // The server itself has reached the program on the PC.
    if (config.connectTypeId !== printConnectType.printConnectTypeBluetooth) return Toast.show('打印成功')
    if (!data?.content) throw new Error('没有收到菲票内容，请重试')
    const {content, globalId} = data
    useGlobalData(AppPrintSvc)
      .printBarCode({printData: content, globalId})
      .catch(error => alert(messageOf(error)))
  } finally {
    done()
  }
}

/** The same where nothing follows it. `about` says of which bundle: two plans of one style both have a 1-1. */
export const offerTickets = (print: ApiMethod, id: unknown, about?: string) =>
  busy(() => printTickets(print, id, undefined, about), {quiet: true})
