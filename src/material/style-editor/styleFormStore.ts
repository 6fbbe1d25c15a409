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
import {alignedTo, type OtherCostLine, type ProductFull, type StyleFlow} from './record'
import type {StyleKey} from './styleRows'

/** Sent also when they are empty. */
const texts = [
  'imgIds',
  'lineDraftImgIds',
  'remark',
  'sampleCode',
  'fabricIngredient',
  'liningIngredient',
  'fillerIngredient',
]

const percentText = (fraction: unknown) =>
  numberUtil.isNumber(fraction) ? String(numberUtil.toFixed(percentOf(fraction), 2)) : ''

const specsIn = ({paramValue = '', addtionValue: names = []}: Partial<FormItem> = {}): SpecItem[] =>
  paramValue === ''
    ? []
    : String(paramValue)
        .split(',')
        .map((id, place) => ({id, name: (names as string[])[place] ?? ''}))

/** A style's form as data: what its rows hold, and what is saved of it. */
export abstract class StyleFormStore extends GoodsFormStore<StyleKey, ProductFull['product']> {
  protected headerName = 'product'
  /** Thousands of lines, which are never changed in their place. */
  private whole = observable.box<Partial<ProductFull> | undefined>(undefined, {deep: false})
  /** What was set: none of it is left where all colours were chosen anew. */
  private had = {fabrics: false, accessories: false}
  abstract readonly bizParamStore: BizParamsStore

  protected show(full?: Partial<ProductFull>) {
    this.whole.set(full)
    super.show(full?.product)
    this.noteMaterials()
  }
  protected noteMaterials() {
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
  get weights(): Record<string, string> {
    return JSON.parse(this.sizeRow?.paramSubValue || '{}')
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
  /** A list for each colour, in their order. */
  get fabricsInfo(): MaterialInfo['fabricsInfo'] {
    return alignedTo(this.colors, this.fabricRow?.addtionValue as MaterialInfo['fabricsInfo'])
  }
  get accessoriesInfo(): MaterialInfo['accessoriesInfo'] {
    const entered = this.accessoriesRow?.addtionValue as MaterialInfo['accessoriesInfo']
    const lists = alignedTo(this.colors, entered)
    // Somebody else may have set a usage for each size meanwhile: taken for all sizes, they would add up.
    return this.isSplit ? lists : lists.map(firstSizes)
  }
  get hasFabric() {
    return this.fabricsInfo.some(lines => lines.length > 0)
  }
  /** Colours and sizes that came later than the materials take none: plans would reckon nothing for them. */
  get lacking(): string {
    const {colors, sizes, isSplit, fabricsInfo, accessoriesInfo, bizParamStore, had} = this
    const withoutLines = (lists: readonly unknown[][], hadSome: boolean) =>
      hadSome ? colors.filter((_, place) => !lists[place]?.length) : []
    const used = new Set(accessoriesInfo.flat().map(line => String(line.productSpec2Id)))
    const withoutUsage = isSplit && used.size ? sizes.filter(({id}) => !used.has(id)) : []
    const say = (specs: SpecItem[], material: string) =>
      specs.length ? [`【${specs.map(({name}) => name).join('、')}】没有${material}信息`] : []
    return [
      ...say(withoutLines(fabricsInfo, had.fabrics), bizParamStore.mainMaterialName),
      ...say([...withoutLines(accessoriesInfo, had.accessories), ...withoutUsage], '辅料'),
    ].join('，')
  }
  get flow(): StyleFlow {
    return (this.flowRow?.addtionValue as StyleFlow) ?? {data: []}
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
    if (isKnit && this.hasFabric) for (const {id, name} of sizes) checkGrams(name, this.weights[id])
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
