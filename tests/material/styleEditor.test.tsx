// @vitest-environment happy-dom

import {fireEvent, screen, waitFor} from '@testing-library/react'
import {beforeEach, describe, expect, test} from 'vitest'
import {ProductApi} from '@/core/api'
import {BizParamsStore} from '@/core/bizParamsStore'
import {MaterialType} from '@/core/enums'
import {container, getContainer, setModule, useGlobalData} from '@/core/inject'
import {MatEditModuleStore} from '@/material/bill-of-materials/matEditModuleStore'
import {MatMaterialSettingStore} from '@/material/material-settings/settingStore'
import {materialScreens} from '@/material/screens'
import {StyleBarcodePrintStore} from '@/material/style-editor/barcodeSheet'
import {enterOtherCosts, OtherCostsSheetStore} from '@/material/style-editor/otherCostsSheet'
import {MatEditStore} from '@/material/style-editor/styleStore'
import {UsageSettingStore} from '@/material/usage/usageSettingStore'
import {sql} from '../../server/store/db'
import {openPhone, openScreens, type Phone, press} from '../shell/openScreens'

const {Fabric, Accessories} = MaterialType

let app: Phone
const many = <T,>(count: number, make: (i: number) => T) => Array.from({length: count}, (_, i) => make(i))

beforeEach(async () => {
  app = await openPhone()
  // Saved before the fetch, which is what brings the parameter into the shared store before a
  // style is opened.
  app.books.save('parameter', {mainBean: {code: 'type_of_production_item', val: '3'}})
  await useGlobalData(BizParamsStore).fetchBizParam()
})

/**
 * Answers the id as a number. Where the editor compares ids as text, the tests wrap it in String.
 */
const entry = (typeId: string, codeName: string, more = {}) =>
  app.books.save('dict', {mainBean: {typeId, codeName, ...more}}).id

/**
 * Goes through the app's own API, not through `app.books` as the materials do. The answer's `val`
 * is the id that `editorOf` and `read` take.
 */
async function saveStyle(jsonParam: object): Promise<number> {
  const {data} = await container.resolve(ProductApi).updateProduct({jsonParam})
  return data.val
}
const read = async (id: number) => (await container.resolve(ProductApi).productDetail({id, wrapper: 'true'})).data

/** As the screen has it, beside the bill of materials that it shares with the settings. */
async function editorOf(id?: number, more = {}) {
  // A new symbol for each editor, because several tests open two editors at once and each needs a
  // bill of materials of its own.
  setModule(MatEditModuleStore, Symbol('editor'))
  const store = getContainer(MatEditModuleStore).resolve(MatEditStore)
  // Pushes are recorded instead of shown. The params of the last one carry the weights and the
  // `completionHandler` through which the settings answer.
  const pushed: {screen: string; params: any}[] = []
  store.setNavigation({push: (screen, params) => void pushed.push({screen, params}), goBack() {}})
  await store.open({id, ...more})
  /** What the settings answer when they are saved, after `change`. */
  async function setMaterials(change: (settings: MatMaterialSettingStore) => void = () => {}) {
    // Not awaited here: the promise settles after `completionHandler` has been called, so waiting
    // at this point would hang. The next line reads the recorded push at once, which means that
    // `editMaterials` has to push before it waits for anything.
    const edited = store.editMaterials()
    const {params} = pushed.at(-1) ?? {}
    const settings = getContainer(MatEditModuleStore).resolve(MatMaterialSettingStore)
    settings.setUp(params.weightsSource, params.weights)
    change(settings)
    // `save` may throw when the settings are incomplete. Then the handler isn't called and the
    // error reaches the test as a rejection of `setMaterials`.
    params.completionHandler(...settings.save())
    await edited
  }
  return {store, pushed, setMaterials}
}

