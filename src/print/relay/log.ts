import {Logger} from 'print-module/engine/logger'

/** The relay's log. */
export const MqttLogUtl = new Logger()
