import {PagedStore} from '@/component/lists/paged-store'

type Switched = {id: number | string; flag: number; [field: string]: any}

/** Which of the two a batch does: its place in the menu. */
export const batchOperations = ['停用', '启用'] as const

/** A list in which many records can be enabled or disabled at once. Subclasses carry `@store`. */
export abstract class BatchStore<R extends Switched = Switched> extends PagedStore<R> {
  /** The operation whose records are being ticked. */
  batchOperIndex?: number
  protected findsDisabled = true
  /** While records are ticked nothing is loaded: what is asked for meanwhile follows. Otherwise the list goes on. */
  protected readonly standsStill: boolean = false
  selectIds: R['id'][] = []
  private isLoadDue = false
  /** `ids` with commas between them; all of them or none. */
  protected abstract setFlags(isEnabled: boolean, ids: string): Promise<unknown>
  /** What is still there of those that are disabled: the question says it. */
  lossBy?(ids: R['id'][]): Promise<string>

  get isBatchOper() {
    return this.batchOperIndex !== undefined
  }
  get isCheckedAll() {
    return this.source.every(({id}) => this.selectIds.includes(id))
  }
  get operation() {
    return batchOperations[this.batchOperIndex ?? 0] ?? ''
  }

  beginBatch(operation: number) {
    this.batchOperIndex = operation
  }
  /** What was asked of the list meanwhile, as another order, holds from now on. */
  async endBatch() {
    const isDue = this.leave()
    if (isDue) await this.fetchData()
  }
  private leave() {
    const {isLoadDue} = this
    this.batchOperIndex = undefined
    this.selectIds = []
    this.isLoadDue = false
    return isLoadDue
  }
  async fetchData(isHeader = true) {
    if (!this.isBatchOper || !this.standsStill) await super.fetchData(isHeader)
    else if (isHeader) this.dueLoad()
  }
  private dueLoad() {
    this.isLoadDue = true
  }
  async refresh() {
    if (!this.isBatchOper || !this.standsStill) await super.refresh()
  }
  toggle(id: R['id']) {
    const {selectIds} = this
    this.selectIds = selectIds.includes(id) ? selectIds.filter(ticked => ticked !== id) : [...selectIds, id]
  }
  checkAll() {
    // What was ticked before a search stays so.
    const others = this.selectIds.filter(id => !this.source.some(row => row.id === id))
    this.selectIds = this.isCheckedAll ? others : [...others, ...this.source.map(row => row.id)]
  }

  async batchToggleStatus() {
    const {selectIds} = this
    const isEnabled = this.batchOperIndex === 1
    await this.setFlags(isEnabled, selectIds.join(','))
    this.afterBatch(selectIds, isEnabled ? 1 : 0)
    await this.endBatch()
  }
  /** What the filter no longer shows leaves the list. */
  private afterBatch(ids: R['id'][], flag: number) {
    for (const row of this.source.filter(row => ids.includes(row.id))) {
      if (this.query.flag !== undefined && String(this.query.flag) !== String(flag)) this.removeRow(row.id)
      else this.replaceRow({...row, flag})
    }
  }
}
