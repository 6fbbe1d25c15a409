import {DictCodes} from '@/core/enums'
import {isYarnMade} from '@/core/material/specs'
import {accessoryUnits, type ConversionSettings, fabricUnits, type Units} from '@/core/material/units'
import {type Material, yarn} from '../../fixed/goods'
import {awaited, unitIsOrdered} from '../../ledger/purchases'
import type {Books} from '../../store/books'
import {name, type Row, type Sql, sql} from '../../store/db'
import {someOf} from '../../store/names'
import {fromInt} from '../../store/num'
import {Refusal} from '../../store/refusal'
import {newId} from '../../store/write'
import {fabricBaseUnit, parameterValue} from '../basedata/parameter'

export function conversionSettings(books: Books): ConversionSettings {
  const {codeValue, codeName} = fabricBaseUnit(books)
  return {
    fabric: parameterValue(books, 'enable_fabric_pur_in_unit_conversion') === '1',
    accessories: parameterValue(books, 'enable_accessories_pur_in_unit_conversion') === '1',
    fabricBaseUnit: {value: codeValue, name: codeName},
  }
}

/** What a stored fabric or accessory is bought in and kept in. */
export function unitsOf(material: Material, record: Row, settings: ConversionSettings): Units {
  const {typeId, numUnit, numUnitIds, purchaseNumUnitId, stockConversionRate: rate} = record
  const stockConversionRate = rate == null ? rate : fromInt(rate, 6)
  const fields = {typeId, numUnit, numUnitIds, purchaseNumUnitId, stockConversionRate}
  return material === 'fabric' ? fabricUnits(fields, settings) : accessoryUnits(fields, settings)
}

/** Stock units in a purchase unit, as typed for each pair of units: whoever turns one back has its rate again. */
export type Rates = Record<string, number>
export const pairOf = (purchaseUnit: unknown, stockUnit: unknown) => `${purchaseUnit}_${stockUnit}`
export const withRate = (rates: Rates | null = null, pair: string, rate: number | null): Rates | null =>
  rate ? {...rates, [pair]: fromInt(rate, 6)} : rates

/**
 * Units that are the kilogram, however it is written. A bag of 25 kg isn't. That in which there is yarn was one when it was
 * chosen, and stays so whatever it is called by now.
 */
export const isKilogram = sql`(codeName <> '' and
  trim(replace(replace(replace(lower(codeName), '千克', ''), '公斤', ''), 'kg', ''), ' /()（）') = ''
  or typeId = ${DictCodes.FabricUnit} and exists (select 1 from fabric where typeId = ${yarn} and numUnit = dict.id))`

/** Of a roll no more than all is cloth. What stood there before stays. */
export function refuseWideGap(airGap: number | null, before?: number | null) {
  if (airGap && fromInt(airGap, 6) > 100 && airGap !== before) throw new Refusal('空差不能大于100%')
}

/** What is counted in a unit: whoever calls it something else converts none of it. */
export const countedIn = ({db}: Books, unitId: number): string =>
  someOf(
    db
      .all(sql`select name from fabric where numUnit = ${unitId}
        union all select name from accessories where ${unitId} in (numUnitIds, purchaseNumUnitId)
        union all select label from style where numUnitId = ${unitId}`)
      .map(({name}) => `“${name}”`),
  )

/** What a garment takes of yarn is reckoned from its grams: in another unit every need would be wrong. */
export function refuseOddYarnUnit(books: Books, {numUnit, typeId}: Row, old?: Row) {
  if (!numUnit || (old?.numUnit === numUnit && old?.typeId === typeId)) return
  if (!books.db.get(sql`select 1 from dict where id = ${numUnit} and ${isKilogram}`))
    throw new Refusal('毛纱的用量按千克计算，单位请选择“千克”')
}

/** Styles, and plans that aren't finished, with usages of some of these materials: what a garment takes of each. */
export const usagesOf = ({who}: Books, material: Material, which: Sql): Sql => {
  const matId = name(`${material}Id`)
  const lines = (owner: 'style' | 'producePlan', label: Sql, isRunning: Sql) => sql`
    select line.id, ${owner} owner, owner.id ownerId, ${label} label, productionType, ${matId} matId, dosage
    from ${name(owner)} owner join ${name(`${owner}_${material === 'fabric' ? 'fabrics' : 'accessories'}`)} line
      on line.billId = owner.id
    where owner.factoryId = ${who.factoryId} and ${isRunning} and dosage <> 0 and ${matId} ${which}`
  return sql`(${lines('style', sql`'款号' || owner.label`, sql`true`)}
    union all ${lines('producePlan', sql`'生产计划' || billNo`, sql`owner.flag in (0, 1)`)})`
}

/**
 * What of some materials is counted in the present unit: where it lies, or which running plan has taken it. What factories were
 * given for others is used up, though the books still have it there.
 */
export function countedNow({db}: Books, material: Material, which: Sql, refused: string): string | undefined {
  const lying =
    db.get(sql`select goods.name, inventory.name place from stock join ${name(material)} goods on goods.id = matId
    join inventory on inventory.id = holder where matId ${which} and num <> 0`)
  if (lying) return `“${lying.place}”还有“${lying.name}”，按现在的单位计数，${refused}。请先用完它，或调整为0`
  const taken = db.get(sql`select goods.name, billNo from progress join producePlan plan on plan.id = forBill
    join ${name(material)} goods on goods.id = part
    where part ${which} and step in ('issued', 'toppedUp') and num <> 0 and plan.flag in (0, 1)`)
  return taken && `生产计划${taken.billNo}已领用“${taken.name}”，按现在的单位计数，${refused}。请先结束它`
}

/** What is in stock, used in a style, or ordered and still to come, can't come to be counted in something else. */
export function refuseRelabelling(books: Books, material: Material, now: Row, old: Row) {
  const settings = conversionSettings(books)
  const [before, after] = [old, now].map(record => unitsOf(material, record, settings)) as [Units, Units]
  const isOther = (unit: 'stockUnit' | 'purchaseUnit') =>
    !!Number(before[unit]) && Number(before[unit]) !== Number(after[unit] ?? 0)
  const isYarn = material === 'fabric' && now.typeId === yarn
  const isOtherKind = isYarn !== (material === 'fabric' && old.typeId === yarn)
  const counted = isOther('stockUnit') && countedNow(books, material, sql`= ${now.id}`, '不能更改单位')
  if (counted) throw new Refusal(counted)
  if (isOther('stockUnit') || isOtherKind) {
    const production = parameterValue(books, 'type_of_production_item')
    // What is knitted takes a share of yarn, whatever that is counted in.
    const user = books.db
      .all(sql`select label, productionType, owner from ${usagesOf(books, material, sql`= ${now.id}`)}`)
      .find(({productionType}) =>
        material === 'fabric' && isYarnMade(production, productionType) ? isOther('stockUnit') && !isYarn : true,
      )
    const what = isOtherKind ? '面料类型' : '单位'
    // What a plan has begun with stays with it, also where its style has gone over to another.
    const first = user?.owner === 'producePlan' ? '请先结束它' : '请先去掉它的用量'
    if (user) throw new Refusal(`${user.label}的用量按原来的${what}计算，不能更改${what}。${first}`)
  }
  if (isOther('stockUnit')) now.countedSince = newId(books.db)
  const ordered = isOther('purchaseUnit') && books.db.get(sql`select id from ${awaited(books, material, [now.id])}`)
  if (!ordered) return
  const {billNo} = books.find(`${material}PurOrder`, ordered.id)
  throw new Refusal(unitIsOrdered(billNo))
}
