// @vitest-environment happy-dom
import {beforeEach, expect, test} from 'vitest'
import {BillType} from '@/core/enums'
import {container} from '@/core/inject'
import {InvOutDetailStore} from '@/inventory/issue/invOutDetailStore'
import {BindSKUStore} from '@/produce/client-orders/bindSheet'
import {OrderByProductDetailStore, OrderByProductStore} from '@/produce/client-orders/byStyle'
import {ShopOrderStore} from '@/produce/client-orders/demands'
import {RelationProviderListStore} from '@/produce/client-orders/shopProviders'
import {FabricListStore} from '@/produce/plan-needs'
import {ProductionPlanTransmitStore} from '@/produce/plan-operations/transmitSheet'
import {BatchPurchaseDetailStore, PurchaseType} from '@/purchase/batch/batchPurchaseStore'
import {PurchaseBillStore} from '@/purchase/bill/purchaseBillStore'
import {today} from '../../server/time'
import {openPhone, type Phone} from '../shell/openScreens'
import {styleToPlan} from './factory'

/**
 * Set anew before each test, so a test takes `books` from it inside its own body; while the module
 * loads it is still undefined.
 */
let app: Phone
beforeEach(async () => {
  app = await openPhone()
})

/**
 * Writes both halves of a field: `value` gets the text form, `paramValue` the id in its own type,
 * so a later `toBe` on `paramValue` compares number with number. An empty string leaves the field
 * without a choice.
 */
const choose = (form: {updateItemPropsForKey: (key: any, props: object) => void}, key: string, id: unknown) =>
  form.updateItemPropsForKey(key, {value: String(id), paramValue: id})

// Both demands share the client, the style code and the two spec names, and differ in `num` alone.
// Binding the first is therefore enough for both to pass `checkItem`, and the totals further down
// are 5 + 10 = 15.
test("what a client calls by his own names is matched once, and becomes a plan's quantities", async () => {
  const {books} = app
  const {productId, colors, sizes} = styleToPlan(app)
  const clientId = books.save('client', {mainBean: {name: '云裳'}}).id
  for (const num of [5, 10]) {
    const theirs = {partnerSpuCode: 'X9', partnerSpec1Name: '黑', partnerSpec2Name: '小'}
    books.save('orderDemand', {mainBean: {clientId, num, partnerOrderDate: `${today()} 08:00:00`, ...theirs}})
  }
  const list = container.resolve(ShopOrderStore)
  await list.fetchData()
  const [first] = list.source
  if (!first) throw new Error('no demand')
  // `checkItem` throws at once and so needs the wrapping function; `bindSKU` and the saves return
  // promises and are checked with `rejects`.
  expect(() => list.checkItem(first)).toThrow('请先进行绑定操作!')
  const sheet = container.resolve(BindSKUStore)
  // The captions stand in the same order as the joined ids, so that one position points at a
  // colour's name and at its id alike.
  const captions = {spec1Ids: '黑色,本白', spec2Ids: 'S,M'}
  sheet.setup(
    {id: productId, spec1Ids: colors.join(), spec2Ids: sizes.join(), qzCaption: captions} as never,
    String(first.id),
  )
  await expect(sheet.bindSKU()).rejects.toThrow('请选择要关联的颜色尺码!')
  // Both calls take positions, not ids: 1 is 本白 and 0 is S. The client's 黑 thus ends at
  // `colors[1]`, which a fallback to the first colour could not produce.
  sheet.chooseColor(1)
  sheet.chooseSize(0)
  await sheet.bindSKU()

  // The rows held so far were read before the binding, so the list is fetched again before they
  // are checked.
  await list.fetchData()
  for (const demand of list.source) list.checkItem(demand)
  expect([list.totalNum, list.produceOrderInfo.productId]).toEqual([15, productId])
  expect(list.produceOrderInfo.skus[0]).toMatchObject({colorId: colors[1], spec: sizes[0]})

  const styles = container.resolve(OrderByProductStore)
  await styles.fetchData()
  expect(styles.source).toMatchObject([{productId, num: 15}])
  const detail = container.resolve(OrderByProductDetailStore)
  detail.setStyle(styles.source[0] as never)
  await detail.fetchData()
  expect(detail.skus).toEqual([])
  // One toggle of the first row takes in the whole 15 as two skus. Fetching again drops the
  // selection, so nothing stays chosen from rows that have been replaced.
  detail.toggle(detail.source[0] as never)
  expect([detail.totalNum, detail.skus.length]).toEqual([15, 2])
  await detail.fetchData()
  expect(detail.skus).toEqual([])
})

