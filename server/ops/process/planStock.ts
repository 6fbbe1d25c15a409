/*
 * Books the garments that come into stock from production plans, and tells how many the plans
 * still lack. A single bill passes through asProposed, which compares what the form proposed with
 * the figures of now, then through the ordinary save, and last through moveOn, which needs the id
 * of the saved bill. A batch names styles, not plans: batchSave spreads its lines over the cells
 * from lacking, saves one bill for each plan that gets some, and answers the rest. Both count in
 * ten-thousandths, so 3 garments are 30000, and fromInt turns that back before saving or
 * answering.
 */
import {cellKey} from '@/core/cell'
import {permissionMap} from '@/core/permissionMap'
import {garments} from '../../kinds/inventory/goods'
import {toShop} from '../../kinds/inventory/invMove'
import {byFreeStockIn, isUnlimited, proposedStockIn, stockInKeys} from '../../kinds/process/stockInLimits'
import {planState} from '../../kinds/produce/planState'
import {flowsOf} from '../../ledger/flow'
import {cellsOfDay} from '../../ledger/planProgress'
import {anyFunction, noRows, type Operations} from '../../request/operation'
import type {Books} from '../../store/books'
import {addPictures, namesOf} from '../../store/captions'
import {anyOf, type Row, sql} from '../../store/db'
import {fromInt, sum, toInt} from '../../store/num'
import {cellsOfMore, refuseLess, refuseLessInLines, wasProposed} from '../../store/proposed'
import {Refusal} from '../../store/refusal'
import type {Saved} from '../../store/save'
import type {Sent} from '../../store/sent'
import {alongWith} from '../../time'
import {getFull, invalidate, save} from '../common'
import {shopFor} from '../mine/shopLink'
import {cells, dayOf, numOf} from '../produce/planReports'
import {listStockIns} from './stockInList'

const {order, production} = permissionMap.workbench
const {purin} = permissionMap.homePage.produce
const {batchPurIn} = production

const saveStockIn = save('planStockIn', {add: [purin, batchPurIn.add]})

/**
 * What came in well goes on to a shop at once, on the same day, if that was wished: by a transfer of its own, which is void
 * with it.
 */
function moveOn(sent: Sent, books: Books, planStockInId: number) {
  if (!sent.is('autoMoveToHfn')) return
  const shop = shopFor(books, sent.text('remoteInvId'))
  // The lines are read as they were saved, not as they were sent, so single and batch bills go the
  // same way. Without a line of quality 1 there is no group below and no transfer is entered.
  const good = books.lines('planStockIn', 'details', planStockInId).filter(line => line.qualityFlag === 1)
  const billTime = alongWith(books.find('planStockIn', planStockInId).billTime)
  // A transfer leaves from one warehouse, so lines from warehouses 1, 1 and 2 make two transfers.
  for (const [fromInvId, lines] of Map.groupBy(good, line => line.invId)) {
    const {id} = books.enter('invMove', {
      mainBean: {matType: garments, moveType: toShop, fromInvId, billTime, ...shop},
      details: lines.map(({productId: matId, spec1Id, spec2Id, num}) => ({matId, spec1Id, spec2Id, num})),
    })
    books.change('invMove', id, {planStockInId})
  }
}

/** The form has proposed quantities by what was still to come, and by the switch, as they were then. */
function asProposed<T>(sent: Sent, books: Books, save: () => T): T {
  const header = sent.part('mainBean')
  const wasFree = !!wasProposed(header)?.[byFreeStockIn]
  const cells = cellsOfMore(sent.list('details').map(({fields}) => fields))
  // Counts anew with the switch as the form had it, not as it is now, so that like is compared
  // with like.
  const proposed = () => proposedStockIn(books, header.id('producePlanId'), wasFree)
  const message = '这个生产计划的待入库数量刚刚有变动，请重新打开后核对数量'
  refuseLess(header, proposed, cells.flatMap(stockInKeys), message)
  try {
    return save()
  } catch (error) {
    // One failure alone is reworded: the form was opened with the switch on, it is off now, and
    // the save finds the quantity too much. The user then learns that the setting changed; other
    // errors pass on as they are.
    if (!wasFree || isUnlimited(books) || !(error instanceof Refusal) || error.msgId !== 'too_much') throw error
    throw new Refusal(`“未完成工序可直接入库”刚刚关闭了。${error.message}`, 'settings')
  }
}

