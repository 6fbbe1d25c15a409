/*
 * Books pieces that leave for a client against lines of his sales orders and, with numbers below
 * 0, pieces he returns. A line brings its order line, a number and the last move seen; `work`
 * checks these and copies goods and price from the order. `post` turns the completed lines into
 * stock and progress moves. `after` reads the booked sums again to set the state of each order, so
 * it counts on the moves being there already.
 */
import {ServerBillType} from '@/core/enums'
import {permissionMap} from '@/core/permissionMap'
import {qualified, warehouses} from '../../fixed/goods'
import {deliveredOf, deliverState, keptBy} from '../../ledger/deliveries'
import type {Books} from '../../store/books'
import {anyOf, join, name, type Row, sql} from '../../store/db'
import {int, lineRef, pieces, price, qty, ref, text} from '../../store/fields'
import {bill, type ListsOf, type RecordOf} from '../../store/kind'
import {nameOfAny} from '../../store/names'
import {fromInt, sum} from '../../store/num'
import {Refusal} from '../../store/refusal'
import {update} from '../../store/write'
import {salesOrder} from './salesOrder'

/** Garments leave for a client, or come back from him. What and at which price, his orders say. */
export const salesDeliver = bill({
  title: '发货单',
  type: ServerBillType.BILL_TYPE_SALES_DELIVER_BILL,
  moves: {3: [ServerBillType.BILL_TYPE_SALES_DELIVER_BILL]},
  takenBy: [permissionMap.workbench.deliver.deliver],
  prefix: 'FH',
  isFinal: true,
  fields: {
    clientId: ref('client', {need: '客户', search: true, retired: true}),
    invId: ref('inventory', {need: '发货仓库', of: warehouses[3].typeId, retired: true}),
    remark: text({search: true}),
    totalNum: qty({computed: true, order: true, signed: true}),
  },
  lines: {
    details: {
      salesOrderDetId: lineRef(salesOrder, 'details', {title: '订单明细'}),
      salesOrderId: ref('salesOrder', {computed: true}),
      /** The order's last delivery that was seen. */
      salesOrderVer: int(),
      productId: ref('style', {computed: true, search: true}),
      spec1Id: ref('dict', {computed: true}),
      spec2Id: ref('dict', {computed: true}),
      price: price({computed: true}),
      num: pieces({amount: '发货数量', signed: true}),
    },
  },
})

type Line = ListsOf<'salesDeliver'>['details'][number]

salesDeliver.rules = {
  work(bill, {details}, books) {
    const lines = new Map(orderLinesOf(details, books).map(line => [line.id, line]))
    const orders = books.referred('salesOrder', [...lines.values()], 'billId')
    for (const line of details) {
      const ordered = lines.get(line.salesOrderDetId ?? 0)
      const order = orders.get(ordered?.billId ?? 0)
      if (!ordered || order?.clientId !== bill.clientId) throw new Refusal('只能发这个客户订单里的货品')
      const {productId, spec1Id, spec2Id, price} = ordered
      // Signs must agree: against 10 ordered, -2 and 0 are both refused, and against -4 only a
      // number below 0 passes.
      if (Math.sign(line.num) !== Math.sign(ordered.num))
        throw new Refusal(ordered.num > 0 ? '发货数量应大于0，退货请另开退货订单' : '退货数量应小于0')
      // Whatever the request held in these fields is overwritten. `post` and `after` rely on the
      // `salesOrderId` set here.
      Object.assign(line, {salesOrderId: order.id, productId, spec1Id, spec2Id, price: price ?? 0})
    }
    // Only now does each line have the `salesOrderId` by which its later moves are looked up.
    refuseOldView(details, books)
    bill.totalNum = sum(details.map(line => line.num))
  },
  // Stock gets the opposite sign, progress the same one: delivering 10 books -10 in stock and 10
  // as delivered, a return of -4 books 4 into stock and -4 as delivered.
  post({invId: holder}, {details}, books) {
    const ordered = new Map(orderLinesOf(details, books).map(line => [line.id, line.num]))
    return {
      stock: details.map(({productId, spec1Id: spec1, spec2Id: spec2, num}) => ({
        matType: 3,
        matId: productId ?? 0,
        spec1,
        spec2,
        holder,
        num: -num,
      })),
      progress: details.map(({salesOrderId, salesOrderDetId: part, num}) => ({
        forBill: salesOrderId ?? 0,
        step: 'delivered',
        part,
        num,
        upTo: ordered.get(part ?? 0),
        isBack: num < 0,
      })),
    }
  },
  // The order keeps its version: a receipt that is being entered at the desk has nothing to do with the goods.
  after(bill, {details}, books) {
    // The state depends on all lines of an order, not just those delivered here: with 10 and 5
    // ordered, sending the 10 gives 1, and 2 follows once the 5 have gone too.
    const {db} = books
    if (bill.flag < 0) refuseSentBack(bill, details, books)
    for (const id of new Set(details.map(line => line.salesOrderId ?? 0))) {
      const lines = db.all<{id: number; num: number}>(sql`select id, num from salesOrder_details where billId = ${id}`)
      update(db, 'salesOrder', {id, deliverFlag: deliverState(lines, deliveredOf(db, [id]))})
    }
  },
}

