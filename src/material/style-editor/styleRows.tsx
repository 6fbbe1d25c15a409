/*
 * Builds the rows of a style's form from the stored record and defines the keys by which the store
 * finds them again. MatEditStore.rows calls styleRows with the record and the material lists from
 * materialsOf, and gets basics, further facts and materials back in that order. Panels are given
 * the store, not their row; its getters read the row's paramValue, paramSubValue, subValue and
 * addtionValue, so a change to what a row holds here must be matched there. Handlers are store
 * methods that write back through updateItemPropsForKey.
 */
import {
  chooseRow,
  dropDownRow,
  type FormItemFields,
  GoodsFormItemType,
  imageRow,
  inputRow,
  joined,
  panelRow,
  quickRow,
  readRow,
  switchRow,
} from '@/component/forms/form-store'
import {DictCodes} from '@/core/enums'
import {specsOf} from '@/core/material/specs'
import type {MaterialInfo} from '@/core/material/usageLines'
import {canAddClient} from '@/partner'
import {AccessoriesTables, FabricTables} from './materialTables'
import {OtherCosts, Processes} from './moneyPanels'
import {costLines, mergeByColor, type Product, type ProductFull} from './record'
import {accessoriesSaid, costsSaid, fabricsSaid, processesSaid, weightsSaid} from './said'
import {SpecPanel} from './specPanel'
import type {MatEditStore} from './styleStore'

/**
 * Each key is at once a row key, a product field and a caption field. A person added here gets a
 * row and a place in StyleKey without further code.
 */
const staff = {patternMaker: '样板师', technologist: '工艺师', carTypesetter: '车版师', paperMaker: '纸样师'} as const

/**
 * On saving, a row's key is also the name of the field sent, unless its propShowKey gives another:
 * client goes out as providerClientId.
 */
export type StyleKey =
  | 'imgIds'
  | 'code'
  | 'name'
  | 'srcType'
  | 'client'
  | 'spec1Ids'
  | 'spec2Ids'
  | 'costSpec2Id'
  | 'otherCosts'
  | 'processesFlowId'
  | 'sampleFlag'
  | 'sampleCode'
  | 'classId'
  | 'year'
  | 'season'
  | 'unit'
  | 'executiveStandards'
  | 'processPrice'
  | 'salePrice'
  | 'securityCategory'
  | 'fabricIngredient'
  | 'liningIngredient'
  | 'fillerIngredient'
  | 'designer'
  | keyof typeof staff
  | 'lineDraftImgIds'
  | 'remark'
  | 'productionType'
  | 'fabric'
  | 'accessories'

/**
 * The place in the list is the id: 0, 1 and 2. Reordering would change what is stored, and the
 * store's isKnit compares with the text '2'.
 */
const productionTypes = ['未设置', '面料', '纱线'].map((title, id) => ({id: String(id), title}))

