/*
 * Saves cloth, accessories and styles through named operations, then checks what is read back,
 * which changes are refused and what a style costs. Every test builds a factory of its own, and
 * all but the last two fill it with `materialData`. Requests go through `ask` (or `save` and
 * `full`, which wrap it), while `books` writes and reads records directly, to set a scene or look
 * at a stored value. Within a test the order of steps matters: stock, parameters and disabled
 * entries from one step decide what the next may do.
 */
import {DOMParser} from '@xmldom/xmldom'
import {strFromU8, unzipSync} from 'fflate'
import {expect, test} from 'vitest'
import {linesToSave, materialsOf} from '@/core/material/usageLines'
import {permissionMap} from '@/core/permissionMap'
import {techSheet} from '../../server/docs/techSheet'
import {sheetXlsx} from '../../server/docs/xlsx'
import {seed} from '../../server/seed'
import type {Row} from '../../server/store/db'
import {today} from '../../server/time'
import {type TestFactory, testFactory} from './factory'

/**
 * Given to `materialsOf` as its last argument, so that the lines are built without pictures and
 * can be compared by their own fields.
 */
const noPictures = () => []

/** Cloth in two colour numbers, buttons in two measures and colours, a style in two colours and three sizes. */
function materialData({ask, books}: TestFactory) {
  // Further fields are laid over the two usual ones, such as a `parentCode` that hangs a colour
  // number on its card. The id is what comes back, since later rows refer to an entry by it.
  const entry = (typeId: string, codeName: string, more = {}) =>
    books.save('dict', {mainBean: {typeId, codeName, ...more}}).id
  // `map` gives an array of unknown length, so without the cast to a pair the type checker may
  // take `red` and `blue` for possibly undefined.
  const [red, blue] = ['红', '蓝'].map(name => entry('601', name)) as [number, number]
  const sizes = ['S', 'M', 'L'].map(name => entry('605', name))
  // Units are looked up, not made: the factory must have them from the start. For a name that it
  // doesn't have this gives undefined, which would only show when a material is saved with it.
  const unit = (typeId: string, name: string) => books.where('dict', {typeId, codeName: name})[0]?.id
  const [supplier, buttonSeller] = [1, 2].map(
    typeId => books.save('provider', {mainBean: {name: typeId === 1 ? '锦绣纺织' : '恒丰辅料', typeId}}).id,
  )
  // The card comes before its colour numbers because they name it as their parent, and the cloth
  // names it once more in its purchase line.
  const card = entry('13001', '32支', {props: {providerId: supplier}})
  const numbers = ['142#', '103#'].map(name =>
    entry('13002', name, {parentCode: String(card), props: {hexColor: '#596046'}}),
  )
  // Sends a whole record as `jsonParam` and returns `val`, which the tests use as the id of what
  // was saved.
  const save = (operation: string, jsonParam: Row): number => ask(operation, {jsonParam}).val
  // It has no id, so saving it as it stands makes another cloth. Tests that want to change the
  // first one spread this and add `fabricId`.
  const cloth = {
    mainBean: {code: 'WY32', name: '毛圈布', numUnit: unit('13003', '千克'), price: '20'},
    purchaseProperties: [{providerId: supplier, price: '20', colorCardId: String(card)}],
    details: numbers.map(colorId => ({colorId: String(colorId)})),
  }
  const fabricId = save('mat-fabric-saveFull', cloth)
  const specs = ['15mm', '18mm'].map(name => entry('13009', name))
  const colors = ['黑', '白'].map(name => entry('13014', name, {parentCode: '1'}))
  // The SKUs run by colour and then by measure: black 15mm, black 18mm, white 15mm, white 18mm, at
  // 0.2, 0.3, 0.2 and 0.3. Expectations that pick SKUs by their place rest on this order.
  const buttons = {
    mainBean: {name: '纽扣', numUnitIds: unit('13004', '个'), spec1Ids: specs.join(), spec2Ids: colors.join()},
    purchaseProperties: [{providerId: buttonSeller}],
    details: colors.flatMap(spec2Id => specs.map((spec1Id, i) => ({spec1Id, spec2Id, price: ['0.2', '0.3'][i]}))),
  }
  const accessoriesId = save('mat-accessories-saveFull', buttons)
  const full = (kind: string, id: number) => ask(`mat-${kind}-getFull`, {id: String(id), wrapper: 'true'})
  // A header without an id makes a new style at each save. As two styles can't be given the number
  // A1, tests that save it twice add an id, another code or none.
  const head = {code: 'A1', name: '衬衫', spec1Ids: `${red},${blue}`, spec2Ids: sizes.join()}
  return {
    entry,
    save,
    full,
    unit,
    cloth,
    buttons,
    fabricId,
    accessoriesId,
    numbers,
    specs,
    colors,
    sizes,
    red,
    blue,
    supplier,
    card,
    head,
  }
}

