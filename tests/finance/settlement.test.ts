// @vitest-environment happy-dom
import {fireEvent, screen, waitFor} from '@testing-library/react'
import fc from 'fast-check'
import {beforeEach, expect, onTestFinished, test, vi} from 'vitest'
import {DateUtils} from '@/core/date'
import {container} from '@/core/inject'
import {sum} from '@/core/sum'
import {BalanceAccountDetailStore} from '@/finance/accounts/accountStores'
import {PayBillDetailStore} from '@/finance/pay-bill/payBillDetail'
import {FinBillDetailScreen} from '@/finance/payables'
import {FinBillDetailStore} from '@/finance/payables/payablesStore'
import {PayStore, questionOf, whyNothing} from '@/finance/payables/paySheet'
import {PrepaymentStore} from '@/finance/prepayment'
import {ReceiveBillBalanceDetailStore} from '@/finance/receipt-detail'
import {ReceiveBillScreen, ReceiveBillStore} from '@/finance/receivables'
import {FinBillBlanceStore, ReceiveBillBalanceStore} from '@/finance/settlement'
import {TraderType} from '@/partner/trader'
import {sql} from '../../server/store/db'
import {loseAnswer} from '../badNetwork'
import {openPhone, openScreens, type Phone} from '../shell/openScreens'

/**
 * Opened before each test, so that a count over a whole table finds the rows of that test alone.
 */
let app: Phone
beforeEach(async () => {
  app = await openPhone()
})

/** A supplier who is owed these sums, as the list of what is owed has them. */
async function owed(...sums: number[]) {
  // A negative sum is a return. Without any sums there is still a supplier and an account, which
  // is all that the test of the disabled account needs.
  const {books} = app
  const traderId = books.save('provider', {mainBean: {name: '锦绣纺织', typeId: 1, bankName: '农业银行'}}).id
  for (const money of sums) books.save('balanceAdjust', {mainBean: {traderId, money}})
  const desk = container.resolve(FinBillDetailStore)
  desk.setTrader({traderId, traderName: '锦绣纺织', traderType: TraderType.provider})
  await desk.fetchData()
  const acctId = books.save('finAccount', {mainBean: {name: '备用金', typeId: 0, acctNo: '1', money: 1000}}).id
  return {desk, traderId, acctId}
}

/**
 * Sorts as text, since no comparison is given: 120.5 comes before 50, and 100 before 30. The
 * expected lists are written in that order.
 */
const restsOf = ({source}: FinBillDetailStore) => source.map(({restMoney}) => restMoney).sort()

test('discounts lower what is paid, and leave nothing behind when they are taken back', async () => {
  const {desk, acctId} = await owed(120.5, 50)
  const store = container.resolve(FinBillBlanceStore)
  await store.open({start: {details: desk.source}} as object)
  // The order of the lines isn't taken for granted. With two bills, `1 - place` is the other one.
  const place = store.lines.findIndex(({restMoney}) => restMoney === 120.5)
  const change = (fields: object) => store.changeLine(place, fields)
  expect([store.payMoney, store.restMoney]).toEqual([170.5, 0])

  // Discounts are changed between beginning and confirming or dropping; dropping brings back what
  // stood there at the beginning.
  store.beginDiscounts()
  change({favorMoney: '20'})
  store.dropDiscounts()
  expect([store.lines[place]?.favorMoney, store.payMoney, store.restMoney]).toEqual(['0', 170.5, 0])

  store.beginDiscounts()
  // A discount equal to the whole 120.5 is refused as well, not just a greater one. The change
  // stays open, so the next value can be confirmed.
  change({favorMoney: '120.5'})
  expect(() => store.confirmDiscounts()).toThrow('优惠金额不能大于等于待收金额')
  change({favorMoney: '20'})
  // What was typed for a bill whose discount stays is not put back.
  store.changeLine(1 - place, {input_money: '5'})
  store.confirmDiscounts()
  // 120.5 less 20 leaves 100.5, and with the 5 typed for the other bill 105.5 is paid.
  expect([store.lines[place]?.input_money, store.payMoney]).toEqual([100.5, 105.5])
  // Nor is what was typed for the same bill, unless it and the discount are more than is open.
  for (const [typed, favorMoney, paid] of [
    ['60', '30', '60'],
    ['100', '30', 90.5],
    ['90.5', '20', 100.5],
  ]) {
    // 60 and 30 fit into 120.5, so 60 stays. 100 and 30 don't, so 90.5 is left. In the last round
    // 90.5 was the whole rest beside the discount of 30 still in force, and with 20 the whole rest
    // is 100.5.
    change({input_money: typed})
    store.beginDiscounts()
    change({favorMoney})
    store.confirmDiscounts()
    expect(store.lines[place]?.input_money).toBe(paid)
  }
  store.changeLine(1 - place, {input_money: '50'})
  // One that was refused leaves nothing behind, either.
  store.beginDiscounts()
  // 121 is more than the bill, and is refused when the one line is checked, before anything is
  // confirmed.
  change({favorMoney: '121'})
  expect(() => store.checkDiscount(place)).toThrow('优惠金额不能大于等于待收金额')
  store.dropDiscounts()
  // The confirmed discount of 20 is back, so 100.5 and 50 are paid.
  expect([store.lines[place]?.favorMoney, store.payMoney]).toEqual(['20', 150.5])

  store.updateItemPropsForKey('acctId', {value: '备用金', paramValue: acctId})
  // The last character is a letter. The amount must be refused as a whole, not read as 12, and the
  // fetch below shows that nothing was booked.
  change({input_money: '12o'})
  await expect(store.save()).rejects.toThrow('输入不合法!')
  await desk.fetchData()
  expect(restsOf(desk)).toEqual([120.5, 50])
  // With the discount of 20 this closes the bill of 120.5; the other is paid in full by its 50.
  change({input_money: '100.5'})
  await store.save()
  await desk.fetchData()
  expect(restsOf(desk)).toEqual([0, 0])
})

