import {browserBle, browserSpp} from './browser/radio'
import {SerialPorts} from './browser/serialPorts'
import {WebBluetooth} from './browser/webBluetooth'

/** Where there is no Bluetooth printer, the app's server plays some. */
export const openBluetooth = (server: () => string) => ({
  spp: browserSpp(server, SerialPorts),
  ble: browserBle(server, WebBluetooth),
})