test('a style read and saved again is what it was, to the last usage line', () => {
  const factory = testFactory()
  const {books} = factory
  const {save, full, fabricId, accessoriesId, numbers, specs, colors, sizes, red, blue, head} = materialData(factory)
  const [black] = colors
  // Cloth is sent against its `showOrder` and comes back sorted by it: first 142#, which has no
  // attrition and takes the 0.05 of the style, then 103# with its own 0.035. The buttons make six
  // rows, two measures for each of three sizes.
  const id = save('mat-product-saveFull', {
    product: {...head, overallAttrition: '0.05', accessoriesSplitSpecs: 0},
    fabrics: [
      {fabricId, colorId: numbers[1], dosage: '1.25', attrition: '0.035', productSpec1Id: red, showOrder: 2},
      {fabricId, colorId: numbers[0], dosage: 0.1, productSpec1Id: red, showOrder: 1},
    ],
    accessories: specs.flatMap(spec1Id =>
      sizes.map(productSpec2Id => ({
        accessoriesId,
        spec1Id,
        spec2Id: black,
        productSpec1Id: blue,
        productSpec2Id,
        dosage: 6,
      })),
    ),
    spec2FabricWeightMapping: {[sizes[0] ?? 0]: '250'},
  })
  const style = full('product', id)
  expect(style).toMatchObject({
    product: {fabricConfigFlag: 1, accessoriesConfigFlag: 1, processesFlowId: 0, flag: 1},
    fabrics: [
      {attrition: 0.05, qzCaption: {fabricUnit: '千克', fabricProviderId: '锦绣纺织', productSpec1Id: '红'}},
      {
        attrition: 0.035,
        fabricCode: 'WY32',
        price: 20,
        qzCaption: {colorId: {colorNumName: '103#', colorNumHex: '#596046'}},
      },
    ],
  })

  const info = materialsOf(style, false, noPictures)
  // The outer list goes by the style's colours, red and then blue. Only red takes cloth and only
  // blue takes buttons, so each of the two results has one empty list, which keeps the places
  // aligned.
  expect(info.fabricsInfo.map(lines => lines.map(line => line.colorCode))).toEqual([['142#', '103#'], []])
  expect(info.accessoriesInfo.map(lines => lines.map(line => line.spec1))).toEqual([[], ['15mm', '18mm']])
  // The form shows shares as percentages in text: the stored 0.035 becomes '3.5'.
  expect(info.fabricsInfo[0]?.[1]).toMatchObject({attrition: '3.5', productColorName: '红'})
  // The form has one button line for each measure, because all three sizes take the same. The
  // sizes are passed in so that these two lines can be spread over S, M and L again.
  const lines = linesToSave(info, {isKnit: false, isSplit: false, sizes: sizes.map(id => ({id: String(id), name: ''}))})
  save('mat-product-saveFull', {
    product: style.product,
    ...lines,
    processes: [],
    otherCosts: [],
    spec2FabricWeightMapping: style.spec2FabricWeightMapping,
  })
  const again = full('product', id)
  // These two fields change with each save, so they are taken off both records. Everything else
  // has to be equal, down to the ids that the two readings contain.
  for (const {product} of [style, again]) for (const field of ['ver', 'updatedDate']) delete product[field]
  expect(again).toEqual(style)

  // Half of a yarn is 50 % in the form, and the plan editor sends only what it has changed.
  const yarn = materialsOf({...style, fabrics: [{...style.fabrics[0], dosage: 0.333}]}, true, noPictures)
  // The comparison is with text, so a tail such as a floating-point product can leave would fail
  // here. On the way back 33.3 has to become 0.333 again.
  expect(yarn.fabricsInfo[0]?.[0]?.dosage).toBe('33.3')
  expect(linesToSave(yarn, {isKnit: true, isSplit: true, sizes: []}).fabrics[0]).toMatchObject({
    dosage: '0.333',
    attrition: '0.05',
  })
  // An empty list and one left out differ: `fabrics` is sent as [] and is cleared, with its flag
  // going to 0, while `accessories` isn't sent and stays. In the header a code left out is
  // emptied, as the null below shows.
  save('mat-product-saveFull', {product: {...head, id, code: undefined}, fabrics: []})
  expect(full('product', id)).toMatchObject({
    fabrics: [],
    accessories: again.accessories,
    product: {fabricConfigFlag: 0},
  })
  expect(books.find('style', id).code).toBeNull()
})

