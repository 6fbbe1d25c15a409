import {ProductApi, ProductListApi, type RowFrom} from '@/core/api'
import {DocSvc} from '@/core/doc/docSvc'
import {ChooseMatType} from '@/core/enums'
import {permissionMap} from '@/core/permissionMap'
import {PermissionCtrlBitOptions, SensitiveSvc} from '@/core/sensitiveSvc'
import {store} from '@/core/store'
import {sortSource} from '../material-list/materialListStore'
import {BatchStore} from '../picker/batchStore'
import {MatFilterStore} from './filterStore'

/** A style as its list answers it, and as the picker hands it over. */
export type ProductListRow = RowFrom<ProductApi['fetchProductList']>

const {matCode} = permissionMap.workbench.basic

@store
export class MatManageStore extends BatchStore<ProductListRow> {
  protected readonly standsStill = true
  chooseMatType?: ChooseMatType
  /** Of what he has for repair one is picked. */
  private repairerId?: number
  sortIndex = 0

  constructor(
    private productApi: ProductApi,
    public filterStore: MatFilterStore,
    private sensitiveSvc: SensitiveSvc,
    private docSvc: DocSvc,
  ) {
    super()
  }

  setUp({chooseMatType, repairerId}: {chooseMatType?: ChooseMatType; repairerId?: number}) {
    this.chooseMatType = chooseMatType
    this.repairerId = repairerId
  }
  setSort(place: number) {
    this.sortIndex = place
  }

  get canAdd() {
    return this.chooseMatType !== ChooseMatType.repair && this.may(matCode.add)
  }
  get canDisable() {
    return this.may(matCode.disabled)
  }
  get canReadCost() {
    return this.sensitiveSvc.isNotSensitive(ProductListApi, 'costPrice', PermissionCtrlBitOptions.READ)
  }

  protected params() {
    const {orderBy} = sortSource[this.sortIndex] ?? {}
    const isRepair = this.chooseMatType === ChooseMatType.repair
    const {repairerId} = this
    return {...super.params(), ...(orderBy && {orderBy}), ...(isRepair && {defectNumGt: 0}), repairerId}
  }
  /** Goods that go back for repair are picked from the styles of which there are defective ones. */
  protected async request(query: object) {
    if (this.repairerId || this.chooseMatType === ChooseMatType.repair) return this.productApi.productInvBySpu(query)
    const rows = this.productApi.fetchProductList(query)
    const [answer] = await Promise.all([rows, this.sensitiveSvc.getApiColumnConfig(ProductListApi)])
    return answer
  }
  protected setFlags(isEnabled: boolean, ids: string) {
    return isEnabled ? this.productApi.batchEnable({ids}) : this.productApi.batchDisable({ids})
  }
  /** It stays where it is, so that a slip is soon mended. */
  async toggleStatus(row: ProductListRow) {
    const id = String(row.id)
    const isEnabled = row.flag === 1
    await (isEnabled ? this.productApi.disableProduct({id}) : this.productApi.enableProduct({id}))
    this.replaceRow({...row, flag: isEnabled ? 0 : 1})
  }

  async costSheet({id}: ProductListRow): Promise<string> {
    const {data} = await this.productApi.exportCostPdf({id})
    if (!data?.val) throw new Error('获取成本核算表失败！')
    return data.val
  }

  picturesOf(row: ProductListRow) {
    return this.docSvc.getImageUrlsBy(row)
  }
}
