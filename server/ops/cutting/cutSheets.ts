/*
 * Answers for cutting sheets and cutting records. A sheet is derived from its production plan each
 * time: `listSheets` does it in SQL, `fullSheet` from the plan's cells, so the rules for its state
 * and its date stand here twice and must be changed together. Records are saved in their own
 * right, after their lines were compared with what the plan's flow still has to cut.
 */
import {cellKey} from '@/core/cell'
import {permissionMap} from '@/core/permissionMap'
import {planStyle, planStyles, type StyleInfo} from '../../figures/styleInfo'
import {states} from '../../fixed/states'
import {planState} from '../../kinds/produce/planState'
import {flow} from '../../ledger/flow'
import {cellsOf, planProgress} from '../../ledger/planProgress'
import {noRows, type Operations, type SignedIn} from '../../request/operation'
import type {Books} from '../../store/books'
import {sql} from '../../store/db'
import {fromInt, sum} from '../../store/num'
import {leftOrDone, refuseLessInLines} from '../../store/proposed'
import {Refusal} from '../../store/refusal'
import {codeOf, pictures, qty, report} from '../../store/report'
import type {Sent} from '../../store/sent'
import {getFull, invalidate, list, save} from '../common'

const {cutSheet, pack} = permissionMap.workbench.selfProduce
const readers = [cutSheet, pack]

/** What is cut for a plan is the plan seen another way, once it is in production. */
const own = planProgress(sql`= plan.id`)
/**
 * 3 for a finished plan; otherwise 0 while nothing is cut, 1 while a colour and size is short, 2
 * once none is. Cells are compared one by one, as a surplus in one doesn't fill another: ordered
 * 100 and 50, cut 120 and 30, is 150 of 150 and still gives 1.
 */
const croppingFlag = sql`iif(plan.flag = ${planState.finished}, 3,
  (select iif(sum(cut) > 0, iif(max(ordered > cut), 1, 2), 0) from ${own}))`

/** Older plans don't say when they went into production. */
const begun = sql`ifnull(nullif(effectiveTime, ''), billTime)`

function listSheets(sent: Sent, books: Books) {
  const answer = report(books, sent, {
    columns: {
      id: sql`plan.id`,
      flag: codeOf({1: '正常'})`1`,
      croppingFlag: codeOf(states.croppingFlag)`${croppingFlag}`,
      planNo: sql`billNo`,
      matProductCode: sql`ifnull(style.code, '')`,
      matProductName: sql`style.name`,
      matProductImgIds: pictures`imgIds`,
      totalNum: qty`(select sum(ordered) from ${own})`,
      croppedNum: qty`(select sum(cut) from ${own})`,
      billTime: begun,
    },
    from: sql`producePlan plan join style on style.id = productId`,
    where: [
      sql`plan.factoryId = ${books.who.factoryId} and plan.flag in (${planState.producing}, ${planState.finished})`,
    ],
    filters: {id: sql`plan.id`, croppingFlag},
    ranges: {billTime: begun},
    open: sql`(plan.flag = ${planState.producing} and ${croppingFlag} in (0, 1))`,
    search: [sql`billNo`, sql`style.code`, sql`style.name`],
    order: sql`${begun} desc, plan.id desc`,
  })
  const rows: ((typeof answer)['rows'][number] & {simpleProductInfo?: StyleInfo})[] = answer.rows
  // Keyed by plan, since the id of a row here is the plan's; a row without an entry keeps
  // `simpleProductInfo` undefined.
  const styles = planStyles(
    books,
    rows.map(row => row.id),
  )
  for (const row of rows) row.simpleProductInfo = styles.get(row.id)
  return {...answer, rows}
}

/**
 * Both operations want a plan's id and differ only in the field in which the request carries it.
 */