test('whoever copies an old style is told at once of all in it that is disabled', () => {
  const factory = testFactory()
  const {books} = factory
  const {save, fabricId, accessoriesId, numbers, specs, colors, red, head} = materialData(factory)
  // It has no code, so that saving it again, as a copy would be, can't be stopped by the rule that
  // a number names one style.
  const style = {
    product: {...head, code: undefined},
    fabrics: [{fabricId, colorId: numbers[0], productSpec1Id: red, dosage: 1}],
    accessories: [{accessoriesId, spec1Id: specs[0], spec2Id: colors[0], productSpec1Id: red, dosage: 5}],
  }
  save('mat-product-saveFull', style)
  const disable = (table: 'dict' | 'fabric' | 'accessories', id: number) => books.setFlag(table, id, 0)
  disable('fabric', fabricId)
  expect(() => save('mat-product-saveFull', style)).toThrow('“毛圈布”已停用，请先启用它，或重新选择面料')
  disable('accessories', accessoriesId)
  disable('dict', red)
  // All three are told in one message, so nobody has to save three times to learn them. They stand
  // as colour, cloth, accessory, though the colour was disabled last, and the wording changes from
  // one to several.
  expect(() => save('mat-product-saveFull', style)).toThrow(
    '“红”“毛圈布”“纽扣”已停用，请先启用它们，或重新选择颜色、面料、辅料',
  )
})

