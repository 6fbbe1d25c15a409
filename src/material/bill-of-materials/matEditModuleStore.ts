import {observable} from 'mobx'
import {BizParamsStore} from '@/core/bizParamsStore'
import {DocSvc} from '@/core/doc/docSvc'
import {MaterialType} from '@/core/enums'
import {percentOf} from '@/core/material/arithmetic'
import type {SpecItem} from '@/core/material/specs'
import type {AccessoriesUsageLine, FabricUsageLine, MaterialInfo} from '@/core/material/usageLines'
import {store} from '@/core/store'
import {accessoriesLines, checkAccessories, checkFabrics, fabricLines, fractionText} from './flatten'
import {
  accessoriesUsages,
  type ChosenMaterial,
  fabricUsages,
  materialKey,
  type UsageDetail,
  type UsageMap,
  type UsedMaterial,
  usageMap,
} from './usageEntry'

/** How the accessories of the colour that was set first reach the others. */
export enum AccessoriesCopy {
  /** Only which ones. */
  materials = 0,
  /** With their colours, measures and usage. */
  usages = 1,
  none = 2,
}

export type Opening = {
  colors: SpecItem[]
  sizes: SpecItem[]
  isKnit: boolean
  /** Accessories have a usage for each size. */
  isBySize: boolean
  /** What there is already, a list for each colour. */
  info?: MaterialInfo
  /** What colours took that are no longer there: new ones begin with it where none is left. */
  before?: Pick<MaterialInfo, 'fabricsInfo' | 'accessoriesInfo'>
}

const percentText = (fraction?: string) => (fraction ? String(percentOf(fraction)) : '')

const listsOf = <Line>(lists?: Line[][]): Line[][] => observable.array(lists, {deep: false})

/** Whether the colours that take anything take the same. */
function haveSame(usages: UsageMap) {
  const words = [...usages.values()].map(entries =>
    JSON.stringify([...entries].map(([key, {details}]) => [key, details].map(part => JSON.stringify(part))).sort()),
  )
  return new Set(words).size < 2
}

/** As for the colours of a style that has no others. */
const placesOf = (lists: readonly unknown[]) => lists.map((_, place) => ({id: String(place)}))

const copyOf = ({nums, ...detail}: UsageDetail): UsageDetail => ({
  ...detail,
  ...(nums && {nums: nums.map(num => ({...num}))}),
})

/** A usage for each size, or one for all. */
const amountsOf = ({num, nums}: UsageDetail, isBySize: boolean): string =>
  JSON.stringify(isBySize ? nums?.map(({id, num}) => [id, num]) : (num ?? nums?.[0]?.num))

const keysOf = (usages: UsageMap) => [...new Set([...usages.values()].flatMap(entries => [...entries.keys()]))]

/**
 * A style's bill of materials while it is edited. The style or plan editor, the material settings and their sheets share
 * one, from the first that opens to the last that closes.
 */
@store
export class MatEditModuleStore {
  static moduleName = 'MatEdit'

  /** The style's colours and sizes in their order. */
  productSpec1s: SpecItem[] = []
  productSpec2s: SpecItem[] = []
  /** The colour for which a material is being chosen or set. */
  curProductSpec1?: string
  /** Overall losses in percent, as typed. */
  fabriAttrition = ''
  accessoriesAttrition = ''
  fabricInfo = usageMap()
  accessoriesInfo = usageMap()
  /** Nothing while colours have accessories of their own and nobody has said that all take the same. */
  copyAccessorriesMaterialState?: AccessoriesCopy = AccessoriesCopy.usages
  /** What `addtionValueToInfo` begins with: a list for each colour. */
  fabricAddtionValue = listsOf<FabricUsageLine>()
  accessoriesAddtionValue = listsOf<AccessoriesUsageLine>()
  /** Accessories have a usage for each size. */
  useageBySpec = false
  /** Whether anything was changed that leaving would lose. */
  hasChanged = false
  /** Fabrics are yarns: a usage is a share of the garment in percent. */
  isKnit = false
  private savedUseageBySpec = false
  private typedLosses: UsedMaterial[] = []
  private before = {fabrics: usageMap(), accessories: usageMap()}
  /** What stood there before usages were set for each size, or for all: it comes back with the switch. */
  private replaced = new Map<string, {by: string; amounts: Pick<UsageDetail, 'num' | 'nums'>}>()

