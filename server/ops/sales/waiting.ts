import {permissionMap} from '@/core/permissionMap'
import {type Cell, styleInfo} from '../../figures/styleInfo'
import {lastDelivery, salesLines} from '../../ledger/deliveries'
import {byStyle} from '../../ledger/planProgress'
import {stockAt} from '../../ledger/stockFigures'
import {noRows, type Operations, type SignedIn} from '../../request/operation'
import type {Books} from '../../store/books'
import {join, type Row, type Sql, sql} from '../../store/db'
import {among, besideDays, rangeOf} from '../../store/list'
import {under} from '../../store/names'
import {fromInt} from '../../store/num'
import {idOf, pictures, qty, report} from '../../store/report'
import type {Sent} from '../../store/sent'

const {deliver} = permissionMap.workbench.deliver

const nums = {
  num: qty`sum(max(num, 0))`,
  sendNum: qty`sum(max(sendNum, 0))`,
  restNum: qty`sum(max(restNum, 0))`,
  /** What clients still have to send back. */
  backNum: qty`-sum(min(restNum, 0))`,
}
const isOpen = sql`having sum(restNum <> 0) > 0`
/** By the last order, also of those entered within one second. */
const newestFirst = sql`max(billTime) desc, max(orderId) desc`

/** The days stand above the lists of what waits, and hold: older orders are told of. The order's state is in its index. */
const byDay = {
  ranges: {orderTime: sql`billTime`},
  open: sql`deliverFlag in (0, 1) and restNum <> 0`,
  daysInSight: 'orderTime',
}

/** The lines of valid orders, on request of one client or style. */
const linesOf = (sent: Sent, books: Books, more: Sql[] = []) =>
  salesLines(books, [...among(sent, 'clientId', sql`clientId`), ...among(sent, 'productId', sql`productId`), ...more])

/** Most orders were delivered long ago: only who or what has an open one is looked at line by line. */
const hasOpen = (column: Sql, {who}: Books) => sql`${column} in
  (select ${column} from salesOrder orders join salesOrder_details line on line.billId = orders.id
  where orders.factoryId = ${who.factoryId} and flag > 0 and deliverFlag in (0, 1))`

/** Whatever is still open in any way, with all that was ordered and delivered of it in the range. */
const styles = <Id extends string, Img extends string>(names: {id: Id; imgIds: Img}) =>
  ({
    right: deliver,
    others: noRows,
    run: (sent, books) =>
      report(books, sent, {
        columns: {
          ...under(names.id, sql`productId`),
          matProductCode: sql`ifnull(code, '')`,
          matProductName: sql`name`,
          ...under(names.imgIds, pictures`ifnull(imgIds, '')`),
          ...nums,
        },
        from: sql`${linesOf(sent, books, [hasOpen(sql`productId`, books)])} join style on style.id = productId`,
        ...byDay,
        search: [idOf('style')`productId`],
        group: sql`productId ${isOpen}`,
        order: newestFirst,
      }),
  }) satisfies SignedIn

const clients = <Id extends string, Name extends string>(names: {id: Id; name: Name}) =>
  ({
    right: deliver,
    others: noRows,
    run: (sent, books) =>
      report(books, sent, {
        columns: {...under(names.id, sql`clientId`), ...under(names.name, sql`client.name`), ...nums},
        from: sql`${linesOf(sent, books, [hasOpen(sql`clientId`, books)])} join client on client.id = clientId`,
        ...byDay,
        search: [idOf('client')`clientId`],
        group: sql`clientId ${isOpen}`,
        order: newestFirst,
      }),
  }) satisfies SignedIn

/** What a client still gets of a style, order by order, beside what is there of it. */
function openOrders(sent: Sent, books: Books) {
  const [productId, holder] = [sent.id('productId'), sent.id('invId')]
  const own = linesOf(sent, books)
  const ofClient = sql`clientId = ${sent.id('clientId')}`
  const inDays = join([ofClient, ...rangeOf(sent, 'orderTime', sql`billTime`)], ' and ')
  const lines = books.db.all<Cell & Row>(sql`select cell.*, ${lastDelivery(sql`orderId`)} orderVer
    from ${own} cell join style on style.id = productId
    where ${inDays} and restNum <> 0 order by cell.billTime, orderId, ${byStyle}`)
  const specs = books.referred(
    'dict',
    [...lines.map(line => ({id: line.spec1Id})), ...lines.map(line => ({id: line.spec2Id}))],
    'id',
  )
  const nameOf = (id: number) => specs.get(id)?.codeName ?? ''
  const lineOf = ({id, orderVer, spec1Id, spec2Id, ...line}: Row) => ({
    id,
    orderVer,
    spec1Id,
    spec2Id,
    qzCaption: {spec1Id: nameOf(spec1Id), spec2Id: nameOf(spec2Id)},
    price: fromInt(line.price ?? 0, 4),
    num: fromInt(line.num, 4),
    sendNum: fromInt(line.sendNum, 4),
    restNum: fromInt(line.restNum, 4),
    invNum: fromInt(stockAt(books, {matId: productId, spec1: spec1Id, spec2: spec2Id, holder}), 4),
  })
  const orders = [...Map.groupBy(lines, line => line.orderId)].map(([salesOrderId, own]) => ({
    salesOrderId,
    orderNo: own[0]?.orderNo,
    details: own.map(lineOf),
  }))
  const {open, ranges} = byDay
  const days = {day: ranges.orderTime, from: own, where: [ofClient, open], open}
  return {
    simpleProductInfo: styleInfo(books, productId, lines),
    orders,
    ...besideDays(books.db, sent, 'orderTime', days),
  }
}

export const waitingOperations = {
  'qz-fact-erp-trade-sales-order-det-listWaitDeliverBySpu': styles({id: 'productId', imgIds: 'productImgIds'}),
  'qz-fact-erp-trade-sales-order-det-listSpuByClient': styles({id: 'matProductId', imgIds: 'matProductImgIds'}),
  'qz-fact-erp-trade-sales-order-det-listWaitDeliverByClient': clients({id: 'clientId', name: 'clientName'}),
  'qz-fact-erp-trade-sales-order-det-listClientBySpu': clients({id: 'id', name: 'name'}),
  'qz-fact-erp-trade-sales-order-det-waitDeliverDetailByClientAndSpu': {right: deliver, run: openOrders},
} satisfies Operations
