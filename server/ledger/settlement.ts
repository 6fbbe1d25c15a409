import {type Db, type Sql, sql} from '../store/db'

/** Sums of the money ledger for whatever is grouped, in cents. */
export const moneySums = sql`
  sum(iif(account = 'traded', cents, 0)) traded,
  sum(iif(account = 'paid', cents, 0)) paid,
  sum(iif(account = 'favor', cents, 0)) favor`

export type Settlement = {traded: number; paid: number; favor: number}

/** What a bill came to for a trader, and what of it was paid and given up. */
export const settlementOf = (db: Db, billId: number, traderId: number): Settlement => {
  const sums = db.get<Settlement>(
    sql`select ${moneySums} from balance where forBill = ${billId} and owner = ${traderId}`,
  )
  return {traded: sums?.traded ?? 0, paid: sums?.paid ?? 0, favor: sums?.favor ?? 0}
}

/** One row for each bill that somebody owes, with `rest` still to settle. */
export const invoices = (factoryId: number, traderId?: number): Sql => sql`
  (select forBill, owner, ${moneySums},
    sum(iif(account = 'traded', cents, -cents)) rest from balance
    where factoryId = ${factoryId} ${traderId ? sql`and owner = ${traderId}` : sql``} and forBill > 0
    group by owner, forBill)`