  constructor(
    private docSvc: DocSvc,
    private bizParamStore: BizParamsStore,
  ) {}

  get choosedFabrics() {
    return keysOf(this.fabricInfo)
  }
  get choosedAccessories() {
    return keysOf(this.accessoriesInfo)
  }
  /** Other colours take their fabrics from the style's first one. */
  get firstChooseSpec1Id(): string | undefined {
    return this.productSpec1s[0]?.id
  }
  /** And their accessories from the one that got some first. */
  get accessoriesFirstChooseSpec1Id(): string | undefined {
    return this.accessoriesInfo.keys().next().value
  }
  get showAccessoriesCopy(): boolean {
    const template = this.accessoriesInfo.get(this.accessoriesFirstChooseSpec1Id ?? '')
    return this.productSpec1s.length > 1 && [...(template?.values() ?? [])].every(entry => entry.details.length > 0)
  }
  get fabricAttritionValue() {
    return fractionText(this.fabriAttrition)
  }
  get accessoriesAttritionValue() {
    return fractionText(this.accessoriesAttrition)
  }

  usagesOf(type: UsedMaterial): UsageMap {
    return type === MaterialType.Fabric ? this.fabricInfo : this.accessoriesInfo
  }

  /** What the style or plan editor hands over before it opens the settings. */
  open({colors, sizes, isKnit, isBySize, info, before}: Opening) {
    this.productSpec1s = colors
    this.productSpec2s = sizes
    this.isKnit = isKnit
    this.useageBySpec = isBySize
    this.fabriAttrition = percentText(info?.fabriAttrition)
    this.accessoriesAttrition = percentText(info?.accessoriesAttrition)
    this.fabricAddtionValue = listsOf(info?.fabricsInfo)
    this.accessoriesAddtionValue = listsOf(info?.accessoriesInfo)
    this.before = {
      fabrics: fabricUsages(before?.fabricsInfo ?? [], placesOf(before?.fabricsInfo ?? [])),
      accessories: accessoriesUsages(before?.accessoriesInfo ?? [], placesOf(before?.accessoriesInfo ?? [])),
    }
    this.addtionValueToInfo()
    this.hasChanged = false
  }

  addtionValueToInfo() {
    this.fabricInfo = fabricUsages(this.fabricAddtionValue, this.productSpec1s)
    this.accessoriesInfo = accessoriesUsages(this.accessoriesAddtionValue, this.productSpec1s)
    const {copyAccessorriesMaterialState: copying = AccessoriesCopy.usages} = this
    this.copyAccessorriesMaterialState = haveSame(this.accessoriesInfo) ? copying : undefined
    this.savedUseageBySpec = this.useageBySpec
    this.typedLosses = []
    this.replaced.clear()
  }

  /** A material that is chosen next is for this colour. */
  setCurrentColor(id: string) {
    this.curProductSpec1 = id
  }
  copyAs(state: AccessoriesCopy) {
    this.hasChanged = true
    this.copyAccessorriesMaterialState = state
    this.copyMaterial(MaterialType.Accessories)
  }

  /** What is typed over the lists is for all that stands in them. */
  setAttrition(type: UsedMaterial, percent: string) {
    this.hasChanged = true
    this.typedLosses = [...this.typedLosses, type]
    if (type === MaterialType.Fabric) this.fabriAttrition = percent
    else this.accessoriesAttrition = percent
  }

