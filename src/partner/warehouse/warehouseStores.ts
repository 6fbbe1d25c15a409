import {chooseRow, inputRow} from '@/component/forms/form-store'
import {filterOf, isDisabledRow, oneOfRow} from '@/component/lists/search-filter-store'
import {EditStore, type Id, type SaveRequest} from '@/component/screens/edit-screen'
import {MasterStore} from '@/component/screens/master-list'
import {type Answered, StaffApi} from '@/core/api'
import {permissionMap} from '@/core/permissionMap'
import {store} from '@/core/store'

const {storehouse} = permissionMap.mine

export type Inventory = Answered<'inventory'>

@store
export class InvManageStore extends MasterStore<Inventory> {
  protected rights = storehouse

  readonly filterStore = filterOf(() => [
    isDisabledRow({isChosen: false}),
    oneOfRow('typeId', '仓库类型', 'domainInventoryType'),
  ])

  constructor(private staffApi: StaffApi) {
    super()
  }
  async lossBy({id}: Inventory) {
    const {data} = await this.staffApi.fetchInventoryDetail({id})
    return data?.stockNames && `仓库里还有${data.stockNames}`
  }
  protected get operations() {
    const {fetchInventoryList: list, enableInventory: enable, disableInventory: disable} = this.staffApi
    return {list, enable, disable}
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
