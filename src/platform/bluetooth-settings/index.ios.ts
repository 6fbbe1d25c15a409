import {Linking} from 'react-native'
import {offerBluetooth} from '@/platform/bluetooth/phone/central'
import type {SystemPage} from './index'

/**
 * Of its settings an iPhone opens only those of this app, where Bluetooth can be allowed. Where it is off, the system itself
 * asks, and leads to where it is switched on.
 */
export const openBluetoothSettings = async () => (await offerBluetooth()) || Linking.openSettings()
export const pageAgainst = (): SystemPage => ({title: '打开系统蓝牙', open: openBluetoothSettings})
