/*
 * Holds the style that is being planned, together with what the user has entered for it but not
 * yet saved. Choosing a process flow or entering materials first puts the result into the store
 * and then runs saveProduct, which sends the merged style and reads it again. Entries are dropped
 * after that second read or when another style is taken, so a failed save loses nothing. The
 * subclass supplies the APIs and the parameter store that the getters and the saving rely on.
 */
import {ActionSheet} from '@/component/dialogs/action-sheet'
import {busy} from '@/component/dialogs/busy'
import {EditStore, type Id} from '@/component/forms/form-store'
import {chooseFrom} from '@/component/screens/screen'
import type {ProductApi} from '@/core/api'
import {BizParam, type BizParamsStore} from '@/core/bizParamsStore'
import type {DocSvc} from '@/core/doc/docSvc'
import {useGlobalData} from '@/core/inject'
import {isYarnMade, specsOf} from '@/core/material/specs'
import {materialsOf} from '@/core/material/usageLines'
import {permissionMap} from '@/core/permissionMap'
import {PermissionSvc} from '@/core/permissionSvc'
import {refusalOf} from '@/core/request/errors'
import {type MatEditModuleStore, type ProductFull, setMaterials} from '@/material'
import type {PlanKey, PlanStart} from './planRows'
import {type EnteredMaterials, styleWith} from './styleSave'

/** What a style still lacks before it can be planned, added up. */
export enum ProductionPlanSaveState {
  /**
   * The values are bits, so that lacks can be combined: 1 | 2 = 3 means that both are missing. A
   * further lack would need the value 4.
   */
  Done = 0,
  NoProcessFlow = 1,
  NoMaterials = 2,
}
const {Done, NoProcessFlow, NoMaterials} = ProductionPlanSaveState

type Flow = {id: Id; name: string}

/** The style that is planned. What it lacks is maintained on the way, and saved in the style itself. */
export abstract class StylePlanStore extends EditStore<PlanKey, PlanStart> {
  style?: ProductFull
  /** Chosen here; the plan follows it, also where the style could not be saved. */
  processFlow?: Flow = undefined
  materials?: EnteredMaterials = undefined
  /** The user plans without materials. */
  ignoreMaterial = false
  isStyleSaving = false
  /**
   * The raw material type picked in knowsType; it outranks the one stored in the style.
   */
  private chosenType?: string

  protected abstract readonly productApi: ProductApi
  protected abstract readonly docSvc: DocSvc
  protected abstract readonly matEditModuleStore: MatEditModuleStore
  abstract readonly bizParamsStore: BizParamsStore

  get product() {
    return this.style?.product
  }
  get colors() {
    return specsOf(this.product?.spec1Ids, this.product?.qzCaption?.spec1Ids)
  }
  get sizes() {
    return specsOf(this.product?.spec2Ids, this.product?.qzCaption?.spec2Ids)
  }
  /**
   * A stored type of 2 becomes '2', and a missing one becomes '', which knowsType takes as not yet
   * said.
   */
  get productionType(): string {
    return this.chosenType ?? String(this.product?.productionType ?? '')
  }
  get isKnitProduct() {
    return isYarnMade(this.bizParamsStore.paramValue(BizParam.productionType), this.productionType)
  }
  /**
   * Without a style nothing counts as lacking. A style with processes but no fabrics gives 0 | 2 =
   * 2.
   */
  get saveState(): number {
    if (!this.style) return Done
    const {processesFlow, fabrics} = this.style
    // Also where they were chosen one by one, without a flow.
    return (processesFlow?.processList?.length ? Done : NoProcessFlow) | (fabrics.length ? Done : NoMaterials)
  }

  /** Whether the user may set what the style lacks. */
  get canMaintain() {
    // One of the three rights is enough.
    const {basic, order} = permissionMap.workbench
    const rights = [basic.matCode.update, order.productorder.add, order.shoporder.transformPlan]
    return rights.some(({id}) => useGlobalData(PermissionSvc).hasPermission(id))
  }