test('materials keep their SKUs, and what is in stock keeps its colours and its unit', () => {
  const factory = testFactory()
  const {ask, books} = factory
  const data = materialData(factory)
  const {save, full, cloth, buttons, fabricId, accessoriesId, numbers, specs, colors, card} = data
  const fabric = full('fabric', fabricId)
  expect(fabric).toMatchObject({
    mainBean: {
      typeId: 1,
      colorIds: numbers.join(),
      colorCardDictId: card,
      qzCaption: {numUnit: '千克', colorIds: '142#,103#'},
    },
    purchaseProperties: [{price: 20, qzCaption: {providerId: '锦绣纺织', colorCardId: '32支'}}],
    details: [{fabricId, colorId: numbers[0], colorProps: '{"hexColor":"#596046"}', qzCaption: {colorId: '142#'}}, {}],
  })

  // The form sends colour numbers without ids, and leaves out what was emptied.
  const mainBean = {...cloth.mainBean, id: fabricId, code: undefined}
  // Only the order of the two colour numbers changes. The SKU ids must turn round with them, which
  // shows that a line finds its SKU by the colour number and not by its place or by an id.
  save('mat-fabric-saveFull', {...cloth, mainBean, details: cloth.details.toReversed()})
  const ids = (record: Row) => record.details.map((sku: Row) => sku.id)
  expect(ids(full('fabric', fabricId))).toEqual(ids(fabric).toReversed())
  expect(books.find('fabric', fabricId).code).toBeNull()

  const warehouse = books.save('inventory', {mainBean: {name: '面料仓', typeId: 1}}).id
  // From here on 142# has 12 kg in stock and a bill, and 103# has neither. The refusals that
  // follow depend on this difference.
  books.save('fabricPurBill', {
    mainBean: {providerId: data.supplier, invId: warehouse},
    details: [{fabricId, colorId: numbers[0], num: 12, price: 20, batchNo: 'A'}],
  })
  expect(() => save('mat-fabric-saveFull', {...cloth, mainBean, details: cloth.details.slice(1)})).toThrow(
    '“142#”已有库存或单据',
  )
  const inMetres = {...mainBean, numUnit: data.unit('13003', '米')}
  // The 12 in stock was counted in kilograms. With metres as the unit the same figure would mean
  // another quantity, so the change is refused as long as a warehouse has any.
  expect(() => save('mat-fabric-saveFull', {...cloth, mainBean: inMetres})).toThrow('“面料仓”还有“毛圈布”')
  // A yarn's use is reckoned in kilograms.
  const yarn = {...inMetres, id: undefined, name: '羊绒纱', typeId: 2}
  expect(() => save('mat-fabric-saveFull', {...cloth, mainBean: yarn})).toThrow('单位请选择“千克”')
  // Leaving out 103# is accepted where leaving out 142# was not, since nothing was ever booked for
  // it. From here on the cloth has one SKU.
  save('mat-fabric-saveFull', {...cloth, mainBean, details: cloth.details.slice(0, 1)})

  // Nor does what is sewn take a share of it: 40 m would be 40 kg.
  const {id: style} = books.save('style', {
    mainBean: {name: '大衣', spec1Ids: String(data.red), spec2Ids: String(data.sizes[0])},
    fabrics: [{fabricId, colorId: numbers[0], dosage: 1.5}],
  })
  // This one is in kilograms, so the rule about the unit of yarn isn't what stops it. What does is
  // the style made just above, whose 1.5 was entered for cloth.
  const asYarn = {...cloth, mainBean: {...mainBean, typeId: 2}}
  expect(() => save('mat-fabric-saveFull', asYarn)).toThrow('款号大衣的用量按原来的面料类型计算')
  const producePlan = {productId: style, plannedDeliveryDate: today()}
  const products = [{spec1Id: data.red, spec2Id: data.sizes[0], num: 1}]
  // The plan has to be made while the style still takes the cloth. Only then does it have a need
  // of its own, which can refuse the change of type after the style has given the cloth up.
  const plan = ask('produce-plan-saveFull', {jsonParam: {producePlan, products}}).id
  books.save('style', {mainBean: {id: style}, fabrics: []}, {keepsAll: true})
  // The plan keeps what it has begun with, whatever its style takes since.
  expect(() => save('mat-fabric-saveFull', asYarn)).toThrow(/生产计划.*请先结束它$/)
  // Without the plan, nothing of it is left to weigh on the stock and the searches that follow.
  ask('produce-plan-delete', {id: plan})

  // Found by code, name or supplier, with what there is.
  const found = (query: Row) => ask('mat-fabric-list', {wrapper: 'true', flag: '1', ...query}).rows
  expect(found({searchToken: '锦绣'})).toMatchObject([
    {id: fabricId, invNum: 12, purPrice: 20, qzCaption: {providerId: '锦绣纺织'}},
  ])
  expect(found({invId: warehouse})).toMatchObject([{id: fabricId, invNum: 12}])
  // The conditions are joined by "and": the supplier matches, but at the next warehouse id there
  // is none of this cloth, so no row comes back.
  expect(found({searchToken: '锦绣', invId: warehouse + 1})).toEqual([])
  expect(ask('mat-accessories-list', {flag: 1, typeId: '2'}).rows).toMatchObject([{id: accessoriesId, purPrice: 0.2}])

  // A colour that is typed where it is needed comes in every measure, at its price.
  const added = ask('mat-appendColorNum', {jsonParam: {accessoriesId, dict: {typeId: '13014', codeName: '古铜'}}})
  const accessory = full('accessories', accessoriesId)
  expect(accessory.mainBean.qzCaption).toMatchObject({spec1Ids: '15mm,18mm', spec2Ids: '黑,白,古铜', numUnitIds: '个'})
  // The first four SKUs are the two measures in black and in white. The new colour adds two more,
  // at 0.2 for 15mm and 0.3 for 18mm, just as those measures cost in the other colours.
  expect(accessory.details.slice(4)).toMatchObject([
    {specId: specs[0], spec2Id: Number(added.codeValue), price: 0.2},
    {specId: specs[1], price: 0.3},
  ])
  // Typing the same name again finds the entry of the first time. A second entry would split one
  // colour into two.
  const again = ask('mat-appendColorNum', {jsonParam: {accessoriesId, dict: {typeId: '13014', codeName: '古铜'}}})
  expect(again.codeValue).toBe(added.codeValue)
  for (const [price, message] of [
    ['abc', '不是有效的数字'],
    ['-1', '不能小于0'],
  ] as const)
    expect(() =>
      save('mat-accessories-saveFull', {...buttons, details: [{spec1Id: specs[0], spec2Id: colors[0], price}]}),
    ).toThrow(message)

  ask('mat-fabric-disable', {id: fabricId})
  expect(found({})).toEqual([])
  // One unknown id stops the whole batch: the fabric named before it stays disabled, as the flag
  // read afterwards shows.
  expect(() => ask('mat-fabric-batchEnable', {ids: `${fabricId},7`})).toThrow('面料不存在')
  expect(books.find('fabric', fabricId).flag).toBe(0)
})

