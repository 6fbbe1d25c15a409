import {cellKey} from '@/core/cell'
import {permissionMap} from '@/core/permissionMap'
import {signedAt} from '../../docs/workSheets'
import {planStyle} from '../../figures/styleInfo'
import {cellsMade, inHouse, typeOfProcessor} from '../../kinds/process/work'
import {planState} from '../../kinds/produce/planState'
import {priceBefore, priceOf} from '../../ledger/wages'
import {anyFunction, noRows, type Operations} from '../../request/operation'
import type {Books} from '../../store/books'
import {telling} from '../../store/captions'
import {type Row, sql} from '../../store/db'
import {fromInt} from '../../store/num'
import {cellsOfMore, refuseLess, seenOf} from '../../store/proposed'
import {Refusal} from '../../store/refusal'
import {idFrom, Sent} from '../../store/sent'
import {now} from '../../time'
import {getFull, invalidate, list, save} from '../common'
import {addOpen, addWork, ownLines, proposedToReceive, proposedToSend, toSend} from './facts'

const {processOutSource} = permissionMap.workbench.process
const {transmit} = permissionMap.homePage.produce

/** The lines name the plan's cells by the style's SKUs. */
function withCells({db}: Books, planId: number, lines: Sent[]): Row[] {
  const cells = new Map(cellsMade(db, planId).map(cell => [cell.id, cell]))
  return lines.map(({fields}) => {
    const cell = cells.get(idFrom(fields.producePlanProductId))
    return cell ? {...fields, spec1Id: cell.spec1Id, spec2Id: cell.spec2Id} : fields
  })
}

/** For a bill of work that goes out or comes back. */
export const workChanged = '这道工序的数量刚刚有变动，请重新打开后核对数量'

/** To hand on what another has is a right of its own. An empty price is sent as 0: the lines tell it from one that was agreed. */
const sentOut = ({fields}: Sent, lines: Sent[]): Row => ({
  ...fields,
  fromProcessVuzavadId: undefined,
  price: lines.some(line => line.fields.price === '') ? undefined : fields.price,
})

/** One bill for each factory or worker, all or none. */
function batchSave(sent: Sent, books: Books) {
  const header = sent.part('mainBean')
  const [planId, processId] = [header.id('producePlanId'), header.id('processId')]
  const entries = sent.list('details')
  if (!entries.length) throw new Refusal('请选择加工厂/工人')
  // Of several one without quantities is passed over.
  const filled = entries.filter(entry => entry.list('details').some(line => Number(line.text('num'))))
  const bills = (filled.length ? filled : entries).map(entry => ({
    mainBean: {
      ...sentOut(header, entry.list('details')),
      id: undefined,
      processVuzavadId: entry.id('processVuzavadId'),
    },
    details: withCells(books, planId, entry.list('details')),
  }))
  const cells = cellsOfMore(bills.flatMap(({details}) => details))
  refuseLess(header, () => proposedToSend(books, {planId, processId}), cells, workChanged)
  return {rows: bills.map(bill => books.save('processOutBill', bill).id)}
}

const saveOne = save('processOutBill', {add: processOutSource.add, update: processOutSource.edit})

/** What one factory or worker can't do, another takes over. */
function handOn(sent: Sent, books: Books) {
  const {details: _, ...mainBean} = sent.fields
  const [planId, processId] = [sent.id('producePlanId'), sent.id('processId')]
  const processorId = sent.id('fromProcessVuzavadId')
  if (!processorId) throw new Refusal('请选择被转交加工厂/工人')
  const lines = sent.list('details').map(({fields}) => fields)
  refuseLess(sent, () => proposedToReceive(books, {planId, processId, processorId}), cellsOfMore(lines), workChanged)
  return books.save('processOutBill', {mainBean: {...mainBean, id: undefined}, details: lines})
}

/**
 * Pieces that only went out again to be mended say nothing of who does the work, and for how much. Naming the plan has SQLite
 * ask this of the style's own bills alone.
 */
const isNewWork = sql`totalNum > (select ifnull(sum(num), 0) from progress_move
  where billId = bill.id and +forBill = plan.id and step = 'again')`

type Asked = {styleId: number; processId: number; processorId: number; planId?: number}

/**
 * What was last agreed with a factory or worker for this work, else what the style says that it costs. What was agreed
 * for the plan itself goes before what another plan of the style pays. A worker of the house gets what a piece pays there
 * before he gets a factory's price; and also before his last bill's, once that was changed since.
 */
export function lastPrice({db}: Books, {styleId, processId, processorId, planId = 0}: Asked): number | undefined {
  const agreed = db.get<{id: number; billTime: string; price: number}>(sql`
    select bill.id, bill.billTime, price from processOutBill bill join producePlan plan on plan.id = producePlanId
    where productId = ${styleId} and processId = ${processId} and processVuzavadId = ${processorId} and bill.flag > 0 and price > 0
      and ${isNewWork}
    order by producePlanId = ${planId} desc, bill.id desc limit 1`)
  const isWorker = processorId > 0 && typeOfProcessor(db, processorId) === inHouse
  const work = {productId: styleId, processId}
  const piecePrice = isWorker && priceOf(db, {...work, at: now()})
  const hasChanged = !!piecePrice && !!agreed && piecePrice !== priceBefore(db, work, agreed)
  const known =
    (hasChanged ? undefined : agreed) ??
    (piecePrice ? {price: piecePrice} : undefined) ??
    db.get(sql`select price from style_processes
    where billId = ${styleId} and processId = ${processId} and price > 0`)
  return known && fromInt(known.price, 4)
}

