import {daysDesc} from '@/component/lists/date-filter-sheet/period'
import type {CodeList} from '@/core/api'
import {CacheSvc, type DirectCode} from '@/core/cacheSvc'
import {deepCopy} from '@/core/deepCopy'
import {useGlobalData} from '@/core/inject'
import {store} from '@/core/store'
import {
  daysOf,
  type FilterOption,
  type FilterParams,
  rowParams,
  type SearchFilterRow,
  SearchType,
} from './searchFilterRow'

type RowMap = Map<string, SearchFilterRow>

const copyOf = (rows: RowMap): RowMap => new Map([...rows].map(([key, row]) => [key, deepCopy(row)]))

/** All but the void ones; where only one can be selected, none is. */
const isShown = ({type}: SearchFilterRow, {paramValue}: FilterOption) =>
  type === SearchType.SearchTypeMutilSelect && paramValue !== '-1'

const isNarrowedByDays = ({type, start, end}: SearchFilterRow) => type === SearchType.SearchTypeDate && !!(start || end)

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
  /** What was left in the panel without being confirmed: it stands there again, and nowhere else. */
  private leftRowMap?: RowMap
  /** What "重置" brings back. */
  initRowMap?: RowMap
  /** The suggestions below a text field. */
  selectItem: {name: string; paramValue?: string; isSelect?: boolean}[] = []
  /** By name, those that rows take their options from. */
  private codeLists = new Map<string, readonly DirectCode[]>()
  /** Those on their way. */
  private asked = new Map<string, Promise<void>>()
  private isSearching = false
  /** The user wants to see all there is, and not what the list proposes. */
  private isWidened = false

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
  private codesOf(domain: CodeList) {
    const known = this.codeLists.get(domain)
    if (known) return known
    const ask = () => useGlobalData(CacheSvc).fetchDirectCodes(domain)
    if (!this.asked.has(domain))
      this.asked.set(
        domain,
        ask().then(codes => this.takeCodes(domain, codes)),
      )
    return []
  }
  /** For a list whose first load already asks for what its code lists select. Fails where one can't be had. */
  async loadCodes() {
    this.askAgain()
    await Promise.all(this.asked.values())
    if (this.rows.some(({codes}) => codes && !this.codeLists.has(codes.domain)))
      throw new Error('筛选条件加载失败，请检查网络后重试')
    // An open panel has got them already, and keeps what was chosen in it meanwhile.
    if (!this.wasOpened) this.layOutAnew()
  }
  private takeCodes(domain: CodeList, codes: readonly DirectCode[]) {
    this.asked.delete(domain)
    // What was lost is asked for again.
    if (!codes.length) return
    this.codeLists.set(domain, codes)
    if (!this.initRowMap) return
    for (const rows of this.copies) for (const row of rows.values()) this.fillIn(row)
  }

  private get copies() {
    return [this.rowsMap, this.tmpRowMap, this.leftRowMap, this.initRowMap].filter(rows => !!rows)
  }
  private askAgain() {
    for (const row of this.rows) this.fillIn(row)
  }

  /** Other rows than before, as for another tab: "重置" brings back these. */
  layOutAnew() {
    this.isWidened = false
    this.setUpSearchData()
    this.handleSearchData()
    if (this.initRowMap) this.initRowMap = copyOf(this.rowsMap)
  }

  /** Before each fresh load of its list, which may be for a text. */
  beginLoad(isSearching: boolean) {
    this.isSearching = isSearching
    this.askAgain()
    for (const rows of this.copies)
      for (const row of rows.values()) if (row.daysBack) Object.assign(row, daysOf(row.daysBack))
  }

  handleSearchData() {
    this.leftRowMap = undefined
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
    if (this.leftRowMap) this.rowsMap = this.leftRowMap
    this.leftRowMap = undefined
    if (this.initRowMap) return
    this.tmpRowMap = undefined
    this.onLoadDataFromCache()
    this.initRowMap = copyOf(this.rowsMap)
  }

  /** It was left without 确定: the list goes on asking for what was last confirmed. */
  onPanelLeave() {
    if (!this.tmpRowMap) return
    this.leftRowMap = this.rowsMap
    this.rowsMap = copyOf(this.tmpRowMap)
  }

  saveCacheData() {
    this.tmpRowMap = copyOf(this.rowsMap)
  }

  onRestDataFromCache() {
    this.isWidened = false
    if (this.initRowMap) this.rowsMap = copyOf(this.initRowMap)
  }

  /** What the rows add to the list's query. */
  getParam(): FilterParams {
    return Object.assign({}, ...this.inForce.map(rowParams))
  }
  private get inForce() {
    return this.sections.filter(({isProposed}) => !isProposed || !this.showsFinished)
  }
  /** Nothing that was only proposed holds: what is finished is looked for, too. */
  get showsFinished() {
    return this.isSearching || this.isWidened
  }
  /** The days by which the list is narrowed, as they are said in a sentence. */
  get daysName(): string {
    const row = this.inForce.find(isNarrowedByDays)
    const [first, last] = row?.daysBack ?? []
    return last === 0 && first ? `近${first + 1}天` : daysDesc(row?.start, row?.end)
  }
  /** All days, and what is finished as well. What the user has chosen beside these stays. */
  widen() {
    // The panel would begin with what was proposed.
    if (!this.wasOpened) this.onPanelShow()
    this.isWidened = true
    for (const rows of [this.rowsMap, this.tmpRowMap, this.leftRowMap])
      for (const row of rows?.values() ?? []) {
        if (isNarrowedByDays(row)) Object.assign(row, {start: '', end: '', daysBack: undefined, isProposed: false})
        if (row.isProposed && row.data)
          row.data = row.data.map(option => ({...option, isSelected: isShown(row, option)}))
      }
  }
  /** A list's query with nothing in it that its rows stand for. */
  without(query: Record<string, unknown>) {
    const fields = ['proposedDays', ...this.sections.flatMap(({key}) => [key, `${key}Gte`, `${key}Lte`])]
    return Object.fromEntries(Object.entries(query).filter(([field]) => !fields.includes(field)))
  }
  private get wasOpened(): boolean {
    return !!this.initRowMap
  }
  /** Whether it proposes states that leave out what is finished; also before their code list has come. */
  get isOfUnfinished(): boolean {
    return this.inForce.some(
      ({type, isProposed, codes, data}) =>
        isProposed &&
        type !== SearchType.SearchTypeDate &&
        !!(codes?.selected?.length || data?.some(({isSelected}) => isSelected)),
    )
  }
  /** Whether it shows what is unfinished, and nothing else, whatever its day. */
  get isOfAllDays(): boolean {
    return this.isOfUnfinished && this.inForce.some(({isProposed, proposal}) => isProposed && !!proposal)
  }
  /** Whether the user has chosen something beside the days. */
  get isNarrowed(): boolean {
    const chosen = this.inForce.filter(row => !row.isProposed && !isNarrowedByDays(row))
    const {flag = '1', ...others} = Object.assign({}, ...chosen.map(rowParams)) as FilterParams
    return flag !== '1' || Object.keys(others).length > 0
  }
  /** Whether rows may be missing because of it. Nobody looks for void and disabled ones. */
  get isSet(): boolean {
    const {flag = '1', ...others} = this.getParam()
    return flag !== '1' || Object.keys(others).length > 0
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
