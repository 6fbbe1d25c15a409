import {chooseCategory} from '@/component/choosers/class-tree-view'
import {alertConfirm} from '@/component/dialogs/alert'
import {messageOf} from '@/component/dialogs/busy'
import type {FormItem, RecordParams, SaveRequest} from '@/component/forms/form-store'
import {DictApi, ProductApi, ProductDetailApi, UserApi} from '@/core/api'
import {BizParam, BizParamsStore} from '@/core/bizParamsStore'
import {cellKey} from '@/core/cell'
import {DocSvc} from '@/core/doc/docSvc'
import {DictCodes, type DictType} from '@/core/enums'
import type {Id} from '@/core/material/record'
import {isYarnMade} from '@/core/material/specs'
import {type MaterialInfo, materialsOf} from '@/core/material/usageLines'
import {joinNames} from '@/core/names'
import {permissionMap} from '@/core/permissionMap'
import {PermissionSvc} from '@/core/permissionSvc'
import {SensitiveSvc} from '@/core/sensitiveSvc'
import {store} from '@/core/store'
import {PrintStore} from '@/print/printStore'
import {MatEditModuleStore} from '../bill-of-materials/matEditModuleStore'
import {setMaterials} from '../material-settings'
import {freshStyle, keepDefaults} from './defaults'
import type {OtherCostLine, ProductFull, StyleFlow, StyleProcess} from './record'
import {StyleFormStore} from './styleFormStore'
import {type StyleKey, styleRows} from './styleRows'

/** A style is opened to be looked at or to make one like it; without an id a new one begins. */
export type StyleParams = RecordParams & {isCopy?: boolean}

@store
export class MatEditStore extends StyleFormStore {
  protected rights = permissionMap.workbench.basic.matCode
  /** It is looked at, not changed. */
  isDetail = false
  /** It was opened to be looked at: editing can lead back there. */
  showCancel = false
  /** A new style that began as a copy of another. */
  isCopy = false
  /** What is opened next. */
  opens: StyleParams = {}

  constructor(
    private productApi: ProductApi,
    private dictApi: DictApi,
    private docSvc: DocSvc,
    private permissionSvc: PermissionSvc,
    private userApi: UserApi,
    readonly bizParamStore: BizParamsStore,
    private printStore: PrintStore,
    private matEditModuleStore: MatEditModuleStore,
    private sensitiveSvc: SensitiveSvc,
  ) {
    super()
  }

  setOpens(params: StyleParams) {
    this.opens = params
  }
  async open({id, isCopy = false}: StyleParams = {}) {
    this.begins(!!id && !isCopy)
    await super.open(id ? {id} : {start: await freshStyle()})
    if (isCopy) this.processCopyMat()
    if (!id) this.fetchUnit()
  }
  private begins(isDetail: boolean) {
    this.isDetail = isDetail
    this.showCancel = isDetail
    this.isCopy = false
  }
  /** The next save makes a style of its own. */
  private processCopyMat() {
    this.isCopy = true
    this.id = undefined
    const {addtionValue = []} = this.itemForKey('fabric') ?? {}
    const withoutIds = (addtionValue as MaterialInfo['fabricsInfo']).map(lines =>
      lines.map(line => ({...line, id: undefined})),
    )
    this.updateItemPropsForKey('fabric', {addtionValue: withoutIds})
  }

  /** The first unit is the usual one. It may come late, and a style does without it. */
  private async fetchUnit() {
    try {
      const query = {typeId: DictCodes.ProductUnit, flag: 1, pageSize: 0}
      const {data} = await this.dictApi.fetchDictList<{rows?: DictType[]}>(query)
      this.takeUnit(data?.rows?.[0])
    } catch (error) {
      qxlog(`fetchUnit: ${messageOf(error)}`)
    }
  }
  private takeUnit(unit?: DictType) {
    const row = this.itemForKey('unit')
    if (!unit || !row || row.paramValue) return
    const chosen = {value: unit.codeName, paramValue: unit.codeValue}
    Object.assign(row, chosen)
    this.cacheMap.set('unit', {...this.cacheMap.get('unit'), ...chosen})
  }

