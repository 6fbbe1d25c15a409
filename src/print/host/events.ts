import {useEffect, useState} from 'react'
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

const open: Partial<Record<keyof Events, object[]>> = {}

/** The same for what only one view takes: several may lie above each other, and it is meant for the one on top. */
export function useEventOnTop<Name extends keyof Events>(name: Name, heard: (news: Events[Name]) => void) {
  const [me] = useState(() => ({}))
  useEffect(() => {
    open[name] = [...(open[name] ?? []), me]
    return () => {
      open[name] = open[name]?.filter(view => view !== me)
    }
  }, [name, me])
  useEvent(name, news => {
    if (open[name]?.at(-1) === me) heard(news)
  })
}
