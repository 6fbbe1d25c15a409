import {costOf, type Garments, neededFor, usedBy} from '@/core/material/arithmetic'
import {isYarnMade} from '@/core/material/specs'
import {type Units, yieldOf} from '@/core/material/units'
import {parameterValue} from '../kinds/basedata/parameter'
import {conversionSettings, unitsOf} from '../kinds/material/units'
import {isFor, type UsageLine} from '../kinds/material/usageFields'
import type {Books} from '../store/books'
import {anyOf, type Row, sql} from '../store/db'
import {idsIn} from '../store/fields'
import type {ListsOf, RecordOf} from '../store/kind'
import {amountOf, fromInt, sum, toInt} from '../store/num'

type Style = RecordOf<'style'>

/** Garments of one colour and size. */
export type Cell = {spec1Id: number; spec2Id: number; pieces: number}

/** What one garment of a size weighs, in grams; nothing for garments that aren't made of yarn. */
export type GramsOf = ((sizeId: number) => number) | undefined

/** What the factory works with. */
export const productionOf = (books: Books) => parameterValue(books, 'type_of_production_item')

export function gramsOf(
  books: Books,
  {productionType, spec2FabricWeightMapping}: Pick<Style, 'productionType' | 'spec2FabricWeightMapping'>,
  production = productionOf(books),
): GramsOf {
  if (!isYarnMade(production, productionType)) return
  return sizeId => Number(spec2FabricWeightMapping?.[sizeId] ?? 0)
}

const plain = ({dosage, attrition}: UsageLine) => ({
  dosage: fromInt(dosage ?? 0, 6),
  attrition: attrition === null ? undefined : fromInt(attrition, 6),
})

const madeOf = (line: UsageLine, cells: Cell[], grams: GramsOf): Garments[] =>
  cells.filter(cell => isFor(line, cell)).map(({spec2Id, pieces}) => ({pieces, ...(grams && {grams: grams(spec2Id)})}))

/** With loss and without, in the stock unit. `grams` only for fabrics: no accessory is a share of the garment. */
export const needed = (line: UsageLine, cells: Cell[], overallLoss: number | null, grams?: GramsOf): number =>
  neededFor(plain(line), madeOf(line, cells, grams), overallLoss === null ? undefined : fromInt(overallLoss, 6))
export const used = (line: UsageLine, cells: Cell[], grams?: GramsOf): number =>
  usedBy(plain(line), madeOf(line, cells, grams))

type Lines = ListsOf<'style'>
type Usage = Lines['fabrics'][number] | Lines['accessories'][number]

export type CostLine<L extends Usage = Usage> = {
  line: L
  /** In the stock unit, with loss. */
  quantity: number
  /** For one purchase unit, in ten-thousandths. */
  price: number
  units: Units
  /** None where nobody has said how the units convert. */
  cents?: number
}

export type StyleCost = {
  color: number
  size: number
  fabrics: CostLine<Lines['fabrics'][number]>[]
  accessories: CostLine<Lines['accessories'][number]>[]
  processes: Lines['processes']
  otherCosts: Lines['otherCosts']
  /** What counts for nothing because nobody has said its price, or how its units convert. */
  unpriced: string[]
  cents: number
}

/** The size that costs are reckoned with: the middle one, unless somebody has chosen. */
const costSize = ({costSpec2Id, spec2Ids}: Style) => {
  const sizes = idsIn(spec2Ids)
  return costSpec2Id ?? sizes[Math.floor(sizes.length / 2)] ?? 0
}

/** The price of what a line names, for one purchase unit: each measure and colour has its own. */
export function skuPrices({db}: Books, lines: Row[]): (line: Row) => number {
  const keyOf = (id: unknown, {spec1Id, spec2Id}: Row) => `${id}_${spec1Id}_${spec2Id}`
  const skus = db.all(
    sql`select * from accessories_details where billId ${anyOf(lines.map(line => line.accessoriesId))}`,
  )
  const prices = new Map(skus.map(sku => [keyOf(sku.billId, sku), sku.price ?? 0]))
  return line => prices.get(keyOf(line.accessoriesId, line)) ?? 0
}

/** What one garment of each style costs, in its first colour, at the prices of today. */
export function costsOf(books: Books, styles: Style[]): Map<number, StyleCost> {
  const {db} = books
  const settings = conversionSettings(books)
  const found = styles.map(style => {
    const [color = 0] = idsIn(style.spec1Ids)
    const size = costSize(style)
    const isMade = sql`billId = ${style.id} and ifnull(productSpec1Id, ${color}) = ${color}`
    const fabrics = db.all<Lines['fabrics'][number]>(
      sql`select * from style_fabrics where ${isMade} order by showOrder, id`,
    )
    const accessories = db.all<Lines['accessories'][number]>(sql`select * from style_accessories
      where ${isMade} and ifnull(productSpec2Id, ${size}) = ${size} order by id`)
    const processes = books.lines('style', 'processes', style.id)
    return {style, color, size, fabrics, accessories, processes}
  })
  const fabrics = books.referred(
    'fabric',
    found.flatMap(style => style.fabrics),
    'fabricId',
  )
  const accessories = books.referred(
    'accessories',
    found.flatMap(style => style.accessories),
    'accessoriesId',
  )
  const processes = books.referred(
    'process',
    found.flatMap(style => style.processes),
    'processId',
  )
  const priceOf = skuPrices(
    books,
    found.flatMap(style => style.accessories),
  )

  return new Map(
    found.map(({style, color, size, ...lines}) => {
      const cells = [{spec1Id: color, spec2Id: size, pieces: 1}]
      const costLine = <L extends Usage>(
        line: L,
        quantity: number,
        price: number,
        units: Units,
        airGap?: number,
      ): CostLine<L> => ({
        line,
        quantity,
        price,
        units,
        ...(units.rate && {cents: toInt(costOf(quantity, fromInt(price, 4), yieldOf(units, airGap)), 2)}),
      })
      const grams = gramsOf(books, style)
      const cost = {
        color,
        size,
        fabrics: lines.fabrics.map(line => {
          const fabric = fabrics.get(line.fabricId)
          const quantity = needed(line, cells, style.overallAttrition, grams)
          const units = unitsOf('fabric', fabric ?? {}, settings)
          return costLine(line, quantity, fabric?.purPrice ?? 0, units, fromInt(fabric?.airGap ?? 0, 6))
        }),
        accessories: lines.accessories.map(line => {
          const units = unitsOf('accessories', accessories.get(line.accessoriesId) ?? {}, settings)
          return costLine(line, needed(line, cells, style.accessoriesOverallAttrition), priceOf(line), units)
        }),
        processes: lines.processes,
        otherCosts: books.lines('style', 'otherCosts', style.id),
      }
      const cents = sum([
        ...[...cost.fabrics, ...cost.accessories].map(line => line.cents ?? 0),
        ...cost.processes.map(process => amountOf(10_000, process.price)),
        ...cost.otherCosts.map(other => other.money ?? 0),
      ])
      const isUnpriced = ({quantity, price, cents}: CostLine) => quantity > 0 && (!price || cents === undefined)
      const unpriced = [
        ...cost.fabrics.filter(isUnpriced).map(({line}) => fabrics.get(line.fabricId)?.name),
        ...cost.accessories.filter(isUnpriced).map(({line}) => accessories.get(line.accessoriesId)?.name),
        ...cost.processes.filter(({price}) => !price).map(({processId}) => processes.get(processId)?.name),
      ]
      return [style.id, {...cost, unpriced: [...new Set(unpriced.map(name => name ?? ''))], cents}]
    }),
  )
}