  /**
   * One usage becomes that of every size, or that of the first size the one for all: no garment takes more than before. Turned
   * back, each size has its own again.
   */
  setUseageBySpec(isBySize: boolean) {
    if (isBySize === this.useageBySpec) return
    this.hasChanged = true
    this.useageBySpec = isBySize
    for (const [color, entries] of this.accessoriesInfo) {
      const changed = [...entries].map(([key, entry]) => {
        const details = entry.details.map(detail => this.switched(detail, [color, key].join('_')))
        return [key, {...entry, details}] as const
      })
      this.accessoriesInfo.set(color, new Map(changed))
    }
  }
  private switched({num, nums, ...detail}: UsageDetail, place: string): UsageDetail {
    const {useageBySpec: isBySize, replaced, productSpec2s: sizes} = this
    const key = [place, detail.spec1Id, detail.spec2Id].join('_')
    const before = replaced.get(key)
    const one = num ?? nums?.[0]?.num
    const follows = isBySize ? {nums: sizes.map(size => ({...size, num: one}))} : {num: one}
    const amounts = before?.by === amountsOf({num, nums}, !isBySize) ? before.amounts : follows
    replaced.set(key, {by: amountsOf(amounts, isBySize), amounts: isBySize ? {num: one} : {nums}})
    return {...detail, ...amounts}
  }

  /** The settings were left without being saved: the next save of the style must not follow a switch that was dropped. */
  dropChanges() {
    this.useageBySpec = this.savedUseageBySpec
    this.hasChanged = false
  }

  /** Under the current colour, in place of what it had of this material. */
  addMaterial(materialInfo: ChosenMaterial, details: UsageDetail[], type: UsedMaterial) {
    const color = this.curProductSpec1
    if (!color) return
    this.hasChanged = true
    const usages = this.usagesOf(type)
    const entries = new Map(usages.get(color))
    // In its place, where the next tap is aimed at.
    entries.set(materialKey(materialInfo), {materialInfo, details: details.map(detail => ({...detail}))})
    usages.set(color, entries)
    if (type === MaterialType.Fabric) {
      if (color === this.firstChooseSpec1Id) this.copyMaterial(type)
    } else if (color !== this.accessoriesFirstChooseSpec1Id) this.noticeOwn()
    else if (this.showAccessoriesCopy) this.copyAccessories(true)
  }
  /** A colour that was set by itself isn't overwritten by the next correction of the first one. */
  private noticeOwn() {
    const isAlike = this.copyAccessorriesMaterialState === AccessoriesCopy.usages
    if (isAlike && !haveSame(this.accessoriesInfo)) this.copyAccessorriesMaterialState = undefined
  }

  /** An accessory that the template colour loses goes from all. */
  deleteMaterial(color: string, materialId: string, type: UsedMaterial) {
    this.hasChanged = true
    const usages = this.usagesOf(type)
    if (!usages.has(color)) return
    const isTemplate = type === MaterialType.Accessories && color === this.accessoriesFirstChooseSpec1Id
    for (const id of isTemplate ? [...usages.keys()] : [color]) {
      const entries = new Map(usages.get(id))
      entries.delete(String(materialId))
      if (entries.size) usages.set(id, entries)
      else usages.delete(id)
    }
    if (!isTemplate) this.noticeOwn()
  }

  /** Colours take of a fabric what the first one takes of it by now, each in its own colour numbers. */
  follow(materialId: string, followers: string[]) {
    const entry = this.fabricInfo.get(this.firstChooseSpec1Id ?? '')?.get(materialId)
    for (const id of followers) {
      const entries = new Map(this.fabricInfo.get(id))
      const own = entries.get(materialId)?.details ?? []
      if (entry) {
        const details = entry.details.map(({num, attrition, dosageArea, dosageAreaName}, place) => ({
          ...(own[place] ?? {attrition}),
          ...{num, dosageArea, dosageAreaName},
        }))
        entries.set(materialId, {materialInfo: entry.materialInfo, details})
      } else entries.delete(materialId)
      if (entries.size) this.fabricInfo.set(id, entries)
      else this.fabricInfo.delete(id)
    }
  }

