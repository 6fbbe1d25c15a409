type Sink = (text: string) => void
type ReportError = (error: unknown, extra?: unknown, errorCode?: unknown) => void

/** A log that the host can switch on, with its own place to write to. Errors are written whenever there is one. */
export class Logger {
  debug = false
  onLogCallBack?: Sink
  sentryHandler?: ReportError
  /** Gets a copy of each command on its way to the printer, as hexadecimal text. */
  cmdHandler?: Sink

  i = (text: string) => {
    if (this.debug) this.onLogCallBack?.(text)
  }
  w = this.i
  e = (text: string) => this.onLogCallBack?.(text)

  sentry(error: any, extra?: unknown) {
    if (error) this.sentryHandler?.(error, extra, error.errorCode)
  }

  setDebug(isOn: boolean, callback?: Sink) {
    this.debug = isOn
    this.onLogCallBack = callback
  }
  setSentryHandler(handler?: ReportError) {
    this.sentryHandler = handler
  }
  setCmdHandler(handler?: Sink) {
    this.cmdHandler = handler
  }
}
