// @vitest-environment happy-dom
import {fireEvent, screen, waitFor} from '@testing-library/react'
import {beforeEach, expect, test, vi} from 'vitest'
import {BizParamsStore} from '@/core/bizParamsStore'
import {InvInoutType, MaterialType, ProductType} from '@/core/enums'
import {container, useGlobalData} from '@/core/inject'
import {InvAdjustDetailStore} from '@/inventory/count/invAdjustDetailStore'
import {CurInvStore} from '@/inventory/current-stock/curInvStore'
import {InvFlowStore} from '@/inventory/flows/invFlowStore'
import {ProductPurInStore} from '@/inventory/garment-purchase/productPurInStore'
import {ProductInvStore} from '@/inventory/garment-stock/productInvStore'
import {FabricProcessStore} from '@/inventory/in-out/fabricProcessStore'
import {FabricProcessListScreen} from '@/inventory/in-out/list'
import {InvOutDetailStore} from '@/inventory/issue/invOutDetailStore'
import {InvOutRecordStore} from '@/inventory/issue/records'
import {MoveoutStore} from '@/inventory/transfer/moveoutStore'
import {chooseGoods, MaterialLines} from '@/material'
import {MaterialSkuSheetStore, type SkuSheetParams} from '@/material/lines/skuSheetStore'
import {chooseAction, openPhone, openScreens, type Phone, press, textOfPage} from '../shell/openScreens'

/**
 * These tests drive the inventory stores, and in two places the rendered screens, against a
 * simulated phone whose books hold the records. A test seeds records through `save`, works a store
 * the way a screen would (set up, open, choose a warehouse, type numbers, save), and then reads
 * the result back through a second store such as the current stock. The ids and `app` are shared
 * by the helpers and refilled before each test, so figures build on the 10 m counted there.
 * Refused saves are part of the flow: the same store is usually corrected and saved again, so the
 * order of steps within a test matters.
 */
const {Fabric, Product} = MaterialType

/**
 * Filled in by `beforeEach`; the helpers below read these when called, so they work only from
 * inside a test or hook.
 */
let app: Phone
/**
 * Writes a record straight into the books, without any store's checks, and gives back its id.
 * `lines` is spread next to `mainBean`, so detail rows go in as `{details: [...]}`.
 */
let save: (table: any, mainBean: object, lines?: object) => number
let [fabricId, red, first, second, shop]: number[] = []
let style: {id: number; color: number; sizes: number[]}

/** Two warehouses for fabric, one for garments; 10 m of a red cloth in the first, and a shirt in two sizes. */
beforeEach(async () => {
  // The phone has to be there first, because `save` writes to its books and every record below
  // goes through `save`.
  app = await openPhone()
  save = (table, mainBean, lines = {}) => app.books.save(table, {mainBean, ...lines} as never).id
  red = save('dict', {typeId: '13002', codeName: '红'})
  const color = save('dict', {typeId: '601', codeName: '白'})
  const sizes = ['M', 'L'].map(codeName => save('dict', {typeId: '605', codeName}))
  // One colour only, so a count of this fabric has a single line as long as no batches are
  // involved.
  fabricId = save('fabric', {code: 'F1', name: '布', typeId: 1}, {details: [{colorId: red}]})
  // The colour and size ids are stored as comma-joined text. The order in that text is the order
  // of the sizes, M before L here.
  style = {id: save('style', {code: 'S1', name: '衬衫', spec1Ids: `${color}`, spec2Ids: sizes.join()}), color, sizes}
  ;[first, second, shop] = [
    save('inventory', {name: '一仓', typeId: 1}),
    save('inventory', {name: '二仓', typeId: 1}),
    save('inventory', {name: '成品仓', typeId: 4}),
  ]
  // This goes through the real count store, not `save`, so it also leaves a first movement of 10
  // that the flow test below expects.
  await count(first, '10')
})

