/*
 * Checks the figures a production plan gives about itself: the cloth and accessories it needs,
 * what was issued, used, lost or is still lacking, what can go to the next process, and which
 * bundle cards remain to be printed. Each test builds a factory of its own with shirts or
 * buttoned, moves the plan along, and then compares what it reads with numbers worked out by hand.
 * Moves go either through ask, as requests with their checks, or straight into the ledger through
 * pieces and take. The ledger counts in ten-thousandths, so 1.5 m stands there as 15,000, while
 * answers to requests are in whole units.
 */
import {expect, test} from 'vitest'
import {DictCodes, ServerBillType} from '@/core/enums'
import {planSheet} from '../../server/docs/planSheet'
import {materialUse} from '../../server/figures/materialUse'
import {type Posting, post} from '../../server/ledger/post'
import {toSend} from '../../server/ops/process/facts'
import {type Row, sql} from '../../server/store/db'
import {inThePast, today} from '../../server/time'
import {testFactory} from './factory'
import {flowPlan} from './flowPlan'
import {checkPlanNumbers} from './planNumbers'

/**
 * Shirts in red and blue, M and L. Red ones take 1.5 m of the cloth r, blue ones 2 m of b, and all of them 0.2 m of r for
 * the collar. Each has 5 buttons, L one more. They are cut, sewn and ironed. F is a factory, W the own workshop.
 */
function shirts() {
  const factory = testFactory()
  const {ask, books, db, owner} = factory
  // Takes an entry that is already in the books before saving a new one, so that a name which the
  // factory has from the start doesn't get a second id.
  const entry = (typeId: string, codeName: string) =>
    books.where('dict', {typeId, codeName})[0]?.id ?? books.save('dict', {mainBean: {typeId, codeName}}).id
  const [red, blue, M, L] = [entry('601', '大红'), entry('601', '湖蓝'), entry('605', '中码'), entry('605', '大码')]
  const [r, b] = [entry('13002', 'r'), entry('13002', 'b')]
  const details = [{colorId: r}, {colorId: b}]
  const cloth = books.save('fabric', {mainBean: {code: 'K', name: '布', typeId: 1, price: 20}, details}).id
  const [spec, black] = [entry(DictCodes.AccessoriesSpec, '15mm'), entry(DictCodes.AccessoriesColor, '黑')]
  const button = books.save('accessories', {
    mainBean: {code: 'N', name: '纽扣', spec1Ids: spec, spec2Ids: black},
    details: [{spec1Id: spec, spec2Id: black, price: 0.1}],
  }).id
  // The bit says which material a process uses up: with 2, pieces that come back from sewing count
  // as having used their accessories. Cutting and ironing start without a mark; a later test gives
  // cutting a 1 for fabric.
  const [cutting, sewing, ironing] = ['裁剪', '车缝', '整烫'].map(
    name => books.save('process', {mainBean: {name, consumerMatTypeBit: name === '车缝' ? 2 : 0}}).id,
  ) as [number, number, number]
  const flow = [cutting, sewing, ironing].map(processId => ({processId}))
  const product: Row = {
    code: 'A1',
    name: '衬衫',
    spec1Ids: [red, blue].join(),
    spec2Ids: [M, L].join(),
    processesFlowId: books.save('processFlow', {mainBean: {name: '全流程'}, details: flow}).id,
  }
  // The colour of the garment and the colour of the cloth are two different ids here: a blue shirt
  // has a collar of r. The attrition is a fraction that comes on top, so 1.5 with 0.04 needs 1.56.
  const takes = (productSpec1Id: number, colorId: number, dosage: number, attrition = 0) => ({
    fabricId: cloth,
    productSpec1Id,
    colorId,
    dosage,
    attrition,
  })
  // Body and collar are separate lines, and lines for the same cloth add up. With its loss, a red
  // shirt takes 1.56 + 0.2 = 1.76 of r; a blue one takes 2 of b and 0.2 of r. Many expected values
  // below rest on these sums.
  const fabrics = [takes(red, r, 1.5, 0.04), takes(blue, b, 2), takes(red, r, 0.2), takes(blue, r, 0.2)]
  // Gives four lines in the order red M, red L, blue M, blue L. The test of the later size picks
  // the lines for L by their odd index, so this order has to stay.
  const accessories = [red, blue].flatMap(productSpec1Id =>
    [M, L].map(productSpec2Id => ({
      accessoriesId: button,
      spec1Id: spec,
      spec2Id: black,
      productSpec1Id,
      productSpec2Id,
      dosage: productSpec2Id === L ? 6 : 5,
      attrition: 0.01,
    })),
  )
  const style: number = ask('mat-product-saveFull', {jsonParam: {product, fabrics, accessories}}).id
  // The first letter is the garment's colour, the second its size. Tests name quantities by these
  // keys, as in {RM: 10}.
  const cells = {RM: [red, M], RL: [red, L], BM: [blue, M], BL: [blue, L]}
  type Nums = Partial<Record<keyof typeof cells, number>>
  const linesOf = (nums: Nums) =>
    Object.entries(nums).map(([cell, num]) => {
      const [spec1Id, spec2Id] = cells[cell as keyof typeof cells] as [number, number]
      return {spec1Id, spec2Id, num}
    })
  // 30 garments: 20 red and 10 blue, or by size 16 M and 14 L. The expected needs are derived from
  // both ways of adding them up.
  const plan: number = ask('produce-plan-saveFull', {
    jsonParam: {
      producePlan: {productId: style, plannedDeliveryDate: today(9)},
      products: linesOf({RM: 10, RL: 10, BM: 6, BL: 4}),
    },
  }).id
  ask('produce-plan-makeEffective', {id: plan})
  const [F, W] = [1, 2].map(
    typeId => books.save('processingFactory', {mainBean: {name: `厂${typeId}`, typeId}}).id,
  ) as [number, number]

  // Counted up before each posting, so the first one gets 1,000,001 and no two postings of a test
  // share a bill id.
  let last = 1e6
  /** Books as the bills of outsourcing, cutting and issuing do. */
  const book = (posting: Posting) =>
    post(
      db,
      {id: ++last, factoryId: owner.factoryId, type: ServerBillType.BILL_TYPE_PROCESS_OUT_BILL, time: today()},
      posting,
      String,
    )
  // Takes whole pieces and books ten-thousandths. What is given as more is spread last, which adds
  // the process as part, the holder and the quality, and would also win over the fields set here.
  const pieces = (step: 'cut' | 'begun' | 'sent' | 'received' | 'handedOn', nums: Nums, more: Row = {}) =>
    book({
      progress: linesOf(nums).flatMap(({spec1Id, spec2Id, num}) => {
        const cell = {forBill: plan, step, spec1: spec1Id, spec2: spec2Id, num: num * 10_000, ...more}
        // Cutting books two lines of the same size, cut and begun. They are separate so that a
        // test can lower begun by itself, as happens where a factory makes some of the pieces from
        // cloth of its own.
        return step === 'cut' ? [cell, {...cell, step: 'begun'}] : cell
      }),
    })
  // Fabric is told apart by its colour alone, so spec2 falls back to 0, while accessories pass
  // both specs. The amount is rounded because a decimal such as 0.9972 times 10,000 may miss the
  // whole number by a tiny fraction. Without a holder it is W that takes.
  const take = (
    step: 'issued' | 'toppedUp' | 'returned',
    part: number,
    [spec1, spec2 = 0]: number[],
    num: number,
    holder = W,
  ) => book({progress: [{forBill: plan, step, part, spec1, spec2, holder, num: Math.round(num * 10_000)}]})
  // The parts are bits that can be added: 4 asks for the fabrics, 8 for the accessories and 64 for
  // the statistics of fabric, so 4 + 8 + 64 brings all three.
  const full = (partBit: number): Row => ask('produce-plan-getFull', {id: plan, partBit, wrapper: 'true'})
  const row = (): Row => ask('produce-plan-findBill', {id: plan, extendPartBit: 16}).rows[0]
  return {
    ...factory,
    product,
    fabrics,
    accessories,
    style,
    plan,
    cloth,
    button,
    r,
    b,
    spec,
    black,
    F,
    W,
    cutting,
    sewing,
    ironing,
    linesOf,
    pieces,
    take,
    full,
    row,
    cells,
  }
}

