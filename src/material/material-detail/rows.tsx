import {
  chooseRow,
  type FormItemFields,
  imageRow,
  inputRow,
  type Named,
  panelRow,
  quickRow,
} from '@/component/forms/form-store'
import {DictCodes} from '@/core/enums'
import {canAddSupplier} from '@/partner'
import type {MaterialDetailStore} from './materialDetailStore'
import {AccessoryColors, ColorNumbers, SpecPrices, UnitConversion} from './panels'

export type Key =
  | 'imgIds'
  | 'code'
  | 'name'
  | 'typeId'
  | 'numUnit'
  | 'stockConversionRate'
  | 'numUnitIds'
  | 'purchaseNumUnitId'
  | 'airGap'
  | 'yarnCount'
  | 'composition'
  | 'fabricWeight'
  | 'fabricWidth'
  | 'spec1Ids'
  | 'spec2Ids'
  | 'classId'
  | 'price'
  | 'provider'
  | 'colorCard'
  | 'color'
  | 'colorNumbers'
  | 'specPrices'
  | 'accessoryColors'
  | 'accessoriesUintConversion'

type Row = FormItemFields<Key>

const required = {isRequired: true} as const
const numeric = {keyboardType: 'numeric'} as const
const codeTable = (typeId: DictCodes, name: string) => ({
  add: {screen: 'CommonFormEditScreen' as const, params: {typeId, name}},
})

export const accessoriesUnit = codeTable(DictCodes.AccessoriesUnit, '辅料单位')

const captionOf =
  (record: any) =>
  (field: string): Named => ({id: record?.[field] || undefined, name: record?.qzCaption?.[field]})

/** A garment's yarns are reckoned from its weight. */
export const forYarn = {isWeight: 1}

/** Yarn is told by its count and weight, cloth by its width. */
const fabricFacts = (fabric: any, isKnit: boolean): Row[] =>
  isKnit
    ? [
        inputRow('yarnCount', '支数', fabric?.yarnCount),
        inputRow('composition', '成分', fabric?.composition),
        inputRow('fabricWeight', '克重', fabric?.fabricWeight, numeric),
      ]
    : [
        inputRow('airGap', '空差', fabric?.airGap, numeric),
        inputRow('fabricWidth', '门幅', fabric?.fabricWidth, numeric),
      ]

function fabricRows(store: MaterialDetailStore, fabric: any): Row[] {
  const {isKnit, isIndustryBoth} = store.bizParamsStore
  const named = captionOf(fabric)
  const [supply] = store.supplies
  const type = String(fabric?.typeId ?? '')
  const types = [
    {id: '1', title: '布料'},
    {id: '2', title: '毛纱'},
  ]
  return [
    ...(isIndustryBoth ? [quickRow<Key>('typeId', '面料类型', type, types, required)] : []),
    chooseRow('numUnit', '单位', named('numUnit'), {
      ...required,
      dataKey: 'fabricUnit',
      queryCondition: isKnit || type === '2' ? forYarn : {},
    }),
    inputRow('stockConversionRate', '换算率', fabric?.stockConversionRate, {
      ...numeric,
      hidden: true,
      placeholder: '输入数量',
      missing: '请填写面料单位的换算关系',
    }),
    ...fabricFacts(fabric, isKnit),
    chooseRow('classId', '类别', named('classId'), {dataKey: 'fabricClass'}),
    inputRow('price', '价格', supply?.price ?? fabric?.price, numeric),
    chooseRow('provider', '供应商', captionOf(supply)('providerId'), {
      ...required,
      handler: () => store.chooseSupply(),
    }),
    chooseRow('colorCard', '色卡', captionOf(supply)('colorCardId'), {
      ...required,
      handler: () => store.chooseSupply(1),
    }),
    chooseRow('color', '色号', store.colorsShown, {...required, handler: () => store.chooseSupply(2)}),
    panelRow('colorNumbers', () => <ColorNumbers store={store} />),
  ]
}

function accessoryRows(store: MaterialDetailStore, accessory: any): Row[] {
  const named = captionOf(accessory)
  const [supply] = store.supplies
  const several = (field: string): Named => {
    const {id, name} = named(field)
    return {id, name}
  }
  const isConverted = store.bizParamsStore.isEnableAccessoriesPurInUnitConversion
  const unit: Row = chooseRow('numUnitIds', '单位', named('numUnitIds'), {
    ...required,
    dataKey: 'accessoriesUnit',
    ...accessoriesUnit,
  })
  // One line shows all three.
  const inLine = {...required, hidden: true, missing: '请填写辅料单位换算'}
  const conversion: Row[] = [
    panelRow('accessoriesUintConversion', () => <UnitConversion store={store} />),
    chooseRow('purchaseNumUnitId', '采购单位', named('purchaseNumUnitId'), inLine),
    inputRow('stockConversionRate', '换算率', accessory?.stockConversionRate, {...inLine, ...numeric}),
    chooseRow('numUnitIds', '库存单位', named('numUnitIds'), inLine),
  ]
  return [
    ...(isConverted ? [] : [unit]),
    chooseRow('spec1Ids', '规格', several('spec1Ids'), {
      ...required,
      isMultiple: true,
      dataKey: 'accessoriesSpec',
      ...codeTable(DictCodes.AccessoriesSpec, '辅料规格'),
    }),
    panelRow('specPrices', () => <SpecPrices store={store} />),
    chooseRow('spec2Ids', '颜色', several('spec2Ids'), {
      ...required,
      isMultiple: true,
      dataKey: 'accessoriesColor',
      ...codeTable(DictCodes.AccessoriesColor, '辅料颜色'),
    }),
    panelRow('accessoryColors', () => <AccessoryColors store={store} />),
    chooseRow('classId', '类别', named('classId'), {dataKey: 'accessoriesClass'}),
    ...(isConverted ? conversion : []),
    chooseRow('provider', '供应商', captionOf(supply)('providerId'), {
      ...required,
      dataKey: 'accessoriesprovider',
      ...canAddSupplier('accessoriesprovider'),
    }),
  ]
}

export const rowsOf = (store: MaterialDetailStore, material: any): Row[] => [
  imageRow('imgIds', '', material, {maxNumberOFImage: 9}),
  inputRow('code', `${store.kindName}编号`, material?.code),
  inputRow('name', `${store.kindName}名称`, material?.name, required),
  ...(store.isAccessories ? accessoryRows(store, material) : fabricRows(store, material)),
]
