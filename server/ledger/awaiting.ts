import {anyOf, type Db, sql} from '../store/db'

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
  return lines.every(line => (done.get(`${line.spec1Id}_${line.spec2Id}`) ?? 0) >= line.num) ? 2 : 1
}
