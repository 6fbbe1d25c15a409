import {cellKey} from '@/core/cell'
import type {Books} from '../store/books'
import {anyOf, type Db, type Sql, sql} from '../store/db'

/** What has come into stock of awaited garments: by bill, then by colour and size. */
export function stockedIn(db: Db, billIds: Iterable<number>): Map<number, Map<string, number>> {
  const rows = db.all(sql`select forBill, spec1 || '_' || spec2 cell, sum(num) num from progress
    where forBill ${anyOf(billIds)} and step = 'stockedIn' group by forBill, spec1, spec2`)
  return new Map(
    [...Map.groupBy(rows, row => row.forBill as number)].map(([id, own]) => [
      id,
      new Map(own.map(row => [row.cell as string, row.num as number])),
    ]),
  )
}

type Cell = {spec1Id: number; spec2Id: number; num: number}

/** 0 nothing, 1 part, 2 each colour and size in full. */
export function stockInState(lines: Cell[], done = new Map<string, number>()): number {
  if (![...done.values()].some(Boolean)) return 0
  return lines.every(line => (done.get(cellKey(line.spec1Id, line.spec2Id)) ?? 0) >= line.num) ? 2 : 1
}

/** The garments of these styles that are still to come, in the shape of stock: nobody knows yet into which warehouse. */
export const awaitedGarments = ({who}: Books, styleIds: number[], holder: number): Sql => sql`
  select productId matId, ${holder} holder, spec1Id spec1, spec2Id spec2, 1 quality, 0 num, max(0, line.num -
    ifnull((select sum(num) from progress where forBill = bill.id and step = 'stockedIn'
      and spec1 = spec1Id and spec2 = spec2Id), 0)) awaited
  from outsourceProduceBill bill join outsourceProduceBill_details line on line.billId = bill.id
    join producePlan plan on plan.id = producePlanId
  where productId ${anyOf(styleIds)} and bill.factoryId = ${who.factoryId} and bill.flag > 0
    and bill.receiptFlag in (0, 1)`
