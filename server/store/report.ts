import type {Sent} from '../sent'
import {type Db, join, type Row, type Sql, sql} from './db'
import {pageOf} from './list'
import {fromInt} from './num'

type Report = {
  columns: Sql
  from: Sql
  where?: Sql[]
  order: Sql
  /** What is added up over all rows, not only this page: sql`sum(paid) paidMoney`. */
  sum?: Sql
  /** Which answered columns are stored as cents, which as ten-thousandths. */
  money?: string[]
  qty?: string[]
}

/** A page of a query over the ledgers, in the shape of every list: `rows`, `total`, `sum`. */
export function report(db: Db, sent: Sent, {columns, from, where = [], order, sum, money = [], qty = []}: Report) {
  const {size, offset} = pageOf(sent)
  const filtered = sql`from ${from} where ${join([sql`true`, ...where], ' and ')}`
  const rows = db.all(sql`select ${columns} ${filtered} order by ${order} limit ${size} offset ${offset}`)
  const decimals = (row: Row): Row => {
    for (const name of money) if (row[name] != null) row[name] = fromInt(row[name], 2)
    for (const name of qty) if (row[name] != null) row[name] = fromInt(row[name], 4)
    return {...row}
  }
  return {
    rows: rows.map(decimals),
    total: db.get(sql`select count(*) n ${filtered}`)?.n as number,
    ...(sum && {sum: decimals(db.get(sql`select ${sum} ${filtered}`) ?? {})}),
  }
}
