/*
 * Runs payments, receipts, advances, adjustments and statements through the operations of an
 * in-memory factory and checks what they leave behind. Each test calls the fixture for its own
 * database, books what is owed as adjustments, settles it, and then compares what is open on the
 * bills, the trader's balance and the money in the account. Within a test the steps build on each
 * other, so an amount changed early shifts the expected figures further down. Refused requests
 * stand between accepted ones, and the figures after them hold only if a refusal books nothing.
 * Several tests end by recomputing the ledgers' sums.
 */
import fc from 'fast-check'
import {expect, test} from 'vitest'
import type {Document} from '../../server/docs/document'
import type {Row} from '../../server/store/db'
import {sql} from '../../server/store/db'
import {today} from '../../server/time'
import {checkSums, testFactory} from './factory'

/** A supplier, a factory and a client, two accounts; what is owed is booked by adjustments, returns below zero. */
function finance() {
  const factory = testFactory()
  const {ask, books, db} = factory
  const bank = {bankName: '农业银行', bankCard: '6228'}
  const supplier = books.save('provider', {mainBean: {name: '锦绣纺织', typeId: 1, ...bank}}).id
  const workshop = books.save('processingFactory', {mainBean: {name: '巧手绣花'}}).id
  const client = books.save('client', {mainBean: {name: '云裳'}}).id
  // Each account starts with 1000, the base of every expected balance below: 880 on the card means
  // that 120 has gone out.
  const account = (name: string, typeId: number) =>
    ask('fin-account-save', {jsonParam: {name, typeId, acctNo: name, money: '1000'}}).id
  const [card, cash] = [account('基本户', 3), account('备用金', 0)]
  // The trader type sent is 2 for a workshop and a client as well; their bills still turn up under
  // the right trader, as the tests on receivables show.
  const owe = (traderId: number, money: number | string, billTime = today()) =>
    ask('fin-trader-balance-adjust-save', {jsonParam: {traderId, traderType: 2, money, billTime}}).id
  const pay = (mainBean: Row, more: Row = {}) =>
    ask('fin-provider-pay-bill-saveFull', {
      jsonParam: {mainBean: {traderId: supplier, acctId: card, ...mainBean}, ...more},
    }).id
  const row = (id: number): Row => {
    // An id may belong to a supplier's bill or a client's, so both lists are searched. One found
    // in neither gives undefined despite the return type, and the caller then fails on reading a
    // field of it.
    const rows = [...ask('fin-provider-payable-invoice').rows, ...ask('fin-client-receivable-invoice').rows]
    return rows.find(row => row.id === id)
  }
  const rests = (...ids: number[]) => ids.map(id => row(id).restMoney)
  // The version is read when the line is built. A line kept while another payment settles the same
  // bill would be stale, so the tests build theirs just before use.
  const line = (id: number, payMoney: unknown, favorMoney?: unknown) => ({
    relBillId: id,
    relBillVer: row(id).ver,
    payMoney,
    favorMoney,
  })
  const balance = (id: number) => ask('fin-account-get', {id}).balMoney
  const accountOf = (traderId: number) => ask('fin-trader-acct-list', {traderId, wrapper: true}).rows[0]
  const lines = (id: number) =>
    ask('fin-provider-pay-bill-getFull', {id, wrapper: true}).details.map((line: Row) => [
      line.relBillId,
      line.payMoney,
    ])
  return {...factory, supplier, workshop, client, card, cash, owe, pay, row, rests, line, balance, accountOf, lines, db}
}