/**
 * Opens a count of one material in one warehouse and loads what is there. The warehouse has to be
 * set before `fetchInvData`, since the stock shown is that of the chosen warehouse. The store is
 * returned unsaved, so a test can type numbers or let something else happen in between.
 */
async function countOf(materialType: MaterialType, matId: unknown, invId: unknown) {
  const store = container.resolve(InvAdjustDetailStore)
  store.setUp(materialType, String(matId))
  await store.open({})
  store.updateItemPropsForKey('invId', {value: '仓', paramValue: invId})
  await store.fetchInvData()
  return store
}
/**
 * Counts the fabric by giving every line the same number. With the one colour and no batches that
 * number is the warehouse's new total; with several lines the total would be a multiple of it.
 */
async function count(invId: unknown, num: string) {
  const store = await countOf(Fabric, fabricId, invId)
  store.materialLines.setAll(store.materialLines.rows, 'num', num)
  await store.save()
}
/**
 * Reads current stock with a fresh `open`, so it shows what has been saved by then and not what
 * another store has on its screen.
 */
async function stockOf(materialType: MaterialType, id: unknown, params = {}) {
  const store = container.resolve(CurInvStore)
  store.setUp({materialType, params})
  await store.open(id as number)
  return store
}
/**
 * Gives pairs of warehouse name and total. A warehouse without any recorded stock does not appear,
 * which is why many expectations list only 一仓.
 */
const inWarehouses = async () =>
  (await stockOf(Fabric, fabricId)).warehouses.map(({name, total}) => [name, total] as const)

/**
 * Fills in the fabric's sku sheet as a user would and takes the lines from it. `nums` is matched
 * to the rows by position: an empty string leaves that row blank, and numbers beyond the last row
 * are ignored.
 */
async function linesFor(params: Omit<SkuSheetParams, 'materialType' | 'id'>, nums: string[]) {
  const sheet = container.resolve(MaterialSkuSheetStore)
  sheet.setUp({materialType: Fabric, id: fabricId, ...params})
  await sheet.fetchData()
  nums.forEach((num, place) => {
    const row = sheet.lines.rows[place]
    if (row) sheet.lines.set(row, 'num', num)
  })
  return sheet.take()
}

test('who voids what was counted since is asked about it after the usual question', async () => {
  const details = [{matId: fabricId, spec1Id: red, num: 3}]
  save('invInOut', {matType: 1, inOutType: InvInoutType.Out, invId: first}, {details})
  // Taking out 3 left 7, and this count then sets 12. Voiding the earlier bill gives its 3 back on
  // top of the count, hence the 15 in the warning.
  await count(first, '12')
  openScreens({FabricProcessListScreen}).push('FabricProcessListScreen')
  await screen.findByText('一仓')
  await chooseAction('作废')
  // Answers the usual question only. The warning about the count follows, and the stock must still
  // be 12 while it is open.
  await press('确定')
  await waitFor(() => expect(textOfPage()).toMatch(/布 红 .*盘点为12.*作废后库存为15，请核对/))
  expect(await inWarehouses()).toEqual([['一仓', 12]])
  // `getByText` throws if nothing matches, so this checks that the warning names the latest count
  // bill.
  screen.getByText(`查看 ${app.books.where('invAdjust', {}).at(-1)?.billNo}`)
  await press('确定')
  await waitFor(async () => expect(await inWarehouses()).toEqual([['一仓', 15]]))
})

