import type {ErrorHandler} from './handler'

/** Takes the place of the system's handler, which would end the app. */
export const handleUncaughtErrors = (handler: ErrorHandler) => (globalThis as any).ErrorUtils.setGlobalHandler(handler)
