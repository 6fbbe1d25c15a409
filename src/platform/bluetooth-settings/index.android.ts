/*
 * Opens Android's settings pages, and picks by a failure's code the one that can mend it.
 */
import {startActivityAsync} from 'expo-intent-launcher'
import {Linking} from 'react-native'
import type {SystemPage} from './index'

export const openBluetoothSettings = () => startActivityAsync('android.settings.BLUETOOTH_SETTINGS')

const bluetooth: SystemPage = {title: '打开系统蓝牙', open: openBluetoothSettings}
const others: Record<string, SystemPage> = {
  LOCATION_OFF: {title: '打开定位设置', open: () => startActivityAsync('android.settings.LOCATION_SOURCE_SETTINGS')},
  NO_PERMISSION: {title: '打开应用权限', open: () => Linking.openSettings()},
}
/**
 * `BLUETOOTH_NOT_ENABLED` has no entry of its own and so leads to the Bluetooth page, as does a
 * missing code.
 */
export const pageAgainst = (code = '') => others[code] ?? bluetooth
