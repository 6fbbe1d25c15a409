import {permissionMap} from '@/core/permissionMap'
import {accountTypes} from '../../kinds/finance/finAccount'
import type {Operations} from '../../operation'
import type {Books} from '../../store/books'
import {anyOf, type Row, sql} from '../../store/db'
import {fromInt} from '../../store/num'
import {cents, codeOf, idOf, report} from '../../store/report'
import {enable, get, invalidate, list, save} from '../common'

const {fin, order} = permissionMap.workbench
const {balanceAccount} = fin
/** Whoever settles anything chooses an account. */
const readers = [balanceAccount, fin.finBill, fin.recBill, fin.recPayBill, fin.prepayment, order.saleOrder]

/** For who keeps the accounts; others only choose one. */
function addBalances(rows: Row[], {db, who}: Books) {
  if (!who.may(balanceAccount)) return
  const sums = db.all(sql`select owner, sum(cents) cents from balance
    where account = 'cash' and owner ${anyOf(rows.map(row => row.id))} group by owner`)
  const balances = new Map(sums.map(({owner, cents}) => [owner, cents]))
  for (const row of rows) row.balMoney = fromInt(balances.get(row.id) ?? 0, 2)
}

export const accountOperations = {
  'qz-fact-erp-fin-account-list': list('finAccount', {right: readers, more: addBalances}),
  'qz-fact-erp-fin-account-get': get('finAccount', {right: readers, more: addBalances}),
  'qz-fact-erp-fin-account-save': save('finAccount', {add: balanceAccount.add, update: balanceAccount.update}),
  'qz-fact-erp-fin-account-enable': enable('finAccount', balanceAccount.invaild),
  'qz-fact-erp-fin-account-delete': invalidate('finAccount', balanceAccount.invaild),
  'qz-fact-erp-fin-account-flow-list': {
    right: balanceAccount,
    run: (sent, books) =>
      report(books, sent, {
        columns: {
          finBillId: sql`move.billId`,
          acctId: sql`owner`,
          acctName: sql`account.name`,
          payType: codeOf(accountTypes)`account.typeId`,
          createdDate: sql`move.at`,
          money: cents`cents`,
          traderId: idOf('trader')`trader.id`,
          traderType: sql`trader.traderType`,
        },
        // Each valid payment or receipt has moved its account once.
        from: sql`money_move move join bill on bill.id = billId join finAccount account on account.id = owner
          join trader on trader.id = ifnull(
            (select traderId from providerPayBill where id = billId), (select traderId from clientPayBill where id = billId))`,
        where: [sql`move.factoryId = ${books.who.factoryId} and move.account = 'cash' and bill.flag > 0`],
        filters: {acctId: sql`owner`},
        ranges: {billTime: sql`move.time`},
        search: [sql`account.name`, sql`trader.name`],
        order: sql`move.id desc`,
      }),
  },
} satisfies Operations
