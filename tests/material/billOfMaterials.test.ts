// @vitest-environment happy-dom

import {expect, test, vi} from 'vitest'
import {AlertModal} from '@/component/dialogs/alert'
import {BizParamsStore} from '@/core/bizParamsStore'
import {DocSvc} from '@/core/doc/docSvc'
import {MaterialType} from '@/core/enums'
import {installLogFunctions} from '@/core/log/globals'
import type {MaterialInfo} from '@/core/material/usageLines'
import {withFewerAccessories} from '@/material/bill-of-materials/flatten'
import {changeFabric} from '@/material/bill-of-materials/followers'
import {AccessoriesCopy, MatEditModuleStore} from '@/material/bill-of-materials/matEditModuleStore'
import {MatFabricEditStore} from '@/material/fabric-matrix/matrixStore'

const {Fabric, Accessories} = MaterialType
const [red, blue] = [
  {id: '1', name: '红'},
  {id: '2', name: '蓝'},
]
/**
 * The ids run 11, 12, 13 for S, M, L; the usage-by-size test relies on 11 being S.
 */
const sizes = ['S', 'M', 'L'].map((name, i) => ({id: String(11 + i), name}))
const cloth = {
  id: 5,
  code: 'WY32',
  name: '毛圈布',
  numUnit: 9,
  purPrice: 20,
  qzCaption: {numUnit: '米', providerId: '锦绣'},
}
/**
 * An accessory carries its unit in numUnitIds, where cloth has numUnit.
 */
const button = {id: 7, code: 'NK', name: '纽扣', numUnitIds: 8}
const black = {spec1Id: 71, spec1: '15mm', spec2Id: 72, spec2: '黑'}

installLogFunctions()

/**
 * Opens a bill in a store of its own, so no test sees the choices of another. By default it has
 * two colours, is not knitted and has no usage by size; passing info opens a bill that was saved
 * before.
 */
function billOf(more: Partial<Parameters<MatEditModuleStore['open']>[0]> = {}) {
  const store = new MatEditModuleStore(new DocSvc(), new BizParamsStore({} as any))
  store.open({colors: [red, blue], sizes, isKnit: false, isBySize: false, ...more})
  // addMaterial is not told the colour: it works on curProductSpec1, which therefore has to be set
  // first. Adding a material again replaces its details, and an empty list means chosen, but with
  // nothing filled in yet.
  const add = (color: string, type: typeof Fabric | typeof Accessories, details: object[], material = {}) => {
    store.curProductSpec1 = color
    store.addMaterial({...(type === Fabric ? cloth : button), ...material}, details, type)
  }
  // choosedData throws when something is still to be filled in. Returning it as a function lets a
  // test hand it to toThrow as it is, in which case checks is false.
  const lines = (checks = false) => store.choosedData(checks)
  return {store, add, lines}
}

