import {Linking} from 'react-native'
import type {SystemPage} from './index'

/** An iPhone opens only what it knows of this app, Bluetooth among it. */
export const openBluetoothSettings = () => Linking.openSettings()
export const pageAgainst = (): SystemPage => ({title: '打开系统蓝牙', open: openBluetoothSettings})