/**
 * Of ten that were delivered four came back: without the ten there would be four too many in stock. But where the four are
 * no longer there and nothing has left since, their return waits for this delivery to be made void.
 */
function refuseSentBack({id, clientId}: RecordOf<'salesDeliver'>, details: Line[], books: Books) {
  const leaving = details.filter(line => line.num > 0)
  const goods = ['productId', 'spec1Id', 'spec2Id'] as const
  for (const cell of keptBy(books, clientId, new Set(leaving.map(line => line.productId ?? 0)))) {
    const lines = leaving.filter(line => goods.every(field => line[field] === cell[field]))
    // The sums are without this delivery by now, so adding `own` gives what was before. Ten sent
    // and four returned: left is -4, before it was 6, so the check goes on. Where it was below 0
    // already, this bill isn't the cause; that also passes over colours and sizes it doesn't
    // contain, whose `own` is 0.
    const [left, own] = [cell.sent - cell.back, sum(lines.map(line => line.num))]
    if (left >= 0 || left + own < 0) continue
    // Adds up all warehouses. Grouping by bill first keeps a bill whose moves cancel out from
    // counting as the last one by which goods left.
    const {there, last} = books.db.get(sql`select sum(num) there, max(iif(num < 0, billId, 0)) last from
      (select billId, sum(num) num from stock_move where matId = ${cell.productId} and spec1 = ${cell.spec1Id}
        and spec2 = ${cell.spec2Id} and quality = ${qualified} group by billId)`) as Row
    // `there - own` is the stock before the ten were put back. With 4 there and 4 returned it goes
    // on to refuse; with 1 there, and no later bill that took any out, voiding may proceed.
    if (there - own < cell.came && last < id) continue
    // Finds a row for certain: `left` is below 0 only if a valid return names these goods.
    const {billNo} =
      books.db.get(sql`select billNo from salesOrder_details line join salesOrder on salesOrder.id = billId
      where clientId = ${clientId} and flag > 0 and num < 0 and ${join(
        goods.map(field => sql`${name(field)} = ${cell[field]}`),
        ' and ',
      )} order by line.id desc limit 1`) as Row
    const named = goods.map(field => nameOfAny(books.db, cell[field])).join(' ')
    throw new Refusal(`${named} 客户已退回${fromInt(cell.back, 4)}，请先作废退货单${billNo}`, 'done')
  }
}

/**
 * An unknown id simply yields no row, which `work` refuses. The client isn't looked at here
 * either.
 */
const orderLinesOf = (details: Line[], {db}: Books) => {
  const ids = anyOf(details.map(line => line.salesOrderDetId))
  return db.all<ListsOf<'salesOrder'>['details'][number]>(sql`select * from salesOrder_details where id ${ids}`)
}

/** Two people who deliver the same pieces each saw them open: the second one is told. What was taken back stops nobody. */
function refuseOldView(details: Line[], {db}: Books) {
  // Only moves of the same order line after the one seen count, as a net sum: 3 delivered
  // meanwhile and taken back again make 0.
  for (const {salesOrderId, salesOrderDetId, salesOrderVer, num} of details) {
    const since = db.get(sql`select ifnull(sum(num), 0) num from progress_move
      where forBill = ${salesOrderId} and part = ${salesOrderDetId} and id > ${salesOrderVer}`)?.num
    // Equal signs mean somebody moved pieces the same way: 3 since and 5 now give 15, refused; -3
    // since gives -15, accepted. Null needs its own test, since comparing ids with it matches no
    // move and the sum would be 0.
    if (salesOrderVer === null || since * num > 0) throw new Refusal('未发数量刚刚有变动，请刷新后再试', 'stale')
  }
}
