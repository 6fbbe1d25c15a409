import {type Numeric, numberUtil} from '@/core/numberUtil'
import {airGapOf, figure} from './arithmetic'

type Id = number | string | null | undefined

/** What the factory has set: whether a material may be bought in another unit than it is kept in. */
export type ConversionSettings = {
  fabric: boolean
  accessories: boolean
  /** In which all cloth is kept while it is converted. */
  fabricBaseUnit: {value: Id; name: string}
}

/** The fields of a material's header that say what it is counted in. */
export type UnitFields = {
  /** Of fabric: 1 cloth, 2 yarn. */
  typeId?: Id
  /** Fabric. */
  numUnit?: Id
  /** Accessories: kept in, bought in. */
  numUnitIds?: Id
  purchaseNumUnitId?: Id
  stockConversionRate?: Numeric
}

/** Prices and orders are in the purchase unit, stock and usage in the stock unit. */
export type Units = {
  purchaseUnit: Id
  stockUnit: Id
  /** Whether purchases are converted at all: only then an air gap counts. */
  isConverted: boolean
  /** Stock units in one purchase unit. Missing where they differ and nobody has said it: it can't be bought then. */
  rate?: number
}

const isSame = (a: Id, b: Id) => !a || !b || String(a) === String(b)

function unitsOf(isConverted: boolean, purchaseUnit: Id, stockUnit: Id, typed: Numeric): Units {
  if (!isConverted || isSame(purchaseUnit, stockUnit)) return {purchaseUnit, stockUnit, isConverted, rate: 1}
  const rate = figure(typed) ?? 0
  return {purchaseUnit, stockUnit, isConverted, ...(rate > 0 && {rate})}
}

/** Cloth is kept in the factory's base unit while it is converted; yarn always as it was bought. */
export function fabricUnits(fabric: UnitFields, settings: ConversionSettings): Units {
  const isConverted = settings.fabric && String(fabric.typeId ?? 1) === '1'
  const stockUnit = isConverted ? settings.fabricBaseUnit.value || fabric.numUnit : fabric.numUnit
  return unitsOf(isConverted, fabric.numUnit, stockUnit, fabric.stockConversionRate)
}

export function accessoryUnits(accessory: UnitFields, settings: ConversionSettings): Units {
  const {numUnitIds, purchaseNumUnitId, stockConversionRate} = accessory
  const purchaseUnit = settings.accessories ? purchaseNumUnitId || numUnitIds : numUnitIds
  return unitsOf(settings.accessories, purchaseUnit, numUnitIds, stockConversionRate)
}

/** What a purchase's line says of itself. */
export type BoughtFields = {originalNumUnitId?: Id; originalNum?: Numeric; stockConversionRate?: Numeric}

/**
 * A line keeps the unit that it was bought in, and once it was received its rate too, whatever the factory or the
 * material's record have it by now.
 */
export function unitsOfBought(
  units: Units,
  {originalNumUnitId, originalNum, stockConversionRate}: BoughtFields,
): Units {
  if (!originalNumUnitId) return units
  const known = figure(stockConversionRate)
  const isReceived = originalNum !== undefined
  const own = isReceived || !isSame(originalNumUnitId, units.stockUnit) ? known : 1
  const rate = own || (isReceived ? 1 : undefined)
  return {
    purchaseUnit: originalNumUnitId,
    stockUnit: units.stockUnit,
    isConverted: units.isConverted || rate !== 1,
    ...(rate !== undefined && {rate}),
  }
}

/** Stock units that one purchase unit is expected to bring: a roll holds less cloth than it weighs. */
export const yieldOf = ({isConverted, rate = 1}: Pick<Units, 'isConverted' | 'rate'>, airGap?: unknown): number =>
  isConverted ? numberUtil.accMul(rate, numberUtil.accMul(airGapOf(airGap), 0.01)) : rate

/** What a bought quantity adds to the stock; nothing can be said without a rate. */
export function stockQuantity(
  num: Numeric,
  {isConverted, rate}: Pick<Units, 'isConverted' | 'rate'>,
  airGap?: unknown,
): number | undefined {
  if (!isConverted) return figure(num) ?? 0
  if (rate === undefined) return
  const {accMul, toFixed} = numberUtil
  return toFixed(accMul(accMul(figure(num) ?? 0, accMul(airGapOf(airGap), 0.01)), rate), 2)
}

const measures =
  /千克|公斤|市斤|毫克|[克斤吨两磅米码尺寸]|厘|毫|公分|公里|[平立]方|英|市|盎司|\b(kg|g|t|lbs?|oz|km|m|cm|mm|yds?|y|ft|in)\b|㎡/gi

/** Lengths and weights can be divided; pieces, rolls and packs can't. Nothing is known of a unit without a name. */
export const isMeasured = (unitName?: unknown): boolean =>
  !String(unitName ?? '')
    .replace(measures, '')
    .replace(/[\s/()（）.]/g, '')
