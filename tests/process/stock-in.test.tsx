// @vitest-environment happy-dom
import {screen} from '@testing-library/react'
import {beforeEach, expect, test} from 'vitest'
import {BillType} from '@/core/enums'
import {container} from '@/core/inject'
import {WattingForPurInEditStore} from '@/process/awaiting/edit'
import {askQuantities} from '@/process/batch-in/quantitySheet'
import {ProduceBatchPurInStore} from '@/process/batch-in/store'
import {ProcessOutSourceListStore} from '@/process/bills/listStore'
import {styleToPlan} from '../produce/factory'
import {openPhone, openScreens, type Phone, press} from '../shell/openScreens'

/**
 * Set anew before each test. The tests reach the style through `cell` and `product`, which read it
 * only when they are called.
 */
let app: Phone
let style: ReturnType<typeof styleToPlan>
let invId: number
/**
 * The key under which quantities are kept: colour, underscore, size. The colour is the first one
 * throughout, so only the size varies.
 */
const cell = (size: number) => `${style.colors[0]}_${style.sizes[size]}`

beforeEach(async () => {
  app = await openPhone()
  style = styleToPlan(app)
  invId = app.books.save('inventory', {mainBean: {name: '成品仓', typeId: 4}}).id
  // Two plans lack 10 each, black in S.
  for (const num of [10, 10]) app.books.change('producePlan', style.newPlan(num), {flag: 1})
})

/**
 * The style in the form in which a picker hands it over: ids from the books, with the names beside
 * them in the same order.
 */
const product = () => {
  const {id, code, name, spec1Ids, spec2Ids} = app.books.find('style', style.productId)
  const qzCaption = {spec1Ids: '黑色,本白', spec2Ids: 'S,M'}
  return {id, code, name, spec1Ids, spec2Ids, qzCaption} as any
}

test('a style begins with what is in production; what was entered before is still there', async () => {
  openScreens({})
  // Not awaited yet: the promise is settled only when the user confirms the sheet below.
  const first = askQuantities({product: product()})
  // The sum is there a moment before the sheet is ready.
  await screen.findByText('入库数量')
  await screen.findAllByText('20')
  await press('确认')
  // `skus` is what the user wants to stock in, `open` what was lacking when he looked, 10 + 10 of
  // both plans. The stores below are given both.
  expect(await first).toEqual({skus: {[cell(0)]: '20'}, open: {[cell(0)]: '20'}})
  // The earlier 7 takes precedence over the proposed 20, but `open` is still reported as 20.
  const again = askQuantities({product: product(), skus: {[cell(0)]: '7'}})
  await screen.findByText('入库数量')
  await screen.findAllByText('7')
  await press('确认')
  expect(await again).toEqual({skus: {[cell(0)]: '7'}, open: {[cell(0)]: '20'}})
})

/** Of the 20 that both plans lack. */
const entered = (num: string) => ({skus: {[cell(0)]: num}, open: {[cell(0)]: '20'}})

test('of two keepers who have the same ten pieces before them one stocks them in, and the other is told', async () => {
  const [one, other] = [container.resolve(ProduceBatchPurInStore), container.resolve(ProduceBatchPurInStore)]
  // Stocking in before the processes are finished has to be allowed first, or the saves would be
  // refused. Allowing it through one store serves the other as well.
  await one.enableCanInvByUnlimited()
  for (const [store, num] of [
    [one, '10'],
    [other, '20'],
  ] as const) {
    await store.open()
    // One keeper typed 10 and the other left the proposed 20. As that equals what was open, it
    // counts as a proposal and may be replaced later.
    store.setStyle(product(), entered(num))
    store.updateItemPropsForKey('invId', {value: '成品仓', paramValue: invId})
  }
  await one.save()
  // Of the 20 that this keeper saw only 10 are left, so he is stopped once and shown the new
  // number.
  await expect(other.save()).rejects.toThrow('别人刚刚动过这些数量')
  // What was only proposed is what is left.
  expect(other.totalNum).toBe(10)
  // Who hears that more is lacking by now isn't stopped.
  app.books.change('producePlan', style.newPlan(5), {flag: 1})
  await other.save()
  // The other now saves his 10. The new plan raised what is lacking to 15, and that is no reason
  // to stop him again.
  expect(app.books.where('planStockIn', {}).map(bill => bill.totalQualifiedNum)).toEqual([100_000, 100_000])
})

