import {Quantities} from '@/component/quantities/quantity-grid'
import type {ProductFabric} from '@/core/material/record'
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

/** What a style is made of. Colours that share a fabric share what there is of it: it is asked for once. */
export function fabricsOf({fabrics}: ProductFull): FabricAtHand[] {
  const rows = new Map(fabrics.map(line => [`${line.fabricId}_${line.colorId}`, line]))
  return [...rows.values()].map(atHand)
}

/** In which it is typed: that in which garments take it. */
export function unitOf({fabrics}: ProductFull, {fabricId}: FabricAtHand, settings: ConversionSettings) {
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
