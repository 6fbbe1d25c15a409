import {Logger} from './logger'

/** The engine's log. */
export const PrintLogUtl = new Logger()
