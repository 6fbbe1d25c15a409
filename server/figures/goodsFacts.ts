import {hexColorIn} from '@/core/material/specs'
import {type Material, type MatType, matTypes} from '../fixed/goods'
import {fabric, garments} from '../kinds/inventory/goods'
import {conversionSettings, unitsOf} from '../kinds/material/units'
import type {Books} from '../store/books'
import {captioned, namesOf, pictured, telling} from '../store/captions'
import type {Row} from '../store/db'

const tables = {1: 'fabric', 2: 'accessories', 3: 'style'} as const

/** The name of the unit in which each of some goods is kept. */
export const stockUnitNames = (goods: Map<number, Row>, matType: MatType, books: Books) =>
  unitNames(goods, matType, books, 'stockUnit')

function unitNames(
  goods: Map<number, Row>,
  matType: MatType,
  books: Books,
  unit: 'stockUnit' | 'purchaseUnit',
): Map<number, string> {
  const settings = conversionSettings(books)
  const unitOf = (record: Row): number =>
    matType === garments
      ? record.numUnitId
      : Number(unitsOf(matType === fabric ? 'fabric' : 'accessories', record, settings)[unit] ?? 0)
  const units = namesOf(books.db, 'dict', [...goods.values()].map(unitOf).filter(Boolean))
  return new Map([...goods].map(([id, record]) => [id, units.get(unitOf(record)) ?? '']))
}

type UnitSums<Sums> = {byUnit: (Sums & {unit: string})[]}

/**
 * Metres and kilograms add up to nothing: the same sums of what is kept, or bought, in each unit stand beside those of all.
 */
export function sumsByUnit<Line extends {matId: number}, Sums extends object>(
  books: Books,
  material: Material,
  lines: Line[],
  sumsOf: (lines: Line[]) => Sums,
  unit: 'stockUnit' | 'purchaseUnit' = 'stockUnit',
): UnitSums<Sums> {
  const units = unitNames(books.referred(material, lines, 'matId'), matTypes[material], books, unit)
  const groups = Map.groupBy(lines, ({matId}) => units.get(matId) ?? '')
  return {byUnit: [...groups].map(([unit, lines]) => ({unit, ...sumsOf(lines)}))}
}

/** The goods at which `matId` of these lines points, with the name of that unit. */
function goodsIn(lines: Row[], matType: MatType, books: Books): Map<number, Row> {
  const found: Map<number, Row> = books.referred(tables[matType], lines, 'matId')
  const units = stockUnitNames(found, matType, books)
  return new Map([...found].map(([id, record]) => [id, {...record, unitName: units.get(id)}]))
}

export function addUnitNames<R extends Row>(lines: R[], matType: number, books: Books) {
  const found = lines.length ? goodsIn(lines, matType as MatType, books) : new Map<number, Row>()
  return telling(lines, line => ({unitName: String(found.get(line.matId)?.unitName ?? '')}))
}

/** Names of colours, sizes and measures; that of a colour number comes with its swatch. */
export function specCaptions(ids: number[], matType: number, books: Books): (id: number) => unknown {
  const specs = books.referred(
    'dict',
    ids.map(id => ({id})),
    'id',
  )
  return id => {
    const {codeName: name = '', props} = specs.get(id) ?? {}
    return matType === fabric ? {name, colorNumHex: hexColorIn(props) ?? ''} : name
  }
}

/** What is told beside lines with `matId`, `spec1Id` and `spec2Id`: never copied, so it is as it is today. */
export function addGoodsFacts<R extends Row>(lines: R[], matType: number, books: Books) {
  const found = lines.length ? goodsIn(lines, matType as MatType, books) : new Map<number, Row>()
  const captionOf = specCaptions(
    lines.flatMap(line => [line.spec1Id, line.spec2Id]),
    matType,
    books,
  )
  return telling(lines, line => {
    const {code, name, imgIds, unitName} = found.get(line.matId) ?? {}
    return {
      ...{matCode: String(code ?? ''), matName: String(name ?? ''), matUnitName: String(unitName ?? '')},
      ...pictured(line, 'matImgIds', imgIds, books.who),
      ...captioned(line, {
        spec1Id: captionOf(line.spec1Id),
        ...(matType !== fabric && {spec2Id: captionOf(line.spec2Id)}),
      }),
    }
  })
}