test('of bills that somebody else has settled meanwhile only what is left is settled', async () => {
  const {desk, acctId} = await owed(100, 50, 30)
  // Each call makes a settlement of its own over the same list, as two people would have them
  // open.
  const open = async () => {
    const store = container.resolve(FinBillBlanceStore)
    await store.open({start: {details: desk.source}} as object)
    store.updateItemPropsForKey('acctId', {value: '备用金', paramValue: acctId})
    // Finds the line by what is still open on it, so this works only while the sums differ.
    const pay = (of: number, input_money: string) =>
      store.changeLine(
        store.lines.findIndex(({restMoney}) => restMoney === of),
        {input_money},
      )
    return {store, pay}
  }
  // Both are opened before either saves; the second therefore holds figures that the first is
  // about to outdate.
  const [first, second] = [await open(), await open()]
  // The first pays 60 of 100, all of 50 and nothing of 30, which leaves 40, 0 and 30.
  first.pay(100, '60')
  first.pay(30, '0')
  await first.store.save()
  second.pay(30, '10')
  await expect(second.store.save()).rejects.toThrow('别人刚刚动过这些单据')
  // The refusal has renewed the lines: the bill of 50 is gone, 40 is proposed for what is left of
  // 100, and the 10 that was typed has stayed.
  expect(second.store.lines.map(({restMoney, input_money}) => [restMoney, String(input_money)]).sort()).toEqual([
    [30, '10'],
    [40, '40'],
  ])
  await second.store.save()
  await desk.fetchData()
  // The second save pays 40 and 10, so only 20 of the last bill remains.
  expect(restsOf(desk)).toEqual([0, 0, 20])
})

test('a bill that somebody else has made void leaves the settlement', async () => {
  const {desk, acctId} = await owed(100, 50)
  const store = container.resolve(FinBillBlanceStore)
  await store.open({start: {details: desk.source}} as object)
  store.updateItemPropsForKey('acctId', {value: '备用金', paramValue: acctId})
  // Made void after the settlement was opened, so its line is still there when it is saved.
  app.books.setFlag('balanceAdjust', Number(desk.source.find(({restMoney}) => restMoney === 100)?.id), -1)
  await expect(store.save()).rejects.toThrow('作废')
  // Nothing is booked by the refused save; the bill of 50 stays, to be settled by the next press.
  expect(store.lines.map(({restMoney}) => restMoney)).toEqual([50])
  // Nor does one that he has paid.
  const late = container.resolve(FinBillBlanceStore)
  // Opened with the one bill that is left, before the first settlement pays it.
  await late.open({start: {details: store.lines}} as object)
  late.updateItemPropsForKey('acctId', {value: '备用金', paramValue: acctId})
  await store.save()
  await expect(late.save()).rejects.toThrow('别人刚刚动过这些单据，已没有要结算的')
  // With no line left there is nothing that the form could still save, and it no longer counts as
  // changed.
  expect(late.hasChanged).toBe(false)
})

test('结算 shows and takes what it settles, whatever the list was narrowed to', async () => {
  const {desk, traderId, acctId} = await owed(2000, 1000)
  // Opens a new sheet for each payment, so nothing typed for one carries over to the next.
  const pay = async (totalMoney: string, isSettlement: boolean) => {
    const store = container.resolve(PayStore)
    store.setPayment({payables: desk, isSettlement})
    await store.open({})
    // The chosen account comes with its name and number, which the request has to carry as
    // bankName and bankCard.
    store.updateItemPropsForKey('acctId', {value: '备用金', paramValue: acctId, chosen: {name: '备用金', acctNo: '1'}})
    store.updateItemPropsForKey('totalMoney', {value: totalMoney})
    await store.save()
  }
  // 3000 is owed, so 1000 of this is paid ahead.
  await pay('4000', false)
  const {jsonParam} = app.sent.findLast(({apiKey}) => apiKey.endsWith('provider-pay-bill-saveFull'))
  expect(jsonParam.mainBean).toMatchObject({acctId, bankName: '备用金', bankCard: '1'})
  app.books.save('balanceAdjust', {mainBean: {traderId, money: 3000}})
  // The search finds no bill; the covered sums read after it must not be narrowed by it.
  desk.setSearchText('no such bill')
  await desk.fetchData()
  expect(desk.source).toEqual([])
  await desk.readCovered()
  expect(desk.covered.sum).toMatchObject({settlementMoney: 6000, restMoney: 3000})
  // Bills of 6000 less 4000 paid leave 2000 to pay, though 3000 is open on the newest: the 1000
  // paid ahead counts towards it. The balance has the opposite sign.
  expect([desk.vuzavadInfo.aheadMoney, desk.restCovered, desk.vuzavadInfo.balMoney]).toEqual([1000, 2000, -2000])

  // 3000 is what the bill has open, but only 2000 is still to be paid, and a settlement may not
  // take more.
  await expect(pay('3000', true)).rejects.toThrow('未付金额¥2,000')
  await pay('2000', true)
  // The search of the other tab hides no payment.
  desk.setTab('payMoney')
  await desk.fetchData()
  // The newest payment comes first.
  expect(desk.source.map(({totalMoney}) => totalMoney)).toEqual([2000, 4000])
  expect(desk.vuzavadInfo.balMoney).toBe(0)
})

