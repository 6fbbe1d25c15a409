import {PagedStore} from '@/component/lists/paged-store'
import {AccessoriesApi, FabricApi} from '@/core/api'
import {BizParamsStore} from '@/core/bizParamsStore'
import {DocSvc} from '@/core/doc/docSvc'
import {MaterialType} from '@/core/enums'
import {store} from '@/core/store'
import type {MaterialListRow} from '../material-list/materialListStore'

@store
export class ChooseFabricStore extends PagedStore<MaterialListRow> {
  materialType?: MaterialType

  constructor(
    private fabricApi: FabricApi,
    private accessoriesApi: AccessoriesApi,
    private bizParamsStore: BizParamsStore,
    private docSvc: DocSvc,
  ) {
    super()
  }

  setup(materialType?: MaterialType) {
    this.materialType = materialType
  }

  get isAccessories() {
    return this.materialType === MaterialType.Accessories
  }
  get kindName() {
    return this.bizParamsStore.materialName(this.materialType)
  }

  protected params() {
    return {flag: 1}
  }
  protected request(query: object) {
    return this.isAccessories ? this.accessoriesApi.fetchAccessoriesList(query) : this.fabricApi.fetchFabricList(query)
  }

  picturesOf(row: MaterialListRow) {
    return this.docSvc.getImageUrlsBy(row)
  }
  /** What it is made of, its unit, and who sells it for how much. */
  detailsOf({qzCaption = {}, composition, purPrice}: MaterialListRow) {
    const {ingredient = '', numUnit = '', providerId = ''} = qzCaption
    const seller = `  供应商：${providerId}  单价: ${purPrice || ''}`
    return this.isAccessories ? [' ', seller] : [`成分：${composition || ingredient}`, `单位：${numUnit}${seller}`]
  }
}
