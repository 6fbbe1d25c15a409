import {compareStructural} from 'mobx'
import {FormStore} from '@/component/forms/form-store'
import type {TableColumn, TableRow} from '@/component/quantities/data-table-view/column'
import {type PathIn, valueAtPath} from '@/core/fieldPath'
import {store} from '@/core/store'

/**
 * A column of `GroupByView`; the first one groups the rows. A width of 0 hides it. What its caller draws, or only deletes,
 * has a name of its own in place of a field.
 */
export type GroupColumn<R = any> = Omit<TableColumn<R>, 'key'> & {
  type?: 'custome' | 'input' | 'oper' | 'stepperinput' | 'fabricColor' | 'product'
  /** Of an empty input. */
  placeholder?: string
  /** Where a "fabricColor" cell finds its colour. */
  hexColorKey?: PathIn<R>
} & (Pick<TableColumn<R>, 'key'> | {key: string; type: 'custome' | 'oper'})

/** The rows that have the same value in the first column, and where each stands among all rows. */
export type RowGroup = {key: any; details: TableRow[]; places: number[]}

export type GroupTable<R = any> = {uiConfig: GroupColumn<NoInfer<R>>[]; rows: R[]}

/** The state of one grouped table. */
@store
export class GroupByViewStore<Key extends string = string> extends FormStore<Key> {
  rows: TableRow[] = []
  uiConfig: GroupColumn[] = []

  setTable({uiConfig, rows}: GroupTable) {
    // Some callers make their columns anew with every key that is typed: no row is drawn anew for that.
    if (!compareStructural(this.uiConfig, uiConfig)) this.uiConfig = uiConfig
    this.rows = rows
  }

  get firstConfig(): GroupColumn | undefined {
    return this.uiConfig[0]
  }

  /** In the order in which each value is met first. */
  get source(): RowGroup[] {
    const {firstConfig} = this
    if (!firstConfig) return []
    const groups = new Map<unknown, RowGroup>()
    this.rows.forEach((row, place) => {
      const key = valueAtPath(row, firstConfig.key)
      const group = groups.get(key) ?? {key, details: [], places: []}
      group.details.push(row)
      group.places.push(place)
      groups.set(key, group)
    })
    return [...groups.values()]
  }
}
