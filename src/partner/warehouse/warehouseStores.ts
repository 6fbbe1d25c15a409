import {chooseRow, inputRow} from '@/component/forms/form-store'
import {
  codeOptions,
  type FilterOption,
  isDisabledRow,
  oneOfRow,
  SearchFilterStore,
} from '@/component/lists/search-filter-store'
import {EditStore, type Id, type SaveRequest} from '@/component/screens/edit-screen'
import {MasterStore} from '@/component/screens/master-list'
import {type Answered, StaffApi} from '@/core/api'
import {CacheSvc} from '@/core/cacheSvc'
import {permissionMap} from '@/core/permissionMap'
import {store} from '@/core/store'

const {storehouse} = permissionMap.mine

export type Inventory = Answered<'inventory'>

@store
export class InvFilterStore extends SearchFilterStore {
  inventoryTypes: FilterOption[]

  constructor(cacheSvc: CacheSvc) {
    super()
    this.inventoryTypes = codeOptions(cacheSvc, 'domainInventoryType')
  }
  setUpSearchData() {
    this.setRows([isDisabledRow({isChosen: false}), oneOfRow('typeId', '仓库类型', this.inventoryTypes)])
  }
}

@store
export class InvManageStore extends MasterStore<Inventory> {
  protected rights = storehouse

  constructor(
    private staffApi: StaffApi,
    public filterStore: InvFilterStore,
  ) {
    super()
  }
  protected request(query: object) {
    return this.staffApi.fetchInventoryList(query)
  }
  protected setFlag(id: string, enable: boolean) {
    return enable ? this.staffApi.enableInventory({id}) : this.staffApi.disableInventory({id})
  }
}

@store
export class InvDetailStore extends EditStore<keyof Inventory, Inventory> {
  protected rights = storehouse

  constructor(private staffApi: StaffApi) {
    super()
  }
  protected rows(inv?: Inventory) {
    const department = {id: inv?.depId, name: inv?.qzCaption?.depId}
    const type = {id: inv?.typeId, name: inv?.qzCaption?.typeId}
    const chosen = {isRequired: true, maskClosable: false}
    return [
      inputRow('name', '名称', inv?.name, {isRequired: true, missing: '请输入仓库名称'}),
      chooseRow('depId', '部门', department, {...chosen, missing: '请选择部门', dataKey: 'department'}),
      chooseRow('typeId', '类型', type, {
        ...chosen,
        missing: '请选择仓库类型',
        dataKey: 'invType',
        noun: '仓库类型',
      }),
      inputRow('remark', '备注', inv?.remark),
    ]
  }
  protected content() {
    return {remark: '', ...this.params}
  }
  protected read(id: Id) {
    return this.staffApi.fetchInventoryDetail({id, wrapper: 'true'})
  }
  protected write(request: SaveRequest) {
    return this.staffApi.updateInventory(request)
  }
}
