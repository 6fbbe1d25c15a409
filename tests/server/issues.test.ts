/*
 * Checks how material is issued for a plan, comes back and is reported. Each test calls issuing
 * for a plan in production, buys stock where it needs some, issues it by the operations, and then
 * reads the same quantities through the plan, the lists and the reports. The numbers follow from
 * each other, so a changed quantity in one step moves the expectations after it. Refusals are part
 * of the flow: they must leave stock and bills as they were, or the later sums would not come out.
 */
import {expect, test} from 'vitest'
import {publishBill} from '../../server/docs/bills'
import type {Row} from '../../server/store/db'
import {now, today} from '../../server/time'
import {checkSums} from './factory'
import {purchasing} from './purchases'

/** Shirts of the cloth that purchases are tested with, in production; F and G are factories. */
function issuing() {
  const factory = purchasing()
  const {ask, answer, sessionId, books, cloth, cloths, red = 0} = factory
  const color = books.save('dict', {mainBean: {typeId: '601', codeName: '红'}}).id
  const size = books.save('dict', {mainBean: {typeId: '605', codeName: 'M'}}).id
  const product = {name: '衬衫', code: 'T1', spec1Ids: String(color), spec2Ids: String(size)}
  // With 2 of cloth for each shirt and nothing for attrition, the 20 shirts ordered below need 40,
  // the stdDosage that the tests expect.
  const fabrics = [{fabricId: cloth, colorId: red, productSpec1Id: color, dosage: 2, attrition: 0}]
  const productId = ask('mat-product-saveFull', {jsonParam: {product, fabrics}}).id
  const producePlan = {productId, plannedDeliveryDate: today(3)}
  const products = [{spec1Id: color, spec2Id: size, num: 20}]
  const plan: number = ask('produce-plan-saveFull', {jsonParam: {producePlan, products}}).id
  ask('produce-plan-makeEffective', {id: plan})
  const [F = 0, G = 0] = ['F', 'G'].map(name => books.save('processingFactory', {mainBean: {name, typeId: 1}}).id)

  // Used by issue and giveBack only. It is not handed out: the header that tests take from the
  // result is the one of purchasing, which names a supplier.
  const header = {producePlanId: plan, invId: cloths, providerId: F, srcType: '1', invInoutType: '0'}
  // What is in more comes last, so a test can change the type, the factory or the time of a single
  // bill.
  const issue = (details: Row[], more: Row = {}): Row =>
    ask('fabric-taken-bill-saveFull', {jsonParam: {mainBean: {...header, billTime: now(), ...more}, details}})
  const giveBack = (details: Row[], more: Row = {}): Row => {
    const mainBean = {...header, invInoutType: '2', billTime: now(), ...more}
    return ask('fabric-taken-bill-refund-saveFull', {jsonParam: {mainBean, details}})
  }
  // Reports have another prefix than the operations of ask, so the key is put together here and
  // the data taken out of the answer.
  const report = (name: string, fields: Row = {}): Row =>
    answer({apiKey: `qz-fact-report-trade-${name}`, sessionId, producePlanId: plan, ...fields}).data
  // The plan has one fabric, so the first row is the whole need.
  const need = (): Row => ask('produce-plan-getFull', {id: plan, partBit: 4, wrapper: 'true'}).fabrics[0]
  return {...factory, red, plan, F, G, issue, giveBack, report, need}
}

