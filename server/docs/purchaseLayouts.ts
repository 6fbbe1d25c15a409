import {sum} from '@/core/sum'
import type {Material} from '../fixed/goods'
import {conversionSettings, unitsOf} from '../kinds/material/units'
import {matIdOf} from '../kinds/purchase/goods'
import type {Books} from '../store/books'
import {namesOf} from '../store/captions'
import type {Row} from '../store/db'
import {addAddress} from './addresses'
import type {Layout, LineLayout} from './billSheet'
import {addCodes} from './materialCodes'

/** The supplier must read whether metres or kilograms are meant. */
const withUnits = (material: Material) => (_order: Row, lines: Row[], books: Books) => {
  const settings = conversionSettings(books)
  const records = books.referred(material, lines, `${material}Id`)
  const unitsOfLine = (line: Row) => unitsOf(material, records.get(matIdOf(material, line)) ?? {}, settings)
  const units = new Map(lines.map(line => [line, unitsOfLine(line)]))
  const ids = [...units.values()].flatMap(({purchaseUnit, stockUnit}) => [purchaseUnit, stockUnit].map(Number))
  const names = namesOf(books.db, 'dict', ids.filter(Boolean))
  for (const [line, {purchaseUnit, stockUnit}] of units) {
    // Lines of before orders named their unit have today's.
    line.unitName = line.qzCaption?.originalNumUnitId ?? names.get(Number(purchaseUnit)) ?? ''
    line.stockUnitName = names.get(Number(stockUnit)) ?? ''
  }
  addCodes(lines, material, `${material}Id`, books)
}

/** What came into stock, where it is counted there in another unit or comes to another quantity. */
const withStock = (material: Material) => (bill: Row, lines: Row[], books: Books) => {
  withUnits(material)(bill, lines, books)
  if (lines.every(line => line.num === line.originalNum && line.stockUnitName === line.unitName)) return
  for (const line of lines) line.stocked = `${line.num} ${line.stockUnitName}`
  bill.stocked = [...Map.groupBy(lines, line => line.stockUnitName)]
    .map(([unit, lines]) => `${sum(lines.map(line => line.num))} ${unit}`)
    .join('\n')
}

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
  relBillId: '订货单',
  invId: '仓库',
  purTime: '入库日期',
  buyerId: '采购人',
  remark: '备注',
} as const
const orderLine = {unitName: '单位', num: '数量', price: '单价', total: '金额'} as const
/** What was bought, in its unit and for how much, and what came into stock of it. */
const receivedLine = {unitName: '单位', originalNum: '数量', price: '单价', total: '金额', stocked: '入库数量'} as const

export const fabricPurOrderLayout: Layout<'fabricPurOrder'> = {
  facts: ordered,
  columns: {fabricId: '面料', colorId: '色号', ...orderLine},
  texts: 3,
  more: withUnits('fabric'),
}
export const accessoriesPurOrderLayout: Layout<'accessoriesPurOrder'> = {
  facts: ordered,
  columns: {accessoriesId: '辅料', spec2Id: '颜色', spec1Id: '规格', ...orderLine},
  texts: 4,
  more: withUnits('accessories'),
}
export const fabricPurBillLayout: LineLayout<'fabricPurBill'> = {
  facts: received,
  columns: {fabricId: '面料', colorId: '色号', batchNo: '批次', ...receivedLine},
  texts: 4,
  sign: '收货人签字',
  more: withStock('fabric'),
}
export const accessoriesPurBillLayout: LineLayout<'accessoriesPurBill'> = {
  facts: received,
  columns: {accessoriesId: '辅料', spec2Id: '颜色', spec1Id: '规格', ...receivedLine},
  texts: 4,
  sign: '收货人签字',
  more: withStock('accessories'),
}

/** What goes back to a supplier stands on a bill of its own name, and not as so much less than nothing. */
export const sentBack = <T extends 'fabricPurBill' | 'accessoriesPurBill'>(
  layout: LineLayout<T>,
  title: string,
): LineLayout<T> => ({
  ...layout,
  title: () => title,
  facts: {...layout.facts, purTime: '退货日期', phone: '联系电话', addressDetail: '收货地址'},
  columns: {...layout.columns, stocked: '出库数量'},
  more(bill, lines, books) {
    for (const row of [bill, ...lines])
      for (const field of ['totalNum', 'totalSum', 'originalNum', 'num', 'total'])
        if (row[field]) row[field] = -row[field]
    layout.more?.(bill, lines, books)
    addAddress('provider', bill, bill.providerId, books)
  },
})
