import type {NetworkState} from './index'

/** The phone's network; its name only where the phone may tell it. */
export async function networkState(): Promise<NetworkState> {
  const {default: NetInfo} = await import('@react-native-community/netinfo')
  NetInfo.configure({shouldFetchWiFiSSID: true})
  const netInfo = await NetInfo.fetch()
  const wifiName = netInfo.type === 'wifi' ? (netInfo.details.ssid ?? undefined) : undefined
  return {wifiName, netInfo}
}
