import {ServerBillType} from '@/core/enums'
import type {Books} from '../store/books'
import {anyOf, join, type Sql, sql} from '../store/db'
import {rangeOf} from '../store/list'
import type {Sent} from '../store/sent'

/** By what the garments of a plan come into stock: its own bills, and those for garments that were awaited. */
export const stockIns = [ServerBillType.BILL_TYPE_PRODUCE_PLAN_INV_BILL, ServerBillType.BILL_TYPE_MAT_PRODUCT_PUR_BILL]

/**
 * What was done in the days that a request names (`billTimeGte`, `billTimeLte` for the name `billTime`), by bills of these
 * types: for `planProgress`, `processCells` and others in place of all that was ever done.
 */
export const movesIn = ({who}: Books, sent: Sent, name: string, types: number[]): Sql => {
  const when = [sql`factoryId = ${who.factoryId}`, sql`billType ${anyOf(types)}`, ...rangeOf(sent, name, sql`time`)]
  return sql`(select * from progress_move where ${join(when, ' and ')})`
}

/** The same of the steps of bundles. */
export const stepsIn = (sent: Sent, name: string): Sql =>
  sql`(select * from bundleLog where ${join([sql`true`, ...rangeOf(sent, name, sql`at`)], ' and ')})`
