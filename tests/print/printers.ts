/*
 * Simulates the printers around a phone and offers them through both interfaces, classic and
 * Bluetooth LE. The two fakes hold no state of their own: they translate calls and events for one
 * Printers object, so a printer connected over one counts as connected over the other. A test
 * lines up fates for coming calls, lets the code under test run, and then reads the connections
 * and what arrived. Events go out through signals, which the fakes pass on in the form that each
 * interface expects.
 */
import {fromBase64, join, toBase64} from 'print-module/engine/bytes'
import type {BleCentral, Characteristic, SppClient} from 'print-module/engine/radio'
import type {PrinterDevice} from 'print-module/engine/types'
import {signal} from '@/platform/bluetooth/signal'

/** How one call goes. `drops` breaks the connection during it, `dropsAfter` when it has worked. */
type Fate = 'works' | 'refuses' | 'stalls' | 'drops' | 'dropsAfter'
type Call = 'connect' | 'write' | 'pair' | 'discover'

/** How much of a write arrives. */
const arriving: Record<Fate, number> = {works: 1, refuses: 0, stalls: 0, drops: 0.5, dropsAfter: 1}

/** The printers around the phone. */
export class Printers {
  inReach: PrinterDevice[] = [
    {id: 'A', name: 'JV98-A'},
    {id: 'B', name: 'JV98-B'},
  ]
  /** Pairing a printer takes it out. */
  unpaired = new Set<string>()
  connected = new Set<string>()
  isOn = true
  /** What becomes of the next calls, one after another; those after them work. */
  fates: Record<Call, Fate[]> = {connect: [], write: [], pair: [], discover: []}
  /** A write takes this long. */
  writeMilliseconds = 0
  /** What arrived, write by write. */
  written: {id: string; bytes: Uint8Array}[] = []
  characteristics: Characteristic[] = [
    {service: 'fff0', characteristic: 'fff1', properties: ['Notify']},
    {service: 'fff0', characteristic: 'fff2', properties: ['Write']},
  ]
  readonly switched = signal<[isOn: boolean]>()
  readonly discovered = signal<[PrinterDevice]>()
  readonly dropped = signal<[PrinterDevice]>()
  /** Tell it what a printer sends back. */
  readonly answered = signal<[id: string, bytes: Uint8Array]>()
  /** What they answer when they are asked how they are: 2 is without paper. By itself they keep the question. */
  status?: number
  /**
   * Printers with a write under way. A second write to one of them is an error of the caller.
   */
  private busy = new Set<string>()

  /**
   * An id that is not in reach still gives a device, though one without a name.
   */
  get = (id: string) => this.inReach.find(device => device.id === id) ?? {id}

  /** The sizes of a printer's writes. */
  sizes = (id = 'A') => this.written.filter(write => write.id === id).map(({bytes}) => bytes.length)

  /** All that a printer got. */
  paper = (id = 'A') => join(this.written.filter(write => write.id === id).map(({bytes}) => bytes))

  drop(id: string) {
    // A stalled write never gets to clear this itself, so the lost connection does, and the
    // printer can be written to after connecting again.
    this.busy.delete(id)
    // delete is true only for a printer that was connected, so a repeated drop is not told twice.
    if (this.connected.delete(id)) this.dropped.tell(this.get(id))
  }

  switchBluetooth(isOn: boolean) {
    this.isOn = isOn
    // The connections go without a word on dropped; listeners learn of it from switched alone.
    if (!isOn) this.connected.clear()
    this.switched.tell(isOn)
  }

  async discover() {
    await this.meetFate('discover')
    // Passes on copies, so a receiver that changes its device leaves the list as it is.
    for (const device of this.inReach) this.discovered.tell({...device})
  }

  async connect(id: string) {
    // The fate comes first, so a stalled or refused attempt never marks the printer as connected.
    await this.meetFate('connect', id)
    if (!this.isOn || !this.inReach.some(device => device.id === id)) throw new Error('无法连接')
    this.connected.add(id)
  }

