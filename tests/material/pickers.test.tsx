// @vitest-environment happy-dom
import {fireEvent, screen, waitFor} from '@testing-library/react'
import {runInAction} from 'mobx'
import {beforeEach, expect, test, vi} from 'vitest'
import {basedataScreens} from '@/basedata/screens'
import {chooseMany} from '@/component/choosers/common-choose-view'
import {openLayer} from '@/component/dialogs/overlay/layers'
import {BizParamsStore} from '@/core/bizParamsStore'
import {DictCodes, MaterialType} from '@/core/enums'
import {container, useGlobalData} from '@/core/inject'
import type {MaterialSkuLine} from '@/core/material/skuLine'
import {columnsOf} from '@/material/lines/columns'
import {MaterialLines} from '@/material/lines/materialLines'
import {MaterialSkuSheetStore, type SkuSheetParams} from '@/material/lines/skuSheetStore'
import {FabricInvStore} from '@/material/material-list/materialListStore'
import {ChooseFabricScreen} from '@/material/material-picker'
import {materialScreens} from '@/material/screens'
import type {ParameterCode} from '../../server/kinds/basedata/parameter'
import {openPhone, openScreens, type Phone, press} from '../shell/openScreens'

const {Fabric} = MaterialType

/**
 * beforeEach refills these before a test runs. The ids are the ones the books gave to the records
 * saved there, so a test can use them without looking anything up.
 */
let app: Phone
let fabricId: number
let colors: number[]
let invId: number
let providerId: number

beforeEach(async () => {
  app = await openPhone()
  const save = (table: any, mainBean: object, lines = {}) => app.books.save(table, {mainBean, ...lines} as never).id
  providerId = save('provider', {name: '锦绣', typeId: 1})
  invId = save('inventory', {name: '面料仓', typeId: 1})
  colors = ['142#', '103#'].map(codeName => save('dict', {typeId: '13002', codeName}))
  // The purchase unit is picked by its position, the second entry of this dict type. The titles in
  // the first test expect that entry to be 千克.
  const [, kilogram] = app.books.where('dict', {typeId: '13003'})
  // One unit bought makes 1.2 units in stock. The stock quantities expected below rest on this
  // rate.
  const bought = {numUnit: kilogram?.id, stockConversionRate: 1.2}
  fabricId = save(
    'fabric',
    {code: 'WY32', name: '毛圈布', typeId: 1, ...bought},
    {purchaseProperties: [{providerId, price: 20}], details: colors.map(colorId => ({colorId}))},
  )
})

/** The factory's switches, as the app hears of them when it starts. */
async function turnOn(...codes: ParameterCode[]) {
  // The switches are saved before the two fetches, because the fetches are what carry them into
  // the shared BizParamsStore. Tests call this before they set up a sheet.
  for (const code of codes) app.books.save('parameter', {mainBean: {code, val: '1'}})
  await useGlobalData(BizParamsStore).fetchBizParam()
  await useGlobalData(BizParamsStore).fetchFabricBaseNumUnit()
}

/**
 * The data is awaited because callers read the rows straight away. The material type and id are
 * filled in here, which is why the parameter type leaves them out.
 */
async function sheetFor(params: Omit<SkuSheetParams, 'materialType' | 'id'>) {
  const sheet = container.resolve(MaterialSkuSheetStore)
  sheet.setUp({materialType: Fabric, id: fabricId, ...params})
  await sheet.fetchData()
  return sheet
}

