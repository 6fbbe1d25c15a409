/*
 * Gives the print engine a browser's Bluetooth in the two shapes it expects, a classic client and
 * an LE central, each a thin cover over a `Radio` of its own. Searching, connecting, writing and
 * disconnecting first find out whether the server offers simulated printers, and then go to those
 * or to the browser's own links. Drops and data come the other way, through `heard`, and are
 * passed on by signals. `connected` decides what counts as connected, so it has to follow each
 * connect, disconnect and drop.
 */
import {fromBase64, toBase64} from 'print-module/engine/bytes'
import {Constants} from 'print-module/engine/constants'
import type {BleCentral, SppClient} from 'print-module/engine/radio'
import type {PrinterDevice} from 'print-module/engine/types'
import {signal} from '../signal'
import type {Heard, Links} from './links'
import {SimulatedPrinters} from './simulated'

/** The server's simulated printers where it has some, else those that the browser reaches by itself. */
class Radio {
  readonly connected = new Map<string, PrinterDevice>()
  readonly discovered = signal<[PrinterDevice]>()
  readonly dropped = signal<[PrinterDevice]>()
  readonly received = signal<[id: string, bytes: Uint8Array]>()
  /**
   * Shared by the own links and the simulated ones. It has to stand below `received`, whose `tell`
   * is read at once, while `lose` is looked up only when a link drops.
   */
  private heard: Heard = {dropped: id => this.lose(id), data: this.received.tell}
  /** By server: the next user of this page may be signed in to another. */
  private played = new Map<string, SimulatedPrinters>()
  private own: Links

  constructor(
    private server: () => string,
    Own: new (heard: Heard) => Links,
  ) {
    this.own = new Own(this.heard)
  }

  /**
   * Kept by address, so that the socket and the remembered offer last from call to call. `isOn`
   * and `needPermission` also compare by identity, which a new object at each reading would break.
   */
  private get simulated() {
    const server = this.server()
    const printers = this.played.get(server) ?? new SimulatedPrinters(server, this.heard)
    this.played.set(server, printers)
    return printers
  }
  private async links() {
    // Held across the wait, so that the links returned are the very ones that were asked.
    const {simulated} = this
    return (await simulated.areOffered()) ? simulated : this.own
  }

  /** A simulated phone can be without Bluetooth, or forbid it. */
  async isOn() {
    // The browser's own links count as on. Of a simulated phone only `isBluetoothOff: true` gives
    // false; an answer without a phone counts as on.
    return (await this.links()) !== this.simulated || !(await this.simulated.phone())?.isBluetoothOff
  }
  async needPermission() {
    if ((await this.links()) !== this.simulated || !(await this.simulated.phone())?.isForbidden) return true
    throw new Error(Constants.BLE_NO_PERMISSION)
  }
  /**
   * Permission comes first: a phone that forbids Bluetooth and also has it off fails for the
   * permission.
   */
  private async needBluetooth() {
    await this.needPermission()
    if (await this.isOn()) return
    throw Object.assign(new Error(Constants.BLE_NOT_OPEN), {code: 'BLUETOOTH_NOT_ENABLED'})
  }

  /**
   * Tells only of a device that was still listed. After `disconnect` the links may report the same
   * drop again, which then finds nothing and stays silent.
   */
  private lose(id: string) {
    const device = this.connected.get(id)
    this.connected.delete(id)
    if (device) this.dropped.tell(device)
  }

  async search() {
    await this.needBluetooth()
    const found = await (await this.links()).search()
    for (const device of found) this.discovered.tell(device)
  }
  async connect(id: string) {
    await this.needBluetooth()
    const device = await (await this.links()).connect(id)
    // Listed only once the link stands, so a failed attempt leaves nothing to write to.
    this.connected.set(id, device)
    return device
  }
  async write(id: string, bytes: Uint8Array) {
    if (!this.connected.has(id)) throw new Error('数据传输失败')
    await (await this.links()).write(id, bytes)
  }
  async disconnect(id: string) {
    this.lose(id) // at once: whoever prints next has to connect anew
    await (await this.links()).disconnect(id)
  }
}

type Way = ConstructorParameters<typeof Radio>

const yes = async () => true
const nothing = async () => {}
const never = () => () => {}

export function browserSpp(...way: Way): SppClient {
  const radio = new Radio(...way)
  return {
    isBluetoothAvailable: yes,
    isBluetoothEnabled: () => radio.isOn(),
    // Switches nothing on; it only answers how things are.
    requestBluetoothEnabled: () => radio.isOn(),
    requestScanPermission: () => radio.needPermission(),
    getBondedDevices: async () => [],
    pairDevice: yes,
    connectToDevice: id => radio.connect(id),
    isDeviceConnected: async id => radio.connected.has(id),
    write: (id, data) => radio.write(id, fromBase64(data)),
    disconnectFromDevice: async id => {
      await radio.disconnect(id)
      return true
    },
    startDiscovery: () => radio.search(),
    cancelDiscovery: nothing,
    onStateChanged: never,
    onDeviceDiscovered: radio.discovered.on,
    onDeviceDisconnected: radio.dropped.on,
    // The classic client speaks base64 while the links carry plain bytes, so data is encoded here
    // and decoded in `write`.
    onDataReceived: heard => radio.received.on((id, bytes) => heard(id, toBase64(bytes))),
  }
}

/** Whatever a printer offers, here it is one place to listen to and one to write to. */
const characteristics = ['Notify', 'Write'].map(property => ({
  service: 'printer',
  characteristic: property,
  properties: [property],
}))

export function browserBle(...way: Way): BleCentral {
  const radio = new Radio(...way)
  return {
    start: nothing,
    scan: () => radio.search(),
    stopScan: nothing,
    isPeripheralConnected: async id => radio.connected.has(id),
    connect: async id => void (await radio.connect(id)),
    disconnect: id => radio.disconnect(id),
    getConnectedPeripherals: async () => [...radio.connected.values()],
    retrieveServices: async () => characteristics,
    startNotification: nothing,
    // The service and characteristic are dropped, since the links find by themselves where to
    // write.
    write: (id, _service, _characteristic, bytes) => radio.write(id, bytes),
    onStateChanged: never,
    onDiscovered: radio.discovered.on,
    onDisconnected: heard => radio.dropped.on(({id}) => heard(id)),
    onValueChanged: radio.received.on,
  }
}
