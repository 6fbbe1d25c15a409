import {permissionMap} from '@/core/permissionMap'
import {markNames, marksIn} from '../../figures/materialMarks'
import {fabricsStatistics, type Needs, needsOf} from '../../figures/needs'
import {countedBy} from '../../figures/proposals'
import {type StyleInfo, styleInfo} from '../../figures/styleInfo'
import {states} from '../../fixed/states'
import {parameterValue} from '../../kinds/basedata/parameter'
import {proposedStockIn, stockInProposal} from '../../kinds/process/stockInLimits'
import {lastSeq} from '../../kinds/produce/planRecord'
import {planState} from '../../kinds/produce/planState'
import {cellsOf, type PlanCell} from '../../ledger/planProgress'
import {anyFunction, noRows, type Operations, type Right, type SignedIn} from '../../request/operation'
import type {Books} from '../../store/books'
import {type Row, sql} from '../../store/db'
import type {Answered} from '../../store/kind'
import {among, rangeOf} from '../../store/list'
import {fromInt} from '../../store/num'
import {seenOf} from '../../store/proposed'
import {Refusal} from '../../store/refusal'
import {Sent} from '../../store/sent'
import {infoOf} from '../../store/tables'
import {refuseIfReferred} from '../../store/write'
import {now} from '../../time'
import {list} from '../common'
import {addFacts, addProcesses, hasRings} from './planFacts'
import {saveRecord} from './planRecords'

const {productorder, shoporder} = permissionMap.workbench.order
const {produce} = permissionMap.homePage

/** What `partBit` and `extendPartBit` ask for, added up. */
const part = {plan: 1, products: 2, fabrics: 4, accessories: 8, progress: 16, statistics: 64}

type Header = Answered<'producePlan'> &
  ReturnType<typeof addFacts>[number] & {
    processProgress?: ReturnType<typeof addProcesses>[number]['processProgress']
    recordSeq: number
  }
/** As much of it as was asked for. */
type FullPlan = Needs & {
  producePlan?: Header
  simpleProductInfo?: StyleInfo
  products?: ReturnType<typeof cellsAsked>['products']
  /** After which garments come into stock. */
  lastProcess?: string
  productsSeen?: string
  fabricsStatistics?: ReturnType<typeof fabricsStatistics>
}

/** What of each colour and size is ordered, and what of it could come into stock now. */
function cellsAsked(books: Books, planId: number, cells: PlanCell[]) {
  const {lastProcess, proposed} = stockInProposal(books, planId, cells)
  const products = cells.map(({id, spec1Id, spec2Id, ordered, stockedIn}, i) => ({
    id,
    spec1Id,
    spec2Id,
    num: fromInt(ordered, 4),
    deliveryNum: fromInt(stockedIn, 4),
    stockInNum: fromInt(proposed[i]?.open ?? 0, 4),
    finishedNum: fromInt(proposed[i]?.finished ?? 0, 4),
    defectNum: fromInt(proposed[i]?.defective ?? 0, 4),
    scrapNum: fromInt(proposed[i]?.scrap ?? 0, 4),
  }))
  return {products, lastProcess, productsSeen: seenOf(proposedStockIn(books, planId))}
}

function getFull(sent: Sent, books: Books) {
  const bits = sent.int('partBit')
  const plan = books.find('producePlan', sent.id('id'))
  const answer: FullPlan = {}
  if (bits & part.plan) {
    const [header = {}] = books.answer('producePlan', [{...plan}], sent)
    addFacts([header], books)
    if (bits & part.progress) addProcesses([header], books)
    // Whoever adds to the plan says up to which record he has seen it.
    answer.producePlan = {...header, recordSeq: lastSeq(books, plan.id)} as Header
  }
  if (bits & part.products) {
    const cells = cellsOf(books.db, plan.id)
    answer.simpleProductInfo = styleInfo(books, plan.productId, cells)
    Object.assign(answer, cellsAsked(books, plan.id, cells))
  }
  if (bits & part.fabrics) Object.assign(answer, needsOf(books, 'fabric', plan))
  if (bits & part.accessories) Object.assign(answer, needsOf(books, 'accessories', plan, countedBy(sent)))
  if (bits & part.statistics) answer.fabricsStatistics = fabricsStatistics(books, plan)
  return answer
}

/** Gives way to a new plan: whoever made it has corrected it before he knew that it was saved. */
function withdraw(sent: Sent, books: Books) {
  const plan = books.find('producePlan', sent.id('id'))
  const records = books.where('planRecord', {planId: plan.id})
  const isUntouched = records.length === 1 && [plan, ...records].every(({ver}) => ver === 1)
  if (plan.createdBy !== books.who.userId || !isUntouched)
    throw new Refusal(`网络中断前提交的计划${plan.billNo}已保存，并且有人处理过，请到那张计划单上修改`, 'stale')
  books.setFlag('producePlan', plan.id, -1)
}

/** The plan to which further orders for a style are added. */
const openPlanOf = ({db, who}: Books, styleId: number): number =>
  db.get(sql`select ifnull(max(id), 0) id from producePlan
    where factoryId = ${who.factoryId} and productId = ${styleId} and flag in (0, 1)`)?.id