test('cloth is issued by batch, comes back, and each number of the plan has its lines', () => {
  const {ask, books, db, red, cloth, cloths, header, plan, F, G, order, issue, giveBack, report, need} = issuing()
  // Switched on before anything is bought, so that the purchase is already booked by batch.
  books.save('parameter', {mainBean: {code: 'enable_fabric_batch_stock', val: '1'}})
  const bought = [
    {batchNo: 'A', num: 5},
    {batchNo: 'B', num: 10},
  ].map(line => ({...line, fabricId: cloth, colorId: red}))
  // One bought makes four in stock: the 5 become 20 in batch A and the 10 become 40 in B, as the
  // checks below bear out.
  ask('fabric-pur-bill-saveBill', {jsonParam: {mainBean: header, details: bought}})
  const line = (num: number, batchNo: string) => ({fabricId: cloth, colorId: red, num: String(num), batchNo, price: 18})
  // Joins the values of each batch into a text such as 'B 24', so batches compare as plain
  // strings.
  const batches = () =>
    ask('inv-fabricInvSkuRealTime', {invId: cloths, matIds: cloth}).rows[0].batchInvNum.map((batch: Row) =>
      Object.values(batch).join(' '),
    )

  // Batch A holds 20, so 21 lack 1; what lies in B does not help out.
  expect(() => issue([line(21, 'A')])).toThrow('批次A 库存不足，还差1')
  // Without a batch even 1 is refused, although 60 lie in the warehouse.
  expect(() => issue([line(1, '')])).toThrow('库存不足')
  // A return has an operation of its own, and the one for issues does not take its type.
  expect(() => issue([], {invInoutType: '2'})).toThrow('退料入库')
  // However it is typed, it is the same one.
  const first = issue([line(20, 'a '), line(12, 'Ｂ')])
  // Topped up, for the other factory and dated yesterday, which gives the reports a second type,
  // factory and day to keep apart.
  issue([line(3, 'B')], {invInoutType: '1', providerId: G, billTime: `${today(-1)} 08:00:00`})
  // No factory is named, so the report below counts this one under the house itself.
  issue([line(1, 'B')], {providerId: undefined})
  // A went down to 0 and is no longer listed; B has 40 - 12 - 3 - 1 = 24 left.
  expect(batches()).toEqual(['B 24'])
  // Taken are 20 + 12 + 3 + 1 = 36. The 3 topped up do not lessen the need, so 40 - 33 = 7 remain
  // to be issued, and with 24 in stock the lack is 7 - 24 = -17, a surplus.
  expect(need()).toMatchObject({
    stdDosage: 40,
    takenNum: 36,
    invNum: 24,
    restNum: 7,
    invLackNum: -17,
    lastTakenBatchNo: 'B',
  })

  // What a factory has is in no batch; it comes back into any.
  expect(() => giveBack([line(4, 'A')], {providerId: G})).toThrow('库存不足，还差1')
  // A disabled factory gets nothing more, but the next step shows that it can still give back what
  // it has.
  books.setFlag('processingFactory', F, 0)
  expect(() => issue([line(1, 'B')])).toThrow('已停用')
  // Batch A was used up and appears again with what comes back; '0' is taken as a batch like the
  // others.
  const returned = giveBack([line(1.5, 'A'), line(0.5, '0')])
  expect(batches()).toEqual(['0 0.5', 'A 1.5', 'B 24'])

  const of = {producePlanId: plan, wrapper: true}
  const total = ({rows}: Row) => rows.reduce((sum: number, row: Row) => sum + row.num, 0)
  // Returns are counted apart and do not lower what was sent.
  expect(ask('fabric-taken-bill-summaryByProducePlan', of)).toMatchObject({send: 36, refund: 2})
  expect(total(ask('trade-report-fabricTakenByPlan', {...of, inOutTypes: '0,1'}))).toBe(36)
  expect(ask('trade-report-fabricTakenByPlan', {...of, inOutTypes: '2'}).rows).toMatchObject([
    {fabricId: cloth, fabricCode: 'K', fabricName: '布', colorName: 'r', num: 2},
  ])
  // F got 20 + 12 in one bill and gave back 1.5 + 0.5. The 3 for G are in its takenNum although
  // they were topped up.
  expect(report('fabricTakenDosageStatisticsGroupVuzavad').rows).toMatchObject([
    {vuzavadName: '本厂', takenNum: 1, refundNum: 0, dosageNum: 0},
    {vuzavadId: F, vuzavadName: 'F', takenNum: 32, refundNum: 2},
    {vuzavadId: G, takenNum: 3},
  ])
  const range = {startDate: `${today(-9)} 00:00:00`, endDate: `${today()} 23:59:59`}
  const days = report('fabricTakenDosageStatisticsGroupByProviderIdAndDate', range)
  // One row for each factory and day: only the bill for G is of yesterday.
  expect(days).toMatchObject({
    total: 3,
    rows: [{takenNum: 1}, {date: today().slice(5), takenNum: 32, refundNum: 2}, {takenNum: 3}],
  })
  const ofDay = {...of, processingVuzavadId: F, date: today()}
  expect(total(ask('trade-report-vuzavadTakenBillDetail', {...ofDay, inOutType: 0}))).toBe(32)
  expect(total(ask('trade-report-vuzavadTakenBillDetail', {...ofDay, inOutType: 2}))).toBe(2)

  // F has 32 - 2 = 30 left, but undoing the issue would take 32 from it, so 2 are missing. The
  // return must be deleted first.
  expect(() => ask('fabric-taken-bill-deleteBill', {id: first.id})).toThrow('“F”的 布 r 库存不足，还差2')
  ask('fabric-taken-bill-refund-deleteBill', {id: returned.id})
  ask('fabric-taken-bill-deleteBill', {id: first.id})
  // Without the first bill 36 - 32 = 4 remain taken, and the stock is 24 + 32 = 56.
  expect(need()).toMatchObject({takenNum: 4, invNum: 56})
  checkSums(db)

  // Cloth that was disabled is bought for the plan that takes it, and for nobody else.
  books.setFlag('fabric', cloth, 0)
  const more = [{fabricId: cloth, colorId: red, num: 1, price: 20}]
  expect(() => order(more)).toThrow('“布”已停用')
  // The plan on the order is what makes the difference: the same lines were refused without it.
  expect(order(more, {producePlanId: plan}).id).toBeGreaterThan(0)
})

