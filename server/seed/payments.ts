/*
 * Enters opening balances, payments to suppliers and processing factories, a client's payment on
 * an open bill and an advance from another client. Openings come first, so that the client's bill
 * is there when its open bills are asked for. The entries run inside inThePast, and their dates
 * are taken within the callback; taken outside, they would not follow the shifted day.
 */
import type {Row} from '../store/db'
import {inThePast, now, today} from '../time'
import type {Example} from './example'

/** What was open when the factory began with these books. */
const openings: [table: 'processingFactory' | 'client', name: string, money: number, daysAgo: number][] = [
  ['processingFactory', '新塘车缝加工部', 8640, 28],
  ['processingFactory', '大朗毛织加工厂', 15230.5, 28],
  ['client', '上海简木品牌管理', 12600, 28],
  ['client', '北京动批 北风男装', 4380, 27],
]

/**
 * The first member of "to" is the table and the second the name, ready to be spread into the id
 * lookup. All fields besides "to" and daysAgo go onto the bill as they stand.
 */
const payments: {to: ['provider' | 'processingFactory', string]; daysAgo: number; [amounts: string]: unknown}[] = [
  {to: ['processingFactory', '新塘车缝加工部'], daysAgo: 14, totalMoney: 5000, remark: '上月加工费'},
  {to: ['provider', '张家港润丰毛纺'], daysAgo: 12, totalMoney: 20000, remark: '首付'},
  {to: ['provider', '绍兴柯桥锦绣纺织'], daysAgo: 4, totalMoney: 21190, favorMoney: 6, remark: '抹零'},
]

/** Some of what the factory owes and is owed is settled, some is still open. */
export function examplePayments({ask, save, id}: Example) {
  for (const [table, name, money, daysAgo] of openings)
    inThePast(daysAgo, () =>
      save('qz-fact-erp-fin-trader-balance-adjust-save', {
        traderId: id(table, name),
        money,
        billTime: today(),
        remark: '期初余额',
      }),
    )

  const acctId = id('finAccount', '基本户')
  for (const {to, daysAgo, ...amounts} of payments)
    inThePast(daysAgo, () =>
      save('qz-fact-erp-fin-provider-pay-bill-saveFull', {
        mainBean: {traderId: id(...to), acctId, billTime: now(), ...amounts},
        // What was delivered later wasn't paid then.
        ...{startBillTime: today(-60), endBillTime: today()},
      }),
    )

  const traderId = id('client', '上海简木品牌管理')
  // The payment below has to name the bill it settles by id and version, so the first open one is
  // fetched here. If that is the opening of 12600, paying 6000 leaves 6600 open.
  const [open]: Row[] = ask('qz-fact-erp-fin-client-receivable-invoice', {traderId}).rows
  inThePast(9, () =>
    save('qz-fact-erp-fin-client-pay-bill-saveFull', {
      mainBean: {traderId, acctId, billTime: now(), remark: '上期货款'},
      details: [{relBillId: open?.id, relBillVer: open?.ver, payMoney: 6000}],
    }),
  )
  // An advance names no bill, only the client and the amount.
  inThePast(6, () =>
    save('qz-fact-erp-advance-receipt-bill-saveBill', {
      clientId: id('client', '杭州云裳服饰'),
      money: 20000,
      billTime: now(),
      remark: '秋冬订单定金',
    }),
  )
}
