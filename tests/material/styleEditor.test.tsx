// @vitest-environment happy-dom

import {beforeEach, describe, expect, test} from 'vitest'
import {ProductApi} from '@/core/api'
import {BizParamsStore} from '@/core/bizParamsStore'
import {container, getContainer, setModule, useGlobalData} from '@/core/inject'
import {MatEditModuleStore} from '@/material/bill-of-materials/matEditModuleStore'
import {MatMaterialSettingStore} from '@/material/bill-settings/settingStore'
import {MatEditStore} from '@/material/style-editor/styleStore'
import {openPhone, type Phone} from '../shell/openScreens'

let app: Phone
const many = <T,>(count: number, make: (i: number) => T) => Array.from({length: count}, (_, i) => make(i))

export const start = async () => {
  app = await openPhone()
}
beforeEach(async () => {
  app = await openPhone()
})

const entry = (typeId: string, codeName: string, more = {}) =>
  app.books.save('dict', {mainBean: {typeId, codeName, ...more}}).id

/** A style as large as they come, with something in every field. */
export async function largeStyle({isSplit = false, isKnit = false} = {}) {
  const {books} = app
  app.books.save('parameter', {mainBean: {code: 'type_of_production_item', val: '3'}})
  await useGlobalData(BizParamsStore).fetchBizParam()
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
  const jsonParam = {
    product: {
      ...{code: 'A1', name: '衬衫', srcType: 2, providerClientId: client, productionType: isKnit ? 2 : 1},
      ...{spec1Ids: colors.join(), spec2Ids: sizes.join(), costSpec2Id: sizes[3], processesFlowId: flow.id},
      ...{classId: 10101, year: 2026, season: entry('613', '反季'), numUnitId: entry('633', '打'), salePrice: 89.5},
      ...{execStdId: entry('752', 'GB'), securityCatId: entry('753', 'B类'), fabricIngredient: '棉'},
      ...{liningIngredient: '涤', fillerIngredient: '鸭绒', designer: staff, patternMaker: staff, technologist: staff},
      ...{carTypesetter: staff, paperMaker: staff, sampleFlag: 1, sampleCode: 'S1', remark: '急'},
      ...{overallAttrition: 0.035, accessoriesOverallAttrition: 0.02, accessoriesSplitSpecs: isSplit ? 1 : 0},
    },
    // One line has a loss of its own. The order is that in which somebody else has sent them.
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
  const {data} = await container.resolve(ProductApi).updateProduct({jsonParam})
  return data.val as number
}

export const read = async (id: number) => {
  const {data} = await container.resolve(ProductApi).productDetail({id, wrapper: 'true'})
  const {ver: _ver, updatedDate: _time, ...product} = data.product
  return JSON.stringify({...data, product})
}

describe('a style of 12 colours, 8 sizes, 15 fabrics and 20 accessories', () => {
  test.each([{}, {isSplit: true}, {isKnit: true}])('is saved as it was read, byte by byte: %o', async how => {
    const id = await largeStyle(how)
    const before = await read(id)
    setModule(MatEditModuleStore, Symbol('editor'))
    const module = getContainer(MatEditModuleStore)
    const store = module.resolve(MatEditStore)
    await store.open({id})
    expect(store.hasChanged).toBe(false)
    await store.save()
    expect(await read(id)).toBe(before)

    // Also where the materials were looked at and saved as they are.
    const pushed: any[] = []
    await store.open({id})
    store.setNavigation({push: (...given) => pushed.push(given), goBack() {}})
    const edited = store.editMaterials()
    const settings = module.resolve(MatMaterialSettingStore)
    const [[, params]] = pushed
    settings.setUp(params.weightsSource, params.weights)
    params.completionHandler(...settings.save())
    await edited
    await store.save()
    expect(await read(id)).toBe(before)
  })
})