  protected async read(id: Id) {
    const [answer] = await Promise.all([
      this.productApi.productDetail({id, wrapper: 'true'}),
      this.sensitiveSvc.getApiColumnConfig(ProductDetailApi),
    ])
    return answer
  }
  protected write(request: SaveRequest) {
    return this.productApi.updateProduct(request)
  }
  protected rows(product?: ProductFull['product']) {
    const isKnit = isYarnMade(this.bizParamStore.paramValue(BizParam.productionType), product?.productionType)
    const {fabrics, accessories} = this.model ?? {}
    const info = materialsOf(
      {product: product ?? {}, fabrics, accessories} as never,
      isKnit,
      this.docSvc.getImageUrlsByArr,
    )
    return styleRows(this, {...this.model, product}, info)
  }

  get skusMap(): Map<string, {skuId: Id; barcode?: string}> {
    const skus = this.model?.skus ?? []
    return new Map(skus.map(({id, spec1Id, spec2Id, barcode}) => [cellKey(spec1Id, spec2Id), {skuId: id, barcode}]))
  }
  get canPrint() {
    return !!this.printStore.PCConfig && this.permissionSvc.hasPermission(this.rights.printBarCode.id)
  }

  /** What is looked at stands in the details above, all but its materials. */
  get enabledSource() {
    const rows = super.enabledSource
    return this.isDetail ? rows.filter(({key}) => key === 'fabric' || key === 'accessories') : rows
  }
  get canSave() {
    return !this.isDetail && super.canSave
  }
  /** Nobody has saved a copy yet. */
  get hasChanged() {
    return this.isCopy || super.hasChanged
  }
  setDetail(isDetail: boolean) {
    this.isDetail = isDetail
  }

  updateItemPropsForKey(key: StyleKey, fields: Partial<FormItem<StyleKey>> = {}) {
    super.updateItemPropsForKey(key, fields)
    const follows: Partial<Record<StyleKey, [StyleKey, boolean]>> = {
      srcType: ['client', String(fields.paramValue) === '2'],
      sampleFlag: ['sampleCode', !!fields.paramValue],
    }
    const [other, isShown] = follows[key] ?? []
    if (other && 'paramValue' in fields)
      super.updateItemPropsForKey(other, isShown ? {hidden: false} : {hidden: true, value: '', paramValue: ''})
  }

  async chooseClass() {
    const chosen = await chooseCategory()
    if (chosen) this.updateItemPropsForKey('classId', {value: chosen.name, paramValue: chosen.code})
  }
  chooseColors() {
    this.navigation?.push('ChooseColorScreen', {
      selectedIds: this.itemForKey('spec1Ids')?.paramValue,
      completionHandler: this.takeColors,
    })
  }
  /** Materials stay with their colour; those of a colour that was taken out go. */
  takeColors(colors: {codeValue: string; codeName: string}[]) {
    const names = colors.map(({codeName}) => codeName)
    const paramValue = colors.map(({codeValue}) => codeValue).join(',')
    this.updateItemPropsForKey('spec1Ids', {value: joinNames(names), paramValue, addtionValue: names})
    const {fabricsInfo, accessoriesInfo} = this
    this.updateItemPropsForKey('fabric', {addtionValue: fabricsInfo})
    this.updateItemPropsForKey('accessories', {addtionValue: accessoriesInfo})
  }
  chooseSizes() {
    const {paramValue, subValue} = this.itemForKey('spec2Ids') ?? {}
    this.navigation?.push('ChooseSizeScreen', {
      isKnit: this.isKnit,
      selectedIds: paramValue,
      selectedGroupId: subValue && String(subValue),
      chosen: this.sizes,
      completionHandler: this.takeSizes,
    })
  }
  /** Costs are reckoned with the middle size. */
  takeSizes({id, data}: {id: string; data: {data: string[]; value: string[]}[]}) {
    const [{data: names, value: ids} = {data: [], value: []}] = data
    const {paramValue, subValue} = this.itemForKey('spec2Ids') ?? {}
    // Confirmed as they were, they keep the size that costs are reckoned with.
    if (ids.length && ids.join() === paramValue && String(subValue) === String(id)) return
    const group = {value: joinNames(names), paramValue: ids.join(','), addtionValue: names}
    // What a garment weighs in the sizes that stay.
    const weights = Object.fromEntries(Object.entries(this.weights).filter(([size]) => ids.includes(size)))
    const paramSubValue = JSON.stringify(weights)
    this.updateItemPropsForKey('spec2Ids', {...group, subValue: ids.length ? id : '', paramSubValue})
    const middle = Math.floor(ids.length / 2)
    this.updateItemPropsForKey('costSpec2Id', {
      value: names[middle] ?? '',
      paramValue: ids[middle] ?? '',
      quickChooseData: this.sizes.map(({id, name}) => ({id, title: name})),
    })
    if (!this.isSplit) return
    const left = this.accessoriesInfo.map(lines => lines.filter(line => ids.includes(String(line.productSpec2Id))))
    this.updateItemPropsForKey('accessories', {addtionValue: left})
  }
  chooseProcesses() {
    this.navigation?.push('ChooseProcessScreen', {
      selectedIds: this.flow.data.map(({id}) => id),
      chosen: this.flow.data,
      selectedGroupId: this.itemForKey('processesFlowId')?.paramValue,
      completionHandler: this.takeProcesses,
    })
  }
  /** What a process costs in this style stays, whichever flow it comes from. */
  takeProcesses(flow: StyleFlow) {
    const keyOf = ({code, id}: StyleProcess) => code || String(id)
    const prices = new Map(this.flow.data.map(process => [keyOf(process), process.price]))
    const data = flow.data.map(process => ({...process, price: prices.get(keyOf(process)) ?? process.price}))
    this.setFlow({id: flow.id, name: flow.name, data})
  }
  setFlow(flow: StyleFlow) {
    this.updateItemPropsForKey('processesFlowId', {
      value: flow.name ?? '',
      paramValue: String(flow.id || 0),
      addtionValue: flow,
    })
  }
  setOtherCosts(costs: OtherCostLine[]) {
    this.updateItemPropsForKey('otherCosts', {addtionValue: costs})
  }
  /** Fabrics of one kind are no use for the other. */
  async chooseProductionType(id: string) {
    const isOther = id !== String(this.itemForKey('productionType')?.paramValue)
    if (isOther && this.hasFabric) {
      if (!(await alertConfirm('切换生产类型将清空选择的面料信息，确认操作吗?'))) return
      this.updateItemPropsForKey('fabric', {addtionValue: []})
    }
    if (isOther) this.updateItemPropsForKey('costSpec2Id', {hidden: id !== '2'})
    this.updateItemPropsForKey('productionType', {paramValue: id})
  }