test('what was counted is the stock: 0 is a count, an empty field is none', async () => {
  expect(await inWarehouses()).toEqual([['一仓', 10]])
  // Opened by its address alone, as after a reload.
  expect((await stockOf(Fabric, fabricId)).about).toMatchObject({code: 'F1', name: '布'})
  expect((await stockOf(Product, style.id)).about).toMatchObject({code: 'S1', name: '衬衫'})
  const store = await countOf(Fabric, fabricId, first)
  const [line] = store.materialLines.rows
  if (!line) throw new Error('no line')
  // The known stock is shown beside an empty input; it is not filled in as the count, so saving
  // untouched lines is refused.
  expect([line.invNum, line.num]).toEqual([10, ''])
  await expect(store.save()).rejects.toThrow('请输入调整后的数量')
  store.materialLines.set(line, 'num', '-')
  await expect(store.save()).rejects.toThrow('【F1 红 】数量输入有误!')
  store.materialLines.set(line, 'num', '12.5')
  // Of another warehouse nobody knows what is there: what was counted here is no count of it.
  const answered = app.answers
  store.updateItemPropsForKey('invId', {value: '二仓', paramValue: second})
  // A canned answer under this key replaces the normal one until it is deleted, which makes the
  // stock query fail on demand.
  answered['qz-fact-erp-inv-fabricInvSkuRealTime'] = {code: -1, msg: '网络错误'}
  await expect(store.fetchInvData()).rejects.toThrow('网络错误')
  // 12.5 was typed for the first warehouse. After the switch it no longer counts as input, even
  // though the new warehouse's stock could not be loaded; otherwise it would be saved against the
  // second one.
  await expect(store.save()).rejects.toThrow('请输入调整后的数量')
  delete answered['qz-fact-erp-inv-fabricInvSkuRealTime']
  expect(await inWarehouses()).toEqual([['一仓', 10]])

  await count(first, '12.5')
  expect(await inWarehouses()).toEqual([['一仓', 12.5]])
  await count(first, '0')
  expect((await stockOf(Fabric, fabricId)).totalInv).toBe(0)

  const flows = container.resolve(InvFlowStore)
  flows.setUp({materialType: Fabric, id: fabricId as number, routeParams: {invId: second}})
  await flows.fetchData()
  // Newest first, each as a difference: the opening count gave 10, counting 12.5 added 2.5, and
  // counting 0 took 12.5 away. All three took place in the first warehouse although the route
  // names the second.
  expect(flows.source.map(({num}) => num)).toEqual([-12.5, 2.5, 10])
  const [latest] = flows.source
  if (!latest) throw new Error('no flow')
  await flows.toggle(latest)
  expect(flows.linesOf(latest)).toMatchObject([{num: -12.5, qzCaption: {spec1Id: {name: '红'}}}])
  // Taken after the first unfolding, so the comparison below shows that folding and unfolding
  // again sends no further request: the lines are kept.
  const asked = app.sent.length
  await flows.toggle(latest)
  expect(flows.linesOf(latest)).toBeUndefined()
  await flows.toggle(latest)
  expect([flows.linesOf(latest)?.length, app.sent.length]).toEqual([1, asked])
  // Sorted because the order of the warehouses is not what is tested here.
  expect(flows.invs.map(({name}) => name).toSorted()).toEqual(['一仓', '二仓'])
})

