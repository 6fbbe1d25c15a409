import {fromBase64, toHex} from '../engine/bytes'
import {Logger} from '../engine/logger'

/** The template engine's log. */
export const LogUtl = new Logger()

/** Called once with each command that goes to a printer. */
export const tapCommand = (command: string) => LogUtl.cmdHandler?.(toHex(fromBase64(command)))
