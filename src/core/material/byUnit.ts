import {grouped} from '@/core/grouped'
import {inGroups, type Numeric} from '@/core/numberUtil'
import {sum} from '@/core/sum'

/** Sums of several materials, and beside them those of each unit in which these are counted. */
export type SumsByUnit = {byUnit?: Record<string, unknown>[]; [sum: string]: unknown}

export type UnitSum = {num: number | string; unit: string}

/** Metres and kilograms add up to nothing: what there is of a sum in each unit. */
export function sumIn(sums: SumsByUnit, field: string): UnitSum[] {
  const own = (sums.byUnit ?? []).filter(of => field in of)
  const found = own.flatMap(({[field]: num, unit}) => (Number(num) ? [{num: Number(num), unit: String(unit)}] : []))
  return found.length ? found : [{num: Number(sums[field] || 0), unit: ''}]
}

/** The same of lines. */
export function sumsOf<Line extends {num?: Numeric}>(lines: Line[], unitOf: (line: Line) => string): UnitSum[] {
  return [...grouped(lines, unitOf)].map(([unit, own]) => ({unit, num: sum(own.map(({num}) => num))}))
}

/** "3.5米 3千克" */
export const inUnits = (sums: UnitSum[]) =>
  sums.flatMap(({num, unit}) => (Number(num) ? `${inGroups(num)}${unit}` : [])).join(' ') || '0'
