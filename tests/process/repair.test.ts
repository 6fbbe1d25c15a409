// @vitest-environment happy-dom
import {beforeEach, expect, test} from 'vitest'
import {type ChosenSku, SkuQuantitySheetStore} from '@/component/quantities/sku-quantity-sheet'
import {ChooseMatType, RepairType} from '@/core/enums'
import {container} from '@/core/inject'
import {MatManageStore} from '@/material/style-list/styleListStore'
import {AddDefectiveRepairStore} from '@/process/repair/addStore'
import {DefectiveRepairListStore} from '@/process/repair/listStore'
import {DefectiveRepairStatisticStore} from '@/process/repair/statistics'
import {styleToPlan} from '../produce/factory'
import {openPhone, type Phone} from '../shell/openScreens'

/**
 * These four are assigned anew before each test. The helpers below read them when called, so they
 * work only inside a running test.
 */
let app: Phone
let warehouses: number[]
let mender: number
let sku: ChosenSku

/** One warehouse has 10 defective and 40 good ones, the other 3 defective ones. */
beforeEach(async () => {
  app = await openPhone()
  const {books} = app
  const {productId, colors, sizes, newPlan} = styleToPlan(app)
  const producePlanId = newPlan(60)
  books.change('producePlan', producePlanId, {flag: 1})
  warehouses = ['成品仓', '次品仓'].map(name => books.save('inventory', {mainBean: {name, typeId: 4}}).id)
  const cell = {spec1Id: colors[0], spec2Id: sizes[0]}
  const [first, second] = warehouses
  // Quality 2 marks defective garments and 1 good ones. A bill going out is checked against the
  // first kind, a bill coming back shows the second.
  const details = [
    {...cell, invId: first, qualityFlag: 2, num: 10},
    {...cell, invId: first, qualityFlag: 1, num: 40},
    {...cell, invId: second, qualityFlag: 2, num: 3},
  ]
  books.save('parameter', {mainBean: {code: 'process_plan_can_inv_by_unlimited', val: '1'}})
  books.save('planStockIn', {mainBean: {producePlanId}, details})
  mender = books.save('processingFactory', {mainBean: {name: '新塘车缝加工部'}}).id
  const names = {color: '黑色', size: 'S', code: 'A1', name: '卫衣'}
  const ids = {key: '', styleId: productId, spec1Id: String(colors[0]), spec2Id: String(sizes[0])}
  // The '13' is the defective stock of both warehouses together, 10 + 3, so a row that still shows
  // it has not yet been narrowed to one warehouse.
  sku = {...names, ...ids, imageUrls: [], purchaseNum: '0', invnum: '13', num: '10', total: 0}
})

/**
 * The type has to be set before opening. Some tests hold two of these bills at once, so each call
 * must yield a store of its own.
 */
async function bill(type: RepairType) {
  const store = container.resolve(AddDefectiveRepairStore)
  store.setUp(type)
  await store.open()
  return store
}
/**
 * Both warehouses get the same label, so only paramValue tells the store which one is meant.
 */
function fill(store: AddDefectiveRepairStore, invId?: number) {
  const [value, processorTypeId] = ['新塘车缝加工部', 3]
  store.updateItemPropsForKey('repairerId', {value, paramValue: mender, chosen: {processorTypeId}})
  store.updateItemPropsForKey('invId', {value: '仓', paramValue: invId})
}