const fullSheet = (field: 'id' | 'planId') =>
  ({
    right: readers,
    run(sent, books) {
      const {id, ver, flag, billNo, ...plan} = books.find('producePlan', sent.id(field))
      const billTime = plan.effectiveTime || plan.billTime
      if (flag < planState.producing) throw new Refusal(`生产计划${billNo}还没有裁床单，请先让它生效`)
      // Pieces cut without having been ordered still get a line; only cells with neither are left
      // out.
      const cells = cellsOf(books.db, id).filter(cell => cell.ordered || cell.cut)
      // What is left to cut comes from the flow, not from ordered less cut; a cell that the flow
      // lacks shows 0.
      const toCut = new Map(flow(books.db, id).cells.map(cell => [cellKey(cell.spec1Id, cell.spec2Id), cell.toCut]))
      const [total, cut] = [sum(cells.map(cell => cell.ordered)), sum(cells.map(cell => cell.cut))]
      const state = cut ? (cells.some(cell => cell.ordered > cell.cut) ? 1 : 2) : 0
      // `flag` is 1 whatever the plan's own is, which shows only through `croppingFlag`.
      // Quantities are held in ten-thousandths: `fromInt` turns 1200000 into 120.
      const mainBean = {
        ...{id, ver, flag: 1, billNo, planNo: billNo, billTime},
        croppingFlag: flag === planState.finished ? 3 : state,
        totalNum: fromInt(total, 4),
        croppedNum: fromInt(cut, 4),
      }
      return {
        mainBean,
        details: cells.map(({id, spec1Id, spec2Id, ordered, cut}) => ({
          ...{id, spec1Id, spec2Id},
          num: fromInt(ordered, 4),
          croppedNum: fromInt(cut, 4),
          diffNum: fromInt(toCut.get(cellKey(spec1Id, spec2Id)) ?? 0, 4),
        })),
        matProductInfo: planStyle(books, id),
      }
    },
  }) satisfies SignedIn

/**
 * Lends the save operation below everything but its `run`, which is replaced there.
 */
const saveRecord = save('cuttingRecord', {add: cutSheet.add})

/** Beside each line stood what was still to be cut: somebody else may have entered the same bundles since. */
function refuseCut(planId: number, lines: Sent[], books: Books) {
  const {cells} = flow(books.db, planId)
  const restOf = (line: Sent) => {
    const [color, size] = [line.id('spec1Id'), line.id('spec2Id')]
    // A colour and size that the flow doesn't know counts as nothing to cut and nothing cut.
    const {toCut = 0, cut = 0} = cells.find(({spec1Id, spec2Id}) => spec1Id === color && spec2Id === size) ?? {}
    return leftOrDone(toCut, cut)
  }
  refuseLessInLines(lines, restOf, '待裁数量刚刚有变动，请重新打开后核对数量')
}

export const cutSheetOperations = {
  'qz-fact-erp-produce-plan-cropping-bill-list': {right: cutSheet, others: noRows, run: listSheets},
  'qz-fact-erp-produce-plan-cropping-bill-getFull': fullSheet('id'),
  'qz-fact-erp-produce-plan-cropping-bill-getByPlanId': fullSheet('planId'),

  'qz-fact-erp-produce-cropping-record-list': list('cuttingRecord', {right: cutSheet, others: noRows}),
  'qz-fact-erp-produce-cropping-record-getFull': getFull('cuttingRecord', {
    right: readers,
    // A void record shows what it was; of a valid one bundles without pieces are gone.
    more: ({mainBean: {id: recordId = 0, flag = 1}}, books, sent) => ({
      details: books.answer('bundle', books.where('bundle', {recordId, flag}), sent),
    }),
  }),
  'qz-fact-erp-produce-cropping-record-saveFull': {
    ...saveRecord,
    run(sent, books) {
      const header = sent.part('mainBean')
      const {operatorId: staffId, ...mainBean} = header.fields
      // Comes before the save, so that the figures compared don't yet include what is being saved.
      refuseCut(header.id('relBillId'), sent.list('preDetails'), books)
      // A plain line is one bundle.
      const plain = sent.list('details').map(({fields: {spec1Id, spec2Id, num}}) => ({
        ...{spec1Id, spec2Id, num},
        packageCount: 1,
      }))
      // `seen` isn't saved with its line. Plain lines follow the others: one with `num` 30 becomes
      // `packageCount` 1 and `num` 30.
      const preDetails = [...sent.list('preDetails').map(({fields: {seen, ...line}}) => line), ...plain]
      return books.save('cuttingRecord', {mainBean: {staffId, ...mainBean}, preDetails})
    },
  },
  'qz-fact-erp-produce-cropping-record-deleteRecord': invalidate('cuttingRecord', cutSheet.invalid),
} satisfies Operations
