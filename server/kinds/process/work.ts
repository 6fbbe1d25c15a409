import {cellKey} from '@/core/cell'
import type {ServerBillType} from '@/core/enums'
import {keepLines, type Place} from '../../ledger/allotment'
import type {Books} from '../../store/books'
import {type Db, type Row, sql} from '../../store/db'
import {code, price, qty, ref, text} from '../../store/fields'
import {Refusal} from '../../store/refusal'
import {outsourcers} from '../material/buyers'
import {planFor} from '../produce/planState'

export const [inHouse, factory] = [1, 3]
export const processorTypes = {[inHouse]: '工人', [factory]: '加工厂'}

/** What the bills say that send a process of a plan out and take it back. */
export const workFields = {
  producePlanId: ref('producePlan', {need: '生产计划', search: true, once: true}),
  processId: ref('process', {need: '工序', once: true, retired: true}),
  processorTypeId: code(processorTypes, {computed: true}),
  price: price({title: '加工价', seenBy: outsourcers}),
  remark: text({search: true}),
  recorderId: ref('staff', {computed: true}),
  totalNum: qty({computed: true, order: true}),
}

type Work = {
  producePlanId: number
  processId: number
  processVuzavadId: number
  processorTypeId: number
  recorderId: number | null
}

/** Each colour and size that a plan makes, with the id of the style's SKU. */
export const cellsMade = (db: Db, planId: number) =>
  db.all<{id: number; spec1Id: number; spec2Id: number}>(sql`
    select distinct sku.id, sku.spec1Id, sku.spec2Id from progress join producePlan plan on plan.id = forBill
      join style_skus sku on sku.billId = productId and sku.spec1Id = spec1 and sku.spec2Id = spec2
    where forBill = ${planId} and step in ('ordered', 'sent') and num > 0 order by sku.id`)

/** Only a process and cells of the plan, and only while it takes such bills. Who does it is told by his id. */
export function checkWork(books: Books, bill: Work, cells: Row[], type: ServerBillType, old?: Work) {
  const plan = planFor(books, bill.producePlanId, type)
  if (!books.lines('producePlan', 'processes', plan.id).some(line => line.processId === bill.processId))
    throw new Refusal(`生产计划${plan.billNo}没有这道工序，请重新选择`)
  const made = new Set(cellsMade(books.db, plan.id).map(({spec1Id, spec2Id}) => cellKey(spec1Id, spec2Id)))
  if (cells.some(({spec1Id, spec2Id}) => !made.has(cellKey(spec1Id, spec2Id))))
    throw new Refusal(`生产计划${plan.billNo}没有这个颜色和尺码`)
  bill.processorTypeId = typeOfProcessor(books.db, bill.processVuzavadId)
  bill.recorderId = old?.recorderId ?? books.who.userId
}

/** Whether it is a factory or a worker: their ids never collide. */
export const typeOfProcessor = (db: Db, id: number): number =>
  db.get(sql`select processorTypeId from processor where id = ${id}`)?.processorTypeId

/** What has come back or was handed on of a processor's bills is told by their states, too. */
export function keepStates(books: Books, place: Place) {
  for (const {id, receiptFlag} of keepLines(books.db, place)) books.touch(id, {receiptFlag})
}
