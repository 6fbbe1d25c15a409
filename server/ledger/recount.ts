import {type Db, join, name, type Sql, sql} from '../store/db'
import {now} from '../time'
import type {StockMove} from './post'
import {ledgers} from './tables'

const steps = [100_000, 10_000, 1000, 100, 10]

/**
 * `times` as much, whole. Of all that an amount was before it was rounded the roundest: 20 m are 6.6667 kg, and those are
 * 20 m again, not 20.0001.
 */
export function inOtherUnit(amount: Sql): Sql {
  const exact = sql`(${amount} * times)`
  const rounder = steps.map(step => {
    const round = sql`round(${exact} / ${step}) * ${step}`
    return sql`when abs(${round} - ${exact}) <= times / 2 then ${round}`
  })
  return sql`cast(case ${join(rounder, ' ')} else round(${exact}) end as integer)`
}

/**
 * Counts what bills have booked of some materials in another unit. `counted` has a row for each: its `material`, `times`
 * as much, for bills `since` that id. Answers what their rounding leaves of the stock.
 */
export function recount(db: Db, counted: Sql): StockMove[] {
  const keysOf = (ledger: keyof typeof ledgers) => join(Object.keys(ledgers[ledger].keys).map(name), ', ')
  const stock = (num: Sql) =>
    db.all<StockMove>(sql`select ${keysOf('stock')}, ${num} num from stock join ${counted} on material = matId
      order by ${keysOf('stock')}`)
  const wanted = stock(inOtherUnit(sql`num`))
  for (const [ledger, material] of [
    ['stock', sql`matId`],
    ['progress', sql`part`],
  ] as const) {
    const [moves, keys] = [name(ledgers[ledger].moves), keysOf(ledger)]
    db.run(sql`insert into ${moves}(billId, billType, time, ${keys}, num, at)
      select billId, billType, time, ${keys}, ${inOtherUnit(sql`num`)} - num more, ${now()}
      from (select billId, billType, time, ${keys}, times, sum(num) num
        from ${moves} join ${counted} on material = ${material}
        where billId > since and billId in (select id from bill) group by billId, billType, time, ${keys})
      where more <> 0`)
  }
  const booked = stock(sql`num`)
  return wanted.flatMap((move, place) => {
    const num = move.num - (booked[place]?.num ?? 0)
    return num ? [{...move, num}] : []
  })
}
