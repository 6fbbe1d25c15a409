/*
 * Performs random sequences of purchases, edits, payments and cancellations twice, on the server
 * and on a small model kept in plain numbers, and compares the two after each step. Before looking
 * at the answer's code, each step works out from the model whether the server should accept it,
 * and the model changes only after the server did. So a step that fails or is refused must leave
 * the server's books as they were. The outcomes are counted, to prove at the end that each sort
 * came up.
 */
import fc from 'fast-check'
import {afterAll, beforeAll, expect, test, vi} from 'vitest'
import type {Answer} from '../../server/request/api'
import {type Row, sql} from '../../server/store/db'
import {type Ask, checkSums, failingDisk, purchaseData, type TestFactory, testFactory} from './factory'

/**
 * Fabric and colour are positions in the prepared data, not ids; num and price are whole
 * ten-thousandths, so 15,000 means 1.5.
 */
type Line = {fabric: number; color: number; num: number; price: number}
type Content = {provider: number; warehouse: number; lines: Line[]}
/**
 * ver is the version the server should have by now, raised here by hand. lineIds stand in the
 * order of the lines.
 */
type Bill = Content & {id: number; ver: number; isVoid: boolean; lineIds: number[]}
/**
 * total is the money that moved, in cents, and negative when money comes back. The settled parts
 * may come to more than it, if some was taken from what was paid ahead.
 */
type Payment = {id: number; provider: number; total: number; isVoid: boolean; settled: {bill: Bill; cents: number}[]}

const content = {
  provider: fc.nat(1),
  warehouse: fc.nat(1),
  lines: fc.array(
    fc.record({fabric: fc.nat(2), color: fc.nat(1), num: fc.integer({min: 1, max: 999_999}), price: fc.nat(99_999)}),
    {
      minLength: 1,
      maxLength: 4,
    },
  ),
}
/** The write at which the disk fails, if any. */
const failsAt = fc.option(fc.nat(30), {nil: undefined, freq: 3})
/** Whether the answer gets lost, so that the same is sent again. */
const isLost = fc.boolean()
/**
 * Taken modulo the number of bills or payments there are; with none the index is NaN, nothing is
 * found and the step does nothing.
 */
const chosen = fc.nat(12)
const step = fc.oneof(
  fc.record({type: fc.constant('buy' as const), ...content, isLost, failsAt}),
  fc.record({type: fc.constant('edit' as const), ...content, chosen, isStale: fc.boolean(), failsAt}),
  fc.record({type: fc.constant('void' as const), chosen, failsAt}),
  fc.record({
    type: fc.constant('settle' as const),
    chosen,
    percent: fc.nat(130),
    /** So much of what is then open comes out of what was paid ahead. */
    aheadPercent: fc.constantFrom(0, 0, 50, 100, 130),
    isStale: fc.boolean(),
    failsAt,
  }),
  fc.record({type: fc.constant('pay' as const), provider: fc.nat(1), cents: fc.nat(9_999_999), isLost, failsAt}),
  fc.record({type: fc.constant('voidPayment' as const), chosen, failsAt}),
)

// Failures are injected: their reports would only fill the screen.
beforeAll(() => void vi.spyOn(console, 'error').mockImplementation(() => {}))
afterAll(() => void vi.restoreAllMocks())

/**
 * Two factors in ten-thousandths give hundred-millionths, so a million of them make a cent, and
 * half a million added first rounds halves up. 1.5 at 3.33 is 15,000 × 33,300 = 499,500,000; with
 * the half 500,000,000, which makes 500 cents for 4.995.
 */
const amountOf = ({num, price}: Line) => Number((BigInt(num) * BigInt(price) + 500_000n) / 1_000_000n)
/**
 * Each line is rounded before the sum; rounding the sum instead could differ by some cents.
 */
const totalOf = (bill: Content) => bill.lines.reduce((sum, line) => sum + amountOf(line), 0)

/**
 * Above zero it was paid ahead; below zero the payment used up earlier money: 600 paid and 800
 * settled gives −200.
 */
const surplusOf = ({total, settled}: Payment) => total - settled.reduce((sum, part) => sum + part.cents, 0)

