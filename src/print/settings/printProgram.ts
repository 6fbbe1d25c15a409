/*
 * Sets up printing through a program on a PC, for which the user types in one number. The store
 * turns a saved record into the input row and the typed number into the content to save; reading
 * and writing come from `PrintConfigStore`.
 */
import {digits, inputRow} from '@/component/forms/form-store'
import {editScreen} from '@/component/screens/edit-screen'
import {UserApi} from '@/core/api'
import {UserStore} from '@/core/session/userStore'
import {store} from '@/core/store'
import {AppPrintSvc} from '@/print/appPrintSvc'
import {type PrinterConfig, PrintSceneType, printConnectType, printerParams} from '@/print/printStore'
import {PrintConfigStore} from './printConfigStore'

@store
export class PrinterSettingStore extends PrintConfigStore<'code'> {
  constructor(userApi: UserApi, userStore: UserStore, printSvc: AppPrintSvc) {
    super(userApi, userStore, printSvc)
  }
  protected rows(config?: PrinterConfig) {
    return [inputRow('code', '远程打印标识', config && printerParams(config).proxyId, digits)]
  }
  protected content() {
    const {code} = this.params
    // The number goes out twice, as `code` and as `params.proxyId`. `rows` reads it back through
    // `printerParams`, not from `code`.
    return {
      ...this.general,
      connectTypeId: printConnectType.printConnectTypeCloud,
      code,
      scene: PrintSceneType.PrintSceneTypeNormal,
      params: {proxyId: code},
    }
  }
}

/** The print program on a PC, which the server finds by the number that the program shows. */
export const PrinterSettingScreen = editScreen(PrinterSettingStore, {
  title: '打印设置',
  record: ({params}) => ({info: params.printerConfig}),
  saved: '保存成功',
})
