/*
 * Books finished garments into a warehouse, either bought from a supplier or taken in against an
 * awaited bill. `relBillId` decides between the two. `work` lets `takeIn` fill in what follows
 * from the awaited bill and then works out totals and dates; `post` turns the result into moves of
 * stock, money and progress. `after` writes the new receipt state back to the awaited bill, whose
 * `ver` the next `takeIn` compares with the one it was sent.
 */
import {ServerBillType} from '@/core/enums'
import {warehouses} from '../../fixed/goods'
import {stockedIn, stockInState} from '../../ledger/awaiting'
import type {ProgressMove} from '../../ledger/post'
import type {Books} from '../../store/books'
import type {Row} from '../../store/db'
import {code, day, int, money, pieces, price, qty, ref, text} from '../../store/fields'
import {bill, type ListsOf, type RecordOf} from '../../store/kind'
import {amountOf, sum} from '../../store/num'
import {Refusal} from '../../store/refusal'
import {momentOf, today} from '../../time'
import {garmentCell} from '../material/cell'
import {stockInLimits} from '../process/stockInLimits'
import {usualWarehouse} from '../purchase/goods'
import {garments, skuOf} from './goods'

const [direct, forOrder] = [0, 2]
const isAwaited = ({relBillId}: Row) => !!relBillId
const {typeId} = warehouses[garments]

/** Finished garments of a supplier come into stock, or those that were awaited from somebody who makes them. */
export const garmentPurBill = bill({
  title: '成衣采购入库',
  type: ServerBillType.BILL_TYPE_MAT_PRODUCT_PUR_BILL,
  moves: {[garments]: [ServerBillType.BILL_TYPE_MAT_PRODUCT_PUR_BILL]},
  prefix: 'CG',
  isFinal: ({relBillId}) => !!relBillId,
  // The colour and size say which line of it.
  ignores: ['relBillDetId'],
  fields: {
    providerId: ref('provider', {title: '供应商', search: true}),
    invId: ref('inventory', {title: '仓库', of: typeId}),
    recorderId: ref('staff', {title: '入库人', search: true}),
    purTime: day({title: '入库日期', order: true}),
    remark: text({search: true}),
    srcType: code({[direct]: '直接入库', [forOrder]: '按待入库单'}, {title: '来源', once: true}),
    relBillId: ref('outsourceProduceBill', {title: '待入库单', once: true}),
    relBillVer: int({once: true}),
    totalNum: qty({computed: true, order: true}),
    totalSum: money({computed: true, order: true}),
  },
  lines: {
    details: {
      productId: ref('style', {need: '款号', specs: ['spec1Id', 'spec2Id'], retired: isAwaited, search: true}),
      ...garmentCell(),
      num: pieces({amount: '入库数量'}),
      price: price({title: '单价'}),
      total: money({computed: true}),
    },
  },
})

garmentPurBill.rules = {
  start: books => ({invId: usualWarehouse(books, 'garmentPurBill', typeId)}),
  work(bill, {details}, books, old) {
    // Derived on each save, so a `srcType` that was sent has no effect.
    bill.srcType = bill.relBillId ? forOrder : direct
    // This comes before the check of the warehouse and the totals, since it may fill in `invId`
    // and clears `providerId`, on which both depend.
    if (bill.relBillId) takeIn(bill, details, books)
    else if (!bill.providerId) throw new Refusal('请选择供应商')
    if (!bill.invId) throw new Refusal(bill.relBillId ? '还没有成品仓，请先新增一个成品仓库' : '请选择仓库')
    // Without a supplier each line comes to 0 even if a price was entered, so `totalSum` is 0 too.
    for (const line of details) line.total = bill.providerId ? amountOf(line.num, line.price) : 0
    bill.totalNum = sum(details.map(line => line.num))
    bill.totalSum = sum(details.map(line => line.total))
    bill.purTime ??= old?.purTime ?? today()
    // An edit that keeps the day leaves `billTime` as it was; a new bill has no `old` and gets its
    // time here.
    if (bill.purTime !== old?.purTime) bill.billTime = momentOf(bill.purTime)
  },
  post: ({id, invId, providerId, relBillId, totalSum}, {details}, books) => ({
    stock: details.map(line => ({
      ...skuOf({matType: garments}, {...line, matId: line.productId}),
      holder: invId ?? 0,
      num: line.num,
    })),
    money: providerId ? [{account: 'traded', owner: providerId, forBill: id, cents: totalSum}] : [],
    progress: relBillId ? stockedInOf(relBillId, details, books) : [],
  }),
  // Whoever still sees what was awaited can't bring the same garments in once more.
  after({relBillId}, _lines, books) {
    if (!relBillId) return
    const lines = books.lines('outsourceProduceBill', 'details', relBillId)
    // Worked out from the awaited bill's own lines and what is stocked in for it, not from the
    // lines of this bill alone, because it may arrive in several parts.
    const receiptFlag = stockInState(lines, stockedIn(books.db, [relBillId]).get(relBillId))
    books.touch(relBillId, {receiptFlag})
  },
}

type Bill = RecordOf<'garmentPurBill'>
type Line = ListsOf<'garmentPurBill'>['details'][number]

/** What was awaited is made for a plan too: nobody stocks the same garments in there once more. */
function stockedInOf(relBillId: number, lines: Line[], books: Books): ProgressMove[] {
  const {producePlanId: planId} = books.find('outsourceProduceBill', relBillId)
  const limitOf = stockInLimits(books, planId, true)
  return lines.flatMap(line => {
    const goods = {step: 'stockedIn', spec1: line.spec1Id, spec2: line.spec2Id, quality: 1, num: line.num} as const
    // Each line counts twice: 20 pieces make a move of 20 for the awaited bill and another of 20
    // for its plan. Only the plan's move carries the limit.
    return [
      {...goods, forBill: relBillId},
      {...goods, forBill: planId, ...limitOf(line)},
    ]
  })
}

/** What was awaited comes from nobody who is owed for it, and into the usual warehouse unless another is named. */
function takeIn(bill: Bill, lines: Line[], books: Books) {
  const awaited = books.find('outsourceProduceBill', bill.relBillId ?? 0)
  // Compared before anything is filled in, so that an older view of the awaited bill is refused.
  if (awaited.ver !== bill.relBillVer) throw new Refusal('数据已被修改，请刷新后再试', 'stale')
  bill.providerId = null
  bill.invId ??= usualWarehouse(books, 'garmentPurBill', typeId) ?? null
  const {productId} = books.find('producePlan', awaited.producePlanId)
  const cells = books.lines('outsourceProduceBill', 'details', awaited.id)
  for (const line of lines) {
    // The style comes from the plan and replaces whatever the line was sent with.
    line.productId = productId
    // Colour and size must match on the same line: where red S and blue M are awaited, red M is
    // refused.
    if (!cells.some(cell => cell.spec1Id === line.spec1Id && cell.spec2Id === line.spec2Id))
      throw new Refusal('待入库单里没有这个颜色和尺码')
  }
}