/**
 * The good garments that styles still lack in their plans that are in production, the oldest plan first, and how many of
 * them are finished.
 */
function lacking({db, who}: Books, styleIds: number[]) {
  // The order by id puts the oldest plan first, which batchSave relies on. The plus before
  // factoryId leaves its value alone, but in SQLite it keeps an index from being used for that
  // condition.
  const plans = db.all<{id: number; productId: number}>(sql`select id, productId from producePlan
    where productId ${anyOf(styleIds)} and flag = ${planState.producing} and +factoryId = ${who.factoryId} order by id`)
  const flows = flowsOf(
    db,
    plans.map(({id}) => id),
  )
  // Going through plans, not through flows, keeps their order. Cells without an order are left
  // out, while ordered ones stay even when they lack nothing. The objects are new, so batchSave
  // may count them down.
  return plans.flatMap(({id: planId, productId}) =>
    (flows.get(planId)?.cells ?? []).flatMap(({spec1Id, spec2Id, ordered, proposed}) =>
      ordered ? {planId, productId, spec1Id, spec2Id, num: proposed.free.good, finished: proposed.done.good} : [],
    ),
  )
}

const cellOf = (line: Sent) => ({
  productId: line.id('productId'),
  spec1Id: line.id('spec1Id'),
  spec2Id: line.id('spec2Id'),
})

/**
 * Garments of several styles at once: they are those that are finished in the plans, then any that these lack. What is too
 * much stays out and is answered.
 */
function batchSave(sent: Sent, books: Books) {
  // A batch may take garments that are not finished yet, so it needs the switch to be on.
  if (!isUnlimited(books)) throw new Refusal('请先开启“未完成工序可直接入库”', 'settings')
  const lines = sent.list('details').flatMap(line => {
    // An empty field counts as 0, and such lines drop out below. Only whole garments are read,
    // then scaled to the ten-thousandths in which the plans are counted.
    const num = toInt(line.text('num') || 0, 0, '入库数量') * 10_000
    if (num < 0) throw new Refusal('入库数量不能小于0')
    return num ? [{...cellOf(line), invId: line.id('invId'), num}] : []
  })
  if (!lines.length) throw new Refusal('请输入入库数量')

  const styleIds = lines.map(line => line.productId)
  const open = lacking(books, styleIds)
  const isOf = (line: Row) => (cell: Row) =>
    (['productId', 'spec1Id', 'spec2Id'] as const).every(field => cell[field] === line[field])
  const message = '待入库数量刚刚有变动，请重新打开后核对数量'
  // This has to come before the loop below, which lowers num in the same cells.
  refuseLessInLines(sent.list('details'), line => sum(open.filter(isOf(cellOf(line))).map(({num}) => num)), message)
  const byPlan = new Map<number, Row[]>()
  const excess = lines.flatMap(line => {
    // The places are new for each line but the cells are shared, so a second line for the same
    // garment finds only what the first left. Say 10 come in, plan A lacks 6 with 2 finished, and
    // plan B lacks 8 with 5 finished. The first round takes 2 from A and 5 from B; the second
    // takes the remaining 3 from A, which still lacks 4. Each plan gets 5 and nothing is left
    // over.
    const cells = open.filter(isOf(line)).map(cell => ({cell, taken: 0}))
    let left = line.num
    for (const part of ['finished', 'num'] as const)
      for (const place of cells) {
        const num = Math.min(left, place.cell[part])
        left -= num
        place.taken += num
        place.cell.num -= num
        place.cell.finished -= Math.min(num, place.cell.finished)
      }
    // Plans that gave nothing are skipped, so no bill has an empty line. Quality 1 is what moveOn
    // looks for later.
    for (const {cell, taken} of cells)
      if (taken)
        byPlan.set(cell.planId, [...(byPlan.get(cell.planId) ?? []), {...line, num: fromInt(taken, 4), qualityFlag: 1}])
    return left ? [{...line, num: fromInt(left, 4)}] : []
  })
  // The batch has one header for all its bills; producePlanId comes after it in the spread and so
  // replaces any that was sent.
  const header = sent.part('mainBean').fields
  const ids = [...byPlan].map(
    ([producePlanId, details]) => books.save('planStockIn', {mainBean: {...header, producePlanId}, details}).id,
  )
  for (const id of ids) moveOn(sent, books, id)
  return {ids, rows: withNames(excess, books)}
}