  async write(id: string, bytes: Uint8Array) {
    if (!this.connected.has(id)) throw new Error('数据传输失败')
    // With a status set, this one message is answered at once and not recorded, so it does not
    // appear among the writes. Without one it is kept like any other data.
    if (this.status !== undefined && toBase64(bytes) === 'EAhKVg==')
      return this.answered.tell(id, Uint8Array.of(this.status))
    if (this.busy.has(id)) throw new Error(`${id} got a write before the last one was done`)
    this.busy.add(id)
    try {
      await new Promise<void>(done => (this.writeMilliseconds ? setTimeout(done, this.writeMilliseconds) : done()))
      // Only looks at the next fate, because meetFate below takes it off the list. The share must
      // be known before that call can throw.
      const share = arriving[this.fates.write[0] ?? 'works']
      // Recorded before the fate strikes, so a write that drops leaves its first half: of 100
      // bytes, 50. Where the share is 0 no entry is made.
      if (share) this.written.push({id, bytes: bytes.slice(0, bytes.length * share)})
      await this.meetFate('write', id)
    } finally {
      this.busy.delete(id)
    }
  }

  async meetFate(call: Call, id = '') {
    // Takes one fate for each call; once the list is empty everything works.
    const fate = this.fates[call].shift() ?? 'works'
    if (fate === 'stalls') await new Promise(() => {})
    // Covers 'dropsAfter' too, which breaks the connection but does not throw, so the call itself
    // succeeds.
    if (fate.startsWith('drops')) this.drop(id)
    if (fate === 'refuses' || fate === 'drops') throw new Error(call === 'write' ? '数据传输失败' : `${call} ${fate}`)
  }
}

export const fakeSpp = (printers: Printers): SppClient => ({
  isBluetoothAvailable: async () => true,
  isBluetoothEnabled: async () => printers.isOn,
  requestBluetoothEnabled: async () => {
    printers.switchBluetooth(true)
    return true
  },
  requestScanPermission: async () => true,
  // Only paired printers are listed here, while a discovery tells of unpaired ones as well.
  getBondedDevices: async () => printers.inReach.filter(({id}) => !printers.unpaired.has(id)),
  pairDevice: async id => {
    await printers.meetFate('pair', id)
    // True only if the printer was still unpaired.
    return printers.unpaired.delete(id)
  },
  connectToDevice: async id => {
    await printers.connect(id)
    return {...printers.get(id)}
  },
  isDeviceConnected: async id => printers.connected.has(id),
  // The classic interface carries its data as Base64, so it is decoded here and encoded again for
  // answers.
  write: (id, data) => printers.write(id, fromBase64(data)),
  disconnectFromDevice: async id => {
    printers.drop(id)
    return true
  },
  startDiscovery: () => printers.discover(),
  cancelDiscovery: async () => {},
  onStateChanged: printers.switched.on,
  onDeviceDiscovered: printers.discovered.on,
  onDeviceDisconnected: printers.dropped.on,
  onDataReceived: heard => printers.answered.on((id, bytes) => heard(id, toBase64(bytes))),
})

export const fakeBle = (printers: Printers): BleCentral => ({
  start: async () => {},
  scan: () => printers.discover(),
  stopScan: async () => {},
  isPeripheralConnected: async id => printers.connected.has(id),
  connect: id => printers.connect(id),
  disconnect: async id => printers.drop(id),
  getConnectedPeripherals: async () => [...printers.connected].map(id => ({...printers.get(id)})),
  // Each printer offers the same characteristics, whatever its id.
  retrieveServices: async () => printers.characteristics,
  startNotification: async () => {},
  write: (id, _service, _characteristic, bytes) => printers.write(id, bytes),
  // This interface names its states, where the signal carries a boolean.
  onStateChanged: heard => printers.switched.on(isOn => heard(isOn ? 'on' : 'off')),
  onDiscovered: printers.discovered.on,
  // Here a lost connection is told by id alone, and not with the whole device as on the classic
  // side.
  onDisconnected: heard => printers.dropped.on(({id}) => heard(id)),
  onValueChanged: printers.answered.on,
})
