type Observer = (base64: string) => void

/** Passes on what printers send back, to whoever listens at the moment. */
export class Notifier {
  readonly notifyObservers = new Map<string, Observer>()
  private lastObserver = 0

  /** Answers the key under which the observer can be taken out again. */
  addNotifyObserver(observer: Observer): string {
    const key = String(++this.lastObserver)
    this.notifyObservers.set(key, observer)
    return key
  }
  removeNotifyObserver(key: string) {
    this.notifyObservers.delete(key)
  }
  notifyHandler(base64: string) {
    for (const observer of [...this.notifyObservers.values()]) observer(base64)
  }
}