test('a count replaces only what was seen: what came meanwhile is shown first, and the count stays', async () => {
  const store = await countOf(Fabric, fabricId, first)
  const [line] = store.materialLines.rows
  if (!line) throw new Error('no line')
  store.materialLines.set(line, 'num', '9')
  const goods = {matId: fabricId, spec1Id: red}
  // Comes in after the count was opened, so the stock is 14 while the screen still says 10.
  save('invInOut', {matType: 1, inOutType: 1, invId: first}, {details: [{...goods, num: '4'}]})
  await expect(store.save()).rejects.toThrow('布 红：调整前 10 → 14')
  // The refused save brings the line up to date but keeps the typed 9. Saving once more then goes
  // through, because 14 is now what was seen.
  expect(store.materialLines.rows.map(({invNum, num}) => [invNum, num])).toEqual([[14, '9']])
  expect(await inWarehouses()).toEqual([['一仓', 14]])
  await store.save()
  expect(await inWarehouses()).toEqual([['一仓', 9]])

  save('parameter', {code: 'enable_fabric_batch_stock', val: '1'})
  // Writing the parameter to the books is not enough: the store holds its own copy and has to
  // fetch it before batches are used.
  await useGlobalData(BizParamsStore).fetchBizParam()
  save('invInOut', {matType: 1, inOutType: 1, invId: first}, {details: [{...goods, num: '5', batchNo: 'A'}]})
  const byBatch = await countOf(Fabric, fabricId, first)
  const {materialLines} = byBatch
  // Adds one blank row to the first line. The rows are then the stock without a batch, batch A,
  // and the new one in third place.
  for (const row of materialLines.rows.slice(0, 1)) materialLines.addBatch(row)
  const [, , added] = materialLines.rows
  if (!added) throw new Error('no batch')
  materialLines.set(added, 'num', '7')
  await expect(byBatch.save()).rejects.toThrow('请输入【F1 红】的批号')
  materialLines.set(added, 'batchNo', 'A')
  // The new row claims batch A as if nothing were there, while 5 are. The refusal merges it with
  // the known row of that batch, so one A row remains, holding the typed 7.
  await expect(byBatch.save()).rejects.toThrow('批号A：调整前 0 → 5')
  expect(materialLines.rows.map(({batchNo, num}) => [batchNo, num])).toEqual([
    ['0', ''],
    ['A', '7'],
  ])
  await byBatch.save()
  // The line without a batch was left empty and so keeps its 9; batch A goes from 5 to 7, which
  // makes 16.
  expect(await inWarehouses()).toEqual([['一仓', 16]])
})

