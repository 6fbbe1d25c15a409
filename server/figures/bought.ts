import type {Material} from '../fixed/goods'
import {fabricBaseUnit} from '../kinds/basedata/parameter'
import {conversionSettings} from '../kinds/material/units'
import type {Books} from '../store/books'
import {name, type Sql, sql} from '../store/db'

/**
 * What a bill's line says was bought, in the unit in which its `material` is bought today: a hundred buttons and five packs are
 * six packs. Where nobody has said how the units convert it stays as it is.
 */
export function inTodaysUnit(books: Books, material: Material, num: Sql): Sql {
  const settings = conversionSettings(books)
  // A number is bound as a fraction, and `1015.0` is no key of any rate.
  const baseUnit = sql`cast(${fabricBaseUnit(books).codeValue} as integer)`
  const [stock, bought] =
    material === 'fabric'
      ? [baseUnit, sql`material.numUnit`]
      : [sql`material.numUnitIds`, sql`ifnull(material.purchaseNumUnitId, material.numUnitIds)`]
  const today = material === 'fabric' || settings.accessories ? bought : stock
  const sizeOf = (unit: Sql) => sql`case when ${unit} = ${stock} then 1.0
    when ${unit} = ${bought} and material.stockConversionRate > 0 then material.stockConversionRate / 1e6
    else json_extract(material.rates, '$."' || ${unit} || '_' || ${stock} || '"') end`
  const unit = sql`line.originalNumUnitId`
  return sql`case when ifnull(${unit}, ${today}) is ${today} then ${num}
    else ifnull(cast(round(${num} * (${sizeOf(unit)}) / (${sizeOf(today)})) as integer), ${num}) end`
}

export type Bought = {matId: number; ordered: number; received: number}

/** For one plan, by material: ordered, and received with or without an order. In the purchase unit. */
export function boughtFor(books: Books, material: Material, planId: number): Bought[] {
  const lines = (bill: string, [ordered, received]: [Sql, Sql]) => sql`
    select material.id matId, ${ordered} ordered, ${received} received
    from ${name(`${material}${bill}`)} bill join ${name(`${material}${bill}_details`)} line on line.billId = bill.id
      join ${name(material)} material on material.id = ${name(`${material}Id`)}
    where bill.producePlanId = ${planId} and bill.flag > 0`
  const numOf = (num: Sql) => inTodaysUnit(books, material, num)
  return books.db.all<Bought>(sql`select matId, sum(ordered) ordered, sum(received) received
    from (${lines('PurOrder', [numOf(sql`line.num`), sql`0`])}
      union all ${lines('PurBill', [sql`0`, numOf(sql`line.originalNum`)])}) group by matId`)
}
