// @vitest-environment happy-dom
import {fireEvent, screen, waitFor} from '@testing-library/react'
import {beforeEach, expect, test, vi} from 'vitest'
import {BizParamsStore} from '@/core/bizParamsStore'
import {DictCodes, MaterialType} from '@/core/enums'
import {container, useGlobalData} from '@/core/inject'
import {takeMaterial} from '@/process'
import {lineOfNeed} from '@/process/taking/need'
import {TakeMaterialStore} from '@/process/taking/takeMaterialStore'
import {sql} from '../../server/store/db'
import {styleToPlan} from '../produce/factory'
import {openPhone, openScreens, type Phone, press} from '../shell/openScreens'

/**
 * Assigned before each test. `sheet` reads `producePlanId` when it is called, so a test that puts
 * another plan there opens its sheets for that one.
 */
let app: Phone
let producePlanId: number
let productId: number
let fabricId: number
let cloth: number
let newPlan: (num: number) => number
let [full, other, factory]: number[] = []

/** A plan that needs 20 metres; one warehouse has 100, another 5. */
beforeEach(async () => {
  app = await openPhone()
  const {books} = app
  const made = styleToPlan(app)
  ;({fabric: fabricId, cloth, productId, newPlan} = made)
  // Ten pieces at 2 metres each make the 20 metres that the tests count with.
  producePlanId = newPlan(10)
  books.change('producePlan', producePlanId, {flag: 1})
  const inventory = (name: string) => books.save('inventory', {mainBean: {name, typeId: 1}}).id
  ;[full = 0, other = 0] = ['一号仓', '二号仓'].map(inventory)
  factory = books.save('processingFactory', {mainBean: {name: '鸿运印花厂'}}).id
})

/**
 * Puts cloth into a warehouse by a purchase. The provider is created by the first call and used
 * again by later ones. Without a `batchNo` the cloth lies there without a batch.
 */
function buy(invId = 0, num: number, batchNo?: string) {
  const {books} = app
  const providerId =
    books.where('provider', {})[0]?.id ?? books.save('provider', {mainBean: {name: '锦绣', typeId: 1}}).id
  const line = {fabricId, colorId: cloth, num, originalNum: num, price: 1, batchNo}
  books.save('fabricPurBill', {mainBean: {providerId, invId}, details: [line]})
}

async function sheet(isBack = false) {
  const store = container.resolve(TakeMaterialStore)
  // `setUp` has to come before `open`, which loads the lines for the plan and the direction. The
  // second argument is false for fabric and true for accessories.
  store.setUp({isBack, producePlanId}, false)
  await store.open()
  return store
}
/**
 * Does what a choice on the screen does: it sets the value, then lets the sheet follow it and wait
 * for what depends on it, such as the stock. The name is a mere caption here.
 */
async function choose(store: TakeMaterialStore, key: 'providerId' | 'invId', paramValue?: number) {
  store.updateItemPropsForKey(key, {value: 'x', paramValue})
  await store.follow(key)
}
/** In metres, by who has it. */
const stock = () =>
  Object.fromEntries(
    app.books.db
      .all(sql`select holder, sum(num) num from stock where matId = ${fabricId} group by holder`)
      .map(({holder, num}) => [holder, num / 10_000]),
  )
const columnOf = (store: TakeMaterialStore, field: string) =>
  store.materialLines.rows.map(row => String(row[field as 'num']))

