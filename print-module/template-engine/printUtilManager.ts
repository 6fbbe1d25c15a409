import {printHost} from '../engine/host'
import {SppCommunicateSvc, writeInTime} from '../engine/sppCommunicateSvc'
import type {PrinterDevice} from '../engine/types'
import {printImages} from './imageConverter'
import {LogUtl} from './log'
import {turns} from './turns'

type Events = {
  sppDiscoveryDevice: PrinterDevice
  /** "0" when Bluetooth went off, "1" when the printer is gone. */
  sppBluetoothState: {code?: string}
  /** "-1" while connecting, "0" when connected; anything else is a failure. */
  sppConnectStateChange: {code: string; message?: string}
  /** Base64. */
  sppNotifyReadData: {message: string}
}

async function open(id: string) {
  const {spp} = printHost()
  const bonded = await spp.getBondedDevices()
  if (!bonded.some(device => device.id === id) && !(await spp.pairDevice(id))) throw new Error('蓝牙配对失败')
  await spp.connectToDevice(id)
}

async function close(id: string) {
  const {spp} = printHost()
  return !(await spp.isDeviceConnected(id)) || spp.disconnectFromDevice(id)
}

const logFailure = (error: Error) => LogUtl.e(`蓝牙断开失败 ${error.message}`)

/** Classic Bluetooth with one printer at a time, which tells by events what becomes of it. */
class PrintUtilManager {
  private listeners = new Map<keyof Events, Set<(record: any) => void>>()
  /** Asks for what the phone wants before it searches. */
  private search = new SppCommunicateSvc()
  private stopListening: (() => void)[] = []
  private deviceId = ''
  /** The connection being made. It is given up by putting nothing or another one here. */
  private connecting?: {id: string}
  private closing = Promise.resolve()
  /** The printer password is written beside the first bill. */
  private writeInTurn = turns()

  /** Answers how to stop listening. */
  on<E extends keyof Events>(event: E, heard: (record: Events[E]) => void) {
    const listeners = this.listeners.get(event) ?? new Set()
    this.listeners.set(event, listeners.add(heard))
    return () => void listeners.delete(heard)
  }
  private tell<E extends keyof Events>(event: E, record: Events[E]) {
    for (const heard of [...(this.listeners.get(event) ?? [])]) heard(record)
  }

  async initialize() {
    const {spp} = printHost()
    if (!(await spp.isBluetoothAvailable())) throw new Error('当前设备不支持蓝牙')
    for (const stop of this.stopListening) stop()
    this.stopListening = [
      spp.onDeviceDiscovered(device => this.tell('sppDiscoveryDevice', device)),
      spp.onStateChanged(isOn => isOn || this.forget('0')),
      spp.onDeviceDisconnected(({id}) => id === this.deviceId && this.forget('1')),
      spp.onDataReceived((id, message) => id === this.deviceId && this.tell('sppNotifyReadData', {message})),
    ]
  }

  startScan = () => this.search.startDiscovery()
  stopScan = () => this.search.stopScan()

  connect(id: string) {
    this.connecting = {id}
    this.tell('sppConnectStateChange', {code: '-1'})
    this.makeConnection(this.connecting).catch(logFailure)
  }
  private async makeConnection(attempt: {id: string}) {
    await this.closing
    if (this.connecting !== attempt) return
    const {id} = attempt
    const end = await open(id).then(
      () => ({code: '0'}),
      (error: Error) => ({code: '1', message: error.message}),
    )
    const isConnected = end.code === '0'
    if (this.connecting === attempt) {
      this.connecting = undefined
      if (isConnected) this.deviceId = id
      this.writeInTurn = turns() // a write may still hang on the last connection
      this.tell('sppConnectStateChange', end)
    } else if (isConnected && id !== this.connecting?.id && id !== this.deviceId) await close(id)
  }

  disconnect() {
    if (this.connecting) {
      this.connecting = undefined
      this.tell('sppConnectStateChange', {code: '2', message: '蓝牙连接已取消'})
    }
    this.closing = this.closing.then(() => this.letGo()).catch(logFailure)
  }
  private async letGo() {
    if (!this.deviceId || (await close(this.deviceId))) this.forget('1')
  }

  async writeWithPromise(command: string) {
    const id = this.deviceId
    if (!id) throw new Error('数据传输失败')
    await this.writeInTurn(() => writeInTime(id, command))
  }

  printImages = printImages
  dealImageUrlTohexStr = printImages

  private forget(code: string) {
    this.deviceId = ''
    this.tell('sppBluetoothState', {code})
  }
}

export const QXPrintUtilManager = new PrintUtilManager()
