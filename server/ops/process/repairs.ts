/*
 * Keeps the bills by which defective garments go out to a repairer and come back, and sums up
 * both. The two kinds of bill share one set of operations, built by repairing for a table and its
 * rights. Saving first compares the defective stock the user saw with what its holder has now: the
 * warehouse for garments going out, the repairer for those coming back. The summary reads the
 * lines of both tables as one list.
 */
import {permissionMap} from '@/core/permissionMap'
import {addStyles} from '../../figures/materialFacts'
import {defective} from '../../fixed/goods'
import {garments} from '../../kinds/inventory/goods'
import {noRows, type Operations} from '../../request/operation'
import type {Books} from '../../store/books'
import {pictured, telling} from '../../store/captions'
import {join, name, type Row, type Sql, sql} from '../../store/db'
import {rangeOf} from '../../store/list'
import {refuseLessInLines} from '../../store/proposed'
import {idOf, pictures, qty, report} from '../../store/report'
import {Sent} from '../../store/sent'
import {getFull, invalidate, list, save} from '../common'
import {linesByBill} from './facts'

/**
 * The right is renamed because in is a reserved word and can't name a variable.
 */
const {out, in: back, statistics} = permissionMap.workbench.inv.repair

/** The list and a bill alone have other names for what lines say of their styles. */
const addGoods = <R extends Row>(lines: R[], books: Books) =>
  telling(addStyles(lines, books, 'matProductId'), line => ({
    matCode: line.productCode,
    ...pictured(line, 'matImgIds', line.productImgIds, books.who),
  }))

/** Two keepers may have the same defective garments before them: each says how many he saw where they come from. */
function refuseMoved(sent: Sent, books: Books, from: 'invId' | 'repairerId') {
  const holder = sent.part('mainBean').id(from)
  // Where the holder has no stock row for this garment, the number is 0, so goods that are gone
  // altogether are compared too.
  const there = (line: Sent) =>
    books.db.get(sql`select num from stock where factoryId = ${books.who.factoryId} and matType = ${garments}
      and matId = ${line.id('matProductId')} and spec1 = ${line.id('spec1Id')} and spec2 = ${line.id('spec2Id')}
      and holder = ${holder} and quality = ${defective}`)?.num ?? 0
  refuseLessInLines(sent.list('details'), there, '次品数量刚刚有变动，请重新打开后核对数量')
}

/**
 * Keeps the rights and all else of the given save and replaces run alone, so the check comes
 * before anything is written.
 */
const guarded = <O extends ReturnType<typeof save>>(saving: O, from: 'invId' | 'repairerId'): O => ({
  ...saving,
  run(sent, books) {
    refuseMoved(sent, books, from)
    return saving.run(sent, books)
  },
})

/**
 * The rights are split: add is for saving, invaild for voiding, and whatever remains lets one read
 * the list and a bill.
 */
const repairing = (table: 'repairOut' | 'repairIn', {add, invaild, ...right}: typeof out) => ({
  list: list(table, {
    right,
    others: noRows,
    more(bills, books) {
      // The lines of all listed bills are fetched together and then handed out by bill id; a bill
      // without lines gets an empty list.
      const linesOf = linesByBill(books, table, bills, lines => addGoods(lines, books))
      return telling(bills, ({id}) => ({details: linesOf.get(id) ?? []}))
    },
  }),
  full: getFull(table, {right, more: ({details}, books) => ({details: addGoods(details, books)})}),
  save: guarded(save(table, {add}), table === 'repairOut' ? 'invId' : 'repairerId'),
  remove: invalidate(table, invaild),
})

const [repairs, returns] = [repairing('repairOut', out), repairing('repairIn', back)]

/**
 * Only bills with a flag above 0 count. The caller's nums must give two columns, out before back,
 * since a union takes its names from the first select and matches the rest by position.
 */
const linesOf = (table: 'repairOut' | 'repairIn', nums: Sql) => sql`
  select bill.factoryId, billTime, repairerId, repairerTypeId, matProductId, ${nums}
  from ${name(table)} bill join ${name(`${table}_details`)} on billId = bill.id where flag > 0`

/** What went out to be repaired in the time asked for, what came back in it, and what was still out at its end. */
function summary(sent: Sent, books: Books) {
  // The leading true keeps the condition valid when no time was asked for.
  const inTime = join([sql`true`, ...rangeOf(sent, 'billTime', sql`billTime`)], ' and ')
  // Only the upper end is kept, because what is still out depends on earlier bills too. If 10 went
  // out in May and 4 came back in June, a summary of June says 0 out, 4 back and 6 still out.
  const untilThen = rangeOf(new Sent({billTimeLte: sent.fields.billTimeLte}), 'billTime', sql`billTime`)
  // The having clause keeps a repairer and style with lines in the time, or with a difference left
  // at its end; what was settled before then drops out.
  return report(books, sent, {
    columns: {
      repairerId: idOf('processor')`repairerId`,
      matProductId: sql`style.id`,
      matProductCode: sql`style.code`,
      matProductName: sql`style.name`,
      matProductImgIds: pictures`style.imgIds`,
      repairNum: qty`sum(iif(${inTime}, out, 0))`,
      receiveNum: qty`sum(iif(${inTime}, back, 0))`,
      diffNum: qty`sum(out - back)`,
    },
    from: sql`(${linesOf('repairOut', sql`num out, 0 back`)} union all ${linesOf('repairIn', sql`0, num`)}) line
      join style on style.id = matProductId`,
    where: [sql`line.factoryId = ${books.who.factoryId}`, ...untilThen],
    filters: {repairerId: sql`repairerId`, repairerTypeId: sql`repairerTypeId`, matProductId: sql`matProductId`},
    group: sql`repairerId, style.id having sum(iif(${inTime}, 1, 0)) or sum(out - back)`,
    order: sql`repairerId, style.code`,
  })
}

export const repairOperations = {
  'qz-fact-erp-defectiveRepairBill-findBill': repairs.list,
  'qz-fact-erp-defectiveRepairBill-getFull': repairs.full,
  'qz-fact-erp-defectiveRepairBill-saveFull': repairs.save,
  'qz-fact-erp-defectiveRepairBill-deleteBill': repairs.remove,
  'qz-fact-erp-defectiveRepairReceiveBill-findBill': returns.list,
  'qz-fact-erp-defectiveRepairReceiveBill-getFull': returns.full,
  'qz-fact-erp-defectiveRepairReceiveBill-saveFull': returns.save,
  'qz-fact-erp-defectiveRepairReceiveBill-deleteBill': returns.remove,

  'qz-fact-erp-defectiveRepairBillDetail-summaryDefectiveRepairDetail': {right: statistics, run: summary},
} satisfies Operations