test('what a plan lacks is proposed, leaves the chosen warehouse, and some of it comes back', async () => {
  buy(full, 100)
  buy(other, 50)
  const store = await sheet()
  // The sheet starts with the whole need of 20 and with kind 0.
  expect([store.materialLines.rows[0]?.num, store.itemPropsForKey('invInoutType', 'paramValue')]).toEqual(['20', '0'])
  expect(columnOf(store, 'invNum')).toEqual(['100'])
  await expect(store.save()).rejects.toThrow('加工厂必填')
  await choose(store, 'providerId', factory)
  // The factory has nothing of this cloth yet.
  expect(store.heldOf(store.materialLines.rows)).toBe(0)

  const type = (store: TakeMaterialStore, num: string) => {
    for (const row of store.materialLines.rows) store.materialLines.set(row, 'num', num)
  }
  type(store, '12.5')
  await choose(store, 'invId', other)
  // Another warehouse changes the stock that is shown, but not the 12.5 that was typed.
  expect([columnOf(store, 'invNum'), columnOf(store, 'num')]).toEqual([['50'], ['12.5']])
  // This sheet is opened and filled in before the first one is saved. Its 45 are within the 50
  // that it sees, but not within the 37.5 that are left later.
  const late = await sheet()
  await choose(late, 'providerId', factory)
  await choose(late, 'invId', other)
  type(late, '45')
  await store.save()
  expect(stock()).toEqual({[full ?? 0]: 100, [other ?? 0]: 37.5, [factory ?? 0]: 12.5})
  // Who comes too late sees what is left, and what the plan has got meanwhile.
  await expect(late.save()).rejects.toThrow('别人刚刚动过这些数量')
  await expect(late.save()).rejects.toThrow('还差7.5')
  // The refusal has brought the sheet up to date: 37.5 in stock and 12.5 already given. The 45
  // were typed, so they stay.
  expect(['invNum', 'actualDosage', 'num'].flatMap(field => columnOf(late, field))).toEqual(['37.5', '12.5', '45'])
  expect(late.heldOf(late.materialLines.rows)).toBe(12.5)

  const again = await sheet()
  // 20 needed less 12.5 given leaves 7.5.
  expect(columnOf(again, 'num')).toEqual(['7.5'])
  await choose(again, 'providerId', factory)
  expect(again.itemPropsForKey('invInoutType', 'paramValue')).toBe('0')
  // What was spoilt only he knows; who changes his mind finds the proposal again.
  for (const [type, num] of [
    ['1', ''],
    ['0', '7.5'],
  ]) {
    again.updateItemPropsForKey('invInoutType', {paramValue: type})
    await again.follow('invInoutType')
    expect(columnOf(again, 'num')).toEqual([num])
  }

  const back = await sheet(true)
  await choose(back, 'providerId', factory)
  // When cloth comes back nothing is proposed, and the 12.5 that the factory has are shown as the
  // limit.
  expect([columnOf(back, 'num'), back.heldOf(back.materialLines.rows)]).toEqual([[''], 12.5])
  await expect(back.save()).rejects.toThrow('请输入数量')
  type(back, '-1')
  await expect(back.save()).rejects.toThrow('不能小于0')
  // 13 are more than the 12.5 at the factory.
  type(back, '13')
  await expect(back.save()).rejects.toThrow()
  type(back, '2.5')
  await back.save()
  expect(stock()[factory ?? 0]).toBe(10)
  // What came back is needed again: the factory has 12.5 - 2.5 = 10, and 10 of the 20 are lacking.
  expect(columnOf(await sheet(), 'num')).toEqual(['10'])
})

// The proposal is the smaller of need and stock. Of the 20 metres the first warehouse can give 15
// and the second 9. After the 15 are issued 5 are lacking, and the sheet starts with the second
// warehouse, as the first is empty.
test('of cloth that lies in two warehouses each is asked for what it has', async () => {
  buy(full, 15)
  buy(other, 9)
  const store = await sheet()
  await choose(store, 'providerId', factory)
  expect(columnOf(store, 'num')).toEqual(['15'])
  await choose(store, 'invId', other)
  expect(columnOf(store, 'num')).toEqual(['9'])
  await choose(store, 'invId', full)
  await store.save()
  const rest = await sheet()
  expect([rest.itemPropsForKey('invId', 'paramValue'), columnOf(rest, 'num')]).toEqual([other, ['5']])
})

