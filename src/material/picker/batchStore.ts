import {PagedStore} from '@/component/lists/paged-store'

type Switched = {id: number | string; flag: number; [field: string]: any}

/** Which of the two a batch does: its place in the menu. */
export const batchOperations = ['停用', '启用'] as const

/** A list in which many records can be enabled or disabled at once. Subclasses carry `@store`. */
export abstract class BatchStore<R extends Switched = Switched> extends PagedStore<R> {
  /** The operation whose records are being ticked. */
  batchOperIndex?: number
  selectIds: R['id'][] = []
  /** The list shows only enabled (1) or only disabled (0) records. */
  protected abstract readonly flagShown: string | undefined
  /** `ids` with commas between them; all of them or none. */
  protected abstract setFlags(isEnabled: boolean, ids: string): Promise<unknown>

  get isBatchOper() {
    return this.batchOperIndex !== undefined
  }
  get isCheckedAll() {
    return this.selectIds.length === this.source.length
  }
  get operation() {
    return batchOperations[this.batchOperIndex ?? 0] ?? ''
  }

  beginBatch(operation: number) {
    this.batchOperIndex = operation
  }
  endBatch() {
    this.batchOperIndex = undefined
    this.selectIds = []
  }
  toggle(id: R['id']) {
    const {selectIds} = this
    this.selectIds = selectIds.includes(id) ? selectIds.filter(ticked => ticked !== id) : [...selectIds, id]
  }
  checkAll() {
    this.selectIds = this.isCheckedAll ? [] : this.source.map(row => row.id)
  }

  async batchToggleStatus() {
    const {selectIds} = this
    const isEnabled = this.batchOperIndex === 1
    await this.setFlags(isEnabled, selectIds.join(','))
    this.afterBatch(selectIds, isEnabled ? 1 : 0)
  }
  /** What the filter no longer shows leaves the list. */
  private afterBatch(ids: R['id'][], flag: number) {
    for (const row of this.source.filter(row => ids.includes(row.id))) {
      if (this.flagShown !== undefined && this.flagShown !== String(flag)) this.removeRow(row.id)
      else this.replaceRow({...row, flag})
    }
    this.endBatch()
  }
}
