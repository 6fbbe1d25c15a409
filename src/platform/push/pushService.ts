export type PushService = {
  /** Under which id the service reaches this installation; empty when it has given none. */
  clientId: () => Promise<string>
  /** Tells every new id. */
  onClientId: (listener: (id: string) => void) => {remove: () => void}
  stop: () => Promise<void>
}
