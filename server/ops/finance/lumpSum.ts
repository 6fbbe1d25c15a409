import {invoices, paidAhead} from '../../ledger/settlement'
import type {Books} from '../../store/books'
import {join, type Row, sql} from '../../store/db'
import {rangeOf} from '../../store/list'
import {fromInt, inYuan, sum} from '../../store/num'
import {Refusal} from '../../store/refusal'
import {Sent} from '../../store/sent'

/** The bill days whose payables are settled. */
export type Days = {from: string; to: string}
type Lump = {traderId: number; total: number; favor: number; days?: Days}
type Open = {id: number; ver: number; rest: number}

/** Without days the sum goes to the trader as he is; half a range is none, and nothing to guess at. */
export function daysOf(sent: Sent): Days | undefined {
  const [from, to] = [sent.text('startBillTime'), sent.text('endBillTime')]
  if (!from && !to) return undefined
  if (!from || !to) throw new Refusal('请选择要结算的单据的开始日期和结束日期')
  return {from, to}
}

/** What is still to settle with a trader, the oldest first; with days only their bills. */
export function openOf({db, who}: Books, traderId: number, days?: Days): Open[] {
  const own = sql`factoryId = ${who.factoryId} and owner = ${traderId} and rest <> 0`
  const range = days ? rangeOf(new Sent({billTimeGte: days.from, billTimeLte: days.to}), 'billTime', sql`billTime`) : []
  return db.all<Open>(sql`select id, ver, rest from ${invoices}
    where ${join([own, ...range], ' and ')} order by billTime, id`)
}
/** Below 0 where his returns come to more. */
export const owedFor = (open: Open[]) => sum(open.map(({rest}) => rest))

/**
 * Spreads a sum over a trader's open bills: his returns are settled first, then the oldest bill. What he was paid ahead
 * is used up before the new money, of which anything above the bills is paid ahead. A sum below 0 is money that he gives
 * back: with days for his returns, otherwise from what he was paid ahead.
 */
export function spread(books: Books, {traderId, total, favor, days}: Lump): Row[] {
  const ahead = paidAhead(books.db, books.who.factoryId, traderId)
  const open = openOf(books, traderId, days)
  // Without money what is left may be given up.
  if (!days && (total < 0 || (!total && !favor))) {
    const hasReturns = open.some(bill => bill.rest < 0)
    refuseDeposit({back: -total, favor, ahead, hasReturns}, () => paidBefore(books, traderId, -total))
    return []
  }
  if (days && !open.length) throw new Refusal('这些单据已经结清，不用再结算', 'too_much')
  const bills = open.filter(bill => bill.rest > 0)
  const returns = open.filter(bill => bill.rest < 0)
  const billed = sum(bills.map(bill => bill.rest))
  const returned = -sum(returns.map(bill => bill.rest))

  if (days) refuseTooMuch(total, favor, owedFor(open), ahead)
  if (favor > billed) throw new Refusal(`优惠金额超过了未付金额${inYuan(billed)}`, 'too_much')

  // Only so much of his returns is settled as pays his bills or comes back as money: the rest is still owed back.
  const due = billed - favor
  const offset = Math.min(returned, due + Math.max(-total, 0))
  const paid = Math.min(due, offset + total + ahead)
  return [...parts(returns, -offset, 0), ...parts(bills, paid, favor)].map(({bill, pay, off}) => ({
    relBillId: bill.id,
    relBillVer: bill.ver,
    payMoney: fromInt(pay, 2),
    favorMoney: fromInt(off, 2),
  }))
}

/** The oldest first. All have the sign of what is paid. */
function parts(bills: Open[], paid: number, favor: number) {
  let [left, given] = [paid, favor]
  return bills.map(bill => {
    const pay = bill.rest < 0 ? Math.max(bill.rest, left) : Math.min(bill.rest, left)
    const off = Math.min(Math.max(bill.rest - pay, 0), given)
    left -= pay
    given -= off
    return {bill, pay, off}
  })
}

/** The payment that comes back, most likely: the last of just that sum, else the last that was no less. */
const paidBefore = ({db}: Books, traderId: number, back: number): string | undefined =>
  db.get(sql`select billNo from providerPayBill where traderId = ${traderId} and flag > 0 and totalMoney >= ${back}
    order by totalMoney = ${back} desc, id desc limit 1`)?.billNo

type Deposit = {back: number; favor: number; ahead: number; hasReturns: boolean}

function refuseDeposit({back, favor, ahead, hasReturns}: Deposit, paidBefore: () => string | undefined) {
  if (!back) throw new Refusal('付款金额应大于0')
  if (favor) throw new Refusal('退回的预付款不能有优惠')
  if (back <= ahead) return
  const payment = paidBefore()
  const hints = [hasReturns && '应退的款项请用“结算”录入', payment && `付错的款请作废付款单${payment}`]
  const message = `退回的金额超过了预付金额${inYuan(ahead)}`
  throw new Refusal([message, ...hints.filter(Boolean)].join('。'), 'too_much')
}

/** `owed` is below 0 where the returns of these days come to more than the bills. */
function refuseTooMuch(total: number, favor: number, owed: number, ahead: number) {
  const refuse = (message: string) => {
    // Whoever typed it saw other figures: the form reads them anew.
    throw new Refusal(message, 'too_much')
  }
  if (owed <= 0 && total < owed) refuse(`退款金额超过了这些单据的应退金额${inYuan(-owed)}`)
  if (owed < 0 && total > 0) refuse(`这些单据应退${inYuan(-owed)}，收到的退款请输入负数`)
  if (owed > 0 && total < 0) refuse(`这些单据还有${inYuan(owed)}未付，没有应退金额`)
  const most = Math.max(owed - ahead, 0)
  if (total + favor <= most) return
  const why = owed > 0 && ahead ? `（已扣除预付${inYuan(ahead)}）` : ''
  refuse(`结算金额超过了这些单据的未付金额${inYuan(most)}${why}，多付的钱请用“直接付款”`)
}