test('where units are converted, a material needs its rate', () => {
  const factory = testFactory()
  const {books} = factory
  const data = materialData(factory)
  const {save, cloth, buttons, unit} = data
  // These are switched on only after `materialData` has run. Its cloth is bought in kilograms and
  // has no rate, so it would be refused under the rule tested here.
  for (const code of ['enable_fabric_pur_in_unit_conversion', 'enable_accessories_pur_in_unit_conversion'])
    books.save('parameter', {mainBean: {code, val: '1'}})
  const bean = {...cloth.mainBean, code: 'B'}
  expect(() => save('mat-fabric-saveFull', {...cloth, mainBean: bean})).toThrow('请填写面料单位的换算关系')
  const rated = {...bean, stockConversionRate: '4'}
  // The air gap is a percentage of the length: 150 is refused and 100, which takes nothing off, is
  // still accepted below.
  expect(() => save('mat-fabric-saveFull', {...cloth, mainBean: {...rated, airGap: '150'}})).toThrow('空差')
  save('mat-fabric-saveFull', {...cloth, mainBean: {...rated, airGap: '100'}})
  // Cloth that is counted in metres needs no conversion, so here an empty rate passes.
  save('mat-fabric-saveFull', {
    ...cloth,
    mainBean: {...bean, code: 'C', numUnit: unit('13003', '米'), stockConversionRate: ''},
  })
  // Buttons used by the piece and bought by the bag need to know how many a bag has. `buttons`
  // names no purchase unit, which is why it could be saved without a rate.
  const boxed = {...buttons.mainBean, purchaseNumUnitId: unit('13004', '包')}
  expect(() => save('mat-accessories-saveFull', {...buttons, mainBean: boxed})).toThrow('请填写辅料单位换算')
  save('mat-accessories-saveFull', {...buttons, mainBean: {...boxed, stockConversionRate: 12}})
})

test('one cost price: in the list, in the style and on the sheet, for those who may see it', () => {
  const factory = testFactory()
  const {ask, books, db} = factory
  const data = materialData(factory)
  const {save, full, fabricId, accessoriesId, numbers, specs, colors, sizes, red, head, entry} = data
  const process = books.save('process', {mainBean: {name: '车缝'}}).id
  const usage = {productSpec1Id: red, accessoriesId, spec1Id: specs[1], spec2Id: colors[0], attrition: 0}
  // The three sizes take 5, 6 and 7 buttons, so the cost depends on which of them is reckoned.
  // `costSpec2Id` names M, and thus six count.
  const id = save('mat-product-saveFull', {
    product: {...head, costSpec2Id: sizes[1]},
    fabrics: [{fabricId, colorId: numbers[0], productSpec1Id: red, dosage: 0.39, attrition: 0.04}],
    accessories: sizes.map((productSpec2Id, i) => ({...usage, productSpec2Id, dosage: 5 + i})),
    processes: [{processId: process, price: 12.5}],
    otherCosts: [{costTypeId: entry('13017', '运费'), money: '1.2'}],
  })
  // 0.4056 kg at 20, six buttons at 0.3, the sewing, the freight.
  const cost = 8.11 + 1.8 + 12.5 + 1.2
  // Cloth is 0.39 × 1.04 = 0.4056 kg, at 20 comes to 8.112 and is rounded to 8.11. With 1.8 for
  // buttons, 12.5 for sewing and 1.2 for freight the style costs 23.61.
  expect(full('product', id).product).toMatchObject({costPrice: cost, processPrice: 12.5})
  expect(ask('mat-product-list', {}).rows).toMatchObject([{costPrice: cost}])
  // A function and not a value: it is called again once the right is gone, and `toThrow` has to
  // make the call itself to catch the error.
  const sheet = () => ask('mat-product-exportCostPdf', {id}).val
  expect(sheet()).toMatch(/document\/.+\.pdf$/)
  const {content} = db.get({text: 'select content from document', values: []}) ?? {}
  expect(JSON.parse(content).sums).toEqual([['成本价', `¥${cost.toFixed(2)}`]])

  books.change('role', books.where('role', {code: 'gm'})[0]?.id ?? 0, {columnRights: {}})
  // The field has to be absent altogether. A null or a 0 would tell the reader that there is a
  // price, or give a wrong one.
  expect(full('product', id).product).not.toHaveProperty('costPrice')
  expect(ask('mat-product-list', {}).rows[0]).not.toHaveProperty('costPrice')
  expect(sheet).toThrow('没有查看成本价的权限')
})