test('ten go out to be repaired, four come back: six are still there', async () => {
  const out = await bill(RepairType.repair)
  await expect(out.save()).rejects.toThrow('请先选择加工厂/工厂')
  fill(out, warehouses[1])
  await expect(out.save()).rejects.toThrow('请先选择款')
  // The same garment twice makes one section with two rows, and the empty number counts as
  // nothing: 10 + 0 = 10.
  out.add([sku, {...sku, num: ''}])
  expect([out.sections.length, [...out.selectedProductCount.values()]]).toEqual([1, [10]])
  await out.fetchInvNum()
  expect(out.lines.map(({invnum}) => invnum)).toEqual(['3', '3'])
  await expect(out.save()).rejects.toThrow()
  fill(out, warehouses[0])
  // A failed request must not leave the '3' of the former warehouse standing, hence the dashes.
  // The canned answer has to be deleted before the next fetch can reach the books again.
  app.answers['qz-fact-erp-inv-matProductInvSkuRealTime'] = {code: -1, msg: '网络错误'}
  await expect(out.fetchInvNum()).rejects.toThrow('网络错误')
  expect(out.lines.map(({invnum}) => invnum)).toEqual(['–', '–'])
  delete app.answers['qz-fact-erp-inv-matProductInvSkuRealTime']
  await out.fetchInvNum()
  expect(out.lines.map(({invnum}) => invnum)).toEqual(['10', '10'])
  // Negative, fractional and non-numeric entries are refused with the row's code, colour and size
  // in the message. The second argument of expect names the failing entry in the test report.
  for (const num of ['-2', '1.5', '两件']) {
    out.changeLine(1, {num})
    await expect(out.save(), num).rejects.toThrow('A1 黑色 S 数量')
  }
  // Zero is accepted where '-2' is not, so the whole bill amounts to the ten of the first row.
  out.changeLine(1, {num: '0'})
  await out.save()

  const back = await bill(RepairType.in)
  fill(back, warehouses[0])
  back.add([{...sku, num: '11'}])
  await back.fetchInvNum()
  await back.fetchRepairing()
  // Coming back, invnum shows the 40 good ones, while repairing shows the 10 that the bill saved
  // above sent out.
  expect(back.lines[0]).toMatchObject({invnum: '40', repairing: '10'})
  // He has nothing of all other styles.
  app.books.save('style', {mainBean: {...app.books.find('style', Number(sku.styleId)), id: undefined, code: 'B2'}})
  const picker = container.resolve(MatManageStore)
  picker.setUp({chooseMatType: ChooseMatType.in, repairerId: back.returnerId})
  await picker.fetchData()
  expect(picker.source.map(({id}) => id)).toEqual([Number(sku.styleId)])
  const sheet = container.resolve(SkuQuantitySheetStore)
  const {spec1Ids, spec2Ids} = app.books.find('style', Number(sku.styleId))
  const style = {id: sku.styleId, spec1Ids: spec1Ids ?? '', spec2Ids: spec2Ids ?? ''}
  const opened = {
    productInfo: {...style, qzCaption: {spec1Ids: '黑色,本白', spec2Ids: 'S,M'}},
    ...{invId: warehouses[0], repairerId: back.returnerId, providerId: undefined, chooseMatType: ChooseMatType.in},
  }
  sheet.open(opened)
  await sheet.fetchInv()
  // The sheet proposes everything still at the mender, 10, and not the 40 in stock.
  expect(sheet.selectedSkus).toMatchObject([{num: '10', repairing: '10', invnum: '40'}])
  // Picked once more, a style is proposed without what stands in the bill.
  back.changeLine(0, {num: '7'})
  // With 7 already in the bill, 10 - 7 = 3 are proposed, while repairing stays at 10 because
  // nothing has been saved yet.
  sheet.open({...opened, taken: back.takenOf(sku.styleId)})
  await sheet.fetchInv()
  expect(sheet.selectedSkus).toMatchObject([{num: '3', repairing: '10'}])
  // Eleven would fit within the 40 in stock, so the limit that refuses it is the 10 still being
  // repaired.
  back.changeLine(0, {num: '11'})
  await expect(back.save()).rejects.toThrow()
  back.changeLine(0, {num: '4'})
  await back.save()

  const report = container.resolve(DefectiveRepairStatisticStore)
  await report.fetchData()
  expect(report.source).toMatchObject([{code: 'A1', repairNum: 10, receiveNum: 4, diffNum: 6}])
  // This looks at the last request sent, so it has to follow the report's fetch directly. An unset
  // filter must be left out altogether, since a key holding undefined would still count as a
  // property.
  expect(app.sent.at(-1)).not.toHaveProperty('repairerTypeId')
})

