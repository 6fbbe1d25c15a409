import {utf8toStringLoose} from '@exodus/bytes/utf8.js'
import {fromBase64, toBase64, toHex} from './bytes'
import {checkFirmware} from './firmware'
import {printHost} from './host'
import {PrintLogUtl} from './log'
import {TamroPrintSvc} from './tamroPrintSvc'
import type {PrinterDevice} from './types'

const askVersion = toBase64(Uint8Array.of(0x1d, 0x49, 0x41))
/** Printers send this of themselves. */
const statusMark = 'feea'

export const PrinterFirmwareUpgradeSvc = {
  firmwareCheckUpgrade: checkFirmware,

  /** "-1" from a printer that doesn't answer within a second. */
  async loadLocalFirmwareVer(device: PrinterDevice) {
    const svc = TamroPrintSvc.getInstance()
    const {communicateSvc} = svc
    if (!communicateSvc) return '-1' // before the start
    return new Promise<string>(resolve => {
      const finish = (version: string) => {
        stopTimer()
        communicateSvc.removeNotifyObserver(observer)
        resolve(version)
      }
      const observer = communicateSvc.addNotifyObserver(base64 => {
        const answer = fromBase64(base64)
        if (!toHex(answer).includes(statusMark)) finish(utf8toStringLoose(answer))
      })
      const stopTimer = printHost().after(1000, () => finish('-1'))
      svc.writeInTurn(device, askVersion).catch(error => PrintLogUtl.i(`查询固件版本失败 ${error.message}`))
    })
  },
}
