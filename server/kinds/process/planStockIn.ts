import {DictCodes, ServerBillType} from '@/core/enums'
import {planProgress} from '../../ledger/planProgress'
import type {Books} from '../../store/books'
import {anyOf, type Row, sql} from '../../store/db'
import {code, pieces, qty, ref, text} from '../../store/fields'
import {bill} from '../../store/kind'
import {sum} from '../../store/num'
import {Refusal} from '../../store/refusal'
import {parameterValue} from '../basedata/parameter'
import {planFor} from '../produce/planState'

const [qualified, defective, scrap] = [1, 2, 3] as const

/** Finished garments of plans come into stock, by quality. */
export const planStockIn = bill({
  title: '生产入库',
  type: ServerBillType.BILL_TYPE_PRODUCE_PLAN_INV_BILL,
  prefix: 'SR',
  fields: {
    producePlanId: ref('producePlan', {title: '生产计划', search: true}),
    recorderId: ref('staff', {title: '入库人'}),
    rem: text({search: true}),
    totalQualifiedNum: qty({computed: true}),
    totalDefectNum: qty({computed: true}),
    totalScrapNum: qty({computed: true}),
  },
  lines: {
    details: {
      producePlanId: ref('producePlan', {need: '生产计划'}),
      productId: ref('style', {title: '款号'}),
      spec1Id: ref('dict', {of: DictCodes.Color, need: '颜色'}),
      spec2Id: ref('dict', {of: DictCodes.Size, need: '尺码'}),
      invId: ref('inventory', {need: '仓库'}),
      qualityFlag: code({[qualified]: '合格品', [defective]: '次品', [scrap]: '残品'}, {need: '品质'}),
      num: pieces({amount: '入库数量'}),
    },
  },
})

planStockIn.rules = {
  work(bill, {details}, books) {
    for (const line of details) line.productId = planFor(books, line.producePlanId, planStockIn.type ?? 0).productId
    const total = (quality: number) => sum(details.map(line => (line.qualityFlag === quality ? line.num : 0)))
    bill.totalQualifiedNum = total(qualified)
    bill.totalDefectNum = total(defective)
    bill.totalScrapNum = total(scrap)
  },
  post(_bill, {details}, books) {
    const isUnlimited = parameterValue(books, 'process_plan_can_inv_by_unlimited') === '1'
    const ordered = orderedOf(books, new Set(details.map(line => line.producePlanId)))
    const moves = details.map(({producePlanId, productId, spec1Id, spec2Id, invId, qualityFlag, num}) => {
      const upTo = ordered.get(`${producePlanId}_${spec1Id}_${spec2Id}`)
      if (!upTo) throw new Refusal('生产计划里没有这个颜色和尺码')
      const goods = {spec1: spec1Id, spec2: spec2Id, quality: qualityFlag as 1 | 2 | 3, num}
      return {
        stock: {...goods, matType: 3 as const, matId: productId ?? 0, holder: invId},
        progress: {
          ...goods,
          forBill: producePlanId,
          step: 'stockedIn' as const,
          upTo: isUnlimited ? undefined : upTo,
        },
      }
    })
    return {stock: moves.map(move => move.stock), progress: moves.map(move => move.progress)}
  },
}

/** By plan, colour and size. */
const orderedOf = ({db}: Books, plans: Iterable<number>) =>
  new Map(
    db
      .all<Row>(sql`select * from ${planProgress(anyOf(plans))} where ordered > 0`)
      .map(({planId, spec1Id, spec2Id, ordered}) => [`${planId}_${spec1Id}_${spec2Id}`, ordered as number]),
  )