test('what is bought by the kilogram is stocked in by the metre', async () => {
  await turnOn('enable_fabric_pur_in_unit_conversion')
  const skuId = app.books.lines('fabric', 'details', fabricId)[0]?.id
  // The last price covers the first colour alone. The second has to fall back to the supplier's
  // own price of 20 from the fabric's purchase properties.
  const prices = {rows: [{fabricId, details: [{fabricSkuId: skuId, price: 21.5}]}]}
  app.answers['qz-fact-erp-fabric-pur-bill-detail-getBatchLastPrice'] = {code: 0, data: prices}
  const sheet = await sheetFor({purpose: 'purchaseIn', providerId})
  const [first, second] = sheet.lines.rows
  if (!first || !second) throw new Error('no lines')
  expect(sheet.columns).toEqual(['price', 'num', 'stockNum', 'total'])
  // A title takes its unit from the material and the purpose of the sheet, so the same fabric
  // reads 千克 when it is bought and 米 when it goes out.
  const titles = ({columns, material}: typeof sheet) =>
    columnsOf(columns, {materialType: Fabric, line: material}).map(({title}) => title)
  expect(titles(sheet)).toContain('数量/千克')
  expect(titles(await sheetFor({purpose: 'out', invId}))).toEqual(['色号', '库存/米', '数量/米'])
  expect([first.price, second.price, first.purchaseUnitName, first.stockUnitName]).toEqual(['21.5', '20', '千克', '米'])

  // `take` is handed over without its sheet, so it has to work unbound. No row has a quantity yet,
  // hence the error.
  expect(sheet.take).toThrow('请输入数量')
  // The digits are full-width and count as 10. The total is 10 × 21.5 = 215, and the stock
  // quantity is 10 × 1.2 = 12.
  sheet.lines.set(first, 'num', '１０')
  expect([first.total, first.stockNum]).toEqual(['215', '12'])
  // The value is a percentage of the stock quantity: 12 × 0.95 = 11.4. It is set for the whole
  // sheet, so the second row gets it although nothing was typed there.
  sheet.setAirGap('95')
  expect([first.stockNum, second.airGap]).toEqual(['11.4', '95'])
  // Key by key: a point that waits for its digit stays.
  for (const typed of ['9', '95', '95.', '95.5']) sheet.setAirGap(typed)
  expect([sheet.airGap, first.stockNum]).toEqual(['95.5', '11.46'])
  // More than 100 is cut to 100 instead of refused, which brings the stock quantity back to 12.
  sheet.setAirGap('150')
  expect([sheet.airGap, first.stockNum]).toEqual(['100', '12'])
  // One wrong row stops the whole `take`, even though the first row is in order. The message names
  // the material and colour number so that the row can be found.
  sheet.lines.set(second, 'num', '-5')
  expect(sheet.take).toThrow('毛圈布 103#：不能小于0')
  sheet.lines.set(second, 'num', '5斤')
  expect(sheet.take).toThrow('毛圈布 103#：请输入正确的数字')
  // Zero means that nothing is taken of this colour: the row is dropped without an error. The
  // match below compares the array's length too, so it proves that one line is left.
  sheet.lines.set(second, 'num', '0')
  const taken = sheet.take()
  expect(taken).toMatchObject([{matId: fabricId, skuId, num: '10', airGap: '100'}])
  // The caller's line is its own until the sheet answers.
  const again = container.resolve(MaterialSkuSheetStore)
  // Opened from a line taken earlier, without an id or a fetch, the sheet gets its material,
  // quantity and air gap from that line. It has to work on a copy, or the 99 would show up in
  // `taken` before anything is confirmed.
  again.setUp({purpose: 'purchaseIn', materialType: Fabric, line: taken[0]})
  if (again.material) again.lines.set(again.material, 'num', '99')
  expect([taken[0]?.num, again.airGap, again.take()[0]?.num]).toEqual(['10', '100', '99'])

  // Without a rate, kilograms can't be turned into metres, so an order has to stop with a message.
  // A quantity is still typed below, since otherwise the error would be about the missing number.
  app.books.save('fabric', {mainBean: {id: fabricId, stockConversionRate: ''}}, {keepsAll: true})
  const unknown = await sheetFor({purpose: 'order'})
  unknown.lines.setAll(unknown.shown, 'num', '1')
  expect(unknown.take).toThrow('请先维护该面料单位的换算关系')
})

test('batches: one line for each that is there, or as many as are typed', async () => {
  await turnOn('enable_fabric_batch_stock')
  const line = {fabricId, colorId: colors[0], num: 4}
  app.books.save('fabricPurBill', {
    mainBean: {providerId, invId},
    details: [
      {...line, batchNo: 'A'},
      {...line, batchNo: 'B'},
    ],
  })
  // Going out, the rows follow the stock: two batches of 142# with 4 each, and one row for 103#,
  // which has none and shows '0'.
  const out = await sheetFor({purpose: 'out', invId})
  expect(out.lines.rows).toMatchObject([{batchNo: 'A', invNum: 4}, {batchNo: 'B'}, {spec1: '103#', invNum: '0'}])
  expect(out.columns).toEqual(['batchNo', 'invNum', 'num'])

  const into = await sheetFor({purpose: 'in', invId})
  expect(into.columns).toEqual(['batchNo', 'num'])
  const [first] = into.lines.rows
  if (!first) throw new Error('no lines')
  // The new row goes next to the one it was added from, not to the end, so the rows of a colour
  // stay together.
  into.lines.addBatch(first)
  expect(into.lines.rows.map(row => row.spec1)).toEqual(['142#', '142#', '103#'])
  into.lines.removeBatch(first)
  // With `first` gone, the row added from it is the last one of 142#, and a colour has to keep at
  // least one.
  expect(() => into.lines.removeBatch(into.lines.rows[0] as never)).toThrow('【142#】最少需要有一条明细')
})