  /** Fails with the message for the user where it is too early for that. */
  async editMaterials() {
    const {colors, sizes, isKnit, isSplit, productType, navigation, fabricsInfo, accessoriesInfo} = this
    if (!colors.length) throw new Error('请先选择颜色')
    if (!sizes.length) throw new Error('请先选择尺码')
    if (productType !== '1' && productType !== '2') throw new Error('请先选择生产类型')
    if (!navigation) return
    const lossOf = (key: StyleKey) => String(this.itemForKey(key)?.paramSubValue ?? '')
    const info = {
      fabricsInfo,
      accessoriesInfo,
      fabriAttrition: lossOf('fabric'),
      accessoriesAttrition: lossOf('accessories'),
    }
    const weights = JSON.stringify(this.weights)
    const set = await setMaterials(navigation, this.matEditModuleStore, {
      colors,
      sizes,
      isKnit,
      isBySize: isSplit,
      info,
      weights,
    })
    this.takeMaterials(set)
  }
  private takeMaterials({info, weights, isBySize}: Awaited<ReturnType<typeof setMaterials>>) {
    const {fabricsInfo, accessoriesInfo, fabriAttrition, accessoriesAttrition} = info
    this.updateItemPropsForKey('spec2Ids', {paramSubValue: weights})
    this.updateItemPropsForKey('fabric', {addtionValue: fabricsInfo, paramSubValue: fabriAttrition})
    this.updateItemPropsForKey('accessories', {
      addtionValue: accessoriesInfo,
      paramSubValue: accessoriesAttrition,
      subValue: isBySize,
    })
    this.noteMaterials()
  }

  async save() {
    const answer = await super.save()
    const {productType: produceMethod, overallAttrition, overallAccessoriesAttrition} = this
    keepDefaults({produceMethod, fabricLoss: overallAttrition, accessoriesLoss: overallAccessoriesAttrition})
    // What was changed is shown as it is now; after a new one, the next.
    this.setOpens({id: this.id})
    return answer
  }
  async syncSpuToHFN() {
    await this.userApi.syncSpuToHFN({spuId: this.id})
  }
}
