/*
 * Answers what a supplier last asked for each SKU of the wanted fabrics or accessories, beside the
 * material's own purchase price. The two exported operations take supplier and material ids from
 * the request and choose the table, purchase orders or purchase-ins; `lastPrices` does the reading
 * for both. It finds the newest priced line per SKU, groups these by material and hangs them on
 * the factory's own materials.
 */
import type {Material} from '../../fixed/goods'
import {conversionSettings} from '../../kinds/material/units'
import {billTable, orderTable} from '../../kinds/purchase/goods'
import type {SignedIn} from '../../request/operation'
import type {Books} from '../../store/books'
import {anyOf, name, type Row, sql} from '../../store/db'
import {under} from '../../store/names'
import {fromInt} from '../../store/num'

/** In which accessories are bought now. */
const settingsUnit = (books: Books) =>
  conversionSettings(books).accessories ? sql`ifnull(purchaseNumUnitId, numUnitIds)` : sql`numUnitIds`

type Asked = {providerId: number; ids: number[]}

type SkuPrice<M extends Material> = Record<`${M}SkuId`, number> & {price: number}
type Prices<M extends Material> = Record<`${M}Id`, number> & {
  providerId: number
  originPrice: number
  originPriceDetails?: SkuPrice<M>[]
  details: SkuPrice<M>[]
}

/** What a supplier asked last for each SKU, in his orders or purchase-ins, beside the material's own price. */
function lastPrices<M extends Material>(
  books: Books,
  material: M,
  table: string,
  {providerId, ids}: Asked,
): Prices<M>[] {
  const {db, who} = books
  const matId = name(`${material}Id`)
  const [skus, specs] =
    material === 'fabric'
      ? [sql`fabric_details`, sql`sku.colorId is line.colorId`]
      : [sql`accessories_details`, sql`sku.spec1Id is line.spec1Id and sku.spec2Id is line.spec2Id`]
  // A price per pack says nothing about a button.
  const now = material === 'fabric' ? sql`numUnit` : settingsUnit(books)
  // With max() SQLite takes the other columns from the row in which the largest value stands.
  const found =
    db.all(sql`select sku.billId matId, sku.id skuId, line.price, max(bill.billTime || printf('%016d', line.id))
    from ${name(`${table}_details`)} line join ${name(table)} bill on bill.id = line.billId
      join ${skus} sku on sku.billId = line.${matId} and ${specs}
      join ${name(material)} material on material.id = line.${matId}
    where line.${matId} ${anyOf(ids)} and line.price > 0 and line.num > 0 and bill.flag > 0
      and ifnull(originalNumUnitId, ${now}) is ${now}
      and +bill.factoryId = ${who.factoryId} and +bill.providerId = ${providerId}
    group by sku.id`)
  // A material for which the supplier has no such line is missing from this map.
  const last = Map.groupBy(found, row => row.matId)
  const prices = (rows: Row[]) =>
    rows.map(
      (row): SkuPrice<M> => ({
        ...under(`${material}SkuId` as const, row.skuId as number),
        price: fromInt(row.price ?? 0, 4),
      }),
    )
  // The `+` keeps SQLite from using an index on factoryId, so the ids lead the search. An id of
  // another factory finds no row and gets no entry in the answer.
  const own = db.all(sql`select id, purPrice from ${name(material)}
    where +factoryId = ${who.factoryId} and id ${anyOf(ids)} order by id`)
  // Each material found is answered, with empty `details` if the supplier never priced it. For
  // fabrics the spread of `false` adds nothing, so they have no `originPriceDetails`.
  return own.map(({id, purPrice}) => ({
    ...under(`${material}Id` as const, id as number),
    providerId,
    originPrice: fromInt(purPrice, 4),
    ...(material === 'accessories' && {
      originPriceDetails: prices(db.all(sql`select id skuId, price from accessories_details where billId = ${id}`)),
    }),
    details: prices(last.get(id) ?? []),
  }))
}

const answer = <R>(rows: R[]) => ({rows, total: rows.length})

type Source = 'order' | 'bill'
const tables = {order: orderTable, bill: billTable}

/** Of one supplier: `fabricIds` or `accessoriesIds`. */
export const lastPricesOf = <M extends Material>(material: M, source: Source, {right}: Pick<SignedIn, 'right'>) =>
  ({
    right,
    run: (sent, books) =>
      answer(
        lastPrices(books, material, tables[source](material), {
          providerId: sent.id('providerId'),
          ids: sent.ids(`${material}Ids`),
        }),
      ),
  }) satisfies SignedIn

/** Of several suppliers at once, each for his own fabrics. */
export const lastPricesOfSeveral = ({right}: Pick<SignedIn, 'right'>) =>
  ({
    right,
    // A fabric asked of two suppliers comes back twice, told apart by `providerId`.
    run: (sent, books) =>
      answer(
        sent.list('details').flatMap(asked =>
          lastPrices(books, 'fabric', orderTable('fabric'), {
            providerId: asked.id('providerId'),
            ids: asked.ids('fabricIds'),
          }),
        ),
      ),
  }) satisfies SignedIn