describe('a style of 12 colours, 8 sizes, 15 fabrics and 20 accessories', () => {
  /** With something in every field. */
  function largeStyle({isSplit = false, isKnit = false} = {}) {
    const {books} = app
    // The counts multiply: 15 fabrics × 12 colours make 180 fabric lines, and 20 accessories × 12
    // colours × 8 sizes make 1920 accessory lines.
    const colors = many(12, i => entry('601', `颜色${i}`))
    const sizes = many(8, i => entry('605', `尺码${i}`))
    const [number, spec, color] = [
      entry('13002', '142#'),
      entry('13009', '15mm'),
      entry('13014', '黑', {parentCode: '1'}),
    ]
    const fabrics = many(15, i =>
      books.save('fabric', {mainBean: {code: `F${i}`, name: `面料${i}`, typeId: 1}, details: [{colorId: number}]}),
    )
    const accessories = many(20, i =>
      books.save('accessories', {mainBean: {name: `辅料${i}`, spec1Ids: String(spec), spec2Ids: String(color)}}),
    )
    const area = entry('13018', '领口')
    const processes = many(3, i => books.save('process', {mainBean: {name: `工序${i}`}}))
    const flow = books.save('processFlow', {
      mainBean: {name: '流程'},
      details: processes.map(({id}, showOrder) => ({processId: id, showOrder})),
    })
    const staff = String(app.owner.id)
    const client = books.save('client', {mainBean: {name: '客户'}}).id
    // For knitwear the usages are shares that have to make up 100%: 0.3 for the first fabric and
    // 0.05 for each of the 14 others, 0.3 + 14 × 0.05 = 1. With `isSplit` the usage of an
    // accessory differs by size, so number 3 takes 3.1 for the first size and 3.8 for the last.
    // Without it, 3.1 goes to each size.
    return {
      product: {
        ...{code: 'A1', name: '衬衫', srcType: 2, providerClientId: client, productionType: isKnit ? 2 : 1},
        ...{spec1Ids: colors.join(), spec2Ids: sizes.join(), costSpec2Id: sizes[3], processesFlowId: flow.id},
        ...{classId: 10101, year: 2026, season: entry('613', '反季'), numUnitId: entry('633', '打'), salePrice: 89.5},
        ...{execStdId: entry('752', 'GB'), securityCatId: entry('753', 'B类'), fabricIngredient: '棉'},
        ...{
          liningIngredient: '涤',
          fillerIngredient: '鸭绒',
          designer: staff,
          patternMaker: staff,
          technologist: staff,
        },
        ...{carTypesetter: staff, paperMaker: staff, sampleFlag: 1, sampleCode: 'S1', remark: '急'},
        ...{overallAttrition: 0.035, accessoriesOverallAttrition: 0.02, accessoriesSplitSpecs: isSplit ? 1 : 0},
      },
      // One fabric has a loss of its own.
      fabrics: fabrics.flatMap(({id}, i) =>
        colors.map(productSpec1Id => ({
          ...{fabricId: id, colorId: number, productSpec1Id, showOrder: i + 1, dosageArea: area},
          ...{dosage: isKnit ? (i ? 0.05 : 0.3) : `${i}.005`, attrition: i === 2 ? 0.1 : undefined},
        })),
      ),
      accessories: accessories.flatMap(({id: accessoriesId}, i) =>
        colors.flatMap(productSpec1Id =>
          sizes.map((productSpec2Id, size) => ({
            ...{accessoriesId, spec1Id: spec, spec2Id: color, productSpec1Id, productSpec2Id},
            dosage: `${i}.${isSplit ? size + 1 : 1}`,
          })),
        ),
      ),
      processes: processes.map(({id}, i) => ({processFlowId: flow.id, processId: id, price: i + 0.5})),
      otherCosts: [{costTypeId: entry('13017', '包装费'), money: 1.2}],
      ...(isKnit && {spec2FabricWeightMapping: Object.fromEntries(sizes.map((id, i) => [id, String(250.5 + i)]))}),
    }
  }
  // Comparing as text makes the order of lines and the way a number is written count too. `ver`
  // and `updatedDate` are blanked because they may differ between two saves of the same content.
  const textOf = async (id: number) => {
    const {product, ...lists} = await read(id)
    return JSON.stringify({...lists, product: {...product, ver: 0, updatedDate: ''}})
  }

  test.each([{}, {isSplit: true}, {isKnit: true}])('is saved as it was read, byte by byte: %o', async how => {
    const id = await saveStyle(largeStyle(how))
    const before = await textOf(id)
    // Opening alone must not count as a change, and saving an untouched style has to write back
    // the same text.
    const {store, setMaterials} = await editorOf(id)
    expect(store.hasChanged).toBe(false)
    await store.save()
    expect(await textOf(id)).toBe(before)
    // Also where its materials were looked at and saved as they are.
    await store.open({id})
    // Even without a change the materials travel through the settings' `save` and back through
    // `completionHandler`, so this shows that the round trip loses nothing.
    await setMaterials()
    await store.save()
    expect(await textOf(id)).toBe(before)
  })
})

/** Two colours, three sizes, a fabric and a button. */
function smallStyle() {
  const [red, blue] = ['红', '蓝'].map(name => String(entry('601', name))) as [string, string]
  // The ids are turned into text because colours and sizes are handed to the store as text. The
  // draft below takes all four sizes.
  const sizes = ['S', 'M', 'L', 'XL'].map(name => String(entry('605', name)))
  const number = entry('13002', '142#')
  const fabric = {code: 'WY32', name: '毛圈布', typeId: 1}
  const fabricId = app.books.save('fabric', {mainBean: fabric, details: [{colorId: number}]}).id
  const line = (productSpec1Id: string, dosage: number) => ({fabricId, colorId: number, productSpec1Id, dosage})
  const processes = ['裁剪', '车缝'].map(name => app.books.save('process', {mainBean: {name}}).id)
  // Red takes 1 of the fabric and blue 2, so a usage tells which colour a line belongs to. Of the
  // two processes the draft has the first alone, at 3.5. The second is there for tests that choose
  // processes anew.
  return {
    ...{red, blue, sizes, fabricId, processes},
    draft: {
      product: {name: '衬衫', productionType: 1, spec1Ids: `${red},${blue}`, spec2Ids: sizes.join()},
      fabrics: [line(red, 1), line(blue, 2)],
      processes: [{processId: processes[0], price: 3.5}],
    },
  }
}

test('colours, sizes and processes are chosen anew, and what belongs to them follows', async () => {
  const {draft, red, blue, sizes, processes} = smallStyle()
  const {store} = await editorOf(await saveStyle(draft))
  // `fabricsInfo` follows the order in which the colours are given: green has nothing yet, then
  // blue with 2, then red with 1. Lines stay with their colour, not with their position.
  store.takeColors([
    {codeValue: '99', codeName: '绿'},
    {codeValue: blue, codeName: '蓝'},
    {codeValue: red, codeName: '红'},
  ])
  expect(store.fabricsInfo.map(lines => lines.map(line => line.dosage))).toEqual([[], [2], [1]])
  expect(store.lacking).toBe('【绿】没有面料信息')
  // Dropping green takes its complaint away too. `lacking` speaks of the colours that are chosen
  // at the moment.
  store.takeColors([{codeValue: blue, codeName: '蓝'}])
  expect([store.fabricsInfo.map(lines => lines.length), store.lacking]).toEqual([[1], ''])
  store.takeColors([{codeValue: '99', codeName: '绿'}])
  expect(store.lacking).toBe('【绿】没有面料信息')

  // Has the shape of a size chooser's answer: names and ids in two parallel lists, both cut to the
  // first `count`.
  const group = (count: number) => ({
    id: '7',
    data: [{data: ['S', 'M', 'L', 'XL'].slice(0, count), value: sizes.slice(0, count)}],
  })
  const costSize = () => store.itemPropsForKey('costSpec2Id', 'value')
  // The cost size is chosen anew with the sizes, at half their count: index 2 of four is L, index
  // 1 of two is M. With no sizes there is none.
  store.takeSizes(group(4))
  expect(costSize()).toBe('L')
  store.takeSizes(group(2))
  expect(costSize()).toBe('M')
  store.takeSizes(group(0))
  expect([costSize(), store.sizes]).toEqual(['', []])

  const [cutting = 0, sewing = 0] = processes
  // Sewing comes with a price of 8, cutting without one. Cutting keeps the 3.5 it had in the
  // style, so the prices are 8 and 3.5 in the new order and the total is 11.5.
  store.takeProcesses({
    id: '',
    data: [
      {id: sewing, code: String(sewing), price: 8},
      {id: cutting, code: String(cutting)},
    ],
  })
  expect([store.flow.data.map(({price}) => price), store.totalFlowPrice]).toEqual([[8, 3.5], 11.5])
  expect(store.itemPropsForKey('processesFlowId', 'paramValue')).toBe('0')
})

