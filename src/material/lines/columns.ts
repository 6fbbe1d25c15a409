import type {GroupColumn} from '@/component/lists/group-by-view'
import {MaterialType} from '@/core/enums'
import type {MaterialSkuLine} from '@/core/material/skuLine'
import type {LineRow} from './materialLines'
import type {ColumnName} from './purposes'

type Look = {
  materialType: MaterialType
  /** Any of the lines: it names the units. */
  line?: MaterialSkuLine
  /** Quantities below 0 can be typed: the keyboard must have the sign. */
  canReturn?: boolean
  /** Titles to press, for one value for all lines. */
  hasBatchEntry?: boolean
  /** The lines are only read. */
  isRead?: boolean
  /** The title of a last column that takes lines away. */
  removing?: string
  /** Batches that are in stock are only read. */
  hasStockedBatches?: boolean
  /** Where they are entered they are called by fewer words than on the bill. */
  isBill?: boolean
  looks?: ColumnLooks | LooksOf
}

type Built = Omit<GroupColumn<LineRow>, 'key' | 'width'>

/** What is different about some columns on one sort of bill: what they are called, or that they are only read. */
export type ColumnLooks = Partial<Record<ColumnName, Partial<Built>>>

/** … where that depends on the material. */
export type LooksOf = (line: MaterialSkuLine) => ColumnLooks

const typed = (title: string, placeholder: string, more: Partial<Built> = {}): Built => ({
  title,
  type: 'input',
  placeholder,
  keyboardType: 'numeric',
  ...more,
})

function built(
  name: ColumnName,
  names: ColumnName[],
  {line, canReturn, hasBatchEntry, materialType, isBill}: Look,
): Built {
  const per = (unit?: string) => (line?.units.isConverted && unit ? `/${unit}` : '')
  const batchEdit = hasBatchEntry
  // What has a price is counted as it is bought, anything else as it is kept.
  const unit = names.includes('price') ? line?.purchaseUnitName : line?.stockUnitName
  const isBought = isBill && materialType === MaterialType.Fabric && names.includes('price') && per(unit)
  const keyboardType = canReturn ? 'numbers-and-punctuation' : 'numeric'
  const columns: Record<ColumnName, Built> = {
    batchNo: typed('批号', '输入批号', {keyboardType: 'default'}),
    price: typed('单价', '输入单价', {batchEdit}),
    num: typed(`${isBought ? '采购数' : '数量'}${per(unit)}`, '输入数量', {batchEdit, keyboardType}),
    stockNum: {title: `${isBill ? '入库数' : '入库'}${per(line?.stockUnitName)}`},
    total: {title: '小计'},
    invNum: {title: `库存${per(line?.stockUnitName)}`},
    purchaseNum: {title: `待入库${per(line?.purchaseUnitName)}`},
    dosage: typed('用量', '输入用量'),
    attrition: typed('损耗(%)', '输入损耗'),
  }
  return columns[name]
}

/** Nothing can be typed into it. */
export const read = {type: undefined, batchEdit: undefined}

/** Of which colour and measure a line is. */
export const specColumns: Record<MaterialType, GroupColumn<LineRow>[]> = {
  [MaterialType.Fabric]: [{title: '色号', key: 'spec1', width: 76, type: 'fabricColor'}],
  [MaterialType.Accessories]: [
    {title: '颜色', key: 'spec2', width: 46},
    {title: '规格', key: 'spec1', width: 66},
  ],
  [MaterialType.Product]: [
    {title: '颜色', key: 'spec1', width: 60},
    {title: '尺码', key: 'spec2', width: 60},
  ],
}

/** What each of so many columns behind these is given of a card's width. */
export function widthBeside(first: {width: number}[], count: number) {
  const room = 335 - first.reduce((sum, column) => sum + column.width, 0)
  // Seven digits in one line.
  return Math.max(51, Math.floor(room / count))
}

/** The lines' own columns, by what they show, after those that say of which colour and measure a line is. */
export function columnsOf(names: ColumnName[], look: Look): GroupColumn<LineRow>[] {
  // With few columns behind it, a measure such as 20×60mm stands in one line, clear of the next cell.
  const besideThree = look.removing ? 4 : 8
  const more = names.length > 3 ? 0 : names.length > 2 ? besideThree : 20
  // Beside the colour stands the sign for one more batch of it.
  const beside = names.includes('batchNo') ? 22 : more
  const specs = specColumns[look.materialType].map(column => ({...column, width: column.width + beside}))
  const bins: GroupColumn<LineRow>[] = look.removing
    ? [{title: look.removing, key: 'remove', width: 38, type: 'custome'}]
    : []
  const width = widthBeside([...specs, ...bins], names.length)
  const looks = typeof look.looks === 'function' ? look.line && look.looks(look.line) : look.looks
  const columns = names.map(name => ({
    key: name,
    width,
    ...built(name, names, look),
    ...(name === 'batchNo' && look.hasStockedBatches && {type: 'custome' as const}),
    ...looks?.[name],
    ...(look.isRead && read),
  }))
  return [...specs, ...columns, ...bins]
}