test('a narrowed list settles the bills that it shows, and no older one', async () => {
  const {desk, traderId, acctId} = await owed(100, 50)
  // Searching by its number picks out one of the two bills.
  const billNo = desk.source.find(({restMoney}) => restMoney === 50)?.billNo
  expect(desk.isNarrowed).toBe(false)
  desk.setSearchText(billNo)
  // What is typed and not yet searched for narrows nothing.
  expect(desk.isNarrowed).toBe(false)
  await desk.fetchData()
  expect(desk.isNarrowed).toBe(true)
  // Reads the bills of the search that was made, which here is the one of 50.
  const bills = await desk.readShown()
  expect(bills.map(({restMoney}) => restMoney)).toEqual([50])
  const store = container.resolve(FinBillBlanceStore)
  await store.open({start: {details: bills}} as object)
  store.updateItemPropsForKey('acctId', {value: '备用金', paramValue: acctId})
  await store.save()
  // The search still stands, but its bill is settled and is no longer offered.
  expect(await desk.readShown()).toEqual([])
  desk.setSearchText('')
  await desk.fetchData()
  // The bill of 100 is untouched, although it was entered before the one that was settled.
  expect(restsOf(desk)).toEqual([0, 100])
  // The books keep cents: 5000 is the 50 that was paid. Saving through them takes yuan.
  expect(app.books.where('providerPayBill', {traderId})).toMatchObject([{totalMoney: 5000}])
})

test('bills that are settled one by one use up what their supplier was paid ahead, and name it', async () => {
  const {desk, traderId, acctId} = await owed(100, 50)
  // Paid without naming any bill, so the whole 100 stands ahead.
  app.books.save('providerPayBill', {mainBean: {traderId, acctId, totalMoney: 100}})
  // Refreshes first, so that the settlement sees the newest advance, and returns what it showed
  // before saving, followed by what is ahead afterwards.
  const settle = async (acct?: number) => {
    await desk.refresh()
    const store = container.resolve(FinBillBlanceStore)
    await store.open({start: {details: await desk.readShown()}} as object)
    if (acct) store.updateItemPropsForKey('acctId', {value: '备用金', paramValue: acct})
    // Read before the save, since these are the figures that the user agrees to.
    const shown = [store.usedMoney, store.payMoney, store.restMoney]
    await store.save()
    await desk.refresh()
    return [...shown, desk.vuzavadInfo.aheadMoney]
  }
  // 150 is open and 100 is paid ahead, so 50 has to go out, and that needs an account.
  await expect(settle()).rejects.toThrow('请选择结算账户')
  // 100 used, 50 paid, nothing left open and nothing left ahead.
  expect(await settle(acctId)).toEqual([100, 50, 0, 0])
  // 40 ahead against a new bill of 30: no money goes out, and 10 stays ahead.
  app.books.save('providerPayBill', {mainBean: {traderId, acctId, totalMoney: 40}})
  app.books.save('balanceAdjust', {mainBean: {traderId, money: 30}})
  // No money goes out, and through no account.
  expect(await settle()).toEqual([30, 0, 0, 10])
  expect(restsOf(desk)).toEqual([0, 0, 0])
})

test('returns pay for the bills beside them before what was paid ahead does, and no money is said to come back', async () => {
  const {desk, traderId, acctId} = await owed(100, -30)
  app.books.save('providerPayBill', {mainBean: {traderId, acctId, totalMoney: 80}})
  await desk.refresh()
  const store = container.resolve(FinBillBlanceStore)
  await store.open({start: {details: await desk.readShown()}} as object)
  // The return lowers 100 to 70 first, and the 80 paid ahead has to cover only that.
  expect([store.usedMoney, store.payMoney, store.restMoney]).toEqual([70, 0, 0])
  await store.save()
  await desk.refresh()
  // 80 less 70 leaves 10 ahead, and the return is closed together with the bill.
  expect([restsOf(desk), desk.vuzavadInfo.aheadMoney]).toEqual([[0, 0], 10])

  const client = app.books.save('client', {mainBean: {name: '云裳'}}).id
  // The same sums on the side of a client have to come to the same figures.
  for (const money of [100, -30]) app.books.save('balanceAdjust', {mainBean: {traderId: client, money}})
  app.books.save('advanceReceipt', {mainBean: {clientId: client, money: 80}})
  const list = container.resolve(ReceiveBillStore)
  await list.fetchData()
  const receipt = container.resolve(ReceiveBillBalanceStore)
  await receipt.open({start: {details: list.source}} as object)
  receipt.updateItemPropsForKey('acctId', {value: '备用金', paramValue: acctId})
  expect([receipt.usedMoney, receipt.payMoney]).toEqual([70, 0])
  const {data} = await receipt.save()
  // The account gets what the client has paid for these bills, and no more.
  const moves = app.books.db.all(sql`select cents from money_move where billId = ${data.id} and account = 'cash'`)
  // In cents: 70 of the 80 paid ahead has reached the account, the other 10 not yet.
  expect(moves).toEqual([{cents: 7000}])
})

