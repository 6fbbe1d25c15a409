import {DictCodes, ServerBillType} from '@/core/enums'
import {cloth} from '../../fixed/goods'
import {states} from '../../fixed/states'
import {systemDict} from '../../fixed/systemDicts'
import {cellsOf} from '../../ledger/planProgress'
import type {Raise} from '../../ledger/raises'
import {showBundles} from '../../ledger/waitingBundles'
import type {Books} from '../../store/books'
import {sql} from '../../store/db'
import {code, day, files, ids, int, json, price, ref, text, time} from '../../store/fields'
import {bill, type RecordOf} from '../../store/kind'
import {Refusal} from '../../store/refusal'
import {newId} from '../../store/write'
import {now} from '../../time'
import {parameterValue} from '../basedata/parameter'
import {employers} from '../material/buyers'
import {accessoryUsage, fabricUsage, usedBetween} from '../material/usageFields'
import {refuseDisabledClient} from './orderDemand'
import {keepOrders} from './planRecord'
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
    /** See `refuseDisabledClient`. */
    clientId: ref('client', {title: '客户', search: true, retired: true}),
    /** Those of its production records. */
    recordClientIds: ids('client', {title: '下单客户', search: true, computed: true}),
    /** Where a style has one plan only, orders are added to it for good: without a day there is none to be late for. */
    plannedDeliveryDate: day({title: '交货日期', order: true}),
    urgencyFlag: code(urgencies, {title: '紧急程度'}),
    produceMethod: code({1: '外发', 2: '自产'}, {title: '生产类型'}),
    inputType: code({1: '按量生产', 2: '按料生产'}, {title: '下单方式'}),
    /** From which its processes came, if from one: nothing goes by it. A style keeps one that was disabled since. */
    processesFlowId: ref('processFlow', {title: '工序流程', retired: true}),
    /** For one garment, as the style had it when the plan was made. */
    processPrice: price({title: '加工价', seenBy: employers}),
    outCroppingBillNo: text({title: '裁床单号', search: true}),
    attachmentDocId: files(),
    remark: text(),
    /** When last something was ordered with it: by this it is found where a style has one plan for good. */
    orderedTime: time({computed: true, hidden: true, order: true}),
    /** When it went into production: from then on there is a cut sheet of it. */
    effectiveTime: time({computed: true}),
    /** By which accessories were last issued. */
    accessoriesTakenStrategy: code({0: '未选择', 1: '按下单数', 2: '按裁/织片'}, {computed: true}),
    /** Of a plan made from the fabric at hand: what there was, and how many of each size to one of another. */
    inputFabrics: json<object[]>(),
    sizeRates: json<object[]>(),
    /** Grams by size, of knitwear. */
    spec2FabricWeightMapping: json<Record<string, unknown>>({computed: true, hidden: true}),
    /** What its usages are of, as the style said when they were copied; 0 while there are none. */
    productionType: int({computed: true, hidden: true}),
    /** How much was ordered in all, and since when at least so much: see `raisedTo`. */
    raises: json<Raise[]>({computed: true, hidden: true}),
  },
  lines: {
    /** The plan's own, as the style had them when it was made: what is changed there later changes no plan. */
    processes: {processId: ref('process', {computed: true})},
    fabrics: {...fabricUsage, ...usedBetween, fabricId: ref('fabric', {need: '面料', retired: true})},
    accessories: {
      ...accessoryUsage,
      ...usedBetween,
      accessoriesId: ref('accessories', {need: '辅料', retired: true}),
    },
  },
  flags: states.producePlanFlag,
})

producePlan.rules = {
  work(plan, lines, books, old) {
    const style = books.find('style', plan.productId)
    const isOnePlan = parameterValue(books, 'produce_plan_replenish_mode') === '1'
    if (!plan.plannedDeliveryDate && !old && !isOnePlan) throw new Refusal('请填写交货日期')
    if (plan.clientId !== old?.clientId) refuseDisabledClient(books, plan.clientId, style.id)
    if (!old) {
      // Nothing shows plans that wait to be made effective then.
      plan.flag = isOnePlan ? planState.producing : planState.notEffective
      if (isOnePlan) plan.effectiveTime = plan.billTime ?? now()
      plan.spec2FabricWeightMapping = style.spec2FabricWeightMapping
      const copied = {billId: plan.id, cameAt: 0, wentAt: 0}
      lines.fabrics = books.lines('style', 'fabrics', style.id).map(line => ({...line, ...copied, id: newId(books.db)}))
      if (lines.fabrics.length) plan.productionType = style.productionType || cloth
      lines.accessories = books
        .lines('style', 'accessories', style.id)
        .map(line => ({...line, ...copied, id: newId(books.db)}))
    }
    // Not in the midst of it: what has come in went through none.
    const isBegun = () => cellsOf(books.db, plan.id).some(cell => cell.stockedIn)
    if (!lines.processes.length && !isBegun()) lines.processes = takeProcesses(books, plan, style)
    plan.produceMethod ??= 1
    plan.inputType ??= 1
  },
  after({id, clientId}, _lines, books) {
    // It may have got its processes only now.
    showBundles(books.db, id)
    // The first record is the plan as it was made. What makes a client's own order stays his.
    const others = books
      .where('planRecord', {planId: id, followsPlan: 1})
      .filter(record => record.clientId !== clientId)
    for (const record of others)
      if (record.recordSeq === 1 || !books.where('orderDemand', {recordId: record.id, flag: 1})[0])
        books.change('planRecord', record.id, {clientId})
    if (others.length) keepOrders(books, id)
  },
}

type Plan = RecordOf<'producePlan'>
type Style = RecordOf<'style'>

/** The style's, with its price for them, as long as the plan has none. */
function takeProcesses(books: Books, plan: Plan, style: Style) {
  plan.processesFlowId ??= style.processesFlowId
  plan.processPrice ||= style.processPrice
  // Each once: bundles and all that was sent out go by the process, and would come to its first place again.
  const processes = [...new Set(processesOf(books, plan.processesFlowId, style))]
  const [first] = processes
  // What was cut before begins there.
  if (first)
    for (const bundle of books.where('bundle', {producePlanId: plan.id, currentProcessId: null}))
      books.change('bundle', bundle.id, {currentProcessId: first})
  return processes.map(processId => ({id: newId(books.db), billId: plan.id, processId}))
}

/** Those of the style, also when they were chosen one by one, unless another flow was chosen for the plan. */
function processesOf(books: Books, flowId: number | null, style: Style): (number | null)[] {
  if (!flowId || flowId === style.processesFlowId)
    return books.lines('style', 'processes', style.id).map(line => line.processId)
  return books.db
    .all(sql`select processId from processFlow_details step join process on process.id = processId
      where billId = ${flowId} and process.flag = 1 order by showOrder, step.id`)
    .map(line => line.processId)
}
