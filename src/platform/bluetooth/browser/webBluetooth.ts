/*
 * Reaches Bluetooth LE printers through the browser's Web Bluetooth. A search lets the user pick
 * one device, which is remembered by its id; only such a device can be connected. Connecting goes
 * through its services, turns on notifications along the way and keeps the first writable
 * characteristic as the outlet for later writes. When the browser reports the link as gone, the
 * outlet goes too.
 */
import {cut} from 'print-module/engine/bytes'
import {Constants} from 'print-module/engine/constants'
import {PrinterNamePrefix} from 'print-module/engine/prefixes'
import type {PrinterDevice} from 'print-module/engine/types'
import {choose, failWith, notChosen} from './choose'
import type {Heard, Links} from './links'

type Characteristic = EventTarget & {
  properties: {notify: boolean; write: boolean}
  value: DataView
  startNotifications: () => Promise<unknown>
  writeValueWithResponse: (bytes: Uint8Array) => Promise<void>
}
type Service = {getCharacteristics: () => Promise<Characteristic[]>}
type Device = EventTarget & {
  id: string
  name?: string
  gatt: {connect: () => Promise<{getPrimaryServices: () => Promise<Service[]>}>; disconnect: () => void}
}

/** A page reaches only services that it has named beforehand. These carry bytes to most printers. */
const services = [
  0x18f0,
  0xae30,
  0xff00,
  0xff80,
  0xffe0,
  0xfff0,
  '49535343-fe7d-4ae5-8fa9-9fafd205e455',
  'e7810a71-73ae-499d-8c15-faa9aef0c3f2',
]
/**
 * A device is listed if its name begins with one of these; the set drops prefixes that occur
 * twice.
 */
const filters = [...new Set(Object.values(PrinterNamePrefix))].map(namePrefix => ({namePrefix}))

/** Every printer takes a request of this size. */
const packet = 180

/** Bluetooth LE in a browser. */
export class WebBluetooth implements Links {
  private devices = new Map<string, Device>()
  private outlets = new Map<string, Characteristic>()

  constructor(private heard: Heard) {}

  async search() {
    const {bluetooth} = navigator as any
    const request = () => bluetooth.requestDevice({filters, optionalServices: services})
    // Where the browser has no Bluetooth this passes undefined, and `choose` throws the sentence
    // for the user.
    const device: Device | undefined = await choose(bluetooth && request)
    if (!device) return []
    // Only at the first pick: a device picked again would get a second listener and report each
    // drop twice.
    if (!this.devices.has(device.id)) device.addEventListener('gattserverdisconnected', () => this.lose(device.id))
    this.devices.set(device.id, device)
    return [recordOf(device)]
  }

  private lose(id: string) {
    this.outlets.delete(id)
    this.heard.dropped(id)
  }

  async connect(id: string) {
    const device = this.devices.get(id)
    if (!device) throw notChosen()
    await this.findOutlet(device).catch(failWith(Constants.DEVICE_CONN_FAIL_TITLE))
    // `findOutlet` also ends without an error when nothing can be written to, so the map tells
    // whether it succeeded. If not, the link is closed again rather than left open to a device
    // that can't print.
    if (this.outlets.has(id)) return recordOf(device)
    device.gatt.disconnect()
    throw new Error('这台设备不能打印')
  }

  private async findOutlet({id, gatt}: Device) {
    const server = await gatt.connect()
    for (const service of await server.getPrimaryServices()) {
      for (const characteristic of await service.getCharacteristics()) {
        // Listening comes before the check for writing, which ends the search: a characteristic
        // that can do both would otherwise stay unheard.
        if (characteristic.properties.notify) await this.listen(id, characteristic)
        if (characteristic.properties.write) return this.outlets.set(id, characteristic)
      }
    }
  }

  private async listen(id: string, characteristic: Characteristic) {
    // The listener is in place before notifications start, so the first one isn't missed.
    characteristic.addEventListener('characteristicvaluechanged', () =>
      this.heard.data(id, new Uint8Array(characteristic.value.buffer)),
    )
    await characteristic.startNotifications()
  }

  async write(id: string, bytes: Uint8Array) {
    const outlet = this.outlets.get(id)
    if (!outlet) throw notChosen()
    // Each piece waits for the one before, which keeps the order, and the first that fails ends
    // the write.
    for (const piece of cut(bytes, packet)) await outlet.writeValueWithResponse(piece).catch(failWith('数据传输失败'))
  }
  async disconnect(id: string) {
    // The outlet isn't removed here but in `lose`, when the browser's event arrives.
    this.devices.get(id)?.gatt.disconnect()
  }
}

/** A final "L" marks the Bluetooth LE side of a printer; an Android phone would take it for the wrong one. */
const recordOf = ({id, name}: Device): PrinterDevice => ({id, name: name?.replace(/L$/, '')})
