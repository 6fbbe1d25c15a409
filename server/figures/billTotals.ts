import {sum} from '@/core/sum'
import type {Row} from '../store/db'

/** A bill's line, with the unit in which it is counted. */
export type Counted = {billId: number; unit: string; num: number}

/** For a list's card: "100米 20千克". */
export type Totalled = {totalText: string}

/** Metres and kilograms add up to nothing, and 3.5 packs are more than 180 buttons. */
export function addTotals(bills: Row[], lines: Counted[], field = 'totalText') {
  const linesOf = Map.groupBy(lines, ({billId}) => billId)
  for (const bill of bills) {
    const byUnit = Map.groupBy(linesOf.get(bill.id) ?? [], ({unit}) => unit)
    const totals = [...byUnit].map(([unit, own]) => ({unit, num: sum(own.map(({num}) => num))}))
    bill[field] = totals.flatMap(({unit, num}) => (num ? `${num}${unit}` : [])).join(' ') || '0'
  }
}
