import {messageOf} from '@/component/dialogs/busy'
import {Toast} from '@/component/dialogs/toast'
import {singletonStore} from '@/core/store'
import {PrintStore} from './printStore'

/**
 * The app's own side of printing. It knows the user's print configurations; Bluetooth printers are not supported yet,
 * so there is nothing to connect or to let go.
 */
@singletonStore
export class AppPrintSvc {
  constructor(private printStore: PrintStore) {}

  /** Never fails: what went wrong is shown here. */
  async getPrintConfig() {
    try {
      const configs = await this.printStore.fetchPrinterConfigs()
      if (configs) qxlog(`获取打印配置成功, 打印配置列表： ${JSON.stringify(configs)}`)
    } catch (error) {
      qxlog(`获取打印配置失败 ${JSON.stringify(messageOf(error))}`)
      if (messageOf(error)) Toast.show(messageOf(error))
    }
  }

  setBlePrintConfig() {}

  async getConfigAndSyncPrinterMac() {
    await this.getPrintConfig()
  }

  async connectInForeground() {}

  async disConnectInBackground() {}
}
