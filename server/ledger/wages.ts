import {anyOf, type Db, type Sql, sql} from '../store/db'
import type {RecordOf} from '../store/kind'

type Work = Pick<RecordOf<'wageLine'>, 'productId' | 'processId' | 'at'>

/**
 * What a good piece pays on some day: each process of a style has prices of its own, each from some day on. The plus keeps
 * the search with the few prices of the style, where hundreds of others have the same process.
 */
const priceOn = (styleId: Sql, processId: Sql, at: Sql) => sql`ifnull((
  select price from piecePrice prices join piecePrice_details line on prices.id = line.billId
  where prices.factoryId = (select factoryId from style where id = ${styleId}) and matProductId = ${styleId} and flag = 1
    and +line.processId = ${processId} and ifnull(startDate, '') <= substr(${at}, 1, 10)
  order by ifnull(startDate, '') desc limit 1), 0)`

export const priceOf = (db: Db, {productId, processId, at}: Work): number =>
  db.get(sql`select ${priceOn(sql`${productId}`, sql`${processId}`, sql`${at}`)} price`)?.price

/** The same as it was known when a bill was entered, for its day: ids count up over all tables. */
export const priceBefore = (db: Db, {productId, processId}: Omit<Work, 'at'>, bill: {id: number; billTime: string}) =>
  (db.get(sql`select price from piecePrice_details
    where billId = (select max(id) from piecePrice where matProductId = ${productId} and id < ${bill.id})
      and +processId = ${processId} and ifnull(startDate, '') <= substr(${bill.billTime}, 1, 10)
    order by ifnull(startDate, '') desc limit 1`)?.price as number | undefined) ?? 0

/** Work of these processes that was done from some day on is paid by the prices that hold now. All other work keeps its own. */
export function reprice(db: Db, styleId: number, processIds: number[], from: string) {
  const done = sql`productId = ${styleId} and processId ${anyOf(processIds)} and at >= ${from}`
  // The prices have a processId of their own: without its table's name a line would be held against that.
  const price = priceOn(sql`wageLine.productId`, sql`wageLine.processId`, sql`wageLine.at`)
  db.run(sql`update wageLine set price = ${price} where ${done}`)
}

/**
 * Each piece of paid work in a time: bundles that workers handed in, and what they brought back of outsourced work, at
 * its own price. `total` is exact, to the ten-thousandth: a wage is rounded once, when all of it has been added up.
 */
export const wages = (factoryId: number, from: string, to: string) => sql`
  (select *, num * price / 10000 total from
    (select workerId, at, productId, processId, price, num from wageLine
      where factoryId = ${factoryId} and at between ${from} and ${to} and flag > 0
    union all select processVuzavadId, bill.billTime, productId, processId, price, totalQualifiedNum
      from processReceiveBill bill join producePlan plan on plan.id = producePlanId
      where bill.factoryId = ${factoryId} and bill.billTime between ${from} and ${to} and bill.flag > 0
        and processorTypeId = 1))`
