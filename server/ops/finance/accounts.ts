import {permissionMap} from '@/core/permissionMap'
import {finAccount} from '../../kinds/finance/finAccount'
import type {Operations} from '../../operation'
import type {Books} from '../../store/books'
import {anyOf, contains, type Row, sql} from '../../store/db'
import {rangeOf} from '../../store/list'
import {fromInt} from '../../store/num'
import {report} from '../../store/report'
import {enable, get, invalidate, list, save} from '../common'

const {fin, order} = permissionMap.workbench
const {balanceAccount} = fin
/** Whoever settles anything chooses an account. */
const readers = [balanceAccount, fin.finBill, fin.recBill, fin.recPayBill, fin.prepayment, order.saleOrder]

function addBalances(rows: Row[], {db}: Books) {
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
    run(sent, {db, who}) {
      const token = sent.text('searchToken')
      const {rows, ...rest} = report(db, sent, {
        columns: sql`move.billId finBillId, owner acctId, account.name acctName, account.typeId payType, move.at createdDate,
          cents money, traderId, trader.name traderName, trader.traderType`,
        from: sql`money_move move join finAccount account on account.id = owner
          left join providerPayBill bill on bill.id = billId left join trader on trader.id = traderId`,
        where: [
          sql`move.factoryId = ${who.factoryId} and move.account = 'cash' and billType > 0`,
          ...(sent.has('acctId') ? [sql`owner = ${sent.id('acctId')}`] : []),
          ...rangeOf(sent, 'billTime', sql`time`),
          ...(token ? [sql`(account.name ${contains(token)} or trader.name ${contains(token)})`] : []),
        ],
        order: sql`move.id desc`,
        money: ['money'],
      })
      const kinds = finAccount.fields.typeId.names
      const captioned = rows.map(({traderName, ...row}) => ({
        ...row,
        qzCaption: {traderId: traderName ?? '', payType: kinds?.[row.payType] ?? ''},
      }))
      return {rows: captioned, ...rest}
    },
  },
} satisfies Operations