/** One of each accessory for garments of these sizes, all in one colour. */
function accessoryLines(color: string, taken: Record<string, string[]>) {
  // `taken` maps the name of an accessory to the ids of the sizes that need it, and each such pair
  // becomes one line with a usage of 1. All accessories of one call share the same measure and
  // colour.
  const [spec1Id, spec2Id] = [entry('13009', '15mm'), entry('13014', '黑', {parentCode: '1'})]
  return Object.entries(taken).flatMap(([name, sizes]) => {
    const {id} = app.books.save('accessories', {mainBean: {name, spec1Ids: `${spec1Id}`, spec2Ids: `${spec2Id}`}})
    return sizes.map(productSpec2Id => ({
      ...{accessoriesId: id, spec1Id, spec2Id, productSpec1Id: color, productSpec2Id, dosage: 1},
    }))
  })
}

test('a size that was added names each accessory that the others take, until it has it; what was taken out comes back', async () => {
  const {draft, red, blue, sizes} = smallStyle()
  const [s = '', m = '', l = '', xl = ''] = sizes
  const product = {...draft.product, spec1Ids: red, spec2Ids: [s, m, l].join(), accessoriesSplitSpecs: 1}
  // These are 3 + 3 + 1 = 7 lines, the count that is expected again below. 小码标 is for S alone, so
  // it isn't missed when another size goes without it.
  const accessories = accessoryLines(red, {纽扣: [s, m, l], 拉链: [s, m, l], 小码标: [s]})
  const id = await saveStyle({...draft, product, fabrics: draft.fabrics.slice(0, 1), accessories})
  const {store, setMaterials} = await editorOf(id, {isCopy: true})
  // A size is named after its id here, which is why the messages below contain 码 followed by an
  // id.
  const group = (value: string[]) => store.takeSizes({id: '7', data: [{data: value.map(id => `码${id}`), value}]})
  const used = () => store.accessoriesInfo.map(lines => lines.length)

  // XL has no accessory at all, so the size is named as a whole. Once it has the button, the
  // message names the one that is still missing, the zip.
  group([s, m, l, xl])
  expect(store.lacking).toBe(`【码${xl}】没有辅料信息`)
  await setMaterials(({matEditModuleStore: bill}) => {
    bill.setCurrentColor(red)
    const [button] = bill.accessoriesInfo.get(red)?.values() ?? []
    const [detail] = button?.details ?? []
    // The usages of the other sizes are handed over again together with the new 9 for XL, so the
    // detail stays complete.
    bill.addMaterial(
      button?.materialInfo ?? {},
      [{...detail, nums: [...(detail?.nums ?? []), {id: xl, name: 'XL', num: '9'}]}],
      Accessories,
    )
  })
  expect(store.lacking).toBe(`【码${xl}】没有“拉链”的用量`)

  // Another group of sizes and back, another colour and back.
  group(['98', '99'])
  expect(used()).toEqual([0])
  expect(store.lacking).toBe('【码98、码99】没有辅料信息')
  // Saving the settings gives both new sizes a line of each accessory, 2 × 3 = 6. 纽扣 and 拉链 come
  // with a usage of 1, while 小码标, which S alone took, is left blank, and that blank isn't reported
  // as lacking.
  await setMaterials()
  expect(store.accessoriesInfo.flat().map(({name, dosage}) => [name, dosage])).toEqual(
    ['纽扣', '拉链', '小码标'].flatMap(name => many(2, () => [name, name === '小码标' ? '' : '1'])),
  )
  expect(store.lacking).toBe('')
  // The lines of the old sizes were kept while other sizes were chosen. They count 7 and not 8,
  // since the line for XL stays away as long as XL isn't chosen.
  group([s, m, l])
  expect([used(), store.lacking]).toEqual([[7], ''])
  // Another colour hides the lines of red without throwing them away. Choosing red again brings
  // back its 7 accessory lines and its fabric.
  store.takeColors([{codeValue: blue, codeName: '蓝'}])
  expect([used(), store.fabricsInfo]).toEqual([[0], [[]]])
  store.takeColors([{codeValue: red, codeName: '红'}])
  expect([used(), store.fabricsInfo.flat().length, store.lacking]).toEqual([[7], 1, ''])

  // New colours alone begin with what the old one took, each in a colour number of its own.
  store.takeColors([
    {codeValue: blue, codeName: '蓝'},
    {codeValue: '99', codeName: '绿'},
  ])
  await setMaterials(({matEditModuleStore: bill}) => {
    for (const color of [blue, '99']) {
      const [cloth] = bill.fabricInfo.get(color)?.values() ?? []
      // The usage is copied from the old colour, but the colour number is missing: a detail with a
      // `spec1Id` would fail this comparison. The settings add one below, and after that nothing
      // is lacking.
      expect(cloth?.details).toEqual([{num: '1', attrition: '0', dosageArea: undefined, dosageAreaName: undefined}])
      bill.setCurrentColor(color)
      bill.addMaterial(cloth?.materialInfo ?? {}, [{...cloth?.details[0], spec1Id: 5}], Fabric)
    }
  })
  expect([used(), store.fabricsInfo.map(lines => lines.length), store.lacking]).toEqual([[7, 7], [1, 1], ''])
  // And the old colour is still there.
  store.takeColors([{codeValue: red, codeName: '红'}])
  expect([used(), store.fabricsInfo.flat()[0]?.colorCode]).toEqual([[7], '142#'])
})