test('what others need of the stock is left to them by name, and comes back by the lots that were taken', async () => {
  buy(full, 25)
  const {billNo} = app.books.find('producePlan', producePlanId)
  // A second plan, which needs 20 metres too. From here on the sheets are opened for it, and the
  // first plan is the other who needs the cloth.
  producePlanId = newPlan(10)
  app.books.change('producePlan', producePlanId, {flag: 1})
  const [line] = (await sheet()).materialLines.rows
  // Of the 25 in stock 20 are kept for the first plan, so only 5 are proposed, and the line names
  // the plan they are kept for.
  expect(line).toMatchObject({num: '5', restNum: '20', held: `库存中20留给${billNo}`})
  // Nothing has been issued for this plan yet, so there is no line that could come back.
  expect((await sheet(true)).materialLines.rows).toEqual([])

  app.books.save('parameter', {mainBean: {code: 'enable_fabric_batch_stock', val: '1'}})
  // The setting was written straight into the books. The phone works with the values it has loaded
  // and has to fetch them again.
  await useGlobalData(BizParamsStore).refresh()
  for (const batchNo of ['A7', 'B2']) buy(full, 30, batchNo)
  const store = await sheet()
  await choose(store, 'providerId', factory)
  // The line with batch 0 is the cloth without a batch. It is left out, so that only the two lots
  // are issued and can be expected back.
  for (const row of store.materialLines.rows) if (row.batchNo !== '0') store.materialLines.set(row, 'num', '3')
  await store.save()
  expect(columnOf(await sheet(true), 'batchNo')).toEqual(['A7', 'B2'])
})

test('what was typed for accessories stays when they are counted by another rule', async () => {
  const {books} = app
  const [spec1Id, spec2Id] = [DictCodes.AccessoriesSpec, DictCodes.AccessoriesColor].map(
    typeId => books.save('dict', {mainBean: {typeId, codeName: '黑'}}).id,
  )
  const details = [{spec1Id, spec2Id}]
  const accessories = ['纽扣', '拉链'].map(name => {
    const {id} = books.save('accessories', {
      mainBean: {code: name, name, spec1Ids: spec1Id, spec2Ids: spec2Id},
      details,
    })
    return {accessoriesId: id, spec1Id, spec2Id, dosage: 5}
  })
  const {id, ver} = books.find('style', productId)
  // The style gets its accessories before the plan is made, since a plan keeps the usage it was
  // made with. `keepsAll` is there because only a part of the style is handed over.
  books.save('style', {mainBean: {id, ver}, accessories}, {keepsAll: true})
  producePlanId = newPlan(10)
  books.change('producePlan', producePlanId, {flag: 1})
  const invId = books.save('inventory', {mainBean: {name: '辅料仓', typeId: 2}}).id
  const providerId = books.save('provider', {mainBean: {name: 'S', typeId: 1}}).id
  // The dosage belongs to the style and is taken off. What is left names the same accessory, size
  // and colour, and 100 of each are bought.
  const lines = accessories.map(({dosage, ...line}) => ({...line, num: 100, price: 1}))
  books.save('accessoriesPurBill', {mainBean: {providerId, invId}, details: lines})

  const store = container.resolve(TakeMaterialStore)
  store.setUp({isBack: false, producePlanId}, true)
  await store.open()
  // By the first rule the whole plan counts: 5 for each of 10 pieces are 50.
  expect([store.rule, columnOf(store, 'num')]).toEqual([1, ['50', '50']])
  const [buttons] = store.materialLines.rows
  if (buttons) store.materialLines.set(buttons, 'num', '12')
  // Nothing is cut yet.
  store.updateItemPropsForKey('accessoriesTakenStrategy', {paramValue: '2'})
  // The rule is followed twice, as if tapped twice. The second time mustn't lose the typed number
  // either.
  for (const _tap of [1, 2]) await store.follow('accessoriesTakenStrategy')
  // By the second rule what is cut counts, and that is nothing, so the untouched line falls to 0.
  // The 12 were typed and stay.
  expect([store.rule, columnOf(store, 'num')]).toEqual([2, ['12', '0']])
})

test('two open sheets issue the same cloth once', async () => {
  buy(full, 100)
  const [one, other] = [await sheet(), await sheet()]
  for (const store of [one, other]) await choose(store, 'providerId', factory)
  await one.save()
  await expect(other.save()).rejects.toThrow('别人刚刚动过这些数量')
  // The 20 were only proposed, so they give way to what the plan still lacks, which is 0. A typed
  // number would have stayed.
  expect(columnOf(other, 'num')).toEqual(['0'])
  expect(stock()[factory ?? 0]).toBe(20)
})

