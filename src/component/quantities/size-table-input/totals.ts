import {computed, type IComputedValue} from 'mobx'
import {numberUtil} from '@/core/numberUtil'
import type {GridLayout} from './grid'
import type {Texts} from './typing'

/** Exact. Whole numbers need no decimals, and are nearly all there is. */
export const sum = (quantities: (string | number | undefined)[]) =>
  quantities.reduce<number>((total, text) => {
    const quantity = Number(text || 0)
    if (Number.isSafeInteger(total + quantity) && Number.isInteger(quantity)) return total + quantity
    return Number.isFinite(quantity) ? numberUtil.plus(total, quantity) : total
  }, 0)

export type Totals = {rows: IComputedValue<number>[]; columns: IComputedValue<number>[]; all: IComputedValue<number>}

/** A key works out one row and one column anew, not the whole grid. */
export function totalsOf({lines, sizes}: GridLayout, texts: Texts): Totals {
  const sumOf = (cells: (string | undefined)[]) => computed(() => sum(cells.map(key => key && texts.get(key))))
  const rows = lines.map(({cells}) => sumOf(cells))
  const columns = sizes.map((_, column) => sumOf(lines.map(({cells}) => cells[column])))
  return {rows, columns, all: computed(() => sum(rows.map(row => row.get())))}
}