test('other cloth says that the wash label still names the old one; work without a price is named', async () => {
  const {draft, red, processes} = smallStyle()
  const product = {...draft.product, spec1Ids: red, fabricIngredient: '100%棉'}
  const id = await saveStyle({...draft, product, fabrics: draft.fabrics.slice(0, 1)})
  const {store, setMaterials} = await editorOf(id, {isCopy: true})
  // The copy starts without a warning, because its cloth is still the one it was opened with and
  // its single process has a price.
  expect([store.oldIngredients, store.unpricedProcesses]).toEqual(['', []])
  await setMaterials(({matEditModuleStore: bill}) => {
    bill.setCurrentColor(red)
    // The old cloth is taken out before the new one goes in, so the text on the label now names a
    // fabric that the style no longer uses.
    for (const key of bill.choosedFabrics) bill.deleteMaterial(red, key, Fabric)
    bill.addMaterial({id: 77, name: '涤纶布'}, [{spec1Id: 5, num: '1'}], Fabric)
  })
  expect(store.oldIngredients).toBe('面料换了，水洗唛上的成分还是原来的：面料成分“100%棉”')
  store.updateItemPropsForKey('fabricIngredient', {value: '100%涤纶'})
  expect(store.oldIngredients).toBe('')

  // Neither process brings a price. Cutting gets its 3.5 from the style, sewing has none to get,
  // so sewing is named and the total stays at 3.5.
  store.takeProcesses({id: '', data: processes.map((id, i) => ({id, code: String(id), name: ['裁剪', '车缝'][i]}))})
  expect([store.unpricedProcesses, store.itemPropsForKey('processPrice', 'value')]).toEqual([['车缝'], 3.5])
})

test('a new style begins as the last one was saved, and says what it lacks', async () => {
  const {red, sizes, processes} = smallStyle()
  const {store} = await editorOf()
  // A save stops at the first thing that is missing, so the gaps are closed one at a time: the
  // name, then the colour, then the processes.
  await expect(store.save()).rejects.toThrow('商品名称必填')
  await expect(store.editMaterials()).rejects.toThrow('请先选择颜色')
  store.updateItemPropsForKey('name', {value: '毛衣', paramValue: '毛衣'})
  await expect(store.save()).rejects.toThrow('颜色必填')
  store.takeColors([{codeValue: red, codeName: '红'}])
  store.takeSizes({id: '', data: [{data: ['S'], value: sizes.slice(0, 1)}]})
  await expect(store.save()).rejects.toThrow('工序必填')
  store.takeProcesses({id: '', data: processes.map(id => ({id}))})
  await store.chooseProductionType('2')
  // The loss goes in as a fraction and is shown as a percentage: 0.035 here is '3.5' after the
  // style is opened again.
  store.updateItemPropsForKey('fabric', {paramSubValue: '0.035'})
  // Two points don't make a number, so the save is refused and names the field. An empty price
  // passes.
  store.updateItemPropsForKey('salePrice', {value: '9.9.', paramValue: '9.9.'})
  await expect(store.save()).rejects.toThrow('销售价')
  store.updateItemPropsForKey('salePrice', {value: '', paramValue: ''})
  // No materials have been set by now, so a new style can be saved before it has any.
  const {data} = await store.save()
  expect((await read(data.val)).product).toMatchObject({name: '毛衣', overallAttrition: 0.035, productionType: 2})

  // This begins another new style. It takes over the production type and the loss from the one
  // just saved, but not its colours.
  await store.open(store.opens)
  expect([store.isNew, store.isKnit, store.overallAttrition, store.colors]).toEqual([true, true, '3.5', []])
  // The unit may arrive after `open` has settled, hence the wait. Filling it in must not count as
  // a change, or an untouched form would ask to be saved.
  await waitFor(() => expect(store.itemPropsForKey('unit', 'value')).toBe('件'))
  expect(store.hasChanged).toBe(false)
  store.updateItemPropsForKey('remark', {value: '急'})
  expect(store.hasChanged).toBe(true)
})

test('a copy is a style of its own, which nobody leaves without being asked', async () => {
  const id = await saveStyle(smallStyle().draft)
  const {store} = await editorOf(id, {isCopy: true})
  // Nobody has typed anything, yet a copy counts as changed from the start, because it would be
  // lost if it were left.
  expect([store.isDetail, store.hasChanged, store.isNew]).toEqual([false, true, true])
  const {data} = await store.save()
  expect(data.val).not.toBe(id)
  const [old, copy] = [await read(id), await read(data.val)]
  // The usages are copied, but the lines need ids of their own. With the old ids, the copy would
  // lay hands on the lines of the first style.
  expect(copy.fabrics.map((line: any) => line.dosage)).toEqual([1, 2])
  expect(copy.fabrics[0].id).not.toBe(old.fabrics[0].id)
})

test('two people set the fabrics of different colours: both are kept, and the second one is told', async () => {
  const {draft, red, blue} = smallStyle()
  const id = await saveStyle(draft)
  // Makes a change for `setMaterials` that gives the first fabric of one colour a new usage and
  // keeps the rest of its details.
  const change = (color: string, num: string) => (settings: MatMaterialSettingStore) => {
    const bill = settings.matEditModuleStore
    bill.setCurrentColor(color)
    const [entry] = bill.fabricInfo.get(color)?.values() ?? []
    if (entry)
      bill.addMaterial(
        entry.materialInfo,
        entry.details.map(detail => ({...detail, num})),
        Fabric,
      )
  }
  // Both are opened before either is saved, so the second one works on an outdated state as soon
  // as the first has saved.
  const [first, second] = [await editorOf(id), await editorOf(id)]
  await first.setMaterials(change(red, '7'))
  await first.store.save()
  await second.setMaterials(change(blue, '8'))
  // The first attempt is refused and lists what the other person changed. It also takes those
  // changes in, so the same call succeeds when it is repeated, and 7 for red stands beside 8 for
  // blue.
  await expect(second.store.save()).rejects.toThrow('红 毛圈布 142# 用量：1 → 7\n')
  await second.store.save()
  expect((await read(id)).fabrics.map((line: any) => line.dosage)).toEqual([7, 8])

  // And where one of them has taken a colour out; both have added a picture.
  const [third, fourth] = [await editorOf(id), await editorOf(id)]
  const addPicture = ({store}: typeof third, fileid: string) => {
    // The picture needs a row in the file table, under the owner's factory, before a style refers
    // to it.
    app.house.db.run(sql`insert into file values(${fileid}, ${app.owner.factoryId}, '', 'image/png', '')`)
    store.updateItemPropsForKey('imgIds', {value: [{fileid, uri: fileid, org: fileid}]})
  }
  addPicture(third, 'front')
  addPicture(fourth, 'back')
  await third.setMaterials(change(red, '9'))
  // The fourth takes blue out and saves first, while the third still has blue in its form. After
  // the merge blue stays out, red has the third's usage of 9, and the pictures of both are kept.
  fourth.store.takeColors([{codeValue: red, codeName: '红'}])
  await fourth.store.save()
  await expect(third.store.save()).rejects.toThrow('颜色：红,蓝 → 红')
  await third.store.save()
  const {fabrics, product} = await read(id)
  expect([product.imgIds, fabrics.map((line: any) => line.dosage)]).toEqual(['front,back', [9]])
})

