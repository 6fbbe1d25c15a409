import {type Material, matTypes} from '../fixed/goods'
import type {Books} from '../store/books'
import {anyOf, join, name, type Row, type Sql, sql} from '../store/db'
import {sum} from '../store/num'
import type {StockMove} from './post'
import {awaited} from './purchases'

/** Of all warehouses or of one. What factories hold of it, and what isn't fit for use, is not in stock. */
const inWarehouses = ({who}: Books, invId: number) => sql`stock join inventory on inventory.id = holder
  where stock.factoryId = ${who.factoryId} and quality = 1 and ${invId} in (0, holder)`

/** How much there is of each material, in its stock unit. */
export function stockOf(books: Books, matIds: number[], invId = 0): Map<number, number> {
  const rows = books.db.all<{matId: number; num: number}>(sql`select matId, sum(num) num
    from ${inWarehouses(books, invId)} and matId ${anyOf(matIds)} group by matId`)
  return new Map(rows.map(({matId, num}) => [matId, num]))
}

/** Whether any of it lies in this warehouse, for a list of goods. */
export const isStockedIn = (books: Books, invId: number) => sql`id in (select matId
  from ${inWarehouses(books, invId)} group by matId, spec1, spec2, batchNo having sum(num) <> 0)`

/** For choosers of where something is taken from: who was disabled is emptied first. */
export const isInUse = (holder: 'inventory' | 'processingFactory' | 'staff') =>
  sql`(${name(holder)}.flag = 1 or exists (select 1 from stock where holder = ${name(holder)}.id and num <> 0))`
/** For lists of what there is. */
export const isInUseOrStock = (books: Books, material: Material) => sql`(flag = 1 or id in (select matId
  from ${inWarehouses(books, 0)} and matType = ${matTypes[material]} and num <> 0))`

export type SkuStock = {
  skuId: number
  matId: number
  invId: number
  /** Fabric: the colour number. Accessories: the measure, then the colour. */
  spec1: number
  spec2: number
  num: number
  batches: {batchNo: string; num: number}[]
  /** Ordered for this warehouse and still to come, in the purchase unit. */
  awaited: number
}

type Asked = {matIds?: number[]; skuIds?: number[]; invId?: number}

/** Of many SKUs at once: what of each is in each warehouse, in which batches, and what is still to come. */
export function skuStock(books: Books, material: Material, {matIds = [], skuIds = [], invId = 0}: Asked): SkuStock[] {
  const asked = skuIds.length ? sql`id ${anyOf(skuIds)}` : sql`matId ${anyOf(matIds)}`
  const skus = books.db.all(sql`select id, matId, spec1, spec2 from sku where ${asked}`)
  const keyOf = ({matId, spec1, spec2}: Row) => `${matId}_${spec1}_${spec2}`
  const ids = new Map(skus.map(sku => [keyOf(sku), sku.id as number]))
  const wanted = skuIds.length ? skus.map(sku => sku.matId) : matIds

  const rows = books.db.all(sql`select matId, holder invId, spec1, spec2, batchNo, sum(num) num
    from ${inWarehouses(books, invId)} and matType = ${matTypes[material]}
    and matId ${anyOf(wanted)}
    group by matId, holder, spec1, spec2, batchNo having sum(num) <> 0 order by matId, holder, spec1, spec2, batchNo`)
  const coming = books.db.all(sql`select matId, invId, spec1, spec2, sum(num) awaited
    from ${awaited(books, material, wanted)} where ${invId} in (0, invId) group by matId, invId, spec1, spec2`)
  const places = Map.groupBy([...rows, ...coming], row => `${keyOf(row)}_${row.invId}`)
  return [...places.values()].flatMap(found => {
    const [{matId, invId, spec1, spec2} = {}] = found as [Row]
    const skuId = ids.get(`${matId}_${spec1}_${spec2}`) ?? 0
    if (skuIds.length && !skuId) return []
    const batches = found.flatMap(({batchNo, num}) => (num ? {batchNo, num} : []))
    const num = sum(batches.map(batch => batch.num))
    return [{skuId, matId, invId, spec1, spec2, num, batches, awaited: found.at(-1)?.awaited ?? 0}]
  })
}

/** What is fit for use of one SKU and batch at one place. */
export const stockAt = (
  {db, who}: Books,
  {matId, spec1, spec2, batchNo, holder}: Pick<StockMove, 'matId' | 'spec1' | 'spec2' | 'batchNo' | 'holder'>,
): number =>
  db.get(sql`select num from stock where factoryId = ${who.factoryId} and matId = ${matId} and spec1 = ${spec1 ?? 0}
    and spec2 = ${spec2 ?? 0} and batchNo = ${batchNo ?? ''} and holder = ${holder} and quality = 1`)?.num ?? 0

/** Garments of one quality in all warehouses or in one: sql`select … from ${it} and matId = …`. */
export const garmentsInStock = ({who}: Books, quality: number, invId: number) => sql`
  stock join inventory on inventory.id = holder
  where stock.factoryId = ${who.factoryId} and matType = 3 and quality = ${quality} and ${invId} in (0, holder)`

/**
 * What of some goods has come into warehouses and gone out, by bill, warehouse, SKU and batch. What an edit or a void
 * took back isn't there. The plus keeps SQLite from going through all that the factory ever moved.
 */
export const standingMoves = ({who}: Books, matType: number, quality: number, where: Sql[]) => sql`
  (select billId, billType, time, holder, spec1, spec2, batchNo, sum(num) num, min(at) at
  from stock_move join inventory on inventory.id = holder
  where +stock_move.factoryId = ${who.factoryId} and matType = ${matType} and quality = ${quality}
    and ${join(where, ' and ')}
  group by billId, billType, time, holder, spec1, spec2, batchNo having sum(num) <> 0)`
