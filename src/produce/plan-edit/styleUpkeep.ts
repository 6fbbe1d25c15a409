import {ActionSheet} from '@/component/dialogs/action-sheet'
import type {Id} from '@/component/forms/form-store'
import {chooseFrom, type ScreenNavigation} from '@/component/screens/screen'
import {ProductApi} from '@/core/api'
import {BizParam, BizParamsStore} from '@/core/bizParamsStore'
import {DocSvc} from '@/core/doc/docSvc'
import {isYarnMade, specsOf} from '@/core/material/specs'
import {materialsOf} from '@/core/material/usageLines'
import {store} from '@/core/store'
import {MatEditModuleStore, type ProductFull, setMaterials} from '@/material'
import {type EnteredMaterials, styleWith} from './styleSave'

/** What a style still lacks before it can be planned, added up. */
export enum ProductionPlanSaveState {
  Done = 0,
  NoProcessFlow = 1,
  NoMaterials = 2,
}
const {Done, NoProcessFlow, NoMaterials} = ProductionPlanSaveState

/** Processes also where they were chosen one by one, without a flow. */
export const lacksOf = ({processesFlow, fabrics}: ProductFull): number =>
  (processesFlow?.processList?.length ? Done : NoProcessFlow) | (fabrics.length ? Done : NoMaterials)

export const colorsOf = (style?: ProductFull) => specsOf(style?.product.spec1Ids, style?.product.qzCaption?.spec1Ids)
export const sizesOf = (style?: ProductFull) => specsOf(style?.product.spec2Ids, style?.product.qzCaption?.spec2Ids)

type Flow = {id: Id; name: string}

/**
 * What the style lacks is maintained on the way to its plan, and saved in the style itself. What could not be saved
 * stays, and is there when it is maintained again.
 */
@store
export class StyleUpkeep {
  /** Chosen here; the plan follows it, also where the style could not be saved. */
  processFlow?: Flow
  private materials?: EnteredMaterials
  private chosenType?: string

  constructor(
    private productApi: ProductApi,
    private docSvc: DocSvc,
    private bizParamsStore: BizParamsStore,
    private matEditModuleStore: MatEditModuleStore,
  ) {}

  async read(id: Id): Promise<ProductFull> {
    const {data} = await this.productApi.productDetail({id, wrapper: 'true'})
    if (!data?.product) throw new Error('没有找到这个款号，可能已被删除')
    return data
  }
  forget() {
    this.forgetSaved()
    this.chosenType = undefined
  }
  /** It stands in the style by now. */
  forgetSaved() {
    this.processFlow = undefined
    this.materials = undefined
  }

  async chooseFlow(navigation: ScreenNavigation) {
    this.takeFlow(await chooseFrom<Flow>(navigation, 'ProcessFlowManageScreen'))
  }
  private takeFlow(flow: Flow) {
    this.processFlow = flow
  }

  /** Answers false where the user doesn't say what the style is made of. */
  async enterMaterials(style: ProductFull, navigation: ScreenNavigation) {
    if (!(await this.knowsType(style))) return false
    const {materials, matEditModuleStore} = this
    const isKnit = this.isKnit(style)
    const set = await setMaterials(navigation, matEditModuleStore, {
      colors: colorsOf(style),
      sizes: sizesOf(style),
      isKnit,
      isBySize: materials?.isSplit ?? Number(style.product.accessoriesSplitSpecs) === 1,
      info: materials?.info ?? materialsOf(style, isKnit, this.docSvc.getImageUrlsByArr),
      weights: materials?.weights ?? JSON.stringify(style.spec2FabricWeightMapping ?? {}),
    })
    this.takeMaterials({...set, isSplit: matEditModuleStore.useageBySpec})
    return true
  }
  private takeMaterials(materials: EnteredMaterials) {
    this.materials = materials
  }
  /** A factory of both kinds says it for each style. */
  private async knowsType(style: ProductFull) {
    if (!this.bizParamsStore.isIndustryBoth || ['1', '2'].includes(this.typeOf(style))) return true
    const place = await ActionSheet.showActionSheetWithOptions({title: '请先选择原料类型', options: ['布料', '面纱']})
    if (place !== undefined) this.setType(String(place + 1))
    return place !== undefined
  }
  private setType(type: string) {
    this.chosenType = type
  }
  private typeOf({product}: ProductFull) {
    return this.chosenType ?? String(product.productionType ?? '')
  }
  private isKnit(style: ProductFull) {
    return isYarnMade(this.bizParamsStore.paramValue(BizParam.productionType), this.typeOf(style))
  }

  async save(style: ProductFull) {
    const {processFlow, chosenType: productionType, materials} = this
    const changes = {
      flowId: processFlow?.id,
      productionType,
      materials,
      isKnit: this.isKnit(style),
      sizes: sizesOf(style),
    }
    await this.productApi.updateProduct({jsonParam: styleWith(style, changes)})
  }
}