test('two people on one colour: each usage, accessory, price and colour is merged by itself', async () => {
  const {draft, red, blue, processes, fabricId} = smallStyle()
  const spec = entry('13009', '15mm')
  const color = entry('13014', '黑', {parentCode: '1'})
  const [buttons, zip] = ['纽扣', '拉链'].map(
    name => app.books.save('accessories', {mainBean: {name, spec1Ids: String(spec), spec2Ids: String(color)}}).id,
  )
  const number = entry('13002', '9#')
  const lining = app.books.save('fabric', {mainBean: {name: '里布', typeId: 1}, details: [{colorId: number}]}).id
  const accessories = [red, blue].flatMap(productSpec1Id =>
    [buttons, zip].map(accessoriesId => ({accessoriesId, spec1Id: spec, spec2Id: color, dosage: 1, productSpec1Id})),
  )
  // The prices start at 1 and 2, 3 in total. The sums in the messages below are counted from
  // there.
  const both = processes.map((processId, i) => ({processId, price: i + 1}))
  const id = await saveStyle({...draft, accessories, processes: both})
  const [first, second] = [await editorOf(id), await editorOf(id)]
  // Rebuilds the flow with new prices by position. `change` gets the old price and its index,
  // where 0 is 裁剪 and 1 is 车缝.
  const pricesOf = ({store}: typeof first, change: (price: unknown, i: number) => unknown) =>
    store.setFlow({
      ...store.flow,
      data: store.flow.data.map((one, i) => ({...one, price: change(one.price, i) as string})),
    })
  const green = {codeValue: String(entry('601', '绿')), codeName: '绿'}
  const grey = {codeValue: String(entry('601', '灰')), codeName: '灰'}
  const colors = [red, blue].map((codeValue, i) => ({codeValue: String(codeValue), codeName: ['红', '蓝'][i] ?? ''}))

  // One adds a lining, takes out the zip and sets the first price.
  await first.setMaterials(({matEditModuleStore: bill}) => {
    // The lining is added and the zip removed in both colours, so the message can name red and
    // blue together in one line for each kind of change.
    for (const colour of [red, blue].map(String)) {
      bill.setCurrentColor(colour)
      bill.addMaterial({fabricId: lining, name: '里布'}, [{spec1Id: number, num: '3'}], Fabric)
      bill.deleteMaterial(colour, String(zip), Accessories)
    }
  })
  // The second price is passed on as it is, so this editor has changed the first one alone.
  pricesOf(first, (price, i) => (i ? price : '9'))
  first.store.takeColors([...colors, green])
  await first.store.save()
  // The other changes a usage and the second price; a sheet hands all prices back as texts.
  await second.setMaterials(({matEditModuleStore: bill}) => {
    bill.setCurrentColor(String(red))
    const [cloth] = bill.fabricInfo.get(String(red))?.values() ?? []
    if (cloth) bill.addMaterial(cloth.materialInfo, [{...cloth.details[0], num: '7'}], Fabric)
    const [button] = bill.accessoriesInfo.get(String(red))?.values() ?? []
    if (button) bill.addMaterial(button.materialInfo, [{...button.details[0], num: '5'}], Accessories)
  })
  // The first price is unchanged but turns from the number 1 into the text '1'. That must not pass
  // for a change, or it would compete with the 9 that the other editor has saved.
  pricesOf(second, (price, i) => (i ? '8' : String(price)))
  second.store.takeColors([...colors, grey])
  // Both added a colour, so that line shows the other's result and one's own. The total goes from
  // 1 + 2 = 3 to 9 + 2 = 11, counted without the second editor's 8. Its own changes to the cloth,
  // the buttons and the second price aren't listed, since the other left those alone.
  const news = [
    '颜色：红,蓝 → 红,蓝,绿（您改为：红,蓝,灰）',
    '裁剪 加工价：1 → 9',
    '加工价：3 → 11',
    '红 里布 9#、蓝 里布 9#：新增',
    '红 拉链 黑 15mm、蓝 拉链 黑 15mm：已删除\n',
  ]
  await expect(second.store.save()).rejects.toThrow(news.join('\n'))
  // The refused save has already merged the other's price into the form: 9 + 8 = 17.
  expect(second.store.itemPropsForKey('processPrice', 'value')).toBe(17)
  await second.store.save()
  const saved = await read(id)
  const ofRed = (lines: any[], material: string) =>
    lines.filter(line => String(line.productSpec1Id) === String(red)).map(line => [line[material], line.dosage])
  expect(new Map(ofRed(saved.fabrics, 'fabricId') as [])).toEqual(
    new Map([
      [fabricId, 7],
      [lining, 3],
    ] as any),
  )
  // The map above would hide a fabric that came twice, since the later line replaces the earlier
  // one under the same key. Counting the lines rules that out.
  expect(saved.fabrics.filter((line: any) => String(line.productSpec1Id) === String(red))).toHaveLength(2)
  expect(new Set(saved.accessories.map((line: any) => line.accessoriesId))).toEqual(new Set([buttons]))
  expect(saved.processes.map((line: any) => line.price)).toEqual([9, 8])
  // Both lists are sorted because the test cares which colours were merged, not in what order.
  expect(saved.product.spec1Ids.split(',').toSorted()).toEqual(
    [String(red), String(blue), green.codeValue, grey.codeValue].toSorted(),
  )
})

