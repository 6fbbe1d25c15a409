/*
 * Books finished garments into stock and, from the same lines, moves the progress of their plan.
 * `work` completes the bill first: `post` takes the style that it puts on each line. `post` then
 * yields one stock move per line, and progress by colour and size under the limits of
 * `stockInLimits`. `after` has the plan followed again or asks about mended pieces, depending on
 * the bill's flag.
 */
import {cellKey} from '@/core/cell'
import {ServerBillType} from '@/core/enums'
import {qualities, warehouses} from '../../fixed/goods'
import {planOf} from '../../ledger/flow'
import type {ProgressMove} from '../../ledger/post'
import {earlyBy} from '../../ledger/storedSteps'
import {code, pieces, qty, ref, text, time} from '../../store/fields'
import {bill} from '../../store/kind'
import {sum} from '../../store/num'
import {momentOf} from '../../time'
import {garments} from '../inventory/goods'
import {garmentCell} from '../material/cell'
import {followAgain} from '../produce/planCopies'
import {planFor} from '../produce/planState'
import {usualWarehouse} from '../purchase/goods'
import {askAboutMended, isUnlimited, stockInLimits} from './stockInLimits'

const [qualified, defective, scrap] = [1, 2, 3]

/** Finished garments of a plan come into stock, by quality. */
export const planStockIn = bill({
  title: '生产入库',
  type: ServerBillType.BILL_TYPE_PRODUCE_PLAN_INV_BILL,
  moves: {[garments]: [ServerBillType.BILL_TYPE_PRODUCE_PLAN_INV_BILL]},
  prefix: 'SR',
  isFinal: true,
  fields: {
    producePlanId: ref('producePlan', {need: '生产计划', search: true}),
    recorderId: ref('staff', {title: '入库人'}),
    /** Where no line says another. */
    invId: ref('inventory', {title: '仓库'}),
    purTime: time({title: '入库日期'}),
    rem: text({search: true}),
    totalQualifiedNum: qty({computed: true}),
    totalDefectNum: qty({computed: true}),
    totalScrapNum: qty({computed: true}),
  },
  lines: {
    details: {
      productId: ref('style', {title: '款号', retired: true}),
      ...garmentCell(),
      invId: ref('inventory', {need: '仓库'}),
      qualityFlag: code(qualities, {need: '品质'}),
      num: pieces({amount: '入库数量'}),
    },
  },
  ignores: ['seen', 'producePlanId', 'toHFN', 'hfnInvId'],
})

planStockIn.rules = {
  // Only a preset for the form: `post` goes by the warehouse of each line, not by the bill's.
  start: books => ({invId: usualWarehouse(books, 'planStockIn', warehouses[garments].typeId)}),
  work(bill, {details}, books) {
    const {productId} = planFor(books, bill.producePlanId, ServerBillType.BILL_TYPE_PRODUCE_PLAN_INV_BILL)
    for (const line of details) line.productId = productId
    bill.recorderId ??= books.who.userId
    // A day alone is meant; what is shown is the moment.
    const day = bill.purTime?.slice(0, 10)
    if (day) bill.billTime = momentOf(day)
    // Without a day the bill keeps the `billTime` it has; either way both fields end up equal.
    bill.purTime = bill.billTime
    const total = (quality: number) => sum(details.map(line => (line.qualityFlag === quality ? line.num : 0)))
    bill.totalQualifiedNum = total(qualified)
    bill.totalDefectNum = total(defective)
    bill.totalScrapNum = total(scrap)
  },
  post({producePlanId: planId}, {details}, books) {
    const limitOf = stockInLimits(books, planId)
    // Loaded only with the switch on; otherwise `early` is 0 for each cell.
    const plan = isUnlimited(books) ? planOf(books.db, planId) : undefined
    // Grouped because earliness depends on the cell's whole quantity: lines of 6 good and 4
    // defective ask `earlyBy` once about 10.
    const cells = Map.groupBy(details, ({spec1Id, spec2Id}) => cellKey(spec1Id, spec2Id))
    const progress = [...cells.values()].flatMap((lines): ProgressMove[] => {
      const {spec1Id = 0, spec2Id = 0} = lines[0] ?? {}
      const cell = {forBill: planId, spec1: spec1Id, spec2: spec2Id}
      // Throws if the plan has nothing ordered in this cell. The limit counts what is already in
      // stock: of 100 ordered, with 30 stocked in and room for 20, `upTo` is 50.
      const move = {...cell, ...limitOf({spec1Id, spec2Id}), step: 'stockedIn' as const}
      const early = plan ? earlyBy(plan.figures({spec1Id, spec2Id}), sum(lines.map(({num}) => num))) : 0
      return [
        ...lines.map(({num, qualityFlag}) => ({...move, num, quality: qualityFlag as Quality})),
        {...cell, step: 'early', num: early},
      ]
    })
    const stock = details.map(({productId, spec1Id, spec2Id, invId, qualityFlag, num}) => ({
      ...{matType: garments, matId: productId ?? 0, spec1: spec1Id, spec2: spec2Id, holder: invId, num},
      quality: qualityFlag as Quality,
    }))
    return {stock, progress}
  },
  after({flag, producePlanId}, {details}, books) {
    if (flag < 0) followAgain(books, producePlanId)
    else askAboutMended(books, producePlanId, details)
  },
}

type Quality = 1 | 2 | 3
