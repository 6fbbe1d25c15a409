import {messageOf} from '@/component/dialogs/busy'
import {PagedStore} from '@/component/lists/paged-store'
import {UserApi} from '@/core/api'
import {UserStore} from '@/core/session/userStore'
import {store} from '@/core/store'
import {AppPrintSvc} from '@/print/appPrintSvc'
import {type PrinterConfig, printConnectType} from '@/print/printStore'

const {printConnectTypeBluetooth, printConnectTypeCloud} = printConnectType

/** A user has one of each at most. */
const kinds = [
  {title: '蓝牙直连', key: 'ble', connectTypeId: printConnectTypeBluetooth},
  {title: 'PC程序', key: 'pc', connectTypeId: printConnectTypeCloud},
] as const

@store
export class PrinterListStore extends PagedStore<PrinterConfig> {
  private hasCome = false

  constructor(
    private userApi: UserApi,
    private userStore: UserStore,
    private printSvc: AppPrintSvc,
  ) {
    super()
  }
  protected async request() {
    const answer = await this.userApi.printConfigList({clientDeviceNo: this.userStore.user.userId})
    this.noteArrival()
    void this.printSvc.getPrintConfig()
    return answer
  }
  private noteArrival() {
    this.hasCome = true
  }

  /** Nothing before the list has come: what is there already can't be added. */
  get addConfigs() {
    const has = (kind: number) => this.source.some(({connectTypeId}) => connectTypeId === kind)
    return this.hasCome && !this.failure ? kinds.filter(({connectTypeId}) => !has(connectTypeId)) : []
  }

  async deletePrintConfig(config: PrinterConfig) {
    const {id, clientDeviceNo, connectTypeId} = config
    await this.userApi.updatePrintConfig({jsonParam: {id, clientDeviceNo, flag: -1}})
    this.removeRow(id)
    if (connectTypeId === printConnectTypeBluetooth)
      this.printSvc.releasePrinter(config).catch(error => qxlog(messageOf(error)))
    void this.printSvc.getPrintConfig()
  }
}
