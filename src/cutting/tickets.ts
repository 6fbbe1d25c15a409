import {alert, alertChoice, alertConfirm} from '@/component/dialogs/alert'
import {busy, messageOf} from '@/component/dialogs/busy'
import {Toast} from '@/component/dialogs/toast'
import {appNavigation} from '@/component/screens/screen/appNavigation'
import {ProduceApi} from '@/core/api'
import {useGlobalData} from '@/core/inject'
import {PermissionSvc} from '@/core/permissionSvc'
import {UserStore} from '@/core/session/userStore'
import {AppPrintSvc} from '@/print/appPrintSvc'
import {type PrinterConfigItem, PrintStore, printConnectType} from '@/print/printStore'
import {askFrom} from '@/print/reprint'
import {type TicketsOf, TicketsUnderWay, textOf} from '@/print/ticketWork'
import {hasStopped} from '@/print/unfinished'

/** Whoever sees a bundle may print its own. */
export const mayPrintTickets = (right?: {id: string}) => !right || useGlobalData(PermissionSvc).hasPermission(right.id)

/** Whether the user also has something to print them with: who has nothing yet isn't asked after each cut. */
export const canPrintTickets = (right: {id: string}) => !!useGlobalData(PrintStore).allConfigs && mayPrintTickets(right)

/** Where nothing is set up, the first who wants a ticket learns where that is done. */
async function hasPrinter() {
  if (useGlobalData(PrintStore).allConfigs) return true
  if (await alertConfirm('未配置打印机，是否去配置打印机?')) appNavigation.push('PrinterListScreen')
  return false
}

async function choosePrinter(title: string, about?: string) {
  const configs = useGlobalData(PrintStore).allConfigs ?? []
  const chosen = await alertChoice(
    {title, about},
    configs.map(config => ({title: config.name, config})),
  )
  return chosen?.config
}

/** Whether they are to be printed although they are just being printed. */
function wantsAnother({about, ...tickets}: TicketsOf) {
  const job = useGlobalData(TicketsUnderWay).of(tickets)
  if (!job) return true
  const question = `这些菲票正在打印（${textOf(job)}）。再打印一次，每包会有两张菲票`
  return alertConfirm(question, undefined, undefined, {title: '正在打印', confirmTitle: '再打印一次', about})
}

async function ticketsFor({id: printConfigId, connectTypeId: printerType}: PrinterConfigItem, tickets: TicketsOf) {
  const {recordId, bundleId} = tickets
  const api = new ProduceApi()
  const done = Toast.loading()
  try {
    const {data} = bundleId
      ? await api.printDetailTicket({id: bundleId, printConfigId, printerType})
      : await api.printPackageTicket({id: recordId, printConfigId, printerType})
    return data
  } finally {
    done()
  }
}

/** Whether the last print of a record's tickets has stopped before its end. */
const isToGoOn = async (tickets: TicketsOf) =>
  !tickets.bundleId &&
  !useGlobalData(TicketsUnderWay).of(tickets) &&
  (await hasStopped(tickets.recordId, useGlobalData(UserStore).user.userId))

/**
 * Asks on which printer, and has the tickets of a cutting record or of one bundle printed there. Rejects where the server
 * makes none. The printer itself is not waited for.
 */
export async function printTickets(tickets: TicketsOf, title = '确认打印吗？') {
  if (!(await hasPrinter()) || !(await wantsAnother(tickets))) return
  const config = await choosePrinter(title, tickets.about)
  if (!config) return
  const data = await ticketsFor(config, tickets)
  // The server itself has reached the program on the PC, or shows what there is to print.
  if (config.connectTypeId !== printConnectType.printConnectTypeBluetooth)
    return data?.url ? undefined : Toast.show('打印成功')
  if (!data?.content) throw new Error('没有收到菲票内容，请重试')
  const {content, packageNos, globalId, about} = data
  let first: number | undefined
  if (await isToGoOn(tickets)) {
    first = await askFrom({packageNos, about})
    if (!first) return
  }
  void Toast.show('正在打印菲票')
  useGlobalData(AppPrintSvc)
    .printBarCode({printData: content, packageNos, globalId, tickets: {...tickets, about}}, first)
    .catch(error => alert(messageOf(error)))
}

/** The same where nothing follows it. `about` says of which bundle: two plans of one style both have a 1-1. */
export const offerTickets = (tickets: TicketsOf) => busy(() => printTickets(tickets), {quiet: true})