test('what a garment weighs follows from one size where sizes differ evenly', async () => {
  const {draft, sizes} = smallStyle()
  const {setMaterials} = await editorOf(await saveStyle({...draft, product: {...draft.product, productionType: 2}}))
  const [s = '', m = '', l = '', xl = ''] = sizes
  // The checks run inside the callback, and then saving the settings is refused: blue takes 2 of
  // the yarn, which is 200%, while red's 1 is exactly 100%. A failed check inside would reject
  // too, but with another message, so it can't go unnoticed.
  await expect(
    setMaterials(settings => {
      const shown = () => [s, m, l, xl].map(id => settings.weights.get(id))
      settings.setEnableGrading(true)
      settings.setGrading('5')
      // With steps of 5 counted from M = 3, S would be -2 and is held at 0, while L becomes 8 and
      // XL 13.
      settings.updateWeight(m, '3')
      expect(shown()).toEqual(['0', '3', '8', '13'])
      settings.updateWeight(m, '3g')
      settings.setGrading('0.25')
      // The steps are counted from the size typed last: with L = 10.5 and steps of 0.25, S is 10,
      // M 10.25 and XL 10.75. The '3g' typed before leaves no trace.
      settings.updateWeight(l, '10.5')
      expect(shown()).toEqual(['10', '10.25', '10.5', '10.75'])
      settings.setEnableGrading(false)
      // Without grading a weight isn't worked out from the others any more, so the blank one stays
      // blank and is named when the weights are read.
      settings.updateWeight(xl, '')
      expect(() => settings.weightsString).toThrow('请输入尺码【XL】的克重')
    }),
  ).rejects.toThrow('蓝 纱线用量合计不为100%')
})

test('of two who each add a colour nobody is told that its materials have changed', async () => {
  const {draft, red} = smallStyle()
  const id = await saveStyle({...draft, product: {...draft.product, spec1Ids: red}, fabrics: draft.fabrics.slice(0, 1)})
  const [first, second] = [await editorOf(id), await editorOf(id)]
  const add = ({store}: typeof first, name: string) =>
    store.takeColors([
      {codeValue: String(red), codeName: '红'},
      {codeValue: String(entry('601', name)), codeName: name},
    ])
  add(first, '绿')
  await first.store.save()
  add(second, '灰')
  // The error is turned into its text, because two things are checked about it: the colours are
  // mentioned, and changed materials are not. If the save went through, there would be no text and
  // the check would fail.
  const news = await second.store.save().catch(error => error.message)
  expect(news).toContain('颜色：')
  expect(news).not.toContain('有改动')
})

test('knitwear that gets a size is not saved before it has its weight: it would take no yarn; the others keep theirs', async () => {
  const {draft, red, sizes, processes} = smallStyle()
  const product = {...draft.product, productionType: 2, spec1Ids: red}
  const weights = Object.fromEntries(sizes.map(id => [id, '250']))
  const id = await saveStyle({
    ...draft,
    product,
    fabrics: draft.fabrics.slice(0, 1),
    processes: [{processId: processes[0]}],
    spec2FabricWeightMapping: weights,
  })
  const {store, setMaterials} = await editorOf(id)
  const take = (...names: string[]) =>
    store.takeSizes({id: '', data: [{data: names, value: sizes.slice(0, names.length)}]})
  // One that comes back has the weight that it had, until the style is saved without it.
  take('S')
  take('S', 'M')
  expect(store.weights).toEqual({[sizes[0] ?? '']: '250', [sizes[1] ?? '']: '250'})
  take('S')
  // The style is now saved without M and opened again, which ends the memory of M's weight. That
  // is why the next save asks for it.
  await store.save()
  await store.open({id})
  take('S', 'M')
  await expect(store.save()).rejects.toThrow('请输入尺码【M】的克重')
  await setMaterials(settings => settings.updateWeight(sizes[1] ?? '', '260'))
  await store.save()
  expect(Object.values((await read(id)).spec2FabricWeightMapping)).toEqual(['250', '260'])

  // One adds a size while another weighs the garments.
  const [first, second] = [await editorOf(id), await editorOf(id)]
  first.store.takeSizes({id: '', data: [{data: ['S', 'M', 'L'], value: sizes.slice(0, 3)}]})
  await first.setMaterials(settings => {
    for (const size of sizes.slice(0, 3)) settings.updateWeight(size, '270')
  })
  await first.store.save()
  // The second editor weighs S anew and knows nothing of L. Its save is refused with news of the
  // added size, and after that L is already among its own sizes.
  await second.setMaterials(settings => settings.updateWeight(sizes[0] ?? '', '280'))
  await expect(second.store.save()).rejects.toThrow('尺码：S,M → S,M,L')
  expect(second.store.sizes.map(({name}) => name)).toEqual(['S', 'M', 'L'])
})

test('cloth that a colour takes twice keeps all of its usage, its own loss and what it is for, when it is set anew', async () => {
  const {draft, red, fabricId} = smallStyle()
  const [line] = draft.fabrics
  const dosageArea = entry('13018', '领口')
  // Two lines for the same cloth, colour number and area: their usages are added up, 1.2 + 0.3 =
  // 1.5. Their own loss of 0.1 is shown as 10 and takes precedence over the 0.03 of the style.
  const fabrics = [1.2, 0.3].map(dosage => ({...line, dosage, attrition: 0.1, dosageArea}))
  const id = await saveStyle({...draft, product: {...draft.product, spec1Ids: red, overallAttrition: 0.03}, fabrics})
  // The area is disabled after the style was saved. The sheet still has to show its name for the
  // line that uses it.
  app.books.setFlag('dict', dosageArea, 0)
  const {store} = await editorOf(id)
  const sheet = getContainer(MatEditModuleStore).resolve(UsageSettingStore)
  // Not awaited, since its promise waits for an answer from the settings that this test doesn't
  // give. The call is needed to bring the style's materials into the bill that the sheet reads.
  store.editMaterials()
  getContainer(MatEditModuleStore).resolve(MatEditModuleStore).setCurrentColor(red)
  sheet.open(Fabric, {id: fabricId})
  await Promise.all([sheet.fetchData(), sheet.fetchFabricDosageArea()])
  expect(sheet.selectedData).toMatchObject([{num: '1.5', attrition: '10', dosageAreaName: '领口'}])
})

