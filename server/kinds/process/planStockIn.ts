import {ServerBillType} from '@/core/enums'
import {qualities, warehouses} from '../../fixed/goods'
import {code, pieces, qty, ref, text, time} from '../../store/fields'
import {bill} from '../../store/kind'
import {sum} from '../../store/num'
import {momentOf} from '../../time'
import {garments} from '../inventory/goods'
import {garmentCell} from '../material/cell'
import {planFor} from '../produce/planState'
import {usualWarehouse} from '../purchase/goods'
import {stockInLimits} from './stockInLimits'

const [qualified, defective, scrap] = [1, 2, 3]

/** Finished garments of a plan come into stock, by quality. */
export const planStockIn = bill({
  title: '生产入库',
  type: ServerBillType.BILL_TYPE_PRODUCE_PLAN_INV_BILL,
  prefix: 'SR',
  fields: {
    producePlanId: ref('producePlan', {need: '生产计划', search: true, once: true}),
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
  start: books => ({invId: usualWarehouse(books, 'planStockIn', warehouses[garments].typeId)}),
  work(bill, {details}, books, old) {
    const {productId} = planFor(books, bill.producePlanId, ServerBillType.BILL_TYPE_PRODUCE_PLAN_INV_BILL)
    for (const line of details) line.productId = productId
    bill.recorderId ??= books.who.userId
    // A day alone is meant; what is shown is the moment.
    const day = bill.purTime?.slice(0, 10)
    if (day && day !== old?.purTime?.slice(0, 10)) bill.billTime = momentOf(day)
    bill.purTime = bill.billTime
    const total = (quality: number) => sum(details.map(line => (line.qualityFlag === quality ? line.num : 0)))
    bill.totalQualifiedNum = total(qualified)
    bill.totalDefectNum = total(defective)
    bill.totalScrapNum = total(scrap)
  },
  post({producePlanId}, {details}, books) {
    const limitOf = stockInLimits(books, producePlanId)
    const moves = details.map(line => {
      const {productId, spec1Id, spec2Id, invId, qualityFlag, num} = line
      const goods = {spec1: spec1Id, spec2: spec2Id, quality: qualityFlag as 1 | 2 | 3, num}
      return {
        stock: {...goods, matType: 3 as const, matId: productId ?? 0, holder: invId},
        progress: {...goods, forBill: producePlanId, step: 'stockedIn' as const, ...limitOf(line)},
      }
    })
    return {stock: moves.map(move => move.stock), progress: moves.map(move => move.progress)}
  },
}
