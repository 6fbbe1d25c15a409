import {ServerBillType} from '@/core/enums'
import {qualities} from '../../fixed/goods'
import type {Place} from '../../ledger/allotment'
import {sinceMended} from '../../ledger/storedSteps'
import {follow} from '../../ledger/waitingBundles'
import type {Books} from '../../store/books'
import {sql} from '../../store/db'
import {code, json, money, pieces, price, qty, ref, text} from '../../store/fields'
import {bill} from '../../store/kind'
import {amountOf, sum} from '../../store/num'
import {Refusal} from '../../store/refusal'
import {outsourcers} from '../material/buyers'
import {garmentCell} from '../material/cell'
import {refuseSameCards} from './receivedCards'
import {checkWork, factory, keepStates, workFields} from './work'

const [qualified, defective, scrap] = [1, 2, 3]

/** What comes back from whoever did a process, by quality. He is paid for what is qualified. */
export const processReceiveBill = bill({
  title: '委外接收',
  type: ServerBillType.BILL_TYPE_PROCESS_RECEIVE_BILL,
  prefix: 'WS',
  fields: {
    ...workFields,
    processVuzavadId: ref('processor', {need: '加工厂/工人', search: true, once: true, retired: true}),
    price: price({need: '单价', seenBy: outsourcers}),
    /** The distribution cards that were scanned for it: a card comes back from each process once. */
    cards: text({once: true}),
    /** How many flawed pieces were found in which of them: the others go on. */
    cardFlaws: json<Record<string, number>>({once: true}),
    totalQualifiedNum: qty({computed: true}),
    totalDefectNum: qty({computed: true}),
    totalScrapNum: qty({computed: true}),
    totalSum: money({computed: true, seenBy: outsourcers}),
  },
  lines: {
    details: {
      ...garmentCell(),
      qualityFlag: code(qualities, {need: '品质'}),
      num: pieces({amount: '接收数量'}),
    },
  },
  // All lines have the bill's price.
  ignores: ['seen', 'instead', 'price', 'productId', 'skuId'],
})

processReceiveBill.rules = {
  work(bill, {details}, books, old) {
    checkWork(books, bill, details, ServerBillType.BILL_TYPE_PROCESS_RECEIVE_BILL, old)
    if (!old) {
      refuseNeverSent(books, bill)
      refuseSameCards(books.db, bill, details)
    }
    const total = (quality: number) => sum(details.map(line => (line.qualityFlag === quality ? line.num : 0)))
    bill.totalQualifiedNum = total(qualified)
    bill.totalDefectNum = total(defective)
    bill.totalScrapNum = total(scrap)
    bill.totalNum = sum(details.map(line => line.num))
    // Rounded once: what he is owed doesn't depend on how many cards the pieces came with.
    bill.totalSum = amountOf(bill.totalQualifiedNum, bill.price)
  },
  post: ({id, producePlanId, processId, processVuzavadId, processorTypeId, totalSum}, {details}) => ({
    progress: details.map(({spec1Id, spec2Id, qualityFlag, num}) => ({
      forBill: producePlanId,
      step: 'received',
      part: processId,
      spec1: spec1Id,
      spec2: spec2Id,
      holder: processVuzavadId,
      quality: qualityFlag as 1 | 2 | 3,
      num,
    })),
    // A worker of the house gets wages.
    money:
      processorTypeId === factory ? [{account: 'traded', owner: processVuzavadId, forBill: id, cents: totalSum}] : [],
  }),
  after(bill, _lines, books) {
    keepStates(books, bill)
    follow(books.db, bill.producePlanId, {since: sinceMended(books.db, bill)})
  },
}

function refuseNeverSent({db}: Books, {producePlanId, processId, processVuzavadId}: Place) {
  const sent = db.get(sql`select 1 from processOutBill where producePlanId = ${producePlanId}
    and processId = ${processId} and processVuzavadId = ${processVuzavadId} and flag > 0`)
  if (!sent) throw new Refusal('这道工序没有外发给该加工厂/工人，请先外发')
}
