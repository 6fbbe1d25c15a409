import {Linking} from 'react-native'

/** An iPhone opens only what it knows of this app, Bluetooth among it. */
export const openBluetoothSettings = () => Linking.openSettings()
