import {AccessoriesApi, DictApi, type Either, FabricApi, type RowFrom} from '@/core/api'
import {BizParamsStore} from '@/core/bizParamsStore'
import {DocSvc} from '@/core/doc/docSvc'
import {DictCodes, type DictType, MaterialType} from '@/core/enums'
import {inGroups} from '@/core/numberUtil'
import {permissionMap} from '@/core/permissionMap'
import {store} from '@/core/store'
import {MatEditModuleStore} from '../bill-of-materials/matEditModuleStore'
import {BatchStore} from '../picker/batchStore'
import {FabricInvFilterStore} from './filterStore'

/** A fabric or an accessory as its list answers it, and as a picker hands it over. */
export type MaterialListRow = Either<
  RowFrom<FabricApi['fetchFabricList']>,
  RowFrom<AccessoriesApi['fetchAccessoriesList']>
>

export type ListMode = 'manage' | 'inv' | 'choose' | 'matUseAge'

export const sortSource = [
  {title: '默认排序'},
  {title: '按创建时间(最早)', orderBy: 'createdDate'},
  {title: '按创建时间(最晚)', orderBy: 'createdDate desc'},
  {title: '按款号', orderBy: 'code'},
]

const {fabric, accessories} = permissionMap.workbench.basic

@store
export class FabricInvStore extends BatchStore<MaterialListRow> {
  materialType = MaterialType.Fabric
  mode: ListMode = 'manage'
  /** Cloth or yarn, where the caller has said which. */
  typeId?: string
  sortIndex = 0
  categorys: DictType[] = [{codeName: '全部类别'}]
  categoryId?: string

  constructor(
    private fabricApi: FabricApi,
    private accessoriesApi: AccessoriesApi,
    public filterStore: FabricInvFilterStore,
    private bizParamsStore: BizParamsStore,
    private dictApi: DictApi,
    private docSvc: DocSvc,
    private matEditModuleStore: MatEditModuleStore,
  ) {
    super()
  }

  setUp(materialType: MaterialType, mode: ListMode, typeId?: string) {
    this.materialType = materialType
    this.mode = mode
    this.typeId = typeId
    this.filterStore.setUp(materialType, mode === 'inv')
  }

  get isAccessories() {
    return this.materialType === MaterialType.Accessories
  }
  get usedType() {
    return this.isAccessories ? MaterialType.Accessories : MaterialType.Fabric
  }
  get kindName() {
    return this.bizParamsStore.materialName(this.materialType)
  }
  get isPicker() {
    return this.mode === 'choose' || this.mode === 'matUseAge'
  }
  private get rights() {
    return this.isAccessories ? accessories : fabric
  }
  get canAdd() {
    return this.may(this.rights.add)
  }
  get canDisable() {
    return this.may(this.rights.disabled)
  }
  private get api() {
    return this.isAccessories ? this.accessoriesApi : this.fabricApi
  }
  get invId() {
    return this.filterStore.getParam().invId
  }

  setSort(place: number) {
    this.sortIndex = place
  }
  setCategory(place: number) {
    this.categoryId = this.categorys[place]?.codeValue
  }
  protected params() {
    const {orderBy} = sortSource[this.sortIndex] ?? {}
    const {categoryId: classId, typeId} = this
    const {flag, ...asked} = super.params() as {flag?: unknown}
    // What there is is shown also when nobody buys it any more.
    const which = this.mode === 'inv' && String(flag) === '1' ? {orHolding: 1} : {flag}
    return {...asked, ...which, ...(classId && {classId}), ...(typeId && {typeId}), ...(orderBy && {orderBy})}
  }
  /** As a tile hands it over, also one that the search leaves out. */
  async readRow(id: MaterialListRow['id']): Promise<MaterialListRow | undefined> {
    const {data} = await this.request({ids: String(id), wrapper: 'true', pageSize: 1})
    return data?.rows?.[0]
  }
  protected request(query: object) {
    return this.isAccessories ? this.accessoriesApi.fetchAccessoriesList(query) : this.fabricApi.fetchFabricList(query)
  }
  protected setFlags(isEnabled: boolean, ids: string) {
    return isEnabled ? this.api.batchEnable({ids}) : this.api.batchDisable({ids})
  }

  /** Nobody looks for 600 m of cloth that he doesn't see. */
  async lossBy(ids: MaterialListRow['id'][]) {
    const {data} = await this.request({ids: ids.join(), withRest: 1, pageSize: 0})
    const left = (data?.rows ?? []).filter(({rest}) => rest)
    return left.map(({name, rest}) => `${name}还有${rest}`).join('\n')
  }

  async fetchClass() {
    const typeId = this.isAccessories ? DictCodes.AccessoriesClass : DictCodes.FabricClass
    const {data} = await this.dictApi.fetchDictList({
      flag: 1,
      typeId,
      wrapper: 'true',
      pageSize: 0,
    })
    this.addCategorys(data?.rows ?? [])
  }
  private addCategorys(rows: DictType[]) {
    this.categorys = [...this.categorys, ...rows]
  }

  /** By any colour of the style whose materials are being set. */
  isUsed({id}: MaterialListRow) {
    const {choosedFabrics, choosedAccessories} = this.matEditModuleStore
    return (this.isAccessories ? choosedAccessories : choosedFabrics).includes(String(id))
  }
  /** Whether the colour for which it is being chosen has any. */
  get usesAny() {
    const {usagesOf, curProductSpec1 = ''} = this.matEditModuleStore
    return !!usagesOf(this.usedType).get(curProductSpec1)?.size
  }
  picturesOf(row: MaterialListRow) {
    return this.docSvc.getImageUrlsBy(row)
  }
  /** Only cloth is kept in another unit than people expect. */
  stockText(row: MaterialListRow) {
    const isCloth = !this.isAccessories && String(row.typeId) === '1'
    return `库存${inGroups(row.invNum ?? 0)}${isCloth ? this.bizParamsStore.fabricStockUnit(row) : ''}`
  }
}
