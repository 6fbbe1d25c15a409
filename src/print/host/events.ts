import {useEffect} from 'react'
import {DeviceEventEmitter} from 'react-native'

/** What these views and their host tell each other. */
type Events = {
  bledeviceview_reloaddata: undefined
  reloadTaskInfoData: undefined
  ble_templateSelected: {templateid: unknown}
  ble_scan_result: string
  matchSuccess: undefined
  ble_complete_config: {type: 'jv_BLEPrintServer'}
  jv_onPrinterAdd: {type: 'jv_BTAddPrinter' | 'jv_autoAddPrinter'} | undefined
  /** From the host's native part. */
  FirmwareUpgrade: undefined
}

export const tell = <Name extends keyof Events>(
  name: Name,
  ...[news]: undefined extends Events[Name] ? [news?: Events[Name]] : [news: Events[Name]]
) => DeviceEventEmitter.emit(name, news)

export function useEvent<Name extends keyof Events>(name: Name, heard: (news: Events[Name]) => void) {
  useEffect(() => {
    const listener = DeviceEventEmitter.addListener(name, heard)
    return () => listener.remove()
  })
}
