import type {StockMove} from '../../ledger/post'
import {inOtherUnit, recount} from '../../ledger/recount'
import type {Books} from '../../store/books'
import {anyOf, type Db, join, name, type Sql, sql} from '../../store/db'
import {Refusal} from '../../store/refusal'
import {allTables, type Column} from '../../store/tables'
import {newId} from '../../store/write'
import {fabricBaseUnit} from '../basedata/parameter'
import {countedNow, usagesOf} from './units'

/** Cloth that is bought in another unit than the factory's own: whether that is converted decides what it is kept in. */
const clothInOtherUnits = (books: Books) =>
  books.db.all(sql`select id, name, stockConversionRate from fabric where factoryId = ${books.who.factoryId}
    and ifnull(typeId, 1) = 1 and numUnit <> ${Number(fabricBaseUnit(books).codeValue)}`)

/** What speaks against keeping cloth in another unit from now on. */
export const clothInTheWay = (books: Books) =>
  countedNow(books, 'fabric', anyOf(clothInOtherUnits(books).map(cloth => cloth.id)), '不能更改换算设置')

/** From now on these are kept in another unit. */
export const countAnew = ({db}: Books, cloths: number[]) =>
  db.run(sql`update fabric set countedSince = ${newId(db)} where id ${anyOf(cloths)}`)

/**
 * Garments go on taking the same cloth: 0.25 kg are 1 m where a kilogram gives four. So does all that was ever bought,
 * issued and made of it, or statistics would add metres to kilograms. Answers what rounding leaves of the stock.
 */
export function convertCloth(books: Books, isOn: boolean): StockMove[] {
  const {db} = books
  const cloths = clothInOtherUnits(books)
  const ids = anyOf(cloths.map(({id}) => id))
  const unrated = new Map(
    cloths.flatMap(({id, name, stockConversionRate}) => (stockConversionRate ? [] : [[id, name]])),
  )
  const usages = db.all(sql`select * from ${usagesOf(books, 'fabric', ids)}`)
  const unknown = usages.find(({matId}) => unrated.has(matId))
  if (unknown)
    throw new Refusal(
      `${unknown.label}使用的“${unrated.get(unknown.matId)}”没有换算率，用量无法换算。请先在它的详情里填写换算率`,
    )
  countAnew(books, [...unrated.keys()])

  const times = isOn ? sql`stockConversionRate / 1e6` : sql`1e6 / stockConversionRate`
  const counted = sql`(select id material, ifnull(countedSince, 0) since, ${times} times from fabric
    where id ${ids} and stockConversionRate > 0)`
  db.run(sql`update style_fabrics set ${converted('dosage')} from ${counted} where fabricId = material`)
  db.run(sql`update producePlan_fabrics set ${converted('dosage')} from ${counted} where fabricId = material
    and (billId > since or billId in (select id from producePlan where flag in (0, 1)))`)
  // Whoever has one of them open would save the old amounts.
  for (const [id, [usage]] of Map.groupBy(usages, usage => usage.ownerId)) books.change(usage?.owner, id, {})
  convertBills(db, counted)
  return recount(db, counted)
}

const converted = (column: string) => sql`${name(column)} = ${inOtherUnit(name(column))}`

/** Whether it says how much there was in the unit in which goods are kept. */
const isKeptIn = ({unit}: Column) => unit === 'stock'

function convertBills(db: Db, counted: Sql) {
  // An air gap is asked for only while cloth is converted: from now on the rate tells of it too.
  const rate = sql`(ifnull(stockConversionRate, 1e6) * iif(airGap > 0, airGap / 1e8, 1))`
  db.run(sql`update fabricPurBill_details set stockPrice = cast(round(stockPrice / times) as integer),
    stockConversionRate = ${inOtherUnit(rate)}, airGap = null
    from ${counted} where fabricId = material and billId > since`)
  for (const {table, kind, own, lists} of allTables())
    for (const {table: place, columns} of kind.moves?.[1] ? lists : []) {
      const cloth = columns.find(({ref}) => ref === 'fabric' || ref === 'goods')
      if (!cloth) continue
      const [bills, lines] = [name(table), name(place)]
      const which = sql`${name(cloth.name)} = material and billId > since`
      const goods = columns.filter(
        column => column === cloth || [...(cloth.specs ?? []), 'batchNo'].includes(column.name),
      )
      const alike = join(
        goods.map(column => name(column.name)),
        ', ',
      )
      // Each line adds to those before it: together they come to what the bill has booked of the same goods.
      for (const amount of columns.filter(isKeptIn).map(column => name(column.name)))
        db.run(sql`update ${lines} set ${amount} = ${inOtherUnit(sql`upTo`)} - ${inOtherUnit(sql`(upTo - ${amount})`)}
          from (select id self, times, sum(${amount}) over (partition by billId, ${alike} order by id) upTo
            from ${lines} join ${counted} on ${which}) where id = self`)
      const changed = sql`in (select billId from ${lines} join ${counted} on ${which})`
      if (own.some(column => column.name === 'totalNum' && isKeptIn(column)))
        db.run(sql`update ${bills} set totalNum = (select sum(num) from ${lines} where billId = ${bills}.id)
          where id ${changed}`)
      for (const table of [bills, sql`bill`]) db.run(sql`update ${table} set ver = ver + 1 where id ${changed}`)
    }
}
