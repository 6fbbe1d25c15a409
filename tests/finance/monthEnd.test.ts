// @vitest-environment happy-dom
import fc from 'fast-check'
import {expect, test} from 'vitest'
import {DateUtils} from '@/core/date'
import {container} from '@/core/inject'
import type {ApiResult} from '@/core/request/client'
import {FinBillDetailStore} from '@/finance/payables/payablesStore'
import {PayStore} from '@/finance/payables/paySheet'
import {ReceiveBillStore} from '@/finance/receivables'
import {FinBillBlanceStore, ReceiveBillBalanceStore} from '@/finance/settlement'
import type {SettlementStore} from '@/finance/settlement/settlementStore'
import {TraderType} from '@/partner/trader'
import {sql} from '../../server/store/db'
import {withBadNetwork} from '../badNetwork'
import {openPhone} from '../shell/openScreens'

/**
 * Rounds, since yuan times 100 is seldom exact: 19.99 * 100 gives 1998.9999999999998, which
 * becomes 1999. Empty, null and undefined count as 0.
 */
const cents = (yuan: unknown) => Math.round(Number(yuan || 0) * 100)

/** In cents: what the trader is owed, or owes, by it, and what it brings into the account. */
type Effect = {owed: number; cash: number}
/**
 * What is shown is a function, not a value: a form may lie open while other steps change the
 * books, and its figures count as they are when it is saved.
 */
type Form = {trader: number; shown: () => Effect; save: () => Promise<ApiResult>}
/**
 * The table and id are kept so that a later step can make the bill void.
 */
type Booked = Effect & {
  table: 'balanceAdjust' | 'advanceReceipt' | 'clientPayBill' | 'providerPayBill'
  id: number
  trader: number
}

/**
 * Repeated values weigh the draw: three steps in ten save, one makes void. The number `of` is
 * reduced by a remainder wherever it picks something, so it fits a list of any length.
 */
const step = fc.record({
  does: fc.constantFrom('owe', 'owe', 'prepay', 'settle', 'settle', 'pay', 'save', 'save', 'save', 'void'),
  of: fc.nat(99),
  cents: fc.integer({min: -5000, max: 20_000}).filter(Boolean),
  percent: fc.constantFrom(100, 100, 110, 60, 0),
  daysAgo: fc.constantFrom(0, 3, 45),
  loses: fc.constantFrom(false, false, true),
})
/**
 * Takes the type from the generator, so that a field added there is known to the steps below.
 */
type Step = typeof step extends fc.Arbitrary<infer S> ? S : never

