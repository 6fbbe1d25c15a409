/*
 * Fetches a firmware image and sends it to a printer over the transport that the caller hands in.
 * The download comes first and outside the printer's turn, so a slow server holds up no print job.
 * Connecting and writing then share one turn, and a step that fails rejects the call and skips
 * those after it.
 */
import {Constants} from '../engine/constants'
import {downloadFirmware, type ProgressBus, writeFirmware} from '../engine/firmware'
import {withinTime} from '../engine/timeLimit'
import {LogUtl} from './log'
import type {TemplateCommunicateSvc} from './templateCommunicateSvc'
import {inPrinterTurn} from './turns'
import {traitsOf} from './types'

const connectMilliseconds = 20_000

export class TemplateFirmwareUpgradeSvc {
  async upgradeFirmware(
    name: string,
    fileUrl: string,
    deviceId: string,
    transport: TemplateCommunicateSvc,
    eventBus: ProgressBus,
  ) {
    LogUtl.i(`固件升级参数 name=${name} fileUrl=${fileUrl}`)
    LogUtl.i(`固件升级参数->communicateSvc=${transport.type}`)
    LogUtl.i('开始固件升级')
    const firmware = await downloadFirmware(name, fileUrl)
    LogUtl.i('固件下载成功->开始升级固件')
    // Nothing in here may ask for `inPrinterTurn` itself: the inner turn would wait for this one
    // to end, and this one for the inner.
    await inPrinterTurn(async () => {
      LogUtl.i('固件升级->连接设备')
      await this.connPromise(deviceId, transport)
      LogUtl.i('固件升级->连接成功,开始写入数据')
      await this.upgradeFirmwareWrite(firmware, transport, eventBus)
    })
  }

  async connPromise(deviceId: string, transport: TemplateCommunicateSvc) {
    LogUtl.i(`固件升级->连接设备deviceID=${deviceId}`)
    // Refused before the transport is touched, so an empty id costs no waiting.
    if (!deviceId) throw new Error('没有设备连接')
    await withinTime(connectMilliseconds, transport.connect(deviceId), () => {
      LogUtl.e('固件升级->连接设备20超时')
      return new Error(Constants.BLE_CONN_TIME_OUT)
    })
  }

  async upgradeFirmwareWrite(firmware: string, transport: TemplateCommunicateSvc, eventBus: ProgressBus) {
    LogUtl.i(`固件升级->写入数据base64=${firmware}`)
    await writeFirmware(firmware, {
      printerType: traitsOf(transport.currDefaultPrinterType).id,
      eventBus,
      write: packet => transport.write(packet, true, false),
      log: LogUtl,
      noType: '没有设置打印机类型,将使用普通模式处理升级,可以调用TamroPrintSvc.setPrinterType来设置',
    })
  }
}
