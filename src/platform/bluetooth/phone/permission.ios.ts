import {Constants} from 'print-module/engine/constants'
import BleManager, {BleState} from 'react-native-ble-manager'
import {startCentral} from './central'

const unsettled = [BleState.Unknown, BleState.Resetting]

/** The system asks the user by itself, when Bluetooth is first used. Until he has answered it doesn't know. */
async function settledState(): Promise<BleState> {
  await startCentral()
  for (;;) {
    const state = await BleManager.checkState()
    if (!unsettled.includes(state)) return state
    await new Promise(done => setTimeout(done, 200))
  }
}

export const mayUseBluetooth = async () => (await settledState()) !== BleState.Unauthorized

export async function needPermission() {
  if (!(await mayUseBluetooth())) throw new Error(Constants.BLE_NO_PERMISSION)
}

export async function needBluetooth() {
  await needPermission()
  if ((await settledState()) !== BleState.On)
    throw Object.assign(new Error(Constants.BLE_NOT_OPEN), {code: 'BLUETOOTH_NOT_ENABLED'})
}
