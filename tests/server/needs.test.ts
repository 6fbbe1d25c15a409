/*
 * Plays through buying, issuing and making for one material at a time, and checks what the server
 * proposes to buy and to issue. `workshop` builds the factory, and its `material` returns short
 * actions bound to a new material and a style that takes only this. The tests call them in an
 * order that matters, as plans compete for the same stock. The last test draws the actions at
 * random through `follow`, which keeps its own tallies beside the books and returns whatever
 * disagrees.
 */
import {expect, test} from 'vitest'
import {DictCodes, ServerBillType} from '@/core/enums'
import type {Material} from '../../server/fixed/goods'
import {post} from '../../server/ledger/post'
import type {Row} from '../../server/store/db'
import {newId} from '../../server/store/write'
import {today} from '../../server/time'
import {testFactory} from './factory'

/**
 * `perPiece` is in the unit of use and `rate` tells how many of these one purchase unit has. An
 * empty `boughtIn` means that it is bought in the unit in which it is used.
 */
const usual = {perPiece: 1, loss: 0, unit: '米', boughtIn: '', rate: 1}

/** Plans for one cloth or accessory in one colour, each for a style of its own, and what people do with it. */
function workshop() {
  const factory = testFactory()
  const {ask, books, db, owner} = factory
  // An entry that exists is used again, because `material` asks for the same units on each call
  // and the factory may have some from the start.
  const entry = (typeId: string, codeName: string) =>
    books.where('dict', {typeId, codeName})[0]?.id ?? books.save('dict', {mainBean: {typeId, codeName}}).id
  for (const code of ['enable_fabric_pur_in_unit_conversion', 'enable_accessories_pur_in_unit_conversion'] as const)
    books.save('parameter', {mainBean: {code, val: '1'}})
  const [red, M] = [entry('601', '大红'), entry('605', '中码')]
  const [colorId, spec1Id, spec2Id] = [
    entry('13002', 'r'),
    entry(DictCodes.AccessoriesSpec, '15mm'),
    entry(DictCodes.AccessoriesColor, '黑'),
  ]
  const sewing = books.save('process', {mainBean: {name: '车缝', consumerMatTypeBit: 3}}).id
  const processesFlowId = books.save('processFlow', {mainBean: {name: '全流程'}, details: [{processId: sewing}]}).id
  const supplier = books.save('provider', {mainBean: {name: 'S', typeId: 1}}).id
  const house = books.save('processingFactory', {mainBean: {name: 'W', typeId: 2}}).id
  const warehouses = {
    fabric: books.save('inventory', {mainBean: {name: '面料仓', typeId: 1}}).id,
    accessories: books.save('inventory', {mainBean: {name: '辅料仓', typeId: 2}}).id,
  }
  let count = 0

  return {
    ...factory,
    material(material: Material, {perPiece, loss, unit, boughtIn, rate} = usual) {
      const isFabric = material === 'fabric'
      // Code and name come from a running number, so any number of materials and styles can stand
      // side by side in one workshop.
      const number = `${++count}`
      const names = {code: number, name: number, stockConversionRate: rate}
      const spec = isFabric ? {colorId} : {spec1Id, spec2Id}
      const details = [spec]
      const matId = isFabric
        ? books.save('fabric', {
            mainBean: {...names, typeId: 1, numUnit: entry(DictCodes.FabricUnit, boughtIn || unit)},
            details,
          }).id
        : books.save('accessories', {
            mainBean: {
              ...names,
              spec1Ids: spec1Id,
              spec2Ids: spec2Id,
              numUnitIds: entry(DictCodes.AccessoriesUnit, unit),
              purchaseNumUnitId: entry(DictCodes.AccessoriesUnit, boughtIn || unit),
            },
            details,
          }).id
      // The key is `fabricId` or `accessoriesId`, as the kind requires. Usage lines, orders,
      // receipts and issues all spread this object, so they speak of the same SKU.
      const goods = {[`${material}Id`]: matId, ...spec}
      const list = isFabric ? 'fabrics' : 'accessories'
      const style = ask('mat-product-saveFull', {
        jsonParam: {
          product: {code: number, name: number, spec1Ids: red, spec2Ids: M, processesFlowId},
          [list]: [{...goods, productSpec1Id: red, dosage: perPiece, attrition: loss}],
        },
      }).id
      const [invId, providerId] = [warehouses[material], supplier]
      const cell = (num: number) => [{spec1Id: red, spec2Id: M, num}]
      // The style takes a single material, so the first line of the list is the whole need of the
      // plan.
      const need = (id: number): Row => ask('produce-plan-getFull', {id, partBit: isFabric ? 4 : 8})[list][0]
      // One body serves three movements: 0 issues, 1 tops up and 2 gives back. Only the last goes
      // to the refund operation, and there too the quantity is sent as a positive number.
      const taking =
        (invInoutType: number) =>
        (producePlanId: number, num: number, more: Row = {}) =>
          ask(`${material}-taken-bill-${invInoutType === 2 ? 'refund-' : ''}saveFull`, {
            jsonParam: {
              mainBean: {
                producePlanId,
                invId,
                providerId: house,
                srcType: '1',
                invInoutType: String(invInoutType),
                ...more,
              },
              details: [{...goods, num}],
            },
          })
      const bring = (originalNum: number, header: Row, more: Row = {}) => {
        // A receipt has both quantities: 10 kg at a rate of 3.7 are booked as 37 m. Rounding to
        // two places takes off what floating point leaves behind.
        const num = Math.round(originalNum * rate * 100) / 100
        const line = {...goods, ...more, originalNum, num, stockConversionRate: rate, price: 1}
        const jsonParam = {mainBean: {providerId, invId, ...header}, details: [line]}
        return ask(`${material}-pur-bill-saveBill`, {jsonParam}).id as number
      }
      return {
        need,
        // A plan is made effective at once, so the tests never deal with a draft.
        plan(num: number): number {
          const producePlan = {productId: style, plannedDeliveryDate: today(9)}
          const {id} = ask('produce-plan-saveFull', {jsonParam: {producePlan, products: cell(num)}})
          ask('produce-plan-makeEffective', {id})
          return id
        },
        add: (planId: number, num: number) =>
          ask('produce-plan-record-replenishPlan', {jsonParam: {mainBean: {planId}, details: cell(num)}}),
        /** For a plan, or for none. */
        order: (num: number, producePlanId?: number): number =>
          ask(`${material}-pur-order-saveBill`, {
            jsonParam: {
              mainBean: {providerId, invId, srcType: producePlanId ? '1' : '0', producePlanId},
              details: [{...goods, num, price: 1}],
            },
          }).id,
        /** What is still to come of it, in the purchase unit. */
        open: (orderId: number): number => ask(`${material}-pur-order-getFull`, {id: orderId}).details[0].diffNum,
        end: (id: number) => ask(`${material}-pur-order-terminalBill`, {id}),
        // The order is read first, for its version, the id of its line and what is still to come.
        // Without a quantity all of the rest is received.
        receive(orderId: number, originalNum?: number): number {
          const {mainBean, details} = ask(`${material}-pur-order-getFull`, {id: orderId})
          const [{id: relBillDetId, diffNum}] = details
          const order = {srcType: '2', relBillId: orderId, relBillVer: mainBean.ver}
          return bring(originalNum ?? diffNum, order, {relBillDetId})
        },
        voidReceipt: (id: number) => ask(`${material}-pur-bill-deleteBill`, {id}),
        // Goods that go back are a receipt with a negative quantity that refers to no order.
        sendBack: (num: number) => bring(-num, {srcType: '0'}),
        count: (expectInvNum: number) =>
          ask('inv-adjust-saveFull', {
            jsonParam: {
              mainBean: {matType: isFabric ? 1 : 2, invId},
              details: [{matId, spec1Id: isFabric ? colorId : spec1Id, spec2Id: isFabric ? 0 : spec2Id, expectInvNum}],
            },
          }),
        issue: taking(0),
        topUp: taking(1),
        giveBack: taking(2),
        /** As cutting records and receipts book it. */
        make: (forBill: number, num: number, step: 'cut' | 'received' = isFabric ? 'cut' : 'received') =>
          post(
            db,
            {
              id: newId(db),
              factoryId: owner.factoryId,
              type: ServerBillType.BILL_TYPE_PROCESS_OUT_BILL,
              time: today(),
            },
            {
              progress: [
                {
                  forBill,
                  step,
                  ...(step === 'received' && {part: sewing, holder: house}),
                  spec1: red,
                  spec2: M,
                  num: num * 1e4,
                },
              ],
            },
            String,
          ),
      }
    },
  }
}

