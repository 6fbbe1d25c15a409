export type PushService = {
  /** Under which id the service reaches this installation; empty when it has given none. */
  clientId: () => Promise<string>
  /** Tells every new id. */
  onClientId: (listener: (id: string) => void) => {remove: () => void}
  stop: () => Promise<void>
  /** The number on the app's icon; 0 takes it away. */
  setBadge: (count: number) => Promise<unknown>
  /** Under which heading the phone's settings list the messages. */
  addChannel: (id: string) => Promise<unknown>
}