test('a lump sum settles returns, then the oldest bills, and uses up what was paid ahead', () => {
  const {ask, supplier, workshop, owe, pay, rests, accountOf, balance, card, lines, db} = finance()
  const late = owe(supplier, 300, today(-1))
  const early = owe(supplier, 100, today(-9))
  const back = owe(supplier, -50, today(-5))

  // The return of 50 adds to the 120 paid, which makes 170: 100 for the oldest bill and 70 for the
  // later one. The favor of 5 also goes to the later bill, which leaves 300 - 70 - 5 = 225. Only
  // the 120 leaves the card.
  const first = pay({totalMoney: '120', favorMoney: '5'})
  expect(lines(first)).toEqual([
    [back, -50],
    [early, 100],
    [late, 70],
  ])
  expect([rests(early, back, late), balance(card)]).toEqual([[0, 0, 225], 880])
  expect(accountOf(supplier)).toMatchObject({tradeMoney: 350, paidMoney: 120, favorMoney: 5, balMoney: -225})

  // What is above the bills is paid ahead, and goes before new money.
  const ahead = pay({totalMoney: 300})
  // Of the 300, 225 closes the late bill and 75 stays as a deposit. A positive balance means the
  // supplier holds money of the factory, a negative one that the factory owes him.
  expect(accountOf(supplier).balMoney).toBe(75)
  const next = owe(supplier, 100)
  expect(() => pay({totalMoney: 0})).toThrow('应大于0')
  const range = {startBillTime: `${today()} 00:00:00`, endBillTime: `${today()} 23:59:59`}
  // The card says 25, and no more is taken.
  expect(() => pay({totalMoney: 25.01}, range)).toThrow('超过了这些单据的未付金额¥25')
  // An empty total is accepted here because 75 lies ready: it covers that much of the new bill and
  // leaves 25. The same request failed above with a total of 0 and no range of dates.
  const used = pay({totalMoney: '', acctId: card}, range)
  expect([lines(used), rests(next)]).toEqual([[[next, 75]], [25]])
  expect(() => ask('fin-provider-pay-bill-deleteBill', {id: ahead})).toThrow(
    `预付金额不足，还差¥75：已用于付款单${ask('fin-provider-pay-bill-getFull', {id: used}).mainBean.billNo}，请先作废它`,
  )
  pay({totalMoney: 20, favorMoney: 5}, range)
  expect([rests(next), accountOf(supplier).balMoney, balance(card)]).toEqual([[0], 0, 560])

  // The order matters: the deposit can't be made void while another payment lives on its 75. Once
  // that one is void the deposit is free again. The payment of 20 with its favor of 5 stays valid,
  // so the newer bill goes back to 75 open, not 100, and the card to 560 + 300 = 860.
  for (const id of [used, ahead]) ask('fin-provider-pay-bill-deleteBill', {id})
  expect([rests(late, next), balance(card)]).toEqual([[225, 75], 860])

  // Who has no bill yet can be found too: he gets a deposit.
  expect(ask('fin-trader-acct-list', {traderType: 3}).rows).toMatchObject([{traderId: workshop, balMoney: 0}])
  pay({traderId: workshop, totalMoney: 30})
  expect(accountOf(workshop).balMoney).toBe(30)
  checkSums(db)
})

test('a supplier gives money back in parts, and a deposit as far as it is there', () => {
  const {ask, supplier, owe, pay, rests, accountOf, balance, card, db} = finance()
  const range = {startBillTime: `${today(-9)} 00:00:00`, endBillTime: `${today()} 23:59:59`}
  const returns = [owe(supplier, -300, today(-2)), owe(supplier, -300)]
  // With a range of dates a negative total is money returned for the bills in it; without one it
  // is taken from the deposit. That is why -400 is refused below without the range, where the
  // deposit is 0, and accepted with it, where 600 - 200 is still to come back.
  pay({totalMoney: -100}, range)
  pay({totalMoney: '-100'}, range)
  expect(() => pay({totalMoney: -400.01}, range)).toThrow('超过了这些单据的应退金额¥400')
  expect(() => pay({totalMoney: -400})).toThrow('超过了预付金额¥0。应退的款项请用“结算”录入')
  expect(() => pay({totalMoney: 400}, range)).toThrow('应退¥400，收到的退款请输入负数')
  pay({totalMoney: -400}, range)
  expect([rests(...returns), accountOf(supplier).balMoney, balance(card)]).toEqual([[0, 0], 0, 1600])

  expect(() => pay({totalMoney: 1}, range)).toThrow('已经结清')
  const bill = owe(supplier, 50)
  expect(() => pay({totalMoney: -1}, range)).toThrow('没有应退金额')
  // The pattern is tied to the end of the message: with no return open, the hint about returns
  // seen above must not follow.
  expect(() => pay({totalMoney: -1})).toThrow(/超过了预付金额¥0$/)
  // 50 closes the bill and 200 becomes the deposit, the most that can be asked back. One cent more
  // is refused.
  pay({totalMoney: 250})
  expect(() => pay({totalMoney: -200.01})).toThrow('超过了预付金额¥200')
  expect(() => pay({totalMoney: -5, favorMoney: 1})).toThrow('不能有优惠')
  const back = pay({totalMoney: -150})
  expect([rests(bill), accountOf(supplier).balMoney, balance(card)]).toEqual([[0], 50, 1500])
  // What was paid for a bill by mistake comes back where that payment is made void.
  expect(() => pay({totalMoney: -250})).toThrow(/超过了预付金额¥50。付错的款请作废付款单FK\d+$/)
  ask('fin-provider-pay-bill-deleteBill', {id: back})
  expect(accountOf(supplier).balMoney).toBe(200)
  pay({totalMoney: -200})
  expect(accountOf(supplier).balMoney).toBe(0)
  checkSums(db)
})

