import {deepCopy} from '@/core/deepCopy'
import {type FilterParams, rowParams, type SearchFilterRow} from './searchFilterRow'

type RowMap = Map<string, SearchFilterRow>

const paramsOf = (rows: RowMap): FilterParams => Object.assign({}, ...[...rows.values()].map(rowParams))
const copyOf = (rows: RowMap): RowMap => new Map([...rows].map(([key, row]) => [key, deepCopy(row)]))

/**
 * The filter of one list. A concrete filter extends it, carries `@store` and lays out its rows in `setUpSearchData`.
 * The rows are laid out when the filter is created and again when its panel is first shown, with what the list screen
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
