import {PagedStore} from '@/component/paged-store'
import {useGlobalData} from '@/core/inject'
import {PermissionSvc} from '@/core/permissionSvc'
import {store} from '@/core/store'

export type MasterRecord = {id: number | string; flag: number}

type Right = {id: string}
/** The rights of a kind of record, as the permission map holds them. */
export type MasterRights = {add: Right; update: Right; disable?: Right; disabled?: Right}

/** A list of records that are enabled and disabled, never deleted. */
@store
export class MasterStore<R extends MasterRecord = any> extends PagedStore<R> {
  protected rights?: MasterRights
  protected async request(_query: object): Promise<any> {}
  /** Enables or disables a record on the server. */
  protected async setFlag(_id: string, _enable: boolean): Promise<unknown> {
    return undefined
  }
  /** Whether the list shows only enabled, or only disabled records: a toggled one then leaves it. */
  protected get isByFlag(): boolean {
    return this.filterStore?.getParam().flag !== undefined
  }

  private may(right?: Right) {
    return !!right && useGlobalData(PermissionSvc).hasPermission(right.id)
  }
  get canAdd() {
    return this.may(this.rights?.add)
  }
  get canDisable() {
    return this.may(this.rights?.disable ?? this.rights?.disabled)
  }

  async toggleStatus(row: R) {
    const isEnabled = row.flag === 1
    await this.setFlag(String(row.id), !isEnabled)
    if (this.isByFlag) this.removeRow(row.id)
    else this.replaceRow({...row, flag: isEnabled ? 0 : 1})
  }
}