test('a plan needs what its own usages say, and keeps them until they are renewed', () => {
  const {ask, product, fabrics, accessories, style, plan, r, b, full, pieces} = shirts()
  const needs = () => full(4).fabrics
  // 20 × (1.5 × 1.04 + 0.2) + 10 × 0.2, and 10 × 2.
  expect(needs()).toMatchObject([
    {colorId: r, stdDosage: 37.2, invLackNum: 37.2, purchaseLackNum: 37.2, purPrice: 20, qzCaption: {colorId: 'r'}},
    {colorId: b, stdDosage: 20, fabricDosage: 2, stdAttrition: 0},
  ])
  // 16 × 5 + 14 × 6 = 164, and 1 % more.
  expect(full(8).accessories).toMatchObject([
    {stdDosage: 165.64, accessoriesAttrition: 0.01, purPrice: 0.1, qzCaption: {spec1Id: '15mm', spec2Id: '黑'}},
  ])

  const changed = (material: string) => ask(`produce-plan-${material}Changed`, {producePlanId: plan}).val
  expect([changed('fabric'), changed('accessories')]).toEqual([0, 0])
  // Saving the style with doubled dosages changes nothing in the plan as yet: b stays at 20 and
  // only the fabric is reported as changed. Renewing it brings 40 and clears the report.
  // Accessories are saved as they were, so theirs stays 0 throughout.
  const dearer = fabrics.map(line => ({...line, dosage: line.dosage * 2}))
  ask('mat-product-saveFull', {jsonParam: {product: {...product, id: style}, fabrics: dearer, accessories}})
  expect([changed('fabric'), changed('accessories'), needs()[1].stdDosage]).toEqual([1, 0, 20])
  expect(ask('produce-plan-refreshFabricData', {producePlanId: plan}).fabrics[1]).toMatchObject({stdDosage: 40})
  expect([changed('fabric'), needs()[1].stdDosage]).toEqual([0, 40])

  // Accessories may be issued for what was cut.
  pieces('cut', {RM: 10})
  // Strategy 1 reckons from what was ordered, 2 from what was cut. Ten red ones of size M with 5
  // buttons each and 1 % more come to 50.5.
  const prepared = (accessoriesTakenStrategy: number) =>
    ask('produce-plan-prepareAccessoriesTakenData', {producePlanId: plan, accessoriesTakenStrategy}).accessories
  expect([prepared(1), prepared(2)]).toMatchObject([[{stdDosage: 165.64}], [{stdDosage: 50.5}]])
})

test('what is cut of a plan has only its own needs reckoned anew, also once one went over to another cloth', () => {
  const {ask, db, books, product, fabrics, style, plan, linesOf, r, b} = shirts()
  const producePlan = {productId: style, plannedDeliveryDate: today(9)}
  const {id: other} = ask('produce-plan-saveFull', {jsonParam: {producePlan, products: linesOf({RM: 10})}})
  ask('produce-plan-makeEffective', {id: other})
  const cut = (relBillId: number) =>
    ask('produce-cropping-record-saveFull', {
      jsonParam: {mainBean: {relBillId}, preDetails: linesOf({RM: 1}).map(line => ({...line, packageCount: 1}))},
    })
  cut(plan)
  // Moves the style to another cloth and renews the first plan, so that the two plans then need
  // different fabrics. The second plan isn't renewed and stays with the old cloth.
  const details = [{colorId: r}, {colorId: b}]
  const fabricId = books.save('fabric', {mainBean: {code: 'K2', name: '新布', typeId: 1}, details}).id
  const anew = fabrics.map(line => ({...line, fabricId}))
  ask('mat-product-saveFull', {jsonParam: {product: {...product, id: style}, fabrics: anew}})
  ask('produce-plan-refreshFabricData', {producePlanId: plan})
  // Has the needs of both plans reckoned and kept before anything is recorded below. Without this
  // first reading, the list would reckon the first plan as well and the test would fail for the
  // wrong reason.
  ask('produce-plan-findBill')

  const reckoned: number[] = []
  // Bound to db because the method is replaced on the object itself in the next step; the
  // replacement still needs the former one to do the work.
  const recallEach = db.recallEach.bind(db)
  db.recallEach = (key, many) => {
    // Notes the ids for which a value really has to be made. What is still kept from before
    // doesn't get here, so reckoned tells just the plans whose needs were forgotten.
    const make = (ids: number[]) => {
      if (key.startsWith('needs of fabric')) reckoned.push(...ids)
      return many.make(ids)
    }
    return recallEach(key, {...many, make})
  }
  cut(other)
  ask('produce-plan-findBill')
  // Cutting for the second plan must make its own needs stale and leave those of the first as they
  // are, although both are of the same style.
  expect(reckoned).toEqual([other])
})

test('a plan of woven shirts goes on needing metres when their style is knitted from now on', () => {
  const {ask, books, product, fabrics, style, plan, full} = shirts()
  books.save('parameter', {mainBean: {code: 'type_of_production_item', val: '3'}})
  const needs = () => full(4).fabrics.map((row: Row) => row.stdDosage)
  // For a knitted style the need comes from the weight of a garment, given here in grams as 200
  // for each size, and the dosage is the share that a cloth has in it.
  const spec2FabricWeightMapping = Object.fromEntries(product.spec2Ids.split(',').map((size: string) => [size, 200]))
  const knitted = {product: {...product, id: style, productionType: 2}, spec2FabricWeightMapping}
  const shares = fabrics.map(line => ({...line, dosage: 0.5, attrition: 0}))
  ask('mat-product-saveFull', {jsonParam: {...knitted, fabrics: shares}})
  // The plan was reckoned in metres and has not been renewed, so the new way of reckoning must not
  // touch it: shares of 0.5 read as metres would give quite different sums.
  expect(needs()).toEqual([37.2, 20])
  ask('produce-plan-refreshFabricData', {producePlanId: plan})
  // A garment weighs 0.2 kg, and each line takes half of that. The 20 red ones need r twice, for
  // body and collar: 20 × 0.1 × 2 = 4. The 10 blue ones add 1 of r for the collar and need 1 of b.
  expect(needs()).toEqual([5, 1])
})

test('a plan that got its first cloth with a later order goes on needing metres, too', () => {
  const {ask, books, product, fabrics, linesOf} = shirts()
  books.save('parameter', {mainBean: {code: 'type_of_production_item', val: '3'}})
  // The style has no cloth at all when the plan is made, so the first 10 red shirts are ordered
  // without any needs.
  const {id: productId} = ask('mat-product-saveFull', {jsonParam: {product: {...product, code: 'A2'}}})
  const producePlan = {productId, plannedDeliveryDate: today(9)}
  const {id: planId} = ask('produce-plan-saveFull', {jsonParam: {producePlan, products: linesOf({RM: 10})}})
  const save = (more: Row) =>
    ask('mat-product-saveFull', {jsonParam: {product: {...product, code: 'A2', id: productId, ...more}, fabrics}})
  save({})
  // These 10 blue shirts are the first that find usages in the style.
  ask('produce-plan-record-replenishPlan', {jsonParam: {mainBean: {planId}, details: linesOf({BM: 10})}})
  const needs = () => ask('produce-plan-getFull', {id: planId, partBit: 4}).fabrics.map((row: Row) => row.stdDosage)
  // Both numbers come from the blue ones alone: 10 × 2 of b and 10 × 0.2 of r. The red ones
  // ordered before add nothing, or r would be at 19.6.
  expect(needs()).toEqual([20, 2])
  // The style is knitted from here on, but the needs stem from an order made before and must stay
  // in metres.
  save({productionType: 2})
  expect(needs()).toEqual([20, 2])
})