test('what was paid ahead is asked for before, and needs no account where it is enough', async () => {
  const {desk, traderId, acctId} = await owed(961.1)
  // The sheet takes its figures from the desk, so both reads have to come before it is opened.
  const open = async (isSettlement: boolean) => {
    await desk.refresh()
    await desk.readCovered()
    const store = container.resolve(PayStore)
    store.setPayment({payables: desk, isSettlement})
    await store.open({})
    return store
  }
  const store = await open(false)
  store.updateItemPropsForKey('acctId', {value: '备用金', paramValue: acctId})
  // The discount is set with each call, to nothing if none is given, so one case doesn't leak into
  // the next.
  const surplusOf = (totalMoney: string, favorMoney = '') => {
    store.updateItemPropsForKey('totalMoney', {value: totalMoney})
    store.updateItemPropsForKey('favorMoney', {value: favorMoney})
    return store.surplus
  }
  // The exact sum leaves nothing over; a discount of 1 on top leaves 1; and 961.10 typed without
  // its point leaves 95,148.90 over.
  expect([surplusOf('961.10'), surplusOf('961.10', '1'), surplusOf('96110')]).toEqual([0, 1, 95_148.9])
  // 1000 for a debt of 961.10 puts 38.90 ahead, which the next bill draws on.
  surplusOf('1000')
  await store.save()

  app.books.save('balanceAdjust', {mainBean: {traderId, money: 30}})
  const covered = await open(true)
  // The 38.90 covers the bill of 30, so only the remark is left to fill in: no account, no amount.
  expect([covered.isCovered, covered.mainItems.map(({key}) => key)]).toEqual([true, ['remark']])
  const {data} = await covered.save()
  await desk.refresh()
  // 38.90 less 30 is 8.90.
  expect([desk.vuzavadInfo.aheadMoney, restsOf(desk)]).toEqual([8.9, [0, 0]])
  const detail = container.resolve(PayBillDetailStore)
  await detail.open(data.id)
  // The payment itself moves no money, shows the 30 taken from what was ahead, and has the bill on
  // its line.
  expect([detail.record, detail.lines]).toMatchObject([{totalMoney: 0, aheadMoney: -30}, [{payMoney: 30}]])
  // Where it is not enough an account is asked for.
  app.books.save('balanceAdjust', {mainBean: {traderId, money: 30}})
  const rest = await open(true)
  // 30 less the 8.90 that is left makes 21.10 to pay, so the account is asked for again.
  expect([rest.isCovered, desk.restCovered, !!rest.itemForKey('acctId')]).toEqual([false, 21.1, true])
})

test('purchases and returns that come to nothing together are settled without an account', async () => {
  const {desk} = await owed(100, -100)
  await desk.readCovered()
  const store = container.resolve(PayStore)
  store.setPayment({payables: desk, isSettlement: true})
  await store.open({})
  // Their sum is 0, yet the two bills are open. Whether there is something to settle can't be told
  // from the sum.
  expect([desk.covered.isOpen, store.mainItems.map(({key}) => key)]).toEqual([true, ['remark']])
  await store.save()
  await desk.refresh()
  await desk.readCovered()
  // Once both are closed nothing is open any more, though the sum was 0 before and after.
  expect([desk.covered.isOpen, restsOf(desk)]).toEqual([false, [0, 0]])
})

test('who passes over a return is asked before more is paid than is owed in all', async () => {
  const {desk, traderId, acctId} = await owed(2000)
  // Lies before the days that the desk covers at first, so a return of that day lowers the whole
  // debt but not the covered sum.
  const billTime = DateUtils.transferDaySinceToday(40)
  const takeBack = (money: number) => app.books.save('balanceAdjust', {mainBean: {traderId, money: -money, billTime}})
  takeBack(400)
  await desk.readCovered()
  const store = container.resolve(PayStore)
  store.setPayment({payables: desk, isSettlement: true})
  await store.open({})
  // Sets only the amount; the discount keeps what was typed last, which matters for the later
  // questions.
  const questionFor = (totalMoney: string) => {
    store.updateItemPropsForKey('totalMoney', {value: totalMoney})
    return questionOf(store)
  }
  // 2000 less the return of 400 is 1600, and paying just that passes over nothing.
  expect(questionFor('1600')).toBe('')
  expect(questionFor('2000')).toContain('本次付款¥2,000，总共未付只有¥1,600')
  store.updateItemPropsForKey('favorMoney', {value: '1.5'})
  // 1599 alone would be less than 1600, but with the discount of 1.50 it comes to 1600.50.
  expect(questionFor('1599')).toContain('本次付款¥1,599、优惠¥1.50，总共未付只有¥1,600')

  store.updateItemPropsForKey('acctId', {value: '备用金', paramValue: acctId})
  // The debt falls to 1500 while the sheet is open. The save is refused, and the question then
  // reckons with the new sum.
  takeBack(100)
  await expect(store.save()).rejects.toThrow('账款刚刚有变动')
  expect(questionFor('1599')).toContain('总共未付只有¥1,500')

  // Who takes back a return, and types what he gets above 0, hears of that.
  desk.days.choose(billTime, billTime)
  await desk.readCovered()
  expect(questionFor('2000')).toBe('')
  // Money that comes back is typed as a negative amount; 2000 would be booked as paid out.
  await expect(store.save()).rejects.toThrow('收到的退款请输入负数')
  // Back to today, where only the purchase of 2000 lies.
  desk.days.choose(DateUtils.currentDate(), DateUtils.currentDate())

  // So is who has chosen the bills himself, also those of a client.
  await desk.refresh()
  const chosen = container.resolve(FinBillBlanceStore)
  await chosen.open({start: {details: desk.source}} as object)
  // The chosen bill comes to 2000, but the returns leave only 1500 open in all.
  expect(await chosen.askAbout('支付金额')).toContain('支付金额¥2,000，总共只有¥1,500未结')
  chosen.changeLine(0, {input_money: '1500'})
  expect(await chosen.askAbout('支付金额')).toBe('')
  const late = container.resolve(FinBillBlanceStore)
  // Opened before the other one saves, so it still shows the bill as it was.
  await late.open({start: {details: desk.source}} as object)
  chosen.updateItemPropsForKey('acctId', {value: '备用金', paramValue: acctId})
  await chosen.save()
  // What a colleague has just settled was not passed over.
  expect(await late.askAbout('支付金额')).toBe('')
})

