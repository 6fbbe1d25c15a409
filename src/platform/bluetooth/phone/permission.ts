import {requireOptionalNativeModule} from 'expo'
import {Constants} from 'print-module/engine/constants'
import {PermissionsAndroid, Platform, type Rationale} from 'react-native'
import Bluetooth from 'react-native-bluetooth-classic'

const {BLUETOOTH_SCAN, BLUETOOTH_CONNECT, ACCESS_FINE_LOCATION} = PermissionsAndroid.PERMISSIONS
const {GRANTED} = PermissionsAndroid.RESULTS

/** Since Android 12 Bluetooth has permissions of its own, and the location is none of its business. */
const hasOwnPermissions = () => Number(Platform.Version) >= 31

export async function needPermission() {
  if (!hasOwnPermissions()) return
  const answers = await PermissionsAndroid.requestMultiple([BLUETOOTH_SCAN, BLUETOOTH_CONNECT])
  if (answers[BLUETOOTH_SCAN] !== GRANTED || answers[BLUETOOTH_CONNECT] !== GRANTED)
    throw Object.assign(new Error(Constants.BLE_NO_PERMISSION), {code: 'NO_PERMISSION'})
}

/** To be asked before a device is touched: without permission the system ends the app, without Bluetooth some calls never end. */
export async function needBluetooth() {
  await needPermission()
  if (!(await Bluetooth.isBluetoothEnabled()))
    throw Object.assign(new Error(Constants.BLE_NOT_OPEN), {code: 'BLUETOOTH_NOT_ENABLED'})
}

const phone = requireOptionalNativeModule<{checkLocationServiceEnable: () => Promise<boolean>}>('PermissionModule')

export async function requestScanPermission(dialog: Rationale) {
  await needPermission()
  if (hasOwnPermissions()) return true
  if ((await PermissionsAndroid.request(ACCESS_FINE_LOCATION, dialog)) !== GRANTED) return false
  // With it off, the system lets the search run and finds nothing.
  if (phone && !(await phone.checkLocationServiceEnable()))
    throw Object.assign(new Error('为确保蓝牙能搜到打印机,请先打开定位服务后重试'), {code: 'LOCATION_OFF'})
  return true
}

/** Asked when Bluetooth is used; only an iPhone wants to know before. */
export const mayUseBluetooth = async () => true