test('a cost counts the air gap of cloth, and names what has no price', () => {
  const factory = testFactory()
  const {ask, books, db} = factory
  const {save, full, cloth, buttons, accessoriesId, numbers, specs, colors, red, head} = materialData(factory)
  books.save('parameter', {mainBean: {code: 'enable_fabric_pur_in_unit_conversion', val: '1'}})
  // A kilogram gives 4 m, of which 80 % counts: 3.2 m. At 20 a kilogram the metre thus costs 6.25,
  // where without the air gap it would be 5.
  const mainBean = {...cloth.mainBean, code: 'B', stockConversionRate: 4, airGap: 80}
  const fabricId = save('mat-fabric-saveFull', {...cloth, mainBean})
  const details = buttons.details.map(sku => ({...sku, price: 0}))
  // The id makes this a change of the buttons that exist already. Their price of 0 counts as no
  // price at all, so they are named below and not reckoned as free.
  save('mat-accessories-saveFull', {mainBean: {...buttons.mainBean, id: accessoriesId}, details})
  const processes = [12.5, undefined].map((price, i) => ({
    processId: books.save('process', {mainBean: {name: ['车缝', '锁眼'][i]}}).id,
    price,
  }))
  // The cloth comes to 1.6 × 6.25 = 10 and the sewing to 12.5, so the cost is 22.5. The buttons
  // and the second process add nothing to it, but both are listed by name.
  const id = save('mat-product-saveFull', {
    product: head,
    fabrics: [{fabricId, colorId: numbers[0], productSpec1Id: red, dosage: 1.6}],
    accessories: [{accessoriesId, spec1Id: specs[0], spec2Id: colors[0], productSpec1Id: red, dosage: 5}],
    processes,
  })
  // Of a kilogram for 20 there are 3.2 m.
  expect(full('product', id).product).toMatchObject({costPrice: 22.5, unpriced: ['纽扣', '锁眼']})
  ask('mat-product-exportCostPdf', {id})
  const {content} = db.get({text: 'select content from document', values: []}) ?? {}
  expect(JSON.parse(content).facts).toContainEqual(['没有价格', '纽扣、锁眼'])
})

