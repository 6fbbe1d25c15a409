/** As much of Node's sockets as the app uses; a phone's library has them by the same names. */
export type LanSocket = {
  remoteAddress?: string
  localAddress?: string
  on: (event: 'data' | 'error' | 'close', heard: (news: any) => void) => unknown
  write: (text: string) => unknown
  /** With a text that is written first: a phone's library loses what was written just before. */
  end: (text?: string) => unknown
  destroy: () => unknown
}
export type LanServer = {
  on: (event: 'error' | 'close', heard: (news: any) => void) => unknown
  listen: (options: {port: number; host: string}) => unknown
  close: () => unknown
}
export type LanSockets = {
  createServer: (accept: (socket: LanSocket) => void) => LanServer
  createConnection: (options: {port: number; host: string; reuseAddress?: boolean}, connected: () => void) => LanSocket
}
