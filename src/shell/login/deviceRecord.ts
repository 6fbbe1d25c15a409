import {DeviceType, deviceName, deviceType, osVersion} from 'expo-device'
import {Platform} from 'react-native'

/** What the server notes of the phone from which somebody signed in. */
export const deviceRecord = () => ({
  deviceType: deviceType === DeviceType.TABLET ? 'tablet' : deviceType === DeviceType.DESKTOP ? 'desktop' : 'phone',
  osType: Platform.OS,
  osVersion: osVersion ?? '',
  deviceName: deviceName ?? '',
  identifierForAdvertising: '',
  identifierForVendor: '',
})