test('batches are counted, moved and taken out each by itself', async () => {
  save('parameter', {code: 'enable_fabric_batch_stock', val: '1'})
  await useGlobalData(BizParamsStore).fetchBizParam()
  const store = await countOf(Fabric, fabricId, second)
  const {materialLines} = store
  const [line] = materialLines.rows
  if (!line) throw new Error('no line')
  // With nothing in this warehouse there is still one line to type in, under batch number '0',
  // which stands for having no batch.
  expect([line.batchNo, line.invNum]).toEqual(['0', '0'])
  expect(() => materialLines.removeBatch(line)).toThrow('【红】最少需要有一条明细')
  materialLines.addBatch(line)
  materialLines.addBatch(line)
  const [, a, b] = materialLines.rows
  if (!a || !b) throw new Error('no batches')
  for (const [row, batchNo, num] of [
    [a, 'A', '5'],
    [b, 'B', '3'],
  ] as const) {
    materialLines.set(row, 'batchNo', batchNo)
    materialLines.set(row, 'num', num)
  }
  await store.save()
  // A phone that hasn't heard of it would make all of it what has no batch.
  const params = useGlobalData(BizParamsStore)
  // Changes only the phone's copy; the books still say that batches are in use.
  params.updateParam('enable_fabric_batch_stock', '0')
  const early = await countOf(Fabric, fabricId, second)
  // The two batches, 5 and 3, appear as a single line of 8.
  expect(early.materialLines.rows.map(({invNum}) => invNum)).toEqual([8])
  for (const row of early.materialLines.rows) early.materialLines.set(row, 'num', '9')
  // Saving 9 here would lose the division into batches. The refusal splits the lines into A and B,
  // and the next count opens by batch as well, though the test does not set the parameter back.
  await expect(early.save()).rejects.toThrow('按批次')
  expect(early.materialLines.rows.map(({batchNo}) => batchNo)).toEqual(['A', 'B'])
  const again = await countOf(Fabric, fabricId, second)
  expect(again.materialLines.rows.map(({batchNo, invNum}) => [batchNo, invNum])).toEqual([
    ['A', 5],
    ['B', 3],
  ])

  const out = container.resolve(FabricProcessStore)
  // The direction is set before `open`, as the later checks depend on it: goods going out must be
  // covered by stock.
  out.setInvInOutType(InvInoutType.Out)
  await out.open({})
  await expect(out.save()).rejects.toThrow('请添加明细')
  out.updateItemPropsForKey('invId', {value: '二仓', paramValue: second})
  out.materialLines.add(await linesFor({purpose: 'out', invId: second}, ['1.5', '2']))
  // `taken` adds up the batches of the same cloth: 1.5 of A and 2 of B give one entry of 3.5.
  expect([...out.materialLines.taken.values()]).toEqual([3.5])
  out.updateItemPropsForKey('invId', {value: '一仓', paramValue: first})
  // The answer is lost: what the other warehouse has says nothing of this one.
  app.answers['qz-fact-erp-inv-fabricInvSkuRealTime'] = {code: -1, msg: '网络错误'}
  await expect(out.refreshStock()).rejects.toThrow('网络错误')
  // The old figures 5 and 3 are replaced by a dash, meaning unknown, while the typed numbers stay.
  expect(out.materialLines.rows.map(({invNum, num}) => [invNum, num])).toEqual([
    ['–', '1.5'],
    ['–', '2'],
  ])
  delete app.answers['qz-fact-erp-inv-fabricInvSkuRealTime']
  await out.refreshStock()
  // The first warehouse does hold 10, but without a batch. Stock is matched batch by batch, so A
  // and B both stand at 0 there and the save falls short.
  expect(out.materialLines.rows.map(({invNum}) => invNum)).toEqual(['0', '0'])
  await expect(out.save()).rejects.toThrow('还差')
  out.updateItemPropsForKey('invId', {value: '二仓', paramValue: second})
  await out.refreshStock()
  expect(out.materialLines.rows.map(({invNum}) => invNum)).toEqual([5, 3])
  // Somebody else takes most of it meanwhile; then he brings it back.
  const [rollA] = out.materialLines.rows
  const taken = {matType: 1, inOutType: 2, invId: second}
  // Leaves 1 of the 5 in batch A. The bill wants 1.5, hence the shortage of 0.5.
  const quicker = save('invInOut', taken, {details: [{matId: fabricId, spec1Id: red, batchNo: 'A', num: '4'}]})
  await expect(out.save()).rejects.toThrow('还差0.5')
  // `rollA` was picked up before the refusal, so the new stock is written into the existing row
  // and not only into a replacement for it.
  expect(rollA?.invNum).toBe(1)
  // Voiding the other bill puts the 4 back, and the unchanged bill can be saved.
  app.books.setFlag('invInOut', quicker, -1)
  await out.save()

  const move = container.resolve(MoveoutStore)
  move.setMaterialType(Fabric)
  await move.open({})
  // The checks come one at a time: source warehouse, target warehouse, lines, and last that the
  // two warehouses differ. Each step below mends just the one fault that was reported.
  await expect(move.save()).rejects.toThrow('请选择调出仓库')
  move.updateItemPropsForKey('fromInvId', {value: '二仓', paramValue: second})
  await expect(move.save()).rejects.toThrow('请选择入库仓库')
  move.updateItemPropsForKey('targetInvId', {value: '二仓', paramValue: second})
  await expect(move.save()).rejects.toThrow('请选择需要调拨的款号')
  // The blank first entry leaves batch A where it is; only 1 of batch B is moved.
  move.materialLines.add(await linesFor({purpose: 'move', invId: second}, ['', '1']))
  await expect(move.save()).rejects.toThrow('调拨出库仓库不能和调拨入库仓库相同')
  move.updateItemPropsForKey('targetInvId', {value: '一仓', paramValue: first})
  await move.save()
  // A has 5 − 1.5 = 3.5 left. B had 3 − 2 = 1, and that has moved, so the first warehouse holds 10
  // + 1 = 11.
  expect(await inWarehouses()).toEqual([
    ['一仓', 11],
    ['二仓', 3.5],
  ])
  const stock = await stockOf(Fabric, fabricId)
  stock.setShowDetail(true)
  const batches = stock.warehouses.map(({rows}) => rows.map(({batchNo, invNum}) => `${batchNo} ${invNum}`).toSorted())
  // The batch keeps its number when it is moved, and it is gone from the second warehouse, where
  // none of it is left.
  expect(batches).toEqual([['0 10', 'B 1'], ['A 3.5']])
  expect(stock.totalInv).toBe(14.5)
})

