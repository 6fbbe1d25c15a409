import {cellKey} from '@/core/cell'
import {ServerBillType} from '@/core/enums'
import {states} from '../../fixed/states'
import {placesOf, refuseUsed} from '../../ledger/allotment'
import type {ProgressMove} from '../../ledger/post'
import {follow} from '../../ledger/waitingBundles'
import type {Books} from '../../store/books'
import {sql} from '../../store/db'
import {code, day, files, int, json, pieces, qty, ref} from '../../store/fields'
import {bill, type ListsOf, type RecordOf} from '../../store/kind'
import {sum} from '../../store/num'
import {Refusal} from '../../store/refusal'
import {garmentCell} from '../material/cell'
import {followAgain} from '../produce/planCopies'
import {checkWork, keepStates, workFields} from './work'

/** Pieces of a plan go to somebody for one process; by hand-on, from another who had them. */
export const processOutBill = bill({
  title: '委外加工',
  type: ServerBillType.BILL_TYPE_PROCESS_OUT_BILL,
  prefix: 'WW',
  fields: {
    ...workFields,
    processVuzavadId: ref('processor', {need: '加工厂/工人', search: true}),
    fromProcessVuzavadId: ref('processor', {title: '被转交加工厂/工人', once: true, retired: true}),
    deliveryDate: day({title: '计划交期', order: true}),
    /** How the factory has signed for it, on the page that was shared with it. */
    proFactSignDocId: files({computed: true}),
    /** The sheet that he has read there: styles and colours may get other names since. */
    signedSheet: json<object>({computed: true, hidden: true}),
    /** 1 while something was changed since, and nobody has signed for that. */
    isSignatureLost: int({computed: true, hidden: true}),
    /** With `order` the index has it: open bills are few among many. */
    receiptFlag: code(states.receiveFlag, {computed: true, order: true}),
  },
  lines: {
    details: {
      ...garmentCell({key: true}),
      num: pieces({amount: '外发数量'}),
      /** What has come back of it, and what was handed on to others. */
      receiptNum: qty({computed: true}),
      handedOnNum: qty({computed: true}),
    },
  },
  // All lines have the bill's price.
  ignores: ['seen', 'price', 'producePlanProductId', 'matProductId', 'fromProcessorTypeId'],
})

processOutBill.rules = {
  work(bill, {details}, books, old) {
    checkWork(books, bill, details, ServerBillType.BILL_TYPE_PROCESS_OUT_BILL, old)
    if (bill.fromProcessVuzavadId === bill.processVuzavadId) throw new Refusal('请选择不同加工厂/工人')
    bill.totalNum = sum(details.map(line => line.num))
    if (!old) return
    const lines = books.lines('processOutBill', 'details', bill.id)
    // By when and what is to be minded may change as long as it is valid.
    if (workOf(old, lines) !== workOf(bill, details)) refuseUsed(books.db, old)
    const isSame = termsOf(old, lines) === termsOf(bill, details)
    // What was signed for is no longer what it says. Who only looks and saves has signed for nothing else.
    if (isSame && old.proFactSignDocId) bill.billTime = old.billTime
    else {
      const isSignatureLost = old.proFactSignDocId ? 1 : old.isSignatureLost
      Object.assign(bill, {proFactSignDocId: '', signedSheet: null, isSignatureLost})
    }
  },
  post({producePlanId, processId, processVuzavadId, fromProcessVuzavadId}, {details}, books) {
    const left = fromProcessVuzavadId ? heldBy(books, producePlanId, processId, fromProcessVuzavadId) : undefined
    return {
      progress: details.flatMap(({spec1Id, spec2Id, num}): ProgressMove[] => {
        const cell = {forBill: producePlanId, part: processId, spec1: spec1Id, spec2: spec2Id, num}
        const sent = {...cell, step: 'sent' as const, holder: processVuzavadId}
        if (!left) return [sent]
        const upTo = left.get(cellKey(spec1Id, spec2Id)) ?? 0
        return [sent, {...cell, step: 'handedOn' as const, holder: fromProcessVuzavadId, upTo}]
      }),
    }
  },
  after(bill, _lines, books) {
    if (bill.flag < 0) refuseUsed(books.db, bill)
    // Also those of whoever has handed it on, or was named in it before: what came back from him goes to another bill.
    const isSameWork = sql`producePlanId = ${bill.producePlanId} and processId = ${bill.processId}`
    for (const place of placesOf(books.db, isSameWork)) keepStates(books, place)
    follow(books.db, bill.producePlanId, {since: bill.id})
    if (bill.flag < 0) followAgain(books, bill.producePlanId)
  },
}

type Bill = RecordOf<'processOutBill'>
type Line = ListsOf<'processOutBill'>['details'][number]

/** Who does what, and what he gets for it. */
const workOf = ({processVuzavadId, price}: Bill, lines: Line[]) =>
  JSON.stringify([
    ...[processVuzavadId, price],
    ...lines.map(({spec1Id, spec2Id, num}) => [cellKey(spec1Id, spec2Id), num].join()).sort(),
  ])

/** For what the factory signs. */
const termsOf = (bill: Bill, lines: Line[]) =>
  JSON.stringify([workOf(bill, lines), bill.deliveryDate || '', bill.remark || ''])

/** What of each colour and size he was sent and hasn't brought back, whatever he has handed on of it. */
const heldBy = ({db}: Books, planId: number, processId: number, processorId: number) =>
  new Map(
    db
      .all(sql`select spec1 || '_' || spec2 cell, sum(iif(step = 'sent', num, -num)) num from progress
        where forBill = ${planId} and part = ${processId} and holder = ${processorId} and step in ('sent', 'received')
        group by spec1, spec2`)
      .map(row => [row.cell as string, row.num as number]),
  )
