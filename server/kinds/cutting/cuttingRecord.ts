import {cellKey} from '@/core/cell'
import {ServerBillType} from '@/core/enums'
import {cellsOf} from '../../ledger/planProgress'
import {follow} from '../../ledger/waitingBundles'
import type {Books} from '../../store/books'
import {namesOf} from '../../store/captions'
import {sql} from '../../store/db'
import {files, int, pieces, qty, ref, text} from '../../store/fields'
import {bill} from '../../store/kind'
import {sum} from '../../store/num'
import {Refusal} from '../../store/refusal'
import {today} from '../../time'
import {garmentCell} from '../material/cell'
import {followAgain} from '../produce/planCopies'
import {planFor} from '../produce/planState'

/** The record of today's void ones that this one puts right, or which that had put right: none where they have no cell in common. */
const replacedBy = ({db}: Books, planId: number, cells: {spec1Id: number; spec2Id: number}[]): number =>
  db.get(sql`select ifnull(nullif(replaces, 0), id) id from cuttingRecord old
    where relBillId = ${planId} and flag < 0 and updatedDate >= ${today()}
      and not exists (select 1 from cuttingRecord other where other.relBillId = ${planId} and other.id > old.id
        and other.flag > 0 and other.replaces = ifnull(nullif(old.replaces, 0), old.id))
      and exists (select 1 from cuttingRecord_preDetails where billId = old.id
        and (spec1Id, spec2Id) in (select value ->> 'spec1Id', value ->> 'spec2Id' from json_each(${JSON.stringify(cells)})))
    order by id desc limit 1`)?.id ?? 0

/** A day's work of the whole cutting room: more was a slip. */
const mostBundles = 1000

const type = ServerBillType.BILL_TYPE_CROPPING_BILL

/** What was cut at once for a plan, in layers of cloth. Each of its bundles books its own pieces. */
export const cuttingRecord = bill({
  title: '裁剪记录',
  type,
  prefix: 'CJ',
  isFinal: true,
  fields: {
    /** The cut sheet is the plan itself. */
    relBillId: ref('producePlan', {need: '裁床单', holds: '已经裁剪，请先在裁床单里作废裁剪记录'}),
    /** Counts up in its plan. */
    serialNum: int({computed: true}),
    packageNum: int({computed: true}),
    totalNum: qty({computed: true}),
    staffId: ref('staff', {title: '裁床人'}),
    remark: text(),
    attachmentDocId: files(),
    /** One can't be changed: it is made void and entered again on the same day, and is of the cloth of then. */
    replaces: int({computed: true, hidden: true}),
  },
  lines: {
    /** As it was entered: so many bundles of so many pieces. */
    preDetails: {
      ...garmentCell(),
      num: pieces({amount: '层数'}),
      packageCount: int({title: '包数'}),
    },
  },
  ignores: ['relBillVer'],
})

cuttingRecord.rules = {
  work(record, {preDetails}, books) {
    const plan = planFor(books, record.relBillId, type)
    const ordered = new Set(
      cellsOf(books.db, plan.id).flatMap(cell => (cell.ordered ? cellKey(cell.spec1Id, cell.spec2Id) : [])),
    )
    const other = preDetails.find(({spec1Id, spec2Id}) => !ordered.has(cellKey(spec1Id, spec2Id)))
    if (other) {
      const names = namesOf(books.db, 'dict', [other.spec1Id, other.spec2Id])
      throw new Refusal(`生产计划${plan.billNo}没有${names.get(other.spec1Id)} ${names.get(other.spec2Id)}`)
    }
    if (preDetails.some(line => !line.packageCount)) throw new Refusal('请输入包数')
    record.packageNum = sum(preDetails.map(line => line.packageCount ?? 0))
    if (record.packageNum > mostBundles) throw new Refusal(`一次最多裁${mostBundles}包，请核对包数`)
    record.totalNum = sum(preDetails.map(line => line.num * (line.packageCount ?? 0)))
    record.staffId ??= books.who.userId
    record.replaces = replacedBy(books, plan.id, preDetails)
    record.serialNum = books.where('cuttingRecord', {relBillId: plan.id}).length + 1
  },
  after({id, flag, relBillId, serialNum, billTime}, {preDetails}, books) {
    // What was cut stays cut once its plan is finished.
    if (flag < 0) {
      planFor(books, relBillId, type)
      follow(books.db, relBillId, {since: id})
      return followAgain(books, relBillId)
    }
    const cells = preDetails.flatMap(line => Array.from({length: line.packageCount ?? 0}, () => line))
    cells.forEach(({spec1Id, spec2Id, num}, i) => {
      const packageNo = `${serialNum}-${i + 1}`
      books.enter('bundle', {mainBean: {recordId: id, spec1Id, spec2Id, num, packageNo, billTime}})
    })
    follow(books.db, relBillId, {since: id})
  },
}
