import {cellKey} from '@/core/cell'
import {permissionMap} from '@/core/permissionMap'
import {planStyle} from '../../figures/styleInfo'
import {outsourcers} from '../../kinds/material/buyers'
import {cellsMade} from '../../kinds/process/work'
import {allotted, openOf, type Sent as SentOut} from '../../ledger/allotment'
import {processCells, processorTotals} from '../../ledger/processProgress'
import {anyFunction, noRows, type Operations} from '../../request/operation'
import type {Books} from '../../store/books'
import {anyOf, sql} from '../../store/db'
import {idsIn} from '../../store/fields'
import {fromInt, sum} from '../../store/num'
import {cellsOfMore, refuseLess, seenOf} from '../../store/proposed'
import {Refusal} from '../../store/refusal'
import type {Sent} from '../../store/sent'
import {getFull, invalidate, list, save} from '../common'
import {addEditable, addWork, ownLines, proposedToReceive} from './facts'
import {lastPrice, workChanged} from './outBills'

const {process, production} = permissionMap.workbench
const {processOutSourcePurin} = process
const {scanPurIn} = production

/** How much is still open at each price; the oldest first. */
const pricesOf = (open: SentOut[] = []) =>
  [...Map.groupBy(open, line => line.price)].map(([price, lines]) => ({
    price: price === null ? undefined : fromInt(price, 4),
    num: fromInt(sum(lines.map(openOf)), 4),
  }))

/** What a factory or worker still has of a process, and at what price he does it. */
function prepare(sent: Sent, books: Books) {
  const {id: planId, productId: styleId} = books.find('producePlan', sent.id('producePlanId'))
  const [processId, processorId] = [sent.id('processId'), sent.id('processingVuzavadId')]
  const skus = cellsMade(books.db, planId)
  const ids = new Map(skus.map(({id, spec1Id, spec2Id}) => [cellKey(spec1Id, spec2Id), id]))
  const work = {producePlanId: planId, processId, processVuzavadId: processorId}
  const seesPrice = outsourcers.some(books.who.may)
  const last = seesPrice ? lastPrice(books, {styleId, processId, processorId, planId}) : undefined
  const open = seesPrice ? allotted(books.db, work).filter(openOf) : []
  const openIn = Map.groupBy(open, line => line.cell)
  const agreed = pricesOf(open)
  const cells = books.db.all(sql`select spec1Id, spec2Id, awaited from ${processCells(sql`= ${planId}`)}
    where processId = ${processId} and processorId = ${processorId}`)
  return {
    simpleProductInfo: planStyle(books, planId),
    planedSkuList: skus.map(({spec1Id, spec2Id}) => ({spec1Id, spec2Id})),
    details: cells.map(({spec1Id, spec2Id, awaited}) => {
      const key = cellKey(spec1Id, spec2Id)
      const prices = pricesOf(openIn.get(key))
      return {
        ...{spec1Id, spec2Id, num: fromInt(awaited, 4), skuId: ids.get(key)},
        // As the oldest bill says that still has some of them open, or else any.
        price: (prices[0] ?? agreed[0])?.price ?? last,
        prices,
      }
    }),
    /** By which the first apps warn that one bill can't have them all. */
    prices: agreed,
    /** What he would get for work that he is given today. */
    priceNow: last,
    seen: seenOf(proposedToReceive(books, {planId, processId, processorId, own: ownLines(sent, books)})),
  }
}

const saveBill = save('processReceiveBill', {
  add: [processOutSourcePurin.add, scanPurIn.add],
  update: processOutSourcePurin.edit,
})

/**
 * Somebody has scanned cards and never heard that they were received; then he has found flaws in them. His new bill takes
 * the place of that one, also where he may only add: nothing else makes good what he was never told of.
 */
function takeBack(books: Books, id: number) {
  const {createdBy, cards, billNo} = books.find('processReceiveBill', id)
  try {
    if (createdBy !== books.who.userId || !cards) throw new Refusal('只能更正自己扫码接收的单据')
    books.setFlag('processReceiveBill', id, -1)
  } catch (error) {
    if (!(error instanceof Refusal)) throw error
    const message = `之前已经接收（${billNo}），这次的修改没有保存：${error.message}`
    throw new Refusal(message, error.msgId, {refused: Object.fromEntries(idsIn(cards).map(id => [id, message]))})
  }
}

export const receiveBillOperations = {
  'qz-fact-erp-process-receive-bill-list': list('processReceiveBill', {
    right: anyFunction,
    others: noRows,
    // The list of outsourcing bills sends its states here too.
    also: ['receiptFlags', 'outBillId'],
    where(sent, books) {
      if (!sent.has('outBillId')) return []
      const bill = books.find('processOutBill', sent.id('outBillId'))
      const own = allotted(books.db, bill).filter(line => line.billId === bill.id)
      return [sql`id ${anyOf(own.flatMap(line => [...line.usedBy.keys()]))}`]
    },
    more: (bills, books) => addEditable(addWork(bills, books)),
  }),
  'qz-fact-erp-process-receive-bill-getFull': getFull('processReceiveBill', {
    right: anyFunction,
    more: ({mainBean}, books) => ({
      mainBean: addEditable(addWork([mainBean], books))[0],
      matProductInfo: planStyle(books, mainBean.producePlanId),
    }),
  }),
  'qz-fact-erp-process-receive-bill-saveFull': {
    ...saveBill,
    run(sent, books) {
      const header = sent.part('mainBean')
      if (header.has('instead')) takeBack(books, header.id('instead'))
      const work = {planId: header.id('producePlanId'), processId: header.id('processId')}
      const [processorId, id] = [header.id('processVuzavadId'), header.id('id')]
      const lines = sent.list('details').map(({fields}) => fields)
      const own = id ? books.lines('processReceiveBill', 'details', id) : []
      const proposed = () => proposedToReceive(books, {...work, processorId, own})
      refuseLess(header, proposed, cellsOfMore(lines, own), workChanged)
      return saveBill.run(sent, books)
    },
  },
  'qz-fact-erp-process-receive-bill-deleteBill': invalidate('processReceiveBill', processOutSourcePurin.invaild),
  'qz-fact-erp-outReceive-prepareForReceive': {right: anyFunction, run: prepare},
  /** Whoever has or had a process of a plan. */
  'qz-fact-report-trade-vuzavadOutReceiveByProducePlan': {
    right: anyFunction,
    others: noRows,
    run(sent, books) {
      const rows = processorTotals(books.db, books.find('producePlan', sent.id('producePlanId')).id)
        .filter(({processId}) => processId === sent.id('processId'))
        .map(({processorId, name, processorTypeId, sent, received, awaited}) => ({
          processingVuzavadId: processorId,
          processingVuzavadName: name,
          processorTypeId,
          outSum: fromInt(sent, 4),
          receiveSum: fromInt(received, 4),
          diffNum: fromInt(awaited, 4),
        }))
      return {rows, total: rows.length}
    },
  },
} satisfies Operations
