import {grouped} from '@/core/grouped'
import type {Numeric} from '@/core/numberUtil'
import {sum} from '@/core/sum'

/** Sums of several materials, and beside them those of each unit in which these are counted, where there are several. */
export type SumsByUnit = {byUnit?: Record<string, unknown>[]; [sum: string]: unknown}

export type UnitSum = {num: number | string; unit: string}

/** Metres and kilograms add up to nothing: what there is of a sum in each unit. Where all have the same, it goes without. */
export function sumIn(sums: SumsByUnit, field: string): UnitSum[] {
  const own = (sums.byUnit ?? []).filter(of => field in of)
  const found = own.flatMap(({[field]: num, unit}) => (Number(num) ? [{num: Number(num), unit: String(unit)}] : []))
  return own.length > 1 && found.length ? found : [{num: Number(sums[field] || 0), unit: ''}]
}

/** The same of lines; none where they are all counted in one unit. */
export function sumsOf<Line extends {num?: Numeric}>(lines: Line[], unitOf: (line: Line) => string): UnitSum[] {
  const byUnit = [...grouped(lines, unitOf)]
  return byUnit.length > 1 ? byUnit.map(([unit, own]) => ({unit, num: sum(own.map(({num}) => num))})) : []
}
