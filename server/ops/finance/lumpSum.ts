import {invoices, paidAhead} from '../../ledger/settlement'
import {Sent} from '../../sent'
import type {Books} from '../../store/books'
import {join, type Row, sql} from '../../store/db'
import {rangeOf} from '../../store/list'
import {fromInt, sum} from '../../store/num'
import {Refusal} from '../../store/refusal'

type Lump = {traderId: number; total: number; favor: number; from: string; to: string}
type Open = {id: number; ver: number; rest: number}

/**
 * Spreads a sum over a trader's open bills: his returns are settled first, then the oldest bill. What he was paid ahead
 * is used up before the new money. Without a range anything above the bills is paid ahead.
 */
export function spread({db, who}: Books, {traderId, total, favor, from, to}: Lump): Row[] {
  const own = sql`factoryId = ${who.factoryId} and owner = ${traderId} and rest <> 0`
  const range = rangeOf(new Sent({billTimeGte: from, billTimeLte: to}), 'billTime', sql`billTime`)
  const open = db.all<Open>(sql`select id, ver, rest from ${invoices}
    where ${join([own, ...range], ' and ')} order by billTime, id`)
  const owed = sum(open.map(bill => bill.rest))
  const bills = open.filter(bill => bill.rest > 0)
  const billed = sum(bills.map(bill => bill.rest))

  if (from && (total < Math.min(owed, 0) || total + favor > Math.max(owed, 0)))
    throw new Refusal(`结算金额超过了这些单据的未付金额${fromInt(owed, 2)}`)
  if (!from && total <= 0) throw new Refusal('付款金额应大于0')
  if (favor > billed) throw new Refusal(`优惠金额超过了未付金额${fromInt(billed, 2)}`)

  const returned = billed - owed
  let left = Math.min(billed - favor, total + returned + paidAhead(db, who.factoryId, traderId))
  let given = favor
  const parts = bills.map(bill => {
    const pay = Math.min(bill.rest, left)
    const off = Math.min(bill.rest - pay, given)
    left -= pay
    given -= off
    return {bill, pay, off}
  })
  const returns = open.filter(bill => bill.rest < 0).map(bill => ({bill, pay: bill.rest, off: 0}))
  return [...returns, ...parts].map(({bill, pay, off}) => ({
    relBillId: bill.id,
    relBillVer: bill.ver,
    payMoney: fromInt(pay, 2),
    favorMoney: fromInt(off, 2),
  }))
}