test('once a colleague has paid all, nothing is said of returns, and nothing is left to settle', async () => {
  const {desk, traderId, acctId} = await owed(100)
  await desk.readCovered()
  const store = container.resolve(PayStore)
  store.setPayment({payables: desk, isSettlement: true})
  await store.open({})
  store.updateItemPropsForKey('acctId', {value: '备用金', paramValue: acctId})
  store.updateItemPropsForKey('totalMoney', {value: '100'})
  const [bill] = app.books.where('balanceAdjust', {traderId})
  // Settles the bill by its id and version as they are in the books, past the desk and its sheet.
  const details = [{relBillId: bill?.id, relBillVer: bill?.ver, payMoney: 100}]
  app.books.save('providerPayBill', {mainBean: {traderId, acctId}, details})
  // The first press tells of the change and books nothing. By the second the sheet knows that
  // nothing is open and says that instead.
  await expect(store.save()).rejects.toThrow('账款刚刚有变动')
  expect(whyNothing(desk.covered)).toBe('这些单据已经结清，不用再付款')
  await expect(store.save()).rejects.toThrow('没有需要结算的订单')
})

test('two people enter an advance that one client has paid: the later one is told whose it is', async () => {
  const {books} = app
  const clientId = books.save('client', {mainBean: {name: '云裳'}}).id
  const enter = async (store: PrepaymentStore) => {
    store.updateItemPropsForKey('clientId', {value: '云裳', paramValue: clientId})
    store.updateItemPropsForKey('money', {value: '5000'})
    await store.save()
  }
  const [first, second] = [container.resolve(PrepaymentStore), container.resolve(PrepaymentStore)]
  // Both forms are opened before either is saved, so the second can't have known of the first
  // one's advance.
  for (const store of [first, second]) await store.open()
  await enter(first)
  await expect(enter(second)).rejects.toThrow('录入了云裳的预付款¥5,000。如果不是同一笔，请再点一次保存')
  // The refused save has booked nothing; pressing again below counts as the answer that it is
  // another payment.
  expect(books.where('advanceReceipt', {})).toHaveLength(1)
  // He has paid twice.
  await second.save()
  // Opened afresh after both were booked, the form takes a third advance of the same sum without a
  // warning.
  await first.open()
  await enter(first)
  expect(books.where('advanceReceipt', {})).toHaveLength(3)
})

test('an account that is disabled can still be opened and corrected', async () => {
  const {acctId} = await owed()
  // Disabled before the form opens it. The correction must get through and leave the flag as it
  // is.
  app.books.setFlag('finAccount', acctId, -1)
  const form = container.resolve(BalanceAccountDetailStore)
  await form.open({id: acctId})
  form.updateItemPropsForKey('acctNo', {value: '62'})
  await form.save()
  expect(app.books.find('finAccount', acctId)).toMatchObject({acctNo: '62', flag: -1})
})

test('where a trader’s totals can’t be read, no newer bills stand beside the old ones', async () => {
  const {desk, traderId} = await owed(70)
  app.books.save('balanceAdjust', {mainBean: {traderId, money: 30}})
  // Only the totals fail; the list of bills could still be read, and would then show the new 30
  // beside a total without it.
  app.answers['qz-fact-erp-fin-trader-acct-list'] = {code: -1, msg: '服务器维护中'}
  await desk.refresh()
  // The refresh doesn't throw. It keeps the old bills and marks them as outdated.
  expect([desk.isOutdated, restsOf(desk)]).toEqual([true, [70]])
  // Without the prepared answer the request is served from the books again, and total and bills
  // move on together.
  delete app.answers['qz-fact-erp-fin-trader-acct-list']
  await desk.fetchData()
  expect([desk.vuzavadInfo.balMoney, restsOf(desk)]).toEqual([-100, [30, 70]])
})

test('结算 takes the bills that it shows, also where the list behind it moves on at midnight', async () => {
  const {desk, traderId, acctId} = await owed(70)
  // The oldest day that the desk still shows; one day later it drops out.
  const billTime = DateUtils.transferDaySinceToday(29)
  app.books.save('balanceAdjust', {mainBean: {traderId, money: 100, billTime}})
  await desk.readCovered()
  const store = container.resolve(PayStore)
  store.setPayment({payables: desk, isSettlement: true})
  await store.open({})
  // Only Date is replaced. Timers stay real, so that whatever waits on them goes on.
  vi.useFakeTimers({toFake: ['Date'], now: Date.now() + 24 * 3600_000})
  // Registered at once, so the real clock comes back even if an expectation below fails.
  onTestFinished(() => void vi.useRealTimers())
  await desk.refresh()
  // The list has moved on and lost the older bill, while the covered sum is still 70 and 100.
  expect([restsOf(desk), desk.restCovered]).toEqual([[70], 170])

  store.updateItemPropsForKey('acctId', {value: '备用金', paramValue: acctId})
  store.updateItemPropsForKey('totalMoney', {value: '170'})
  await store.save()
  // The range still starts at the day on which the sheet was opened, not at the one that the new
  // date would give.
  expect(desk.covered.range?.from).toBe(`${billTime} 00:00:00`)
  await desk.refresh()
  expect(desk.vuzavadInfo).toMatchObject({paidMoney: 170, aheadMoney: 0})
})

