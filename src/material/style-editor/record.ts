import type {Answered} from '@/core/api'
import type {Id, ProductAccessories, ProductFabric} from '@/core/material/record'
import type {SpecItem} from '@/core/material/specs'
import {merged} from '@/core/merged'
import type {Numeric} from '@/core/numberUtil'

export type Product = Answered<'style'> & {
  costPrice?: number
  processSheetDocId?: string
  qzCaption?: {processSheetDocId?: string}
}

export type StyleProcess = {id: Id; code?: string; name?: string; price?: Numeric}
/** A style's processes: those of a flow, or some chosen one by one. */
export type StyleFlow = {id?: Id; name?: string; data: StyleProcess[]}

/** One other cost of a style. */
export type OtherCostLine = {id: string; name: string; cost: string}

/** A style as it is read whole. */
export type ProductFull = {
  product: Product
  fabrics: ProductFabric[]
  accessories: ProductAccessories[]
  processesFlow?: {id?: Id; name?: string; processList?: StyleProcess[]}
  otherCosts?: {costTypeId: Id; money?: Numeric; qzCaption?: {costTypeId?: string}}[]
  skus?: {id: Id; spec1Id: Id; spec2Id: Id; barcode?: string}[]
  /** Grams of one garment by size id, of knitwear. */
  spec2FabricWeightMapping?: Record<string, Numeric>
}

export const costLines = ({otherCosts = []}: Partial<ProductFull>): OtherCostLine[] =>
  otherCosts.map(({costTypeId, money, qzCaption}) => ({
    id: String(costTypeId),
    name: qzCaption?.costTypeId ?? '',
    cost: String(money ?? ''),
  }))

type Line = {productSpec1Id?: Id}
type Lists<L extends Line = any> = readonly L[][]

const byColor = (lists: Lists = []) =>
  Object.fromEntries(lists.flatMap(lines => (lines[0] ? [[String(lines[0].productSpec1Id), lines]] : [])))

/** Each colour's lines at the place where the colour stands by now; none for one that is new. */
export function alignedTo<L extends Line>(colors: readonly SpecItem[], lists?: Lists<L>): L[][] {
  const known = byColor(lists)
  return colors.map(({id}) => known[id] ?? [])
}

/** A material has one usage in each colour, size and part of a garment. The ids are given out anew with each save. */
const materialOf = (line: any) =>
  ['fabricId', 'accessoriesId', 'colorId', 'spec1Id', 'spec2Id', 'productSpec2Id', 'dosageArea']
    .map(field => line[field] ?? '')
    .join()

/** A line that only stands elsewhere wasn't changed. */
const withoutPlaces = (lists: Lists) => byColor(lists.map(lines => lines.map(({showOrder: _place, ...line}) => line)))

/** Two people may have set the materials of different colours, or different ones of one colour. */
export const mergeByColor = (before: Lists, theirs: Lists, mine: Lists): Lists =>
  Object.values(merged(withoutPlaces(before), withoutPlaces(theirs), withoutPlaces(mine), [materialOf])).map(lines =>
    lines.map((line, i) => ({...line, showOrder: i + 1})),
  )