test('what a plan takes is handed out of the batches that there are', async () => {
  save('parameter', {code: 'enable_fabric_batch_stock', val: '1'})
  await useGlobalData(BizParamsStore).fetchBizParam()
  const providerId = save('provider', {name: '纺织厂', typeId: 1})
  const details = [
    {fabricId, colorId: red, num: 5, batchNo: 'A'},
    {fabricId, colorId: red, num: 8, batchNo: 'B'},
  ]
  save('fabricPurBill', {providerId, invId: second}, {details})
  const planId = save('producePlan', {productId: style.id, plannedDeliveryDate: '2030-01-01'})
  app.books.setFlag('producePlan', planId, 1)
  const issue = container.resolve(InvOutDetailStore)
  // The wanted 6 is entered without choosing a batch; dividing it among the batches is left to the
  // issue store.
  const [line] = await linesFor({purpose: 'in', invId: second}, ['6'])
  if (!line) throw new Error('no line')
  issue.setUp(Fabric, planId, {skus: [line], inventory: {id: second, name: '二仓'}})
  await issue.open({})
  const shown = () => issue.materialLines.rows.map(({batchNo, invNum, num}) => [batchNo, invNum, num])
  // All 6 come from B, which can cover them alone, instead of 5 from A and 1 from B. Batch A stays
  // listed with an empty number, so the user can still divide it differently.
  expect(shown()).toEqual([
    ['A', 5, ''],
    ['B', 8, '6'],
  ])
  await issue.save()
  const left = await countOf(Fabric, fabricId, second)
  expect(left.materialLines.rows.map(({batchNo, invNum}) => [batchNo, invNum])).toEqual([
    ['A', 5],
    ['B', 2],
  ])
})

