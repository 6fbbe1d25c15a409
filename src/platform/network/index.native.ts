import type {NetworkState} from './index'

async function load() {
  const {default: NetInfo} = await import('@react-native-community/netinfo')
  // An iPhone would ask a server far away, every few seconds and for good, whether there is an internet.
  NetInfo.configure({shouldFetchWiFiSSID: true, reachabilityShouldRun: () => false})
  return NetInfo
}

let library: ReturnType<typeof load> | undefined

/** The phone's network; its name only where the phone may tell it. */
export async function networkState(): Promise<NetworkState> {
  library ??= load()
  const netInfo = await (await library).fetch()
  if (netInfo.type !== 'wifi') return {netInfo}
  const {ssid, ipAddress} = netInfo.details
  return {wifiName: ssid ?? undefined, address: ipAddress ?? undefined, netInfo}
}
