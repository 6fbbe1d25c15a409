/*
 * Brings new firmware to a printer: the server is asked by the printer's address and type, the
 * file is downloaded, and then the printer is connected, checked for readiness and written to. A
 * failed download rejects before the connection for writing is made.
 */
import {checkFirmware, downloadFirmware, type ProgressBus, writeFirmware} from './firmware'
import {PrintLogUtl} from './log'
import type {TamroPrintSvc} from './tamroPrintSvc'
import type {PrinterTypeId} from './types'

/** `id` is the printer's. */
export type FirmwareOptions = {id: string; type?: PrinterTypeId; eventBus: ProgressBus}

export class FirmwareUpdateSvc {
  constructor(private svc: TamroPrintSvc) {}

  async firmwareCheckUpgrade(deviceId: string, printerType?: PrinterTypeId) {
    return checkFirmware(await this.svc.getDeviceMac(deviceId), printerType)
  }

  /** Asks the server for the printer's newest firmware and writes it. */
  async upgradeFirmware(options: FirmwareOptions) {
    const {data} = await this.firmwareCheckUpgrade(options.id, options.type)
    // An answer without data leaves both undefined; downloadFirmware then throws, and nothing is
    // written.
    const {name, upgradeUrl} = data ?? {}
    PrintLogUtl.i(`固件升级参数 name=${name} fileUrl=${upgradeUrl}`)
    PrintLogUtl.i('开始固件升级')
    const firmware = await downloadFirmware(name, upgradeUrl)
    PrintLogUtl.i('固件下载成功->开始升级固件')
    await this.svc.printTaskSvc.holdWhile(async () => {
      // The check only decides what is logged: connect runs either way.
      if (!(await this.svc.isConnect(options.id))) PrintLogUtl.i('固件升级->连接设备')
      await this.svc.connect(options.id)
      // One that waits for paper would keep the firmware waiting halfway.
      await this.svc.printTaskSvc.needReady({deviceId: options.id, printerType: options.type})
      PrintLogUtl.i('固件升级->连接成功,开始写入数据')
      await this.upgradeFirmwareWrite(options, firmware, options.eventBus)
    })
  }

  upgradeFirmwareWrite({id, type}: FirmwareOptions, firmware: string, eventBus: ProgressBus) {
    // Each packet goes to the device that writeJob hands over, and writeFirmware awaits one write
    // before the next, which keeps the packets in order.
    return this.svc.writeJob(id, device => {
      const write = (packet: string) => this.svc.writeByDevice(device, packet)
      return writeFirmware(firmware, {printerType: type, eventBus, write})
    })
  }
}
