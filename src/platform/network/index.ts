export type NetworkState = {
  wifiName?: string
  netInfo?: object
  /** By which others in the same network reach this phone. */
  address?: string
}

/** A browser doesn't tell. */
export const networkState = async (): Promise<NetworkState> => ({})