test('a size that comes later takes what its style says of all sizes, and those before it keep their own', () => {
  const {ask, books, product, accessories, style, plan, linesOf, full} = shirts()
  const XL = books.save('dict', {mainBean: {typeId: '605', codeName: '特大码'}}).id
  // Keeps one line for each garment colour, the one that was for L, and takes away its size. A
  // line without a size holds for all sizes, here with 7 buttons.
  const ofAll = accessories.filter((_, i) => i % 2).map(line => ({...line, productSpec2Id: undefined, dosage: 7}))
  const larger = {...product, id: style, spec2Ids: `${product.spec2Ids},${XL}`}
  ask('mat-product-saveFull', {jsonParam: {product: larger, accessories: ofAll}})
  // linesOf knows M and L only, so the new size is put over the one it gives.
  const details = linesOf({RM: 10}).map(line => ({...line, spec2Id: XL}))
  // The new size adds 10 × 7 × 1.01 = 70.7. M and L stay at the 5 and 6 buttons of their first
  // order, although the style now says 7 for any size.
  ask('produce-plan-record-replenishPlan', {jsonParam: {mainBean: {planId: plan}, details}})
  // 70.7 more than the 165.64 of before.
  expect(full(8).accessories).toMatchObject([{stdDosage: 236.34}])
})

test('a factory brings back no more than it was given for the plan, and what rounding has left is nothing', () => {
  const {ask, db, plan, take, cloth, r, b, F, W} = shirts()
  // Each refused attempt runs in a transaction of its own, so that whatever it had booked before
  // it threw is rolled back and the next amounts start from a known state.
  const refused = (...taking: Parameters<typeof take>) => expect(() => db.transaction(() => take(...taking)))
  const left = (proFactId: number) =>
    ask('inv-pro-fact-invSkuRealTime-getFabricInvNum', {proFactId, matIds: cloth, producePlanId: plan}).rows.map(
      (row: Row) => row.invNum,
    )
  // The messages tell how much the holder was given and how much would be returned in all. Nothing
  // was given yet, so even the first return fails.
  refused('returned', cloth, [r], 5).toThrow('0，退料不能有5')
  take('issued', cloth, [r], 5)
  take('toppedUp', cloth, [r], 1, F)
  // What was topped up counts as given just like what was issued, and each holder has an account
  // of its own.
  expect([left(W), left(F)]).toEqual([[5], [1]])
  refused('returned', cloth, [r], 6).toThrow('5，退料不能有6')
  refused('returned', cloth, [r], 2, F).toThrow('1，退料不能有2')
  take('returned', cloth, [r], 4)
  // Lowering an issue has the same limit as a return: 5 less 2 leaves 3 given, while 4 have
  // already come back.
  refused('issued', cloth, [r], -2).toThrow('3，退料不能有4')
  // Leaves 5 - 4 - 0.9972 = 0.0028 of r with W, and the next line gives W just as little of b.
  // Both remainders must be shown as 0, and W must no longer be offered as someone who has
  // material of the plan.
  take('returned', cloth, [r], 0.9972)
  take('issued', cloth, [b], 0.0028)
  expect([left(W), left(F)]).toEqual([[0, 0], [1]])
  // Only who has some is offered, and the plan no longer tells of the rest.
  expect(ask('processing-factory-list', {withPlan: plan}).rows.map((row: Row) => row.id)).toEqual([F])
})

test('material is marked as bought and issued as long as nothing of it is left to buy, or to issue', () => {
  const {ask, books, product, fabrics, style, plan, cloth, r, b, F, linesOf, row} = shirts()
  const invId = books.save('inventory', {mainBean: {name: '面料仓', typeId: 1}}).id
  const providerId = books.save('provider', {mainBean: {name: 'S', typeId: 1}}).id
  // Reads the two marks and checks on the way that the list can be filtered by them. There is one
  // plan in the books, so asking for 0 and for 1 must find it exactly once, on the side of its
  // mark.
  const marks = () => {
    const {fabricPurFlag, fabricTakenFlag} = row()
    // A list without any plan says nothing of the others.
    expect(ask('produce-plan-findBill', {searchToken: '没有'}).rows).toEqual([])
    for (const [name, mark] of Object.entries({fabricPurFlag, fabricTakenFlag}))
      expect([0, 1].map(asked => ask('produce-plan-findBill', {[name]: asked}).total)).toEqual([1 - mark, mark])
    return [fabricPurFlag, fabricTakenFlag].join(' ')
  }
  const lines = (colorId: number, num: number) => [{fabricId: cloth, colorId, num, price: 1}]
  // An order names the plan it is for, whereas the bill of bring below names none. What comes in
  // with such a bill counts for the plan all the same.
  const order = (...details: Row[]): number =>
    ask('fabric-pur-order-saveBill', {
      jsonParam: {mainBean: {providerId, invId, srcType: '1', producePlanId: plan}, details},
    }).id
  const bring = (...details: Row[]) =>
    ask('fabric-pur-bill-saveBill', {jsonParam: {mainBean: {providerId, invId, srcType: '0'}, details}})
  const issue = (...details: Row[]) =>
    ask('fabric-taken-bill-saveFull', {
      jsonParam: {mainBean: {producePlanId: plan, invId, providerId: F, srcType: '1', invInoutType: '0'}, details},
    })
  const end = (id: number) => ask('fabric-pur-order-terminalBill', {id})
  // Holds the id of the order for b, so that the step after it can end that very order.
  let last = 0
  // It needs 37.2 of r, of which 1.2 are loss, and 20 of b.
  const steps: [what: string, step: () => unknown, marks: string][] = [
    ['nothing is bought', () => {}, '0 0'],
    ['one of two', () => order(...lines(r, 36)), '0 0'],
    ['only what gets lost is lacking', () => (last = order(...lines(b, 20))), '1 0'],
    ['nothing comes of an order', () => end(last), '0 0'],
    ['enough is there, for whomever it was bought', () => bring(...lines(b, 20)), '1 0'],
    ['it came', () => bring(...lines(r, 36)), '1 0'],
    ['10 are still to issue', () => issue(...lines(r, 27.2), ...lines(b, 20)), '1 0'],
    ['all but the loss', () => issue(...lines(r, 8.8)), '1 1'],
    [
      'a garment takes more',
      () => {
        const dearer = fabrics.map(line => ({...line, dosage: line.dosage * 2}))
        ask('mat-product-saveFull', {jsonParam: {product: {...product, id: style}, fabrics: dearer}})
        ask('produce-plan-refreshFabricData', {producePlanId: plan})
      },
      '0 0',
    ],
    ['enough of that, too', () => [bring, issue].map(move => move(...lines(r, 40), ...lines(b, 20))), '1 1'],
    [
      'more is ordered',
      () =>
        ask('produce-plan-record-replenishPlan', {jsonParam: {mainBean: {planId: plan}, details: linesOf({RM: 100})}}),
      '0 0',
    ],
    ['it is over', () => ask('produce-plan-finish', {id: plan}), '1 1'],
  ]
  for (const [what, step, expected] of steps) {
    step()
    // The name of the step is compared along with the marks, so that a failure tells at which step
    // it came up.
    expect([what, marks()]).toEqual([what, expected])
  }
})

