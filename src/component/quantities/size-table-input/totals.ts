import {computed} from 'mobx'
import {sum} from '@/core/sum'
import type {GridLayout} from './grid'
import type {Texts} from './typing'

/** Each reads one sum. A key works out one row and one column anew, not the whole grid. */
export function totalsOf({lines, sizes}: GridLayout, texts: Texts) {
  const reader = <T>(work: () => T) => {
    const value = computed(work)
    return () => value.get()
  }
  const sumOf = (cells: (string | undefined)[]) => sum(cells.map(key => key && texts.get(key)))
  const rows = lines.map(({cells}) => reader(() => sumOf(cells)))
  return {
    rows,
    /** Nothing stands under an empty column. */
    columns: sizes.map((_, column) => reader(() => sumOf(lines.map(({cells}) => cells[column])) || '')),
    all: reader(() => sum(rows.map(read => read()))),
  }
}

export type Totals = ReturnType<typeof totalsOf>