test('a debt that somebody else has just paid is not paid once more', async () => {
  const {desk, traderId, acctId} = await owed(100)
  // A second desk for the same trader, with its own copy of the figures.
  const other = container.resolve(FinBillDetailStore)
  other.setTrader({traderId, traderName: '锦绣纺织', traderType: TraderType.provider})
  await other.fetchData()
  // Returns the sheet filled in but not saved, so that two can stand open at once.
  async function sheet(payables: FinBillDetailStore, totalMoney: string) {
    const store = container.resolve(PayStore)
    store.setPayment({payables})
    await store.open({})
    store.updateItemPropsForKey('acctId', {value: '备用金', paramValue: acctId})
    store.updateItemPropsForKey('totalMoney', {value: totalMoney})
    return store
  }
  const [first, second] = [await sheet(desk, '90'), await sheet(other, '100')]
  // 90 paid and 10 of discount close the debt of 100.
  first.updateItemPropsForKey('favorMoney', {value: '10'})
  await first.save()
  // The list behind the sheet may have heard of it: the user has not.
  await other.refresh()
  // The sheet compares with what it showed when it was opened, not with the refreshed desk behind
  // it; otherwise this would go through unnoticed.
  await expect(second.save()).rejects.toThrow('账款刚刚有变动：已付¥90，未付¥0')
  expect([app.books.where('providerPayBill', {}).length, restsOf(other)]).toEqual([1, [0]])
  // Whoever has seen it may pay ahead.
  await second.save()
  // Saving doesn't renew the desk, which still has the first payment alone until it is fetched.
  expect(other.vuzavadInfo.paidMoney).toBe(90)
  await other.fetchData()
  // 190 paid and 10 of discount against 100 leave 100 ahead, so the balance is positive.
  expect(other.vuzavadInfo).toMatchObject({tradeMoney: 100, paidMoney: 190, balMoney: 100})
})

test('what a client has paid ahead is used up first, and the rest of it is proposed', async () => {
  const {books} = app
  const traderId = books.save('client', {mainBean: {name: '云裳'}}).id
  for (const money of [300, 100]) books.save('balanceAdjust', {mainBean: {traderId, money}})
  const acctId = books.save('finAccount', {mainBean: {name: '备用金', typeId: 0, acctNo: '1', money: 1000}}).id
  const advance = books.save('advanceReceipt', {mainBean: {clientId: traderId, money: 350}}).id
  const list = container.resolve(ReceiveBillStore)
  const open = async () => {
    await list.fetchData()
    const store = container.resolve(ReceiveBillBalanceStore)
    // Sorted by size so that the bill of 300 is at place 0 and that of 100 at place 1, as the
    // figures below expect.
    const details = [...list.source].sort((a, b) => b.restMoney - a.restMoney)
    await store.open({start: {details}} as object)
    store.updateItemPropsForKey('acctId', {value: '备用金', paramValue: acctId})
    return store
  }
  const store = await open()
  // Amounts are proposed as numbers and typed as strings; Number makes them comparable.
  const figures = ({lines, shares, payMoney, usedMoney, restMoney}: ReceiveBillBalanceStore) => [
    ...[lines.map(({input_money}) => Number(input_money)), shares],
    ...[payMoney, usedMoney, restMoney],
  ]
  // The 350 paid ahead covers 300 and 50 in the order of the lines, which leaves 50 of the second
  // bill to pay.
  expect(figures(store)).toEqual([[0, 50], [300, 50], 50, 350, 0])
  // A discount lowers what is proposed, and no amount that was typed.
  store.beginDiscounts()
  store.changeLine(1, {favorMoney: '10'})
  store.confirmDiscounts()
  // 100 less the discount of 10 and the share of 50 is 40.
  expect(figures(store)).toEqual([[0, 40], [300, 50], 40, 350, 0])
  store.changeLine(1, {input_money: '20'})
  // Only 20 of those 40 is paid now, so 20 stays open.
  expect(figures(store)).toEqual([[0, 20], [300, 50], 20, 350, 20])

  // Somebody else has changed the advance meanwhile: what was typed stays, the rest is proposed anew.
  books.save('advanceReceipt', {mainBean: {id: advance, ver: 1, clientId: traderId, money: 320}})
  // The advance is 30 less than the form shows, so the user has to see the new figures before they
  // are booked.
  await expect(store.save()).rejects.toThrow('请核对后再结算')
  // The second bill's share falls from 50 to 20. The typed 20 stays, so the open rest grows from
  // 20 to 50.
  expect(figures(store)).toEqual([[0, 20], [300, 20], 20, 320, 50])
  await store.save()
  // Just that 50 is left, and nothing is ahead to cover it.
  expect(figures(await open())).toEqual([[50], [0], 50, 0, 0])
  expect(books.where('clientPayBill', {})).toMatchObject([{totalMoney: 2000, favorMoney: 1000}])
})