test('what 结算 offers settles everything, whatever was delivered, returned and paid ahead before', () => {
  const {ask, books, owe, pay, accountOf, balance, card, db} = finance()
  const all = {startBillTime: today(-9), endBillTime: today()}
  const yuan = fc.integer({min: -99_999, max: 99_999}).filter(Boolean)
  // Amounts are drawn as whole cents so that the expected sums stay exact. For a delivery a
  // negative amount is a return, for a payment it is money asked back from the deposit.
  const step = fc.record({owes: fc.boolean(), cents: yuan, favor: fc.nat(500), daysAgo: fc.nat(9)})
  let supplierNo = 0
  fc.assert(
    fc.property(fc.array(step, {minLength: 1, maxLength: 8}), steps => {
      // All runs share one factory. A new supplier for each keeps earlier bills and deposits out
      // of this run's figures; the card is shared, so its balance is compared with the one at the
      // start of the run.
      const traderId = books.save('provider', {mainBean: {name: `布行${++supplierNo}`, typeId: 1}}).id
      const own = () => ask('fin-provider-payable-invoice', {traderId, pageSize: 0})
      const before = balance(card)
      // Both are kept in cents and follow the books independently: what was delivered less returns
      // and favors, and the cash that went out. The trader's balance must equal their difference.
      let [owed, paid] = [0, 0]
      for (const {owes, cents, favor, daysAgo} of steps) {
        if (owes) {
          owe(traderId, cents / 100, today(-daysAgo))
          owed += cents
          continue
        }
        const {balMoney, aheadMoney} = accountOf(traderId)
        const open = own().rows.reduce((sum: number, {restMoney}: Row) => sum + Math.max(restMoney, 0), 0)
        // A favor is given only with a positive payment, and only where the open bills can take
        // all of it; otherwise it counts as 0, as a larger one would be refused. Returns don't
        // lower this limit, since negative rests count as 0 in the sum.
        const given = cents > 0 && favor <= open * 100 ? favor : 0
        const send = () => pay({traderId, totalMoney: cents / 100, favorMoney: given / 100})
        // Rounding to cents keeps a floating-point remainder from deciding whether the deposit is
        // enough. A refused request must leave both counters as they were, so the loop goes on
        // without touching them.
        if (cents < 0 && -cents > Math.round(aheadMoney * 100)) {
          expect(send).toThrow('预付金额')
          continue
        }
        send()
        paid += cents
        owed -= given
        expect(accountOf(traderId).balMoney).toBeCloseTo(balMoney + (cents + given) / 100, 2)
      }
      const {aheadMoney} = accountOf(traderId)
      const rest = own().sum.restMoney
      // With 100 open and 30 paid ahead, 70 is offered; with 100 open and 130 ahead, 0. A negative
      // rest is offered whole as money to come back, and the deposit is left out of it.
      const offered = rest > 0 ? Math.max(rest - aheadMoney, 0) : rest
      // A positive rest is settled even when 0 is offered, since the deposit still has to be moved
      // onto the bills. One cent further in the direction of the rest, 70.01 for 70 or -40.01 for
      // -40, must be refused.
      if (rest > 0 || offered) {
        expect(() => pay({traderId, totalMoney: (offered + Math.sign(rest) / 100).toFixed(2)}, all)).toThrow('超过了')
        pay({traderId, totalMoney: offered.toFixed(2)}, all)
        paid += Math.round(offered * 100)
      }
      // With a rest of 0, bills and returns may cancel out and still be open one by one. No
      // settlement was sent for them, so nothing is expected of the rows.
      if (rest) expect(own().rows.filter(({restMoney}: Row) => restMoney)).toEqual([])
      expect(accountOf(traderId).balMoney).toBeCloseTo((paid - owed) / 100, 2)
      expect(balance(card)).toBeCloseTo(before - paid / 100, 2)
    }),
    {numRuns: 60},
  )
  checkSums(db)
})

