import type {ErrorHandler} from './handler'

const {ErrorUtils, HermesInternal} = globalThis as any

/** Takes the place of the system's handler, which would end the app. Promises that fail unheard are noted too. */
export function handleUncaughtErrors(handler: ErrorHandler) {
  ErrorUtils.setGlobalHandler(handler)
  HermesInternal?.enablePromiseRejectionTracker?.({
    allRejections: true,
    onUnhandled: (_id: number, reason: unknown) => handler(reason, false),
  })
}
