import type {DocSvc} from '@/core/doc/docSvc'
import {sumOfShares} from '@/core/material/arithmetic'
import type {SpecItem} from '@/core/material/specs'
import type {AccessoriesUsageLine, FabricUsageLine} from '@/core/material/usageLines'
import {type Numeric, numberUtil} from '@/core/numberUtil'
import {
  type ChosenMaterial,
  type MaterialUsageEntry,
  materialKey,
  type UsageDetail,
  type UsageMap,
  usageText,
} from './usageEntry'

type Pictures = Pick<DocSvc, 'getImageUrlsByArr'>

/** What both kinds of line say of their material: as a stored line has it, else as the list from which it was chosen. */
export const factsOf = (material: ChosenMaterial, unitKey: string, docSvc: Pictures) => ({
  code: material.code,
  name: material.name,
  unit: material.unit ?? material[unitKey],
  unitName: material.unitName ?? material.qzCaption?.[unitKey],
  boughtIn: material.boughtIn ?? material.qzCaption?.purchaseNumUnitId,
  price: material.price ?? material.purPrice,
  provider: material.provider ?? material.qzCaption?.providerId,
  imageUrls: material.imageUrls ?? docSvc.getImageUrlsByArr(material.qzDocCaptions?.imgIds, material.imgIds),
})

/** In percent. Once the overall loss was typed anew it is for all lines; until then each keeps the one it was stored with. */
export type Loss = {overall: string; isForAll: boolean}
const lossOf = ({overall, isForAll}: Loss, own?: Numeric) => (isForAll ? overall : (own ?? overall))

/** One list for each colour, numbered from 1; empty for a colour that uses nothing. */
function linesOf<Line>(
  usages: UsageMap,
  colors: SpecItem[],
  linesFor: (entry: MaterialUsageEntry, color: SpecItem) => Line[],
) {
  const lists = new Map(
    [...usages].flatMap(([id, entries]) => {
      const color = colors.find(color => color.id === id)
      if (!color) return []
      const lines = [...entries.values()].flatMap(entry => linesFor(entry, color))
      const place = {productSpec1Id: id, productColorName: color.name}
      return [[id, lines.map((line, i) => ({...line, ...place, showOrder: i + 1}))]]
    }),
  )
  return colors.map(({id}) => lists.get(id) ?? [])
}

export const fabricLines = (usages: UsageMap, colors: SpecItem[], loss: Loss, docSvc: Pictures): FabricUsageLine[][] =>
  linesOf(usages, colors, ({materialInfo, details}, color) => {
    // A fabric that nobody has set would be gone without a word.
    const set: UsageDetail[] = details.length ? details : [{}]
    return set.map(({spec1Id, spec1, colorHex, num, dosageArea, dosageAreaName, attrition: ownLoss}) => {
      const material = [materialInfo.code, materialInfo.name].filter(Boolean).join(',')
      if (!spec1Id) throw new Error(`请维护【${color.name}】【${material}】的色号信息`)
      return {
        ...factsOf(materialInfo, 'numUnit', docSvc),
        fabricId: materialKey(materialInfo),
        colorId: spec1Id,
        colorCode: spec1,
        colorHex,
        dosage: usageText(num),
        attrition: lossOf(loss, ownLoss),
        dosageArea,
        dosageAreaName,
      }
    })
  })

export const accessoriesLines = (
  usages: UsageMap,
  colors: SpecItem[],
  loss: Loss,
  docSvc: Pictures,
): AccessoriesUsageLine[][] =>
  linesOf(usages, colors, ({materialInfo, details}) =>
    details.flatMap(({spec1Id, spec1, spec2Id, spec2, num, nums, attrition: ownLoss}) => {
      const line = {
        ...factsOf(materialInfo, 'numUnitIds', docSvc),
        accessoriesId: materialKey(materialInfo),
        spec1Id,
        spec1,
        spec2Id,
        spec2,
        attrition: lossOf(loss, ownLoss),
      }
      if (!nums) return [{...line, dosage: usageText(num)}]
      return nums.map(({id, name, num}) => ({
        ...line,
        productSpec2Id: id,
        productSpec2Name: name,
        dosage: usageText(num),
      }))
    }),
  )

/** Every colour needs fabric, and the yarns of one come to 100 %. */
export function checkFabrics(
  lists: FabricUsageLine[][],
  colors: SpecItem[],
  isKnit: boolean,
  mainMaterialName: string,
) {
  lists.forEach((lines, place) => {
    const name = colors[place]?.name
    if (!lines.length) throw new Error(`请维护【${name}】的${mainMaterialName}信息`)
    if (!isKnit) return
    const sum = sumOfShares(lines.map(line => line.dosage))
    if (sum === 100) return
    qxlog(`${name} 纱线合计用量 ${sum}`)
    throw new Error(`${name} 纱线用量合计不为100%，请确认输入是否正确`)
  })
}

/** Without it a knitted garment would take no yarn. `place` says where it is typed, if that isn't here. */
export function checkGrams(size: string | undefined, grams: unknown, place = '') {
  if (!(Number(grams) > 0)) throw new Error(`请输入尺码【${size}】的克重${place}`)
}

/** An accessory without any usage was forgotten. */
export function checkAccessories(colors: SpecItem[], usages: UsageMap) {
  const isUnset = ({id}: SpecItem) => [...(usages.get(id)?.values() ?? [])].some(({details}) => !details.length)
  const forgotten = colors.find(isUnset)
  if (forgotten) throw new Error(`请维护【${forgotten.name}】的辅料信息`)
}

/** Colours with fewer lines than another may have been forgotten, or lack a patch that others have. */
export function withFewerAccessories(lists: AccessoriesUsageLine[][], colors: SpecItem[]) {
  const most = Math.max(0, ...lists.map(lines => lines.length))
  return colors.flatMap(({name}, place) => (lists[place]?.length === most ? [] : name))
}

/** A loss in percent as the fraction that is stored; nothing for what is no number. */
export const fractionText = (percent: string) =>
  numberUtil.isNumber(percent) ? String(numberUtil.accMul(percent, 0.01)) : ''
