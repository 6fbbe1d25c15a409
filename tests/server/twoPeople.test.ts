/*
 * Plays two people who work on the same production plan at once. One opens a form and gets a
 * proposed quantity together with a mark of what was seen; a colleague then changes something, and
 * the first one saves with the old mark. The save must be refused when less would be proposed by
 * now, and must pass when there is still enough. Further tests cover a switch turned off
 * meanwhile, plans and purchases changed by somebody with an outdated version, and a payment sent
 * twice. Each case starts from a factory of its own, so no change leaks into the next.
 */
import {expect, test} from 'vitest'
import type {Row} from '../../server/store/db'
import {today} from '../../server/time'
import {cells, type Life, prepare} from './life'

/** A plan for 80 red ones in M, in production. 124.8 m of cloth go into them: 31.2 kg are to be bought. */
function planned() {
  const life = prepare()
  const {ask, call, id} = life
  const save = (operation: string, jsonParam: Row) => ask(operation, {jsonParam})
  const producePlan = {productId: id('T'), plannedDeliveryDate: today()}
  // Keeps the new id under a name for later lookups by id('P') and hands it back as well.
  const planId = call('P', save('produce-plan-saveFull', {producePlan, products: cells(life, {RM: 80})}))
  ask('produce-plan-makeEffective', {id: planId})
  return {...life, save, planId}
}
type Planned = ReturnType<typeof planned>

/** What was ordered first is another quantity. */
function order(factory: Planned, num: number) {
  const [record] = factory.ask('produce-plan-record-listByPlan', {planId: factory.planId}).rows
  // Sending the record back with the mainBean as it was read changes that order; replenish sends a
  // mainBean without an id and so adds another one.
  const {mainBean, details} = factory.ask('produce-plan-record-getFull', {id: record.id})
  factory.save('produce-plan-record-replenishPlan', {mainBean, details: [{...details[0], num}]})
}
const replenish = (factory: Planned, num: number): number =>
  factory.save('produce-plan-record-replenishPlan', {
    mainBean: {planId: factory.planId},
    details: cells(factory as Life, {RM: num}),
  }).id

function send(factory: Planned, process: string, num: number, seen?: string) {
  const {ask, save, id, planId: producePlanId} = factory
  const work = {producePlanId, processId: id(process)}
  // Asked here just for the id of the plan's product line. The mark in this fresh answer is not
  // used: it would already include the colleague's change, and the outdated one that the caller
  // passes is what the test is about.
  const {processSummary} = ask('process-receive-bill-detail-getShouldOutNumForProcess', work)
  const line = {producePlanProductId: processSummary[0].producePlanProductId, num, price: 1}
  return save('process-out-bill-batchSave', {
    mainBean: {...work, price: 1, deliveryDate: today(), seen},
    details: [{processVuzavadId: id('F'), details: [line]}],
  }).rows[0]
}
const receive = (factory: Planned, process: string, num: number): number =>
  factory.save('process-receive-bill-saveFull', {
    mainBean: {
      producePlanId: factory.planId,
      processId: factory.id(process),
      processVuzavadId: factory.id('F'),
      price: 1,
    },
    details: cells(factory as Life, {RM: num}, {qualityFlag: 1}),
  }).id
const buy = (factory: Planned, num: number, more: Row = {}) => {
  const {save, id} = factory
  // Fields in "more" win over the header. With srcType 1 and a plan's id the order is bought for
  // that plan; without them it is an open order.
  const mainBean = {providerId: id('S'), invId: id('MW'), deliveryDate: today(), ...more}
  return save('fabric-pur-order-saveBill', {mainBean, details: [{fabricId: id('K'), colorId: id('r'), num, price: 20}]})
}

/**
 * The form runs first and may prepare bills of its own. It returns the save without calling it,
 * which leaves room for the colleague in between.
 */