test('a sheet from before cloth was kept by the kilogram takes no kilograms for metres', async () => {
  const {books} = app
  // Looks up the id of a setting that exists, so that it is changed and not entered twice. The
  // first time there is none, and it is created.
  const set = (code: 'fabric_base_num_unit' | 'enable_fabric_pur_in_unit_conversion', val: string) =>
    books.save('parameter', {mainBean: {id: books.where('parameter', {code})[0]?.id, code, val}})
  const [metre, kilogram] = ['米', '千克'].map(
    codeName => books.where('dict', {typeId: DictCodes.FabricUnit, codeName})[0]?.id,
  )
  set('fabric_base_num_unit', String(metre))
  set('enable_fabric_pur_in_unit_conversion', '1')
  books.change('fabric', fabricId, {numUnit: kilogram, stockConversionRate: 4_000_000})
  const early = await sheet()
  await choose(early, 'providerId', factory)
  const [line] = early.materialLines.rows
  // Typed while the sheet counts in metres.
  if (line) early.materialLines.set(line, 'num', '16')
  expect(columnOf(early, 'stockUnitName')).toEqual(['米'])

  // The unit changes behind the open sheet: from here on the fabric is kept by the kilogram, and
  // 30 of them are bought.
  set('enable_fabric_pur_in_unit_conversion', '0')
  buy(full, 30)
  await choose(early, 'invId', full)
  await expect(early.save()).rejects.toThrow('别人刚刚动过这些数量')
  // Typed numbers otherwise outlast a refusal, but 16 metres mustn't be read as 16 kilograms. So
  // the 16 give way to the need in the new unit, 5 kilograms.
  expect(['num', 'stockUnitName'].flatMap(field => columnOf(early, field))).toEqual(['5', '千克'])
  await early.save()
  expect(stock()[factory ?? 0]).toBe(5)
})

test('fabric that is kept by batches goes out by batch, and one colour comes back in several', async () => {
  const take = async () => {
    const store = await sheet()
    await choose(store, 'providerId', factory)
    return store
  }
  // Opened before batches are switched on, so its only line knows nothing of them.
  const early = await take()
  app.books.save('parameter', {mainBean: {code: 'enable_fabric_batch_stock', val: '1'}})
  for (const batchNo of ['A7', 'B2']) buy(full, 30, batchNo)
  // A phone that hasn't heard of it asks for what has no batch, and hears of it then.
  const [line] = early.materialLines.rows
  if (line) early.materialLines.set(line, 'num', '8')
  // Cloth without a batch isn't there, but the message names the batches that have some, and the
  // sheet then shows a line for each.
  await expect(early.save()).rejects.toThrow('批次A7、B2里还有')
  expect(columnOf(early, 'batchNo')).toEqual(['A7', 'B2'])
  const store = await take()
  // With batches the numbers start empty: the user has to say which batch he takes from.
  expect([columnOf(store, 'batchNo'), columnOf(store, 'num')]).toEqual([
    ['A7', 'B2'],
    ['', ''],
  ])
  const [, second] = store.materialLines.rows
  if (second) store.materialLines.set(second, 'num', '8')
  await store.save()
  const again = await take()
  // B2 has 30 - 8 = 22 left. Both lines tell which batch was taken last, so that the user can go
  // on with the same one.
  expect([columnOf(again, 'invNum'), columnOf(again, 'lastTakenBatchNos')]).toEqual([
    ['30', '22'],
    ['B2', 'B2'],
  ])
  // The other warehouse has none of this cloth. One line with batch 0 and no stock is left in
  // place of the two.
  await choose(again, 'invId', other)
  expect([columnOf(again, 'batchNo'), columnOf(again, 'invNum')]).toEqual([['0'], ['0']])

  const back = await sheet(true)
  await choose(back, 'providerId', factory)
  const {materialLines} = back
  // What comes back starts with one line for the colour. A second is added, so that it can be
  // returned in two batches.
  if (materialLines.rows[0]) materialLines.addBatch(materialLines.rows[0])
  // `entries` gives the place of the line together with its batch and number. C1 was never bought:
  // cloth may come back under a new batch.
  for (const [place, [batchNo = '', num = '']] of [
    ['B2', '1'],
    ['C1', '2'],
  ].entries()) {
    const row = materialLines.rows[place]
    if (!row) throw new Error('no line')
    materialLines.set(row, 'batchNo', batchNo)
    materialLines.set(row, 'num', num)
  }
  await back.save()
  const last = await take()
  // B2 has 22 + 1 = 23, and C1 begins with the 2 that came back. A7 was never touched.
  expect([columnOf(last, 'batchNo'), columnOf(last, 'invNum')]).toEqual([
    ['A7', 'B2', 'C1'],
    ['30', '23', '2'],
  ])
})

