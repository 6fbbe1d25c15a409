import {PagedStore, type Right} from '@/component/lists/paged-store'
import type {ApiMethod} from '@/core/api'
import type {ApiResult} from '@/core/request/client'

export type MasterRecord = {id: number | string; flag: number}

/** The rights of a kind of record, as the permission map holds them. */
type MasterRights = {add: Right; update: Right; disable?: Right; disabled?: Right}

export type MasterOperations<R = any> = {list: ApiMethod<{rows: R[]}>; enable: ApiMethod; disable: ApiMethod}

/** A list of records that are enabled and disabled, never deleted. Subclasses carry `@store`. */
export abstract class MasterStore<R extends MasterRecord = MasterRecord> extends PagedStore<R> {
  protected findsDisabled = true
  protected abstract rights: MasterRights
  /** Gives the list a switch for its disabled records, which is on when it opens. */
  readonly hasDisabledSwitch: boolean = false
  includeDisables = true

  /** One is chosen: those in use are offered, until the filter asks for others. */
  isChoosing = false

  /** What the server can do with them; a getter. */
  protected abstract readonly operations: MasterOperations<R>

  protected request(query: object): Promise<ApiResult<{rows?: R[]}>> {
    return this.operations.list(query)
  }
  protected setFlag(id: string, enable: boolean): Promise<unknown> {
    return this.operations[enable ? 'enable' : 'disable']({id})
  }

  /** Whether the list shows only enabled, or only disabled records: a toggled one then leaves it. */
  protected get isByFlag(): boolean {
    return !this.includeDisables || this.query.flag !== undefined
  }
  protected params(): Record<string, unknown> {
    if (this.hasDisabledSwitch) return {...super.params(), flagGte: this.includeDisables ? 0 : 1}
    return {...(this.isChoosing && {flag: 1}), ...super.params()}
  }
  beginChoosing() {
    this.isChoosing = true
    this.findsDisabled = false
    this.includeDisables = false
  }
  setIncludeDisables(include: boolean) {
    this.includeDisables = include
  }

  get canAdd() {
    return this.may(this.rights.add)
  }
  get canDisable() {
    return this.may(this.rights.disable ?? this.rights.disabled)
  }

  /** What ends when it is disabled: the question says it. */
  lossBy?(row: R): Promise<string | undefined>

  async toggleStatus(row: R) {
    const isEnabled = row.flag === 1
    await this.setFlag(String(row.id), !isEnabled)
    if (this.isByFlag) this.removeRow(row.id)
    else this.replaceRow({...row, flag: isEnabled ? 0 : 1})
  }
}