test('a garment without accessories lacks none, but fabric that nobody has entered yet', () => {
  const {ask, product, linesOf} = shirts()
  // Neither fabrics nor accessories are passed. Missing accessories mean that the garment takes
  // none, so nothing is left to buy; missing fabric means that the need isn't known yet.
  const {id: productId} = ask('mat-product-saveFull', {jsonParam: {product: {...product, code: 'A2'}}})
  const producePlan = {productId, plannedDeliveryDate: today(9)}
  const {id} = ask('produce-plan-saveFull', {jsonParam: {producePlan, products: linesOf({RM: 10})}})
  const marks = {fabricPurFlag: 0, fabricTakenFlag: 0, accessoriesPurFlag: 1, accessoriesTakenFlag: 1}
  // The marks are read before each step and once more after the last, so they are checked as a
  // draft, in effect and finished. Even finishing doesn't mark the fabric as bought, unlike for a
  // plan whose needs are known.
  for (const step of ['makeEffective', 'finish']) {
    expect(ask('produce-plan-findBill', {id}).rows).toMatchObject([marks])
    ask(`produce-plan-${step}`, {id})
  }
  expect(ask('produce-plan-findBill', {id}).rows).toMatchObject([marks])
})

test('what was taken counts until it is returned, and shows what was lost', () => {
  const {ask, books, plan, take, pieces, full, row, cloth, button, r, b, spec, black, F, sewing, ironing} = shirts()
  expect(row()).toMatchObject({fabricTakenFlag: 0, accessoriesTakenFlag: 0})
  // Issues just what the plan needs, 37.2 of r and 20 of b; the metre topped up after that is
  // counted apart from what was sent.
  take('issued', cloth, [r], 37.2)
  take('issued', cloth, [b], 20)
  take('toppedUp', cloth, [b], 1)
  expect(row()).toMatchObject({fabricTakenFlag: 1, accessoriesTakenFlag: 0})
  // Nothing is lost yet: it lies ready.
  const given = {estimateNum: 57.2, sendNum: 57.2, replenishNum: 1, refundNum: 0, attritionNum: undefined}
  // No share of loss can be told before anything is cut, hence undefined and not 0. All fabric
  // here has no unit, which makes a single group under an empty name.
  expect(full(64).fabricsStatistics).toEqual({...given, byUnit: [{unit: '', ...given}]})

  // The own workshop has used what it has cut: 20 × 1.7 + 10 × 2.2 = 56.
  pieces('cut', {RM: 10, RL: 10, BM: 6, BL: 4})
  take('returned', cloth, [r], 0.8)
  // Given were 57.2 + 1 - 0.8 = 57.4, and 56 were used. The 1.4 that are gone make 0.025 of what
  // was used.
  expect(full(64).fabricsStatistics).toMatchObject({refundNum: 0.8, attritionNum: 0.025})
  // Returning 0.8 of r brings its actual dosage to 36.4, below the 37.2 of the plan. Nothing is
  // asked for again, because all garments are cut.
  expect(full(4).fabrics).toMatchObject([
    {actualDosage: 36.4, restNum: 0, invLackNum: 0},
    {takenNum: 21, invLackNum: 0},
  ])

  // Cutting records don't say where: two workshops have used it together, not each.
  const second = books.save('processingFactory', {mainBean: {name: '二车间', typeId: 2}}).id
  take('issued', cloth, [r], 36.4, second)
  const red = materialUse(books, 'fabric', [plan]).filter(use => use.spec1 === r)
  expect(red).toHaveLength(2)
  // 20 red ones take 34 and the collars of 10 blue ones 2, which makes 36 for both workshops
  // together. Were each charged with all that was cut, the sum would be 72.
  expect(red.reduce((sum, use) => sum + use.used, 0)).toBe(360_000)

  // A factory has used what came back in the process that uses the material, not in another one.
  take('issued', button, [spec, black], 170, F)
  // Buttons are used in sewing, so 8 good pieces and 2 of quality 3 count, as a spoilt one has its
  // buttons too. The 20 that come back from ironing below must add nothing.
  pieces('sent', {RM: 10}, {part: sewing, holder: F})
  pieces('received', {RM: 8}, {part: sewing, holder: F, quality: 1})
  pieces('received', {RM: 2}, {part: sewing, holder: F, quality: 3})
  pieces('received', {RM: 10, RL: 10}, {part: ironing, holder: F, quality: 1})
  expect(row()).toMatchObject({accessoriesTakenFlag: 1})
  // 10 red ones of size M came back from sewing, with 5 buttons each.
  expect(materialUse(books, 'accessories', [plan])).toMatchObject([{holder: F, used: 500_000}])
  // What was lost on the way, as it always is, isn't there any more.
  const left = ask('inv-pro-fact-invSkuRealTime-getAccessoriesInvNum', {proFactId: F, matIds: button}).rows
  // The usual loss goes along with what was used: 170 - 50 × 1.01 = 119.5. materialUse above gives
  // the bare 50 without it.
  expect(left.map((line: Row) => line.invNum)).toEqual([119.5])
  expect(ask('produce-plan-findBill', {fabricTakenFlag: 1, accessoriesPurFlag: '1'}).total).toBe(1)
  expect(ask('produce-plan-findBill', {fabricTakenFlag: 0}).total).toBe(0)
})

test('metres and kilograms that a plan was given are told each by itself', () => {
  const {ask, answer, sessionId, books, plan, cloth, r, F, W, take} = shirts()
  const unit = (codeName: string) => books.where('dict', {typeId: DictCodes.FabricUnit, codeName})[0]?.id
  const details = [{colorId: r}]
  // The cloth gets a unit only now, and the lining is a second fabric with another one. Added up,
  // the two would give a number without meaning.
  books.change('fabric', cloth, {numUnit: unit('米')})
  const lining = books.save('fabric', {mainBean: {name: '里布', typeId: 1, numUnit: unit('千克')}, details}).id
  take('issued', cloth, [r], 30)
  take('toppedUp', lining, [r], 4)
  take('returned', lining, [r], 1)
  take('issued', cloth, [r], 7, F)

  // Carries the plan under both names, since the same object is passed to all the requests and
  // reports below.
  const asked = {producePlanId: plan, id: plan}
  const report = (apiKey: string) => answer({apiKey: `qz-fact-report-${apiKey}`, sessionId, ...asked}).data
  // This summary puts what was issued and what was topped up into one number: 30 + 7 metres, and 4
  // kilograms that were all topped up. The progress report below tells the two apart.
  expect(ask('fabric-taken-bill-summaryByProducePlan', asked).byUnit).toEqual([
    {unit: '米', send: 37, refund: 0},
    {unit: '千克', send: 4, refund: 1},
  ])
  expect(report('produce-getProduceProgressDetails').fabricTakenDistribution.byUnit).toEqual([
    {unit: '米', takenNum: 37, replenishNum: 0, refundNum: 0},
    {unit: '千克', takenNum: 0, replenishNum: 4, refundNum: 1},
  ])
  for (const list of ['GroupVuzavad', 'GroupByProviderIdAndDate']) {
    const {rows} = report(`trade-fabricTakenDosageStatistics${list}`)
    // Finds the rows by holder, so that their order in the list doesn't matter. W had both units,
    // F had metres alone.
    const [inHouse, outside] = [W, F].map(id => rows.find(({vuzavadId}: Row) => vuzavadId === id).byUnit)
    expect(inHouse).toMatchObject([
      {unit: '米', takenNum: 30},
      {unit: '千克', takenNum: 4, refundNum: 1},
    ])
    expect(outside).toMatchObject([{unit: '米', takenNum: 7}])
  }
})

