import {type Db, type Row, type Sql, sql} from '../store/db'
import type {MoneyMove} from './post'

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

/**
 * A row for each bill that somebody owes, also one that comes to nothing: a payable or a receivable. Its `id` and `ver`
 * are the bill's, `rest` is still to settle. A void bill's goes on saying what it came to.
 */
export const invoices: Sql = sql`
  (select invoice.*, bill.type, billNo, partnerBillNo, billTime, flag, ver from invoice join bill on bill.id = invoice.id)`

type Invoice = {owner: number; traded: number; rest: number}

export const invoiceOf = (db: Db, billId: number) =>
  db.get<Invoice>(sql`select owner, traded, rest from invoice where id = ${billId}`)

/** What was paid to a trader for no bill yet, and not used since. */
export const paidAhead = (db: Db, factoryId: number, traderId: number): number =>
  db.get(sql`select cents from balance
    where factoryId = ${factoryId} and owner = ${traderId} and account = 'paid' and forBill = 0`)?.cents ?? 0

/** What is still to settle with a trader in all, after what was paid ahead; below 0 it is owed back. */
export const owedInAll = (db: Db, factoryId: number, traderId: number): number =>
  db.get(sql`select ifnull(sum(rest), 0) rest from invoice where factoryId = ${factoryId} and owner = ${traderId}`)
    ?.rest - paidAhead(db, factoryId, traderId)

/**
 * Each trader with what his valid bills came to, what was paid and given up, and what of it was paid ahead, for no bill
 * yet. Who has no bill is there too: he may get a deposit, or be owed something from before. The bills are summed up once,
 * from the index alone; with a `traderId` only his.
 */
export const traderAccounts = (factoryId: number, traderId = 0): Sql => sql`
  (with bills as materialized (select owner, sum(paid + favor + rest) traded, sum(paid) paid, sum(favor) favor
    from invoice where factoryId = ${factoryId} ${traderId ? sql`and owner = ${traderId}` : sql``} group by owner)
  select trader.*, ifnull(traded, 0) traded, ifnull(paid, 0) + ifnull(cents, 0) paid, ifnull(favor, 0) favor,
    ifnull(cents, 0) ahead
  from trader left join bills on bills.owner = trader.id
    left join balance on balance.factoryId = ${factoryId} and balance.owner = trader.id and account = 'paid' and forBill = 0
  where trader.factoryId = ${factoryId} and (trader.flag = 1 or bills.owner > 0 or cents <> 0))`

/** For older databases the rows are made from what was booked. */
export const invoiceTables = `
  create table if not exists invoice(
    id integer primary key, factoryId integer not null, owner integer not null, traded integer not null,
    paid integer not null default 0, favor integer not null default 0, rest integer not null default 0) strict;
  create index if not exists invoice_owner on invoice(factoryId, owner, paid, favor, rest);
  create index if not exists invoice_open on invoice(id) where rest <> 0;
  insert into invoice select forBill, factoryId, owner, ${moneySums.text}, sum(iif(account = 'traded', cents, -cents))
    from balance where forBill > 0 and not exists (select 1 from invoice)
    group by forBill having sum(account = 'traded' and cents <> 0) > 0;`

/** The ledger's own, after a bill has booked `money`, which has changed these sums. */
export function keepInvoices(db: Db, bill: {id: number; factoryId: number}, money: MoneyMove[], changes: Row[]) {
  const {id, factoryId} = bill
  const own = money.filter(move => move.account === 'traded' && move.forBill === id)
  if (own[0])
    db.run(sql`insert into invoice(id, factoryId, owner, traded)
      values(${id}, ${factoryId}, ${own[0].owner}, ${own.reduce((sum, move) => sum + move.cents, 0)})
      on conflict do update set owner = excluded.owner, traded = excluded.traded`)
  for (const forBill of new Set(changes.map(change => change.forBill)))
    db.run(sql`update invoice set (paid, favor, rest) =
      (select ifnull(sum(iif(account = 'paid', cents, 0)), 0), ifnull(sum(iif(account = 'favor', cents, 0)), 0),
        ifnull(sum(iif(account = 'traded', cents, -cents)), 0) from balance where forBill = invoice.id)
      where id = ${forBill}`)
}