test('a material keeps its place among the cards when its first line is taken away', async () => {
  const line = (matId: string, spec1: string, purchaseUnit = 1) =>
    ({matId, spec1, num: '1', units: {purchaseUnit}}) as MaterialSkuLine
  const bill = new MaterialLines()
  const cards = () => bill.groups.map(rows => rows.map(({matId, spec1}) => matId + spec1).join(' '))
  bill.fill([line('A', '1'), line('B', '1'), line('A', '2'), line('B', '2')])
  // `rows` keeps the order of filling, so it is now B1, A2, B2, while the cards still show A
  // first. That is why index 1 below means A2.
  bill.remove(bill.rows[0] as never)
  expect(cards()).toEqual(['A2', 'B1 B2'])
  bill.remove(bill.rows[1] as never)
  // A has lost its last line and with it its place, so A3 opens a new card behind B.
  bill.add([line('A', '3'), line('C', '1')])
  expect(cards()).toEqual(['B1 B2', 'A3', 'C1'])
  // Its card names one unit: what is bought in another by now can't stand below that.
  bill.add([line('B', '3', 2)])
  expect(cards()).toEqual(['B1 B2', 'A3', 'C1', 'B3'])
})

test('a picker stays open and shows what its caller has taken by then', async () => {
  const sheet = await sheetFor({purpose: 'order'})
  const bill = new MaterialLines()
  const picked: object[] = []
  const onSelectHandler = (row: object) => picked.push(row)
  const FabricInvScreen = materialScreens.FabricInvScreen()
  const {push} = openScreens({FabricInvScreen})
  // `selectSKU` is a function so that the open screen can read `bill.taken` again after a change.
  // The value itself would stay at what it was on opening.
  push('FabricInvScreen', {materialType: Fabric, type: 'choose', onSelectHandler, selectSKU: () => bill.taken})
  fireEvent.click(await screen.findByText('毛圈布'))
  expect(picked).toMatchObject([{id: fabricId, stockConversionRate: 1.2}])
  expect(screen.queryByText(/已选/)).toBeNull()
  // Two lines of 1.1 make the 2.2 that the screen has to show without being opened again.
  runInAction(() => bill.add(sheet.lines.toLines().map(line => ({...line, num: '1.1'}))))
  await screen.findByText('已选2.2')
  await press('完成')
  await waitFor(() => expect(screen.queryByText('毛圈布')).toBeNull())
})

test('many at once are disabled all or none, and leave the list', async () => {
  const FabricInvScreen = materialScreens.FabricInvScreen()
  openScreens({FabricInvScreen}).push('FabricInvScreen', {materialType: Fabric, type: 'manage'})
  await screen.findByText('毛圈布')
  fireEvent.click(screen.getByLabelText('更多'))
  fireEvent.click(await screen.findByText('批量停用'))
  // Pressed before anything is ticked, this answers with a message. The message is dismissed
  // before the row is tapped, and then the question counts 1 fabric.
  await press('停用')
  await screen.findByText('清先选择需要批量【停用】的面料')
  await press('确定')
  fireEvent.click(screen.getByText('毛圈布'))
  await press('停用')
  await screen.findByText('是否批量【停用】选中的1个面料')
  await press('确定')
  // The row leaves once the request is through, hence the wait. The books are checked as well,
  // because a row hidden on the screen wouldn't prove that the flag was stored.
  await waitFor(() => expect(screen.queryByText('毛圈布')).toBeNull())
  expect(app.books.find('fabric', fabricId).flag).toBe(0)
})

