import {AppState} from 'react-native'
import {logFiles} from '@/platform/log-files'
import {LogLibrary, type LogSettings} from './logLibrary'

export enum LogTypeEnum {
  CodeLog = 1,
  CrashLog = 2,
  NetworkLog = 3,
  DataBaseLog = 4,
  MessagePushLog = 5,
  ScreenTrakLog = 6,
  PerfLog = 7,
}

const library = new LogLibrary(logFiles)
let settings: LogSettings = {}
let interceptor: ((text: string) => void) | undefined

/** The app's logs: a file for each day and type, which the user can send to the support. */
export const logBridge = {
  setup(config: LogSettings) {
    settings = config
    library.setup(config)
  },
  /** What else is sent along with a day's log. */
  setExtraInfo(info: LogSettings) {
    library.setup({...settings, ...info})
  },
  /** Older callers pass a flag as a third argument; it has no meaning. */
  log(type: LogTypeEnum, text: string, _flag?: boolean) {
    library.write(LogTypeEnum[type], text)
    interceptor?.(text)
  },
  logDefault(text: string) {
    logBridge.log(LogTypeEnum.CodeLog, text)
  },
  /** Called with each line; a later one takes the place of an earlier one. */
  setLogInterceptor(listener: (text: string) => void) {
    interceptor = listener
  },
  /** The days that have logs, the newest first. */
  allFilesInfo: () => library.days(),
  uploadLogFile: (day: string) => library.upload(day),
  flushLogs: () => library.flush(),
}

// The system may end an app in the background at any time.
AppState.addEventListener('change', state => {
  if (state !== 'active') library.flush()
})