test('fabrics of the first colour reach the others, which choose their own colour numbers', () => {
  const {store, add, lines} = billOf()
  add('1', Fabric, [{spec1Id: 51, spec1: '142#', num: '1.50', colorHex: '#123', dosageArea: 3, dosageAreaName: '大身'}])
  expect(store.hasChanged).toBe(true)
  // Usage and garment part are copied to blue, but the colour number, its name and its swatch are
  // not: they belong to red. That is why collecting the lines fails until blue has chosen its own.
  expect(store.fabricInfo.get('2')?.get('5')?.details).toEqual([{num: '1.50', dosageArea: 3, dosageAreaName: '大身'}])
  expect(lines).toThrow('请维护【蓝】【WY32,毛圈布】的色号信息')

  // A usage of '0' comes out below as an empty dosage.
  add('2', Fabric, [{spec1Id: 52, spec1: '103#', num: '0'}])
  store.setAttrition(Fabric, '12.5')
  const {fabricsInfo, fabriAttrition, accessoriesAttrition} = lines()
  // The overall loss is typed as a percentage and handed over as a fraction, 12.5 becoming 0.125,
  // while the lines keep the percentage. Accessories have their own overall loss, which stays
  // empty here.
  expect([fabriAttrition, accessoriesAttrition]).toEqual(['0.125', ''])
  expect(fabricsInfo).toMatchObject([
    [
      {
        fabricId: '5',
        colorId: 51,
        dosage: '1.50',
        attrition: '12.5',
        price: 20,
        unit: 9,
        unitName: '米',
        provider: '锦绣',
      },
    ],
    [{productSpec1Id: '2', productColorName: '蓝', colorCode: '103#', dosage: '', showOrder: 1}],
  ])

  // What is set again stays in its place, and what one colour drops stays in the others.
  add('1', Fabric, [{spec1Id: 61, num: '2'}], {id: 6})
  // Fabric 5 is set a second time after fabric 6 was added, and must still come first. The keys
  // are text although the ids are numbers.
  add('1', Fabric, [{spec1Id: 51, num: '1.5'}])
  expect([...(store.fabricInfo.get('1')?.keys() ?? [])]).toEqual(['5', '6'])
  add('1', Fabric, [], {id: 8, code: 'LW32'})
  expect(lines).toThrow('请维护【红】【LW32,毛圈布】的色号信息')
  // Deleting concerns one colour only, so fabric 8 has to be removed from both.
  for (const id of ['1', '2']) store.deleteMaterial(id, '8', Fabric)
  store.deleteMaterial('1', '6', Fabric)
  // Fabric 6 is gone from red but still listed, because blue has it: the list is drawn from all
  // colours together.
  expect(store.choosedFabrics).toEqual(['5', '6'])
  store.deleteMaterial('2', '5', Fabric)
  store.deleteMaterial('2', '6', Fabric)
  expect(lines).toThrow('请维护【蓝】的面料信息')
})

test('a colour that was added begins with the fabrics of the others, also where it stands first', () => {
  const {store, add} = billOf()
  add('2', Fabric, [{spec1Id: 52, spec1: '103#', num: '1.5', attrition: '2'}])
  // Only the first colour passes its fabrics on by itself. Blue is the second, so red stays empty
  // until copyMaterial is called.
  expect(store.fabricInfo.get('1')).toBeUndefined()
  store.copyMaterial(Fabric, true)
  expect(store.fabricInfo.get('1')?.get('5')?.details).toEqual([{num: '1.5', attrition: '2'}])
  // Filling red must not touch blue, which keeps colour number 52.
  expect(store.fabricInfo.get('2')?.get('5')?.details).toMatchObject([{num: '1.5', spec1Id: 52}])
})

test('a colour that was added begins with the accessories that all others take alike; of the rest only with which they are', () => {
  const line = (accessoriesId: number, spec2Id: number) => ({accessoriesId, ...black, spec2Id, dosage: 6})
  // Red and blue both take accessory 7 in the same colour. Accessory 8 agrees only when zipOfBlue
  // is 1, and the third colour has nothing yet.
  const infoOf = (zipOfBlue: number): MaterialInfo => ({
    fabricsInfo: [[], [], []],
    accessoriesInfo: [[line(7, 1), line(8, 1)], [line(7, 1), line(8, zipOfBlue)], []],
    fabriAttrition: '',
    accessoriesAttrition: '',
  })
  const green = {id: '3', name: '绿'}
  const ofGreen = (zipOfBlue: number) => {
    const {store} = billOf({colors: [red, blue, green], info: infoOf(zipOfBlue)})
    store.fillNewColors()
    // Reads the usage of each accessory the new colour received; undefined means that the
    // accessory came without one.
    const taken = [...(store.accessoriesInfo.get('3')?.values() ?? [])].map(({details}) => details[0]?.nums?.[0]?.num)
    return [taken, store.copyAccessorriesMaterialState, store.hasOwnAccessories]
  }
  expect(ofGreen(1)).toEqual([['6', '6'], AccessoriesCopy.usages, false])
  // With accessory 8 differing between red and blue, green gets it without a usage, since neither
  // choice can be taken for granted. The copy state is then undefined and the bill counts as
  // having accessories of its own.
  expect(ofGreen(2)).toEqual([['6', undefined], undefined, true])
})

