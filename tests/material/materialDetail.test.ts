// @vitest-environment happy-dom
import {screen} from '@testing-library/react'
import {expect, test} from 'vitest'
import {BizParamsStore} from '@/core/bizParamsStore'
import {DictCodes, MaterialType} from '@/core/enums'
import {container, useGlobalData} from '@/core/inject'
import {permissionMap} from '@/core/permissionMap'
import {PermissionSvc} from '@/core/permissionSvc'
import {FabricDetailScreen} from '@/material/material-detail'
import {MaterialDetailStore} from '@/material/material-detail/materialDetailStore'
import {openPhone, openScreens} from '../shell/openScreens'

/**
 * Fills a row of the form as a picker would: value is the text shown, paramValue the id. A choice
 * of several passes both as comma-separated lists in the same order.
 */
const choose = (
  form: MaterialDetailStore,
  key: Parameters<MaterialDetailStore['itemForKey']>[0],
  id: unknown,
  name = 'x',
) => form.updateItemPropsForKey(key, {value: name, paramValue: id})

test('an accessory has each measure in each colour, at one price, and keeps its SKUs', async () => {
  const {books} = await openPhone()
  const entry = (typeId: string, codeName: string) => books.save('dict', {mainBean: {typeId, codeName}}).id
  const [small, big] = [entry('13009', '15mm'), entry('13009', '20mm')]
  const [black, white] = [entry('13014', '黑'), entry('13014', '白')]
  const unit = entry('13004', '打')
  const providerId = books.save('provider', {mainBean: {name: '纽扣厂', typeId: 2}}).id

  const form = container.resolve(MaterialDetailStore)
  // The kind of material is set before the record is opened, in this order throughout; an empty
  // record starts a new material.
  form.setUp(MaterialType.Accessories)
  await form.open({})
  form.updateItemPropsForKey('name', {value: '纽扣', paramValue: '纽扣'})
  choose(form, 'spec1Ids', `${small},${big}`, '15mm,20mm')
  choose(form, 'spec2Ids', String(black), '黑')
  choose(form, 'numUnitIds', unit)
  await expect(form.save()).rejects.toThrow('供应商必填')
  choose(form, 'provider', providerId)
  // The two measures get 0.5 and 1.5. The books hold prices times 10,000, hence 5000 and 15,000
  // below.
  form.setPrices(form.specs.map((spec, place) => ({...spec, price: String(place + 0.5)})))
  const {data} = await form.save()
  // The answer to a save may hold the id in val or in id, so both are tried.
  const skus = () => books.lines('accessories', 'details', data.val ?? data.id)
  const before = skus()
  expect(before.map(({spec1Id, price}) => [spec1Id, price])).toEqual([
    [small, 5000],
    [big, 15_000],
  ])

  // A second store reads the saved record afresh, so the checks do not lean on what the first form
  // still held.
  const again = container.resolve(MaterialDetailStore)
  again.setUp(MaterialType.Accessories)
  await again.open({id: data.val ?? data.id})
  expect(again.hasChanged).toBe(false)
  // Two measures in two colours make four SKUs. The white ones take over the price of their
  // measure, giving 5000 and 15,000 twice.
  choose(again, 'spec2Ids', `${black},${white}`, '黑,白')
  await again.save()
  expect(skus().map(({price}) => price)).toEqual([5000, 15_000, 5000, 15_000])
  // The ids from before must still be there: SKUs that already existed are kept, not deleted and
  // created again with new ids.
  expect(skus().map(({id}) => id)).toEqual(expect.arrayContaining(before.map(({id}) => id)))
})

