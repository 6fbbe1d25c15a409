import {observable} from 'mobx'
import {GoodsFormStore} from '@/component/forms/form-store'
import {BizParam, BizParamsStore} from '@/core/bizParamsStore'
import {percentOf} from '@/core/material/arithmetic'
import type {SpecItem} from '@/core/material/specs'
import {linesToSave, type MaterialInfo} from '@/core/material/usageLines'
import {numberUtil} from '@/core/numberUtil'
import {sum} from '@/core/sum'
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

/** A style's form as data: what its rows hold, and what is saved of it. */
export abstract class StyleFormStore extends GoodsFormStore<StyleKey, ProductFull['product']> {
  protected headerName = 'product'
  /** Thousands of lines, which are never changed in their place. */
  private whole = observable.box<Partial<ProductFull> | undefined>(undefined, {deep: false})
  abstract readonly bizParamStore: BizParamsStore

  protected show(full?: Partial<ProductFull>) {
    this.whole.set(full)
    super.show(full?.product)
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
    return this.itemForKey('imgIds')?.value ?? []
  }
  private specsOf(key: 'spec1Ids' | 'spec2Ids'): SpecItem[] {
    const {paramValue, addtionValue: names = []} = this.itemForKey(key) ?? {}
    return paramValue
      ? String(paramValue)
          .split(',')
          .map((id, place) => ({id, name: names[place] ?? ''}))
      : []
  }
  get colors() {
    return this.specsOf('spec1Ids')
  }
  get sizes() {
    return this.specsOf('spec2Ids')
  }
  get weights(): Record<string, string> {
    return JSON.parse(this.itemForKey('spec2Ids')?.paramSubValue || '{}')
  }
  get overallAttrition() {
    return percentText(this.itemForKey('fabric')?.paramSubValue)
  }
  get overallAccessoriesAttrition() {
    return percentText(this.itemForKey('accessories')?.paramSubValue)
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
    return !!this.itemForKey('accessories')?.subValue
  }
  /** A list for each colour, in their order. */
  get bill(): Pick<MaterialInfo, 'fabricsInfo' | 'accessoriesInfo'> {
    return {
      fabricsInfo: alignedTo(this.colors, this.itemForKey('fabric')?.addtionValue),
      accessoriesInfo: alignedTo(this.colors, this.itemForKey('accessories')?.addtionValue),
    }
  }
  get hasFabric() {
    return this.bill.fabricsInfo.some(lines => lines.length > 0)
  }
  get flow(): StyleFlow {
    return this.itemForKey('processesFlowId')?.addtionValue ?? {data: []}
  }
  get totalFlowPrice() {
    return sum(this.flow.data.map(({price}) => price))
  }
  get otherCosts(): OtherCostLine[] {
    return this.itemForKey('otherCosts')?.addtionValue ?? []
  }
  protected content() {
    const {params, isKnit, isSplit, sizes, flow, otherCosts} = this
    const own = this.mainItems.filter(({key}) => params[key] !== undefined && key !== 'processPrice')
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
      ...linesToSave(this.bill, {isKnit, isSplit, sizes}),
      processes: flow.data.map(({id, price}) => ({processFlowId: flow.id || undefined, processId: id, price})),
      otherCosts: otherCosts.map(({id, cost}) => ({costTypeId: id, money: cost})),
      spec2FabricWeightMapping: this.weights,
    }
  }
}