test('garments are bought, changed and counted; a voided purchase is only read', async () => {
  const providerId = save('provider', {name: '成衣厂', typeId: 3})
  // Without an id this opens a new purchase, with one the saved bill. Separate calls stand for
  // separate users, each with their own unsaved edits.
  const garments = async (id?: number) => {
    const store = container.resolve(ProductPurInStore)
    await store.open({id})
    return store
  }
  const store = await garments()
  await expect(store.save()).rejects.toThrow('请选择需要入库的款号')
  const counted = await countOf(Product, style.id, shop)
  // A count lists every size of the style, which makes it a handy source of lines for the
  // purchase. Its own numbers are replaced before use.
  const lines = counted.materialLines.toLines()
  store.materialLines.add(lines.map(line => ({...line, num: ''})))
  // Cleared explicitly, so that the refusal below does not depend on what `open` may have filled
  // in.
  store.updateItemPropsForKey('invId', {value: '', paramValue: ''})
  await expect(store.save()).rejects.toThrow('请选择仓库')
  store.updateItemPropsForKey('invId', {value: '成品仓', paramValue: shop})
  await expect(store.save()).rejects.toThrow('请选择供应商')
  store.updateItemPropsForKey('providerId', {value: '成衣厂', paramValue: providerId})
  await expect(store.save()).rejects.toThrow('请输入数量')
  for (const row of store.materialLines.rows) store.materialLines.remove(row)
  store.materialLines.add(lines.map((line, place) => ({...line, num: ['10', '6'][place] ?? '', price: '33.333'})))
  // 10 × 33.333 is 333.33, and 6 × 33.333 is 199.998, which is rounded to 200.
  expect(store.materialLines.rows.map(({total}) => total)).toEqual(['333.33', '200'])
  const {id} = (await store.save()).data

  const saved = await garments(id)
  expect(saved.materialLines.rows.map(({code, spec1, spec2, num}) => [code, spec1, spec2, num])).toEqual([
    ['S1', '白', 'M', '10'],
    ['S1', '白', 'L', '6'],
  ])
  const [, large] = saved.materialLines.rows
  if (!large) throw new Error('no line')
  saved.materialLines.remove(large)
  // Somebody else is quicker: what was typed here is laid over it, and still unsaved.
  const other = await garments(id)
  const [theirs] = other.materialLines.rows
  if (theirs) other.materialLines.set(theirs, 'price', '30')
  await other.save()
  await expect(saved.save()).rejects.toThrow('您的修改还在')
  // Both edits survive: the size removed here stays removed, and the price of 30 saved by the
  // other user is taken over.
  expect(saved.materialLines.rows.map(({spec2, price}) => [spec2, price])).toEqual([['M', '30']])
  expect(saved.hasChanged).toBe(true)
  await saved.save()
  expect(saved.hasChanged).toBe(false)
  const again = await countOf(Product, style.id, shop)
  // Size L has left the bill, so the 6 it had brought in are gone from stock as well.
  expect(again.materialLines.rows.map(({spec2, invNum}) => [spec2, invNum])).toEqual([
    ['M', 10],
    ['L', '0'],
  ])
  for (const line of again.materialLines.rows) again.materialLines.set(line, 'num', '12')
  await again.save()

  const list = container.resolve(ProductInvStore)
  await list.fetchData()
  // Checks the request itself: the list starts on page 1 with 20 rows and these filters.
  expect(app.sent.at(-1).jsonParam).toMatchObject({pageNo: 1, pageSize: 20, numType: '0'})
  // Both sizes were counted at 12, and the list adds them up per style.
  expect(list.source).toMatchObject([{matId: style.id, totalNum: 24}])
  // What is made no more is still there.
  app.books.setFlag('style', style.id, 0)
  await list.fetchData()
  expect(list.source).toHaveLength(1)
  // The list's own parameters are passed on, so that the stock page looks at the same kind of
  // goods as the list.
  expect((await stockOf(Product, style.id, list.stockParams)).warehouses).toMatchObject([{name: '成品仓', total: 24}])
  list.setProductType(ProductType.defective)
  await list.fetchData()
  expect(list.source).toEqual([])

  app.books.setFlag('garmentPurBill', id, -1)
  expect((await garments(id)).canSave).toBe(false)
})

test('bought garments begin with what the supplier asked last, and others with no price', async () => {
  const [tailor, other] = ['成衣厂', '新厂'].map(name => save('provider', {name, typeId: 3}))
  const [medium] = style.sizes
  const cell = {productId: style.id, spec1Id: style.color, spec2Id: medium}
  save('garmentPurBill', {providerId: tailor, invId: shop}, {details: [{...cell, num: 1, price: '33.5'}]})
  openScreens({})
  // Stands in for the goods list. The fake `push` catches the handler that `chooseGoods` passes to
  // the next screen, and calling it is like tapping a style there. It is called straight away, so
  // `chooseGoods` has to push before it returns.
  async function pick(providerId?: number) {
    let choose = (_style: object): unknown => undefined
    const navigation = {push: (_screen: string, params: any) => (choose = params.selectedHandler)}
    const lines = new MaterialLines()
    chooseGoods(navigation as any, {purpose: 'purchaseIn', materialType: Product, providerId, lines})
    const record = app.books.find('style', style.id)
    // Not awaited yet, because the sheet still has to be filled in and confirmed. The cost price
    // of 12 is there to show that it is not used as the purchase price.
    const taken = choose({...record, costPrice: 12, qzCaption: {spec1Ids: '白', spec2Ids: 'M,L'}})
    const [field] = await screen.findAllByRole('textbox')
    if (field) fireEvent.change(field, {target: {value: '3'}})
    await press('确认')
    await taken
    // Only the first field, size M, was given a number, so L is not among the lines.
    return lines.rows.map(({spec2, num, price}) => [spec2, num, price])
  }
  expect(await pick(tailor)).toEqual([['M', '3', '33.5']])
  // This supplier has sold none of it before. The price stays empty and is taken neither from the
  // other supplier nor from the cost price.
  expect(await pick(other)).toEqual([['M', '3', '']])
})

