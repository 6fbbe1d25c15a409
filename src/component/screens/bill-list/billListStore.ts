import {PagedStore} from '@/component/lists/paged-store'
import {useGlobalData} from '@/core/inject'
import {PermissionSvc} from '@/core/permissionSvc'

export type BillRow = {id: number | string; flag?: number; [field: string]: any}

/** A list of bills that can be voided, never deleted. Subclasses carry `@store`. */
export abstract class BillListStore<R extends BillRow = BillRow> extends PagedStore<R> {
  protected invalidRight?: {id: string}
  /** Voids a bill on the server. */
  protected abstract invalidate(id: string): Promise<unknown>

  get canInvalid(): boolean {
    return !!this.invalidRight && useGlobalData(PermissionSvc).hasPermission(this.invalidRight.id)
  }
  async invalidateBill({id}: R) {
    await this.invalidate(String(id))
    this.removeRow(id)
  }
}
