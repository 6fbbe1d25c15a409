import type {Books} from '../store/books'
import {anyOf, type Db, join, type Sql, sql} from '../store/db'

/**
 * Lines of valid sales orders: `num` ordered, `sendNum` delivered, `restNum` still open. One too many hides no other. Of
 * what a client sends back all are below 0.
 */
export const salesLines = ({who}: Books, where: Sql[]): Sql => sql`
  (select line.id, line.billId orderId, orders.billNo orderNo, orders.billTime, deliverFlag, clientId, productId, spec1Id, spec2Id,
    price, line.num, ifnull(sent.num, 0) sendNum,
    iif(line.num > 0, max(line.num - ifnull(sent.num, 0), 0), min(line.num - ifnull(sent.num, 0), 0)) restNum
  from salesOrder orders join salesOrder_details line on line.billId = orders.id
    left join progress sent on sent.forBill = orders.id and sent.step = 'delivered' and sent.part = line.id
  where orders.factoryId = ${who.factoryId} and orders.flag > 0 and ${join([sql`true`, ...where], ' and ')})`

export type Kept = {productId: number; spec1Id: number; spec2Id: number; sent: number; back: number; came: number}

/**
 * What a client has got of these styles, by colour and size, what all his valid returns name, and what of that has come.
 * Which order it was sold by is nobody's concern.
 */
export const keptBy = (books: Books, clientId: number, styleIds: Iterable<number>): Kept[] =>
  books.db.all<Kept>(sql`select productId, spec1Id, spec2Id, sum(max(sendNum, 0)) sent, -sum(min(num, 0)) back,
      -sum(min(sendNum, 0)) came
    from ${salesLines(books, [sql`clientId = ${clientId}`, sql`productId ${anyOf(styleIds)}`])}
    group by productId, spec1Id, spec2Id`)

/** What was delivered of each line of these orders. */
export const deliveredOf = (db: Db, orderIds: Iterable<number>): Map<number, number> =>
  new Map(
    db
      .all(sql`select part, num from progress where forBill ${anyOf(orderIds)} and step = 'delivered' and num <> 0`)
      .map(({part, num}) => [part, num]),
  )

/** 0 nothing delivered, 1 part, 2 each line in full. */
export function deliverState(lines: {id: number; num: number}[], delivered: Map<number, number>): number {
  if (!lines.some(line => delivered.get(line.id))) return 0
  return lines.every(({id, num}) => (delivered.get(id) ?? 0) * Math.sign(num) >= Math.abs(num)) ? 2 : 1
}

/**
 * The last delivery of an order, or what took one back. Whoever fills in a delivery sends back what he saw: it is no
 * version of the order itself, since money that comes in meanwhile changes nothing about the goods.
 */
export const lastDelivery = (orderId: Sql): Sql =>
  sql`(select ifnull(max(id), 0) from progress_move where forBill = ${orderId})`

/** Valid orders of which something is still to be delivered or to come back, until a day. */
export const dueSales = (factoryId: number, until: string): Sql => sql`
  select iif(totalNum < 0, '客户退货', '客户订单') bizTypeName, billNo, plannedDeliveryDate day, abs(totalNum) totalNum
  from salesOrder
  where factoryId = ${factoryId} and flag > 0 and deliverFlag in (0, 1) and plannedDeliveryDate <= ${until}`