/** Who last did this process of the style, and what of a plan can be sent to him. */
function prepare(sent: Sent, books: Books) {
  const {id: planId, productId: styleId} = books.find('producePlan', sent.id('producePlanId'))
  const process = books.find('process', sent.id('processId'))
  const last = books.db.get(sql`select processor.id vuzavadId, name vuzavadName, processor.processorTypeId
    from processOutBill bill join producePlan plan on plan.id = producePlanId
      join processor on processor.id = processVuzavadId
    where productId = ${styleId} and processId = ${process.id} and bill.flag > 0 and processor.flag > 0 and ${isNewWork}
    order by bill.id desc limit 1`)
  const open = new Map(toSend(books.db, planId, process.id).map(cell => [cellKey(cell.spec1Id, cell.spec2Id), cell]))
  return {
    process: {
      id: process.id,
      name: process.name,
      price: lastPrice(books, {styleId, processId: process.id, processorId: last?.vuzavadId ?? 0}),
    },
    simpleProductInfo: planStyle(books, planId),
    processSummary: cellsMade(books.db, planId).map(({id, spec1Id, spec2Id}) => ({
      producePlanProductId: id,
      spec1Id,
      spec2Id,
      num: fromInt(open.get(cellKey(spec1Id, spec2Id))?.num ?? 0, 4),
      flawedNum: fromInt(open.get(cellKey(spec1Id, spec2Id))?.flawed ?? 0, 4),
    })),
    processVuzavad: last && {...last},
    seen: seenOf(proposedToSend(books, {planId, processId: process.id, own: ownLines(sent, books)})),
  }
}

/** Nobody waits for what a finished plan has left outside. */
const isOutside = sql`(flag > 0 and receiptFlag in (0, 1)
  and producePlanId in (select id from producePlan where flag = ${planState.producing}))`

export const outBillOperations = {
  'qz-fact-erp-process-out-bill-list': list('processOutBill', {
    right: anyFunction,
    others: noRows,
    open: isOutside,
    more: (bills, books) => addOpen(addWork(bills, books), books),
  }),
  'qz-fact-erp-process-out-bill-getFull': getFull('processOutBill', {
    right: anyFunction,
    more: ({mainBean, details}, books) => ({
      mainBean: telling(addOpen(addWork([mainBean], books), books), ({proFactSignDocId}) => ({
        signedAt: signedAt(books, proFactSignDocId),
      }))[0],
      /** With what of each line is left with him. */
      details: telling(details, ({num, receiptNum, handedOnNum}) => ({diffNum: num - receiptNum - handedOnNum})),
      matProductInfo: planStyle(books, mainBean.producePlanId),
    }),
  }),
  'qz-fact-erp-process-out-bill-batchSave': {right: processOutSource.add, run: batchSave},
  'qz-fact-erp-process-out-bill-saveFull': {
    ...saveOne,
    run(sent, books) {
      const mainBean = sentOut(sent.part('mainBean'), sent.list('details'))
      const id = idFrom(mainBean.id)
      const old = id ? books.find('processOutBill', id) : undefined
      const planId = old?.producePlanId ?? idFrom(mainBean.producePlanId)
      const processId = old?.processId ?? idFrom(mainBean.processId)
      // What was handed on came from whoever had it.
      const processorId = old?.fromProcessVuzavadId
      const own = id ? books.lines('processOutBill', 'details', id) : []
      const proposed = () =>
        processorId
          ? proposedToReceive(books, {planId, processId, processorId, own})
          : proposedToSend(books, {planId, processId, own})
      const details = withCells(books, planId, sent.list('details'))
      const cells = cellsOfMore(details, own)
      refuseLess(new Sent(mainBean), proposed, cells, workChanged)
      const saved = books.save('processOutBill', {mainBean, details})
      return {...saved, rows: [saved.id]}
    },
  },
  'qz-fact-erp-process-out-bill-deleteBill': invalidate('processOutBill', processOutSource.invaild),
  'qz-fact-erp-process-out-bill-transmit': {right: transmit, run: handOn},
  'qz-fact-erp-process-receive-bill-detail-getShouldOutNumForProcess': {
    right: [processOutSource.add, processOutSource.edit],
    run: prepare,
  },
  'qz-fact-erp-process-out-bill-getProcessLastOutPrice': {
    right: [processOutSource.add, processOutSource.edit, transmit],
    run: (sent, books) => ({
      val: lastPrice(books, {
        styleId: sent.id('matProductId'),
        processId: sent.id('processId'),
        processorId: sent.id('processingVuzavadId'),
      }),
    }),
  },
} satisfies Operations