test('cloth that is replaced or changed in the first colour is so in the others that took the same, if the user says so', async () => {
  const ask = vi.spyOn(AlertModal, 'alert')
  // Plays the user: the second button is yes, the first is no. The handler is awaited, so whatever
  // it changes is done before the test goes on.
  const answer = (isYes: boolean) =>
    ask.mockImplementation(async ({buttons}: any) => void (await buttons[isYes ? 1 : 0].onPress?.()))
  const {store, add} = billOf({colors: [red, blue, {id: '3', name: '绿'}]})
  add('1', Fabric, [{spec1Id: 51, num: '1.5'}])
  // '1.50' is the same usage as red's '1.5', although the text differs; green's '2' is not. Only
  // blue should therefore be asked about below.
  add('2', Fabric, [{spec1Id: 52, num: '1.50'}])
  add('3', Fabric, [{spec1Id: 53, num: '2'}])
  // Gives one text per colour, colour number before usage, such as '54,1.6', or undefined once the
  // fabric is gone.
  const used = () =>
    ['1', '2', '3'].map(id =>
      store.fabricInfo
        .get(id)
        ?.get('5')
        ?.details.map(({spec1Id, num}) => [spec1Id, num])
        .join(),
    )
  // changeFabric is handed the change as a function, so that it can look at the colours before the
  // change is made and put its question about the others.
  const change = (color: string, num: string, spec1Id: number) =>
    changeFabric(store, color, '5', () => add(color, Fabric, [{spec1Id, num}]))

  // Another colour number, or another colour, concerns nobody else.
  await change('1', '1.5', 54)
  // Green is not the first colour, so changing its usage asks nothing.
  await change('3', '2.5', 53)
  expect(ask).not.toHaveBeenCalled()
  answer(false)
  await change('1', '1.6', 54)
  expect(ask.mock.lastCall?.[0].message).toBe('【蓝】的用量原来相同，也改成新的用量吗？')
  expect(used()).toEqual(['54,1.6', '52,1.50', '53,2.5'])
  answer(true)
  // Red goes back to 1.5 so that it agrees with blue's 1.50 again; without this step the next
  // change would find no colour with the same usage. Going to 1.7 then takes blue along, which
  // keeps its colour number 52, while green stays at 2.5.
  await change('1', '1.5', 54)
  await change('1', '1.7', 54)
  expect(used()).toEqual(['54,1.7', '52,1.7', '53,2.5'])
  // Removal asks about green too, although its usage differs: what counts here is that it uses the
  // cloth at all.
  await changeFabric(store, '1', '5', () => store.deleteMaterial('1', '5', Fabric))
  expect(ask.mock.lastCall?.[0].message).toContain('【蓝】【绿】也用它')
  expect(store.choosedFabrics).toEqual([])

  // Cloth that was just chosen has no usage in any colour yet.
  for (const {id} of store.productSpec1s) add(id, Fabric, [])
  await change('1', '1.6', 51)
  expect(ask.mock.lastCall?.[0].message).toBe('【蓝】【绿】还没有用量，也设成一样的吗？')
  // Compares only the part after the comma, the usage, because the question was not about colour
  // numbers.
  expect(used().map(usage => usage?.split(',')[1])).toEqual(['1.6', '1.6', '1.6'])
})

test('yarns of a colour come to exactly 100 %', () => {
  // The sum has to be 100 without any tolerance: 60 + 39.99 = 99.99 is refused, while 33.33 +
  // 33.33 + 33.34 passes. A single empty share counts as nothing and is refused as well.
  const cases: [shares: string[], isRight: boolean][] = [
    [['60', '40.0'], true],
    [['60', '39.99'], false],
    [['33.33', '33.33', '33.34'], true],
    [['100'], true],
    [[''], false],
  ]
  for (const [shares, isRight] of cases) {
    const {add, lines} = billOf({colors: [red], isKnit: true})
    add(
      '1',
      Fabric,
      shares.map((num, i) => ({spec1Id: i + 1, num})),
    )
    // The shares are passed as the message, so a failure tells which row of the table it was.
    if (isRight) expect(lines().fabricsInfo[0], String(shares)).toHaveLength(shares.length)
    else expect(lines, String(shares)).toThrow('红 纱线用量合计不为100%，请确认输入是否正确')
  }
})

