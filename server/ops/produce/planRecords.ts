import {permissionMap} from '@/core/permissionMap'
import {type Rest, takeDemands} from '../../kinds/produce/orderDemand'
import {keepOrders, lastSeq} from '../../kinds/produce/planRecord'
import {planState} from '../../kinds/produce/planState'
import {anyFunction, noRows, type Operations} from '../../request/operation'
import type {Books} from '../../store/books'
import {telling} from '../../store/captions'
import type {Row} from '../../store/db'
import {Refusal} from '../../store/refusal'
import type {Sent} from '../../store/sent'
import {getFull, list} from '../common'

const {productorder, shoporder} = permissionMap.workbench.order
const {replenish} = permissionMap.homePage.produce

/** What is ordered of each colour and size, and the clients' orders that this makes. */
export function saveRecord(sent: Sent, books: Books, mainBean: Row, cells: Sent[]) {
  const details = cells.map(({fields: {id, spec1Id, spec2Id, num}}) => ({id: mainBean.id && id, spec1Id, spec2Id, num}))
  const before = mainBean.id ? books.lines('planRecord', 'details', Number(mainBean.id)) : []
  const saved = books.save('planRecord', {mainBean, details})
  const {productId} = books.find('producePlan', books.find('planRecord', saved.id).planId)
  takeDemands(books, sent.ids('orderDemandIds'), {recordId: saved.id, productId, before, rest: restOf(sent, books)})
  return saved
}

/** An older app couldn't ask: nothing that a client has ordered is lost there. */
function restOf(sent: Sent, books: Books): Rest {
  if (sent.has('restWaits')) return sent.is('restWaits') ? 'waits' : 'dropped'
  return books.sure ? 'asks' : 'waits'
}

/** Whoever sees the plan as it was before doesn't end it, nor make it void, without having looked again. */
const tellPlan = (books: Books, recordId: number) => books.touch(books.find('planRecord', recordId).planId)

/** Nothing is proposed where a plan gets more: two people who enter the same order would have it made twice. */
function refuseUnseen(header: Sent, books: Books) {
  if (header.id('id') || !header.has('seen') || header.int('seen') >= lastSeq(books, header.id('planId'))) return
  throw new Refusal('刚刚有人给这张计划补了单，请核对后再保存', 'stale')
}

function addEditable<R extends Row>(records: R[], books: Books) {
  const plans = books.referred('producePlan', records, 'planId')
  return telling(records, ({flag, planId}) => ({
    editable: flag > 0 && plans.get(planId)?.flag !== planState.finished ? 1 : 0,
  }))
}

export const planRecordOperations = {
  'qz-fact-erp-produce-plan-record-replenishPlan': {
    right: sent =>
      sent.part('mainBean').id('id') ? replenish : [replenish, productorder.add, shoporder.transformPlan],
    run(sent, books) {
      const header = sent.part('mainBean')
      refuseUnseen(header, books)
      const saved = saveRecord(sent, books, {...header.fields, seen: undefined}, sent.list('details'))
      tellPlan(books, saved.id)
      return saved
    },
  },
  'qz-fact-erp-produce-plan-record-listByPlan': list('planRecord', {
    right: anyFunction,
    others: noRows,
    more: addEditable,
  }),
  'qz-fact-erp-produce-plan-record-getFull': getFull('planRecord', {
    right: anyFunction,
    more: ({mainBean}, books) => ({mainBean: addEditable([mainBean], books)[0]}),
  }),
  'qz-fact-erp-produce-plan-record-delete': {
    right: [replenish, productorder.invaild],
    run(sent, books) {
      const {id} = books.setFlag('planRecord', sent.id('id'), -1, sent.fields.ver)
      books.change('planRecord', id, {isWithdrawn: 1})
      keepOrders(books, books.find('planRecord', id).planId)
      tellPlan(books, id)
    },
  },
} satisfies Operations
