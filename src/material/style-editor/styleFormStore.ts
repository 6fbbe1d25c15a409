import {observable} from 'mobx'
import {type FormItem, GoodsFormStore} from '@/component/forms/form-store'
import {BizParam, BizParamsStore} from '@/core/bizParamsStore'
import type {ImageUrlItem} from '@/core/doc/docSvc'
import {percentOf} from '@/core/material/arithmetic'
import type {SpecItem} from '@/core/material/specs'
import {firstSizes, linesToSave, type MaterialInfo} from '@/core/material/usageLines'
import {numberUtil} from '@/core/numberUtil'
import {sum} from '@/core/sum'
import {checkGrams} from '../bill-of-materials/flatten'
import {sizeGaps, without} from './gaps'
import {alignedTo, type OtherCostLine, type ProductFull, type StyleFlow} from './record'
import type {StyleKey} from './styleRows'

const ingredients = ['fabricIngredient', 'liningIngredient', 'fillerIngredient'] as const

/** Sent also when they are empty. */
const texts = ['imgIds', 'lineDraftImgIds', 'remark', 'sampleCode', ...ingredients]

type Lists = Pick<MaterialInfo, 'fabricsInfo' | 'accessoriesInfo'>

const percentText = (fraction: unknown) =>
  numberUtil.isNumber(fraction) ? String(numberUtil.toFixed(percentOf(fraction), 2)) : ''

const specsIn = ({paramValue = '', addtionValue: names = []}: Partial<FormItem> = {}): SpecItem[] =>
  paramValue === ''
    ? []
    : String(paramValue)
        .split(',')
        .map((id, place) => ({id, name: (names as string[])[place] ?? ''}))

/** A style's form as data: what its rows hold, and what is saved of it. */
export abstract class StyleFormStore extends GoodsFormStore<StyleKey, ProductFull['product'], ProductFull> {
  protected headerName = 'product'
  /** Thousands of lines, which are never changed in their place. */
  private whole = observable.box<Partial<ProductFull> | undefined>(undefined, {deep: false})
  /** What was set: none of it is left where all colours were chosen anew. */
  private had = {fabrics: false, accessories: false}
  /** For which sizes accessories were first set: one that is added takes what all of these take. */
  protected sizesBefore: string[] = []
  private fabricsBefore = ''
  abstract readonly bizParamStore: BizParamsStore

  protected show(full?: Partial<ProductFull>) {
    this.whole.set(full)
    super.show(full?.product)
    this.had = {fabrics: false, accessories: false}
    this.noteMaterials()
    this.fabricsBefore = this.fabricIds
  }
  protected noteMaterials() {
    if (!this.had.accessories) this.sizesBefore = this.sizes.map(({id}) => id)
    this.had = {fabrics: this.hasFabric, accessories: this.accessoriesInfo.some(lines => lines.length > 0)}
  }
  get model() {
    return this.whole.get()
  }
  get product() {
    return this.record
  }
  get processesFlow() {
    return this.model?.processesFlow
  }
  get imageUrls() {
    return this.itemPropsForKey<ImageUrlItem[]>('imgIds', 'value') ?? []
  }

  // Each by itself: what is typed into one row lets all stand that follows from another.
  private get colorRow() {
    return this.itemForKey('spec1Ids')
  }
  private get sizeRow() {
    return this.itemForKey('spec2Ids')
  }
  private get fabricRow() {
    return this.itemForKey('fabric')
  }
  private get accessoriesRow() {
    return this.itemForKey('accessories')
  }
  private get flowRow() {
    return this.itemForKey('processesFlowId')
  }

