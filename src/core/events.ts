/** What has changed: `core/api` tells it of each request. An event says no more; who hears it loads anew. */
export enum EventTypes {
  RefreshProducePlanListEvent = 'RefreshProducePlanListEvent',
  AuthCodeChangedEvent = 'AuthCodeChangedEvent',
  RefreshInvAdjustListEvent = 'RefreshInvAdjustListEvent',
  ProduceRecordModifyEvent = 'ProduceRecordModifyEvent',
  RefreshHomeDataEvent = 'RefreshHomeDataEvent',
  /** What the screens show may no longer be true: something was saved or made void, or perhaps, or others have done so. */
  PerhapsOutdatedEvent = 'PerhapsOutdatedEvent',
}

type Handler = () => void

const listeners = new Map<EventTypes, Set<{handler: Handler}>>()

export const emitter = {
  /** Whoever tells of an event has saved something: a listener that fails must not make that look like a failure. */
  emit(event: EventTypes) {
    for (const {handler} of [...(listeners.get(event) ?? [])]) {
      try {
        handler()
      } catch (error) {
        qxlog(`${event}: ${error}`)
      }
    }
  },
  addListener(event: EventTypes, handler: Handler) {
    const heard = listeners.get(event) ?? new Set()
    listeners.set(event, heard)
    const subscription = {handler}
    heard.add(subscription)
    return {remove: () => void heard.delete(subscription)}
  },
  removeAllListeners(event: EventTypes) {
    listeners.delete(event)
  },
}