test('the oldest plans are filled; what is too much is told and stays out', async () => {
  const store = container.resolve(ProduceBatchPurInStore)
  await store.open()
  store.setStyle(product(), entered('25'))
  // The surplus isn't cut off on entry: the sheet shows 25 although 20 are lacking. Only the save
  // divides it.
  expect([store.totalNum, store.selectSKU.get(String(style.productId))]).toEqual([25, 25])
  store.updateItemPropsForKey('invId', {value: '成品仓', paramValue: invId})
  await expect(store.save()).rejects.toThrow('未完成工序可直接入库')
  await store.enableCanInvByUnlimited()
  expect(store.bizParamStore.canInvByUnlimited).toBe(true)
  store.updateItemPropsForKey('toHFN', {paramValue: true})
  // The switch alone isn't enough, a shop has to be chosen with it. Turned off again, it no longer
  // blocks the save.
  await expect(store.save()).rejects.toThrow('请选择禾帆门店，因为选择了入库到禾帆')
  store.updateItemPropsForKey('toHFN', {paramValue: false})
  const {data} = await store.save()
  // 25 entered less 10 for each of the two plans leaves 5, and these are reported back with style,
  // colour and size.
  expect(data.rows).toMatchObject([{productCode: 'A1', spec1Name: '黑色', spec2Name: 'S', num: 5}])
  expect(app.books.where('planStockIn', {}).map(bill => bill.totalQualifiedNum)).toEqual([100_000, 100_000])
  // An empty quantity takes the style off the sheet.
  store.setStyle(product(), entered(''))
  expect(store.lines).toHaveLength(0)
})

test('what is awaited comes in once, also from two phones', async () => {
  const {id} = app.books.save('outsourceProduceBill', {
    mainBean: {producePlanId: app.books.where('producePlan', {})[0]?.id},
    details: [{spec1Id: style.colors[0], spec2Id: style.sizes[0], num: 10}],
  })
  const open = async () => {
    const store = container.resolve(WattingForPurInEditStore)
    store.setBill({billType: BillType.WattingPurIn, id})
    await store.open()
    return store
  }
  // Both phones are opened before either saves, so both propose the full 10.
  const [one, other] = [await open(), await open()]
  expect(one.quantities.total).toBe(10)
  // A sheet whose total is nothing is refused, and the number can be entered afterwards.
  one.quantities.set(cell(0), '')
  await expect(one.save()).rejects.toThrow('请输入入库数量!')
  one.quantities.set(cell(0), '6')
  await one.save()
  await expect(other.save()).rejects.toThrow('别人刚刚动过这些数量')
  // What is left takes the place of what was proposed.
  expect(other.quantities.total).toBe(4)
  // The rest of 4 is stocked in, and its slip is then voided. The 4 are awaited again, while the 6
  // of the first phone stay in.
  const {id: slip} = (await other.save()).data
  app.books.setFlag('garmentPurBill', slip, -1)
  expect((await open()).quantities.total).toBe(4)
  // What the plan has stocked in by itself isn't proposed once more.
  app.books.save('parameter', {mainBean: {code: 'process_plan_can_inv_by_unlimited', val: '1'}})
  const [spec1Id, spec2Id] = [style.colors[0], style.sizes[0]]
  const producePlanId = app.books.find('outsourceProduceBill', id).producePlanId
  // The plan takes in 3 of the remaining 4 by its own bill, so the next sheet proposes 1.
  app.books.save('planStockIn', {
    mainBean: {producePlanId},
    details: [{spec1Id, spec2Id, invId, qualityFlag: 1, num: 3}],
  })
  expect((await open()).quantities.total).toBe(1)
})

test('each list voids by its own right', () => {
  const store = container.resolve(ProcessOutSourceListStore)
  const right = () => (store as any).rights.invaild.id
  expect(right()).toBe('2010-80-30-2')
  // One store serves both lists, and `setUp` decides which. The right to void has to follow, or
  // the users of one list could void in the other.
  store.setUp(true)
  expect(right()).toBe('2010-80-40-2')
})