  get colors() {
    return specsIn(this.colorRow)
  }
  get sizes() {
    return specsIn(this.sizeRow)
  }
  /** Also of sizes that were taken out: they may come back. */
  protected get allWeights(): Record<string, string> {
    return JSON.parse(this.sizeRow?.paramSubValue || '{}')
  }
  get weights(): Record<string, string> {
    const {allWeights} = this
    return Object.fromEntries(this.sizes.flatMap(({id}) => (id in allWeights ? [[id, allWeights[id] ?? '']] : [])))
  }
  get overallAttrition() {
    return percentText(this.fabricRow?.paramSubValue)
  }
  get overallAccessoriesAttrition() {
    return percentText(this.accessoriesRow?.paramSubValue)
  }
  get productType(): string {
    const {isIndustryBoth, paramValue} = this.bizParamStore
    return String(
      (isIndustryBoth ? this.itemForKey('productionType')?.paramValue : paramValue(BizParam.productionType)) ?? '',
    )
  }
  get isKnit() {
    return this.productType === '2'
  }
  /** Accessories have a usage for each size. */
  get isSplit(): boolean {
    return !!this.accessoriesRow?.subValue
  }
  /** All that was set, also for colours and sizes that were taken out: it is there again when these are. */
  protected get allMaterials(): Lists {
    return {
      fabricsInfo: (this.fabricRow?.addtionValue as MaterialInfo['fabricsInfo']) ?? [],
      accessoriesInfo: (this.accessoriesRow?.addtionValue as MaterialInfo['accessoriesInfo']) ?? [],
    }
  }
  /** A list for each colour, in their order. */
  get fabricsInfo(): MaterialInfo['fabricsInfo'] {
    return alignedTo(this.colors, this.allMaterials.fabricsInfo)
  }
  get accessoriesInfo(): MaterialInfo['accessoriesInfo'] {
    return this.inSizes(alignedTo(this.colors, this.allMaterials.accessoriesInfo))
  }
  protected inSizes(lists: MaterialInfo['accessoriesInfo']) {
    // Somebody else may have set a usage for each size meanwhile: taken for all sizes, they would add up.
    if (!this.isSplit) return lists.map(firstSizes)
    const sizes = new Set(this.sizes.map(({id}) => id))
    return lists.map(lines => lines.filter(line => sizes.has(String(line.productSpec2Id))))
  }
  get hasFabric() {
    return this.fabricsInfo.some(lines => lines.length > 0)
  }
  private get fabricIds() {
    return [...new Set(this.fabricsInfo.flat().map(line => String(line.fabricId)))].sort().join()
  }
  /** Colours and sizes that came later than the materials take none: plans would reckon nothing for them. */
  get lacking(): string {
    const {colors, sizes, isSplit, fabricsInfo, bizParamStore, had} = this
    const withoutLines = (lists: readonly unknown[][], hadSome: boolean) =>
      hadSome ? colors.filter((_, place) => !lists[place]?.length) : []
    const lists = alignedTo(colors, this.allMaterials.accessoriesInfo)
    const used = new Set(lists.flat().map(line => String(line.productSpec2Id)))
    const withoutUsage = isSplit && used.size ? sizes.filter(({id}) => !used.has(id)) : []
    return [
      ...without(withoutLines(fabricsInfo, had.fabrics), bizParamStore.mainMaterialName),
      ...without([...withoutLines(lists, had.accessories), ...withoutUsage], '辅料'),
      ...(isSplit
        ? sizeGaps(
            lists,
            this.sizesBefore,
            sizes.filter(({id}) => used.has(id)),
          )
        : []),
    ].join('，')
  }
  /** What a garment is made of is printed on its wash label: that of the old cloth, where only the cloth was changed. */
  get oldIngredients(): string {
    const {fabricsBefore, fabricIds} = this
    const rows = ingredients.map(key => this.itemForKey(key))
    const isSame = rows.every(row => row?.value === this.cacheMap.get(row?.key ?? '')?.value)
    const texts = rows.flatMap(row => (row?.value ? `${row.title}“${row.value}”` : []))
    if (!fabricsBefore || !fabricIds || fabricsBefore === fabricIds || !isSame || !texts.length) return ''
    return `${this.bizParamStore.mainMaterialName}换了，水洗唛上的成分还是原来的：${texts.join('，')}`
  }
  get flow(): StyleFlow {
    return (this.flowRow?.addtionValue as StyleFlow) ?? {data: []}
  }
  /** Work without a price makes a garment cheaper than it is. */
  get unpricedProcesses() {
    return this.flow.data.filter(({price}) => !Number(price)).map(({name}) => name ?? '')
  }
  get totalFlowPrice() {
    return sum(this.flow.data.map(({price}) => price))
  }
  get otherCosts(): OtherCostLine[] {
    return this.itemPropsForKey<OtherCostLine[]>('otherCosts', 'addtionValue') ?? []
  }
  protected content() {
    const {params, isKnit, isSplit, sizes, flow, otherCosts, fabricsInfo, accessoriesInfo} = this
    const own = this.mainItems.filter(({key}) => params[key] !== undefined && key !== 'processPrice')
    // A size that was added has none yet.
    if (isKnit && this.hasFabric)
      for (const {id, name} of sizes) checkGrams(name, this.weights[id], '，在“+新增面辅料”里')
    const lossOf = (key: StyleKey) => this.itemForKey(key)?.paramSubValue || undefined
    return {
      product: {
        accessoriesSplitSpecs: isSplit ? 1 : 0,
        ...Object.fromEntries(texts.map(key => [key, ''])),
        ...Object.fromEntries(own.map(({key, propShowKey = key}) => [propShowKey, params[key]])),
        processesFlowId: flow.id || undefined,
        spec2GroupId: this.itemForKey('spec2Ids')?.subValue || undefined,
        sampleFlag: params.sampleFlag ? true : '0',
        overallAttrition: lossOf('fabric'),
        accessoriesOverallAttrition: lossOf('accessories'),
      },
      ...linesToSave({fabricsInfo, accessoriesInfo}, {isKnit, isSplit, sizes}),
      processes: flow.data.map(({id, price}) => ({processFlowId: flow.id || undefined, processId: id, price})),
      otherCosts: otherCosts.map(({id, cost}) => ({costTypeId: id, money: cost})),
      spec2FabricWeightMapping: this.weights,
    }
  }
}