test('one sets a usage for each size while another changes the one for all: nothing is counted for each size again', async () => {
  const {draft, red, sizes} = smallStyle()
  const accessoriesId = buttons()
  const [spec1Id, spec2Id] = ['spec1Ids', 'spec2Ids'].map(
    field => (app.books.find('accessories', accessoriesId) as any)[field].split(',')[0],
  )
  // One line for each of the four sizes, all with a usage of 5, which is how a usage for all sizes
  // is stored here.
  const accessories = sizes.map(productSpec2Id => ({
    ...{accessoriesId, spec1Id, spec2Id, productSpec1Id: red, productSpec2Id},
    dosage: 5,
  }))
  const product = {...draft.product, spec1Ids: red}
  const id = await saveStyle({...draft, product, fabrics: draft.fabrics.slice(0, 1), accessories})
  const [first, second] = [await editorOf(id), await editorOf(id)]
  await first.setMaterials(({matEditModuleStore}) => matEditModuleStore.setUseageBySpec(true))
  await first.store.save()
  expect(first.store.lacking).toBe('')
  // This choice isn't saved, so it doesn't touch what the second editor meets. It shows that the
  // sizes now count one by one and a new one is missed.
  first.store.takeSizes({id: '', data: [{data: ['S', 'XXL'], value: [sizes[0] ?? '', '99']}]})
  expect(first.store.lacking).toBe('【XXL】没有辅料信息')
  await second.setMaterials(({matEditModuleStore: bill}) => {
    bill.setCurrentColor(red)
    const [entry] = bill.accessoriesInfo.get(red)?.values() ?? []
    // The second editor still sets a single `num` for the garment, while the first has just saved
    // a usage for each size. After the merge there are four lines of 6, one per size, with no line
    // of 5 left beside them.
    bill.addMaterial(entry?.materialInfo ?? {}, [{spec1Id, spec2Id, num: '6'}], Accessories)
  })
  await expect(second.store.save()).rejects.toThrow('请核对')
  await second.store.save()
  expect((await read(id)).accessories.map((line: any) => line.dosage)).toEqual([6, 6, 6, 6])
})

test('other costs keep those whose kind was disabled, and take only amounts', async () => {
  const [packing, freight] = ['包装费', '运费'].map(name => String(entry('13017', name))) as [string, string]
  // Disabled before the kinds are fetched, yet it has to stay among the chosen ones, because the
  // style already has an amount for it.
  app.books.setFlag('dict', Number(packing), 0)
  const store = container.resolve(OtherCostsSheetStore)
  store.setUp([{id: packing, name: '包装费', cost: '1.2'}])
  await store.fetchData()
  // Amounts are set by position and a toggle may move the rows, so the place is looked up anew for
  // each call.
  const place = (id: string) => store.selectedItems.findIndex(item => item.id === id)
  store.toggle(freight)
  // An amount of 0 is no error; the cost is just left out of the result.
  store.setCost('0', place(freight))
  expect(store.result).toEqual([{id: packing, name: '包装费', cost: '1.2'}])
  store.setCost('５块', place(freight))
  expect(() => store.result).toThrow('运费：请输入正确的数字')
  // The amount is tidied on the way out, from 5.50 to 5.5. A kind that was added without an amount
  // doesn't appear in the result.
  store.setCost('5.50', place(freight))
  await store.add('打样费')
  expect(store.result.map(({name, cost}) => [name, cost])).toEqual([
    ['运费', '5.5'],
    ['包装费', '1.2'],
  ])
  store.setAll('')
  expect(() => store.result).toThrow('请输入金额!')
  for (const id of [packing, freight]) store.toggle(id)
  expect(() => store.result).toThrow('请选择费用类型!')
})

test('other costs can be typed once their kinds have come, which changes the order of the rows', async () => {
  openScreens({})
  // The list of kinds is held back until `come` is called, so that the sheet can be looked at
  // while it is loading.
  const {promise: later, resolve: come} = Promise.withResolvers()
  app.answers['qz-fact-erp-dict-list'] = {code: 0, data: {rows: [{id: 2, codeValue: 2, codeName: '运费'}]}, later}
  enterOtherCosts([
    {id: '1', name: '包装费', cost: '1.2'},
    {id: '2', name: '运费', cost: '5.5'},
  ])
  const costs = () => screen.queryAllByPlaceholderText('输入金额').map(field => (field as HTMLInputElement).value)
  await screen.findByText('加载中')
  // No amount can be typed while the list is loading. The rows change places when it arrives, 5.5
  // before 1.2, and something typed earlier could end up beside the wrong kind.
  expect(costs()).toEqual([])
  come(undefined)
  await waitFor(() => expect(costs()).toEqual(['5.5', '1.2']))
})

test('barcodes: a line for each colour and size that has a label to print', async () => {
  const {draft, red, blue, sizes} = smallStyle()
  const {store} = await editorOf(await saveStyle(draft))
  const printing = container.resolve(StyleBarcodePrintStore)
  const [s = '', m = ''] = sizes
  const {skusMap, product} = store
  // The map is keyed by colour and size, joined by an underscore. Without this entry, blue in S
  // has no label to print.
  skusMap.delete(`${blue}_${s}`)
  printing.setUp({productInfo: product ?? {}, skusMap})
  const print = () => printing.printBarCode('4')
  await expect(print()).rejects.toThrow('请输入需要打印的数量')
  // A quantity for a combination without a label counts as none, so the message is the same as for
  // an empty sheet.
  printing.quantities.set(`${blue}_${s}`, '5')
  await expect(print()).rejects.toThrow('请输入需要打印的数量')
  // M is filled in for both colours. The fraction is refused, and the message names the first row
  // that has it.
  printing.quantities.setAll(m, '3.7', false)
  await expect(print()).rejects.toThrow('红 M：请输入整数')
  printing.quantities.setAll(m, '3', false)
  app.answers['qz-fact-erp-mat-print-printMatProductSkuBarcode'] = {code: 0}
  await print()
  // Two lines are sent, red and blue in M. The 5 for blue in S is still entered but isn't sent,
  // since that combination has no label.
  const details = [red, blue].map(color => ({skuId: skusMap.get(`${color}_${m}`)?.skuId, printNum: '3'}))
  expect(app.sent.at(-1)).toMatchObject({jsonParam: {printConfigId: '4', details}, hashKey: expect.any(String)})
})

