import {fromBase64} from './bytes'
import {Constants} from './constants'
import {printHost} from './host'
import {PrintLogUtl} from './log'
import {modelOf} from './models'
import {PrinterCommandSvc} from './printerCommandSvc'
import {isHttps, originOf, sleep} from './util'

/** Whoever shows the progress listens here. */
export type ProgressBus = {emit: (event: string, progress: number) => unknown}

type Writing = {
  printerType: unknown
  eventBus: ProgressBus
  /** Resolves when the printer has taken the packet. */
  write: (packet: string) => Promise<unknown>
  log?: {i: (text: string) => void; e: (text: string) => void}
  /** Logged for a printer whose type isn't known. */
  noType?: string
}

const failed = (cause?: unknown) => new Error('固件下载失败', {cause})
/** A network that wants a sign-in first answers any address with its own page. */
const isPage = (base64: string) => /^\s*[<{][\s -~]{10}/.test(String.fromCharCode(...fromBase64(base64.slice(0, 40))))
/** A phone without pauses writes so many packets that not each of them is told. */
const progressMilliseconds = 3000

/** Which firmware there is for a printer. */
export function checkFirmware(mac: string | undefined, printerType: unknown) {
  const server = printHost().settings.firmwareServerUrl.replace(/\/$/, '')
  return printHost().post(`${server}/confc/api.do`, {
    apiKey: 'qz-print-printerFirmware-checkUpgrade',
    mac,
    printerType,
  })
}

/** As base64. The name comes from outside: nothing of it may lead out of the app's folder. */
export async function downloadFirmware(name: string | undefined, url: string | undefined): Promise<string> {
  const file = name?.split(/[\\/]/).pop()
  // A server in the house may do without a certificate, as for all else that it says.
  const isOwn = !!url && originOf(url) === originOf(printHost().settings.firmwareServerUrl)
  if (!file || file === '.' || file === '..' || !url || !(isHttps(url) || isOwn)) throw failed()
  const {status, base64} = await printHost()
    .download(url, file)
    .catch(error => {
      throw failed(error)
    })
  if (status !== 200 || isPage(base64)) throw failed()
  return base64
}

/** Writes packet after packet. An Android phone pauses after each: the printer stores it meanwhile. */
export async function writeFirmware(firmware: string, {printerType, eventBus, write, ...logging}: Writing) {
  const {log = PrintLogUtl, noType = '没有设置打印机类型,将使用普通模式处理升级'} = logging
  const isAndroid = printHost().platform === 'android'
  const packets = PrinterCommandSvc.esc.splitFirmwarmCommand(firmware, isAndroid ? 4096 : 128, isAndroid)
  if (!packets.length) throw failed()
  log.i(`总包->${packets.length}`)
  const pause = modelOf(printerType).firmwarePause
  let lastTold = 0
  for (const [i, packet] of packets.entries()) {
    await write(packet)
    const progress = (i + 1) / packets.length
    log.i(`固件升级进度->${progress}`)
    if (isAndroid) {
      if (!printerType) log.e(noType)
      if (pause === 1000) log.i('发送固件升级进度->等待1秒')
      await sleep(pause)
    } else if (Date.now() - lastTold <= progressMilliseconds) continue
    lastTold = Date.now()
    log.i(`发送固件升级进度->${progress}`)
    eventBus.emit(Constants.SYNC_FIRMWARE_UPGRADE_PROGRESS, progress)
  }
}
