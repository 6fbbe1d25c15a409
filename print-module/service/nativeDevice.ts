import {printHost} from '../engine/host'

type TaskNotice = {showMsg: string; showCode?: string; task?: boolean}

/** What a host's own native part does for printing. Nobody waits for an answer. */
export type NativeDevice = {
  updateTaskList?: (notice: TaskNotice) => void
  /** 0 a set-up was finished, 1 one begins, 2 the native part has done its share, 3 the user has closed it. */
  upgradePrinter?: (step: {status: '0' | '1' | '2' | '3'}) => void
  /** Opens the system's settings. */
  iPadSystemSetting?: (place: {type: 'blueTooth'}) => void
  printBTServer?: (isOn: boolean) => void
}

/** Without a native part nothing is called. */
export const nativeDevice = (): NativeDevice => printHost().nativeDevice ?? {}