test('who may only add materials saves new ones and changes none', async () => {
  const {books} = await openPhone()
  const unit = books.save('dict', {mainBean: {typeId: '13004', codeName: '打'}}).id
  const {id} = books.save('accessories', {mainBean: {name: '纽扣', numUnitIds: unit}})
  const rights = useGlobalData(PermissionSvc)
  const {add, update} = permissionMap.workbench.basic.accessories
  // Gives the user exactly one right, then opens a new material and a stored one and tells whether
  // each may be saved.
  const canSave = async (right: {id: string}) => {
    rights.permissionIds = [right.id]
    const forms = [{}, {id}].map(async record => {
      const form = container.resolve(MaterialDetailStore)
      form.setUp(MaterialType.Accessories)
      await form.open(record)
      return form.canSave
    })
    return Promise.all(forms)
  }
  // The two calls run one after the other because both write the same permissionIds; side by side,
  // one would be judged by the right of the other.
  expect([await canSave(add), await canSave(update)]).toEqual([
    [true, false],
    [false, true],
  ])
})

test('a price follows its unit: 0.08 a button are 80 for a pack of 1000, and what was typed stays', async () => {
  const {books} = await openPhone()
  const entry = (typeId: string, codeName: string) => books.save('dict', {mainBean: {typeId, codeName}}).id
  const [size, color, piece, pack] = [
    entry('13009', '15mm'),
    entry('13014', '黑'),
    entry('13004', '小粒'),
    entry('13004', '大包'),
  ]
  const providerId = books.save('provider', {mainBean: {name: '纽扣厂', typeId: 2}}).id
  const {id} = books.save('accessories', {
    mainBean: {name: '纽扣', numUnitIds: piece, spec1Ids: String(size), spec2Ids: String(color)},
    purchaseProperties: [{providerId}],
    details: [{spec1Id: size, spec2Id: color, price: 0.08}],
  })
  books.save('parameter', {mainBean: {code: 'enable_accessories_pur_in_unit_conversion', val: '1'}})
  const open = async () => {
    // The parameter that switches conversion on was saved directly in the books, so the settings
    // have to be read again before a form opens.
    await container.resolve(BizParamsStore).refresh()
    const form = container.resolve(MaterialDetailStore)
    form.setUp(MaterialType.Accessories)
    await form.open({id})
    return form
  }
  const form = await open()
  choose(form, 'purchaseNumUnitId', pack)
  // Two different units without a rate between them cannot be saved.
  await expect(form.save()).rejects.toThrow('请填写辅料单位换算')
  // Types 1000 digit by digit, as each keystroke reaches the form. The price must be reckoned from
  // the original 0.08 each time: 0.08 * 1000 = 80. Multiplying the price already shown would give
  // 0.08 * 1 * 10 * 100 * 1000 = 80,000.
  for (const typed of ['1', '10', '100', '1000'])
    form.updateItemPropsForKey('stockConversionRate', {value: typed, paramValue: typed})
  expect(form.specs[0]?.price).toBe('80')
  form.setPrices(form.specs.map(spec => ({...spec, price: '75'})))
  // At 900 the reckoned price would be 72, but 75 was typed by hand and has to stay. It is stored
  // as 750,000.
  form.updateItemPropsForKey('stockConversionRate', {value: '900', paramValue: '900'})
  await form.save()
  expect(books.lines('accessories', 'details', id)[0]?.price).toBe(750_000)

  // A rate belongs to its units: others are asked for theirs, and it comes back with them.
  const again = await open()
  const rate = () => again.itemPropsForKey('stockConversionRate', 'value')
  choose(again, 'purchaseNumUnitId', entry('13004', '小箱'))
  // The rate of 900 was given for the pack, so the new unit starts without a rate, and without a
  // price that would rest on it.
  expect([rate(), again.specs[0]?.price]).toEqual(['', ''])
  choose(again, 'purchaseNumUnitId', pack)
  expect([rate(), again.specs[0]?.price]).toEqual(['900', '75'])
})