test('the links to shops aren’t saved away before their list has come', async () => {
  // Nothing is fetched before `save`, so it is the missing list that makes it reject. Without the
  // `await` the test could end before the rejection is looked at.
  await expect(container.resolve(RelationProviderListStore).save()).rejects.toThrow('还没有加载完成')
})

test('what a plan lacks of fabric is bought, stocked in and handed out in one go', async () => {
  const {books} = app
  const {newPlan} = styleToPlan(app)
  // Ten pieces of the first colour at a dosage of 2 need 20 of the fabric, the number expected in
  // the row below. The second colour's fabric line adds nothing, as none of it is ordered.
  const producePlanId = newPlan(10)
  books.change('producePlan', producePlanId, {flag: 1})
  const providerId = books.save('provider', {mainBean: {name: '锦绣纺织', typeId: 1}}).id
  const invId = books.save('inventory', {mainBean: {name: '面料仓', typeId: 1}}).id
  const factory = books.save('processingFactory', {mainBean: {name: '车缝厂'}}).id
  const store = container.resolve(BatchPurchaseDetailStore)
  // With no skus handed over the sheet opens without lines, hence the refusal to save an empty
  // bill. `updateFabricChangedData` then brings in what the plan needs.
  store.setPlan({producePlanId, skus: [], hasTaken: false})
  await store.open()
  await expect(store.save()).rejects.toThrow('空单无法保存!')
  await store.updateFabricChangedData()
  const [row] = store.materialLines.rows
  expect(row?.num).toBe('20')
  // The supplier goes in before the last price is asked for, because a line without one is passed
  // over by `fetchLastPrice`, as the last test of these shows.
  store.changeSupplier(row, {id: providerId, name: '锦绣纺织'})
  await store.fetchLastPrice()
  store.updatePurchaseType(PurchaseType.TakeMaterial)
  choose(store, 'invId', invId)
  // The warehouse is filled by now, so what `save` still asks for under `TakeMaterial` is the
  // factory that gets the fabric.
  await expect(store.save()).rejects.toThrow('领料加工厂')
  choose(store, 'processingVuzavadId', factory)
  await store.save()
  // A single save has to leave one order, one purchase bill and one issue. Counts of exactly 1
  // also show that the two refused saves wrote nothing. The cast is there because `map` sees the
  // kinds as plain strings.
  const bills = ['fabricPurOrder', 'fabricPurBill', 'materialIssue'].map(kind =>
    books.where(kind as 'fabricPurOrder', {}),
  )
  expect(bills.map(rows => rows.length)).toEqual([1, 1, 1])
})

test('work is handed on from the only one who has it', async () => {
  const {books} = app
  const {newPlan, colors, sizes, productId} = styleToPlan(app)
  const id = newPlan(10)
  books.change('producePlan', id, {flag: 1})
  const [from, to] = ['车缝厂', '印花厂'].map(name => books.save('processingFactory', {mainBean: {name, typeId: 1}}).id)
  const [process] = books.where('process', {name: '裁剪'})
  const cell = {spec1Id: colors[0], spec2Id: sizes[0]}
  const work = {producePlanId: id, processId: process?.id, processorTypeId: 3}
  books.save('processOutBill', {mainBean: {...work, processVuzavadId: from, price: 2}, details: [{...cell, num: 8}]})

  // Each call builds a store of its own with figures read at that moment, as a separate phone
  // would have. The plan is set before `open`, and the process is chosen after it.
  const phone = async () => {
    const store = container.resolve(ProductionPlanTransmitStore)
    store.setPlan({id} as never)
    await store.open({})
    await store.chooseProcess({processId: process?.id, processName: '裁剪'} as never)
    return store
  }
  const store = await phone()
  // No source was chosen: with a single holder of the work, its 8 pieces are proposed straight
  // away.
  expect(store.quantities.total).toBe(8)
  // Quantities are keyed by colour id and size id joined with an underscore, and are typed as
  // text.
  store.quantities.set(`${colors[0]}_${sizes[0]}`, '3')
  choose(store, 'target', from)
  // Source and target are both `from` here, and work can't be handed to the one who already has
  // it.
  await expect(store.save()).rejects.toThrow('请选择不同加工厂/工人')
  choose(store, 'target', to)
  // Choosing a target sets the price, which is then read back from the form. The inner `id` is the
  // target's and hides the plan's.
  const priceFor = async (id: number, processorTypeId: number) => {
    await store.chooseTarget({id, name: '', processorTypeId})
    return store.itemPropsForKey('price', 'value')
  }
  // A worker of the house isn't paid as a factory is.
  const worker = books.save('staff', {mainBean: {name: '王大勇', staffType: 2}}).id
  const prices = [{processId: process?.id, price: 0.5}]
  books.save('piecePrice', {mainBean: {matProductId: productId}, details: prices})
  // The factory gets 2, the price on the bill the work came from; the worker gets the piece price
  // of 0.5. Asking for the factory again shows that the worker's price doesn't stick, and leaves
  // `to` as the target for the saves below.
  expect([await priceFor(to, 3), await priceFor(worker, 1), await priceFor(to, 3)]).toEqual(['2', '0.5', '2'])

  // Somebody else has taken some of it back meanwhile: what was typed stays, beside what is left.
  books.save('processReceiveBill', {
    mainBean: {...work, processVuzavadId: from, price: 2},
    details: [{...cell, num: 4, qualityFlag: 1}],
  })
  // The first save finds 8 − 4 = 4 left, stops and refreshes the holder's figure but keeps the
  // typed 3. As 3 still fits into 4, the same save goes through the second time.
  await expect(store.save()).rejects.toThrow('请核对后再保存')
  expect([store.factorys[0]?.diffNum, store.quantities.total]).toEqual([4, 3])
  await store.save()
  // `totalNum` is stored in ten-thousandths: 8 pieces are 80000 and 3 are 30000. A bill from the
  // refused save would show up here as a third row.
  const bills = books.where('processOutBill', {}).map(({processVuzavadId, totalNum}) => [processVuzavadId, totalNum])
  expect(bills).toEqual([
    [from, 80000],
    [to, 30000],
  ])

  // Of what another phone has handed on to the last piece nothing is proposed any more.
  const [first, second] = [await phone(), await phone()]
  // Both phones have read the same state, in which `to` holds 3 and `from` still 8 − 4 − 3 = 1.
  // With two holders the source has to be chosen. Once the first phone has moved the 3, the second
  // is refused and its quantities fall to 0.
  for (const other of [first, second]) {
    const holder = other.factorys.find(({processingVuzavadId}) => processingVuzavadId === to)
    if (holder) await other.chooseSource(holder)
    choose(other, 'target', from)
  }
  await first.save()
  await expect(second.save()).rejects.toThrow('请核对后再保存')
  expect([first.quantities.total, second.quantities.total]).toEqual([3, 0])
})