test('at the end of a month forms lie open beside each other: each books what it shows when it is saved', async () => {
  const {books} = await openPhone()
  const acctId = books.save('finAccount', {mainBean: {name: '基本户', typeId: 3, acctNo: '1'}}).id
  // Counts on for each name, not each run, so no two traders share a number. The closing 号 keeps a
  // search for 客户1号 from finding 客户11号.
  let months = 0

  async function play(steps: Step[]) {
    const names = ['客户', '布行'].map(name => `${name}${++months}号`)
    const client = books.save('client', {mainBean: {name: names[0]}}).id
    const supplier = books.save('provider', {mainBean: {name: names[1], typeId: 1}}).id
    const forms: Form[] = []
    const booked: Booked[] = []
    // The account is shared by all runs, so only the difference from here on belongs to this one.
    const cashBefore = sumOf(acctId, 'cash')

    // A new store each time, so that no form shares its list with another.
    const desk = () => {
      const store = container.resolve(FinBillDetailStore)
      store.setTrader({traderId: supplier, traderName: '', traderType: TraderType.provider})
      return store
    }
    // The client's list holds other runs' clients as well and is narrowed by name; the supplier's
    // is bound to one trader. Bills with nothing open are left out.
    async function listOf(trader: number) {
      const list = trader === client ? container.resolve(ReceiveBillStore) : desk()
      if (trader === client) list.setSearchText(names[0] ?? '')
      await list.fetchData()
      return list.source.filter(({restMoney}) => restMoney)
    }
    const inAccount = {value: '基本户', paramValue: acctId}

    // The Record type demands a handler for each kind of step that can be drawn.
    const roads: Record<Step['does'], (step: Step) => unknown> = {
      // An odd number means the client, an even one the supplier. The sum may be negative, which
      // makes it a return.
      owe({of, cents: owed, daysAgo}) {
        const trader = of % 2 ? client : supplier
        const billTime = DateUtils.transferDaySinceToday(daysAgo)
        const {id} = books.save('balanceAdjust', {mainBean: {traderId: trader, money: owed / 100, billTime}})
        booked.push({table: 'balanceAdjust', id, trader, owed, cash: 0})
      },
      // Lowers what the client owes at once, but brings nothing into the account yet: that is
      // counted when a settlement uses it.
      prepay({cents: money}) {
        const {id} = books.save('advanceReceipt', {mainBean: {clientId: client, money: Math.abs(money) / 100}})
        booked.push({table: 'advanceReceipt', id, trader: client, owed: -Math.abs(money), cash: 0})
      },
      async settle({of, percent}) {
        const trader = of % 2 ? client : supplier
        const details = await listOf(trader)
        if (!details.length) return
        const Store = trader === client ? ReceiveBillBalanceStore : FinBillBlanceStore
        const store: SettlementStore = container.resolve<SettlementStore>(Store)
        await store.open({start: {details}} as object)
        store.updateItemPropsForKey('acctId', inAccount)
        const place = of % details.length
        // Only 60 and 0 percent change a line; 100 and 110 leave what is proposed. Cutting to
        // whole cents turns 60 percent of 33.33 into 19.99.
        if (percent < 100)
          store.changeLine(place, {input_money: Math.trunc(cents(details[place]?.restMoney) * (percent / 100)) / 100})
        // Used advances aren't taken off the debt again, since prepay has done so. For a client
        // they do reach the account now; a supplier's left it when they were paid.
        const shown = () => {
          const [paid, used] = [cents(store.payMoney), cents(store.usedMoney)]
          return {owed: -paid, cash: trader === client ? paid + used : -paid}
        }
        forms.push({trader, shown, save: store.save})
      },
      async pay({of, percent}) {
        const payables = desk()
        await payables.fetchData()
        // Odd settles the covered bills, even pays on the whole balance. Only the first needs the
        // covered sums read.
        const isSettlement = of % 2 > 0
        if (isSettlement) await payables.readCovered()
        const store = container.resolve(PayStore)
        store.setPayment({payables, isSettlement})
        await store.open({})
        // The balance is negative while the supplier is owed, hence the minus sign.
        const rest = cents(isSettlement ? payables.restCovered : -(payables.vuzavadInfo.balMoney ?? 0))
        // Whole cents again: 60 percent of 3333 cents is 1999.8, typed as 19.99. With 110 percent
        // more is paid than is owed.
        const totalMoney = {value: String(Math.trunc((rest * percent) / 100) / 100)}
        // A covered sheet needs no money, so there is no account and no total to fill in.
        if (!store.isCovered) {
          store.updateItemPropsForKey('acctId', inAccount)
          store.updateItemPropsForKey('totalMoney', totalMoney)
        }
        const shown = () => {
          const paid = store.isCovered ? 0 : cents(store.itemPropsForKey<string>('totalMoney', 'value'))
          return {owed: -paid, cash: -paid}
        }
        forms.push({trader: supplier, shown, save: store.save})
      },
      /** Who is refused looks again, and presses once more; what can't be saved then is given up. */
      async save({of, loses}) {
        // The form leaves the desk whether or not it can be saved. The `|| 1` keeps the remainder
        // a number when none is open.
        const [form] = forms.splice(of % (forms.length || 1), 1)
        if (!form) return
        const {trader, shown, save} = form
        for (const _press of [1, 2]) {
          // Read before each press: a refusal may have brought the form new figures, and the
          // second press books those.
          const effect = shown()
          // The server may have booked this press although its answer is lost. The press after it
          // must then not book a second time, or the sums below come apart.
          if (loses) await withBadNetwork('answers', () => save().catch(() => {}))
          const data = await save().then(
            answer => answer.data,
            () => undefined,
          )
          if (!data) continue
          const table = trader === client ? 'clientPayBill' : 'providerPayBill'
          booked.push({table, id: data.id, trader, ...effect})
          return
        }
      },
      void({of}) {
        // With nothing booked the remainder is NaN, which finds no bill.
        const bill = booked[of % booked.length]
        if (!bill) return
        try {
          books.setFlag(bill.table, bill.id, -1)
        } catch {
          return // A later one stands on it.
        }
        // Reached only if the books took the flag; the expected sums then no longer hold this
        // bill.
        booked.splice(booked.indexOf(bill), 1)
      },
    }

    // Compared after each step, not just at the end, so a difference shows at the step that made
    // it. The place stands on both sides only to be seen in the failure message.
    for (const [place, next] of steps.entries()) {
      await roads[next.does](next)
      const owedTo = (trader: number) => booked.reduce((sum, bill) => sum + (bill.trader === trader ? bill.owed : 0), 0)
      const cash = booked.reduce((sum, bill) => sum + bill.cash, 0)
      expect([place, ...[client, supplier].map(owedBy), sumOf(acctId, 'cash') - cashBefore]).toEqual([
        ...[place, owedTo(client), owedTo(supplier), cash],
      ])
    }
  }
  // In cents, and 0 where no row exists. Defined after play, which works because play first runs
  // in the assertion below.
  const sumOf = (owner: number, account: string): number =>
    books.db.get(sql`select ifnull(sum(cents), 0) cents from balance where owner = ${owner} and account = ${account}`)
      ?.cents
  // Traded 20000, paid 5000 and a discount of 1000 leave 14000 cents open.
  const owedBy = (trader: number) => sumOf(trader, 'traded') - sumOf(trader, 'paid') - sumOf(trader, 'favor')

  // Long sequences let several forms lie open at once; all 30 runs go into the same books.
  await fc.assert(fc.asyncProperty(fc.array(step, {minLength: 25, maxLength: 40}), play), {numRuns: 30})
})
