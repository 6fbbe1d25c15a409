import {expect, test} from 'vitest'
import {DictCodes, ServerBillType} from '@/core/enums'
import type {Material} from '../../server/fixed/goods'
import {post} from '../../server/ledger/post'
import type {Row} from '../../server/store/db'
import {today} from '../../server/time'
import {testFactory} from './factory'

const usual = {perPiece: 1, loss: 0, unit: '米', boughtIn: '', rate: 1}

/** Plans for one cloth or accessory in one colour, each for a style of its own, and what people do with it. */
function workshop() {
  const factory = testFactory()
  const {ask, books, db, owner} = factory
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
      const need = (id: number): Row => ask('produce-plan-getFull', {id, partBit: isFabric ? 4 : 8})[list][0]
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
      return {
        need,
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
        receive(orderId: number, originalNum?: number) {
          const {mainBean, details} = ask(`${material}-pur-order-getFull`, {id: orderId})
          const [{id: relBillDetId, diffNum}] = details
          const num = originalNum ?? diffNum
          const header = {providerId, invId, srcType: '2', relBillId: orderId, relBillVer: mainBean.ver}
          const line = {...goods, relBillDetId, originalNum: num, num: num * rate, stockConversionRate: rate, price: 1}
          ask(`${material}-pur-bill-saveBill`, {jsonParam: {mainBean: header, details: [line]}})
        },
        issue: taking(0),
        topUp: taking(1),
        giveBack: taking(2),
        /** As cutting records and receipts book it. */
        make: (forBill: number, num: number, step: 'cut' | 'received' = isFabric ? 'cut' : 'received') =>
          post(
            db,
            {
              id: ++count + 1e9,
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
  const {plan, need, order, receive, add} = workshop().material('fabric')
  receive(order(100))
  const plans = [100, 100, 100].map(plan)
  const figures = () => plans.map(id => [need(id).freeNum, need(id).purchaseLackNum].join('/'))
  const seen = [figures()]
  receive(order(100, plans[2]))
  seen.push(figures())
  order(100)
  seen.push(figures())
  add(plans[0] as number, 50)
  seen.push(figures())
  expect(seen).toEqual([
    ['100/0', '0/100', '0/100'],
    ['100/0', '0/100', '100/0'],
    ['100/0', '0/0', '100/0'],
    ['0/50', '100/0', '100/0'],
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
  expect(rest()).toBe(200)
  // 110 were cut: by that rule 50 shirts are still to get theirs.
  buttons.make(shirts, 110, 'cut')
  const prepared = (accessoriesTakenStrategy: number) =>
    ask('produce-plan-prepareAccessoriesTakenData', {producePlanId: shirts, accessoriesTakenStrategy}).accessories[0]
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
  expect(figures()).toEqual([70, 40])
  cloth.issue(second, 40)
  cloth.make(second, 50, 'cut')
  cloth.giveBack(second, 3)
  expect(figures()).toEqual([70, 0])
})