type Case = {
  /** Opens a form; answers how its proposal is saved. */
  form: (factory: Planned) => () => unknown
  /** What a colleague does before that, and whether less is proposed then. */
  meanwhile: Record<string, {does: (factory: Planned) => unknown; isLess: boolean}>
}

const sendRest = (process: string, num: number) => (factory: Planned) => {
  const work = {producePlanId: factory.planId, processId: factory.id(process)}
  const {processSummary, seen} = factory.ask('process-receive-bill-detail-getShouldOutNumForProcess', work)
  // The proposal is checked at once, so a wrong start does not pass for an effect of the
  // colleague's work. With 80 planned and 40 sent to cutting, 40 are left; with 30 back from
  // cutting, 30 can go on to sewing.
  expect(processSummary[0].num).toBe(num)
  return () => send(factory, process, num, seen)
}

const forms: Record<string, Case> = {
  'the rest of a plan goes out': {
    form(factory) {
      send(factory, 'cutting', 40)
      return sendRest('cutting', 40)(factory)
    },
    meanwhile: {
      'less is ordered': {does: factory => order(factory, 40), isLess: true},
      'more is ordered': {does: factory => replenish(factory, 10), isLess: false},
      'some of it goes to somebody else': {does: factory => send(factory, 'cutting', 5), isLess: true},
      'some of it comes back': {does: factory => receive(factory, 'cutting', 30), isLess: false},
    },
  },
  'what came back from cutting goes on to sewing': {
    form(factory) {
      send(factory, 'cutting', 40)
      factory.call('receipt', receive(factory, 'cutting', 30))
      return sendRest('sewing', 30)(factory)
    },
    meanwhile: {
      'it never came': {
        does: ({ask, id}) => ask('process-receive-bill-deleteBill', {id: id('receipt')}),
        isLess: true,
      },
      'more comes back': {does: factory => receive(factory, 'cutting', 10), isLess: false},
    },
  },
  'the cloth that a plan lacks is bought': {
    form(factory) {
      // Kept by name, because a colleague raises this very order later. Its single kilogram brings
      // the lack from 31.2 down to 30.2.
      factory.call('O', buy(factory, 1))
      const {fabrics, fabricsSeen: seen} = factory.ask('produce-plan-getFull', {id: factory.planId, partBit: 4})
      expect(fabrics[0].purchaseLackNum).toBe(30.2)
      return () => buy(factory, 30.2, {srcType: 1, producePlanId: factory.planId, seen})
    },
    meanwhile: {
      'an open order for it is raised': {
        does({ask, save, id}) {
          const {mainBean, details} = ask('fabric-pur-order-getFull', {id: id('O')})
          // The order grows from 1 to 20 kg, so of the 31.2 needed no more than 11.2 would still
          // be lacking.
          save('fabric-pur-order-saveBill', {mainBean, details: [{...details[0], num: 20}]})
        },
        isLess: true,
      },
      'it is bought for the plan': {
        does: factory => buy(factory, 5, {srcType: 1, producePlanId: factory.planId}),
        isLess: true,
      },
      'less is made': {does: factory => order(factory, 60), isLess: true},
      'more is made': {does: factory => replenish(factory, 10), isLess: false},
    },
  },
  'finished garments come into stock': {
    form(factory) {
      const {planId, books, id, save, ask} = factory
      // No garment has been through a process yet; with this switch on, all 80 can still be
      // proposed for stock.
      books.save('parameter', {mainBean: {code: 'process_plan_can_inv_by_unlimited', val: '1'}})
      const {products, productsSeen: seen} = ask('produce-plan-getFull', {id: planId, partBit: 2})
      expect(products[0].stockInNum).toBe(80)
      const details = cells(factory as Life, {RM: 80}, {invId: id('GW'), qualityFlag: 1})
      return () => save('trade-inv-produce-plan-saveFull', {mainBean: {producePlanId: planId, seen}, details})
    },
    meanwhile: {
      'some of them are stocked in': {
        does: factory =>
          factory.save('trade-inv-produce-plan-saveFull', {
            mainBean: {producePlanId: factory.planId},
            details: cells(factory as Life, {RM: 5}, {invId: factory.id('GW'), qualityFlag: 1}),
          }),
        isLess: true,
      },
      'more is ordered': {does: factory => replenish(factory, 10), isLess: false},
    },
  },
}