test('a workshop that tells of no cutting has used what came back later or was stocked in, but for what others made', () => {
  const {ask, books, plan, take, pieces, cloth, r, F, cutting, sewing} = shirts()
  // Marks cutting as the process that uses fabric. Only by that can pieces coming back from F be
  // charged to the cloth it was given.
  books.change('process', cutting, {consumerMatTypeBit: 1})
  take('issued', cloth, [r], 40)
  take('issued', cloth, [r], 10, F)
  // Gives pairs of whether it is F and how much was used. They are compared as a map, so the order
  // of the holders is free.
  const used = () => materialUse(books, 'fabric', [plan]).map(use => [use.holder === F, use.used / 10_000])
  pieces('received', {RM: 4}, {part: cutting, holder: F, quality: 1})
  // Nine pieces went through sewing, of which F had cut four: 4 × 1.7 = 6.8 for F. The other five
  // must have been cut in the house, though it recorded none: 5 × 1.7 = 8.5.
  pieces('received', {RM: 9}, {part: sewing, holder: F, quality: 1})
  // A red one takes 1.7 m: F has cut 4 of the 9.
  expect(new Map(used() as [boolean, number][])).toEqual(
    new Map([
      [false, 8.5],
      [true, 6.8],
    ]),
  )
  // So many were made, for which accessories can be issued.
  const byMade = {producePlanId: plan, accessoriesTakenStrategy: 2}
  // Nothing was recorded as cut, so the strategy that goes by cut pieces takes the 9 that were
  // made: 9 × 5 × 1.01 = 45.45.
  expect(ask('produce-plan-prepareAccessoriesTakenData', byMade).accessories).toMatchObject([{stdDosage: 45.45}])
})

test('whoever only sews, or works with cloth of his own, has used none of it', () => {
  const {books, plan, take, pieces, cloth, r, F, cutting, sewing} = shirts()
  // Any holder other than F is named W here, which works as long as no third one is given cloth.
  const used = () =>
    Object.fromEntries(materialUse(books, 'fabric', [plan]).map(use => [use.holder === F ? 'F' : 'W', use.used / 1e4]))
  const back = (process: number, nums: Parameters<typeof pieces>[1], holder = F) =>
    pieces('received', nums, {part: process, holder, quality: 1})
  take('issued', cloth, [r], 34)
  pieces('cut', {RM: 10, RL: 10})
  // F sews all 20, but they were cut in the house. The 34 stay with W, and F doesn't even appear
  // as it was given nothing.
  back(sewing, {RM: 10, RL: 10})
  expect(used()).toEqual({W: 34})
  // To mend what it has spoilt.
  take('toppedUp', cloth, [r], 10, F)
  expect(used()).toEqual({W: 34, F: 0})
  // G has made half of them of its own cloth: those got their tickets here.
  pieces('begun', {RL: -10})
  const G = books.save('processingFactory', {mainBean: {name: 'G', typeId: 1}}).id
  // G was issued no cloth, so it has no entry in the result. What matters is that the 10 pieces it
  // made no longer count for W, which leaves 10 × 1.7 = 17.
  back(cutting, {RL: 10}, G)
  expect(used()).toEqual({W: 17, F: 0})
})

test('cloth for what the house cuts may stand under whoever sews it', () => {
  const {books, plan, take, pieces, cloth, r, F, W, sewing} = shirts()
  const used = () => materialUse(books, 'fabric', [plan]).map(use => [use.holder, use.used / 1e4])
  take('issued', cloth, [r], 36, F)
  // Holding cloth isn't using it: F is listed with 0 until something is cut.
  expect(used()).toEqual([[F, 0]])
  pieces('cut', {RM: 10, RL: 10})
  // The house has recorded the cutting but was given no cloth for it. F is the one holder there
  // is, so 20 × 1.7 = 34 is charged to F, and the sewn pieces that come back don't charge it a
  // second time.
  expect(used()).toEqual([[F, 34]])
  pieces('received', {RM: 10, RL: 10}, {part: sewing, holder: F, quality: 1})
  expect(used()).toEqual([[F, 34]])
  // As soon as the house has some of its own, that was cut.
  take('issued', cloth, [r], 34, W)
  expect(new Map(used() as [number, number][])).toEqual(
    new Map([
      [F, 0],
      [W, 34],
    ]),
  )
})

/** 20 coats in one size and 20 in another are cut and sewn, with 5 buttons each; who was given some has `used` so many. */
function buttoned() {
  const plan = flowPlan(['裁剪', '车缝'], 20)
  const {planId, productId, cell, other, factories} = plan
  const {ask, books} = plan.factory
  books.change('process', plan.idOf('车缝'), {consumerMatTypeBit: 2})
  // Doesn't look for an entry that is there already, unlike the one in shirts: it is called once
  // for each of the two types.
  const entry = (typeId: string) => books.save('dict', {mainBean: {typeId, codeName: 'x'}}).id
  const [spec1Id, spec2Id] = [entry(DictCodes.AccessoriesSpec), entry(DictCodes.AccessoriesColor)]
  const specs = {name: '纽扣', spec1Ids: String(spec1Id), spec2Ids: String(spec2Id)}
  const accessoriesId = books.save('accessories', {mainBean: specs, details: [{spec1Id, spec2Id}]}).id
  const goods = {accessoriesId, spec1Id, spec2Id}
  // The style was made by flowPlan without accessories. Its own fields are read and sent back, so
  // that saving adds the usages and leaves the rest as it is.
  const {code, name, spec1Ids, spec2Ids} = books.find('style', productId)
  const accessories = [cell.spec2Id, other].map(productSpec2Id => ({
    ...{...goods, dosage: 5, productSpec1Id: cell.spec1Id, productSpec2Id},
  }))
  ask('mat-product-saveFull', {jsonParam: {product: {id: productId, code, name, spec1Ids, spec2Ids}, accessories}})
  // The plan existed before its style had any accessories and keeps its needs until they are
  // renewed. Without this it would need no buttons, and the numbers in the tests would all be off.
  ask('produce-plan-refreshAccessoriesData', {producePlanId: planId})
  const invId = books.save('inventory', {mainBean: {name: '辅料仓', typeId: 2}}).id
  const count = {matType: 2, inOutType: 1, invId}
  // Puts 1,000 buttons in stock. The tests issue through the real requests, so there has to be
  // something to issue from; the plan itself needs 40 × 5 = 200.
  ask('inv-in-out-adjust-saveFull', {
    jsonParam: {mainBean: count, details: [{matId: accessoriesId, spec1Id, spec2Id, num: 1000}]},
  })
  const house = books.save('processingFactory', {mainBean: {name: '车间', typeId: 2}}).id
  // The name of the request decides the direction: saveFull issues, refund-saveFull brings back.
  const take = (operation: string, num: number, providerId = house) =>
    ask(`accessories-taken-bill-${operation}`, {
      jsonParam: {mainBean: {producePlanId: planId, invId, providerId, srcType: 1}, details: [{...goods, num}]},
    })
  return {
    ...plan,
    // The number is the index of one of the plan's factories. It is compared with undefined
    // because 0 is the first factory, not the house.
    issue: (num: number, at?: number) => take('saveFull', num, at === undefined ? house : factories[at]),
    giveBack: (num: number, at?: number) => take('refund-saveFull', num, at === undefined ? house : factories[at]),
    // Moves sewing work from the first factory to the second without it coming back to the house
    // in between.
    handOn: (num: number) =>
      ask('process-out-bill-transmit', {
        jsonParam: {
          ...{producePlanId: planId, processId: plan.idOf('车缝'), price: 1, details: [{...cell, num}]},
          ...{fromProcessVuzavadId: factories[0], processVuzavadId: factories[1]},
        },
      }),
    rest: (): number => ask('produce-plan-getFull', {id: planId, partBit: 8}).accessories[0].restNum,
    // Names the holders by their place among the factories. The house isn't one of them, so
    // indexOf gives -1, there is no name at that index, and it falls back to 车间.
    used: () =>
      Object.fromEntries(
        materialUse(books, 'accessories', [planId]).map(({holder, used}) => [
          ['甲', '乙'][factories.indexOf(holder)] ?? '车间',
          used / 1e4,
        ]),
      ),
  }
}

