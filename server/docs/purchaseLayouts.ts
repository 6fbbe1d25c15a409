import {type Material} from '../fixed/goods'
import {conversionSettings, unitsOf} from '../kinds/material/units'
import {matIdOf} from '../kinds/purchase/goods'
import type {Books} from '../store/books'
import {namesOf} from '../store/captions'
import type {Row} from '../store/db'
import type {Layout, LineLayout} from './billSheet'
import {addCodes} from './materialCodes'

/** The supplier must read whether metres or kilograms are meant. */
const withUnits = (material: Material) => (_order: Row, lines: Row[], books: Books) => {
  const settings = conversionSettings(books)
  const records = books.referred(material, lines, `${material}Id`)
  const unitOf = (line: Row) =>
    Number(unitsOf(material, records.get(matIdOf(material, line)) ?? {}, settings).purchaseUnit ?? 0)
  const names = namesOf(books.db, 'dict', lines.map(unitOf).filter(Boolean))
  // Lines of before orders named their unit have today's.
  for (const line of lines) line.unitName = line.qzCaption?.originalNumUnitId ?? names.get(unitOf(line)) ?? ''
  addCodes(lines, material, `${material}Id`, books)
}

const withCodes = (material: Material) => (_bill: Row, lines: Row[], books: Books) =>
  addCodes(lines, material, `${material}Id`, books)

const ordered = {
  providerId: '供应商',
  invId: '仓库',
  purTime: '采购日期',
  deliveryDate: '预计到货',
  buyerId: '采购人',
  remark: '备注',
} as const
const received = {
  providerId: '供应商',
  partnerBillNo: '供应商单号',
  invId: '仓库',
  purTime: '入库日期',
  buyerId: '采购人',
  remark: '备注',
} as const
const orderLine = {remark: '备注', unitName: '单位', num: '数量', price: '单价', total: '金额'} as const
/** What was bought, in its unit and for how much, and what came into stock of it. */
const receivedLine = {
  originalNumUnitId: '单位',
  originalNum: '采购数量',
  price: '单价',
  total: '金额',
  num: '入库数量',
} as const
const orderTotals = {num: 'totalNum', total: 'totalSum'} as const
const receivedTotals = {originalNum: 'totalNum', total: 'totalSum'} as const

export const fabricPurOrderLayout: Layout<'fabricPurOrder'> = {
  facts: ordered,
  columns: {fabricId: '面料', colorId: '色号', ...orderLine},
  texts: 4,
  totals: orderTotals,
  more: withUnits('fabric'),
}
export const accessoriesPurOrderLayout: Layout<'accessoriesPurOrder'> = {
  facts: ordered,
  columns: {accessoriesId: '辅料', spec2Id: '颜色', spec1Id: '规格', ...orderLine},
  texts: 5,
  totals: orderTotals,
  more: withUnits('accessories'),
}
export const fabricPurBillLayout: LineLayout<'fabricPurBill'> = {
  facts: received,
  columns: {fabricId: '面料', colorId: '色号', batchNo: '批次', ...receivedLine},
  texts: 4,
  totals: receivedTotals,
  more: withCodes('fabric'),
}
export const accessoriesPurBillLayout: LineLayout<'accessoriesPurBill'> = {
  facts: received,
  columns: {accessoriesId: '辅料', spec2Id: '颜色', spec1Id: '规格', ...receivedLine},
  texts: 4,
  totals: receivedTotals,
  more: withCodes('accessories'),
}

/** What goes back to a supplier stands on a bill of its own name, and not as so much less than nothing. */
export const sentBack = <T extends 'fabricPurBill' | 'accessoriesPurBill'>(
  layout: LineLayout<T>,
  title: string,
): LineLayout<T> => ({
  ...layout,
  title: () => title,
  facts: {...layout.facts, purTime: '退货日期'},
  columns: {...layout.columns, originalNum: '退货数量', num: '出库数量'},
  more(bill, lines, books) {
    layout.more?.(bill, lines, books)
    for (const row of [bill, ...lines])
      for (const field of ['totalNum', 'totalSum', 'originalNum', 'num', 'total'])
        if (row[field]) row[field] = -row[field]
  },
})
