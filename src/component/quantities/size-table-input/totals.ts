import {computed, type IComputedValue} from 'mobx'
import {sum} from '@/core/sum'
import type {GridLayout} from './grid'
import type {Texts} from './typing'

export type Totals = {rows: IComputedValue<number>[]; columns: IComputedValue<number>[]; all: IComputedValue<number>}

/** A key works out one row and one column anew, not the whole grid. */
export function totalsOf({lines, sizes}: GridLayout, texts: Texts): Totals {
  const sumOf = (cells: (string | undefined)[]) => computed(() => sum(cells.map(key => key && texts.get(key))))
  const rows = lines.map(({cells}) => sumOf(cells))
  const columns = sizes.map((_, column) => sumOf(lines.map(({cells}) => cells[column])))
  return {rows, columns, all: computed(() => sum(rows.map(row => row.get())))}
}
