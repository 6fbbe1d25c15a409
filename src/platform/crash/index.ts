import type {ErrorHandler} from './handler'

let current: ErrorHandler | undefined

export function handleUncaughtErrors(handler: ErrorHandler) {
  if (!current) {
    window.addEventListener('error', event => current?.(event.error, true))
    window.addEventListener('unhandledrejection', event => current?.(event.reason, false))
  }
  current = handler
}
