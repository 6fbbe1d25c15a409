import type {LanSockets} from './types'

export type {LanServer, LanSocket, LanSockets} from './types'

/** A browser has none. */
export const lanSockets: LanSockets | undefined = undefined
