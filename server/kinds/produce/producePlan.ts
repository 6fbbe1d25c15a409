import {DictCodes, ServerBillType} from '@/core/enums'
import {states} from '../../fixed/states'
import {systemDict} from '../../fixed/systemDicts'
import type {Books} from '../../store/books'
import {sql} from '../../store/db'
import {code, day, files, json, price, ref, text} from '../../store/fields'
import {bill} from '../../store/kind'
import {newId} from '../../store/write'
import {parameterValue} from '../basedata/parameter'
import {employers} from '../material/buyers'
import {accessoryUsage, fabricUsage} from '../material/usageFields'
import {planState} from './planState'

const urgencies = Object.fromEntries(
  systemDict(DictCodes.UrgentType).map(({codeValue, codeName}) => [codeValue, codeName]),
)

/** An order to make one style. In what quantities, its production records say. */
export const producePlan = bill({
  title: '生产计划',
  type: ServerBillType.BILL_TYPE_PRODUCE_PLAN,
  prefix: 'SC',
  fields: {
    productId: ref('style', {need: '款号', search: true, once: true}),
    clientId: ref('client', {title: '客户', search: true}),
    plannedDeliveryDate: day({need: '交货日期', order: true}),
    urgencyFlag: code(urgencies, {title: '紧急程度'}),
    produceMethod: code({1: '外发', 2: '自产'}, {title: '生产类型'}),
    inputType: code({1: '按量生产', 2: '按料生产'}, {title: '下单方式'}),
    /** That of the style goes on, though it was disabled since. */
    processesFlowId: ref('processFlow', {title: '工序流程', retired: true}),
    /** For one garment, as the style had it when the plan was made. */
    processPrice: price({title: '加工价', seenBy: employers}),
    outCroppingBillNo: text({title: '裁床单号', search: true}),
    attachmentDocId: files(),
    remark: text(),
    /** By which accessories were last issued. */
    accessoriesTakenStrategy: code({0: '未选择', 1: '按下单数', 2: '按裁/织片'}, {computed: true}),
    /** Of a plan made from the fabric at hand: what there was, and how many of each size to one of another. */
    inputFabrics: json<object[]>(),
    sizeRates: json<object[]>(),
    /** Grams by size, of knitwear. */
    spec2FabricWeightMapping: json<Record<string, unknown>>({computed: true, hidden: true}),
  },
  lines: {
    /** The plan's own, as the style had them when it was made: what is changed there later changes no plan. */
    processes: {processId: ref('process', {computed: true})},
    fabrics: {...fabricUsage, fabricId: ref('fabric', {need: '面料', retired: true})},
    accessories: {...accessoryUsage, accessoriesId: ref('accessories', {need: '辅料', retired: true})},
  },
  flags: states.producePlanFlag,
})

producePlan.rules = {
  work(plan, lines, books, old) {
    const style = books.find('style', plan.productId)
    if (!old) {
      // Where a style has one plan only, nothing shows plans that wait to be made effective.
      const isOnePlan = parameterValue(books, 'produce_plan_replenish_mode') === '1'
      plan.flag = isOnePlan ? planState.producing : planState.notEffective
      plan.processesFlowId ??= style.processesFlowId
      plan.processPrice ??= style.processPrice
      plan.spec2FabricWeightMapping = style.spec2FabricWeightMapping
      // Each once: bundles and all that was sent out go by the process, and would come to its first place again.
      const processes = new Set(processesOf(books, plan.processesFlowId, style))
      lines.processes = [...processes].map(processId => ({
        id: newId(books.db),
        billId: plan.id,
        processId,
      }))
      const copied = {billId: plan.id}
      lines.fabrics = books.lines('style', 'fabrics', style.id).map(line => ({...line, ...copied, id: newId(books.db)}))
      lines.accessories = books
        .lines('style', 'accessories', style.id)
        .map(line => ({...line, ...copied, id: newId(books.db)}))
    }
    plan.produceMethod ??= 1
    plan.inputType ??= 1
  },
}

type Planned = {id: number; processesFlowId: number | null}

/** The style's own list when the plan follows the style's flow. */
function processesOf(books: Books, flowId: number | null, style: Planned): (number | null)[] {
  if (!flowId) return []
  if (flowId === style.processesFlowId) return books.lines('style', 'processes', style.id).map(line => line.processId)
  return books.db
    .all(sql`select processId from processFlow_details where billId = ${flowId} order by showOrder, id`)
    .map(line => line.processId)
}
