import {CacheSvc, type DirectCode} from '@/core/cacheSvc'
import {deepCopy} from '@/core/deepCopy'
import {useGlobalData} from '@/core/inject'
import {store} from '@/core/store'
import {type FilterParams, rowParams, type SearchFilterRow} from './searchFilterRow'

type RowMap = Map<string, SearchFilterRow>

const paramsOf = (rows: RowMap): FilterParams => Object.assign({}, ...[...rows.values()].map(rowParams))
const copyOf = (rows: RowMap): RowMap => new Map([...rows].map(([key, row]) => [key, deepCopy(row)]))

/**
 * The filter of one list: `filterStore = filterOf(() => [dateRangeRow('billTime'), isVoidRow()])`, or a class that
 * extends this one, carries `@store` and lays out its rows in `setUpSearchData`. The rows are laid out when the filter is created and again when its panel is first shown, with what the list screen
 * has set and what has been loaded by then.
 */
export abstract class SearchFilterStore {
  /** As they were last laid out; the panel edits those of `rowsMap`. */
  rows: SearchFilterRow[] = []
  rowsMap: RowMap = new Map()
  /** The rows as last laid out or confirmed. */
  tmpRowMap?: RowMap
  /** What "重置" brings back. */
  initRowMap?: RowMap
  /** The suggestions below a text field. */
  selectItem: {name: string; paramValue?: string; isSelect?: boolean}[] = []
  /** By name, those that rows take their options from. */
  private codeLists = new Map<string, readonly DirectCode[]>()
  private readonly loading: Promise<void>[] = []

  /** Lays out the rows and hands them to `setRows`. */
  abstract setUpSearchData(): void

  onCreate() {
    this.onLoadDataFromCache()
  }

  get sections() {
    return [...this.rowsMap.values()]
  }

  setRows(rows: SearchFilterRow[]) {
    this.rows = deepCopy(rows)
    for (const row of this.rows) this.fillIn(row)
  }
  /** Code lists arrive later. The rows first shown have them, or get them while they are shown. */
  private fillIn(row: SearchFilterRow) {
    const {domain, selected} = row.codes ?? {}
    if (!domain || row.data?.length) return
    row.data = this.codesOf(domain).map(({code, value}) => ({
      title: value,
      paramValue: String(code),
      isSelected: !!selected?.includes(Number(code)),
    }))
  }
  private codesOf(domain: string) {
    const known = this.codeLists.get(domain)
    if (known) return known
    this.codeLists.set(domain, [])
    const codes = useGlobalData(CacheSvc).fetchDirectCodes(domain)
    this.loading.push(codes.then(codes => this.takeCodes(domain, codes)))
    return []
  }
  /** For a list whose first load already asks for what its code lists select. */
  async loadCodes() {
    await Promise.all(this.loading)
    this.setUpSearchData()
    this.handleSearchData()
  }
  private takeCodes(domain: string, codes: readonly DirectCode[]) {
    this.codeLists.set(domain, codes)
    const {initRowMap} = this
    if (initRowMap) for (const rows of [initRowMap, this.rowsMap]) for (const row of rows.values()) this.fillIn(row)
  }

  handleSearchData() {
    this.rowsMap = copyOf(new Map(this.rows.map(row => [row.key, row])))
    this.saveCacheData()
  }

  onLoadDataFromCache(useCache = true) {
    if (!useCache) return
    if (this.tmpRowMap) {
      this.rowsMap = copyOf(this.tmpRowMap)
      return
    }
    this.setUpSearchData()
    this.handleSearchData()
  }

  /** For the panel, each time it is shown. */
  onPanelShow() {
    if (this.initRowMap) return
    this.tmpRowMap = undefined
    this.onLoadDataFromCache()
    this.initRowMap = copyOf(this.rowsMap)
  }

  saveCacheData() {
    this.tmpRowMap = copyOf(this.rowsMap)
  }

  onRestDataFromCache() {
    if (this.initRowMap) this.rowsMap = copyOf(this.initRowMap)
  }

  /** What the rows add to the list's query. */
  getParam(): FilterParams {
    return paramsOf(this.rowsMap)
  }
  /** Whether the user has set it to something else than "重置" brings back. */
  get isSet(): boolean {
    const {rowsMap, initRowMap} = this
    return !!initRowMap && JSON.stringify(paramsOf(rowsMap)) !== JSON.stringify(paramsOf(initRowMap))
  }

  changeParam(key: string, paramValue: string, value?: string) {
    for (const row of this.rows) if (row.key === key) Object.assign(row, {paramValue}, value !== undefined && {value})
    this.handleSearchData()
  }

  addFilterParams(rows: SearchFilterRow[] = []) {
    if (!rows.length) return
    for (const row of rows) if (!this.rows.some(({key}) => key === row.key)) this.rows.push(deepCopy(row))
    this.handleSearchData()
  }

  deleteFilterParam(keys: string[] = []) {
    if (!keys.length) return
    this.rows = this.rows.filter(row => !keys.includes(row.key))
    this.handleSearchData()
  }
}

/** Never there: it tells the compiler by which of a record's fields a list is filtered. */
export type Filtering<Key extends string> = {by?: string extends Key ? any : Key}

@store
class RowsFilter extends SearchFilterStore {
  constructor(private layOut: () => SearchFilterRow[]) {
    super()
  }
  setUpSearchData() {
    this.setRows(this.layOut())
  }
}

/** A filter that is no more than its rows. They may depend on what the list's store has been told by then. */
export const filterOf = <Key extends string>(rows: () => SearchFilterRow<Key>[]): SearchFilterStore & Filtering<Key> =>
  new RowsFilter(rows)