// The proposal is the need less what was given, rounded up to two decimals: 1.001 becomes 1.01.
// The tiny error in 1.1 - 0.2 mustn't turn 0.9 into 0.91. Too much given proposes 0 and nothing
// negative, and a negative amount given doesn't raise the need: 5 stay 5.
test.each([
  [1.1, 0.2, '0.9'],
  [1.001, 0, '1.01'],
  [5, 6, '0'],
  [5, -2, '5'],
])('of %d, of which %d were given, %s are proposed', (stdDosage, actualDosage, num) => {
  const context = {
    materialType: MaterialType.Fabric,
    settings: useGlobalData(BizParamsStore).conversionSettings,
    picturesOf: () => [],
  }
  expect(lineOfNeed({stdDosage, actualDosage}, context, true).num).toBe(num)
})

test('what was entered for accessories is still there when the fabric is issued', async () => {
  buy(full, 100)
  openScreens({})
  const taken = takeMaterial({isBack: false, producePlanId})
  await screen.findByDisplayValue('20')
  fireEvent.click(await screen.findByRole('tab', {name: '领辅料'}))
  // Both tabs stay on the page once they were opened, so there are two remark fields. The last one
  // belongs to the accessories.
  await waitFor(() => expect(screen.getAllByLabelText('备注')).toHaveLength(2))
  fireEvent.change(screen.getAllByLabelText('备注').at(-1) as HTMLElement, {target: {value: '先给主标'}})
  fireEvent.click(screen.getByRole('tab', {name: '领面料'}))
  await press(/加工厂/)
  fireEvent.click(await screen.findByRole('button', {name: '鸿运印花厂'}))
  await waitFor(() => expect(screen.queryByRole('button', {name: '鸿运印花厂'})).toBeNull())
  vi.setSystemTime(Date.now() + 2000)
  // Both tabs have such a button, and the first is that of the fabric.
  fireEvent.click(screen.getAllByRole('button', {name: '领料出库'})[0] as HTMLElement)
  // After the fabric is issued the sheet stays open and moves on to the accessories, with the
  // remark that was typed before.
  await waitFor(() => expect(screen.getByRole('tab', {name: '领辅料', selected: true})).toBeTruthy())
  expect(screen.getByDisplayValue('先给主标')).toBeTruthy()
  expect(stock()[factory ?? 0]).toBe(20)
  await press('关闭')
  fireEvent.click(await screen.findByRole('button', {name: '返回'}))
  // The promise is settled only when the sheet is left, and it then tells that something was
  // issued.
  expect(await taken).toEqual([true])
})

test('when the style takes more now than the plan knows, the user says which of both holds', async () => {
  const {books} = app
  buy(full, 100)
  const {ver, id} = books.find('style', productId)
  const lines = books.lines('style', 'fabrics', productId)
  // The lines keep their ids and their cloth, and only the usage rises from 2 to 3 metres a piece.
  // The plan was made before and still counts with 2.
  const fabrics = lines.map(({id, fabricId, colorId, productSpec1Id}) => ({
    ...{id, fabricId, colorId, productSpec1Id},
    dosage: 3,
  }))
  books.save('style', {mainBean: {id, ver}, fabrics}, {keepsAll: true})
  openScreens({})
  // Ten pieces need 20 by the old usage and 30 by the new. The old one is answered first, and the
  // question has to come up again in the second round.
  for (const [answer, num] of [
    ['使用旧用量', '20'],
    ['使用新用量', '30'],
  ] as const) {
    const taken = takeMaterial({isBack: false, producePlanId})
    await screen.findByText(/面料用量信息已修改/)
    await press(answer)
    await screen.findByDisplayValue(num)
    await press('关闭')
    // Nothing was issued, so the sheet closes without a result and can be opened again for the
    // next answer.
    expect(await taken).toBeUndefined()
  }
})
