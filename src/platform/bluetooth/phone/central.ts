import BleManager, {BleState} from 'react-native-ble-manager'

let started: Promise<void> | undefined

/** An iPhone whose Bluetooth is off then offers by itself to switch it on. */
const begin = () => BleManager.start({showAlert: true})

/** Once: begun again it would forget its connections. */
export const startCentral = () => {
  started ??= begin().catch(error => {
    started = undefined
    throw error
  })
  return started
}

/** Of connections there are none while Bluetooth is off. */
export async function offerBluetooth() {
  await startCentral()
  const isOff = (await BleManager.checkState()) === BleState.Off
  if (isOff) await begin()
  return isOff
}