/** The same books once more, in plain sums over valid bills. */
class Model {
  bills: Bill[] = []
  payments: Payment[] = []
  keys = 0

  /**
   * Bills are compared as objects, so an edit has to change the bill in place; a copy would lose
   * its payments.
   */
  settledOn = (bill: Bill) =>
    this.payments
      .filter(payment => !payment.isVoid)
      .flatMap(payment => payment.settled)
      .reduce((sum, part) => sum + (part.bill === bill ? part.cents : 0), 0)

  /** What a supplier was paid for no bill yet. */
  ahead = (provider: number) =>
    this.payments
      .filter(payment => !payment.isVoid && payment.provider === provider)
      .reduce((sum, payment) => sum + surplusOf(payment), 0)

  /**
   * Falls below zero when paid bills were edited to less than was paid for them.
   */
  open = (provider: number) =>
    this.bills
      .filter(bill => !bill.isVoid && bill.provider === provider)
      .reduce((sum, bill) => sum + totalOf(bill) - this.settledOn(bill), 0)

  /**
   * Asks for a valid payment that names the bill, not for a sum: paid 100 and 100 given back still
   * counts.
   */
  isPaid = (bill: Bill) =>
    this.payments.some(payment => !payment.isVoid && payment.settled.some(part => part.bill === bill))

  stock() {
    const stock = new Map<string, number>()
    for (const bill of this.bills)
      for (const {fabric, color, num} of bill.isVoid ? [] : bill.lines) {
        const key = `${fabric}/${color}/${bill.warehouse}`
        stock.set(key, (stock.get(key) ?? 0) + num)
      }
    return stock
  }
  /**
   * The same as open less ahead: with 300 bought, 100 settled and 50 paid ahead it is 300 − 150,
   * and also 200 − 50.
   */
  debt = (provider: number) =>
    this.bills.reduce((sum, bill) => sum + (bill.isVoid || bill.provider !== provider ? 0 : totalOf(bill)), 0) -
    this.payments.reduce((sum, pay) => sum + (pay.isVoid || pay.provider !== provider ? 0 : pay.total), 0)
}

test('what is bought and paid agrees, whatever is edited, settled, made void, repeated or fails', () => {
  const met = new Map<string, number>()
  // Sixty sequences of up to 25 steps, each on new books. The size lets them reach that length;
  // fast-check would otherwise keep them shorter.
  fc.assert(
    fc.property(fc.array(step, {maxLength: 25, size: 'max'}), sequence => {
      const factory = testFactory()
      const data = purchaseData(factory)
      const model = new Model()
      const ask = failingDisk(factory)
      for (const step of sequence) {
        const outcome = perform(step, model, data, ask)
        met.set(outcome, (met.get(outcome) ?? 0) + 1)
        checkSums(factory.db)
        checkModel(factory, model, data)
      }
      factory.db.close()
    }),
    {numRuns: 60},
  )
  // Each road was taken, so none of the checks above was idle.
  expect([...met.keys()].sort()).toEqual(['done', 'failed', 'nothing', 'refused', 'repeated', 'stale'].sort())
})

type Step = typeof step extends fc.Arbitrary<infer S> ? S : never
type Data = ReturnType<typeof purchaseData>

/**
 * No answer means that the disk failed: the step returns before it touches the model, and the
 * comparison that follows shows whether the server kept anything of it.
 */
