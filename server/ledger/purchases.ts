import type {Material} from '../fixed/goods'
import type {Books} from '../store/books'
import {anyOf, type Db, name, type Sql, sql} from '../store/db'

/** What has come of each line of these orders, in the purchase unit. */
export const receivedOf = (db: Db, orderIds: number[]): Map<number, number> =>
  new Map(
    db
      .all(sql`select part, num from progress where forBill ${anyOf(orderIds)} and step = 'received' and num <> 0`)
      .map(({part, num}) => [part, num]),
  )

/** 0 nothing received, 1 part, 2 each line in full. One line too many never hides another that is missing. */
export function receiptState(lines: {id: number; num: number}[], received: Map<number, number>): number {
  if (!lines.some(line => received.get(line.id))) return 0
  return lines.every(line => (received.get(line.id) ?? 0) >= line.num) ? 2 : 1
}

/** The keys of the ledgers, of lines that name a material. */
export const skuColumns = {
  fabric: sql`ifnull(colorId, 0) spec1, 0 spec2`,
  accessories: sql`ifnull(spec1Id, 0) spec1, ifnull(spec2Id, 0) spec2`,
}

/** The lines of valid orders on which these materials are still awaited: `num` of them, in the purchase unit. */
export const awaited = ({who}: Books, material: Material, matIds: number[]): Sql => sql`
  (select orders.id, orders.invId, orders.producePlanId, ${name(`${material}Id`)} matId, ${skuColumns[material]},
    line.num - ifnull(progress.num, 0) num
  from ${name(`${material}PurOrder_details`)} line join ${name(`${material}PurOrder`)} orders on orders.id = line.billId
    left join progress on forBill = orders.id and step = 'received' and part = line.id
  where ${name(`${material}Id`)} ${anyOf(matIds)} and orders.flag > 0 and receiptFlag in (0, 1)
    and +orders.factoryId = ${who.factoryId} and line.num > ifnull(progress.num, 0))`

type BoughtForPlan = {
  planId: number | null
  matId: number
  spec1: number
  spec2: number
  /** In the stock unit, and in the purchase unit. */
  received: number
  awaited: number
}

/** What came of some materials for these plans, and what is still to come for whomever, by plan and SKU. */
export const boughtForPlans = (books: Books, material: Material, matIds: number[], planIds: number[]) =>
  books.db.all<BoughtForPlan>(sql`
    select planId, matId, spec1, spec2, sum(received) received, sum(awaited) awaited from (
      select producePlanId planId, ${name(`${material}Id`)} matId, ${skuColumns[material]}, line.num received, 0 awaited
      from ${name(`${material}PurBill`)} bill join ${name(`${material}PurBill_details`)} line on line.billId = bill.id
      where producePlanId ${anyOf(planIds)} and flag > 0 and +${name(`${material}Id`)} ${anyOf(matIds)}
      union all select producePlanId, matId, spec1, spec2, 0, num from ${awaited(books, material, matIds)})
    group by planId, matId, spec1, spec2`)

/** Why a unit stays as it is. */
export const unitIsOrdered = (billNo: string) =>
  `采购单${billNo}还没有收完，改后数量会按另一个单位计算。请先入库或终结它`

/** By SKU, what valid orders for a plan ask for. In the purchase unit. */
export const orderedFor = (db: Db, material: Material, planId: number) =>
  db.all<{matId: number; spec1: number; spec2: number; num: number}>(sql`
    select ${name(`${material}Id`)} matId, ifnull(spec1, 0) spec1, ifnull(spec2, 0) spec2, sum(num) num
    from (select line.*, ${skuColumns[material]} from ${name(`${material}PurOrder_details`)} line
      join ${name(`${material}PurOrder`)} orders on orders.id = billId where producePlanId = ${planId} and flag > 0)
    group by 1, 2, 3`)

const titles = {fabric: '面料采购', accessories: '辅料采购'}

/** Valid orders of which something is still to come, until a day. */
export const dueOrders =
  (material: Material) =>
  (factoryId: number, until: string): Sql =>
    sql`
    select ${titles[material]} bizTypeName, billNo, deliveryDate day, totalNum from ${name(`${material}PurOrder`)}
    where factoryId = ${factoryId} and flag > 0 and receiptFlag in (0, 1) and deliveryDate <= ${until}`