test('a worker who takes work over from another gets what a piece pays by now', async () => {
  const {books} = app
  const {newPlan, colors, sizes, productId: matProductId} = styleToPlan(app)
  const id = newPlan(10)
  books.change('producePlan', id, {flag: 1})
  // The default of 0 only satisfies the type: an element taken out of a mapped array may be
  // undefined, while `chooseTarget` is given a number.
  const [from, to = 0] = ['王大勇', '赵春燕'].map(name => books.save('staff', {mainBean: {name, staffType: 2}}).id)
  const processId = books.where('process', {name: '裁剪'})[0]?.id
  books.save('processOutBill', {
    mainBean: {producePlanId: id, processId, processVuzavadId: from, price: 0.4},
    details: [{spec1Id: colors[0], spec2Id: sizes[0], num: 8}],
  })
  // Goes through a new store on every call, so a price held from the first round can't answer the
  // second.
  const proposed = async () => {
    const store = container.resolve(ProductionPlanTransmitStore)
    store.setPlan({id} as never)
    await store.open({})
    await store.chooseProcess({processId, processName: '裁剪'} as never)
    await store.chooseTarget({id: to, name: '', processorTypeId: 1})
    return store.itemPropsForKey('price', 'value')
  }
  // Has to be read before the piece price is saved. Until then the 0.4 of the bill being taken
  // over is proposed; afterwards the piece price of 0.5 wins.
  const before = await proposed()
  books.save('piecePrice', {mainBean: {matProductId}, details: [{processId, price: 0.5}]})
  expect([before, await proposed()]).toEqual(['0.4', '0.5'])
})

