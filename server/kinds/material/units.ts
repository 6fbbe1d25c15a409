import {accessoryUnits, type ConversionSettings, fabricUnits, type Units} from '@/core/material/units'
import {awaited, unitIsOrdered} from '../../ledger/purchases'
import type {Books} from '../../store/books'
import {type Row, sql} from '../../store/db'
import {fromInt} from '../../store/num'
import {Refusal} from '../../store/refusal'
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
export function unitsOf(material: 'fabric' | 'accessories', record: Row, settings: ConversionSettings): Units {
  const {stockConversionRate: rate} = record
  const fields = {...record, stockConversionRate: rate == null ? rate : fromInt(rate, 6)}
  return material === 'fabric' ? fabricUnits(fields, settings) : accessoryUnits(fields, settings)
}

/** What a garment takes of yarn is reckoned from its grams: in another unit every need would be wrong. */
export function refuseOddYarnUnit(books: Books, {numUnit, typeId}: Row, old?: Row) {
  if (!numUnit || (old?.numUnit === numUnit && old?.typeId === typeId)) return
  const {codeName} = books.find('dict', numUnit)
  if (!/千克|公斤|kg/i.test(codeName)) throw new Refusal('毛纱的用量按千克计算，单位请选择“千克”')
}

/** What is in stock, or ordered and still to come, can't come to be counted in something else. */
export function refuseRelabelling(books: Books, material: 'fabric' | 'accessories', now: Row, old: Row) {
  const settings = conversionSettings(books)
  const [before, after] = [old, now].map(record => unitsOf(material, record, settings)) as [Units, Units]
  const isOther = (unit: 'stockUnit' | 'purchaseUnit') =>
    !!Number(before[unit]) && Number(before[unit]) !== Number(after[unit] ?? 0)
  const inStock = sql`select 1 from stock where matId = ${now.id} and num <> 0 and factoryId = ${books.who.factoryId}`
  if (isOther('stockUnit') && books.db.get(inStock)) throw new Refusal('已有库存，不能更改单位')
  const ordered = isOther('purchaseUnit') && books.db.get(sql`select id from ${awaited(books, material, [now.id])}`)
  if (!ordered) return
  const {billNo} = books.find(`${material}PurOrder`, ordered.id)
  throw new Refusal(unitIsOrdered(billNo))
}