test('the material picker hands over the material itself, or the lines that are then taken of it', async () => {
  app.books.setFlag('fabric', app.books.save('fabric', {mainBean: {code: 'WY40', name: '旧布', typeId: 1}}).id, 0)
  openScreens({})
  const selectHandler = vi.fn()
  const confirmHandler = vi.fn()
  const addHandler = vi.fn()
  // The handlers decide what a choice does: `selectHandler` gets the material at once,
  // `confirmHandler` gets the lines entered for it.
  const open = (props: object) =>
    openLayer(close => <ChooseFabricScreen materialType={Fabric} {...props} onClose={close} />)
  open({selectHandler, addHandler})
  fireEvent.click(await screen.findByText('面料编号：WY32'))
  expect(selectHandler).toHaveBeenCalledWith(expect.objectContaining({id: fabricId, code: 'WY32'}))
  screen.getByText('单位：千克 供应商：锦绣 单价: 20')
  expect(screen.queryByText(/WY40/)).toBeNull()
  await press('新增')
  expect(addHandler).toHaveBeenCalled()
  fireEvent.click(screen.getByLabelText('关闭'))
  // The first picker has to be gone before the second opens, or its texts would be found twice.
  await waitFor(() => expect(screen.queryByText('选择面料')).toBeNull())

  open({confirmHandler})
  fireEvent.click(await screen.findByText('面料编号：WY32'))
  const [first] = await screen.findAllByPlaceholderText('输入用量')
  // Unlike a quantity of 0 in the sheet above, a usage of 0 counts as entered and is handed over.
  fireEvent.change(first as HTMLElement, {target: {value: '0'}})
  await press('添加')
  await waitFor(() => expect(confirmHandler).toHaveBeenCalled())
  expect(confirmHandler.mock.calls[0]?.[0]).toMatchObject([{matId: fabricId, dosage: '0'}])
  screen.getByText('选择面料')
})

test('a fabric that the picker lacked comes back chosen, and its usage is asked; who ends without a choice hears it', async () => {
  const FabricDetailScreen = ({route, navigation}: any) => {
    // The screen goes back first and reports the id afterwards, so the picker is in front again
    // when it has to open the usage sheet.
    const save = () => {
      const {id} = app.books.save('fabric', {mainBean: {code: 'N1', name: '新布', typeId: 1}})
      navigation.goBack()
      route.params.completionHandler(id)
    }
    return (
      <button type="button" onClick={save}>
        存好了
      </button>
    )
  }
  const {push} = openScreens({FabricInvScreen: materialScreens.FabricInvScreen(), FabricDetailScreen})
  push('FabricInvScreen', {materialType: Fabric, type: 'matUseAge'})
  await press('完成')
  await screen.findByText(/^还没有选择面料/)
  await press('继续选择')
  await press('新增')
  await press('存好了')
  const sheet = await screen.findByRole('dialog', {name: /设置用量/})
  expect(sheet.textContent).toContain('新布')
})

function newStyle(code: string) {
  const [spec1Ids, spec2Ids] = ['601', '605'].map(
    typeId => app.books.save('dict', {mainBean: {typeId, codeName: '黑'}}).id,
  )
  return app.books.save('style', {mainBean: {code, name: '衬衫', spec1Ids, spec2Ids}})
}

test('a style is picked as often as wanted; repairs offer only styles with defective pieces', async () => {
  const {id} = newStyle('A1')
  const selectedHandler = vi.fn()
  const {push, goBack} = openScreens({MatManageScreen: materialScreens.MatManageScreen()})
  push('MatManageScreen', {selectedHandler, selectSKU: new Map([[String(id), 3]])})
  await screen.findByText('已选3')
  fireEvent.click(screen.getByText('A1'))
  fireEvent.click(screen.getByText('A1'))
  expect(selectedHandler.mock.calls).toEqual(Array(2).fill([expect.objectContaining({id, name: '衬衫'})]))
  goBack()
  await waitFor(() => expect(screen.queryByText('A1')).toBeNull())

  push('MatManageScreen', {selectedHandler, chooseMatType: 2})
  await screen.findByText('还没有可选的款式')
  // The empty list alone could have other causes, so the last request is checked for its condition
  // on defective pieces too.
  expect(app.sent.at(-1)).toMatchObject({defectNumGt: 0})
  expect(screen.queryByText('新增')).toBeNull()
})

