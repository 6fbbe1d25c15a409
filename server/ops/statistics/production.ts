import {ServerBillType} from '@/core/enums'
import {permissionMap} from '@/core/permissionMap'
import {type Cell, styleInfos} from '../../figures/styleInfo'
import {planState} from '../../kinds/produce/planState'
import {planProgress} from '../../ledger/planProgress'
import {movesIn, stockIns} from '../../ledger/progressRange'
import {noRows, type Operations} from '../../request/operation'
import type {Books} from '../../store/books'
import {join, type Row, type Sql, sql} from '../../store/db'
import {among, rangeOf} from '../../store/list'
import {fromInt} from '../../store/num'
import {pictures, qty, report} from '../../store/report'
import {Sent} from '../../store/sent'

const {statistics, dashboard} = permissionMap

/** Who sees styles one by one, in the report or on the dashboard. */
const rowReaders = [statistics.planSum.planSumDetail, dashboard.progress]

/** Only the sums of a report, of which a page would have rows. */
export const sumsOnly = (sent: Sent) => new Sent({...sent.fields, pageNo: 1, pageSize: 1})

/** Styles by what was ordered of them in the days, and by what came into stock. */
const ranking = (sent: Sent, books: Books) => {
  const moves = movesIn(books, sent, 'date', [ServerBillType.BILL_TYPE_PRODUCE_PLAN, ...stockIns])
  const stockedIn = (quality: number) => qty`sum(iif(step = 'stockedIn' and quality = ${quality}, num, 0))`
  return report(books, sent, {
    columns: {
      matProductId: sql`style.id`,
      matProductCode: sql`style.code`,
      matProductName: sql`style.name`,
      matProductImgIds: pictures`style.imgIds`,
      producePlanNum: qty`sum(iif(step = 'ordered', num, 0))`,
      qualifiedNum: stockedIn(1),
      defectNum: stockedIn(2),
      scrapNum: stockedIn(3),
    },
    from: sql`${moves} move join producePlan plan on plan.id = forBill join style on style.id = productId`,
    // What was made void has left nothing.
    group: sql`style.id having producePlanNum <> 0 or qualifiedNum <> 0 or defectNum <> 0 or scrapNum <> 0`,
    order: sql`producePlanNum desc, style.id`,
    sum: ['producePlanNum', 'qualifiedNum', 'defectNum', 'scrapNum'],
  })
}

/** What was made counts as much when its plan is finished. */
const isValid = sql`flag in (1, 3)`

/**
 * The plans of the days, of one style or of all: they count with all that was ever done of them. Of a void one that is
 * nothing: the ledger has taken it back.
 */
export const plansIn = (sent: Sent, {who}: Books, range = 'planTime', usual: Sql[] = []) => {
  const which = sent.text('flag') === '1' ? [isValid] : among(sent, 'flag', sql`flag`)
  if (!which.length) which.push(...usual)
  const when = [sql`factoryId = ${who.factoryId}`, ...which, ...rangeOf(sent, range, sql`billTime`)]
  return sql`in (select id from producePlan where ${join(when, ' and ')})`
}

export const productionStatistics = {
  'qz-fact-report-produce-productProduceRanking': {
    right: statistics.productSum.productRank,
    others: noRows,
    run: ranking,
  },
  'qz-fact-report-produce-produceOverview': {
    right: statistics.productSum,
    others: {producePlanNum: 0, qualifiedNum: 0, defectNum: 0, scrapNum: 0},
    run: (sent, books) => ranking(sumsOnly(sent), books).sum,
  },
  'qz-fact-erp-produce-plan-summaryByProduct': {
    right: [statistics.planSum, dashboard.progress],
    others: {...noRows, sum: {plannedNum: 0, deliveryNum: 0, deliveryDiffNum: 0}},
    run(sent, books) {
      const token = sent.text('productSearchToken')
      // Its rows need a right of their own.
      const asksSum = sent.is('searchSum') || !rowReaders.some(books.who.may)
      const asked = new Sent({...sent.fields, flag: undefined, searchToken: token})
      const {rows, ...rest} = report(books, asksSum ? sumsOnly(asked) : asked, {
        columns: {
          productId: sql`style.id`,
          matProductCode: sql`style.code`,
          matProductName: sql`style.name`,
          productImgIds: pictures`style.imgIds`,
          plannedNum: qty`sum(ordered)`,
          deliveryNum: qty`sum(stockedIn)`,
          // Nobody waits for what an ended plan never made.
          deliveryDiffNum: qty`sum(iif(plan.flag = ${planState.producing}, max(ordered - stockedIn, 0), 0))`,
        },
        from: sql`${planProgress(plansIn(sent, books))} join producePlan plan on plan.id = planId
          join style on style.id = productId`,
        group: sql`style.id`,
        search: [sql`style.code`, sql`style.name`],
        order: sql`plannedNum desc, style.id`,
        orderBy: ['plannedNum', 'deliveryNum', 'deliveryDiffNum'],
        sum: ['plannedNum', 'deliveryNum', 'deliveryDiffNum'],
      })
      return asksSum ? {...rest, rows: []} : {...rest, rows}
    },
  },
  'qz-fact-erp-produce-plan-productProduceDeliveryDiffDetail': {
    right: rowReaders,
    run(sent, books) {
      const {id} = books.find('style', sent.id('matProductId'))
      // Asked for a row of the dashboard.
      const plans = plansIn(sent, books, 'planTime', [isValid])
      const cells = books.db.all<Cell & Row>(sql`select spec1Id, spec2Id, sum(ordered) num, sum(stockedIn) deliveryNum
        from ${planProgress(plans)} join producePlan plan on plan.id = planId and productId = ${id}
        group by spec1Id, spec2Id`)
      return {
        simpleProductInfo: styleInfos(books, [{styleId: id, cells}])[0],
        rows: cells.map(cell => ({...cell, num: fromInt(cell.num, 4), deliveryNum: fromInt(cell.deliveryNum, 4)})),
      }
    },
  },
} satisfies Operations
