/*
 * Edits the configuration of a Bluetooth printer: what `printers` has matched, together with its
 * type, becomes the record that is saved. `content` refuses to build that record until both are
 * there. `write` saves it first and binds the printer on this phone afterwards, so a save that
 * throws never gets as far as the binding.
 */
import {type FormItemFields, GoodsFormItemType} from '@/component/forms/form-store'
import type {SaveRequest} from '@/component/screens/edit-screen'
import {appNavigation} from '@/component/screens/screen/appNavigation'
import {UserApi} from '@/core/api'
import {UserStore} from '@/core/session/userStore'
import {store} from '@/core/store'
import {AppPrintSvc} from '@/print/appPrintSvc'
import {type PrinterConfig, PrintSceneType, printConnectType} from '@/print/printStore'
import {templatePage} from '@/print/templatePage'
import {NearbyPrinters} from './nearbyPrinters'
import {PrintConfigStore} from './printConfigStore'

/** The printer beside the user's phone. */
@store
export class BLESettingStore extends PrintConfigStore<'template'> {
  constructor(
    userApi: UserApi,
    userStore: UserStore,
    printSvc: AppPrintSvc,
    readonly printers: NearbyPrinters,
  ) {
    super(userApi, userStore, printSvc)
  }

  /** Templates belong to a configuration that the server knows. */
  protected rows(config?: PrinterConfig): FormItemFields<'template'>[] {
    if (!config?.id) return []
    const handler = () => appNavigation.push('WebViewScreen', {url: this.templateURL(config), title: '选择模板'})
    return [{key: 'template', title: '选择模板', type: GoodsFormItemType.choose, value: '', handler}]
  }
  private templateURL({id, scene, printerTypeId}: PrinterConfig) {
    const {sessionId, uniCode, mobile} = this.userStore.user
    const fields = [
      `sessionId=${sessionId}&scenes=${scene}&sn=${uniCode}&jvCode=${mobile}`,
      `&printerConfigId=${id}&printerConnType=${printerTypeId}&appName=hfnVuzavad&industryId=1`,
    ]
    return templatePage(fields.join(''))
  }

  /**
   * False while nothing has been chosen here, even if the saved printer is already matched. After
   * a choice it holds the ids of printer and type, so a change of either gives a different value.
   */
  protected get entered() {
    const {hasChosen, matched, type} = this.printers
    return hasChosen && [matched?.id, type?.id]
  }
  protected content() {
    const {matched, type} = this.printers
    if (!matched) throw new Error('请选连接打印机')
    if (!type?.id) throw new Error('请选择打印机类型')
    // Where the printer has no `mac`, its `id` is stored in that place.
    return {
      ...this.general,
      printerTypeId: type.id,
      scene: PrintSceneType.PrintSceneTypeBarCode,
      connectTypeId: printConnectType.printConnectTypeBluetooth,
      params: {name: matched.name, mac: matched.mac ?? matched.id},
    }
  }
  /** Without its version: the printer that was chosen last counts, whatever his other phones have made of it. */
  protected async write({jsonParam: {ver: _, ...jsonParam}, ...request}: SaveRequest) {
    const answer = await super.write({...request, jsonParam})
    // Has to follow the save: `bind` also ends the trial, after which closing the screen no longer
    // returns to the printer that the phone had before.
    await this.printers.bind()
    return answer
  }
}