test('material for a plan leaves the chosen warehouse, and comes back when the bill is made void', async () => {
  const planId = save('producePlan', {productId: style.id, plannedDeliveryDate: '2030-01-01'})
  app.books.setFlag('producePlan', planId, 1)
  const issue = container.resolve(InvOutDetailStore)
  // No warehouse is passed here, unlike in the batch test above, so it is chosen afterwards and
  // `showStock` loads its figures.
  issue.setUp(Fabric, planId, {skus: (await linesFor({purpose: 'out', invId: first}, ['4'])).slice()})
  await issue.open({})
  // The receiver is already filled in with the phone's owner when the bill opens.
  expect(issue.itemPropsForKey('receiverId', 'paramValue')).toBe(app.owner.id)
  issue.updateItemPropsForKey('invId', {value: '一仓', paramValue: first})
  await issue.showStock()
  expect(issue.materialLines.rows.map(({invNum, num}) => [invNum, num])).toEqual([[10, '4']])
  await issue.save()
  expect(await inWarehouses()).toEqual([['一仓', 6]])

  const records = container.resolve(InvOutRecordStore)
  records.setUp(Fabric)
  await records.fetchData()
  const [bill] = records.source
  if (!bill) throw new Error('no bill')
  await records.invalidateBill(bill)
  // The row in the list is marked void as well, without the list being fetched again.
  expect(records.source).toMatchObject([{flag: -1}])
  expect(await inWarehouses()).toEqual([['一仓', 10]])
  // What came back is made void by an operation of its own.
  app.answers['qz-fact-erp-fabric-taken-bill-refund-deleteBill'] = {code: 0}
  // The same bill with another type is enough to choose the other operation. Only the key of the
  // request is checked, as its answer is canned.
  await records.invalidateBill({...bill, invInoutType: 2})
  expect(app.sentKeys().at(-1)).toBe('fabric-taken-bill-refund-deleteBill')
})

vi.setConfig({testTimeout: 30_000})

test("a garment's stock and movements stand in the order of its sizes, also where a smaller one came later", async () => {
  const small = save('dict', {typeId: '605', codeName: 'S'})
  // S was added to the dictionary after M and L but stands first in the style's list of sizes.
  // Sorting by when a size was created would put it last.
  const shirt = save('style', {name: '衫', spec1Ids: `${style.color}`, spec2Ids: [small, ...style.sizes].join()})
  const store = await countOf(Product, shirt, shop)
  store.materialLines.setAll(store.materialLines.rows, 'num', '3')
  await store.save()
  // Takes undefined as an empty list, because `linesOf` gives nothing for a movement that is not
  // unfolded.
  const sizesOf = (rows: {qzCaption?: {spec2Id?: unknown}}[] = []) => rows.map(({qzCaption}) => qzCaption?.spec2Id)

  const stock = await stockOf(Product, shirt, container.resolve(ProductInvStore).stockParams)
  expect(sizesOf(stock.warehouses[0]?.rows)).toEqual(['S', 'M', 'L'])
  const flows = container.resolve(InvFlowStore)
  flows.setUp({materialType: Product, id: shirt})
  await flows.fetchData()
  const [counted] = flows.source
  if (!counted) throw new Error('no flow')
  await flows.toggle(counted)
  expect(sizesOf(flows.linesOf(counted))).toEqual(['S', 'M', 'L'])
})