test('a payment has the sign of its bill and stays within it', () => {
  const {ask, db, supplier, workshop, client, card, cash, owe, pay, rests, line, row, balance} = finance()
  const [bill, back, other] = [owe(supplier, 100), owe(supplier, -40), owe(workshop, 10)]
  const settle = (...details: Row[]) => pay({}, {details})
  const edited = '2027-01-01 08:00:00'
  // The date is set straight in the table to a value no payment would write by chance, so any
  // touch by the payment below would show.
  db.run(sql`update balanceAdjust set updatedDate = ${edited} where id = ${bill}`)
  settle(line(bill, 30))
  // Whoever pays a bill hasn't edited it.
  expect(ask('fin-trader-balance-adjust-get', {id: bill}).updatedDate).toBe(edited)
  // All cases start from 70 open on the bill and 40 to come back on the return. The lines are
  // built once, before the loop; their versions stay current because each request is refused. The
  // favor counts towards the limit: 65 + 5.01 is one cent too much.
  const cases: [Row[], string][] = [
    [[line(bill, -5)], '还剩¥70未结，不能结算-¥5'],
    [[line(bill, 70.01)], '还剩¥70'],
    [[line(bill, 65, 5.01)], '还剩¥70'],
    [[line(bill, 5, -5)], '不能小于0'],
    [[line(back, 40)], '应退¥40：退款请输入负数'],
    [[line(back, -40.01)], '不超过¥40'],
    [[line(back, 0, 1)], '没有优惠'],
    [[line(bill, 5), line(bill, 5)], '重复'],
    [[line(other, 5)], '不是这个往来单位'],
    [[{...line(bill, 5), relBillVer: row(bill).ver - 1}], '刷新'],
    [[line(bill, '')], '请输入结算金额'],
  ]
  for (const [details, message] of cases) expect(() => settle(...details)).toThrow(message)
  for (const totalMoney of [0, '']) expect(() => pay({totalMoney})).toThrow('应大于0')
  expect(() => pay({totalMoney: 5, favorMoney: 71})).toThrow('优惠金额超过了未付金额¥70')
  expect(() => pay({totalMoney: 5, acctId: ''})).toThrow('请选择结算账户')
  expect(() => pay({totalMoney: 5, traderId: client})).toThrow('请选择收款方')
  ask('fin-account-delete', {id: cash})
  expect(() => pay({totalMoney: 5, acctId: cash})).toThrow('停用')

  // The supplier gives money back for what was returned.
  settle(line(back, -40))
  expect([rests(bill, back), balance(card)]).toEqual([[70, 0], 1010])
  expect(() => ask('fin-trader-balance-adjust-delete', {id: back, ver: 1})).toThrow('以此为依据')
  // The payee's bank is his own, whatever the sheet sends; chosen bills may name another.
  const shown = (id: number) => ask('fin-provider-pay-bill-getFull', {id, wrapper: true}).mainBean
  expect(shown(pay({totalMoney: 1, bankName: '基本户', bankCard: '1'}))).toMatchObject({
    bankName: '农业银行',
    bankCard: '6228',
    traderType: 2,
    qzCaption: {traderId: '锦绣纺织', acctId: '基本户'},
  })
  expect(shown(pay({bankCard: '99'}, {details: [line(bill, 1)]})).bankCard).toBe('99')
  // A void one stays in the list, and counts no more.
  ask('fin-provider-pay-bill-deleteBill', {id: pay({totalMoney: 9})})
  // The page holds one payment, while total and sum cover the whole list. The void one is among
  // the 5 but not in the sum: 30 - 40 + 1 + 1 = -8.
  const list = ask('fin-provider-pay-bill-list', {traderType: 2, traderId: supplier, pageNo: 1, pageSize: 1})
  expect(list).toMatchObject({total: 5, sum: {totalMoney: -8, favorMoney: 0}})
  // What is left of a bill is given up without money.
  const before = balance(card)
  // 68 is what the two payments of 1 have left of the 70. As a favor it closes the bill while the
  // card stays as it was.
  pay({totalMoney: '0', favorMoney: 68})
  expect([rests(bill), balance(card)]).toEqual([[0], before])
})

