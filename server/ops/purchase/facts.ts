import type {MaterialRow} from '@/core/material/skuLine'
import {addGoods} from '../../figures/materialFacts'
import type {Material} from '../../fixed/goods'
import {billTable, orderTable} from '../../kinds/purchase/goods'
import {receivedOf} from '../../ledger/purchases'
import type {SignedIn} from '../../request/operation'
import type {Books} from '../../store/books'
import {addPictures, type picture} from '../../store/captions'
import {anyOf, type Row, sql} from '../../store/db'
import {fromInt, sum} from '../../store/num'
import {type FullOf, getFull, type ListOf, list} from '../common'

type Reading = Pick<SignedIn, 'right'>

type Styled = {
  productCode?: string
  productImgIds?: string
  qzDocCaptions?: {productImgIds?: ReturnType<typeof picture>[]}
}
type Received = {orderNo: string; receiptNum: number}
type Bills<M extends Material> = `${M}PurBill`
type Orders<M extends Material> = `${M}PurOrder`

/** The style that a bill's material was bought for, where it was bought for a plan. */
function addStyles(bills: Row[], books: Books) {
  const plans = books.referred('producePlan', bills, 'producePlanId')
  const styles = books.referred('style', [...plans.values()], 'productId')
  for (const bill of bills) {
    const style = styles.get(plans.get(bill.producePlanId)?.productId ?? 0)
    if (!style) continue
    Object.assign(bill, {productCode: style.label, productImgIds: style.imgIds ?? ''})
    if (style.imgIds) addPictures(bill, 'productImgIds', books.who)
  }
}

export const billList = <M extends Material>(material: M, {right}: Reading) =>
  list(billTable(material), {right, more: addStyles}) as ListOf<Bills<M>, Styled>

export const orderList = <M extends Material>(material: M, {right}: Reading) =>
  list(orderTable(material), {
    right,
    open: sql`(flag > 0 and receiptFlag in (0, 1))`,
    more(orders, books) {
      addStyles(orders, books)
      const received = books.db.all(sql`select forBill, sum(num) num from progress
        where forBill ${anyOf(orders.map(order => order.id))} and step = 'received' group by forBill`)
      const nums = new Map(received.map(row => [row.forBill, row.num]))
      for (const order of orders)
        Object.assign(order, {orderNo: order.billNo, receiptNum: fromInt(nums.get(order.id) ?? 0, 4)})
    },
  }) as ListOf<Orders<M>, Styled & Received>

export const fullBill = <M extends Material>(material: M, {right}: Reading) =>
  getFull(billTable(material), {
    right,
    more: ({details}, books) => addGoods(material, details, books),
  }) as unknown as FullOf<Bills<M>, unknown, MaterialRow>

/** With what of each line has come, and what is still open. */
export const fullOrder = <M extends Material>(material: M, {right}: Reading) =>
  getFull(orderTable(material), {
    right,
    more({mainBean, details}, books) {
      addGoods(material, details, books)
      mainBean.orderNo = mainBean.billNo
      const stored = mainBean.id ? books.lines(orderTable(material), 'details', mainBean.id) : []
      const received = receivedOf(books.db, [mainBean.id ?? 0])
      const nums = new Map(stored.map(line => [line.id, line.num]))
      for (const line of details) {
        const got = received.get(line.id) ?? 0
        Object.assign(line, {
          receiptNum: fromInt(got, 4),
          diffNum: fromInt(Math.max((nums.get(line.id) ?? 0) - got, 0), 4),
        })
      }
      mainBean.receiptNum = fromInt(sum(received.values()), 4)
    },
  }) as unknown as FullOf<Orders<M>, Received, MaterialRow & {receiptNum: number; diffNum: number}>
