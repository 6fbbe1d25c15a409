import {fromBase64, toHex} from '../engine/bytes'
import {printHost} from '../engine/host'
import {DeviceType} from '../engine/models'
import {sleep} from '../engine/util'
import {PrintDevices} from './printDevices'
import {PrintError, type PrinterTypeInfo} from './types'

const patienceSeconds = 20

/** Whether the printer is still at the last bill. */
export abstract class BusyPrinter extends PrintDevices {
  /** One model tells an iPhone by itself whether it is busy. */
  private get tellsBusy() {
    return printHost().platform === 'ios' && this.currDefaultPrinterType?.id === DeviceType.A80
  }
  async checkIsFree() {
    // One that was let go meanwhile can't tell that it has finished.
    if (!this.currConnDeviceId()) this.isFree = true
    if (!this.tellsBusy || this.isFree) return
    for (let seconds = 0; !this.isFree && seconds < patienceSeconds; seconds++) await sleep(1000)
    if (this.isFree) return
    this.isFree = true
    this.logHandle('checkIsFree timeout')
    throw new PrintError('打印机正忙，请稍后重试', 999)
  }
  isFree = true
  private hearBusy = (base64: string) => {
    const told = toHex(fromBase64(base64))
    if (told === '021103') this.isFree = true
    if (told === '021303') this.isFree = false
  }
  private A80ObserverKey?: string
  /** Listens anew, where there is something to hear. */
  addA80FreeObserver() {
    if (!this.tellsBusy) return
    const {communicateSvc} = this.tamroPrintSvc
    if (!communicateSvc) return // before the start
    communicateSvc.removeNotifyObserver(this.A80ObserverKey ?? '')
    this.A80ObserverKey = communicateSvc.addNotifyObserver(this.hearBusy)
  }
  override selectDefaultPrinterType(type?: PrinterTypeInfo) {
    super.selectDefaultPrinterType(type)
    this.addA80FreeObserver()
  }
  override async disConnect() {
    await super.disConnect()
    this.isFree = true
  }
}