test('accessories reach the other colours as the user has chosen', () => {
  const {store, add, lines} = billOf()
  // Both colours need a fabric first, or collecting the lines would stop at the missing fabrics
  // before it came to the accessories.
  for (const {id} of [red, blue]) add(id, Fabric, [{spec1Id: 51, num: '1'}])
  add('2', Accessories, [{...black, num: '6'}])
  expect(store.accessoriesFirstChooseSpec1Id).toBe('2')
  // Unlike fabrics, accessories spread from whichever colour chose them first, here blue, so red
  // gets the usage of 6 as well.
  expect(lines(true).accessoriesInfo.map(list => list[0]?.dosage)).toEqual(['6', '6'])

  // Copies again under the given state and returns what red then holds: an empty list for the
  // material without its usage, undefined when it is not there at all.
  const copy = (state: AccessoriesCopy) => {
    store.copyAccessorriesMaterialState = state
    store.copyMaterial(Accessories)
    return store.accessoriesInfo.get('1')?.get('7')?.details
  }
  expect(copy(AccessoriesCopy.materials)).toEqual([])
  expect(copy(AccessoriesCopy.none)).toBeUndefined()
  // It may be a patch that one colour alone has: whoever saves is asked.
  expect(withFewerAccessories(lines(true).accessoriesInfo, store.productSpec1s)).toEqual(['红'])
  // Now both colours have the accessory without any usage, which is an error, whereas a colour
  // that lacks it altogether was only reported above.
  add('2', Accessories, [])
  add('1', Accessories, [])
  expect(() => lines(true)).toThrow('请维护【红】的辅料信息')
  add('2', Accessories, [{...black, num: '6'}])
  copy(AccessoriesCopy.usages)
  // Blue is where the copies came from, so deleting it there clears red too and leaves no colour
  // with an entry.
  store.deleteMaterial('2', '7', Accessories)
  expect(store.accessoriesInfo.size).toBe(0)
})

test('a correction in one colour leaves the others the accessories of their own', () => {
  const button = (spec2Id: number, dosage: number) => ({accessoriesId: 7, ...black, spec2Id, dosage})
  const info = (spec2Id: number): MaterialInfo => ({
    fabricsInfo: [[{fabricId: 5, colorId: 51, dosage: 1}], [{fabricId: 5, colorId: 52, dosage: 1}]],
    accessoriesInfo: [[button(1, 6)], [button(spec2Id, 6)]],
    fabriAttrition: '',
    accessoriesAttrition: '',
  })
  // Opens a saved bill and raises red's usage from 6 to 8. Whether blue follows depends on whether
  // its saved accessory was the same as red's.
  const corrected = (spec2Id: number) => {
    const {store, add, lines} = billOf({info: info(spec2Id)})
    add(red.id, Accessories, [{...black, spec2Id: 1, num: '8'}])
    return {store, add, used: () => lines().accessoriesInfo.map(list => list.map(line => [line.spec2Id, line.dosage]))}
  }
  // Where all take the same they go on doing so.
  const alike = corrected(1)
  expect(alike.used()).toEqual([[[1, '8']], [[1, '8']]])
  // Until one is set by itself.
  alike.add(blue.id, Accessories, [{...black, spec2Id: 3, num: '8'}])
  // Blue was given spec 3 by hand in the step before, so red's 9 must no longer reach it.
  alike.add(red.id, Accessories, [{...black, spec2Id: 1, num: '9'}])
  expect(alike.used()).toEqual([[[1, '9']], [[3, '8']]])
  const {store, used} = corrected(2)
  // Blue was saved with spec 2, so it keeps both that and its usage of 6.
  expect(used()).toEqual([[[1, '8']], [[2, '6']]])
  // An explicit choice to copy usages overrides this: blue loses its own accessory and takes
  // red's.
  store.copyAs(AccessoriesCopy.usages)
  expect(used()).toEqual([[[1, '8']], [[1, '8']]])
})

