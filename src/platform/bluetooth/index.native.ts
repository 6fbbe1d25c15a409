/*
 * Hands out the phone's Bluetooth, on iOS together with a permission request.
 */
import {Platform} from 'react-native'
import {ble} from './phone/ble'
import {mayUseBluetooth} from './phone/permission'
import {spp} from './phone/spp'

/**
 * Elsewhere this is false, and spreading false adds no field.
 */
const asked = Platform.OS === 'ios' && {requestBluetoothPermission: mayUseBluetooth}

export const openBluetooth = (_server: () => string) => ({spp, ble, ...asked})