test('a number names one style; what styles take goes on coming in its colour number and measure', () => {
  const factory = testFactory()
  const {ask, books} = factory
  const {save, cloth, buttons, fabricId, accessoriesId, numbers, specs, colors, red, head, full, entry} =
    materialData(factory)
  const usage = {accessoriesId, spec1Id: specs[1], spec2Id: colors[1], productSpec1Id: red, dosage: 5}
  const fabrics = [{fabricId, colorId: numbers[1], productSpec1Id: red, dosage: 1}]
  save('mat-product-saveFull', {product: head, fabrics, accessories: [usage]})
  // Numbers are compared without regard to case: a1 is refused because A1 exists. The message has
  // the number as typed and the name of the style that holds it.
  expect(() => save('mat-product-saveFull', {product: {...head, code: 'a1', name: '新款'}})).toThrow(
    '款号a1已有（衬衫），请换一个款号',
  )
  const other = save('mat-product-saveFull', {product: {...head, code: 'A2'}})
  expect(() => save('mat-product-saveFull', {product: {...head, id: other}})).toThrow('款号A1已有')
  // Two that had one since before can still be changed.
  books.change('style', other, {code: 'A1'})
  // The number was written past the check, as a save would have refused it. Now that the style has
  // it, a save that leaves the number as it is goes through.
  save('mat-product-saveFull', {product: {...head, id: other, name: '短袖'}})
  // The hall knows what is running by its number: who takes it away is asked.
  const plan = {productId: other, plannedDeliveryDate: today()}
  const details = [{spec1Id: red, spec2Id: Number(String(head.spec2Ids).split(',')[0]), num: 1}]
  ask('produce-plan-saveFull', {jsonParam: {producePlan: plan, products: details}})
  const unnumbered = {product: {...head, id: other, code: ''}}
  // An empty `sure` gets a question in the form of an error. The same request passes once `sure`
  // names the style, and the label then falls back to the name, as there is no number left.
  expect(() => ask('mat-product-saveFull', {jsonParam: unnumbered, sure: ''})).toThrow('A1还在生产（SC')
  ask('mat-product-saveFull', {jsonParam: unnumbered, sure: String(other)})
  expect(books.find('style', other).label).toBe('衬衫')

  const changed = {...cloth, mainBean: {...cloth.mainBean, id: fabricId}, details: cloth.details.slice(0, 1)}
  expect(() => save('mat-fabric-saveFull', changed)).toThrow('款号A1使用“103#”，不能去掉')
  const narrow = {...buttons.mainBean, id: accessoriesId, spec1Ids: String(specs[0])}
  // The details still list all four SKUs. Taking 18mm out of the header is enough to be refused,
  // because the style uses white in that measure.
  expect(() => save('mat-accessories-saveFull', {...buttons, mainBean: narrow})).toThrow(
    '款号A1使用“18mm 白”，不能去掉',
  )
  // Another supplier has other colours: what is used stays beside them.
  const newCard = entry('13001', '40支')
  const number = entry('13002', '7#', {parentCode: String(newCard)})
  const [supply] = cloth.purchaseProperties
  // The same colour number couldn't be dropped above, but here the card changes as well. So 103#
  // stays behind the new 7# because a style uses it, and 142#, which none uses, goes.
  save('mat-fabric-saveFull', {
    ...changed,
    purchaseProperties: [{...supply, colorCardId: newCard}],
    details: [{colorId: number}],
  })
  expect(full('fabric', fabricId).details.map((sku: Row) => sku.colorId)).toEqual([number, numbers[1]])
})

test('who neither enters nor buys material sees which, and not what it costs', () => {
  const factory = testFactory()
  const {fabricId, full} = materialData(factory)
  const {books, ask} = factory
  const roleId = books.save('role', {mainBean: {name: '裁床师傅'}}).id
  books.change('role', roleId, {funcCodes: permissionMap.homePage.stock.fabric.id})
  // The requests below are answered for the owner, so his roles are replaced by one that may only
  // look at cloth in stock. The materials were saved before, while he still had his own.
  books.change('staff', factory.owner.id, {roleIds: String(roleId)})
  const {mainBean, purchaseProperties} = full('fabric', fabricId)
  const [row] = ask('mat-fabric-list').rows
  // The name is compared along with the prices: it shows that the right row was read and that only
  // the figures were held back.
  expect([mainBean.price, purchaseProperties[0].price, row.purPrice, row.name]).toEqual([
    undefined,
    undefined,
    undefined,
    '毛圈布',
  ])
})