test('a bill reads as its screens need it, each material’s by itself', () => {
  const {ask, books, house, answer, sessionId, red, cloth, trims, buttons, mm, black, plan, F, header, issue} =
    issuing()
  ask('fabric-pur-bill-saveBill', {jsonParam: {mainBean: header, details: [{fabricId: cloth, colorId: red, num: 5}]}})
  const {id, billNo} = issue([{fabricId: cloth, colorId: red, num: '2'}])
  const goods = {accessoriesId: buttons, spec1Id: mm, spec2Id: black}
  const mainBean = {providerId: header.providerId, invId: trims}
  ask('accessories-pur-bill-saveBill', {jsonParam: {mainBean, details: [{...goods, originalNum: 1}]}})
  // Each bill has a single line; more goes into its header, as with the cloth.
  const issueTrims = (line: Row, more: Row = {}) =>
    ask('accessories-taken-bill-saveFull', {
      jsonParam: {mainBean: {producePlanId: plan, invId: trims, providerId: F, ...more}, details: [line]},
    })
  // Buttons need both specs, and a cloth's id is not accepted as that of a trim.
  expect(() => issueTrims({...goods, spec2Id: undefined, num: '5'})).toThrow('纽扣没有15mm')
  expect(() => issueTrims({...goods, accessoriesId: cloth, num: '5'})).toThrow('不是辅料')
  // The strategy is sent with the bill but kept on the plan, as a number.
  const other = issueTrims({...goods, num: '40', numUnit: 1}, {accessoriesTakenStrategy: '2'})
  expect(books.find('producePlan', plan).accessoriesTakenStrategy).toBe(2)

  const planNo = books.find('producePlan', plan).billNo
  const list = (material: string, fields: Row = {}) =>
    ask(`${material}-taken-bill-list`, {producePlanId: plan, wrapper: true, pageSize: 0, ...fields}).rows
  // Both bills belong to the same plan, yet each list shows only those of its own material.
  expect(list('fabric')).toMatchObject([
    {id, billNo, producePlanNo: planNo, totalNum: 2, invInoutType: 0, qzCaption: {providerId: 'F', recorderId: '厂长'}},
  ])
  // Finds the bill by the style's number, so it has to come before that number is removed below.
  expect(list('accessories', {searchToken: 'T1'})).toMatchObject([{id: other.id, totalNum: 40}])
  // A style without a number is called by its name.
  const style = books.find('style', books.find('producePlan', plan).productId)
  books.change('style', style.id, {code: null})
  expect(list('fabric')).toMatchObject([{styleName: style.name}])
  const full = (material: string, id: unknown) => ask(`${material}-taken-bill-getFull`, {id, wrapper: true})
  expect(full('fabric', id).details).toMatchObject([
    {fabricId: cloth, fabricCode: 'K', fabricUnitName: '米', num: 2, qzCaption: {colorId: 'r'}},
  ])
  expect(full('accessories', other.id).details).toMatchObject([
    {accessoriesName: '纽扣', accessoriesUnitName: '个', qzCaption: {spec1Id: '15mm', spec2Id: '黑'}},
  ])
  // The bill exists, but it is one of cloth: asked for as trims it must not be found.
  expect(() => full('accessories', id)).toThrow('不存在')
  // An id of 0, as text or number, asks for an empty form, which already proposes the warehouse of
  // its material.
  expect([full('fabric', '0'), full('accessories', 0)]).toMatchObject([
    {mainBean: {qzCaption: {invId: '仓1'}}},
    {mainBean: {invId: trims}},
  ])

  // The printer has to be saved first, as the print job refers to its id.
  const pc = {printChannelId: 6, connectTypeId: 4, scene: '0', params: {proxyId: '1'}}
  const {data} = answer({apiKey: 'qz-print-printer-save', sessionId, jsonParam: pc})
  ask('trade-printAccessoriesTakenBill', {printConfigId: data.id, billId: other.id})
  expect(house.outbox.entries[0]?.title).toContain('辅料发料单')
  // The style lost its number above, so the printed sheet shows its name in that place.
  expect(publishBill(books, 'materialIssue', Number(other.id)).sheet.facts).toContainEqual(['款号', style.name])
})