test('buttons are used as soon as a bundle is sewn, also in the house, and what was left over isn’t asked for again', () => {
  const {cut, take, handIn, issue, giveBack, rest, used, stockIn, other} = buttoned()
  issue(200)
  const bundles = [...cut([10, 10]), ...cut([20], other)]
  // Takes a bundle through both processes, and each has to be taken before it can be handed in.
  // The numbers must match the bundles cut above: 10, 10 and 20.
  const sew = (id = 0, num = 10) => {
    for (const process of ['裁剪', '车缝']) {
      take(id, process)
      handIn(id, num)
    }
  }
  sew(bundles[0])
  // 10 sewn pieces have used 50 of the 200 buttons. All were issued at once, so nothing remains to
  // be asked for.
  expect([used(), rest()]).toEqual([{车间: 50}, 0])
  sew(bundles[1])
  sew(bundles[2], 20)
  // Some had their buttons already.
  giveBack(12)
  // Returning 12 leaves 188 issued against 200 needed. Since everything is sewn, those 12 weren't
  // wanted and must not show up as lacking; the use stays at what the garments have on them.
  expect([used(), rest()]).toEqual([{车间: 200}, 0])
  // Stocking in what was sewn in the house must not count the same garments once more.
  stockIn(20)
  expect([used(), rest()]).toEqual([{车间: 200}, 0])
})

test('what a factory has finished of work that was handed on to it has used the material of whoever was issued that', () => {
  const {send, handOn, back, issue, giveBack, used} = buttoned()
  issue(100, 0)
  send('车缝', 20)
  handOn(8)
  // 12 pieces come back from the first factory: 12 × 5 = 60.
  back('车缝', [12])
  expect(used()).toEqual({甲: 60})
  // Both numbers count as sewn, so 7 more pieces use 35. The second factory was issued nothing,
  // which leaves the charge with the first: 60 + 35 = 95.
  back('车缝', [6, 1], 1)
  expect(used()).toEqual({甲: 95})
  // A few are for what it has lost; what it works with is its own once the other has brought his back.
  issue(5, 1)
  expect(used()).toEqual({甲: 95, 乙: 0})
  // Once 40 have come back, the first factory has 60 left, just what its own 12 pieces took. The
  // second then has 5 + 35 and is charged with its 7 pieces.
  giveBack(40, 0)
  issue(35, 1)
  expect(used()).toEqual({甲: 60, 乙: 35})
})

test('whoever has only cut still lacks his buttons, also where no process is marked as using them', () => {
  const {factory, idOf, cut, take, handIn, issue, rest} = buttoned()
  // Takes away the mark that buttoned has set, so no process says any more where buttons are used.
  factory.books.change('process', idOf('车缝'), {consumerMatTypeBit: 0})
  issue(60)
  const [bundle = 0] = cut([20])
  take(bundle, '裁剪')
  handIn(bundle, 20)
  // Cutting must not pass for the use of buttons: of the 200 needed, the 140 beyond the 60 issued
  // are still wanted.
  expect(rest()).toBe(140)
})

test('by cut pieces, a factory that cuts what it sews gets its buttons before that comes back', () => {
  const {factory, planId, cut, send, back} = buttoned()
  const byCut = {producePlanId: planId, accessoriesTakenStrategy: 2}
  // Nothing is issued in this test, so restNum is the whole need by cut pieces, 5 buttons for
  // each.
  const buttons = () => factory.ask('produce-plan-prepareAccessoriesTakenData', byCut).accessories[0].restNum
  cut([8])
  send('裁剪', 2)
  // Taken in between because each state is overwritten by the next. 8 cut pieces make 40, and the
  // 2 sent out for cutting add none until they are back, which makes 50. Sending 20 to be sewn
  // proves that 20 are there, hence 100, with no cutting record for the rest.
  const seen = [buttons()]
  back('裁剪', [2])
  seen.push(buttons())
  send('车缝', 20)
  expect([...seen, buttons()]).toEqual([40, 50, 100])
})

/** Accessories are counted by what was ordered, or by what was cut. */
test.each([1, 2])('what is kept of a plan’s needs is what they come to anew, whatever was booked: rule %i', rule => {
  const plan = buttoned()
  const {ask, books, db} = plan.factory
  const {planId, cell, issue, cut, take, handIn} = plan
  const needs = () => {
    const asked = {id: planId, partBit: 8, accessoriesTakenStrategy: rule}
    const [{stdDosage, restNum}] = ask('produce-plan-getFull', asked).accessories
    return [stdDosage, restNum]
  }
  const mark = (name: string, consumerMatTypeBit: number) =>
    books.save('process', {mainBean: {id: plan.idOf(name), consumerMatTypeBit}}, {keepsAll: true})
  // Set by the step that cuts and read by the later ones when they run. That is why the steps are
  // functions and can't be put in another order.
  let [bundle, unsewn] = [0, 0]
  const work = (id: number, process: string) => take(id, process) && handIn(id, 10)
  // Goes through the bookings that may change the needs: issues, orders, cutting, bundle steps
  // done and voided, pieces sent and received, marks of processes, and stocking in. A new kind of
  // booking that affects needs belongs in this list.
  const steps: (() => unknown)[] = [
    () => issue(10),
    () => ask('produce-plan-record-replenishPlan', {jsonParam: {mainBean: {planId}, details: [{...cell, num: 4}]}}),
    () => ([bundle = 0, unsewn = 0] = cut([10, 10])),
    () => work(bundle, '裁剪') && work(unsewn, '裁剪'),
    () => work(bundle, '车缝'),
    () => plan.voidStep(plan.listed(bundle).lastStep.id),
    () => handIn(bundle, 9, 1),
    () => plan.send('车缝', 3),
    () => plan.back('车缝', [2, 1]),
    () => plan.send('车缝', 1),
    () => plan.back('车缝', [1]),
    () => mark('裁剪', 2) && mark('车缝', 0),
    () => plan.allowEarly(true),
    () => plan.stockIn(22),
  ]
  for (const [i, step] of steps.entries()) {
    // The result isn't used: reading makes the figures be kept, so that the step has something it
    // must bring up to date. Without this call, the reading after it would always start afresh and
    // prove nothing.
    needs()
    step()
    // Read while db may still hold figures from before the step. They have to equal those reckoned
    // from nothing after the exec below, and the index tells which step they went wrong at.
    const kept = needs()
    db.exec('select 1') // forgets all that it has read
    expect([i, kept]).toEqual([i, needs()])
  }
})