test('a client’s receivables go from open to settled; a void one keeps its amount', () => {
  const {ask, client, card, cash, owe, line, row, rests, balance, accountOf} = finance()
  const [first, second, wrong] = [owe(client, 120.5), owe(client, 80), owe(client, 7)]
  ask('fin-trader-balance-adjust-delete', {id: wrong})
  const receive = (...details: Row[]) =>
    ask('fin-client-pay-bill-saveFull', {
      jsonParam: {mainBean: {traderId: client, traderType: 4, payMode: 3, acctId: card}, details},
    }).id
  expect(() => receive()).toThrow('请选择需要结算的单据!')
  // Giving up the whole amount is refused on this way of receiving, though a supplier's bill can
  // be closed by a favor alone.
  expect(() => receive(line(first, 0, 120.5))).toThrow('优惠金额不能大于等于待收金额')
  const receipt = receive(line(first, '100.5', 20), line(second, 30, undefined))
  const tab = (query: Row) => {
    const {rows, sum} = ask('fin-client-receivable-invoice', {...query, orderTimeGte: today(-29), wrapper: true})
    return [rows.map((row: Row) => row.id), sum.settlementMoney, sum.restMoney]
  }
  expect(tab({flag: 1, payFlags: '0,1'})).toEqual([[second], 80, 50])
  expect(tab({flag: 1, payFlag: 2})).toEqual([[first], 120.5, 0])
  expect(tab({flag: -1})).toEqual([[wrong], 7, 0])
  expect(balance(card)).toBe(1130.5)
  // What was in an account at first can be corrected until money has gone through it.
  const correct = (id: number, more: Row) => {
    // The version is read afresh for each correction, so only the change itself can be refused.
    // The amount is sent only if the caller names it.
    const {name, typeId, acctNo, ver} = ask('fin-account-get', {id})
    ask('fin-account-save', {jsonParam: {id, name, typeId, acctNo, ver, ...more}})
  }
  expect([card, cash].map(id => ask('fin-account-get', {id}).hasMoved)).toEqual([1, 0])
  expect(() => correct(card, {money: 100})).toThrow('初始金额不能再修改')
  // Sending the unchanged amount passes although money has gone through the account, so its other
  // fields stay editable.
  correct(card, {money: '1000', acctNo: '8'})
  correct(cash, {money: 10_000})
  correct(cash, {acctNo: '9'})
  expect([balance(card), balance(cash)]).toEqual([1130.5, 10_000])
  // The starting amount goes back to 1000, on which the cash balance of 1045 and the flow further
  // down rely.
  correct(cash, {money: 1000})
  expect(ask('fin-client-pay-bill-getFull', {id: receipt, wrapper: true})).toMatchObject({
    mainBean: {totalMoney: 130.5, payMode: 3, traderType: 4, qzCaption: {traderId: '云裳'}},
    details: [
      {orderNo: row(first).orderNo, settlementMoney: 120.5, favorMoney: 20, payMoney: 100.5},
      {settlementMoney: 80, favorMoney: 0, payMoney: 30},
    ],
  })

  const third = owe(client, 50)
  const forOrder = (more: Row) =>
    ask('fin-client-pay-bill-save-by-salesOrder', {
      jsonParam: {
        orderType: 8100,
        orderId: third,
        settlementMoney: '50',
        traderId: 1,
        traderType: 4,
        acctId: cash,
        ...more,
      },
    })
  expect(() => forOrder({payMoney: 50, settlementMoney: '70'})).toThrow('金额刚刚被修改')
  for (const payMoney of [0, '0', '']) expect(() => forOrder({payMoney})).toThrow('请先付款')
  const partlyPaid = {orderId: second, settlementMoney: 80, payMoney: 30}
  expect(() => forOrder(partlyPaid)).toThrow('已有收款')
  // What is given up goes through no account, and settles a part of it.
  forOrder({payMoney: '0', favorMoney: '2', acctId: ''})
  // The favor of 2 leaves 48 of the third bill open, so it counts as partly settled beside the
  // second: 50 + 80 = 130 in amount, 48 + 50 = 98 open.
  expect(tab({flag: 1, payFlag: 1})).toEqual([[third, second], 130, 98])
  // What tells this from the refused request above is the open amount sent along: 48 matches what
  // is left, and 45 + 3 settles it.
  forOrder({payMoney: '45', favorMoney: '3', restMoney: 48})
  expect([rests(third), balance(cash)]).toEqual([[0], 1045])

  // Each valid payment or receipt stands in the flow once, after what was in the accounts; a void one no longer.
  const flow = (query: Row = {}) =>
    ask('fin-account-flow-list', {billTimeGte: today(), billTimeLte: `${today()} 23:59:59`, wrapper: true, ...query})
      .rows
  expect(flow().map((row: Row) => [row.money, row.traderType, row.qzCaption.payType])).toEqual([
    [45, 4, '现金'],
    [130.5, 4, '银行卡'],
    [1000, undefined, '现金'],
    [1000, undefined, '银行卡'],
  ])
  ask('fin-client-pay-bill-deleteBill', {id: receipt})
  expect([flow().length, flow({acctId: card}).length, balance(card), rests(first, second)]).toEqual([
    3,
    1,
    1000,
    [120.5, 80],
  ])

  const save = (jsonParam: Row) =>
    ask('advance-receipt-bill-saveBill', {jsonParam: {clientId: client, ...jsonParam}}).id
  expect(ask('advance-receipt-bill-get', {wrapper: true})).toEqual({})
  expect(() => save({money: 0})).toThrow('请输入金额')
  const advance = save({money: '60', remark: '定金'})
  // Saving with an id replaces the 60 by 70 and adds nothing to it. Paid is therefore 45 + 70 =
  // 115, as the larger receipt is void by now.
  save({id: advance, money: '70'})
  expect(accountOf(client)).toMatchObject({tradeMoney: 250.5, paidMoney: 115, favorMoney: 5, balMoney: -130.5})
  ask('advance-receipt-bill-deleteBill', {id: advance})
  expect(accountOf(client).balMoney).toBe(-200.5)
})

