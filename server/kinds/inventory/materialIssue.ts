/*
 * Books material out of a warehouse to a processing factory or a member of staff, and back again,
 * and reports the same amounts as progress of the production plan if there is one. The kind of
 * goods and `invInoutType` together choose the bill type, and `invInoutType` also sets the sign of
 * the movements. `work` checks and totals before `post` builds stock and progress; `after` then
 * copies the issuing rule for accessories to the plan.
 */
import {ServerBillType as Bill} from '@/core/enums'
import {permissionMap} from '@/core/permissionMap'
import type {Step} from '../../ledger/post'
import type {Books} from '../../store/books'
import {sql} from '../../store/db'
import {code, qty, ref, text} from '../../store/fields'
import {bill} from '../../store/kind'
import {planFor} from '../produce/planState'
import {usualWarehouse} from '../purchase/goods'
import {accessories, countGoods, fabric, fittingWarehouse, goodsLine, matType, skuOf} from './goods'

const {take, back} = permissionMap.homePage.produce

export const [issued, toppedUp, returned] = [0, 1, 2]
/**
 * Indexed by the three codes above, so the order has to stay the same as theirs.
 */
const steps: Step[] = ['issued', 'toppedUp', 'returned']

type Header = {matType?: number; invInoutType?: number | null}

/**
 * A type that is null or missing is no return, which agrees with the default `issued`.
 */
export const isReturn = ({invInoutType}: Header) => invInoutType === returned

const types = {
  [fabric]: {taken: Bill.BILL_TYPE_FABRIC_TAKEN_BILL, returned: Bill.BILL_TYPE_FABRIC_TAKEN_BILL_REFUND},
  [accessories]: {taken: Bill.BILL_TYPE_ACCESSORIES_TAKEN_BILL, returned: Bill.BILL_TYPE_ACCESSORIES_TAKEN_BILL_REFUND},
}
/**
 * The cast holds for fabric and accessories only: `types` has no entry for garments.
 */
const typeOf = (header: Header) => types[header.matType as 1 | 2][isReturn(header) ? 'returned' : 'taken']

/** Fabric or accessories go to whoever works with them, mostly for a plan; what is left over comes back. */
export const materialIssue = bill({
  title: '领料单',
  type: Bill.BILL_TYPE_FABRIC_TAKEN_BILL,
  moves: {[fabric]: Object.values(types[fabric]), [accessories]: Object.values(types[accessories])},
  takenBy: [permissionMap.workbench.order.pickingout, take, back],
  prefix: 'LL',
  isFinal: true,
  // What the plan says already, and what the header says of all lines.
  ignores: ['seen', 'srcType', 'price', 'numUnit', 'invInoutType'],
  fields: {
    matType,
    invInoutType: code({[issued]: '发料', [toppedUp]: '补料', [returned]: '退料'}, {title: '出库类型'}),
    producePlanId: ref('producePlan', {title: '生产计划', search: true}),
    providerId: ref('processingFactory', {title: '加工厂', search: true, retired: isReturn}),
    invId: ref('inventory', {need: '仓库', of: fittingWarehouse, retired: header => !isReturn(header)}),
    receiverId: ref('staff', {title: '领料人', search: true}),
    accessoriesTakenStrategy: code({0: '未选择', 1: '按下单数', 2: '按裁/织片'}, {title: '领料规则'}),
    remark: text({search: true}),
    totalNum: qty({computed: true, order: true}),
  },
  lines: {details: {...goodsLine, num: qty({amount: '数量'})}},
})

materialIssue.rules = {
  type: typeOf,
  start: (books, sent) => ({
    invId: usualWarehouse(books, 'materialIssue', fittingWarehouse({matType: sent.int('matType')})),
  }),
  work(bill, {details}, books) {
    // Fills in only null or undefined; an `issued` that was sent is 0 and stays.
    bill.invInoutType ??= issued
    if (bill.producePlanId) planFor(books, bill.producePlanId, typeOf(bill))
    countGoods(bill, details, books)
  },
  post(bill, {details}) {
    const {producePlanId: forBill, providerId, invId, invInoutType} = bill
    // Seen from the warehouse. Issuing 5 posts -5 there and 5 with the processing factory, if one
    // is named; a return of 5 posts 5 and -5. The factory's side carries no batch, since only
    // warehouses keep those apart. Progress gets `num` unsigned, as `step` already says that it is
    // a return.
    const sign = isReturn(bill) ? 1 : -1
    const step = steps[invInoutType ?? issued] as Step
    return {
      stock: details.flatMap(line => [
        {...skuOf(bill, line), batchNo: line.batchNo, holder: invId, num: sign * line.num},
        ...(providerId ? [{...skuOf(bill, line), holder: providerId, num: -sign * line.num}] : []),
      ]),
      progress: details.flatMap(({matId: part, spec1Id: spec1, spec2Id: spec2, num}) =>
        forBill ? [{forBill, step, part, spec1, spec2, holder: providerId, num}] : [],
      ),
    }
  },
  // Fabric bills leave the plan's rule alone, and a bill without a plan has nowhere to note it.
  after({producePlanId, matType}, _lines, books) {
    if (producePlanId && matType === accessories) keepStrategy(books, producePlanId)
  },
}

/** By which accessories were last issued for a plan. */
function keepStrategy(books: Books, planId: number) {
  // The highest id wins, and bills where no rule was chosen (0) are passed over. If bill 7 says 1,
  // bill 8 says 0 and bill 9 says 2, the plan gets 2; were the flag of bill 9 no longer above 0,
  // it would get 1.
  const last = books.db.get(sql`select accessoriesTakenStrategy strategy from materialIssue
    where producePlanId = ${planId} and flag > 0 and accessoriesTakenStrategy > 0 order by id desc limit 1`)
  // With no such bill left the plan goes back to 0, and it is written to only if the value
  // differs.
  const accessoriesTakenStrategy = last?.strategy ?? 0
  if (books.find('producePlan', planId).accessoriesTakenStrategy !== accessoriesTakenStrategy)
    books.change('producePlan', planId, {accessoriesTakenStrategy})
}