  /** Colours that were added begin with what the others take. */
  fillNewColors() {
    this.copyFabrics(true)
    this.fillAccessories()
  }
  /** In full what all the others take alike; of anything else only which it is. */
  private fillAccessories() {
    const {accessoriesInfo, productSpec1s} = this
    const known = [...(accessoriesInfo.size ? accessoriesInfo : this.before.accessories).values()]
    const [source] = known
    if (!source) return
    const wordsOf = (usages: typeof source, key: string) => JSON.stringify(usages.get(key)?.details)
    const isAlike = (key: string) => known.every(other => wordsOf(other, key) === wordsOf(source, key))
    for (const {id} of productSpec1s) {
      if (accessoriesInfo.get(id)?.size) continue
      const entries = [...source].map(([key, entry]) => {
        const details = isAlike(key) ? entry.details.map(copyOf) : []
        return [key, {...entry, details}] as const
      })
      accessoriesInfo.set(id, new Map(entries))
    }
    if (![...source.keys()].every(isAlike)) this.copyAccessorriesMaterialState = undefined
  }
  /** Other colours have set accessories of their own, which copying those of the first one would replace. */
  get hasOwnAccessories(): boolean {
    const [template, ...others] = this.accessoriesInfo.values()
    return others.some(entries =>
      [...entries].some(
        ([key, {details}]) =>
          details.length > 0 && JSON.stringify(details) !== JSON.stringify(template?.get(key)?.details),
      ),
    )
  }

  copyMaterial(type: UsedMaterial, onlyIfEmpty = false) {
    if (type === MaterialType.Fabric) this.copyFabrics(onlyIfEmpty)
    else this.copyAccessories()
  }

  /** What a colour lacks, without colour numbers: each chooses its own. A colour that was added may be the first one. */
  private copyFabrics(onlyIfEmpty: boolean) {
    const {productSpec1s: colors, fabricInfo} = this
    const from = onlyIfEmpty ? colors.find(({id}) => fabricInfo.get(id)?.size)?.id : this.firstChooseSpec1Id
    const [before] = onlyIfEmpty ? this.before.fabrics.values() : []
    const source = fabricInfo.get(from ?? '') ?? before
    if (!source) return
    for (const {id} of colors) {
      if (id === from) continue
      const entries = new Map(this.fabricInfo.get(id))
      if (onlyIfEmpty && entries.size) continue
      for (const [key, {materialInfo, details}] of source) {
        if (entries.has(key)) continue
        const copied = details.map(({spec1Id: _, spec1: __, colorHex: ___, ...usage}) => usage)
        entries.set(key, {materialInfo, details: copied})
      }
      this.fabricInfo.set(id, entries)
    }
  }

  /**
   * All other colours get the same, or nothing. Where the first one was only corrected (`keepsOwn`), they keep what they
   * have of their own, unless all take the same.
   */
  private copyAccessories(keepsOwn = false) {
    const {accessoriesInfo, copyAccessorriesMaterialState: copying} = this
    const template = this.accessoriesFirstChooseSpec1Id
    const source = accessoriesInfo.get(template ?? '')
    if (!template || !source) return
    const copied = (details: UsageDetail[]) => (copying === AccessoriesCopy.usages ? details.map(copyOf) : [])
    const own = keepsOwn && copying !== AccessoriesCopy.usages ? [...accessoriesInfo] : []
    this.accessoriesInfo = usageMap([[template, source], ...own.filter(([id]) => id !== template)])
    if (copying === undefined || copying === AccessoriesCopy.none) return
    for (const {id} of this.productSpec1s) {
      if (id === template) continue
      const entries = [...source].map(([key, entry]) => [key, {...entry, details: copied(entry.details)}] as const)
      this.accessoriesInfo.set(id, new Map([...entries, ...(this.accessoriesInfo.get(id) ?? [])]))
    }
  }

  /** The whole bill as the editors take it; fails with a message for the user where something is missing. */
  choosedData(checksAccessories: boolean): MaterialInfo {
    const {productSpec1s: colors, typedLosses, docSvc} = this
    const fabricLoss = {overall: this.fabriAttrition, isForAll: typedLosses.includes(MaterialType.Fabric)}
    const fabricsInfo = fabricLines(this.fabricInfo, colors, fabricLoss, docSvc)
    checkFabrics(fabricsInfo, colors, this.isKnit, this.bizParamStore.mainMaterialName)
    const loss = {overall: this.accessoriesAttrition, isForAll: typedLosses.includes(MaterialType.Accessories)}
    const accessoriesInfo = accessoriesLines(this.accessoriesInfo, colors, loss, docSvc)
    if (checksAccessories) checkAccessories(colors, this.accessoriesInfo)
    return {
      fabricsInfo,
      accessoriesInfo,
      fabriAttrition: this.fabricAttritionValue,
      accessoriesAttrition: this.accessoriesAttritionValue,
    }
  }
}
