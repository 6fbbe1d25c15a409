import {DictCodes, ServerBillType} from '@/core/enums'
import {planProgress} from '../../ledger/planProgress'
import {anyOf, sql} from '../../store/db'
import {code, pieces, qty, ref, text} from '../../store/fields'
import {bill} from '../../store/kind'
import {fromInt, sum} from '../../store/num'
import {Refusal} from '../../store/refusal'
import {parameterValue} from '../basedata/parameter'
import {planState} from '../produce/producePlan'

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
    for (const line of details) {
      const plan = books.find('producePlan', line.producePlanId)
      if (plan.flag !== planState.producing) throw new Refusal(`生产计划${plan.billNo}不在生产中，不能入库`)
      line.productId = plan.productId
    }
    const total = (quality: number) => sum(details.map(line => (line.qualityFlag === quality ? line.num : 0)))
    bill.totalQualifiedNum = total(qualified)
    bill.totalDefectNum = total(defective)
    bill.totalScrapNum = total(scrap)
  },
  post: (_bill, {details}) => ({
    stock: details.map(({productId, spec1Id, spec2Id, invId, qualityFlag, num}) => ({
      matType: 3,
      matId: productId ?? 0,
      spec1: spec1Id,
      spec2: spec2Id,
      holder: invId,
      quality: qualityFlag as 1 | 2 | 3,
      num,
    })),
  }),
  after({flag}, {details}, books) {
    if (flag < 0) return
    const plans = anyOf(details.map(line => line.producePlanId))
    const over = books.db.get(sql`select num, delivered from ${planProgress(plans)} where delivered > num order by num`)
    if (over?.num === 0) throw new Refusal('生产计划里没有这个颜色和尺码')
    if (over && parameterValue(books, 'process_plan_can_inv_by_unlimited') !== '1')
      throw new Refusal(`入库数量比待入数量多${fromInt(over.delivered - over.num, 4)}`)
  },
}