/** Where a style has one plan only, somebody else may have made it since the form was opened. */
function refuseSecond(plan: Sent, books: Books) {
  const isOnePlan = parameterValue(books, 'produce_plan_replenish_mode') === '1'
  if (isOnePlan && plan.has('seen') && plan.int('seen') !== openPlanOf(books, plan.id('productId')))
    throw new Refusal('刚刚有人给这个款号下了计划单，请到那张计划单上补单', 'stale')
}

/** A new plan, and its first production record. */
function saveFull(sent: Sent, books: Books) {
  const {inputFabrics, sizeRates} = sent.fields
  const plan = sent.part('producePlan')
  if (plan.has('id')) withdraw(plan, books)
  refuseSecond(plan, books)
  const header = {...plan.fields, id: undefined, ver: undefined, seen: undefined, inputFabrics, sizeRates}
  const saved = books.save('producePlan', {mainBean: header})
  const {clientId, remark} = header as Row
  saveRecord(sent, books, {planId: saved.id, clientId, remark}, sent.list('products'))
  return saved
}

/** Five fields of the header. Of one that comes later older apps say nothing: it has no `null` here. */
function modify(sent: Sent, books: Books) {
  const {id, ver, flag} = books.find('producePlan', sent.id('id'))
  if (flag === planState.finished) throw new Refusal('生产计划已结束，不能修改', 'closed')
  if (!sent.has('plannedDeliveryDate')) throw new Refusal('请填写交货日期')
  const {plannedDeliveryDate, clientId = null, remark = null} = sent.fields
  const {outCroppingBillNo = null, attachmentDocId = null} = sent.fields
  const changes = {plannedDeliveryDate, clientId, remark, outCroppingBillNo, attachmentDocId}
  return books.save('producePlan', {mainBean: {...changes, id, ver: sent.fields.ver ?? ver}}, {keepsAll: true})
}

const unfinished = sql`flag in (${planState.notEffective}, ${planState.producing})`

const planStates: Record<number, string> = states.producePlanFlag

/** One step of a plan's life; refused from any other state than the one before it. */
const step = (from: number, to: number, right: Right | Right[]) =>
  ({
    right,
    run(sent, books) {
      const plan = books.find('producePlan', sent.id('id'))
      if (plan.flag !== from) throw new Refusal(`生产计划${planStates[plan.flag]}，请刷新后再试`, 'stale')
      if (to < from) refuseIfReferred(books.db, infoOf('producePlan'), plan.id)
      books.setFlag('producePlan', plan.id, to, sent.fields.ver)
      if (to === planState.producing) books.change('producePlan', plan.id, {effectiveTime: now()})
    },
  }) satisfies SignedIn

const isAsked = (sent: Sent, mark: string) => sent.has(mark) || sent.has(`${mark}s`)

const plans = list('producePlan', {
  right: anyFunction,
  others: noRows,
  also: ['planTimeGte', 'planTimeLte', 'extendPartBit', ...markNames],
  where: (sent, books) => [
    ...rangeOf(sent, 'planTime', sql`billTime`, unfinished),
    ...markNames.flatMap(mark => (isAsked(sent, mark) ? among(sent, mark, marksIn(books)[mark]) : [])),
  ],
  more: (plans, books, sent) =>
    addProcesses(
      addFacts(plans, books),
      books,
      plan => !!(sent.int('extendPartBit') & part.progress) && hasRings(plan),
    ),
})

export const planOperations = {
  'qz-fact-erp-produce-plan-findBill': {
    ...plans,
    /** Where a style has one plan for good, the one that got today's order comes first. */
    run(sent, books) {
      const isByOrder = !sent.has('orderBy') && parameterValue(books, 'produce_plan_replenish_mode') === '1'
      return plans.run(isByOrder ? new Sent({...sent.fields, orderBy: 'orderedTime desc'}) : sent, books)
    },
  } satisfies typeof plans,
  'qz-fact-erp-produce-plan-getFull': {right: anyFunction, run: getFull},
  'qz-fact-erp-produce-plan-saveFull': {right: [productorder.add, shoporder.transformPlan], run: saveFull},
  'qz-fact-erp-produce-plan-modifyProducePlan': {right: [produce.edit, productorder.update], run: modify},
  // The app offers this step by the right to take it back.
  'qz-fact-erp-produce-plan-makeEffective': step(planState.notEffective, planState.producing, [
    productorder.useable,
    productorder.unuseable,
  ]),
  'qz-fact-erp-produce-plan-makeIneffective': step(planState.producing, planState.notEffective, productorder.unuseable),
  'qz-fact-erp-produce-plan-finish': step(planState.producing, planState.finished, [produce.finish, productorder.end]),
  'qz-fact-erp-produce-plan-delete': {
    right: productorder.invaild,
    run(sent, books) {
      books.setFlag('producePlan', sent.id('id'), -1, sent.fields.ver)
    },
  },
  /** The plan that a further order for the style is added to. */
  'qz-fact-erp-produce-plan-getLastValidProducePlanByProductId': {
    right: [produce.replenish, productorder.add, shoporder.transformPlan],
    run(sent, books) {
      const lastProducePlanId = openPlanOf(books, sent.id('matProductId'))
      return lastProducePlanId ? {lastProducePlanId} : {}
    },
  },
} satisfies Operations