/** An accessory in two colours and two measures. */
function buttons() {
  const colors = ['黑', '白'].map(name => entry('13014', name, {parentCode: '1'}))
  const specs = ['S1', 'S2'].map(name => entry('13009', name))
  const mainBean = {name: '纽扣', spec1Ids: specs.join(), spec2Ids: colors.join()}
  return app.books.save('accessories', {mainBean}).id
}

test('how much of an accessory a colour takes, by its colour, measure and the garment’s size', async () => {
  const {draft, red} = smallStyle()
  const {pushed, store} = await editorOf(await saveStyle(draft))
  store.editMaterials()
  expect(pushed).toHaveLength(1)
  const bill = getContainer(MatEditModuleStore).resolve(MatEditModuleStore)
  bill.setCurrentColor(red)
  const id = buttons()
  // Called twice, because the sheet reads the bill when it is opened: once with one usage for all
  // sizes and later with a usage for each size.
  async function open() {
    const sheet = getContainer(MatEditModuleStore).resolve(UsageSettingStore)
    sheet.open(Accessories, {id, name: '纽扣'})
    await sheet.fetchData()
    return sheet
  }
  const sheet = await open()
  // Two colours × two measures make four rows, sorted by colour first. The positions used below, 0
  // for 黑 S1 and 3 for 白 S2, depend on that order.
  for (const chips of [sheet.spec1s, sheet.spec2s]) for (const place of [0, 1]) sheet.toggle(chips, place)
  expect(sheet.rows.map(row => `${row.spec2} ${row.spec1}`)).toEqual(['黑 S1', '黑 S2', '白 S1', '白 S2'])
  expect(() => sheet.confirm()).toThrow('请输入用量')
  // The blank in front and the full-width digit are cleaned up, while the zero at the end stays:
  // '2.50'.
  sheet.updateSkuNum(' ２.50', 0, 'num')
  sheet.updateSkuNum('-1', 3, 'num')
  expect(() => sheet.confirm()).toThrow('白 S2：用量不能小于0')
  sheet.updateSkuNum('3', 3, 'num')
  // Unticking S2 takes its rows out of the result. Ticking it again brings back the 3 typed for 白
  // S2, which the sizes further down show once more.
  sheet.toggle(sheet.spec1s, 1)
  expect(sheet.selectedData).toMatchObject([{spec1: 'S1', spec2: '黑', num: '2.50'}])
  sheet.toggle(sheet.spec1s, 1)
  sheet.confirm()

  // With a usage per size, each size starts with the number that was set for all of them.
  bill.setUseageBySpec(true)
  const bySize = await open()
  const [m = ''] = store.sizes.slice(1).map(size => size.id)
  expect(bySize.uiConfigs.map(({title}) => title)).toEqual(['颜色', '规格', 'S', 'M', 'L', 'XL'])
  // Clears M in the rows, and a blank size then drops out of `nums`: S, L and XL are left, with
  // 2.50 in the first row and 3 in the second.
  bySize.setAll('', m)
  const nums = (place: number): unknown =>
    bySize.selectedData[place]?.nums?.map(({name, num}) => `${name}${num}`).join()
  expect([nums(0), nums(1)]).toEqual(['S2.50,L2.50,XL2.50', 'S3,L3,XL3'])
  // The new measure joins the ticked ones, which gives 2 colours × 3 measures = 6 rows. It is also
  // stored with the accessory itself, whose list grows from two to three.
  await bySize.addAccessoriesSpec('S3', true)
  expect(bySize.rows).toHaveLength(6)
  expect(app.books.find('accessories', id).spec1Ids?.split(',')).toHaveLength(3)
})

test('settings that are left unsaved change nothing, nor does a sheet that is closed', async () => {
  const id = await saveStyle(smallStyle().draft)
  const {MatEditScreen, MatMaterialSettingScreen} = materialScreens
  openScreens({MatEditScreen: MatEditScreen(), MatMaterialSettingScreen: MatMaterialSettingScreen()}).push(
    'MatEditScreen',
    {id: String(id), isDetail: true},
  )
  await press('编辑')
  await press('+新增面辅料')
  // The style's own table has it too.
  await screen.findByText('面辅料设置')
  // The text is found more than once, so the last match is taken, the one in the settings that
  // were opened on top.
  fireEvent.click((await screen.findAllByText('WY32 | 毛圈布')).at(-1) as HTMLElement)
  // The 2 is the usage that the draft gives to blue. The sheet is closed without confirming, so
  // the 9 must not get any further.
  fireEvent.change(await screen.findByDisplayValue('2'), {target: {value: '9'}})
  fireEvent.click(screen.getByLabelText('关闭'))
  await press('返回')
  await waitFor(() => expect(screen.queryByText('设置用量')).toBeNull())

  await press('继续设置辅料')
  // The second way to leave: a switch is changed in the settings themselves. Going back then asks
  // first, and 确定 gives the change up.
  fireEvent.click(await screen.findByRole('switch', {name: '分码分规格'}))
  fireEvent.click(screen.getAllByLabelText('返回').at(-1) as HTMLElement)
  await screen.findByText('有数据没有保存，是否返回?')
  await press('确定')
  await waitFor(() => expect(screen.queryByText('面辅料设置')).toBeNull())
  // Saving the style is the real test: a change that had slipped from the sheet or the settings
  // into the style would now be stored. The split is still 0 and the usages are still 1 and 2.
  await press('保存')
  await screen.findByText('款号明细', {})
  const {product, fabrics} = await read(id)
  expect([product.accessoriesSplitSpecs, ...fabrics.map((line: any) => line.dosage)]).toEqual([0, 1, 2])
})