test('what several are chosen from can be added to, and the new one is ticked beside the others', async () => {
  app.books.save('dict', {mainBean: {typeId: DictCodes.AccessoriesSpec, codeName: '15mm'}})
  openScreens({CommonFormEditScreen: basedataScreens.CommonFormEditScreen()})
  const add = {screen: 'CommonFormEditScreen', params: {typeId: DictCodes.AccessoriesSpec, name: '辅料规格'}} as const
  // Not awaited yet: the promise settles once the choice is confirmed, and waiting here would
  // block the presses that lead there.
  const chosen = chooseMany({type: 'accessoriesSpec', title: '选择规格', add})
  fireEvent.click(await screen.findByRole('checkbox', {name: '15mm'}))
  await press('新增')
  fireEvent.change(await screen.findByRole('textbox', {name: '名称'}), {target: {value: '21mm'}})
  await press('保存')
  await screen.findByRole('checkbox', {name: '21mm', checked: true})
  await press('确定')
  expect(await chosen).toMatchObject([{name: '15mm'}, {name: '21mm'}])
})

test('while materials are ticked the list goes on and can be searched, and the ticks stay', async () => {
  for (let i = 0; i < 24; i++) app.books.save('fabric', {mainBean: {code: `B${i}`, name: '棉布', typeId: 1}})
  const store = container.resolve(FabricInvStore)
  store.setUp(Fabric, 'manage')
  await store.fetchData()
  store.beginBatch(0)
  await store.fetchData(false)
  expect(store.source).toHaveLength(25)
  store.checkAll()
  // The search leaves one row on show but keeps the 25 ticks. `isCheckedAll` looks at the rows on
  // show, so it stays true.
  store.setSearchText('毛圈布')
  await store.fetchData()
  expect([store.source.length, store.selectIds.length, store.isCheckedAll]).toEqual([1, 25, true])
  // As the one row on show is ticked, this unticks it and leaves the other 24, which are out of
  // sight. Those are disabled, and the searched fabric alone keeps flag 1.
  store.checkAll()
  await store.batchToggleStatus()
  expect(app.books.where('fabric', {flag: 1}).map(({id}) => id)).toEqual([fabricId])
})

test('a search finds a disabled style, or it would be entered once more; only what is there anyway can be picked of it', async () => {
  const {id} = newStyle('K88')
  app.books.setFlag('style', id, 0)
  const navigation = openScreens({MatManageScreen: materialScreens.MatManageScreen()})
  const picked: unknown[] = []
  async function find(params: object) {
    navigation.push('MatManageScreen', {selectedHandler: ({code}: {code: string}) => picked.push(code), ...params})
    await screen.findByText('选择款式')
    await press('搜索')
    const field = await screen.findByRole('searchbox')
    fireEvent.change(field, {target: {value: 'K88'}})
    fireEvent.keyDown(field, {key: 'Enter'})
    await screen.findByText('已停用')
    await press(/K88/)
  }
  // The tap on the disabled style gives a message and no call, so the single K88 in `picked` comes
  // from the second visit, which passes `takesDisabled`.
  await find({})
  await screen.findByText('K88已停用，如需使用请先启用')
  await press('确定')
  navigation.goBack()
  await find({takesDisabled: true})
  expect(picked).toEqual(['K88'])
})

test('who comes back from a material still sees what lies in the chosen warehouse', async () => {
  const line = {fabricId, colorId: colors[0]}
  const other = app.books.save('inventory', {mainBean: {name: '二号仓', typeId: 1}}).id
  // The chosen warehouse holds 4 and the other one 30, so a list that forgot its filter would show
  // another number than 4.
  for (const [place, num] of [
    [invId, 4],
    [other, 30],
  ])
    app.books.save('fabricPurBill', {mainBean: {providerId, invId: place}, details: [{...line, num}]})
  const list = container.resolve(FabricInvStore)
  list.setUp(Fabric, 'inv')
  list.filterStore.layOutAnew()
  list.filterStore.changeParam('invId', String(invId))
  await list.fetchData()
  expect(list.source).toMatchObject([{id: fabricId, invNum: 4}])
  // The refresh has to ask for the same warehouse again. Without it the row would count stock from
  // elsewhere.
  await list.refresh()
  expect(list.source).toMatchObject([{id: fabricId, invNum: 4}])
})
