import {addStyles} from '../ops/material/facts'
import type {Books} from '../store/books'
import type {Row} from '../store/db'
import type {Layout} from './billSheet'

const goods = {productId: '款号', spec1Id: '颜色', spec2Id: '尺码', num: '数量'} as const

/** Others don't know styles by their number alone. */
function nameStyles(_bill: Row, lines: Row[], books: Books) {
  addStyles(lines, books)
  for (const {qzCaption, productCode, productName} of lines)
    qzCaption.productId = [productCode, productName].filter(Boolean).join(' ')
}

/** For the client: what the factory has noted for itself isn't on it. */
export const salesOrderLayout: Layout<'salesOrder'> = {
  facts: {clientId: '客户', orderTime: '开单日期', plannedDeliveryDate: '交货日期'},
  columns: {...goods, price: '单价', total: '金额'},
  texts: 3,
  totals: {num: 'totalNum', total: 'settlementMoney'},
  more: nameStyles,
}

/** It travels with the goods, so prices are nobody's business. */
export const salesDeliverLayout: Layout<'salesDeliver'> = {
  facts: {clientId: '客户', invId: '发货仓库', billTime: '发货时间'},
  columns: goods,
  texts: 3,
  totals: {num: 'totalNum'},
  more: nameStyles,
}
export const sharedDeliverLayout: Layout<'salesDeliver'> = {
  ...salesDeliverLayout,
  facts: {clientId: '客户', billTime: '发货时间'},
}
