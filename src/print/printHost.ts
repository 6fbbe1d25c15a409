import {DeviceType, deviceType, osVersion} from 'expo-device'
import {toBase64} from 'print-module/engine/bytes'
import type {PrintHost} from 'print-module/engine/host'
import {DeviceEventEmitter, Platform} from 'react-native'
import {AlertModal} from '@/component/dialogs/alert'
import {withoutSecrets} from '@/core/log/withoutSecrets'
import {request} from '@/core/request/client'
import {atServer} from '@/core/session/atServer'
import {appStorage} from '@/core/storage'
import {appVersion} from '@/platform/app-info'
import {after} from '@/platform/background-timer'
import {openBluetooth} from '@/platform/bluetooth'
import {pixelsOf} from '@/platform/pixels'
import {keepScreenOn} from '@/platform/screen-on'
import {download} from '@/platform/transfer'
import {nativeDevice} from './nativeDevice'

/** The print module finds the way behind the server by itself. */
const printerServer = process.env.EXPO_PUBLIC_PRINTER_SERVER?.replace(/confc\/api\.do$/, '')

const isSafe = (url: string) => /^https:\/\/|^http:\/\/(localhost|127\.0\.0\.1|\[::1\])(:\d+)?(\/|$)/i.test(url)

/** Somebody else's server: it learns nothing of the user but what the body says. */
async function report(url: string, body: object) {
  if (!isSafe(url)) throw new Error(`地址不是https: ${url}`)
  const headers = {'Content-Type': 'application/json'}
  const answer = await fetch(url, {method: 'POST', headers, body: JSON.stringify(body), credentials: 'omit'})
  if (!answer.ok) throw new Error(`HTTP ${answer.status}`)
}

/** A listener that fails must not make a good connection look like a failure. */
function emit(event: string, data?: unknown) {
  try {
    DeviceEventEmitter.emit(event, data)
  } catch (error) {
    qxlog(`${event}: ${error}`)
  }
}

function tellStuck() {
  let goOn = () => {}
  const until = new Promise<void>(resolve => {
    goOn = resolve
  })
  const message = '打印机没有反应，可能缺纸。装好纸后会接着打印'
  void AlertModal.alert({title: '提示信息', message, buttons: [{text: '确定'}], maskClosable: false, until})
  return goOn
}

/** What the app gives to the print module. */
export const appPrintHost: PrintHost = {
  platform: Platform.OS === 'ios' ? 'ios' : 'android',
  settings: {
    printerPassword: process.env.EXPO_PUBLIC_PRINTER_PASSWORD ?? '',
    telemetryUrl: process.env.EXPO_PUBLIC_PRINT_TELEMETRY_SERVER,
    robotUrl: process.env.EXPO_PUBLIC_PRINT_ROBOT,
    get firmwareServerUrl() {
      return atServer('', printerServer)
    },
  },
  device: {
    devicetype: deviceType === DeviceType.TABLET ? 'Tablet' : 'Handset',
    productversion: appVersion,
    systemversion: osVersion ?? '',
  },
  post: (url, params, timeout) => request.postFullUrl(url, params, {timeout}),
  report,
  withoutSecrets,
  async download(url, name) {
    const {status, content} = await download(url, name)
    return {status, base64: toBase64(content)}
  },
  pixels: pixelsOf,
  store: {
    load: key => appStorage.load({key}).catch(() => undefined),
    save: (key, data) => appStorage.save({key, data}),
    remove: key => appStorage.remove({key}),
  },
  emit,
  after,
  keepScreenOn,
  tellStuck,
  nativeDevice,
  ...openBluetooth(() => atServer('')),
}
