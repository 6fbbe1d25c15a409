import type {SpecItem} from '@/core/material/specs'
import {linesToSave, type MaterialInfo} from '@/core/material/usageLines'
import type {ProductFull} from '@/material'

/** A bill of materials that was entered here and isn't saved yet. */
export type EnteredMaterials = {
  info: MaterialInfo
  /** Grams of one garment by size id, as JSON. */
  weights: string
  /** Accessories have a usage for each size. */
  isSplit: boolean
}

type Changes = {
  flowId?: number | string
  productionType?: string
  materials?: EnteredMaterials
  isKnit: boolean
  sizes: SpecItem[]
}

/** A style with what was maintained while it is planned. Lists that are not sent stay as they are. */
export function styleWith({product}: ProductFull, {flowId, productionType, materials, isKnit, sizes}: Changes) {
  const {qzCaption, qzDocCaptions, costPrice, unpriced, ...stored} = product as Record<string, unknown>
  const header = {
    ...stored,
    ...(productionType && {productionType}),
    ...(flowId && {processesFlowId: flowId}),
  }
  if (!materials) return {product: header}
  const {info, weights, isSplit} = materials
  return {
    product: {
      ...header,
      overallAttrition: info.fabriAttrition || undefined,
      accessoriesOverallAttrition: info.accessoriesAttrition || undefined,
      accessoriesSplitSpecs: isSplit ? 1 : 0,
    },
    ...linesToSave(info, {isKnit, isSplit, sizes}),
    spec2FabricWeightMapping: JSON.parse(weights || '{}'),
  }
}