test('what a fabric is told by stays where the form has no row for it; two people each add a colour', async () => {
  const {books} = await openPhone()
  const providerId = books.save('provider', {mainBean: {name: '锦绣纺织', typeId: 1}}).id
  const unit = books.where('dict', {typeId: '13003'})[0]?.id
  const card = books.save('dict', {mainBean: {typeId: '13001', codeName: '毛圈', providerId}}).id
  const [first, mine, theirs] = ['1#', '2#', '3#'].map(
    codeName => books.save('dict', {mainBean: {typeId: '13002', codeName, parentCode: String(card)}}).id,
  )
  // Yarn count, composition and weight are stored with the fabric but are not entered in this
  // form; the last check makes sure that saving does not drop them.
  const own = {name: '毛圈布', numUnit: unit, yarnCount: '2/26', composition: '棉', fabricWeight: 280}
  const supply = {purchaseProperties: [{providerId, colorCardId: card, price: 20}]}
  const {id} = books.save('fabric', {mainBean: own, ...supply, details: [{colorId: first}]})
  const open = async () => {
    const form = container.resolve(MaterialDetailStore)
    form.setUp(MaterialType.Fabric)
    await form.open({id})
    return form
  }
  // Both forms read the record before either saves, so each knows only the first colour.
  const [form, other] = [await open(), await open()]
  other.setColors([...other.colors, {id: String(theirs), name: '3#'}])
  await other.save()
  form.setColors([...form.colors, {id: String(mine), name: '2#'}])
  // The first attempt is refused because the record changed in the meantime. The second goes
  // through without anything being entered again, and must hold the other person's colour as well
  // as this one.
  await expect(form.save()).rejects.toThrow('别人刚刚修改了这条记录')
  await form.save()
  expect(
    books
      .lines('fabric', 'details', id)
      .map(({colorId}) => colorId)
      .toSorted(),
  ).toEqual([first, mine, theirs])
  expect(books.find('fabric', id)).toMatchObject({yarnCount: '2/26', composition: '棉', fabricWeight: 2_800_000})
})

test.each([
  [MaterialType.Fabric, '色号'],
  [MaterialType.Accessories, '规格'],
])('each row of a material’s form is one of its own', async (materialType, row) => {
  await openPhone()
  // What React complains of fails the test.
  openScreens({FabricDetailScreen}).push('FabricDetailScreen', {materialType})
  // findByText waits for the text and fails if it appears more than once, so a row that is drawn
  // twice is noticed.
  await screen.findByText(row)
})

test('a rate is never taken over by another unit', async () => {
  const {books} = await openPhone()
  const [kilogram, roll] = ['公斤', '匹'].map(codeName => {
    // Uses the unit if the books already know it and creates it only otherwise, so that no second
    // unit of the same name appears.
    const known = books.where('dict', {typeId: DictCodes.FabricUnit, codeName})[0]
    return known?.id ?? books.save('dict', {mainBean: {typeId: DictCodes.FabricUnit, codeName}}).id
  })
  const providerId = books.save('provider', {mainBean: {name: '布行', typeId: 1}}).id
  const mainBean = {name: '布', typeId: 1, numUnit: kilogram, stockConversionRate: 4}
  const colorCardId = books.save('dict', {mainBean: {typeId: '13001', codeName: '布卡', providerId}}).id
  const colorId = books.save('dict', {mainBean: {typeId: '13002', codeName: '1#', parentCode: String(colorCardId)}}).id
  const supply = {purchaseProperties: [{providerId, colorCardId, price: 20}]}
  const {id} = books.save('fabric', {mainBean, ...supply, details: [{colorId}]})
  await container.resolve(BizParamsStore).refresh()
  // Each call opens the stored fabric in a new form, changes unit and price, saves, and returns
  // the rate as the books now hold it.
  const chooseUnit = async (unit?: number) => {
    const form = container.resolve(MaterialDetailStore)
    form.setUp(MaterialType.Fabric)
    await form.open({id})
    choose(form, 'numUnit', unit)
    form.updateItemPropsForKey('price', {value: '30', paramValue: '30'})
    await form.save()
    return books.find('fabric', id).stockConversionRate
  }
  // The order matters. Changing to the roll must store no rate, as 4 was said of the kilogram;
  // changing back must bring the 4 again, although the record itself held null in between. Rates
  // are stored times 1,000,000, unlike prices.
  expect([await chooseUnit(roll), await chooseUnit(kilogram)]).toEqual([null, 4_000_000])
})
