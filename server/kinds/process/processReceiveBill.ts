import {ServerBillType} from '@/core/enums'
import {qualities} from '../../fixed/goods'
import type {Books} from '../../store/books'
import {anyOf, sql} from '../../store/db'
import {code, idsIn, money, pieces, price, qty, ref, text} from '../../store/fields'
import {bill} from '../../store/kind'
import {amountOf, sum} from '../../store/num'
import {Refusal, withEach} from '../../store/refusal'
import {employers} from '../material/buyers'
import {garmentCell} from '../material/cell'
import {keepStates, type Place} from './allotment'
import {checkWork, factory, workFields} from './work'

const [qualified, defective, scrap] = [1, 2, 3]

/** What comes back from whoever did a process, by quality. He is paid for what is qualified. */
export const processReceiveBill = bill({
  title: '委外接收',
  type: ServerBillType.BILL_TYPE_PROCESS_RECEIVE_BILL,
  prefix: 'WS',
  fields: {
    ...workFields,
    processVuzavadId: ref('processor', {need: '加工厂/工人', search: true, once: true, retired: true}),
    price: price({need: '单价', seenBy: employers}),
    /** The distribution cards that were scanned for it: a card comes back from each process once. */
    cards: text({once: true}),
    totalQualifiedNum: qty({computed: true}),
    totalDefectNum: qty({computed: true}),
    totalScrapNum: qty({computed: true}),
    totalSum: money({computed: true, seenBy: employers}),
  },
  lines: {
    details: {
      ...garmentCell(),
      qualityFlag: code(qualities, {need: '品质'}),
      num: pieces({amount: '接收数量'}),
    },
  },
  // All lines have the bill's price.
  ignores: ['seen', 'price', 'productId', 'skuId'],
})

processReceiveBill.rules = {
  work(bill, {details}, books, old) {
    checkWork(books, bill, details, ServerBillType.BILL_TYPE_PROCESS_RECEIVE_BILL, old)
    if (!old) {
      refuseNeverSent(books, bill)
      refuseSameCards(books, bill)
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
  },
}

function refuseSameCards({db}: Books, {producePlanId, processId, cards}: Place & {cards: string | null}) {
  const ids = idsIn(cards)
  if (!ids.length) return
  if (new Set(ids).size < ids.length) throw new Refusal('有分发卡重复，请删除后重试')
  const earlier = db.all(sql`select billNo, cards from processReceiveBill
    where producePlanId = ${producePlanId} and processId = ${processId} and flag > 0 and cards <> ''`)
  withEach(earlier, bill => {
    const same = idsIn(bill.cards).filter(id => ids.includes(id))
    if (!same.length) return
    const rows = db.all(sql`select spec1.codeName || ' ' || spec2.codeName || ' ' || (num / 10000) || '件' label
      from disCard_cards join dict spec1 on spec1.id = spec1Id join dict spec2 on spec2.id = spec2Id
      where disCard_cards.id ${anyOf(same)}`)
    const names = rows.map(row => row.label).join('、')
    throw new Refusal(`委外接收单${bill.billNo}已经接收了这些分发卡，请删除后重试：${names}`, 'done')
  })
}

function refuseNeverSent({db}: Books, {producePlanId, processId, processVuzavadId}: Place) {
  const sent = db.get(sql`select 1 from processOutBill where producePlanId = ${producePlanId}
    and processId = ${processId} and processVuzavadId = ${processVuzavadId} and flag > 0`)
  if (!sent) throw new Refusal('这道工序没有外发给该加工厂/工人，请先外发')
}