test('what a client has paid ahead settles his next orders, and gets into the account then', () => {
  const {ask, client, card, owe, line, row, rests, balance, accountOf, db} = finance()
  const advance = (money: number) => ask('advance-receipt-bill-saveBill', {jsonParam: {clientId: client, money}}).id
  const receive = (details: Row[], more: Row = {}) =>
    ask('fin-client-pay-bill-saveFull', {jsonParam: {mainBean: {traderId: client, acctId: card}, details, ...more}}).id
  const paid = advance(20_000)
  const [first, second, back] = [owe(client, 27_360), owe(client, 100), owe(client, -60)]
  expect(row(first)).toMatchObject({restMoney: 27_360, aheadMoney: 20_000})
  // The advance counts in the client's balance at once, 20,000 - 27,400 = -7400, but the card
  // still shows its starting 1000.
  expect([accountOf(client).balMoney, balance(card)]).toEqual([-7400, 1000])

  // He pays the rest, as the screen proposes it; it is told where the advance is no longer what it showed.
  expect(() => receive([line(first, 7300)], {aheadMoney: 20_060})).toThrow('预付款刚刚有变动')
  expect(() => receive([line(first, 7400)], {aheadMoney: 20_000})).toThrow('预付款刚刚有变动')
  // Even with no new money an account has to be named, because the advance enters it when it
  // settles the bill.
  expect(() =>
    ask('fin-client-pay-bill-saveFull', {
      jsonParam: {mainBean: {traderId: client}, details: [line(first, 0)]},
    }),
  ).toThrow('请选择结算账户')
  const receipt = receive([line(first, '7360')], {aheadMoney: '20000'})
  expect([rests(first), balance(card), row(first).aheadMoney]).toEqual([[0], 28_360, 0])
  expect(ask('fin-client-pay-bill-getFull', {id: receipt})).toMatchObject({
    mainBean: {totalMoney: 7360, aheadMoney: -20_000},
    details: [{payMoney: 27_360, aheadMoney: 20_000, favorMoney: 0}],
  })
  // The bank says that 7,360 came.
  expect(ask('fin-account-flow-list', {acctId: card}).rows[0]).toMatchObject({money: 27_360, aheadMoney: 20_000})
  const {billNo} = ask('fin-client-pay-bill-getFull', {id: receipt}).mainBean
  expect(() => ask('advance-receipt-bill-deleteBill', {id: paid})).toThrow(`已用于收款单${billNo}，请先作废它`)

  // An app that names none uses what is there, as far as it settles something; of a return nothing is taken.
  advance(150)
  expect(() => receive([line(back, -70)])).toThrow('应退¥60：退款请输入负数，不超过¥60')
  expect(() => receive([line(second, -5)])).toThrow('还剩¥100未结，不能结算-¥5')
  expect(() => receive([line(second, 130)])).toThrow('多收的钱请在“预付款”中录入')
  // The return is paid out as 60 in cash. The other bill takes its favor of 10 and then 90 of the
  // 150 paid ahead, which leaves 60. The card moves by -60 + 90, from 28,360 to 28,390.
  const next = receive([line(back, -60), line(second, 0, 10)])
  expect([rests(second, back), row(second).aheadMoney, balance(card)]).toEqual([[0, 0], 60, 28_390])
  for (const id of [next, receipt]) ask('fin-client-pay-bill-deleteBill', {id})
  expect([rests(first, second), balance(card), row(first).aheadMoney]).toEqual([[27_360, 100], 1000, 20_150])
  ask('advance-receipt-bill-deleteBill', {id: paid})

  // Right after ordering, too: with enough paid ahead nothing more is received.
  const forOrder = (orderId: number, more: Row) =>
    ask('fin-client-pay-bill-save-by-salesOrder', {jsonParam: {orderId, acctId: card, ...more}})
  forOrder(second, {payMoney: '0', aheadMoney: 100})
  expect([rests(second), row(second).aheadMoney, balance(card)]).toEqual([[0], 50, 1100])
  // Of an order that was paid in part the rest is settled, as long as it is what the screen showed.
  const third = owe(client, 90)
  // Only 50 is left in advance, so 40 of the 90 stays open. The next attempt still names 90 and is
  // refused; the one that names 40 goes through.
  forOrder(third, {payMoney: 0})
  expect(() => forOrder(third, {payMoney: 40, restMoney: 90})).toThrow('已有收款')
  forOrder(third, {payMoney: 40, restMoney: 40})
  expect(() => forOrder(first, {payMoney: 0})).toThrow('请先付款')
  // Still open are the first bill and the return, which was freed when its receipt became void:
  // 27,360 - 60 = 27,300.
  expect(accountOf(client).balMoney).toBe(-27_300)
  checkSums(db)
})

