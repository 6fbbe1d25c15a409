export type NetworkState = {wifiName?: string; netInfo?: object}

/** A browser doesn't tell. */
export const networkState = async (): Promise<NetworkState> => ({})
