import {PagedStore} from '@/component/lists/paged-store'
import {RefreshState} from '@/component/lists/refresh-list-view/refreshState'
import {BaseDataApi, ClientApi, DictApi, DwxxApi, OrderApi, ProcessApi, ProductApi, StaffApi, UserApi} from '@/core/api'
import {BizParamsStore} from '@/core/bizParamsStore'
import {valueAtPath} from '@/core/fieldPath'
import {useGlobalData} from '@/core/inject'
import type {ApiResult} from '@/core/request/client'
import {store} from '@/core/store'
import {type BaseDataSelectType, type Chooser, choosers, type Query} from './choosers'

/** A row of the server's answer; `id` and `name` are always there. */
export type ChosenRecord = {id: any; name: string; [field: string]: any}

type ListRequest = Pick<Chooser, 'idKey' | 'nameKey' | 'rowKey'> & {param: Query; func: ReturnType<Chooser['list']>}

/** The records of one kind, those that are chosen already first. */
@store
export class CommonChooseStore extends PagedStore<ChosenRecord> {
  type?: BaseDataSelectType
  queryCondition: Query = {}
  excludeIds: unknown[] = []
  /** To look something up: what is disabled has its bills, too. */
  private hasDisabled = false
  initialValue: string[] = []
  /** Those of `initialValue` that are known. They stay on top, whatever is searched for. */
  initalValueMap = new Map<string, ChosenRecord>()
  /** The ids that have come from the server. */
  private offered = new Set<string>()

  constructor(
    readonly dwxxApi: DwxxApi,
    readonly clientApi: ClientApi,
    readonly staffApi: StaffApi,
    readonly dictApi: DictApi,
    readonly baseDataApi: BaseDataApi,
    readonly userApi: UserApi,
    readonly processApi: ProcessApi,
    readonly orderApi: OrderApi,
    readonly productApi: ProductApi,
  ) {
    super()
  }

  setup(
    type: BaseDataSelectType,
    queryCondition: Query = {},
    excludeIds: unknown[] = [],
    initialValue?: unknown,
    initialNames?: string,
    hasDisabled = false,
  ) {
    // A supplier has no place among the clients.
    if (type !== this.type) this.initalValueMap.clear()
    this.type = type
    this.queryCondition = {...queryCondition}
    this.excludeIds = excludeIds
    this.hasDisabled = hasDisabled
    this.initialValue = idsOf(initialValue)
    if (initialNames) this.know(initialNames.split(','))
  }

  /** A record that was chosen stays so, also where it stands on a later page or is no longer offered. */
  private know(names: string[]) {
    for (const [place, id] of this.initialValue.entries()) this.initalValueMap.set(id, {id, name: names[place] ?? ''})
  }

  /** Also what was chosen before and isn't offered any more: it stays, so marked, until somebody takes it out. */
  isDisabled({id, flag}: ChosenRecord) {
    const isAsked = this.hasDisabled || ('flag' in this.queryCondition && !this.queryCondition.flag)
    if (isAsked && Number(flag) < 1) return true
    const hasAll = this.refreshState === RefreshState.NoMoreData && !this.queryCondition.searchToken
    return hasAll && this.initalValueMap.has(String(id)) && !this.offered.has(String(id))
  }

  isFixed(row: ChosenRecord) {
    return !!this.chooser?.isFixed?.(row)
  }

  search(text?: string) {
    const {searchToken: _last, ...query} = this.queryCondition
    this.queryCondition = text ? {...query, searchToken: text} : query
  }

  get showSearchBar(): boolean {
    return !!this.chooser?.hasSearch
  }

  /** What a search doesn't find may well be there. */
  get nothing(): string | undefined {
    const {nothing} = this.chooser ?? {}
    return this.queryCondition.searchToken || !nothing ? undefined : useGlobalData(BizParamsStore).titleOf(nothing)
  }

  private get chooser(): Chooser | undefined {
    return this.type && choosers[this.type]
  }

  requestParams(): ListRequest | undefined {
    const {chooser} = this
    if (!chooser) return undefined
    const request = chooser.codeTable ? this.dictListConfig(chooser.codeTable) : this.listConfig(chooser)
    if (!this.hasDisabled) return request
    const {flag: _enabled, flagGte: _valid, ...param} = request.param
    return {...request, param}
  }

  private listConfig({list, defaults, fixed, isAlone, idKey, nameKey, rowKey}: Chooser): ListRequest {
    const param = {...defaults, ...(!isAlone && this.queryCondition), ...fixed}
    return {param, func: list(this), idKey, nameKey, rowKey}
  }

  dictListConfig(typeId: string): ListRequest {
    const {queryCondition} = this
    const all = {flag: 1, typeId, wrapper: 'true', pageSize: 0}
    return {
      param: {...all, codeNameLike: queryCondition.searchToken, ...queryCondition},
      func: this.dictApi.fetchDictList,
      idKey: 'codeValue',
      nameKey: 'codeName',
    }
  }

  protected freshQuery() {
    return this.requestParams()?.param ?? {}
  }

  /** Some kinds have all their records in one answer. */
  protected async request({pageNo, pageSize}: Query): Promise<ApiResult> {
    const func = this.requestParams()?.func
    const {query} = this
    return func ? func({...query, pageNo, ...(query.pageSize ? {pageSize} : {})}) : {code: 0, data: {}}
  }

  protected rowsOf(data: any): ChosenRecord[] | undefined {
    const {idKey = 'id', nameKey = 'name', rowKey = 'rows'} = this.requestParams() ?? {}
    const rows = data?.[rowKey]
    if (!Array.isArray(rows)) return undefined
    return rows.map(row => ({...row, id: valueAtPath(row, idKey), name: valueAtPath(row, nameKey)}))
  }

  protected isLast(count: number, size: number) {
    return count !== size
  }

  protected arranged(rows: ChosenRecord[]) {
    this.offered = new Set(rows.map(({id}) => String(id)))
    for (const row of rows) if (this.initialValue.includes(String(row.id))) this.initalValueMap.set(String(row.id), row)
    const others = rows.filter(row => !this.initalValueMap.has(String(row.id)))
    return [...this.initalValueMap.values(), ...others].filter(row => !this.excludeIds.includes(row.id))
  }
}

/** Ids come as one id or as several with commas between them. */
export const idsOf = (value: unknown): string[] =>
  value === undefined || value === null || value === '' ? [] : String(value).split(',')
