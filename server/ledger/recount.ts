import {type Db, join, name, type Sql, sql} from '../store/db'
import {now} from '../time'
import type {StockMove} from './post'
import {ledgers} from './tables'

/**
 * Counts what bills have booked of some materials in another unit. `counted` has a row for each: its `material`, `times`
 * as much, for bills `since` that id. Answers what their rounding leaves of the stock.
 */
export function recount(db: Db, counted: Sql): StockMove[] {
  const keysOf = (ledger: keyof typeof ledgers) => join(Object.keys(ledgers[ledger].keys).map(name), ', ')
  const stock = (num: Sql) =>
    db.all<StockMove>(sql`select ${keysOf('stock')}, ${num} num from stock join ${counted} on material = matId
      order by ${keysOf('stock')}`)
  const wanted = stock(sql`cast(round(num * times) as integer)`)
  for (const [ledger, material] of [
    ['stock', sql`matId`],
    ['progress', sql`part`],
  ] as const) {
    const [moves, keys] = [name(ledgers[ledger].moves), keysOf(ledger)]
    db.run(sql`insert into ${moves}(billId, billType, time, ${keys}, num, at)
      select billId, billType, time, ${keys}, cast(round(sum(num) * times) as integer) - sum(num), ${now()}
      from ${moves} join ${counted} on material = ${material}
      where billId > since and billId in (select id from bill)
      group by billId, billType, time, ${keys} having round(sum(num) * times) <> sum(num)`)
  }
  const booked = stock(sql`num`)
  return wanted.flatMap((move, place) => {
    const num = move.num - (booked[place]?.num ?? 0)
    return num ? [{...move, num}] : []
  })
}