test('a statement begins with what was open, and ends with what is', () => {
  const {ask, db, supplier, owe, pay} = finance()
  owe(supplier, 100, today(-40))
  owe(supplier, 250, today(-3))
  const wrong = owe(supplier, 7, today(-3))
  ask('fin-trader-balance-adjust-delete', {id: wrong})
  pay({totalMoney: 120, favorMoney: 30})
  const get = (billTimeGte: string, billTimeLte: string): Extract<Document, {kind: 'sheet'}> => {
    const url = ask('fin-report-trader-statement-pdf-get', {
      jsonParam: JSON.stringify({traderType: 2, traderId: supplier, billTimeGte, billTimeLte}),
    }).val
    // The address ends in the token under which the sheet is stored. Its content is read from the
    // table as JSON, so figures can be compared without reading a PDF.
    const token = /document\/(\w{30})\.pdf$/.exec(url)?.[1] ?? ''
    return JSON.parse(db.get(sql`select content from document where token = ${token}`)?.content)
  }
  const {facts, tables} = get(today(-3), today())
  // The last two facts are the opening and closing amounts: 100 from before the range, then 100 +
  // 250 - 120 - 30 = 200. The void bill of 7 appears in neither the facts nor the rows.
  expect(facts.map(([, value]) => value)).toEqual(['锦绣纺织', `${today(-3)} 至 ${today()}`, '100.00', '200.00'])
  expect(tables[0]?.rows.map(row => row.slice(3))).toEqual([
    ['', '', '', '100.00'],
    ['250.00', '0.00', '0.00', '350.00'],
    ['0.00', '120.00', '30.00', '200.00'],
  ])
  expect(get(today(-3), today(-3)).tables[0]?.total?.slice(3)).toEqual(['250.00', '0.00', '0.00', '350.00'])
})