/** As they are shown to whoever has to find a plan for them. */
function withNames(cells: Row[], books: Books): Row[] {
  const styles = books.referred('style', cells, 'productId')
  const specs = namesOf(
    books.db,
    'dict',
    cells.flatMap(cell => [cell.spec1Id, cell.spec2Id]),
  )
  return cells.map(({productId, spec1Id, spec2Id, num}) => {
    const {code, name, imgIds} = styles.get(productId) ?? {}
    const row: Row = {productId, productCode: code ?? '', productName: name, productImgIds: imgIds ?? '', num}
    // The result of addPictures is not used: it works on the row itself, so it must run before the
    // row is copied below.
    if (imgIds) addPictures(row, 'productImgIds', books.who)
    return {...row, spec1Name: specs.get(spec1Id), spec2Name: specs.get(spec2Id)}
  })
}

export const planStockOperations = {
  'qz-fact-erp-trade-inv-produce-plan-saveFull': {
    ...saveStockIn,
    run(sent, books) {
      const saved = asProposed(sent, books, () => saveStockIn.run(sent, books) as Saved)
      moveOn(sent, books, saved.id)
      return saved
    },
  },
  'qz-fact-erp-trade-inv-produce-plan-batchSaveFull': {right: batchPurIn.add, run: batchSave},
  'qz-fact-erp-trade-inv-produce-plan-getFull': getFull('planStockIn', {right: anyFunction}),
  'qz-fact-erp-trade-inv-produce-plan-deleteBill': invalidate('planStockIn', [purin, order.wattingForPurin.invaild]),
  'qz-fact-erp-trade-inv-produce-plan-findProducePlanInvBillsByPlanId': {
    right: anyFunction,
    others: noRows,
    run: listStockIns,
  },
  /** What a style still lacks in all plans that are in production, also where that is nothing. */
  'qz-fact-erp-trade-inv-produce-plan-getProductInvNum': {
    right: batchPurIn.add,
    run(sent, books) {
      const lines = lacking(books, [sent.id('productId')])
      const cells = Map.groupBy(lines, ({spec1Id, spec2Id}) => cellKey(spec1Id, spec2Id))
      // Adds up one colour and size over all plans: 30000 in one and 50000 in another are answered
      // as 8. A group always has a first line, so the check is there for the types.
      const rows = [...cells.values()].flatMap(([first, ...others]) =>
        first ? {...first, num: sum([first, ...others].map(({num}) => num))} : [],
      )
      return {
        rows: rows.map(({spec1Id, spec2Id, num}) => ({spec1Id, spec2Id, num: fromInt(num, 4)})),
        total: rows.length,
      }
    },
  },
  'qz-fact-erp-trade-inv-produce-plan-producePlanInvDetail': cells(
    'details',
    numOf(cell => cell.stockedIn),
    'simpleProduceInfo',
  ),
  'qz-fact-erp-trade-inv-produce-plan-invInDetailByDate': cells(
    'rows',
    (planId, sent, {db}) => cellsOfDay(db, planId, 'stockedIn', dayOf(sent)),
    'simpleProduceInfo',
  ),
} satisfies Operations