test('a warehouse is proposed only where there is no other', async () => {
  expect((await bill(RepairType.repair)).invId).toBeUndefined()
  // Flag 0 takes the second warehouse out of the choice, which leaves a single one to propose.
  app.books.setFlag('inventory', warehouses[1] ?? 0, 0)
  const store = await bill(RepairType.repair)
  // A proposed warehouse must not count as an edit by the user, so hasChanged stays false.
  expect([store.invId, store.hasChanged]).toEqual([warehouses[0], false])
})

test('where somebody else was quicker the rows say how many defective ones are left', async () => {
  const [mine, other] = [await bill(RepairType.repair), await bill(RepairType.repair)]
  // Both bills read the stock before either is saved, so each believes 10 are there, though
  // together they ask for 16.
  for (const store of [mine, other]) {
    fill(store, warehouses[0])
    store.add([{...sku, num: '8'}])
    await store.fetchInvNum()
  }
  await other.save()
  await expect(mine.save()).rejects.toThrow('别人刚刚动过这些数量')
  // The refused save refreshes the stock to 10 - 8 = 2 but keeps the 8 that was typed.
  expect(mine.lines).toMatchObject([{invnum: '2', num: '8'}])
})

test('each sort has its own list; a bill that is voided leaves it, and gives the garments back', async () => {
  for (const num of ['2', '3']) {
    const out = await bill(RepairType.repair)
    fill(out, warehouses[0])
    out.add([{...sku, num}])
    await out.fetchInvNum()
    await out.save()
  }
  const list = container.resolve(DefectiveRepairListStore)
  await list.fetchData()
  // The bill saved last comes first, so the one voided below is the bill of 3.
  expect(list.source.map(({totalNum, details}) => [totalNum, details?.length])).toEqual([
    [3, 1],
    [2, 1],
  ])
  if (list.source[0]) await list.invalidateBill(list.source[0])
  // The list is not fetched again here: voiding itself has to drop the row.
  expect(list.source).toHaveLength(1)
  const out = await bill(RepairType.repair)
  fill(out, warehouses[0])
  out.add([sku])
  await out.fetchInvNum()
  // Of 10 defective ones, 3 + 2 went out and the voided 3 came back: 10 - 5 + 3 = 8.
  expect(out.lines[0]?.invnum).toBe('8')
  list.setType(RepairType.in)
  await list.fetchData()
  expect(list.source).toEqual([])
})

test('the same garments go out to be repaired once, and come back once, whoever enters them', async () => {
  // The order matters, since the returns in the second round need the 8 garments sent out in the
  // first.
  for (const type of [RepairType.repair, RepairType.in]) {
    const [one, other] = [await bill(type), await bill(type)]
    for (const store of [one, other]) {
      fill(store, warehouses[0])
      store.add([{...sku, num: '4'}])
      await store.fetchInvNum()
      await store.fetchRepairing()
    }
    await one.save()
    // The amounts would suffice, as 4 + 4 is below 10. What stops the second bill is that the
    // numbers changed after it had read them.
    await expect(other.save()).rejects.toThrow('别人刚刚动过这些数量')
    // Whoever has looked again means others.
    await other.save()
  }
  // The books keep totals multiplied by 10,000, so 40_000 stands for 4 garments. Two bills in each
  // table show that the refused saves left nothing behind.
  const sums = (['repairOut', 'repairIn'] as const).map(table => app.books.where(table, {}).map(bill => bill.totalNum))
  expect(sums).toEqual([
    [40_000, 40_000],
    [40_000, 40_000],
  ])
})