test('what the settlement of a client’s bills shows is what it books, whatever is open, paid ahead and typed', async () => {
  const {books} = app
  const acctId = books.save('finAccount', {mainBean: {name: '备用金', typeId: 0, acctNo: '1'}}).id
  // Left out, the last argument compares the column with itself and so takes in the rows of all
  // bills. With 0 it takes those that belong to no bill, which is what is still paid ahead.
  const sumOf = (owner: number, account: string, forBill = sql`forBill`) =>
    books.db.get(sql`select ifnull(sum(cents), 0) cents from balance
      where owner = ${owner} and account = ${account} and forBill = ${forBill}`)?.cents / 100
  // Negative sums are returns. A sum of 0 makes no bill, so there may be fewer lines than entries
  // here.
  const bill = fc.record({cents: fc.integer({min: -9999, max: 9999}), percent: fc.constantFrom(100, 100, 60, 0)})
  // Starting at 100 gives the names three digits, so that a search for one client doesn't find
  // another.
  let clients = 100
  await fc.assert(
    fc.asyncProperty(fc.array(bill, {minLength: 1, maxLength: 5}), fc.nat(19_999), async (bills, ahead) => {
      const name = `客户${++clients}`
      const traderId = books.save('client', {mainBean: {name}}).id
      if (ahead) books.save('advanceReceipt', {mainBean: {clientId: traderId, money: ahead / 100}})
      for (const {cents} of bills) if (cents) books.save('balanceAdjust', {mainBean: {traderId, money: cents / 100}})
      const list = container.resolve(ReceiveBillStore)
      list.setSearchText(name)
      await list.fetchData()
      if (!list.source.length) return
      const store = container.resolve(ReceiveBillBalanceStore)
      await store.open({start: {details: list.source}} as object)
      // The percentage goes to whatever line stands at that place, not to the bill drawn with it.
      // 60 percent of 45.67 is cut to 27.40, so no fraction of a cent is typed.
      for (const [place, {percent}] of bills.entries())
        if (percent < 100 && store.lines[place])
          store.changeLine(place, {
            input_money: String(Math.trunc(Number(store.lines[place].restMoney) * percent) / 100),
          })
      // Taken before the save, as these are the promised figures; the rest of the run checks that
      // the books got the same.
      const {payMoney, usedMoney} = store
      // With nothing to pay and nothing to use there is no movement to compare.
      if (!payMoney && !usedMoney) return
      store.updateItemPropsForKey('acctId', {value: '备用金', paramValue: acctId})
      const before = sumOf(acctId, 'cash')
      await store.save()
      // The account gets the new money and the used part of the advance.
      expect(sumOf(acctId, 'cash') - before).toBeCloseTo(payMoney + usedMoney, 2)
      // In all, the client has paid the advance and the new money; using the advance adds nothing
      // to that.
      expect(sumOf(traderId, 'paid')).toBeCloseTo(ahead / 100 + payMoney, 2)
      // What belongs to no bill shrinks by just the part that was used.
      expect(sumOf(traderId, 'paid', sql`0`)).toBeCloseTo(ahead / 100 - usedMoney, 2)
    }),
    {numRuns: 40},
  )
})

test('goods that a client has exchanged are settled without an account', async () => {
  const {books} = app
  const traderId = books.save('client', {mainBean: {name: '云裳'}}).id
  // The two cancel out, so no money moves, but both bills are open and have to be closed.
  for (const money of [88.5, -88.5]) books.save('balanceAdjust', {mainBean: {traderId, money}})
  const list = container.resolve(ReceiveBillStore)
  await list.fetchData()
  const store = container.resolve(ReceiveBillBalanceStore)
  await store.open({start: {details: list.source}} as object)
  // No account has been chosen before this save, and it must not ask for one.
  const {data} = await store.save()
  await list.fetchData()
  expect(list.source).toEqual([])
  const detail = container.resolve(ReceiveBillBalanceDetailStore)
  await detail.open(data.id)
  // Both bills are on the record, and no account is named.
  expect([detail.record?.payName, detail.lines.length]).toEqual([undefined, 2])
})

// Run once for a payment on the balance and once for a settlement of the covered bills; both have
// to notice the void bill.
test.each([false, true])(
  'a debt of which a bill is void by now isn’t paid as it was (结算: %s)',
  async isSettlement => {
    const {desk, traderId, acctId} = await owed(13_417, 22_198)
    await desk.readCovered()
    const store = container.resolve(PayStore)
    store.setPayment({payables: desk, isSettlement})
    await store.open({})
    store.updateItemPropsForKey('acctId', {value: '备用金', paramValue: acctId})
    // The sum of the two bills, 13,417 and 22,198, as the sheet showed it when it was opened.
    store.updateItemPropsForKey('totalMoney', {value: '35615'})
    const {books} = app
    // Looked for in cents, as the books keep it.
    const slip = books.where('balanceAdjust', {}).find(({money}) => money === 1_341_700)
    books.setFlag('balanceAdjust', slip?.id ?? 0, -1)
    await expect(store.save()).rejects.toThrow('账款刚刚有变动：已付¥0，未付¥22,198')
    expect(books.where('providerPayBill', {})).toEqual([])
    // More that is owed stops nobody.
    store.updateItemPropsForKey('totalMoney', {value: '22198'})
    // 22,203 is owed now and 22,198 is paid: a debt that has grown is no reason to refuse, and the
    // 5 stays open.
    books.save('balanceAdjust', {mainBean: {traderId, money: 5}})
    await store.save()
    await desk.refresh()
    expect(restsOf(desk)).toEqual([0, 5])
  },
)

test('a payment whose answer was lost, and which a colleague has made void, is told so and can then be paid anew', async () => {
  const {desk, acctId} = await owed(100)
  const store = container.resolve(PayStore)
  store.setPayment({payables: desk})
  await store.open({})
  store.updateItemPropsForKey('acctId', {value: '备用金', paramValue: acctId})
  store.updateItemPropsForKey('totalMoney', {value: '100'})
  // The payment is in the books, but the sheet hasn't heard of it and can be pressed again.
  await loseAnswer(() => store.save())
  const {books} = app
  const [paid] = books.where('providerPayBill', {})
  books.setFlag('providerPayBill', paid?.id ?? 0, -1)
  // The repeated press is recognised as the same payment, whose bill is void by now. It must
  // neither pass for done nor quietly pay again.
  await expect(store.save()).rejects.toThrow('后来被作废了')
  // After being told, the same sheet pays anew: one void payment and one that counts.
  await store.save()
  expect(books.where('providerPayBill', {}).map(({flag}) => flag)).toEqual([-1, 1])
})

