import {permissionMap} from '@/core/permissionMap'
import {invoiceOf, owedInAll, paidAhead} from '../../ledger/settlement'
import type {Operations} from '../../request/operation'
import type {Books} from '../../store/books'
import {telling} from '../../store/captions'
import {type Row, sql} from '../../store/db'
import {fromInt, sum, toInt} from '../../store/num'
import {Refusal} from '../../store/refusal'
import type {Sent} from '../../store/sent'
import {getFull, invalidate, list} from '../common'
import {daysOf, openOf, owedFor, spread} from './lumpSum'
import {refuseNewer} from './newer'

const {finBill, recPayBill, balanceAccount} = permissionMap.workbench.fin
/** Nobody makes a payment void that he may not see: who takes money from clients pays nobody. */
const voiding = (_sent: Sent, {who}: Books) => (who.may(finBill) ? recPayBill.invalid : finBill)

/** What went into what the trader has paid ahead, or, below 0, came out of it: with that a payment adds up. */
export function addAhead<H extends Row, L extends Row>({mainBean, details}: {mainBean: H; details: L[]}) {
  const settled = sum(details.map(({payMoney}) => toInt(payMoney ?? 0, 2)))
  return {
    mainBean: {...mainBean, aheadMoney: fromInt(toInt(mainBean.totalMoney ?? 0, 2) - settled, 2)},
    // Payments of earlier versions hold nothing where nothing was given up.
    details: telling(details, ({favorMoney}) => ({favorMoney: Number(favorMoney ?? 0)})),
  }
}

/** An amount that was typed; nothing is 0. */
export const yuan = (sent: Sent, key: string, title: string) => toInt(sent.text(key) || '0', 2, title)

/**
 * Money for bills that were chosen, one by one. What was paid ahead settles the rest of them, the first one first: as
 * much of it as the screen has named as `aheadMoney`, otherwise up to `unnamed`.
 */
export function chosen(books: Books, sent: Sent, {traderId, lines = sent.list('details'), unnamed = 0}: Chosen) {
  const named = sent.has('aheadMoney') ? yuan(sent, 'aheadMoney', '预付款') : undefined
  let left = named ?? unnamed
  let money = 0
  const details = lines.map(line => {
    const [pay, favor] = [yuan(line, 'payMoney', '结算金额'), yuan(line, 'favorMoney', '优惠金额')]
    const {rest = 0} = invoiceOf(books.db, line.id('relBillId')) ?? {}
    // None of it goes back beside a return, nor for money that is.
    const used = rest > 0 && pay >= 0 ? Math.min(left, Math.max(rest - pay - favor, 0)) : 0
    left -= used
    money += pay
    return {...line.fields, payMoney: fromInt(pay + used, 2), aheadMoney: fromInt(used, 2)}
  })
  if (named !== undefined && (left || named > paidAhead(books.db, books.who.factoryId, traderId)))
    throw new Refusal('预付款刚刚有变动，请刷新后再结算', 'stale')
  return {header: {traderId, totalMoney: fromInt(money, 2), favorMoney: undefined}, details}
}
type Chosen = {traderId: number; lines?: Sent[]; unnamed?: number}

/** Of a bill that was chosen some is paid: a lump sum alone may give up all of it. */
export function refuseGivenUp(lines: Sent[], {db}: Books) {
  for (const line of lines) {
    const [id, favor] = [line.id('relBillId'), yuan(line, 'favorMoney', '优惠金额')]
    const {rest = 0} = invoiceOf(db, id) ?? {}
    if (favor > 0 && rest > 0 && favor >= rest) throw new Refusal('优惠金额不能大于等于待收金额', 'too_much')
  }
}

/** The bank of whom the money goes to. The sheet for a lump sum sends the factory's own account under these names. */
const payeeBank = ({db}: Books, traderId: number): Row =>
  db.get(sql`select bankName, bankCard from provider where id = ${traderId}
    union all select bankName, bankCard from processingFactory where id = ${traderId}`) ?? {}

/**
 * A lump sum names no bill whose version could be old. What the user has seen owed, in all and for the days that he
 * settles, tells whether a bill is void or less by now, or something was returned. What came in meanwhile stops nobody.
 */
function refuseUnseen(sent: Sent, traderId: number, books: Books) {
  const message = '账款刚刚有变动，请刷新后再付款'
  refuseNewer(sent, books, sql`providerPayBill where traderId = ${traderId}`, message)
  const isLess = (key: string, owed: () => number) => sent.has(key) && owed() < toInt(sent.text(key), 2, '未付金额')
  const days = daysOf(sent)
  const inAll = () => owedInAll(books.db, books.who.factoryId, traderId)
  const ofDays = () => owedFor(openOf(books, traderId, days))
  if (isLess('owedMoney', days ? ofDays : inAll) || isLess('owedInAll', inAll)) throw new Refusal(message, 'stale')
}

function pay(sent: Sent, books: Books) {
  const header = sent.part('mainBean')
  const traderId = header.id('traderId')
  if (sent.list('details').length) {
    refuseGivenUp(sent.list('details'), books)
    const {header: sums, details} = chosen(books, sent, {traderId})
    return books.save('providerPayBill', {mainBean: {...header.fields, ...sums}, details})
  }
  refuseUnseen(sent, traderId, books)
  // Nothing typed is 0, not what the lines come to: they may be paid from what was paid ahead.
  const [totalMoney, favorMoney] = [header.text('totalMoney') || '0', header.text('favorMoney') || '0']
  const details = spread(books, {
    traderId,
    total: toInt(totalMoney, 2, '付款金额'),
    favor: toInt(favorMoney, 2, '优惠金额'),
    days: daysOf(sent),
  })
  const mainBean = {...header.fields, totalMoney, favorMoney, ...payeeBank(books, traderId)}
  return books.save('providerPayBill', {mainBean, details})
}

/** 直接付款 and 结算 are granted apart. */
function payingRight(sent: Sent) {
  if (daysOf(sent)) return finBill.balance
  return sent.list('details').length ? [finBill.pay, finBill.balance] : finBill.pay
}

export const paymentOperations = {
  'qz-fact-erp-fin-provider-pay-bill-saveFull': {right: payingRight, run: pay},
  'qz-fact-erp-fin-provider-pay-bill-list': list('providerPayBill', {
    // Of the tab beside this one, whose filter the app sends here too.
    also: ['billType'],
    right: finBill,
    sum: ['totalMoney', 'favorMoney'],
  }),
  'qz-fact-erp-fin-provider-pay-bill-getFull': getFull('providerPayBill', {
    right: [finBill, balanceAccount],
    more: addAhead,
  }),
  'qz-fact-erp-fin-provider-pay-bill-deleteBill': {
    ...invalidate('providerPayBill', recPayBill.invalid),
    right: voiding,
  },
} satisfies Operations