test('a void plan says what it would have needed, and that nothing is left of it to buy or issue', () => {
  const {ask, plan, full} = shirts()
  const needs = () => {
    const {fabrics, accessories, fabricsStatistics} = full(4 + 8 + 64)
    return [fabricsStatistics.estimateNum, ...[...fabrics, ...accessories].map((row: Row) => row.stdDosage)]
  }
  const before = needs()
  // Makes sure that there are real numbers to compare, as two empty lists would be equal too.
  expect(before).toContain(37.2)
  ask('produce-plan-delete', {id: plan})
  expect(needs()).toEqual(before)
  // The need itself stays visible, but a void plan must not make anyone buy or issue for it.
  expect(full(4).fabrics).toMatchObject([
    {restNum: 0, purchaseLackNum: 0},
    {restNum: 0, purchaseLackNum: 0},
  ])
})

test('what is with processors, has come back and can still be sent, by process', () => {
  const {db, plan, linesOf, pieces, row, cutting, sewing, ironing, F, W} = shirts()
  // Drops the count of flawed pieces and the cells with nothing left, so that what remains is the
  // list of what can be sent.
  const open = (process: number) => toSend(db, plan, process).flatMap(({flawed: _, ...cell}) => (cell.num ? cell : []))
  const all = linesOf({RM: 10, RL: 10, BM: 6, BL: 4}).map(line => ({...line, num: line.num * 10_000}))
  // Turns each line into text and sorts, so that the order of the lines doesn't matter. The order
  // of the fields within a line does.
  const sorted = (lines: Row[]) => lines.map(line => Object.values(line).join()).sort()
  expect(row().processProgress).toMatchObject([{outNum: 0}, {outNum: 0}, {processId: ironing}])
  expect(sorted(open(cutting))).toEqual(sorted(all))

  pieces('sent', {RM: 10, RL: 10}, {part: cutting, holder: F})
  pieces('received', {RM: 11}, {part: cutting, holder: F, quality: 1})
  pieces('received', {RL: 7}, {part: cutting, holder: F, quality: 2})
  // F brought 11 of the 10 red M it was sent. The surplus counts as sent too, so 11 + 10 = 21 went
  // out and 11 + 7 = 18 came back.
  expect(row().processProgress[0]).toMatchObject({outNum: 21, actualNum: 18})
  // The red ones are all out, and the one too many doesn't make a negative rest. The 6 and 4 blue
  // ones haven't been sent.
  expect(open(cutting)).toMatchObject([{num: 60_000}, {num: 40_000}])
  // Only what came back well goes on, and what W has taken over left F. What nobody has cut may have skipped that.
  const skipped = [{num: 60_000}, {num: 40_000}]
  expect(open(sewing)).toMatchObject([{num: 110_000}, ...skipped])
  pieces('sent', {RM: 10}, {part: sewing, holder: F})
  pieces('sent', {RM: 4}, {part: sewing, holder: W})
  pieces('handedOn', {RM: 4}, {part: sewing, holder: F})
  // F was sent 10 and W 4, but the 4 that W got are those F has handed on. Counted once, 10 are
  // out.
  expect(row().processProgress[1]).toMatchObject({outNum: 10, actualNum: 0})
  // Of the 11 good red ones 10 are with processors, which leaves 1. The 7 of quality 2 can't be
  // sent on at all.
  expect(open(sewing)).toMatchObject([{num: 10_000}, ...skipped])
  expect(open(ironing)).toMatchObject(skipped)
})

test('a plan’s numbers are the same by colour and size, by day and by factory', () => {
  const factory = shirts()
  const {ask, books, style, plan, linesOf, pieces, take, cloth, r, F, W, sewing} = factory
  ask('produce-plan-record-replenishPlan', {jsonParam: {mainBean: {planId: plan}, details: linesOf({BL: 5})}})
  const producePlan = {productId: style, plannedDeliveryDate: today(9)}
  const jsonParam = {producePlan, products: linesOf({RM: 3})}
  // Makes a second plan as of eight days ago, so that the figures by day have a day other than
  // today to get right.
  const earlier = inThePast(8, () => ask('produce-plan-saveFull', {jsonParam}).id)
  const invId = books.save('inventory', {mainBean: {name: '成品仓', typeId: 4}}).id
  books.save('parameter', {mainBean: {code: 'process_plan_can_inv_by_unlimited', val: '1'}})
  // Stocks in 10 + 2 = 12 pieces. With the 5 ordered later the plan has 35, so 23 remain.
  const details = linesOf({RM: 10, BL: 2}).map(line => ({...line, producePlanId: plan, invId, qualityFlag: 1}))
  ask('trade-inv-produce-plan-saveFull', {jsonParam: {mainBean: {producePlanId: plan}, details}})
  take('issued', cloth, [r], 30)
  take('toppedUp', cloth, [r], 2, F)
  take('returned', cloth, [r], 1)
  pieces('sent', {RM: 10}, {part: sewing, holder: F})
  pieces('sent', {RL: 3}, {part: sewing, holder: W})
  // One cell too many never hides another that is missing.
  pieces('received', {RM: 4, RL: 9}, {part: sewing, holder: F, quality: 1})

  // Of the 10 red M sent to F, 4 came back, so 6 are missing there, and W still has 3 red L. The 9
  // red L that F returned were never sent to it and must not offset either: 13 out and 13 back,
  // yet 9 are open.
  expect(checkPlanNumbers(factory, plan)).toMatchObject({
    ordered: 35,
    [`ordered on ${today()}`]: 35,
    'stocked in': 12,
    'to stock in': 23,
    'fabric taken': 32,
    'fabric returned': 1,
    '车缝 outSum': 13,
    '车缝 receiveSum': 13,
    '车缝 diffNum': 9,
    [`车缝 diffNum ${F}`]: 6,
  })
  expect(checkPlanNumbers(factory, earlier)).toMatchObject({ordered: 3, [`ordered on ${today(-8)}`]: 3})
})

test('a plan’s sheet says what its garments take, not what else it was given', () => {
  const {books, plan, take, b} = shirts()
  const names = () => planSheet(books, plan).tables[1]?.rows.map(([name, color]) => `${name} ${color}`)
  const before = names()
  expect(before).toEqual(['K 布 r', 'K 布 b'])
  // The third column says which garments a cloth is for. r is in shirts of both colours through
  // the collar, b in the blue ones alone.
  expect(planSheet(books, plan).tables[1]?.rows.map(row => row[2])).toEqual(['各色', '湖蓝'])
  take('issued', books.save('fabric', {mainBean: {name: '衬布', typeId: 1}, details: [{colorId: b}]}).id, [b], 9)
  expect(names()).toEqual(before)
})

test('what was made in a colour in which the style no longer comes stays on the plan and its sheet', () => {
  const {ask, books, answer, sessionId, plan, product, cells} = shirts()
  ask('produce-plan-finish', {id: plan})
  const {id, ver} = books.where('style', {code: 'A1'})[0] ?? {}
  // The style keeps its id and version but comes in red alone from now on, and its usages are
  // emptied as well.
  const changed = {...product, id, ver, spec1Ids: cells.RM[0]}
  ask('mat-product-saveFull', {jsonParam: {product: changed, fabrics: [], accessories: []}})
  // The 10 blue ones must still be counted in the 30, and the sheet must still find the name of
  // their colour.
  expect(checkPlanNumbers({answer, sessionId}, plan).ordered).toBe(30)
  expect(planSheet(books, plan).tables[0]).toMatchObject({
    rows: [
      ['大红', '10', '10', '20'],
      ['湖蓝', '6', '4', '10'],
    ],
    total: ['合计', '16', '14', '30'],
  })
})

