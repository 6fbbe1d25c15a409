import BleManager from 'react-native-ble-manager'

let started: Promise<void> | undefined

/** Once: begun again it would forget its connections. */
export const startCentral = () => {
  started ??= BleManager.start({showAlert: false}).catch(error => {
    started = undefined
    throw error
  })
  return started
}