function perform(step: Step, model: Model, data: Data, ask: Ask): string {
  // Lines get the ids by position: those beyond the known ids go without one, as new lines. num is
  // sent as text and price as a number.
  const wire = (bill: Content, head: Row, ids: number[] = []) => ({
    jsonParam: {
      mainBean: {providerId: data.providers[bill.provider], invId: data.warehouses[bill.warehouse], ...head},
      details: bill.lines.map(({fabric, color, num, price}, i) => ({
        ...(ids[i] && {id: ids[i]}),
        fabricId: data.fabrics[fabric],
        colorId: data.colors[color],
        num: String(num / 10_000),
        price: price / 10_000,
      })),
    },
  })
  const lineIds = (id: number) => ask('fabric-pur-bill-getFull', {id})?.data.details.map((line: Row) => line.id)
  const bill = 'chosen' in step ? model.bills[step.chosen % model.bills.length] : undefined
  // New for each step but the same when a step is sent again, so a repeat can be told from a
  // second bill or payment.
  const hashKey = `key${model.keys++}`

  if (step.type === 'buy') {
    const save = () => ask('fabric-pur-bill-saveBill', wire(step, {hashKey}), step.failsAt)
    const answer = save()
    if (!answer) return 'failed'
    expect(answer.code).toBe(0)
    if (step.isLost) expect(save()?.data).toEqual(answer.data)
    model.bills.push({...step, ...answer.data, isVoid: false, lineIds: lineIds(answer.data.id)})
    return step.isLost ? 'repeated' : 'done'
  }

  if (step.type === 'pay') {
    const {provider, cents} = step
    const head = {
      traderId: data.providers[provider],
      acctId: data.accounts[0],
      totalMoney: String(cents / 100),
      hashKey,
    }
    // Both are read before the payment enters the model, for the expectations below compare with
    // the state it met.
    const [open, ahead] = [model.open(provider), model.ahead(provider)]
    const save = () => ask('fin-provider-pay-bill-saveFull', {jsonParam: {mainBean: head}}, step.failsAt)
    const answer = save()
    if (!answer) return 'failed'
    expect(answer.code).toBe(cents ? 0 : -1)
    if (!cents) return 'refused'
    if (step.isLost) expect(save()?.data).toEqual(answer.data)
    // The server chooses which bills the payment settles. The model takes over its choice and then
    // checks only the sums.
    const {details} = (ask('fin-provider-pay-bill-getFull', {id: answer.data.id}) as Answer).data
    const settled = details.map(({relBillId, payMoney}: Row) => {
      const bill = model.bills.find(bill => bill.id === relBillId) as Bill
      bill.ver++
      // Rounded because the product may miss the whole cent: 0.29 * 100 is 28.999999999999996.
      return {bill, cents: Math.round(payMoney * 100)}
    })
    model.payments.push({id: answer.data.id, provider, total: cents, isVoid: false, settled})
    // What was paid ahead goes first; then the sum is used up on open bills before any of it is paid ahead.
    // What is owed back in all waits until it is asked for.
    expect(model.ahead(provider)).toBe(Math.max(cents + ahead - Math.max(open, 0), 0))
    // With 500 open and 100 ahead, paying 300 leaves 500 − 300 − 100 = 100 open and none ahead;
    // paying 600 leaves 0 open and 200 ahead. An open sum of −50 stays −50, being less than the 0
    // beside it.
    expect(model.open(provider)).toBe(Math.min(open, Math.max(open - cents - ahead, 0)))
    return 'done'
  }

  if (step.type === 'voidPayment') {
    const payment = model.payments[step.chosen % model.payments.length]
    if (!payment) return 'nothing'
    const answer = ask('fin-provider-pay-bill-deleteBill', {id: payment.id}, step.failsAt)
    if (!answer) return 'failed'
    // What it has paid ahead may have been used since, and what it has paid too much given back.
    const isThere = payment.settled.every(({bill, cents}) => model.settledOn(bill) >= cents)
    // Likewise for money paid ahead: of 100 ahead, 30 used since leaves 70, too little to withdraw
    // the 100.
    const isRight = !payment.isVoid && isThere && model.ahead(payment.provider) >= surplusOf(payment)
    expect(answer.code).toBe(isRight ? 0 : -1)
    if (!isRight) return 'refused'
    payment.isVoid = true
    for (const {bill} of payment.settled) bill.ver++
    return 'done'
  }

  if (!bill) return 'nothing'
  const ver = bill.ver - ('isStale' in step && step.isStale ? 1 : 0)

  if (step.type === 'settle') {
    const rest = totalOf(bill) - model.settledOn(bill)
    const cents = Math.round((rest * step.percent) / 100)
    const mainBean = {traderId: data.providers[bill.provider], acctId: data.accounts[0]}
    const details = [{relBillId: bill.id, relBillVer: ver, payMoney: cents / 100, favorMoney: '0'}]
    // A share of what the new money leaves open. With a rest of 1000, 60 percent and then 50,
    // cents are 600 and used is 200.
    const used = Math.round((Math.max(rest - cents, 0) * step.aheadPercent) / 100)
    const jsonParam = {mainBean, details, ...(step.aheadPercent && {aheadMoney: used / 100})}
    const answer = ask('fin-provider-pay-bill-saveFull', {jsonParam}, step.failsAt)
    if (!answer) return 'failed'
    const isThere = used <= model.ahead(bill.provider)
    // What was paid too much comes back.
    const isWithin = rest < 0 ? cents < 0 && cents >= rest : cents + used > 0 && cents + used <= rest
    const isRight = !step.isStale && !bill.isVoid && isThere && isWithin
    expect(answer.code).toBe(isRight ? 0 : -1)
    if (!isRight) return answer.msgId === 'stale' ? 'stale' : 'refused'
    bill.ver++
    const settled = [{bill, cents: cents + used}]
    // Only the new money is the total; the used part makes the payment's surplus negative and so
    // lowers what is ahead.
    model.payments.push({id: answer.data.id, provider: bill.provider, total: cents, isVoid: false, settled})
    return 'done'
  }

  if (step.type === 'void') {
    // No version is sent here, so cancelling has no stale case.
    const answer = ask('fabric-pur-bill-deleteBill', {id: bill.id}, step.failsAt)
    if (!answer) return 'failed'
    const isRight = !bill.isVoid && !model.isPaid(bill)
    expect(answer.code).toBe(isRight ? 0 : -1)
    if (!isRight) return 'refused'
    Object.assign(bill, {isVoid: true, ver: bill.ver + 1})
    return 'done'
  }

  const sent = wire(step, {id: bill.id, ver}, bill.lineIds)
  const answer = ask('fabric-pur-bill-saveBill', sent, step.failsAt)
  if (!answer) return 'failed'
  // It may come to less than was paid, but who was paid stays.
  const fits = !model.isPaid(bill) || step.provider === bill.provider
  const isRight = !step.isStale && !bill.isVoid && fits
  expect(answer.code).toBe(isRight ? 0 : -1)
  if (!isRight) return answer.msgId === 'stale' ? 'stale' : 'refused'
  const before = bill.lineIds
  const {provider, warehouse, lines} = step
  // Changed in place, since payments hold on to this very object.
  Object.assign(bill, {provider, warehouse, lines, ver: answer.data.ver, lineIds: lineIds(bill.id)})
  // Lines that existed before and after keep their ids: going from three lines to two, the first
  // two ids must be the same.
  const kept = Math.min(before.length, lines.length)
  expect(bill.lineIds.slice(0, kept)).toEqual(before.slice(0, kept))
  return 'done'
}

