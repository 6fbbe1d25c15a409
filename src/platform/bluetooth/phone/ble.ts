import {cut, toBase64} from 'print-module/engine/bytes'
import type {BleCentral} from 'print-module/engine/radio'
import type {PrinterDevice} from 'print-module/engine/types'
import BleManager, {BleState, type Peripheral} from 'react-native-ble-manager'
import {agreedPacket, asSent, smallestPacket} from './air'
import {startCentral} from './central'
import {needBluetooth} from './permission'

const packetHead = 3

/** Bytes that fit into one request, for each printer that this app has connected: others may have theirs. */
const room = new Map<string, number>()

/** The library rejects with bare texts, on an iPhone also with records that hold one. */
const asked = <T>(work: Promise<T>) =>
  work.catch(reason => {
    throw reason instanceof Error ? reason : new Error(String(reason?.message ?? reason))
  })

function deviceOf({id, name, advertising}: Peripheral): PrinterDevice {
  const makersData = asSent(advertising?.manufacturerRawData?.bytes ?? [])
  return {id, name: name ?? advertising?.localName, manufacturerData: toBase64(Uint8Array.from(makersData))}
}

/** The library answers as soon as a search has begun. */
function scanned(seconds: number) {
  return new Promise<void>(resolve => {
    const end = () => {
      clearTimeout(timer)
      subscription.remove()
      resolve()
    }
    const subscription = BleManager.onStopScan(end)
    const timer = setTimeout(end, 1000 * (seconds + 1))
  })
}

function listen(subscription: {remove: () => void}) {
  return () => subscription.remove()
}

/** A phone's Bluetooth LE. */
export const ble: BleCentral = {
  async start() {
    await asked(startCentral())
    BleManager.onDisconnectPeripheral(({peripheral}) => void room.delete(peripheral))
    // Not every phone tells of each connection that ends with its Bluetooth.
    BleManager.onDidUpdateState(({state}) => {
      if (state === BleState.Off) room.clear()
    })
  },
  async scan(seconds) {
    await needBluetooth()
    await asked(BleManager.scan({seconds, allowDuplicates: false}))
    await scanned(seconds)
  },
  stopScan: () => asked(BleManager.stopScan()),

  async connect(id) {
    await needBluetooth()
    await asked(BleManager.connect(id))
    room.set(id, smallestPacket - packetHead)
    const packet = await agreedPacket(id)
    if (room.has(id)) room.set(id, packet - packetHead)
  },
  async disconnect(id) {
    room.delete(id)
    await asked(BleManager.disconnect(id))
  },
  isPeripheralConnected: async id => room.has(id),
  async getConnectedPeripherals() {
    const connected = await asked(BleManager.getConnectedPeripherals())
    return connected.filter(({id}) => room.has(id)).map(deviceOf)
  },

  async retrieveServices(id) {
    const {characteristics = []} = await asked(BleManager.retrieveServices(id))
    return characteristics.map(({properties, ...place}) => ({...place, properties: Object.keys(properties)}))
  },
  startNotification: (id, service, characteristic) => asked(BleManager.startNotification(id, service, characteristic)),
  async write(id, service, characteristic, bytes) {
    // Piece by piece: cutting them itself, the library would go on after one that was refused.
    for (const piece of cut(bytes, room.get(id) ?? smallestPacket - packetHead))
      await asked(BleManager.write(id, service, characteristic, [...piece], piece.length))
  },

  onStateChanged: heard => listen(BleManager.onDidUpdateState(({state}) => heard(state))),
  onDiscovered: heard => listen(BleManager.onDiscoverPeripheral(peripheral => heard(deviceOf(peripheral)))),
  onDisconnected: heard => listen(BleManager.onDisconnectPeripheral(({peripheral}) => heard(peripheral))),
  onValueChanged: heard =>
    listen(BleManager.onDidUpdateValueForCharacteristic(e => heard(e.peripheral, Uint8Array.from(e.value)))),
}