test('two people who deduct the same from what is owed do so once; what else came in or was paid stops nobody', () => {
  const {owe, pay, ask, supplier, workshop, accountOf} = finance()
  owe(supplier, 1000)
  const adjust = (seen: number) =>
    ask('fin-trader-balance-adjust-save', {jsonParam: {traderId: supplier, traderType: 2, money: -50, seen}})
  // The id is taken before the other bookings. A bill of another trader and a payment to this one
  // don't outdate it; an adjustment of this supplier does.
  const {lastId} = accountOf(supplier)
  owe(workshop, 20)
  pay({totalMoney: 500})
  adjust(lastId)
  expect(() => adjust(lastId)).toThrow('刚刚有人调整过这个往来单位的账款')
  adjust(accountOf(supplier).lastId)
  expect(accountOf(supplier).balMoney).toBe(-400)

  // The same with half of what a supplier gives back.
  const range = {startBillTime: today(), endBillTime: today()}
  owe(supplier, -1000)
  const seen = accountOf(supplier).lastId
  // For money that comes back, an earlier refund does outdate what was seen. Without that the
  // second -50 would pass, since far more than 50 is still to be returned.
  pay({totalMoney: -50}, {...range, seen})
  expect(() => pay({totalMoney: -50}, {...range, seen})).toThrow('账款刚刚有变动')
})

test('two people who enter the same advance do so once; what a client paid before stops nobody', () => {
  const {ask, client, books} = finance()
  const other = books.save('client', {mainBean: {name: '裳衣'}}).id
  const enter = (seen: number, more: Row = {}) =>
    ask('advance-receipt-bill-saveBill', {jsonParam: {clientId: client, money: 5000, seen, ...more}}).id
  // 0 stands for a client without an advance yet; later calls name the latest one they know of.
  const first = enter(0)
  const second = enter(first)
  expect(() => enter(first)).toThrow('刚刚有人录入了这个客户的预付款')
  enter(first, {clientId: other})
  // Changing an existing advance isn't held up by an outdated id, since it adds no second one.
  // Once the second is void, the first is the latest again, and a new entry that names it is
  // accepted.
  enter(first, {id: second, money: 6000})
  ask('advance-receipt-bill-deleteBill', {id: second})
  enter(first)
})
