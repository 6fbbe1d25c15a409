import {permissionMap} from '@/core/permissionMap'
import {billTypeName, billTypeNames} from '../../fixed/billTypes'
import {invoices, traderAccounts} from '../../ledger/settlement'
import type {Operations} from '../../operation'
import type {Sent} from '../../sent'
import type {Books} from '../../store/books'
import {type Row, sql} from '../../store/db'
import {fromInt, sum, toInt} from '../../store/num'
import {Refusal} from '../../store/refusal'
import {cents, codeOf, idOf, report} from '../../store/report'
import {getFull, invalidate, list} from '../common'

const {finBill, recPayBill, recBill, checkBill} = permissionMap.workbench.fin
const readers = [finBill, recPayBill]

type Open = {id: number; rest: number; ver: number}

/**
 * Spreads a sum over the trader's open bills, oldest first; first what is to be paid, then what is given up. Returns
 * (bills below zero) are settled whole and add to what there is to pay with.
 */
function spread(open: Open[], paid: number, favor: number): Row[] {
  const returns = open.filter(bill => bill.rest < 0)
  let left = paid - sum(returns.map(bill => bill.rest))
  let given = favor
  const details = open
    .filter(bill => bill.rest > 0)
    .map(bill => {
      const payMoney = Math.min(bill.rest, left)
      const favorMoney = Math.min(bill.rest - payMoney, given)
      left -= payMoney
      given -= favorMoney
      return {bill, payMoney, favorMoney}
    })
  if (given > 0) throw new Refusal('优惠金额超过了未付金额')
  return [...returns.map(bill => ({bill, payMoney: bill.rest, favorMoney: 0})), ...details]
    .filter(({payMoney, favorMoney}) => payMoney || favorMoney)
    .map(({bill, payMoney, favorMoney}) => ({
      relBillId: bill.id,
      relBillVer: bill.ver,
      payMoney: fromInt(payMoney, 2),
      favorMoney: fromInt(favorMoney, 2),
    }))
}

function pay(sent: Sent, books: Books) {
  const mainBean = sent.part('mainBean')
  const isChosen = sent.list('details').length > 0
  if (isChosen) return books.save('providerPayBill', {mainBean: mainBean.fields, details: sent.fields.details as Row[]})

  const paid = toInt(mainBean.text('totalMoney') || 0, 2, '付款金额')
  const favor = toInt(mainBean.text('favorMoney') || 0, 2, '优惠金额')
  const [from, to] = [sent.text('startBillTime'), sent.text('endBillTime')]
  const open = books.db.all<Open>(sql`select id, rest, ver from ${invoices}
    where factoryId = ${books.who.factoryId} and owner = ${mainBean.id('traderId')} and rest <> 0
      and billTime >= ${from} and billTime <= ${to || '9999'} order by billTime, id`)
  const owed = sum(open.map(bill => bill.rest))
  // Settling a range of bills pays these only; a direct payment may run ahead of the bills.
  if (from && paid + favor > owed) throw new Refusal(`结算金额超过了这些单据的未付金额${fromInt(owed, 2)}`)
  return books.save('providerPayBill', {mainBean: mainBean.fields, details: spread(open, paid, favor)})
}

export const payableOperations = {
  'qz-fact-erp-fin-provider-payable-invoice': {
    right: readers,
    run: (sent, books) =>
      report(books, sent, {
        columns: {
          id: sql`invoice.id`,
          billId: sql`invoice.id`,
          billType: codeOf(billTypeNames)`type`,
          billNo: sql`billNo`,
          partnerBillNo: sql`partnerBillNo`,
          billTime: sql`billTime`,
          flag: sql`invoice.flag`,
          ver: sql`ver`,
          traderId: idOf('trader')`owner`,
          traderType: sql`traderType`,
          billMoney: cents`traded`,
          settlementMoney: cents`traded`,
          paidMoney: cents`paid`,
          favorMoney: cents`favor`,
          restMoney: cents`rest`,
        },
        from: sql`${invoices} invoice join trader on trader.id = owner`,
        where: [sql`invoice.factoryId = ${books.who.factoryId} and traderType in (2, 3)`],
        filters: {traderId: sql`owner`, traderType: sql`traderType`, billType: sql`type`, flag: sql`invoice.flag`},
        ranges: {billTime: sql`billTime`},
        search: [sql`billNo`, sql`partnerBillNo`],
        order: sql`billTime desc, invoice.id desc`,
        sum: ['settlementMoney', 'paidMoney', 'favorMoney', 'restMoney'],
      }),
  },
  'qz-fact-erp-fin-provider-pay-bill-saveFull': {right: [finBill.pay, finBill.balance], run: pay},
  'qz-fact-erp-fin-provider-pay-bill-list': list('providerPayBill', {
    right: readers,
    sum: ['totalMoney', 'favorMoney'],
  }),
  'qz-fact-erp-fin-provider-pay-bill-getFull': getFull('providerPayBill', {
    right: [...readers, permissionMap.workbench.fin.balanceAccount],
    more({details}) {
      for (const line of details) line.qzCaption = {...line.qzCaption, origBillType: billTypeName(line.origBillType)}
    },
  }),
  'qz-fact-erp-fin-provider-pay-bill-deleteBill': invalidate('providerPayBill', recPayBill.invalid),
  'qz-fact-erp-fin-trader-acct-list': {
    right: [finBill, recBill, checkBill],
    run: (sent, books) =>
      report(books, sent, {
        columns: {
          traderId: sql`id`,
          traderName: sql`name`,
          traderType: sql`traderType`,
          traderSubType: sql`traderSubType`,
          tradeMoney: cents`traded`,
          paidMoney: cents`paid`,
          favorMoney: cents`favor`,
          balMoney: cents`paid + favor - traded`,
        },
        from: traderAccounts(books.who.factoryId),
        filters: {traderType: sql`traderType`, traderId: sql`id`},
        search: [sql`name`],
        order: sql`traded - paid - favor desc, id`,
        sum: ['tradeMoney', 'paidMoney', 'favorMoney', 'balMoney'],
      }),
  },
} satisfies Operations