test('what a plan has not got yet is handed to the issue; what is on its way is not bought once more', async () => {
  const {books} = app
  const {newPlan, fabric, cloth} = styleToPlan(app)
  const id = newPlan(10)
  books.change('producePlan', id, {flag: 1})
  const store = container.resolve(FabricListStore)
  store.setUp({id})
  await store.fetchData()
  // `dosage` is the need, 10 × 2 = 20, and `num` is what can be handed out now: 0, since nothing
  // is in stock.
  expect(store.toIssue).toMatchObject([{matId: fabric, spec1Id: cloth, num: '0', dosage: '20'}])
  expect(store.lacking).toHaveLength(1)

  const providerId = books.save('provider', {mainBean: {name: '锦绣纺织', typeId: 1}}).id
  const invId = books.save('inventory', {mainBean: {name: '面料仓', typeId: 1}}).id
  const line = {fabricId: fabric, colorId: cloth, num: 20, price: 5}
  // An order of 20 covers the need of 20 though nothing has arrived yet, so the next fetch finds
  // nothing lacking.
  books.save('fabricPurOrder', {mainBean: {providerId, invId}, details: [line]})
  await store.fetchData()
  expect(store.lacking).toEqual([])

  // The issue begins with the warehouse that has it, and says what is there.
  const other = books.save('inventory', {mainBean: {name: '二号面料仓', typeId: 1}}).id
  // Only 12 arrive, and in the other warehouse. The issue therefore opens with that one and
  // proposes 12 of the 20 needed.
  books.save('fabricPurBill', {mainBean: {providerId, invId: other}, details: [{...line, num: 12}]})
  await store.fetchData()
  const issue = container.resolve(InvOutDetailStore)
  // `issueInfo` comes from the needs as last fetched, so the fetch has to precede this call.
  issue.setUp(store.materialType, id, store.issueInfo)
  await issue.open()
  expect(issue.itemPropsForKey('invId', 'paramValue')).toBe(other)
  expect(issue.materialLines.rows).toMatchObject([{num: '12', invNum: 12}])
})

test('two who look at the same needs neither buy nor hand them out twice', async () => {
  const {books} = app
  const {newPlan, fabric, cloth} = styleToPlan(app)
  const id = newPlan(10)
  books.change('producePlan', id, {flag: 1})
  const providerId = books.save('provider', {mainBean: {name: '锦绣纺织', typeId: 1}}).id
  const invId = books.save('inventory', {mainBean: {name: '面料仓', typeId: 1}}).id
  const needs = container.resolve(FabricListStore)
  needs.setUp({id})
  await needs.fetchData()

  // Both orders start from the same `planInfo` and are open before either is saved, so each
  // believes that 20 are to be bought.
  const [buyer, other] = [container.resolve(PurchaseBillStore), container.resolve(PurchaseBillStore)]
  for (const order of [buyer, other]) {
    order.setUp(BillType.FabricPurchaseOrder, needs.planInfo)
    await order.open()
    choose(order, 'invId', '')
    choose(order, 'providerId', providerId)
    // Also while no warehouse is chosen yet.
    await order.fetchLastPrice()
    choose(order, 'invId', invId)
  }
  await buyer.save()
  // The second save compares its need with the present one, reports the change from 20 to 0 and
  // writes nothing, which leaves a single order.
  await expect(other.save()).rejects.toThrow('待采 20 → 0')
  expect(books.where('fabricPurOrder', {})).toHaveLength(1)

  // With 60 in stock there is enough for both issues of 20, so only the plan's need can stop the
  // second one, not an empty warehouse.
  books.save('fabricPurBill', {mainBean: {providerId, invId}, details: [{fabricId: fabric, colorId: cloth, num: 60}]})
  await needs.fetchData()
  const [keeper, second] = [container.resolve(InvOutDetailStore), container.resolve(InvOutDetailStore)]
  for (const issue of [keeper, second]) {
    issue.setUp(needs.materialType, id, needs.issueInfo)
    await issue.open()
    choose(issue, 'invId', invId)
  }
  await keeper.save()
  // The first refusal reports the changed need and takes the proposed amount away, so the same
  // save next fails for want of a number. Once 3 is typed it passes, although the plan needs no
  // more: 200_000 and 30_000 are 20 and 3 in ten-thousandths.
  await expect(second.save()).rejects.toThrow('待领 20 → 0')
  await expect(second.save()).rejects.toThrow('请输入数量')
  // More of it is handed out to who says so.
  for (const row of second.materialLines.rows) second.materialLines.set(row, 'num', '3')
  await second.save()
  expect(books.where('materialIssue', {}).map(({totalNum}) => totalNum)).toEqual([200_000, 30_000])
})

test('a fabric without a supplier keeps its price when the others get their last ones', async () => {
  const {books} = app
  const {newPlan, fabric, cloth} = styleToPlan(app)
  const producePlanId = newPlan(10)
  const providerId = books.save('provider', {mainBean: {name: '锦绣纺织', typeId: 1}}).id
  // Both lines carry a `purPrice` of 12, and the second differs in fabric id and in having a
  // supplier. Nothing was ever bought from that supplier, so its last price comes back empty and
  // replaces the 12, while the line without a supplier is left alone.
  const need = {fabricId: fabric, colorId: cloth, fabricType: 1, purchaseLackNum: 5, purPrice: 12}
  const skus = [need, {...need, fabricId: fabric + 1000, fabricProviderId: providerId}]
  const store = container.resolve(BatchPurchaseDetailStore)
  store.setPlan({producePlanId, skus})
  await store.open()
  await store.fetchLastPrice()
  expect(store.materialLines.rows.map(({price}) => price)).toEqual(['12', ''])
})
