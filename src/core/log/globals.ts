import {LogTypeEnum, logBridge} from './logBridge'

declare global {
  /** A line of the code log. These four may be called anywhere, without an import. */
  var qxlog: (text: string) => void
  var qxconsole: {log: (text: string) => void}
  /** A line of the screen log. */
  var qxuilog: (text: string) => void
  /** A line of the request log. */
  var qxnetworklog: (text: string) => void
}

export function installLogFunctions() {
  globalThis.qxconsole = {log: text => logBridge.logDefault(text)}
  globalThis.qxlog = text => logBridge.logDefault(text)
  globalThis.qxuilog = text => logBridge.log(LogTypeEnum.ScreenTrakLog, text)
  globalThis.qxnetworklog = text => logBridge.log(LogTypeEnum.NetworkLog, text)
}
