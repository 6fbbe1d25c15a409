import {cellKey} from '@/core/cell'
import type {Material} from '../fixed/goods'
import {isFor} from '../kinds/material/usageFields'
import type {Books} from '../store/books'
import {anyOf, sql} from '../store/db'
import {allDone, doneBetween, madeCells} from './made'
import {type Usage, usageTable} from './planMaterials'
import type {Cell} from './usage'

/** How many pieces of a colour and size were made when a plan went over to other materials: `at` is the id of that. */
export type Turn = {planId: number; at: number; spec1: number; spec2: number; num: number}

/** What follows from a slip that was taken back since, too: it was never there. */
export function turnsOf({db}: Books, material: Material, planIds: number[]): Turn[] {
  const lines = usageTable(material)
  const ats = db.all<{planId: number; at: number}>(sql`
    select billId planId, cameAt at from ${lines} where billId ${anyOf(planIds)} and cameAt > 0
    union select billId, wentAt from ${lines} where billId ${anyOf(planIds)} and wentAt > 0`)
  const byPlan = [...Map.groupBy(ats, ({planId}) => planId).values()]
  const most = Math.max(0, ...byPlan.map(ats => ats.length))
  // One of each plan at a time.
  return Array.from({length: most}, (_, i) => byPlan.flatMap(ats => ats[i] ?? [])).flatMap(round => {
    const parts = round.map(({planId, at}) => ({planId, since: at}))
    const {before = allDone} = doneBetween(parts, {material})
    const atOf = new Map(round.map(({planId, at}) => [planId, at]))
    return db
      .all<Omit<Turn, 'at'>>(sql`select planId, spec1Id spec1, spec2Id spec2, num
        from ${madeCells(material, anyOf(atOf.keys()), before, before)} where num > 0`)
      .map(cell => ({...cell, at: atOf.get(cell.planId) ?? 0}))
  })
}

/** Those of a plan's garments that take what a line says: the first ones have taken what it had before. */
export function garmentsOf(turns: Turn[]) {
  const made = new Map(turns.map(({at, spec1, spec2, num}) => [`${at} ${cellKey(spec1, spec2)}`, num / 10_000]))
  return ({cameAt, wentAt, ...line}: Usage, cells: Cell[]): Cell[] =>
    cells
      .filter(cell => isFor(line, cell))
      .map(cell => {
        const madeBy = (at: number) => made.get(`${at} ${cellKey(cell.spec1Id, cell.spec2Id)}`) ?? 0
        const last = wentAt ? Math.min(cell.pieces, madeBy(wentAt)) : cell.pieces
        return {...cell, pieces: Math.max(last - madeBy(cameAt), 0)}
      })
}
