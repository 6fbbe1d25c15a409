/*
 * Builds the handlers that list and open purchase orders and purchase-ins of either material, and
 * adds to the stored records what a reader wants to see. Lists get the style behind the plan and
 * totals by unit; an opened order also gets what has come of each line. Totals pass through
 * linesOf, which keeps the lines of orders apart, so that what was received can be looked up by
 * line id.
 */
import {totalText} from '../../figures/billTotals'
import {addGoods} from '../../figures/materialFacts'
import type {Material} from '../../fixed/goods'
import {billTable, orderTable, usualWarehouses} from '../../kinds/purchase/goods'
import {receivedOf} from '../../ledger/purchases'
import type {SignedIn} from '../../request/operation'
import type {Books} from '../../store/books'
import {namesOf, pictured, telling} from '../../store/captions'
import {anyOf, name, type Row, sql} from '../../store/db'
import {fromInt, sum} from '../../store/num'
import {lineTable} from '../../store/tables'
import {getFull, list} from '../common'

type Reading = Pick<SignedIn, 'right'>

/** The style that a bill's material was bought for, where it was bought for a plan. */
function addStyles<R extends Row>(bills: R[], books: Books) {
  // From bill to plan to style, with one lookup for the whole list at each stage. A bill without a
  // plan ends at key 0, finds no style and gets no extra fields.
  const plans = books.referred('producePlan', bills, 'producePlanId')
  const styles = books.referred('style', [...plans.values()], 'productId')
  return telling(bills, bill => {
    const style = styles.get(plans.get(bill.producePlanId)?.productId ?? 0)
    return {...(style && {productCode: style.label, ...pictured(bill, 'productImgIds', style.imgIds, books.who)})}
  })
}

/** What was ordered or came of each unit in which it was bought. */
function linesOf(table: ReturnType<typeof billTable | typeof orderTable>, bills: Row[], {db}: Books) {
  // A bill with lines of 10 and 5 in one unit gives a single row of 15 under the smaller id. An
  // order with the same lines gives two rows, each with its line's own id.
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
  const told = lines.map(({id, billId, unitId, num}) => ({
    ...{id: Number(id), billId: Number(billId)},
    ...{unit: units.get(unitId) ?? '', num: fromInt(num, 4)},
  }))
  return Map.groupBy(told, ({billId}) => billId)
}

/** Of these bills, by number, how much of what orders ask for, in each unit. */
export function orderTotals(billNos: string[], books: Books): Map<string, string> {
  const orders = (['fabric', 'accessories'] as const).flatMap(material => {
    // In SQLite the unary plus keeps an index on factoryId from being used for this term, which
    // leaves the search to billNo.
    const found: Row[] = books.db.all(sql`select id, billNo from ${name(orderTable(material))}
      where +factoryId = ${books.who.factoryId} and billNo ${anyOf(billNos)}`)
    const lines = linesOf(orderTable(material), found, books)
    return found.map(({id, billNo}) => [billNo, totalText(lines.get(id))] as const)
  })
  // Numbers found among neither material's orders are missing from the map.
  return new Map(orders)
}

export const billList = (material: Material, {right}: Reading) =>
  list(billTable(material), {
    right,
    more(bills, books) {
      const lines = linesOf(billTable(material), bills, books)
      return telling(addStyles(bills, books), ({id}) => ({totalText: totalText(lines.get(id))}))
    },
  })

export const orderList = (material: Material, {right}: Reading) =>
  list(orderTable(material), {
    right,
    open: sql`(flag > 0 and receiptFlag in (0, 1))`,
    more(orders, books) {
      // This adds up the whole order whatever the units, for receiptNum; receiptText below keeps
      // the units apart.
      const received = books.db.all(sql`select forBill, sum(num) num from progress
        where forBill ${anyOf(orders.map(order => order.id))} and step = 'received' group by forBill`)
      const nums = new Map(received.map(row => [row.forBill, row.num]))
      const lines = linesOf(orderTable(material), orders, books)
      // Looked up by order line further down, which works only because linesOf groups orders by
      // line id.
      const came = receivedOf(
        books.db,
        orders.map(order => order.id),
      )
      // For receiptText the received quantity takes the place of the ordered one in the same
      // lines, so a line of which nothing came counts as 0.
      return telling(addStyles(orders, books), ({id, billNo}) => ({
        orderNo: billNo,
        receiptNum: fromInt(nums.get(id) ?? 0, 4),
        totalText: totalText(lines.get(id)),
        receiptText: totalText(lines.get(id)?.map(line => ({...line, num: fromInt(came.get(line.id) ?? 0, 4)}))),
      }))
    },
  })

export const fullBill = (material: Material, {right}: Reading) =>
  getFull(billTable(material), {
    right,
    more: ({mainBean, details}, books) => ({
      mainBean: {...mainBean, usualInvs: warehousesFor(material, billTable(material), mainBean, books)},
      details: addGoods(material, details, books),
    }),
  })

/** A new one is asked for before anybody knows what is bought. */
const warehousesFor = (material: Material, table: 'fabricPurBill' | 'fabricPurOrder', {id}: Row, books: Books) =>
  material === 'fabric' && !id ? usualWarehouses(books, table) : undefined

/** With what of each line has come, and what is still open. */
export const fullOrder = (material: Material, {right}: Reading) =>
  getFull(orderTable(material), {
    right,
    more({mainBean, details}, books) {
      // A new order has no id yet: it has no stored lines, and 0 stands in for its id below.
      const stored = mainBean.id ? books.lines(orderTable(material), 'details', mainBean.id) : []
      const received = receivedOf(books.db, [mainBean.id ?? 0])
      // Stored quantities are on the same scale as the received ones, so the two can be subtracted
      // before fromInt converts the result.
      const nums = new Map(stored.map(line => [line.id, line.num]))
      return {
        mainBean: {
          ...mainBean,
          orderNo: mainBean.billNo,
          receiptNum: fromInt(sum(received.values()), 4),
          usualInvs: warehousesFor(material, orderTable(material), mainBean, books),
        },
        details: telling(addGoods(material, details, books), ({id}) => {
          const got = received.get(id) ?? 0
          // Where 10 were ordered and 12 came, diffNum is 0 and not -2, while receiptNum still
          // says 12.
          return {receiptNum: fromInt(got, 4), diffNum: fromInt(Math.max((nums.get(id) ?? 0) - got, 0), 4)}
        }),
      }
    },
  })