test('the scarcest fabric says how many can be made; colours that share one get equally many', () => {
  const {ask, style, cloth, r, b, cells} = shirts()
  const [M, L] = [cells.RM[1], cells.RL[1]]
  // Colours and amounts are passed as text, since the ids have become keys of an object. The
  // answer has a row for each colour and size; without sizeRate a colour's pieces are split evenly
  // between the sizes.
  const made = (atHand: Row, sizeRate?: Row[]) =>
    ask('mat-product-calcProduceNumByFabricListWithSizeRate', {
      matProductId: style,
      wrapper: true,
      jsonParam: {
        sizeRate,
        fabrics: Object.entries(atHand).map(([colorId, num]) => ({fabricId: cloth, colorId, num: String(num)})),
      },
    }).rows.map(({spec1Id, num}: Row) => [spec1Id === cells.RM[0] ? 'R' : 'B', num])
  // A red one takes 1.76 of r, a blue one 0.2 of r and 2 of b.
  expect(made({[r]: 19.6, [b]: 100})).toEqual([
    ['R', 5],
    ['R', 5],
    ['B', 5],
    ['B', 5],
  ])
  // Now b is scarce: 8 make 4 blue ones, whose collars take 0.8 of r. The other 38.4 are enough
  // for 21 red ones, and the odd one goes to the first size.
  expect(made({[r]: 39.2, [b]: 8})).toEqual([
    ['R', 11],
    ['R', 10],
    ['B', 2],
    ['B', 2],
  ])
  // In percent it is the same ratio.
  for (const [m, l] of [
    ['2', 1],
    [60, 30],
  ])
    expect(
      made({[r]: 6, [b]: 6}, [
        {sizeId: String(M), rate: m},
        {sizeId: L, rate: l},
      ]),
    ).toEqual([
      ['R', 2],
      ['R', 1],
      ['B', 2],
      ['B', 1],
    ])
  // Without r there is no collar for any shirt. With 1 of r and no b, a red one would lack 0.76
  // and a blue one its body.
  expect([made({[b]: 100}), made({[r]: 1})]).toEqual([[], []])
  // All the cloth is used, and an uneven ratio is kept as well as it can be.
  const uneven = [
    {sizeId: M, rate: 61},
    {sizeId: L, rate: 40},
  ]
  // 200 pieces at 61 to 40 would be 120.8 and 79.2. Both are rounded so that their sum stays 200.
  expect(made({[r]: 1.76 * 200}, uneven)).toEqual([
    ['R', 121],
    ['R', 79],
  ])
  // With 3 pieces the shares are 1.8 and 1.2, and again no piece may get lost in rounding.
  expect(made({[r]: 1.76 * 3}, uneven)).toEqual([
    ['R', 2],
    ['R', 1],
  ])
})

test('each bundle gets a card of its own, and what has one isn’t proposed again', () => {
  const {ask, answer, sessionId, house, books, db, plan, F, sewing, linesOf} = shirts()
  const left = () =>
    ask('produce-plan-dis-card-printed-num-statistic', {producePlanId: plan}).details.map(
      (row: Row) => row.remainPrintNum,
    )
  expect(left()).toEqual([10, 10, 6, 4])
  const config = {connectTypeId: 4, params: {proxyId: '8'}}
  const printConfigId = answer({apiKey: 'qz-print-printer-save', sessionId, jsonParam: config}).data.id
  // What is given as more replaces single fields of an order that would be accepted, so each
  // refused case below differs from it in one thing.
  const print = (more: Row = {}) =>
    ask('produce-printDisCard', {
      jsonParam: {
        producePlanId: plan,
        boundNum: 4,
        printConfigId,
        processInfoList: [{processId: sewing, processingVuzavadId: F}],
        details: linesOf({RM: 10, BL: 4}).map(line => ({...line, num: String(line.num)})),
        ...more,
      },
    })
  for (const [more, message] of [
    [{boundNum: 0}, '每扎数量'],
    [{details: []}, '请输入外发数量'],
    [{details: linesOf({RM: 1.5})}, '应为整数'],
    [{details: linesOf({RM: -5})}, '不能小于0'],
    [{details: linesOf({RM: 1e9})}, '一次最多'],
    [{printConfigId: 1}, 'PC打印程序'],
  ] as const)
    expect(() => print(more)).toThrow(message)
  // A refused order must leave no cards behind, or its pieces would be missing from what is
  // proposed.
  expect(left()).toEqual([10, 10, 6, 4])

  print()
  expect(left()).toEqual([0, 10, 6, 0])
  // A bundle holds at most 4 and never mixes two cells: the 10 red M give 4, 4 and 2, the 4 blue L
  // one bundle.
  expect(db.all(sql`select num from disCard_cards`).map(card => card.num / 10_000)).toEqual([4, 4, 2, 4])
  expect(house.outbox.entries[0]).toMatchObject({kind: '打印', title: expect.stringContaining('分发卡')})

  // A lost card is printed again on purpose only, and takes nothing from what later orders need.
  const lost = {details: linesOf({RM: 2})}
  // All 10 red M have cards by now, so an ordinary print of 2 is refused.
  expect(() => print(lost)).toThrow('还可以打印0件')
  books.save('parameter', {mainBean: {code: 'fabric_label_name', val: '主布'}})
  print({...lost, isExtra: 1, fabricName: '毛圈布'})
  expect(left()).toEqual([0, 10, 6, 0])
  // No two bundles of a plan have one number.
  const {content} = db.get(sql`select content from document where content like '%主布%'`) ?? {}
  // Four bundles were printed before, so the extra one must be the fifth even though it replaces a
  // lost card. The label shows the cloth under the name set as a parameter.
  expect(JSON.parse(content).labels).toMatchObject([{lines: [expect.stringContaining('第5扎'), '主布：毛圈布']}])
  const more = {mainBean: {planId: plan}, details: linesOf({RM: 5})}
  ask('produce-plan-record-replenishPlan', {jsonParam: more})
  // The 5 ordered later are proposed in full. Had the extra card counted, it would be 3.
  expect(left()).toEqual([5, 10, 6, 0])

  // The third card is the one with the last 2 red M, as the scan below expects.
  const [, , third] = db.all(sql`select id from disCard_cards order by id`)
  const scan = (shortLink: string) =>
    ask('produce-dis-card-parseShortLink', {shortLink, includeMatProduct: 1, wrapper: true})
  // Weighed only since the plan was made.
  const [{id: style = 0, spec2Ids} = {}] = books.where('style', {})
  // Sets the weight of size M after the card was printed. Scanning must find it, so it can't come
  // from what was stored with the plan or card.
  books.change('style', style, {spec2FabricWeightMapping: {[String(spec2Ids).split(',')[0] ?? '']: '235'}})
  expect(scan(`FFK${third?.id}`)).toMatchObject({
    ...linesOf({RM: 2})[0],
    producePlanId: plan,
    productSkuId: expect.any(Number),
    fabricWeight: 235,
    simpleProductInfo: {matProductCode: 'A1'},
    qzCaption: {spec1Id: '大红', spec2Id: '中码'},
  })
  // A number for which this factory has no card must be refused and not answered with an empty
  // one.
  expect(() => scan('FFK1')).toThrow('不是本厂的分发卡')

  // A production record has labels for what it has ordered.
  const [record] = ask('produce-plan-record-listByPlan', {planId: plan}).rows
  ask('produce-plan-record-printBarcode', {recordId: record.id, printConfigId})
  expect(house.outbox.entries[0]).toMatchObject({title: expect.stringContaining('水洗唛')})
  // Paper keeps no plan from being made void.
  ask('produce-plan-delete', {id: plan})
  // The card is still in the books after its plan was made void, but scanning it has to say so
  // instead of showing the plan's data.
  expect(() => scan(`FFK${third?.id}`)).toThrow('已作废')
})
