import {addStyles} from '../figures/materialFacts'
import type {Books} from '../store/books'
import type {Row} from '../store/db'
import type {Layout} from './billSheet'

const goods = {productId: '款号', spec1Id: '颜色', spec2Id: '尺码', num: '数量'} as const

const placeIn = (ids: string, id: number) => ids.split(',').indexOf(String(id))

/** Others don't know styles by their number alone. Each is in one place, with its colours and sizes in their order. */
function nameStyles(_bill: Row, lines: Row[], books: Books) {
  addStyles(lines, books)
  const styles = [...new Set(lines.map(line => line.productId))]
  const place = ({productId, productSpec1Ids, spec1Id, productSpec2Ids, spec2Id}: Row) =>
    (styles.indexOf(productId) * 1000 + placeIn(productSpec1Ids, spec1Id)) * 1000 + placeIn(productSpec2Ids, spec2Id)
  lines.sort((a, b) => place(a) - place(b))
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
