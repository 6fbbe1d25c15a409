export type SystemPage = {title: string; open: () => Promise<unknown>}

/** Opens the system's own page. A browser has none. */
export const openBluetoothSettings: (() => Promise<unknown>) | undefined = undefined

/** Where that can be mended which keeps a search from finding printers, by the failure's code. */
export const pageAgainst = (_code?: string): SystemPage | undefined => undefined