test('what was bought for a plan is its own, and the rest goes to whoever needed it first', () => {
  const {plan, need, order, receive, voidReceipt, add} = workshop().material('fabric')
  receive(order(100))
  const plans = [100, 100, 100].map(plan)
  // For each plan this is what it may take from stock, and after the slash what still has to be
  // bought for it.
  const figures = () => plans.map(id => [need(id).freeNum, need(id).purchaseLackNum].join('/'))
  const seen = [figures()]
  const own = order(100, plans[2])
  const receipt = receive(own)
  seen.push(figures())
  // What is in stock then came for nobody.
  voidReceipt(receipt)
  seen.push(figures())
  receive(own)
  // This order is for no plan and isn't received, so it adds nothing to what can be taken. It does
  // cover the second plan, whose lack falls from 100 to 0.
  order(100)
  seen.push(figures())
  add(plans[0] as number, 50)
  seen.push(figures())
  // In the last row the first plan needs 150 and has gone to the back. The 100 in stock now serve
  // the second, the open order covers 100 of the first, and 50 are left to buy. The third keeps
  // its own 100 throughout, in stock or on order.
  expect(seen).toEqual([
    ['100/0', '0/100', '0/100'],
    ['100/0', '0/100', '100/0'],
    ['100/0', '0/100', '0/0'],
    ['100/0', '0/0', '100/0'],
    ['0/50', '100/0', '100/0'],
  ])
})

