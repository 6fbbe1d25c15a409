import {permissionMap} from '@/core/permissionMap'
import {states} from '../../fixed/states'
import {planState} from '../../kinds/produce/planState'
import {cellsOf, planTotals} from '../../ledger/planProgress'
import {anyFunction, noRows, type Operations, type Right, type SignedIn} from '../../operation'
import type {Sent} from '../../sent'
import type {Books} from '../../store/books'
import {addPictures} from '../../store/captions'
import {anyOf, type Row, sql} from '../../store/db'
import {rangeOf} from '../../store/list'
import {fromInt} from '../../store/num'
import {Refusal} from '../../store/refusal'
import {infoOf} from '../../store/tables'
import {refuseIfReferred} from '../../store/write'
import {list} from '../common'
import {saveRecord} from './planRecords'

const {productorder, shoporder} = permissionMap.workbench.order
const {produce} = permissionMap.homePage

/** What `partBit` and `extendPartBit` ask for, added up. */
const part = {plan: 1, products: 2, fabrics: 4, accessories: 8, progress: 16}

/** What the header doesn't hold itself: the style, and how far the plan has come. */
function addFacts(plans: Row[], books: Books) {
  const styles = books.referred('style', plans, 'productId')
  const totals = planTotals(books.db, plans)
  for (const plan of plans) {
    const style = styles.get(plan.productId)
    const {ordered = 0, stockedIn = 0, rest = 0} = totals.get(plan.id) ?? {}
    const deliveryFlag = stockedIn ? (rest ? 1 : 2) : 0
    Object.assign(plan, {
      planNo: plan.billNo,
      planTime: plan.billTime,
      processesFlowId: plan.processesFlowId ?? 0,
      matProductCode: style?.code,
      matProductName: style?.name,
      productImgIds: style?.imgIds ?? '',
      plannedNum: fromInt(ordered, 4),
      deliveryNum: fromInt(stockedIn, 4),
      deliveryDiffNum: fromInt(rest, 4),
      deliveryFlag,
    })
    if (!plan.qzCaption) continue
    plan.qzCaption.deliveryFlag = states.receiptFlag[deliveryFlag]
    if (plan.productImgIds) addPictures(plan, 'productImgIds', books.who)
  }
}

/** Once a plan is in production, its processes in their order: from there each is sent out. */
function addProcesses(plans: Row[], {db}: Books) {
  const begun = plans.filter(plan => plan.flag === planState.producing || plan.flag === planState.finished)
  const lines = db.all(sql`select billId, process.id processId, process.name processName
    from producePlan_processes line join process on process.id = line.processId
    where billId ${anyOf(begun.map(plan => plan.id))} order by line.id`)
  const byPlan = Map.groupBy(lines, line => line.billId)
  for (const plan of plans)
    plan.processProgress = (byPlan.get(plan.id) ?? []).map(({processId, processName}) => ({
      processId,
      processName,
      outNum: 0,
      actualNum: 0,
    }))
}

function getFull(sent: Sent, books: Books) {
  const bits = sent.int('partBit')
  const {id} = books.find('producePlan', sent.id('id'))
  const {mainBean} = books.get('producePlan', id, sent)
  const answer: Row = {}
  if (bits & part.plan) {
    addFacts([mainBean], books)
    answer.producePlan = mainBean
  }
  if (bits & part.products)
    answer.products = cellsOf(books.db, id).map(({ordered, stockedIn, ...cell}) => ({
      ...cell,
      num: fromInt(ordered, 4),
      deliveryNum: fromInt(stockedIn, 4),
    }))
  if (bits & part.fabrics) answer.fabrics = []
  if (bits & part.accessories) answer.accessories = []
  return answer
}

/** A new plan, and its first production record. */
function saveFull(sent: Sent, books: Books) {
  const {inputFabrics, sizeRates} = sent.fields
  const header = {...sent.part('producePlan').fields, id: undefined, inputFabrics, sizeRates}
  const saved = books.save('producePlan', {mainBean: header})
  const {clientId, remark} = header as Row
  saveRecord(sent, books, {planId: saved.id, clientId, remark}, sent.list('products'))
  return saved
}

/** Five fields of the header; those that are not sent were emptied. */
function modify(sent: Sent, books: Books) {
  const {id, ver, flag} = books.find('producePlan', sent.id('id'))
  if (flag === planState.finished) throw new Refusal('生产计划已结束，不能修改')
  if (!sent.has('plannedDeliveryDate')) throw new Refusal('请填写交货日期')
  const {plannedDeliveryDate, clientId, remark, outCroppingBillNo, attachmentDocId} = sent.fields
  const changes = {
    plannedDeliveryDate,
    clientId: clientId ?? null,
    remark: remark ?? null,
    outCroppingBillNo: outCroppingBillNo ?? null,
    attachmentDocId: attachmentDocId ?? null,
  }
  return books.save('producePlan', {mainBean: {...changes, id, ver: sent.fields.ver ?? ver}}, {keepsAll: true})
}

const planStates: Record<number, string> = states.producePlanFlag

/** One step of a plan's life; refused from any other state than the one before it. */
const step = (from: number, to: number, right: Right | Right[]): SignedIn => ({
  right,
  run(sent, books) {
    const plan = books.find('producePlan', sent.id('id'))
    if (plan.flag !== from) throw new Refusal(`生产计划${planStates[plan.flag]}，请刷新后再试`)
    if (to < from) refuseIfReferred(books.db, infoOf('producePlan'), plan.id)
    books.setFlag('producePlan', plan.id, to, sent.fields.ver)
  },
})

export const planOperations = {
  'qz-fact-erp-produce-plan-findBill': list('producePlan', {
    right: anyFunction,
    others: noRows,
    also: ['planTimeGte', 'planTimeLte', 'extendPartBit'],
    where: sent => rangeOf(sent, 'planTime', sql`billTime`),
    more(plans, books, sent) {
      addFacts(plans, books)
      if (sent.int('extendPartBit') & part.progress) addProcesses(plans, books)
    },
  }),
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
    right: [productorder.add, shoporder.transformPlan],
    run(sent, {db, who}) {
      const plan = db.get(sql`select id from producePlan where factoryId = ${who.factoryId}
        and productId = ${sent.id('matProductId')} and flag in (0, 1) order by id desc`)
      return plan ? {lastProducePlanId: plan.id} : {}
    },
  },
} satisfies Operations
