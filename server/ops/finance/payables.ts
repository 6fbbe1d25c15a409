/*
 * Reports what is still to settle: the invoices of traders other than clients, those of clients,
 * and one account for each trader. The operations only describe columns, conditions and order, and
 * `report` makes the answer from them. Both invoice lists share their money columns, the totals of
 * these and the condition for what counts as open.
 */
import type {PayableBillType} from '@/core/enums'
import {permissionMap} from '@/core/permissionMap'
import {billTypeNames} from '../../fixed/billTypes'
import {traderTypes} from '../../kinds/finance/payment'
import {invoices, traderAccounts} from '../../ledger/settlement'
import type {Operations} from '../../request/operation'
import {sql} from '../../store/db'
import {cents, codeOf, idOf, report} from '../../store/report'
import {accountReaders, isSeen} from './traders'

const {finBill, recBill} = permissionMap.workbench.fin

/**
 * A column added here appears in both invoice lists and, through `summed`, in their totals.
 */
const sums = {settlementMoney: cents`traded`, paidMoney: cents`paid`, favorMoney: cents`favor`, restMoney: cents`rest`}
const summed = Object.keys(sums) as (keyof typeof sums)[]
/**
 * Returns have a rest below 0 and are open too, hence `<> 0`. The brackets keep the condition
 * whole among others.
 */
const unsettled = sql`(invoice.flag > 0 and rest <> 0)`
/** What its trader was paid, or has paid, for no bill yet: his next settlement uses it up. */
const aheadMoney = cents`ifnull((select cents from balance where balance.factoryId = invoice.factoryId
  and balance.owner = invoice.owner and account = 'paid' and forBill = 0), 0)`
/** 0 open, 1 in part, 2 settled. */
const payFlag = sql`iif(rest = 0, 2, paid <> 0 or favor <> 0)`

export const payableOperations = {
  'qz-fact-erp-fin-provider-payable-invoice': {
    right: finBill,
    // The type of a trader is not on the invoice, so `trader` is joined; as it has an `id` too,
    // that of the invoice must be qualified.
    run: (sent, books) =>
      report(books, sent, {
        columns: {
          id: sql`invoice.id`,
          billId: sql`invoice.id`,
          billType: codeOf<PayableBillType>(billTypeNames)`type`,
          billNo: sql`billNo`,
          partnerBillNo: sql`partnerBillNo`,
          billTime: sql`billTime`,
          flag: sql`invoice.flag`,
          ver: sql`ver`,
          traderId: idOf('trader')`owner`,
          traderType: sql`traderType`,
          billMoney: cents`traded`,
          ...sums,
          aheadMoney,
        },
        from: sql`${invoices} invoice join trader on trader.id = owner`,
        where: [sql`invoice.factoryId = ${books.who.factoryId} and traderType <> ${traderTypes.client}`],
        filters: {traderId: sql`owner`, traderType: sql`traderType`, billType: sql`type`, flag: sql`invoice.flag`},
        ranges: {billTime: sql`billTime`},
        open: unsettled,
        daysInSight: 'billTime',
        search: [sql`billNo`, sql`partnerBillNo`],
        order: sql`billTime desc, invoice.id desc`,
        sum: summed,
      }),
  },
  'qz-fact-erp-fin-client-receivable-invoice': {
    right: recBill,
    // `payFlag` is both shown and filtered by. With 30 paid of 80 the rest is 50 and the
    // comparison gives 1; with nothing paid or given up it gives 0, and a rest of 0 gives 2.
    run: (sent, books) =>
      report(books, sent, {
        columns: {
          id: sql`invoice.id`,
          ver: sql`ver`,
          orderNo: sql`billNo`,
          orderTime: sql`billTime`,
          flag: sql`invoice.flag`,
          payFlag,
          traderId: idOf('client')`owner`,
          ...sums,
          aheadMoney,
        },
        from: sql`${invoices} invoice`,
        where: [sql`factoryId = ${books.who.factoryId} and owner in (select id from client)`],
        filters: {traderId: sql`owner`, flag: sql`invoice.flag`, payFlag},
        ranges: {orderTime: sql`billTime`},
        open: unsettled,
        search: [sql`billNo`, idOf('client')`owner`],
        order: sql`billTime desc, invoice.id desc`,
        sum: summed,
      }),
  },
  'qz-fact-erp-fin-trader-acct-list': {
    right: accountReaders,
    // The balance is below 0 while something is open: 1000 traded, 600 paid and 50 given up make
    // -350. The order uses the opposite sign, so the largest open sums come first, and traders
    // with neither trade nor payment come last. `isSeen` limits the rows by what the user may see.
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
          /** Of what was paid: for no bill yet. */
          aheadMoney: cents`ahead`,
          balMoney: cents`paid + favor - traded`,
          /** Whatever is entered from now on has a higher id: nobody has seen it who knows the account as it is here. */
          lastId: sql`(select id from last_id)`,
        },
        from: traderAccounts(books.who.factoryId, sent.id('traderId')),
        where: [isSeen(sql`id`, books)],
        filters: {traderType: sql`traderType`, traderId: sql`id`},
        search: [sql`name`],
        order: sql`(traded <> 0 or paid <> 0) desc, traded - paid - favor desc, id`,
        sum: ['tradeMoney', 'paidMoney', 'favorMoney', 'balMoney'],
      }),
  },
} satisfies Operations