test('what was in an account at first can be corrected until money has gone through it', async () => {
  const {desk, acctId} = await owed(50)
  // Opens a new form each time, so that it shows what the books hold by now.
  const open = async () => {
    const store = container.resolve(BalanceAccountDetailStore)
    await store.open({id: acctId})
    return store
  }
  const store = await open()
  store.updateItemPropsForKey('money', {value: '10000'})
  await store.save()
  const moneyOf = () => app.books.find('finAccount', acctId).money
  // 10,000 yuan, in cents.
  expect(moneyOf()).toBe(1_000_000)
  // Taken out, it is 0.
  const emptied = await open()
  emptied.updateItemPropsForKey('money', {value: ''})
  await emptied.save()
  expect(moneyOf()).toBe(0)

  // Pays the bill of 50 through the account, which is what ends the correcting.
  const settlement = container.resolve(FinBillBlanceStore)
  await settlement.open({start: {details: desk.source}} as object)
  settlement.updateItemPropsForKey('acctId', {value: '备用金', paramValue: acctId})
  await settlement.save()
  // The field is gone from the form, not merely locked.
  expect((await open()).itemForKey('money')).toBeUndefined()
})

test('orders of one client only are settled together', async () => {
  const store = container.resolve(ReceiveBillStore)
  // Has only the fields that ticking looks at, hence the cast.
  const bill = (id: number, traderId: number) =>
    ({id, traderId, qzCaption: {traderId: `客户${traderId}`}}) as (typeof store.source)[number]
  const [a1, a2, b1] = [bill(1, 1), bill(2, 1), bill(3, 2)]
  // Set directly, without a fetch, so the test decides which bills are in the list at each moment.
  store.source = [a1, a2, b1]
  store.setBatchOper(true)
  store.checkItem(a1)
  expect(() => store.checkItem(b1)).toThrow('当前已选择【客户1】')
  // Ticking all is refused as long as the list holds more than one client, even with one of them
  // already chosen.
  await expect(store.checkAll()).rejects.toThrow('不同客户')
  store.checkItem(a2)
  // The first one ticked has left the list; the other still counts.
  store.source = [a2, b1]
  expect(() => store.checkItem(b1)).toThrow('当前已选择【客户1】')
  // What counts is what is ticked and in the list: a1 is ticked but gone, so only a2 is left.
  expect(store.checkedItems.map(({id}) => id)).toEqual([2])
  // Found between two searches: the first client's stay behind.
  store.source = [b1]
  store.checkItem(b1)
  store.source = [a1, a2, b1]
  // Ticking b1 while no bill of the first client was listed has dropped theirs, and they don't
  // come back with the list.
  expect(store.checkedItems).toEqual([b1])
  // A second call for a ticked bill unticks it, which frees the choice of client.
  store.checkItem(b1)
  store.source = [a1, a2]
  await store.checkAll()
  expect(store.checkedItems).toHaveLength(2)
  // With all ticked already, the same call unticks them all.
  await store.checkAll()
  expect(store.checkedItems).toHaveLength(0)
})

test('全选 takes all that a client owes, also what nobody has scrolled to', async () => {
  const traderId = app.books.save('client', {mainBean: {name: '暖衣阁'}}).id
  // Each bill has another amount, so that the sum at the end shows whether one is missing or
  // counted twice.
  for (let money = 1; money <= 27; money++) app.books.save('balanceAdjust', {mainBean: {traderId, money}})
  const store = container.resolve(ReceiveBillStore)
  await store.fetchData()
  store.setBatchOper(true)
  for (const bill of store.source) store.checkItem(bill)
  // All that is loaded is ticked, but the client has more bills than have been loaded.
  expect(store.isCheckedAll).toBe(false)
  await store.checkAll()
  // 1 to 27 add up to 378.
  expect(sum(store.checkedItems.map(({restMoney}) => restMoney))).toBe((27 * 28) / 2)
})

test('the days of a trader’s bills hold: their end tells of an older debt, and leads to it', async () => {
  const {traderId} = await owed(500)
  // Old enough to lie outside the days that the screen shows at first.
  const billTime = DateUtils.transferDaySinceToday(40)
  app.books.save('balanceAdjust', {mainBean: {traderId, money: 70, billTime}})
  openScreens({FinBillDetailScreen}).push('FinBillDetailScreen', {
    vuzavadInfo: {traderId, traderName: '锦绣纺织', traderType: TraderType.provider},
  })
  const further = await screen.findByText(/日起还有没付清的，点此查看$/)
  // The line at the end only tells of the older debt; its amount isn't on the screen yet.
  expect(screen.queryAllByText('¥70')).toHaveLength(0)
  fireEvent.click(further)
  // The bills come by a request, so the click shows them only after a while.
  await waitFor(() => expect(screen.getAllByText('¥70').length).toBeGreaterThan(0))
  expect(screen.getByText(billTime)).toBeTruthy()
  // Nothing older is left unpaid, so the line has gone as well.
  expect(screen.queryByText(/点此查看$/)).toBeNull()
})

test('who owes nothing new still owes what is older', async () => {
  const traderId = app.books.save('client', {mainBean: {name: '暖衣阁'}}).id
  const billTime = DateUtils.transferDaySinceToday(30)
  // The client's only bill, and an old one: a list of recent days alone would leave the client
  // out.
  app.books.save('balanceAdjust', {mainBean: {traderId, money: 60_000, billTime}})
  openScreens({ReceiveBillScreen}).push('ReceiveBillScreen')
  await screen.findByText('暖衣阁')
  // The sum has to stand in more than one place on the screen, not just once.
  expect(screen.getAllByText('¥60,000').length).toBeGreaterThan(1)
})
