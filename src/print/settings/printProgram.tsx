/*
 * Lets the user enter the number of a print program on a PC and explains below the input what it
 * is for. The store fills the row from a saved record and builds the content to save from what was
 * typed, while `PrintConfigStore` does the reading and writing.
 */
import {DefaultTheme, r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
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
    // Without a record there are no parameters to read, and the row starts with `undefined` as its
    // value.
    const {proxyId} = config ? printerParams(config) : {}
    return [inputRow('code', '远程打印标识', proxyId, digits)]
  }
  protected content() {
    const {code} = this.params
    // The number isn't checked here, which fits the explanation on the screen that it may be left
    // out.
    return {
      ...this.general,
      connectTypeId: printConnectType.printConnectTypeCloud,
      code,
      scene: PrintSceneType.PrintSceneTypeNormal,
      params: {proxyId: code},
    }
  }
}

const explanation =
  '标识是电脑上的PC打印程序显示的数字，单据凭它送到那台电脑打印。还没有这个程序时可以不填：打印时会打开PDF，在电脑上打开后就能打印。'

/** The print program on a PC, which the server finds by the number that the program shows. */
export const PrinterSettingScreen = editScreen(PrinterSettingStore, {
  title: '打印设置',
  record: ({params}) => ({info: params.printerConfig}),
  below: () => (
    <Txt size={13} color={DefaultTheme.colors.secondaryInfoColor} style={{paddingHorizontal: r(16), paddingTop: 12}}>
      {explanation}
    </Txt>
  ),
  saved: '保存成功',
})