test('a plan keeps its place for cloth when a size is put right or a slip is taken back, not when it gets more', () => {
  const {ask, books, material} = workshop()
  const {plan, need, add, order, receive} = material('fabric')
  receive(order(100))
  const [first, second] = [plan(100), plan(100)]
  const [{id: L} = {id: 0}] = [books.save('dict', {mainBean: {typeId: '605', codeName: '大码'}})]
  const {productId} = books.find('producePlan', first)
  // The style needs a second size before pieces of the plan can be moved to it.
  books.change('style', productId, {spec2Ids: `${books.find('style', productId).spec2Ids},${L}`})
  // Changes the plan's own first record, with the id and version just read, and adds no new one.
  // The first number goes to the size it had, the second to the new size.
  const edit = (...nums: number[]) => {
    const {mainBean, details} = ask('produce-plan-record-getFull', {
      id: books.where('planRecord', {planId: first})[0]?.id,
    })
    const {id, ver, planId} = mainBean
    const {spec1Id, spec2Id} = details[0]
    const lines = nums.map((num, i) => ({spec1Id, spec2Id: i ? L : spec2Id, num}))
    ask('produce-plan-record-replenishPlan', {jsonParam: {mainBean: {id, ver, planId}, details: lines}})
  }
  const free = () => [first, second].map(id => need(id).freeNum).join('/')
  edit(80, 20)
  const slip = add(first, 50).id
  const seen = [free()]
  ask('produce-plan-record-delete', {id: slip})
  seen.push(free())
  edit(70, 20)
  seen.push(free())
  edit(80, 20)
  seen.push(free())
  // The slip of 50 puts the first plan behind the second, and deleting it brings the place back.
  // With 90 pieces it leaves 10 for the other. Going from 90 to 100 again counts as getting more,
  // so the place is lost.
  expect(seen).toEqual(['0/100', '100/0', '100/10', '0/100'])
})