function checkModel({db}: TestFactory, model: Model, {providers, warehouses, fabrics, colors, accounts}: Data) {
  const stock = model.stock()
  for (const {matId, spec1, holder, num} of db.all(sql`select * from stock`)) {
    const key = `${fabrics.indexOf(matId)}/${colors.indexOf(spec1)}/${warehouses.indexOf(holder)}`
    // A row may remain with nothing left in it, which the model doesn't know, hence the 0.
    expect(num).toBe(stock.get(key) ?? 0)
  }
  // Goods traded count up and all other entries down, so for a supplier the sum is what is still
  // owed to him.
  const sumOf = (owner = 0) =>
    db.get(sql`select ifnull(sum(iif(account = 'traded', cents, -cents)), 0) cents from balance where owner = ${owner}`)
      ?.cents
  for (const [i, provider] of providers.entries()) expect(sumOf(provider)).toBe(model.debt(i))
  const paid = model.payments.reduce((sum, payment) => sum + (payment.isVoid ? 0 : payment.total), 0)
  // Money entries count down in that sum, so the sign is turned to get what the account holds:
  // 100,000 cents at the start, less what was paid.
  expect(-sumOf(accounts[0])).toBe(100_000 - paid)
  for (const bill of model.bills) {
    const row = db.get(sql`select ver, flag from bill where id = ${bill.id}`)
    // An exact version shows that no step raised it twice and that a failed or refused one left it
    // alone.
    expect({...row}).toEqual({ver: bill.ver, flag: bill.isVoid ? -1 : 1})
  }
}
