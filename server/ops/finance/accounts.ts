/*
 * Keeps the accounts that money is paid from and into, and shows what has moved them. The common
 * operations do the storing; list and get add the balance for those who may read it. The flow list
 * takes the moves from `report` and then looks up who stands behind each one. Amounts are counted
 * in whole cents and go out through `fromInt` with two decimals.
 */
import {ServerBillType} from '@/core/enums'
import {permissionMap} from '@/core/permissionMap'
import {accountTypes, hasMoved} from '../../kinds/finance/finAccount'
import type {Operations} from '../../request/operation'
import type {Books} from '../../store/books'
import {namesOf, telling} from '../../store/captions'
import {anyOf, contains, type Row, sql} from '../../store/db'
import {fromInt} from '../../store/num'
import {cents, codeOf, report} from '../../store/report'
import {enable, get, invalidate, list, save} from '../common'

const {fin, order} = permissionMap.workbench
const {balanceAccount} = fin
/** Whoever settles anything chooses an account. */
const readers = [balanceAccount, fin.finBill, fin.recBill, fin.recPayBill, fin.prepayment, order.saleOrder]

/** For who keeps the accounts; others only choose one. */
function addBalances<R extends Row>(rows: R[], {db, who}: Books) {
  const sums = db.all(sql`select owner, cents from balance where factoryId = ${who.factoryId}
    and owner ${anyOf(rows.map(row => row.id))} and account = 'cash' and forBill = 0`)
  const balances = new Map(sums.map(({owner, cents}) => [owner, cents]))
  const mayRead = who.may(balanceAccount)
  // Without the right the field is missing altogether, so nobody takes a 0 for the balance. An
  // account without a balance row does show 0.
  return telling(rows, ({id}) => (mayRead ? {balMoney: fromInt(balances.get(id) ?? 0, 2)} : {}))
}

/** The payments and receipts that have moved accounts, with whom they were settled. */
const payments = sql`(select id, traderId, traderType, 0 aheadMoney from providerPayBill
  union all select id, traderId, traderType,
    (select sum(aheadMoney) from clientPayBill_details where billId = clientPayBill.id) from clientPayBill)`

type Traded = {
  traderId?: number
  traderType?: number
  /** What of it the client had paid ahead: it came in with none of his receipts. */
  aheadMoney?: number
  qzCaption?: {traderId?: string}
}

/**
 * Fills in the rows in place and returns the same array. Payments and receipts share one map by
 * id, so this counts on the two never having an id in common.
 */
function addTraders<R extends {finBillId: number; acctId: number}>(rows: (R & Traded)[], {db}: Books): (R & Traded)[] {
  const found = db.all(sql`select * from ${payments} where id ${anyOf(rows.map(row => row.finBillId))}`)
  const traders = new Map(found.map(payment => [payment.id, payment]))
  const names = namesOf(
    db,
    'trader',
    found.map(payment => payment.traderId),
  )
  for (const row of rows) {
    const {traderId, traderType, aheadMoney} = traders.get(row.finBillId) ?? {}
    // A payment to a provider has 0 here from the union; a receipt without details has a null sum,
    // which becomes 0 as well.
    Object.assign(row, {traderId, traderType, aheadMoney: fromInt(aheadMoney ?? 0, 2)})
    // What was in an account at first is booked with the account itself as its bill, so there is
    // no trader to name.
    const caption = row.finBillId === row.acctId ? '期初金额' : (names.get(traderId) ?? '')
    // The old captions are spread first to keep those of other columns.
    row.qzCaption = {...row.qzCaption, traderId: caption}
  }
  return rows
}

export const accountOperations = {
  'qz-fact-erp-fin-account-list': list('finAccount', {right: readers, more: addBalances}),
  'qz-fact-erp-fin-account-get': get('finAccount', {
    right: readers,
    // A row without an id has no moves to ask for and gets 0 at once.
    more: (rows, books) => telling(addBalances(rows, books), ({id}) => ({hasMoved: id && hasMoved(books, id) ? 1 : 0})),
  }),
  'qz-fact-erp-fin-account-save': save('finAccount', {add: balanceAccount.add, update: balanceAccount.update}),
  'qz-fact-erp-fin-account-enable': enable('finAccount', balanceAccount.invaild),
  'qz-fact-erp-fin-account-delete': invalidate('finAccount', balanceAccount.invaild),
  'qz-fact-erp-fin-account-flow-list': {
    right: balanceAccount,
    run(sent, books) {
      const token = sent.text('searchToken')
      // A move knows only its bill, so a search by trader goes from the names through the payments
      // to `billId`.
      const hasTrader = sql`(select traderId from ${payments} where id = billId) in
        (select id from trader where name ${contains(token)})`
      // The amount at first is one row, the move with the lowest id, carrying the sum of all moves
      // booked for it: 10000 cents corrected by -2000 show as 80 yuan. Other moves need a bill
      // that is still valid and is a payment or receipt. The left join keeps moves whose `billId`
      // names no bill.
      const answer = report(books, sent, {
        columns: {
          finBillId: sql`billId`,
          acctId: sql`owner`,
          acctName: sql`account.name`,
          payType: codeOf(accountTypes)`account.typeId`,
          createdDate: sql`move.at`,
          money: cents`iif(billId = owner, (select sum(cents) from money_move own where own.billId = move.billId), cents)`,
        },
        // Each valid payment or receipt has moved its account once, after what was in it at first: that may have been
        // corrected.
        from: sql`money_move move join finAccount account on account.id = owner left join bill on bill.id = billId`,
        where: [
          sql`move.factoryId = ${books.who.factoryId} and move.account = 'cash' and (move.id =
            (select min(id) from money_move own where own.billId = move.owner) or bill.flag > 0
            and billType in (${ServerBillType.BILL_TYPE_PROVIDER_PAY_BILL}, ${ServerBillType.BILL_TYPE_CLIENT_PAY_BILL}))`,
          ...(token ? [sql`(account.name ${contains(token)} or ${hasTrader})`] : []),
        ],
        filters: {acctId: sql`owner`},
        ranges: {billTime: sql`move.time`},
        order: sql`move.time desc, move.id desc`,
      })
      // Looked up last, and so only for the rows that the report returned.
      return {...answer, rows: addTraders(answer.rows, books)}
    },
  },
} satisfies Operations
