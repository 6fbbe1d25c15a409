import {ServerBillType} from '@/core/enums'
import {keepPlace} from '../../ledger/raises'
import {follow} from '../../ledger/waitingBundles'
import type {Books} from '../../store/books'
import {sql} from '../../store/db'
import {idsIn, int, pieces, qty, ref, text} from '../../store/fields'
import {record} from '../../store/kind'
import {sum} from '../../store/num'
import {Refusal} from '../../store/refusal'
import {update} from '../../store/write'
import {garmentCell} from '../material/cell'
import {freeDemands, refuseDisabledClient} from './orderDemand'
import {copyUsages} from './planCopies'
import {planState} from './planState'

/** What a plan asks for was ordered in one or several of these. */
export const planRecord = record({
  title: '下单记录',
  type: ServerBillType.BILL_TYPE_PRODUCE_PLAN,
  voids: true,
  needsVer: true,
  caption: 'recordSeq',
  fields: {
    planId: ref('producePlan', {need: '生产计划', once: true, partOf: true}),
    /** See `refuseDisabledClient`; a plan's own client may also order again. */
    clientId: ref('client', {title: '客户', once: true, retired: true}),
    remark: text(),
    /** Counts up in its plan. */
    recordSeq: int({computed: true}),
    totalNum: qty({computed: true}),
    /** Ordered for whoever the plan is for: its client changes with that. */
    followsPlan: int({computed: true, hidden: true}),
    /** Made void by itself, and not with its plan: what it has ordered isn't the plan's any more. */
    isWithdrawn: int({computed: true, hidden: true}),
  },
  lines: {
    details: {
      ...garmentCell({key: true}),
      num: pieces({amount: '下单数量'}),
    },
  },
})

planRecord.rules = {
  work(record, {details}, books, old) {
    const plan = books.find('producePlan', record.planId)
    if (plan.flag === planState.finished) throw new Refusal(`生产计划${plan.billNo}已结束，不能再下单`, 'closed')
    const style = books.find('style', plan.productId)
    const [colors, sizes] = [new Set(idsIn(style.spec1Ids)), new Set(idsIn(style.spec2Ids))]
    if (details.some(({spec1Id, spec2Id}) => !colors.has(spec1Id) || !sizes.has(spec2Id)))
      throw new Refusal(`款号${style.label}没有这个颜色和尺码`)
    if (!old) {
      record.recordSeq = lastSeq(books, plan.id) + 1
      if (record.recordSeq === 1) record.createdDate = plan.billTime
      record.followsPlan = record.recordSeq === 1 || record.clientId === plan.clientId ? 1 : 0
      if (record.clientId !== plan.clientId) refuseDisabledClient(books, record.clientId, plan.productId)
    }
    record.totalNum = sum(details.map(line => line.num))
    copyUsages(books, plan, details)
  },
  post: ({planId}, {details}) => ({
    progress: details.map(({spec1Id, spec2Id, num}) => ({
      forBill: planId,
      step: 'ordered',
      spec1: spec1Id,
      spec2: spec2Id,
      num,
    })),
  }),
  after({id, flag, planId}, _lines, books) {
    if (flag < 0) freeDemands(books, id)
    else keepOrders(books, planId)
    keepPlace(books.db, planId)
    follow(books.db, planId, {since: id})
  },
}

/** For whom a plan is made, and when they last ordered. Its header is as it was: nobody has to see it anew for that. */
export function keepOrders({db}: Books, planId: number) {
  const orders = db.get(sql`select group_concat(distinct nullif(clientId, 0)) clients, max(createdDate) last
    from planRecord where planId = ${planId} and isWithdrawn is not 1`)
  update(db, 'producePlan', {id: planId, recordClientIds: orders?.clients ?? '', orderedTime: orders?.last ?? ''})
}

/** Of the last one, also of a void one. */
export const lastSeq = ({db}: Books, planId: number): number =>
  db.get(sql`select ifnull(max(recordSeq), 0) seq from planRecord where planId = ${planId}`)?.seq
