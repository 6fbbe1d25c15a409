import type {MaterialRow} from '@/core/material/skuLine'
import {addTotals, type Counted, type Totalled} from '../../figures/billTotals'
import {addGoods} from '../../figures/materialFacts'
import type {Material} from '../../fixed/goods'
import {billTable, orderTable, usualWarehouses} from '../../kinds/purchase/goods'
import {receivedOf} from '../../ledger/purchases'
import type {SignedIn} from '../../request/operation'
import type {Books} from '../../store/books'
import {addPictures, namesOf, type picture} from '../../store/captions'
import {anyOf, name, type Row, sql} from '../../store/db'
import {fromInt, sum} from '../../store/num'
import {lineTable} from '../../store/tables'
import {type FullOf, getFull, type ListOf, list} from '../common'

type Reading = Pick<SignedIn, 'right'>

type Styled = {
  productCode?: string
  productImgIds?: string
  qzDocCaptions?: {productImgIds?: ReturnType<typeof picture>[]}
}
type Received = {orderNo: string; receiptNum: number}
type New = {usualInvs?: ReturnType<typeof usualWarehouses>}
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

/** What was ordered or came of each unit in which it was bought. */
function linesOf(
  table: ReturnType<typeof billTable | typeof orderTable>,
  bills: Row[],
  {db}: Books,
): (Counted & {id: number})[] {
  const isOrder = table.endsWith('Order')
  // Of an order each line may have come in part. Bills may have hundreds: the database adds them up.
  const lines = db.all(sql`select min(id) id, billId, originalNumUnitId unitId,
      sum(${name(isOrder ? 'num' : 'originalNum')}) num
    from ${name(lineTable(table, 'details'))} where billId ${anyOf(bills.map(({id}) => id))}
    group by billId, unitId, ${isOrder ? sql`id` : sql`billId`} order by 1`)
  const units = namesOf(
    db,
    'dict',
    lines.flatMap(({unitId}) => unitId ?? []),
  )
  return lines.map(({id, billId, unitId, num}) => ({id, billId, unit: units.get(unitId) ?? '', num: fromInt(num, 4)}))
}

/** Of these bills, by number, how much of what orders ask for, in each unit. */
export function orderTotals(billNos: string[], books: Books): Map<string, string> {
  const orders = (['fabric', 'accessories'] as const).flatMap(material => {
    const found: Row[] = books.db.all(sql`select id, billNo from ${name(orderTable(material))}
      where +factoryId = ${books.who.factoryId} and billNo ${anyOf(billNos)}`)
    addTotals(found, linesOf(orderTable(material), found, books))
    return found
  })
  return new Map(orders.map(({billNo, totalText}) => [billNo, totalText]))
}

export const billList = <M extends Material>(material: M, {right}: Reading) =>
  list(billTable(material), {
    right,
    more(bills, books) {
      addStyles(bills, books)
      addTotals(bills, linesOf(billTable(material), bills, books))
    },
  }) as ListOf<Bills<M>, Styled & Totalled>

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
      const lines = linesOf(orderTable(material), orders, books)
      const came = receivedOf(
        books.db,
        orders.map(order => order.id),
      )
      addTotals(orders, lines)
      addTotals(
        orders,
        lines.map(line => ({...line, num: fromInt(came.get(line.id) ?? 0, 4)})),
        'receiptText',
      )
    },
  }) as ListOf<Orders<M>, Styled & Received & Totalled & {receiptText: string}>

export const fullBill = <M extends Material>(material: M, {right}: Reading) =>
  getFull(billTable(material), {
    right,
    more({mainBean, details}, books) {
      addGoods(material, details, books)
      addWarehouses(material, billTable(material), mainBean, books)
    },
  }) as unknown as FullOf<Bills<M>, New, MaterialRow>

/** A new one is asked for before anybody knows what is bought. */
function addWarehouses(material: Material, table: 'fabricPurBill' | 'fabricPurOrder', bill: Row, books: Books) {
  if (material === 'fabric' && !bill.id) bill.usualInvs = usualWarehouses(books, table)
}

/** With what of each line has come, and what is still open. */
export const fullOrder = <M extends Material>(material: M, {right}: Reading) =>
  getFull(orderTable(material), {
    right,
    more({mainBean, details}, books) {
      addGoods(material, details, books)
      addWarehouses(material, orderTable(material), mainBean, books)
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
  }) as unknown as FullOf<Orders<M>, Received & New, MaterialRow & {receiptNum: number; diffNum: number}>
