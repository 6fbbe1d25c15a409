import {inputRow, quickRow} from '@/component/forms/form-store'
import {filterOf, isDisabledRow, oneOfRow} from '@/component/lists/search-filter-store'
import {EditStore, type Id, type SaveRequest} from '@/component/screens/edit-screen'
import {MasterStore} from '@/component/screens/master-list'
import {type Answered, ClientApi} from '@/core/api'
import {permissionMap} from '@/core/permissionMap'
import {store} from '@/core/store'
import {levelOptions, levels} from '../levels'

const rights = permissionMap.workbench.provider.client

export type Client = Answered<'client'>

@store
export class ClientListStore extends MasterStore<Client> {
  protected rights = rights

  readonly filterStore = filterOf(() => [isDisabledRow({isChosen: false}), oneOfRow('level', '客户等级', levelOptions)])

  constructor(private clientApi: ClientApi) {
    super()
  }
  protected get operations() {
    const {fetchClientList: list, enableClient: enable, disableClient: disable} = this.clientApi
    return {list, enable, disable}
  }
  /** A disabled client stays in sight until the next load, whatever the filter says. */
  protected get isByFlag() {
    return false
  }
}

@store
export class AddClientStore extends EditStore<keyof Client, Client> {
  protected rights = rights

  constructor(private clientApi: ClientApi) {
    super()
  }
  protected rows(client?: Client) {
    return [
      inputRow('name', '客户名称', client?.name, {isRequired: true}),
      inputRow('code', '客户代码', client?.code),
      quickRow('level', '客户等级', client?.level && String(client.level), levels),
      inputRow('phone', '手机号', client?.phone, {keyboardType: 'phone-pad'}),
      inputRow('addressDetail', '地址', client?.addressDetail),
      inputRow('remark', '备注', client?.remark),
    ]
  }
  protected read(id: Id) {
    return this.clientApi.fetchClientDetail({id, wrapper: 'true'})
  }
  /** The code can be changed, but not taken away. */
  protected content() {
    return {code: this.record?.code, ...this.params}
  }
  get keptCode() {
    return this.record?.code && !this.itemPropsForKey('code', 'value') ? this.record.code : ''
  }
  protected write(request: SaveRequest) {
    return this.clientApi.updateClient(request)
  }
}
