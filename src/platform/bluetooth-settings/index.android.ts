import {startActivityAsync} from 'expo-intent-launcher'

export const openBluetoothSettings = () => startActivityAsync('android.settings.BLUETOOTH_SETTINGS')