test('what came for plans and went back, or lacks at a count, is bought again: those before keep theirs', () => {
  const {plan, need, order, receive, sendBack, count, end} = workshop().material('fabric')
  const plans = [100, 80, 50].map(plan)
  const toBuy = () => plans.map(id => need(id).purchaseLackNum)
  for (const [i, id] of plans.entries()) receive(order([100, 80, 50][i] ?? 0, id))
  const seen = [toBuy()]
  sendBack(60)
  seen.push(toBuy())
  count(131)
  seen.push(toBuy())
  // An order that is ended before anything came brings nothing, so the 49 must be proposed again.
  end(order(49, plans[1]))
  seen.push(toBuy())
  // Of 230 bought, 170 are left after 60 went back: 100 for the first, 70 for the second and none
  // for the third. With the 131 counted the second has 31 and lacks 49. The first plan is never
  // touched.
  expect(seen).toEqual([
    [0, 0, 0],
    [0, 10, 50],
    [0, 49, 50],
    [0, 49, 50],
  ])
})

test('what is still to issue: for the pieces not yet made, less what lies ready for them', () => {
  const {ask, material} = workshop()
  const buttons = material('accessories', {...usual, perPiece: 5, unit: '个'})
  const shirts = buttons.plan(100)
  buttons.receive(buttons.order(1000))
  const rest = () => buttons.need(shirts).restNum
  expect(rest()).toBe(500)
  buttons.issue(shirts, 300)
  buttons.make(shirts, 60)
  // The 60 shirts have used up the 300 issued, so the other 40 need 5 each.
  expect(rest()).toBe(200)
  // 110 were cut: by that rule 50 shirts are still to get theirs.
  buttons.make(shirts, 110, 'cut')
  const prepared = (accessoriesTakenStrategy: number) =>
    ask('produce-plan-prepareAccessoriesTakenData', {producePlanId: shirts, accessoriesTakenStrategy}).accessories[0]
  // The first rule goes by the plan, 40 shirts still to make, and gives 200. The second goes by
  // what was cut, 110 less 60, and gives 250.
  expect([1, 2].map(rule => prepared(rule).restNum)).toEqual([200, 250])

  const cloth = material('fabric')
  cloth.receive(cloth.order(1000))
  const [first, second] = [cloth.plan(100), cloth.plan(100)]
  const figures = () => [first, second].map(id => cloth.need(id).restNum)
  cloth.make(first, 50, 'cut')
  expect(figures()).toEqual([100, 100])
  // What was cut before any was issued has used none of it.
  cloth.issue(first, 30)
  cloth.issue(second, 60)
  cloth.make(second, 50, 'cut')
  cloth.topUp(second, 5)
  // The first has 30 of its 100. The second has 10 left of 60 after cutting 50 and needs 40 more
  // for the other 50. The 5 topped up replace something spoilt and don't lower this.
  expect(figures()).toEqual([70, 40])
  // What comes back first is what was topped up.
  cloth.giveBack(second, 5)
  expect(figures()).toEqual([70, 40])
  cloth.issue(second, 40)
  cloth.make(second, 50, 'cut')
  cloth.giveBack(second, 3)
  // All 100 pieces are cut, so the 3 that came back were left over and aren't proposed again.
  expect(figures()).toEqual([70, 0])
  // Who has brought back what was left over isn't asked to take it again.
  cloth.add(second, 10)
  const before = figures()
  cloth.issue(second, 10)
  expect([before, figures()]).toEqual([
    [70, 10],
    [70, 0],
  ])
  // Nor is who enters only after the cutting what was issued for it.
  const late = cloth.plan(100)
  cloth.make(late, 100, 'cut')
  cloth.issue(late, 100)
  cloth.giveBack(late, 3)
  expect(cloth.need(late).restNum).toBe(0)
})

/** Numbers that look random, and are the same for each seed. */
function dice(seed: number) {
  // The seed is raised by one because 0 would give a first state of 0.
  let state = Math.imul(seed + 1, 0x9e3779b1)
  return (sides: number) => {
    // `Math.imul` multiplies within 32 bits, and `>>> 0` makes the result unsigned. Without it a
    // negative state would give negative rolls.
    state = (Math.imul(state, 1664525) + 1013904223) >>> 0
    // Gives a whole number from 0 to `sides` - 1. Dividing uses the upper bits of the state, as
    // the lowest ones of such a generator repeat after a few steps.
    return Math.floor((state / 2 ** 32) * sides)
  }
}