// Makes one test of each pair of form and change, twelve in all.
test.each(
  Object.entries(forms).flatMap(([name, {form, meanwhile}]) =>
    Object.entries(meanwhile).map(([change, {does, isLess}]) => ({name, change, does, isLess, form})),
  ),
)('$name; meanwhile $change', ({form, does, isLess}) => {
  const factory = planned()
  // The order matters: the form must have read its quantity before the colleague acts, and the
  // save must come after.
  const save = form(factory)
  does(factory)
  if (isLess) expect(save).toThrow('刚刚有变动')
  else save()
})

test('a switch that was turned off while a stock-in was typed is named, and not somebody else’s work', () => {
  const factory = planned()
  const save = forms['finished garments come into stock']?.form(factory)
  const {books} = factory
  const [parameter] = books.where('parameter', {code: 'process_plan_can_inv_by_unlimited'})
  // Opening the form turned the switch on; saving with the id found turns off that same record.
  // The refusal must then name the switch and not speak of a change by others.
  books.save('parameter', {mainBean: {id: parameter?.id, code: parameter?.code, val: '0'}})
  expect(save).toThrow('“未完成工序可直接入库”刚刚关闭了')
})

test('a plan is neither ended nor made void by who has not seen its last order; an ended purchase takes no more', () => {
  const factory = planned()
  const {ask, planId: id, save} = factory
  // Read before the colleague's order, and therefore outdated below. Adding an order and deleting
  // one must each make a version of the plan that was read earlier unusable, although the plan
  // itself was not edited.
  const {ver} = ask('produce-plan-findBill', {id}).rows[0]
  const recordId = replenish(factory, 77)
  expect(() => ask('produce-plan-finish', {id, ver})).toThrow('刚刚有人修改过')
  expect(() => ask('produce-plan-delete', {id, ver})).toThrow('刚刚有人修改过')
  const now = ask('produce-plan-findBill', {id}).rows[0]
  ask('produce-plan-record-delete', {id: recordId})
  expect(() => ask('produce-plan-finish', {id, ver: now.ver})).toThrow('刚刚有人修改过')
  ask('produce-plan-finish', {id, ver: ask('produce-plan-findBill', {id}).rows[0].ver})

  const order = buy(factory, 10)
  ask('fabric-pur-order-terminalBill', order)
  const {mainBean, details} = ask('fabric-pur-order-getFull', {id: order.id})
  // The refused attempt at 12 saves nothing, so the same mainBean still serves for 8. An ended
  // purchase of 10 may shrink but not grow.
  const edit = (num: number) => save('fabric-pur-order-saveBill', {mainBean, details: [{...details[0], num}]})
  expect(() => edit(12)).toThrow('已终结')
  edit(8)
})

test('a save whose answer was lost isn’t called done once a colleague has made its bill void', () => {
  const factory = planned()
  const {ask, id, books} = factory
  // The hashKey marks one attempt to save. Sending it again must give the first answer and add no
  // second payment.
  const pay = (hashKey: string) =>
    ask('fin-provider-pay-bill-saveFull', {
      jsonParam: {mainBean: {hashKey, traderId: id('S'), traderType: 2, acctId: id('A'), totalMoney: 50}},
    })
  const first = pay('lost')
  expect(pay('lost')).toEqual(first)
  ask('fin-provider-pay-bill-deleteBill', {id: first.id})
  expect(() => pay('lost')).toThrow('后来被作废了')
  pay('anew')
  // Two rows prove that the repeats added nothing: the voided payment stays with flag -1, and the
  // one with a new key stands with 1.
  expect(books.where('providerPayBill', {}).map(({flag}) => flag)).toEqual([-1, 1])
})
