import type {NativeDevice} from 'print-module/service/nativeDevice'
import {DeviceEventEmitter} from 'react-native'
import {messageOf} from '@/component/dialogs/busy'
import {openBluetoothSettings} from '@/platform/bluetooth-settings'
import {notice} from '@/platform/notice'
import {newerFirmware, offerFirmware} from './settings/firmware'

const tell = (text?: string) => {
  const told = text ? notice.show(text) : notice.hide()
  told.catch(error => qxlog(`notice ${messageOf(error)}`))
}

let listener: {remove: () => void} | undefined

/** The printer is matched: what remains is its firmware. */
async function finishSetUp() {
  listener?.remove()
  const found = await newerFirmware().catch(error => qxlog(`newerFirmware ${messageOf(error)}`))
  if (found) await offerFirmware(found)
  DeviceEventEmitter.emit('FirmwareUpgrade')
}

/** What the phone itself does for a set-up, and tells while another app is in front. */
export const nativeDevice: NativeDevice = {
  updateTaskList: ({showMsg}) => tell({loading: '正在连接打印机', dismiss: ''}[showMsg] ?? showMsg),
  upgradePrinter({status}) {
    listener?.remove()
    const begins = status === '1'
    if (begins) listener = DeviceEventEmitter.addListener('jv_onPrinterAdd', finishSetUp)
    tell(begins ? '正在设置打印机，请不要关闭它' : undefined)
  },
  iPadSystemSetting: () => void openBluetoothSettings?.().catch(error => qxlog(`settings ${messageOf(error)}`)),
}