test('a plan’s fabric is bought, received and issued at once, or not at all', () => {
  const {ask, db, red, cloth, cloths, supplier, plan, F, need} = issuing()
  // The 38 of purBillNum is what is later counted as taken, not the 10 of num.
  const details = [{fabricId: cloth, colorId: red, num: 10, price: 20, airGap: 95, purBillNum: '38'}]
  const trade = {mainBean: {providerId: supplier, invId: cloths, srcType: 1, producePlanId: plan}, details}
  const atOnce = {trades: [trade], autoWarehousing: 1, autoTakenOut: 1, purInDate: today(), takenOutType: '1'}
  // Issuing at once needs a factory to issue to. Without it the whole request fails, and the empty
  // list after it shows that not even the order was kept.
  expect(() => ask('fabric-pur-order-batchSave', {jsonParam: atOnce})).toThrow('领料加工厂')
  expect(ask('fabric-pur-order-list').total).toBe(0)
  // The 38 come in and go straight out to F, so the stock ends at 0. As they are issued with type
  // 1, the lack stays at the full 40.
  ask('fabric-pur-order-batchSave', {jsonParam: {...atOnce, processingVuzavadId: F}})
  // What is topped up replaces what was spoilt.
  expect(need()).toMatchObject({stdDosage: 40, takenNum: 38, invNum: 0, invLackNum: 40, purchaseNum: 0})
  expect(ask('fabric-taken-bill-list', {producePlanId: plan}).rows).toMatchObject([{invInoutType: 1, providerId: F}])
  // Both are of the chosen day.
  ask('fabric-pur-order-batchSave', {jsonParam: {...atOnce, purInDate: today(-3), processingVuzavadId: F}})
  const days = (kind: string) => ask(`fabric-${kind}-list`).rows.map((row: Row) => row.billTime.slice(0, 10))
  // Both lists begin with the latest day, and the issue has the day of its receipt, not the day it
  // was entered.
  expect([days('pur-bill'), days('taken-bill')]).toEqual(Array(2).fill([today(), today(-3)]))
  checkSums(db)
})

test('cloth is issued from where it lies, also from a closed warehouse, and comes back to an open one', () => {
  const {ask, books, red, cloth, cloths, header, plan} = issuing()
  const open = books.save('inventory', {mainBean: {name: '新仓', typeId: 1}}).id
  // Gives two warehouses: first the one that cloth comes back to, then the one it is issued from.
  const proposed = () => {
    const {fabricInventory, fabricsFrom} = ask('produce-plan-getFull', {id: plan, partBit: 4})
    return [fabricInventory.id, fabricsFrom.id]
  }
  books.setFlag('inventory', cloths, 0)
  // Nothing lies in the closed warehouse yet, so the open one is proposed for both.
  expect(proposed()).toEqual([open, open])
  // Opened just for the purchase and closed again after it, which leaves cloth in a closed
  // warehouse.
  books.setFlag('inventory', cloths, 1)
  ask('fabric-pur-bill-saveBill', {jsonParam: {mainBean: header, details: [{fabricId: cloth, colorId: red, num: 5}]}})
  books.setFlag('inventory', cloths, 0)
  // Now the two differ: cloth is taken from where it lies, but returns go only to the open one.
  expect(proposed()).toEqual([open, cloths])
  // An offcut in the open one is no reason to pass the rolls over.
  const offcut = {mainBean: {...header, invId: open}, details: [{fabricId: cloth, colorId: red, num: 0.1}]}
  ask('fabric-pur-bill-saveBill', {jsonParam: offcut})
  expect(proposed()).toEqual([open, cloths])
})
