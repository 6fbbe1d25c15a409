import {Quantities} from '@/component/quantities/quantity-grid'
import type {ProductFabric} from '@/core/material/record'
import type {PlanNeed} from '@/core/material/skuLine'
import {specsOf} from '@/core/material/specs'
import {type ConversionSettings, fabricUnits} from '@/core/material/units'
import {plainNumber, quantityProblem} from '@/core/typedNumber'
import type {ProductFull} from '@/material'

/** How much there is of one fabric in one colour number. */
export type FabricAtHand = {
  fabricId: number | string
  colorId?: number | string
  colorNum?: number | string
  code?: string
  name?: string
  provider?: string
  /** Of the swatch. */
  color?: string
  colorName?: string
  /** Where it isn't that of the style's own line. */
  unit?: string
  num: string
}

/** So many of one size to one of another. */
export type SizeRate = {sizeId: string; rate: string | number}

/** What the server says can be made of it. */
export type Makeable = {spec1Id: number; spec2Id: number; num: number | string}

const atHand = (line: ProductFabric): FabricAtHand => ({
  fabricId: line.fabricId,
  colorId: line.colorId,
  colorNum: line.colorId,
  code: line.fabricCode,
  name: line.fabricName,
  provider: line.qzCaption?.fabricProviderId,
  color: line.qzCaption?.colorId?.colorNumHex,
  colorName: line.qzCaption?.colorId?.colorNumName,
  num: '',
})

const neededBy = ({fabricId = '', colorId, fabricCode, fabricName, ...need}: PlanNeed): FabricAtHand => ({
  fabricId,
  colorId,
  colorNum: colorId,
  code: fabricCode,
  name: fabricName,
  provider: need.qzCaption?.fabricProviderId,
  color: need.hexColor,
  colorName: need.qzCaption?.colorId,
  unit: need.qzCaption?.numUnit,
  num: '',
})

/**
 * What a style is made of, and before that what the plan that is added to was made with. Colours that share a fabric share
 * what there is of it: it is asked for once.
 */
export function fabricsOf({fabrics}: ProductFull, needs: PlanNeed[] = []): FabricAtHand[] {
  const rows = new Map<string, FabricAtHand>()
  for (const row of [...needs.map(neededBy), ...fabrics.map(atHand)]) {
    const key = `${row.fabricId}_${row.colorId}`
    if (!rows.has(key)) rows.set(key, row)
  }
  return [...rows.values()]
}

/** In which it is typed: that in which garments take it. */
export function unitOf({fabrics}: ProductFull, {fabricId, unit}: FabricAtHand, settings: ConversionSettings) {
  if (unit) return unit
  const line = fabrics.find(line => line.fabricId === fabricId)
  const own = line?.qzCaption?.fabricUnit ?? ''
  const {isConverted} = fabricUnits({typeId: line?.fabricType, numUnit: line?.fabricUnit}, settings)
  return isConverted ? settings.fabricBaseUnit.name || own : own
}

/** So much of it is reckoned with, and shown. What is no number stays to be mended. */
export function toTwoDecimals(typed: string) {
  const [whole = typed, decimals = ''] = (plainNumber(typed) ?? typed).split('.')
  return decimals.length > 2 && !quantityProblem(typed) ? `${whole}.${decimals.slice(0, 2)}` : typed
}

/** Fails with the message for the user where something typed is no quantity. */
export function checked(fabrics: readonly FabricAtHand[]): FabricAtHand[] {
  return fabrics.map(fabric => {
    const problem = quantityProblem(fabric.num)
    if (problem) throw new Error(`${fabric.name} ${fabric.colorName ?? ''}：${problem}`)
    return {...fabric, num: plainNumber(toTwoDecimals(fabric.num)) ?? ''}
  })
}

const row = '0'

/** The sizes of one colour as a grid of one row. */
export function ratioOf({product}: ProductFull, typed: Record<string, string> = {}) {
  const ratio = new Quantities()
  ratio.fill({
    spec1Ids: row,
    spec1Names: '比例',
    spec2Ids: product.spec2Ids,
    spec2Names: product.qzCaption?.spec2Ids,
  })
  ratio.enter(typed)
  return ratio
}

/** As many of each size where nothing is said. */
export function sizeRates({product}: ProductFull, ratio: Quantities): SizeRate[] {
  const typed = ratio.toLines().map(({spec2Id, num}) => ({sizeId: spec2Id, rate: num}))
  return typed.length
    ? typed
    : specsOf(product.spec2Ids, product.qzCaption?.spec2Ids).map(({id}) => ({sizeId: id, rate: 1}))
}
