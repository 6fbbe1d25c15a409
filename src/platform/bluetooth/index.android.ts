/*
 * Hands out the phone's own Bluetooth and leaves the server unused.
 */
import {ble} from './phone/ble'
import {spp} from './phone/spp'

export const openBluetooth = (_server: () => string) => ({spp, ble})
