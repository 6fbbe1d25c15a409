import {reaction} from 'mobx'
import {FormStore} from '@/component/forms/form-store'
import type {TableColumn, TableRow} from '@/component/quantities/data-table-view/column'
import {valueAtPath} from '@/core/fieldPath'
import {store} from '@/core/store'

/** A column of `GroupByView`; the first one groups the rows. A width of 0 hides it. */
export type GroupColumn = TableColumn & {
  type?: 'custome' | 'input' | 'oper' | 'stepperinput' | 'fabricColor' | 'product'
  /** Of an empty input. */
  placeholder?: string
  /** Where a "fabricColor" cell finds its colour. */
  hexColorKey?: string
}

/** The rows that have the same value in the first column. */
export type RowGroup = {key: any; details: TableRow[]}

export type GroupTable = {uiConfig: GroupColumn[]; rows: TableRow[]}

/** The state of one grouped table. Each row is told its place in `rows` as its `index`. */
@store
export class GroupByViewStore<Key extends string = string> extends FormStore<Key> {
  rows: TableRow[] = []
  uiConfig: GroupColumn[] = []

  onCreate() {
    reaction(() => this.rows.slice(), this.numberRows, {fireImmediately: true})
  }

  numberRows() {
    this.rows.forEach((row, place) => {
      row.index = place
    })
  }

  setTable({uiConfig, rows}: GroupTable) {
    this.uiConfig = uiConfig
    this.rows = rows
  }

  get firstConfig(): GroupColumn | undefined {
    return this.uiConfig[0]
  }

  /** In the order in which each value is met first. */
  get source(): RowGroup[] {
    const {firstConfig} = this
    if (!firstConfig) return []
    const groups = new Map<unknown, TableRow[]>()
    for (const row of this.rows) {
      const key = valueAtPath(row, firstConfig.key)
      groups.set(key, [...(groups.get(key) ?? []), row])
    }
    return [...groups].map(([key, details]) => ({key, details}))
  }
}