test('usage by size: no garment takes more because a switch was turned', () => {
  const line = {accessoriesId: 7, ...black, productSpec2Id: 11, productSpec2Name: 'S', dosage: 6, attrition: '3.5'}
  const fabric = {fabricId: 5, colorId: 51, dosage: 1}
  const info: MaterialInfo = {
    fabricsInfo: [[fabric]],
    accessoriesInfo: [[line]],
    fabriAttrition: '0.035',
    accessoriesAttrition: '',
  }
  const {store, add, lines} = billOf({colors: [red], info})
  // The stored fraction 0.035 is shown as 3.5, and merely opening a bill does not count as a
  // change.
  expect([store.fabriAttrition, store.accessoriesAttrition, store.hasChanged]).toEqual(['3.5', '', false])
  const used = () => lines().accessoriesInfo[0]?.map(({productSpec2Name, dosage}) => [productSpec2Name, dosage])
  expect(used()).toEqual([['S', '6']])
  store.setUseageBySpec(true)
  // The one stored usage is given to every size, so M and L also show 6.
  expect(used()).toEqual([
    ['S', '6'],
    ['M', '6'],
    ['L', '6'],
  ])
  store.setUseageBySpec(false)
  // Back to one usage it is 6 and not 18: a garment has one size, so the sizes are not added up.
  expect(used()).toEqual([[undefined, '6']])
  expect(store.hasChanged).toBe(true)
  // A slip takes nothing with it, unless the usage was changed since.
  store.setUseageBySpec(true)
  const typed = ['12', '13', '14'].map((num, i) => ({...sizes[i], num}))
  add('1', Accessories, [{...black, nums: typed}])
  // Switches usage by size off and on again, then reads the usages. The values typed for each size
  // have to survive this, also a second time.
  const flip = () => {
    store.setUseageBySpec(false)
    store.setUseageBySpec(true)
    return used()?.map(([, num]) => num)
  }
  expect(flip()).toEqual(['12', '13', '14'])
  expect(flip()).toEqual(['12', '13', '14'])
  store.setUseageBySpec(false)
  add('1', Accessories, [{...black, num: '20'}])
  // 20 was entered while the switch was off, so it replaces the remembered 12, 13 and 14 for all
  // sizes.
  expect(flip()).toEqual(['20', '20', '20'])
  store.dropChanges()
  expect([store.useageBySpec, store.hasChanged]).toEqual([false, false])
})

test('in the matrix, a fabric that two colours take shares a slot, and keeps its own colour numbers', () => {
  const store = new MatFabricEditStore(new DocSvc(), {} as any, new BizParamsStore({} as any))
  const line = (fabricId: number, color: string, colorCode: string) => ({
    ...{fabricId, code: `F${fabricId}`, productSpec1Id: color, colorId: colorCode, colorCode},
    ...{dosage: 1.5, attrition: '3'},
  })
  // Red takes fabric 1 twice, in two colour numbers, and blue lists its fabrics in another order.
  // Slots must therefore be matched by fabric and not by position.
  const fabrics = [
    [line(1, '1', '红1'), line(2, '1', '红2'), line(1, '1', '红3')],
    [line(2, '2', '蓝2'), line(1, '2', '蓝1')],
  ]
  store.setup({spec1Infos: {ids: '1,2', names: '红,蓝'}, fabrics, overallAttrition: '12.5'})
  const numbers = () => store.fabrics.map(({chosen}) => ['1', '2'].map(color => chosen.get(color)?.name))
  // Blue's only line of fabric 1 goes into the first slot for it, so the third slot has no colour
  // number for blue. The error below calls that slot C, after its place.
  expect(numbers()).toEqual([
    ['红1', '蓝1'],
    ['红2', '蓝2'],
    ['红3', undefined],
  ])
  expect(() => store.selectedData).toThrow('请先选择【蓝】【C】需要的色号')
  store.removeSlot(store.fabrics[0] as never)
  // The list has moved up after the first removal, so index 1 is now the slot that was third. What
  // remains is fabric 2, which is named A from here on.
  store.removeSlot(store.fabrics[1] as never)
  expect(store.selectedData).toMatchObject([[{colorCode: '红2', fabricId: '2', dosage: '1.5'}], [{colorCode: '蓝2'}]])
  expect(store.overallLoss).toBe('0.125')
  store.set(store.fabrics[0] as never, 'dosage', '')
  expect(() => store.selectedData).toThrow('请填写【A】的用量')
})
