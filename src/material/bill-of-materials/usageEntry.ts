import {observable} from 'mobx'
import type {MaterialType} from '@/core/enums'
import {grouped} from '@/core/grouped'
import type {Id} from '@/core/material/record'
import type {AccessoriesUsageLine, FabricUsageLine} from '@/core/material/usageLines'
import type {Numeric} from '@/core/numberUtil'
import {noNumber, plainNumber, refuseFiner} from '@/core/typedNumber'
import {plainSigns} from '@/core/typedSigns'

/** One colour number of a fabric as a garment colour uses it. Without `spec1Id` that is still to be chosen. */
export type FabricUsageDetail = {
  spec1Id?: Id
  spec1?: string
  colorHex?: string
  /** For one garment; of yarn its share in percent. */
  num?: string
  /** Its own loss in percent, as it was stored; without one it has the overall loss. */
  attrition?: Numeric
  dosageArea?: Id
  dosageAreaName?: string
}

/** The same usage for all sizes, or one for each. */
export type AccessoriesUsageDetail = {
  /** The accessory's measure, then its colour. */
  spec1Id?: Id
  spec1?: string
  spec2Id?: Id
  spec2?: string
  num?: string
  nums?: {id?: Id; name?: string; num?: string}[]
}

export type UsageDetail = FabricUsageDetail & AccessoriesUsageDetail

/** A row of the list from which a material was chosen, or a line of a stored bill. */
export type ChosenMaterial = {[field: string]: any}

/** A material under one garment colour. */
export type MaterialUsageEntry = {materialInfo: ChosenMaterial; details: UsageDetail[]}

type Usages = Map<string, MaterialUsageEntry>

/**
 * By garment colour, then by material, each in the order in which it came. Only the colours are observed, since there
 * can be thousands of lines: whoever changes one sets the whole colour anew.
 */
export type UsageMap = Map<string, Usages>
export const usageMap = (colors?: Iterable<readonly [string, Usages]>): UsageMap =>
  observable.map(colors && new Map(colors), {deep: false}) as UsageMap

export type UsedMaterial = MaterialType.Fabric | MaterialType.Accessories

/** The material's own id, which a stored line has beside its own. */
export const materialKey = ({fabricId, accessoriesId, id}: ChosenMaterial) => String(fabricId ?? accessoriesId ?? id)

/** An empty text and 0 are no usage. */
export const usageText = (num: unknown) => (Number(num) === 0 ? '' : String(num ?? ''))

/** Of a usage; a share of the garment in percent is kept as a fraction. */
export const usageDecimals = (isShare: boolean) => (isShare ? 4 : 6)

/** What was typed as a usage, as it was typed: 2.50 stays. Fails with the message for the user where it is none. */
export function typedUsage(text = '', name = '', decimals = usageDecimals(false)): string {
  const num = plainSigns(text).trim()
  const number = num && plainNumber(num)
  if (number === undefined) throw new Error(`${name}：${noNumber}`)
  if (Number(number) < 0) throw new Error(`${name}：用量不能小于0`)
  refuseFiner(number, decimals, name)
  return usageText(num)
}

/** Lists by colour as maps again: the colour of a line is decided by the place of its list alone. */
export function fabricUsages(lists: FabricUsageLine[][], colors: {id: string}[]): UsageMap {
  return usagesOf(lists, colors, ({colorId, colorCode, dosage, attrition, colorHex, dosageArea, dosageAreaName}) => ({
    attrition,
    spec1Id: colorId,
    spec1: colorCode,
    num: dosage == null ? undefined : String(dosage),
    colorHex,
    dosageArea,
    dosageAreaName,
  }))
}

export function accessoriesUsages(lists: AccessoriesUsageLine[][], colors: {id: string}[]): UsageMap {
  const groups = lists.map(lines => {
    const key = ({accessoriesId, spec1Id, spec2Id}: AccessoriesUsageLine) => [accessoriesId, spec1Id, spec2Id].join('_')
    return [...grouped(lines, key).values()].map(group => ({...(group[0] as AccessoriesUsageLine), group}))
  })
  return usagesOf(groups, colors, ({spec1, spec1Id, spec2, spec2Id, attrition, group}) => ({
    attrition,
    spec1,
    spec1Id,
    spec2,
    spec2Id,
    nums: group.map(({productSpec2Id: id, productSpec2Name: name, dosage}) => ({
      id,
      name,
      num: dosage == null ? undefined : String(dosage),
    })),
  }))
}

function usagesOf<Line extends object>(
  lists: Line[][],
  colors: {id: string}[],
  detailOf: (line: Line) => UsageDetail,
): UsageMap {
  const usages = usageMap()
  lists.forEach((lines, place) => {
    const color = colors[place]
    if (!color || !lines.length) return
    const entries = new Map<string, MaterialUsageEntry>()
    for (const line of lines) {
      const key = materialKey(line)
      const entry: MaterialUsageEntry = entries.get(key) ?? {materialInfo: {...line}, details: []}
      entry.details.push(detailOf(line))
      entries.set(key, entry)
    }
    usages.set(color.id, entries)
  })
  return usages
}