  /**
   * Fails where the answer has no product, so callers can read `product` without a check.
   */
  protected async readStyle(id: Id): Promise<ProductFull> {
    const {data} = await this.productApi.productDetail({id, wrapper: 'true'})
    if (!data?.product) throw new Error('没有找到这个款号，可能已被删除')
    return data
  }
  /**
   * Reading the same style again keeps what was entered; only a different id clears it. The
   * clearing comes first because it also empties `style`.
   */
  protected takeStyle(style?: ProductFull) {
    if (style?.product.id !== this.product?.id) this.forget()
    this.style = style
  }
  /**
   * Everything here belongs to one style. A new field with entries for a style has to be reset
   * here as well, or it would pass to the next style.
   */
  protected forget() {
    this.style = undefined
    this.ignoreMaterial = false
    this.processFlow = undefined
    this.materials = undefined
    this.chosenType = undefined
  }

  ignoreMaterials(isIgnored: boolean) {
    this.ignoreMaterial = isIgnored
  }
  async editProcessFlow() {
    if (!this.navigation) return
    // The flow is kept before the save, so that the plan can use it even if the save fails.
    this.takeFlow(await chooseFrom<Flow>(this.navigation, 'ProcessFlowManageScreen'))
    await this.saveProduct()
  }
  private takeFlow(flow: Flow) {
    this.processFlow = flow
  }

  /**
   * Entries that were not saved win over the style's own values, so the editor opens with them
   * after a failed save.
   */
  async editMaterials() {
    const {style, navigation, matEditModuleStore, materials, colors, sizes} = this
    if (!style || !navigation || !(await this.knowsType())) return
    // `isKnitProduct` is read from `this` only now, since knowsType may just have changed the
    // type.
    const set = await setMaterials(navigation, matEditModuleStore, {
      colors,
      sizes,
      isKnit: this.isKnitProduct,
      isBySize: materials?.isSplit ?? Number(style.product.accessoriesSplitSpecs) === 1,
      info: materials?.info ?? materialsOf(style, this.isKnitProduct, this.docSvc.getImageUrlsByArr),
      weights: materials?.weights ?? JSON.stringify(style.spec2FabricWeightMapping ?? {}),
    })
    this.takeMaterials({...set, isSplit: matEditModuleStore.useageBySpec})
    await this.saveProduct()
  }
  private takeMaterials(materials: EnteredMaterials) {
    this.materials = materials
  }
  /** A factory of both kinds says it for each style. */
  private async knowsType() {
    // '1' and '2' are the places in the sheet plus one: the first option gives 0 + 1 = '1'. Place
    // 0 is a valid answer, hence the comparison with `undefined`; without an answer the editor
    // isn't opened.
    if (!this.bizParamsStore.isIndustryBoth || ['1', '2'].includes(this.productionType)) return true
    const place = await ActionSheet.showActionSheetWithOptions({title: '请先选择原料类型', options: ['布料', '面纱']})
    if (place !== undefined) this.setType(String(place + 1))
    return place !== undefined
  }
  private setType(type: string) {
    this.chosenType = type
  }

  /** What could not be saved stays, and is there when it is maintained again. */
  private async saveProduct() {
    const {style, processFlow, chosenType, materials, isKnitProduct: isKnit, sizes} = this
    if (!style) return
    const jsonParam = styleWith(style, {flowId: processFlow?.id, productionType: chosenType, materials, isKnit, sizes})
    this.setStyleSaving(true)
    await busy(async () => {
      try {
        await this.productApi.updateProduct({jsonParam})
      } catch (error) {
        // After a stale refusal the current style is read, so that the next attempt builds on it.
        // Its id is the same, so the entries survive. The error still goes on, and the lines below
        // are skipped.
        if (refusalOf(error) === 'stale') this.takeStyle(await this.readStyle(style.product.id))
        throw error
      }
      const saved = await this.readStyle(style.product.id)
      this.takeSaved(saved)
    })
    this.setStyleSaving(false)
  }
  private setStyleSaving(isSaving: boolean) {
    this.isStyleSaving = isSaving
  }
  /**
   * The entries are cleared only once the saved style has been read. The chosen type stays, as
   * takeStyle forgets it only for another id.
   */
  private takeSaved(style: ProductFull) {
    this.processFlow = undefined
    this.materials = undefined
    this.takeStyle(style)
  }
}