/** `least` is the smallest quantity in which it is bought. */
const kinds = [
  {kind: 'fabric', least: 0.01, ...usual},
  {kind: 'fabric', least: 0.01, perPiece: 1.37, loss: 0.04, unit: '米', boughtIn: '千克', rate: 3.7},
  {kind: 'accessories', least: 1, perPiece: 5, loss: 0.02, unit: '个', boughtIn: '包', rate: 144},
  {kind: 'accessories', least: 0.01, perPiece: 0.35, loss: 0.03, unit: '米', boughtIn: '米', rate: 1},
] as const

/**
 * A factory in which nobody thinks for himself: what is proposed is bought and issued. Meanwhile plans grow, orders end before
 * all has come, some cloth goes back to its supplier or lacks at a count, some is spoilt and replaced. Pieces are made as far
 * as there is material for them; some take less of it than they might, and some are begun before anybody enters what was
 * issued. Says what went wrong.
 */
function follow({material}: ReturnType<typeof workshop>, seed: number): string[] {
  const roll = dice(seed)
  // Four seeds in a row go through all four kinds, so a run with fewer leaves some untried.
  const {kind, least, ...facts} = kinds[seed % kinds.length] as (typeof kinds)[number]
  const it = material(kind, facts)
  const each = facts.perPiece * (1 + facts.loss)
  const begin = (pieces: number) => ({
    id: it.plan(pieces),
    /** Of these some were begun `early`, before any material was entered. */
    pieces,
    made: 0,
    early: 0,
    /** What the makers have; below 0 what they took without telling anybody. */
    here: 0,
    /** As much of it as the books can know: nobody has told them that some pieces took less. */
    ready: 0,
    given: 0,
    takes: each * (roll(3) ? 1 : 0.9),
  })
  type Plan = ReturnType<typeof begin>
  const plans: Plan[] = []
  const orders: number[] = []
  const log: string[] = []
  const wrong: string[] = []
  // Rounds down to what can be bought: with `least` at 0.01 two places are kept, with 1 only whole
  // numbers. `toFixed` removes the binary remainder of the multiplication.
  const whole = (num: number) => Number((Math.floor(num / least) * least).toFixed(2))
  // Pieces begun early count as if they still needed material, since what they used hasn't been
  // entered. Of 100 pieces with 50 made early, all 100 are reckoned. A surplus in one plan counts
  // as 0, so it doesn't hide the lack of another.
  const lacking = ({pieces, made, early, ready}: Plan) => Math.max((pieces - made + early) * each - ready, 0)
  const steps = {
    add(plan: Plan) {
      const pieces = 5 + roll(40)
      it.add(plan.id, pieces)
      plan.pieces += pieces
    },
    buy(plan: Plan) {
      const {purchaseLackNum: num, invNum, purchaseNum} = it.need(plan.id)
      if (!num) return
      orders.push(it.order(num, plan.id))
      // Reckoned over all plans, in the unit of use, from the figures read before this order was
      // placed. What is in stock or on order is taken off.
      const lack = plans.reduce((all, other) => all + lacking(other), 0) - invNum - purchaseNum * facts.rate
      // Each plan's need is rounded up.
      if (num * facts.rate > lack + least * facts.rate + plans.length * (least === 1 ? 1 : 0.1))
        wrong.push(`${log.length}: buys ${num * facts.rate} where ${lack} are lacking`)
    },
    receive() {
      const order = orders.shift()
      if (order) it.receive(order)
    },
    // The order stays first in the list, so that the rest of it can still come or be ended later.
    receivePart() {
      const [order] = orders
      const num = order ? whole(it.open(order) / 2) : 0
      if (order && num > 0) it.receive(order, num)
    },
    end() {
      const order = orders.shift()
      if (order) it.end(order)
    },
    /** Some of what is in stock goes back, or isn't there. */
    lose(plan: Plan) {
      const {invNum} = it.need(plan.id)
      // Takes all, a half, a third or a quarter of the stock, converted into the purchase unit and
      // rounded down.
      const num = whole(invNum / (1 + roll(4)) / facts.rate)
      if (num <= 0) return
      if (roll(2)) it.sendBack(num)
      else it.count(Math.max(Math.floor(invNum - num * facts.rate), 0))
    },
    issue(plan: Plan) {
      const {restNum, freeNum} = it.need(plan.id)
      const num = Math.min(restNum, freeNum)
      if (num <= 0) return
      it.issue(plan.id, num)
      plan.here += num
      plan.ready += num
      plan.given += num
    },
    make(plan: Plan) {
      // As a rule only pieces for which enough was issued are made, and the 0.02 forgives
      // rounding. If nothing was issued yet, one time in three half of the pieces are begun
      // without it.
      const possible = plan.given || roll(3) ? Math.floor(plan.given / each + 0.02) - plan.made : plan.pieces >> 1
      const num = Math.min(plan.pieces - plan.made, possible, roll(2) ? 1000 : 20)
      if (num <= 0) return
      it.make(plan.id, num)
      plan.made += num
      if (!plan.given) plan.early += num
      // The books are charged the full amount for each piece and never go below 0. What the makers
      // hold falls only by what they really take, and may become negative for pieces begun early.
      plan.ready = Math.max(plan.ready - num * each, 0)
      plan.here -= num * plan.takes
    },
    /** What replaces it is taken from what there is, whoever waits for that; sometimes it isn't needed after all. */
    spoil(plan: Plan) {
      // What is topped up takes the place of 5 that were ruined, and a top-up that is returned
      // changes nothing, so neither tally moves.
      if (plan.here < 5 || it.need(plan.id).invNum < 5) return
      it.topUp(plan.id, 5)
      if (!roll(3)) it.giveBack(plan.id, 5)
    },
    giveBack(plan: Plan) {
      const num = Math.floor(plan.here)
      if (plan.made < plan.pieces || num <= 0) return
      it.giveBack(plan.id, num)
      plan.here -= num
      plan.ready = Math.max(plan.ready - num, 0)
    },
  }
  const run = (name: keyof typeof steps, plan: Plan) => {
    // Written before the step runs, so its position in the log is the number with which `buy`
    // reports a fault.
    log.push(`${name} ${plans.indexOf(plan)}`)
    steps[name](plan)
  }

  if (roll(2)) it.receive(it.order(10 + roll(100)))
  const names = Object.keys(steps) as (keyof typeof steps)[]
  // The first round has to open a plan, as every other step needs one. Until there are five, about
  // one round in five opens another, and the rest run a random step on a random plan.
  for (let i = 0; i < 40; i++)
    if (!plans.length || (plans.length < 5 && !roll(5))) {
      const pieces = 10 + roll(90)
      plans.push(begin(pieces))
      log.push(`order ${pieces}`)
    } else run(names[roll(names.length)] as keyof typeof steps, plans[roll(plans.length)] as Plan)

  // Then each is asked once more what it lacks, all of it comes, and each gets its own.
  const inTurn = (name: keyof typeof steps) => {
    // Puts the plans in a random order. `toSorted` works on a copy, so the numbers under which the
    // log names them stay the same.
    for (const plan of plans.toSorted(() => roll(2) - 0.5)) run(name, plan)
  }
  inTurn('buy')
  // Everything on order must have come before anything is issued, because `issue` takes no more
  // than is free at that moment.
  for (const order of orders) it.receive(order)
  inTurn('issue')
  // Several rounds are needed, as a single `make` may stop at 20 pieces.
  for (const plan of plans) for (let i = 0; i < 9; i++) run('make', plan)
  for (const [i, {made, pieces, here}] of plans.entries())
    if (made < pieces || here < -0.05) wrong.push(`${i} made ${made} of ${pieces}, has ${here}`)
  // An empty list means that all went well. Otherwise the seed comes first, as it is enough to
  // repeat the same run.
  return wrong.length ? [`seed ${seed}`, ...wrong, log.join(', ')] : []
}

test('whoever buys and issues what is proposed has material for each piece, and buys nothing that he has', () => {
  const factory = workshop()
  // All seeds share one workshop but each makes a material of its own, so their stocks don't mix.
  // `expect.soft` goes on after a failure and thus shows every seed that fails, and `SEEDS` sets
  // how many are tried.
  for (let seed = 0; seed < Number(process.env.SEEDS ?? 40); seed++) expect.soft(follow(factory, seed)).toEqual([])
})