/** A style's form, filled with what is stored. */
export function styleRows(
  store: MatEditStore,
  full: Partial<ProductFull>,
  info: MaterialInfo,
): FormItemFields<StyleKey>[] {
  const {product, processesFlow, spec2FabricWeightMapping = {}} = full
  // The id comes from the product's field, the name to show from the caption of the same field.
  const named = (field: keyof NonNullable<Product['qzCaption']>) => ({
    id: product?.[field],
    name: product?.qzCaption?.[field],
  })
  const [colors, sizes] = [
    specsOf(product?.spec1Ids, product?.qzCaption?.spec1Ids),
    specsOf(product?.spec2Ids, product?.qzCaption?.spec2Ids),
  ]
  // The names are kept in the order of the ids, since the store pairs them by place: paramValue
  // '3,5' with the names S and M gives 3 as S and 5 as M.
  const specs = (items: typeof colors) => ({
    isRequired: true,
    isMultiple: true,
    ...joined(items),
    addtionValue: items.map(({name}) => name),
  })
  // Only source 2 shows the client; otherwise that row starts hidden and empty. The store keeps to
  // the same rule when srcType is changed later.
  const isClients = Number(product?.srcType) === 2
  const isSample = Number(product?.sampleFlag) === 1
  const codeTable = (typeId: DictCodes, name: string) => ({
    add: {screen: 'CommonFormEditScreen' as const, params: {typeId, name}},
  })
  // The same shape that setFlow stores later. Without a flow, data is an empty list, so the
  // store's sums and maps over it still work.
  const flow = {id: processesFlow?.id, name: processesFlow?.name ?? '', data: processesFlow?.processList ?? []}
  const {bizParamStore} = store

  // The sizes serve twice, in their own row and as the choices for costSpec2Id. That row starts
  // hidden; choosing another production type shows it for '2' and hides it otherwise, and
  // takeSizes renews its choices.
  const basic: FormItemFields<StyleKey>[] = [
    imageRow('imgIds', '', product, {numberOFCol: 4}),
    inputRow('code', '商品款号', product?.code),
    inputRow('name', '商品名称', product?.name, {isRequired: true}),
    quickRow('srcType', '来源', String(product?.srcType ?? ''), [
      {id: '1', title: '本厂'},
      {id: '2', title: '客供'},
    ]),
    chooseRow('client', '客户', isClients ? named('providerClientId') : {}, {
      propShowKey: 'providerClientId',
      hidden: !isClients,
      ...canAddClient(),
    }),
    panelRow('spec1Ids', () => <SpecPanel store={store} of="spec1Ids" onPress={store.chooseColors} />, {
      title: '颜色',
      ...specs(colors),
    }),
    panelRow('spec2Ids', () => <SpecPanel store={store} of="spec2Ids" onPress={store.chooseSizes} />, {
      title: '尺码',
      ...specs(sizes),
      subValue: product?.spec2GroupId,
      paramSubValue: JSON.stringify(spec2FabricWeightMapping),
      said: weightsSaid,
    }),
    dropDownRow(
      'costSpec2Id',
      '成本核算规格',
      named('costSpec2Id'),
      sizes.map(({id, name}) => ({id, title: name})),
      {hidden: true},
    ),
  ]
  // processPrice is not typed in: the store sets it to the sum of the process prices whenever
  // processesFlowId is updated, and leaves it out of what is saved.
  const more: FormItemFields<StyleKey>[] = [
    panelRow('otherCosts', () => <OtherCosts store={store} />, {
      title: '其他成本费用',
      addtionValue: costLines(full),
      said: costsSaid,
    }),
    panelRow('processesFlowId', () => <Processes store={store} />, {
      title: '工序',
      isRequired: true,
      value: flow.name,
      // A style that has none yet says so by its 0.
      paramValue: product?.processesFlowId === undefined ? '' : String(product.processesFlowId),
      addtionValue: flow,
      said: processesSaid,
    }),
    switchRow('sampleFlag', '是否样衣', isSample),
    inputRow('sampleCode', '样衣款号', product?.sampleCode, {hidden: !isSample}),
    chooseRow('classId', '类别', named('classId'), {handler: store.chooseClass}),
    chooseRow('year', '年份', {id: product?.year, name: String(product?.year ?? '')}),
    chooseRow('season', '季节', named('season')),
    chooseRow('unit', '单位', named('numUnitId'), {propShowKey: 'numUnitId'}),
    chooseRow('executiveStandards', '执行标准', named('execStdId'), {
      propShowKey: 'execStdId',
      ...codeTable(DictCodes.ExecutiveStandards, '执行标准'),
    }),
    readRow('processPrice', '加工价', product?.processPrice),
    inputRow('salePrice', '销售价', product?.salePrice, {keyboardType: 'numeric'}),
    chooseRow('securityCategory', '安全类别', named('securityCatId'), {
      propShowKey: 'securityCatId',
      ...codeTable(DictCodes.SecurityCategory, '安全类别'),
    }),
    inputRow('fabricIngredient', '面料成分', product?.fabricIngredient),
    inputRow('liningIngredient', '里料成分', product?.liningIngredient),
    inputRow('fillerIngredient', '填充物', product?.fillerIngredient),
    chooseRow('designer', '设计师', named('designer'), {dataKey: 'staff', queryCondition: {roleCode: 'designer'}}),
    ...(Object.keys(staff) as (keyof typeof staff)[]).map(key =>
      chooseRow(key, staff[key], named(key), {dataKey: 'staff'}),
    ),
    imageRow('lineDraftImgIds', '线稿图', product),
    inputRow('remark', '备注', product?.remark),
  ]
  // Both material rows hold a list of lines for each colour in addtionValue and the overall loss
  // in paramSubValue. For accessories, subValue says whether usage is split by size, and the store
  // reads the lines differently by it.
  const materials: FormItemFields<StyleKey>[] = [
    quickRow('productionType', '生产类型', String(product?.productionType ?? 0), productionTypes, {
      hidden: !bizParamStore.isIndustryBoth,
      // The store decides whether the choice is taken: if fabrics would be cleared and the user
      // declines, it returns before writing anything.
      handler: (_row, {id}) => store.chooseProductionType(id),
    }),
    {
      key: 'fabric',
      title: bizParamStore.mainMaterialName,
      type: GoodsFormItemType.multiItems,
      // This has to stay inside the function: hasFabric reads the fabric row, which is only being
      // built here, so asked now it could not see these lines.
      panel: () => store.hasFabric && <FabricTables store={store} />,
      addtionValue: info.fabricsInfo,
      paramSubValue: info.fabriAttrition,
      merge: mergeByColor,
      said: fabricsSaid,
    },
    {
      key: 'accessories',
      title: '辅料',
      type: GoodsFormItemType.multiItems,
      panel: () => <AccessoriesTables store={store} />,
      addtionValue: info.accessoriesInfo,
      paramSubValue: info.accessoriesAttrition,
      subValue: Number(product?.accessoriesSplitSpecs) === 1,
      merge: mergeByColor,
      said: accessoriesSaid,
    },
  ]
  const grouped = (group: string, rows: FormItemFields<StyleKey>[]) => rows.map(row => ({...row, group}))
  return [...grouped('1', basic), ...grouped('2', more), ...grouped('3', materials)]
}
