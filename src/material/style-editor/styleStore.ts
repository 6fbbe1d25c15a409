import {chooseCategory} from '@/component/choosers/class-tree-view'
import {alertConfirm} from '@/component/dialogs/alert'
import {messageOf} from '@/component/dialogs/busy'
import type {RecordParams, RowChange, SaveRequest} from '@/component/forms/form-store'
import {DictApi, ProductApi, ProductDetailApi, UserApi} from '@/core/api'
import {BizParam, BizParamsStore} from '@/core/bizParamsStore'
import {cellKey} from '@/core/cell'
import {DocSvc} from '@/core/doc/docSvc'
import {DictCodes, type DictType} from '@/core/enums'
import type {Id} from '@/core/material/record'
import {isYarnMade} from '@/core/material/specs'
import {type AccessoriesUsageLine, type MaterialInfo, materialsOf} from '@/core/material/usageLines'
import {joinNames} from '@/core/names'
import {permissionMap} from '@/core/permissionMap'
import {PermissionSvc} from '@/core/permissionSvc'
import {SensitiveSvc} from '@/core/sensitiveSvc'
import {store} from '@/core/store'
import {PrintStore} from '@/print/printStore'
import {MatEditModuleStore} from '../bill-of-materials/matEditModuleStore'
import {setMaterials} from '../material-settings'
import {freshStyle, keepDefaults} from './defaults'
import {inNewSizes} from './gaps'
import {alignedTo, type OtherCostLine, type ProductFull, type StyleFlow, type StyleProcess} from './record'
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
      const {data} = await this.dictApi.fetchDictList(query)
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

  updateItemPropsForKey(key: StyleKey, fields: RowChange = {}) {
    super.updateItemPropsForKey(key, fields)
    if (key === 'processesFlowId') super.updateItemPropsForKey('processPrice', {value: this.totalFlowPrice})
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
  /** Materials stay with their colour; those of one that is taken out are there again when it is, until the style is saved. */
  takeColors(colors: {codeValue: string; codeName: string}[]) {
    const names = colors.map(({codeName}) => codeName)
    const paramValue = colors.map(({codeValue}) => codeValue).join(',')
    this.updateItemPropsForKey('spec1Ids', {value: joinNames(names), paramValue, addtionValue: names})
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
  /** Costs are reckoned with the middle size. What was set for the others stays, as with colours. */
  takeSizes({id, data}: {id: string; data: {data: string[]; value: string[]}[]}) {
    const [{data: names, value: ids} = {data: [], value: []}] = data
    const {paramValue, subValue} = this.itemForKey('spec2Ids') ?? {}
    // Confirmed as they were, they keep the size that costs are reckoned with.
    if (ids.length && ids.join() === paramValue && String(subValue) === String(id)) return
    const group = {value: joinNames(names), paramValue: ids.join(','), addtionValue: names}
    this.updateItemPropsForKey('spec2Ids', {...group, subValue: ids.length ? id : ''})
    const middle = Math.floor(ids.length / 2)
    this.updateItemPropsForKey('costSpec2Id', {
      value: names[middle] ?? '',
      paramValue: ids[middle] ?? '',
      quickChooseData: this.sizes.map(({id, name}) => ({id, title: name})),
    })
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
    const {colors, sizes, isKnit, isSplit, productType, navigation, fabricsInfo, accessoriesInfo, takenOut} = this
    if (!colors.length) throw new Error('请先选择颜色')
    if (!sizes.length) throw new Error('请先选择尺码')
    if (productType !== '1' && productType !== '2') throw new Error('请先选择生产类型')
    if (!navigation) return
    const lossOf = (key: StyleKey) => String(this.itemForKey(key)?.paramSubValue ?? '')
    const {allMaterials, sizesBefore} = this
    const all = alignedTo(colors, allMaterials.accessoriesInfo)
    const info = {
      fabricsInfo,
      accessoriesInfo: accessoriesInfo.map((lines, place) =>
        lines.length ? lines : inNewSizes(all[place] ?? [], sizesBefore, sizes),
      ),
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
      before: {...takenOut, accessoriesInfo: this.inSizes(takenOut.accessoriesInfo)},
      weights,
    })
    this.takeMaterials(set)
  }
  /** Of colours that are no longer there. */
  private get takenOut() {
    const {colors, allMaterials} = this
    const isGone = ([line]: {productSpec1Id?: Id}[]) =>
      !!line && !colors.some(({id}) => id === String(line.productSpec1Id))
    return {
      fabricsInfo: allMaterials.fabricsInfo.filter(isGone),
      accessoriesInfo: allMaterials.accessoriesInfo.filter(isGone),
    }
  }
  /** What accessories take in sizes that are no longer there, unless they were taken out themselves. */
  private withOtherSizes(lists: MaterialInfo['accessoriesInfo']) {
    const {colors, sizes, allMaterials, accessoriesInfo: shown} = this
    const all = alignedTo(colors, allMaterials.accessoriesInfo)
    const isIn = (lines: AccessoriesUsageLine[] = [], line: AccessoriesUsageLine) =>
      lines.some(other => String(other.accessoriesId) === String(line.accessoriesId))
    return lists.map((lines, place) => {
      const others = (all[place] ?? []).filter(line => !sizes.some(({id}) => id === String(line.productSpec2Id)))
      return [...lines, ...others.filter(line => isIn(lines, line) || !isIn(shown[place], line))]
    })
  }
  private takeMaterials({info, weights, isBySize}: Awaited<ReturnType<typeof setMaterials>>) {
    const {takenOut, isSplit, allWeights} = this
    // Those of the others are meant as they were set: for each size, or for all.
    const accessories =
      isBySize === isSplit
        ? [...(isSplit ? this.withOtherSizes(info.accessoriesInfo) : info.accessoriesInfo), ...takenOut.accessoriesInfo]
        : info.accessoriesInfo
    this.updateItemPropsForKey('spec2Ids', {paramSubValue: JSON.stringify({...allWeights, ...JSON.parse(weights)})})
    this.updateItemPropsForKey('fabric', {
      addtionValue: [...info.fabricsInfo, ...takenOut.fabricsInfo],
      paramSubValue: info.fabriAttrition,
    })
    this.updateItemPropsForKey('accessories', {
      addtionValue: accessories,
      paramSubValue: info.accessoriesAttrition,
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
