/** `error` is absent where the system knows only that something failed. */
export type ErrorHandler = (error: any, isFatal: boolean) => void