test('stock of many SKUs is answered at once, by warehouse and batch', () => {
  const factory = testFactory()
  const {ask, books} = factory
  const {fabricId, numbers, supplier, full} = materialData(factory)
  const [first, second] = ['一仓', '二仓'].map(name => books.save('inventory', {mainBean: {name, typeId: 1}}).id)
  // Each line takes the first colour number unless it names another, so a call needs only
  // quantities and batches. One call makes one bill, with as many lines as are given.
  const buy = (invId: number | undefined, ...details: Row[]) =>
    books.save('fabricPurBill', {
      mainBean: {providerId: supplier, invId},
      details: details.map(line => ({fabricId, colorId: numbers[0], ...line})),
    })
  const [sku] = full('fabric', fabricId).details
  const stock = (query: Row) => ask('inv-fabricInvSkuRealTime', {pageSize: 0, wrapper: true, ...query}).rows
  buy(second, {num: 1, batchNo: 'A'})
  expect(stock({matIds: fabricId})[0]).not.toHaveProperty('batchInvNum')
  books.save('parameter', {mainBean: {code: 'enable_fabric_batch_stock', val: '1'}})
  // In the first warehouse this gives 3 + 4.5 = 7.5 of 142#, partly in batch A and partly in none,
  // and 2 of 103#.
  buy(first, {num: 3, batchNo: 'A'}, {num: 4.5}, {num: 2, colorId: numbers[1]})
  const caption = {invId: '一仓', spec1Id: {name: '142#', colorNumHex: '#596046'}}
  expect(stock({jsonParam: {matId: String(fabricId), invId: first}})).toMatchObject([
    {skuId: sku.id, invId: first, spec1Id: numbers[0], invNum: 7.5, qzCaption: caption},
    {invNum: 2},
  ])
  // One SKU in two warehouses gives two rows, 7.5 and 1, and no sum over both.
  expect(stock({skuIds: String(sku.id)}).map((row: Row) => row.invNum)).toEqual([7.5, 1])
  // What was bought without a batch stands under '0'. The batches add up to the 7.5 of the row:
  // 4.5 and 3.
  expect(stock({matIds: `${fabricId}`, invId: first})[0]?.batchInvNum).toEqual([
    {batchNo: '0', invNum: 4.5},
    {batchNo: 'A', invNum: 3},
  ])
})

test('the example factory has styles that can be costed, and a sheet for the workshop', () => {
  const factory = testFactory(':memory:', seed)
  const {rows} = factory.ask('mat-product-list', {wrapper: 'true'})
  // The code is passed as the message, so a failure tells which style has too low a cost.
  for (const row of rows) expect(row.costPrice, row.code).toBeGreaterThan(25)
  const sheet = techSheet(factory.books, rows[0].id)
  // What all colours take alike stands there once.
  expect(sheet.tables[2]?.rows).toContainEqual(['ZM01 织唛主标', '黑色 20×60mm', '1', '各色'])
  // The xlsx is a zip of XML files. The number has angle brackets on purpose: unless they are
  // escaped in the XML, the title can't come back as it was.
  const {'xl/worksheets/sheet1.xml': cells = new Uint8Array()} = unzipSync(sheetXlsx({...sheet, no: 'A<1>'}))
  const texts = Array.from(new DOMParser().parseFromString(strFromU8(cells), 'text/xml').getElementsByTagName('t'))
  expect(texts.map(cell => cell.textContent)).toEqual(
    expect.arrayContaining(['工艺单 A<1>', 'S、M、L、XL', '1. 横机织片', 'ML26 26支美丽诺羊毛纱']),
  )
})

test('yarn is counted in kilograms, however a factory writes them, and not in bags that hold some', () => {
  const {ask, books} = testFactory()
  const units = ['公斤', 'KG', '千克（kg）', '包(25kg)', '筒/1千克', '斤'].map(
    codeName => books.save('dict', {mainBean: {typeId: '13003', codeName}}).id,
  )
  // A save that is refused throws, which is turned into false here, so that all six spellings can
  // be judged in one comparison.
  const isTaken = (numUnit: number) => {
    try {
      return !!books.save('fabric', {mainBean: {name: '羊毛纱', typeId: 2, numUnit}}).id
    } catch {
      return false
    }
  }
  // A unit counts only if it is itself the kilogram, in any of its spellings. One that merely
  // mentions kilograms, such as a bag of 25 kg, doesn't, and neither does the jin, another weight.
  expect(units.map(isTaken)).toEqual([true, true, true, false, false, false])
  const offered = ask('dict-list', {typeId: '13003', isWeight: 1, pageSize: 0}).rows
  expect(offered.map((unit: Row) => unit.codeName).sort()).toEqual(['KG', '公斤', '千克', '千克（kg）'])
})
