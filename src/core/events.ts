/** What one screen tells the others. An event says only that something has changed; who hears it loads anew. */
export enum EventTypes {
  RefreshProducePlanListEvent = 'RefreshProducePlanListEvent',
  AuthCodeChangedEvent = 'AuthCodeChangedEvent',
  RefreshInvAdjustListEvent = 'RefreshInvAdjustListEvent',
  ProduceRecordModifyEvent = 'ProduceRecordModifyEvent',
  RefreshHomeDataEvent = 'RefreshHomeDataEvent',
  /** What was to be saved or made void may be so or not, or others have changed it: lists may show what is no longer true. */
  PerhapsOutdatedEvent = 'PerhapsOutdatedEvent',
}

type Handler = () => void

const listeners = new Map<EventTypes, Set<{handler: Handler}>>()

export const emitter = {
  /** Who raises an event has saved something: a listener that fails must not make that look like a failure. */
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

/** One answer to several events. Answers how to stop listening, as an effect does. */
export function onEvents(events: (EventTypes | undefined)[], handler: Handler) {
  const heard = events.flatMap(event => event ?? []).map(event => emitter.addListener(event, handler))
  return () => {
    for (const listener of heard) listener.remove()
  }
}

/** What makes a record void, ends or disables it may have done so all the same: the answer was lost, or somebody was first. */
export async function orUnsure<T>(work: () => Promise<T>): Promise<T> {
  try {
    return await work()
  } catch (error) {
    emitter.emit(EventTypes.PerhapsOutdatedEvent)
    throw error
  }
}
