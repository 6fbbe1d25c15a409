/*
 * Loads and saves one print configuration of the current user, while subclasses supply the
 * content. Reading fetches the user's list and picks the record out of it; writing sends the
 * record and then has the print service get its configuration again.
 */
import {EditStore, type Id, type SaveRequest} from '@/component/screens/edit-screen'
import {UserApi} from '@/core/api'
import {UserStore} from '@/core/session/userStore'
import {AppPrintSvc} from '@/print/appPrintSvc'
import type {PrinterConfig} from '@/print/printStore'

/** One way to print, as its user sets it up. */
export abstract class PrintConfigStore<Key extends string> extends EditStore<Key, PrinterConfig> {
  constructor(
    private userApi: UserApi,
    protected userStore: UserStore,
    protected printSvc: AppPrintSvc,
  ) {
    super()
  }
  protected async read(id: Id) {
    const answer = await this.userApi.printConfigList({
      clientDeviceNo: this.userStore.user.userId,
    })
    // Ids are compared as text, so 12 and '12' match. Without a match `data` is undefined, while
    // the rest of the answer is kept.
    return {...answer, data: answer.data?.rows?.find(row => String(row.id) === String(id))}
  }
  protected get general() {
    return {clientDeviceNo: this.userStore.user.userId, printChannelId: 6}
  }
  protected async write(request: SaveRequest) {
    const answer = await this.userApi.updatePrintConfig(request)
    // Whoever sent the user here wants to print at once.
    await this.printSvc.getPrintConfig()
    return answer
  }
}
