/** Opens the system's own page. A browser has none. */
export const openBluetoothSettings: (() => Promise<unknown>) | undefined = undefined
