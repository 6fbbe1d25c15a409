import {ServerBillType} from '@/core/enums'
import {qualified} from '../fixed/goods'
import {anyOf, type Db, type Row, type Sql, sql} from '../store/db'
import {fromInt, sum} from '../store/num'
import {lineOfEach, Question} from '../store/refusal'
import {insert} from '../store/write'
import {now} from '../time'
import type {Booked, Name} from './post'
import {ledgers, sumOf} from './tables'

/**
 * What was counted stays as it was found, whatever an older bill is put right to: the first count since then takes up the
 * difference. Metres that were only booked under another batch are no difference. Answers what changes the stock.
 */
export function keepCounted(db: Db, bill: Booked, changes: Row[]): Row[] {
  const counts = countsOf(db, changes, sql`invAdjust.id > ${bill.id}`)
  if (!counts.length) return changes
  const skuOf = ({matId, spec1, spec2, holder, quality}: Row) => [matId, spec1, spec2, holder, quality].join()
  const rest = new Map([...Map.groupBy(changes, skuOf)].map(([sku, all]) => [sku, sum(all.map(({num}) => num))]))
  return changes.flatMap(change => {
    const left = rest.get(skuOf(change)) ?? 0
    const count = counts.find(count => isCountOf(count, change))
    if (!count || left * change.num <= 0) return change
    const num = Math.sign(left) * Math.min(Math.abs(left), Math.abs(change.num))
    rest.set(skuOf(change), left - num)
    const {billId, time, lineId} = count
    const billType = ServerBillType.BILL_TYPE_INV_ADJUST_BILL
    insert(db, ledgers.stock.moves, {...change, num: -num, billId, billType, time, at: now()})
    db.run(sql`update invAdjust_details set preInvNum = ifnull(preInvNum, 0) + ${num} where id = ${lineId}`)
    return num === change.num ? [] : {...change, num: change.num - num}
  })
}

/** The lines of the valid counts `since` then that found such goods, the first one first. */
function countsOf(db: Db, changes: Row[], since: Sql): Row[] {
  if (!changes.length) return []
  // It begins with the counts, since most bills have none after them.
  const counts = db.all(sql`select line.id lineId, billId, billNo, billTime time, matId, ifnull(spec1Id, 0) spec1,
      ifnull(spec2Id, 0) spec2, ifnull(batchNo, '') batchNo, invId holder, expectInvNum
    from invAdjust cross join invAdjust_details line on billId = invAdjust.id
    where ${since} and flag > 0 and matId ${anyOf(new Set(changes.map(change => change.matId)))} order by billId`)
  return counts.filter(count => changes.some(change => isCountOf(count, change)))
}

const isCountOf = (count: Row, {matId, spec1, spec2, batchNo, holder, quality}: Row) =>
  quality === qualified &&
  count.matId === matId &&
  count.spec1 === spec1 &&
  count.spec2 === spec2 &&
  count.batchNo === batchNo &&
  count.holder === holder

/** What a bill has changed in stock by being entered, edited or made void. */
export type StockChange = {id: number; time: string; isVoid: boolean; changes: Row[]}

const placeOf = (change: Row) =>
  Object.keys(ledgers.stock.keys)
    .map(key => change[key])
    .join()

/**
 * What is made void, or entered for an earlier day, changes the stock also where it was counted since: who counted may have
 * seen it as it now is. He is asked about all that a request has changed: what came in and went on at once is no change.
 */
export function askAboutCounts(db: Db, all: StockChange[], sure: readonly number[], nameOf: Name) {
  const sums = new Map<string, number>()
  for (const change of all.flatMap(({changes}) => changes))
    sums.set(placeOf(change), (sums.get(placeOf(change)) ?? 0) + change.num)
  const asked = new Map<string, {count: Row; change: Row; isVoid: boolean}>()
  const ids = new Set<number>()
  for (const {id, time, isVoid, changes} of all) {
    const since = isVoid ? sql`invAdjust.id > ${id}` : sql`invAdjust.id < ${id} and billTime > ${time}`
    const changed = changes.filter(change => sums.get(placeOf(change)))
    const counts = countsOf(db, changed, since).filter(({billId}) => !sure.includes(billId))
    for (const {billId} of counts) ids.add(billId)
    for (const change of changed) {
      const count = counts.findLast(count => isCountOf(count, change))
      if (count) asked.set(placeOf(change), {count, change, isVoid})
    }
  }
  const [first] = asked.values()
  if (!first) return
  const told = lineOfEach([...asked.values()], ({count, change, isVoid}) => {
    const goods = [change.matId, change.spec1, change.spec2].filter(Boolean).map(nameOf).join(' ')
    const [, month, day] = count.time.slice(0, 10).split('-').map(Number)
    const found = `${month}月${day}日盘点为${fromInt(count.expectInvNum, 4)}（${count.billNo}）`
    return `${goods} ${found}，${isVoid ? '作废' : '保存'}后库存为${fromInt(sumOf(db, ledgers.stock, change), 4)}`
  })
  const {billId, billNo} = first.count
  throw new Question(`${told.join('\n')}，请核对`, {
    ids: [...ids],
    first: {id: billId, billNo, type: 'count'},
  })
}
