import {provderTypeId} from '@/component/choosers/common-choose-view'
import {filterOf, isDisabledRow, oneOfRow, SearchType} from '@/component/lists/search-filter-store'
import {MasterStore} from '@/component/screens/master-list'
import {DwxxApi} from '@/core/api'
import {useGlobalData} from '@/core/inject'
import {permissionMap} from '@/core/permissionMap'
import {PermissionSvc} from '@/core/permissionSvc'
import {store} from '@/core/store'
import {levelOptions} from '../levels'
import {kinds, type Provider, type ProviderListType} from './kinds'

const filters = {
  Provider: [oneOfRow('typeId', '供应商类型', 'domainProviderType'), oneOfRow('level', '客户等级', levelOptions)],
  ProcessingVuzavad: [
    {
      key: 'processId',
      type: SearchType.SearchTypeMutilSelectChoose,
      title: '工序',
      placeholder: '选择工序',
      chooseConfig: {title: '工序', key: 'process' as const},
    },
  ],
}

type Opening = {
  providerListType?: ProviderListType
  selectedHandler?: {providerType?: string}
  /** To look something up: who is disabled has his figures, too. */
  takesDisabled?: boolean
}

@store
export class ProviderListStore extends MasterStore<Provider> {
  providerListType: ProviderListType = 'Provider'
  /** The one kind of supplier that is offered to a caller. */
  providerType?: string
  private takesDisabled = false
  protected rights = kinds.Provider.rights

  readonly filterStore = filterOf(() => [
    isDisabledRow({withAll: this.takesDisabled, isChosen: !this.takesDisabled}),
    ...filters[this.providerListType],
  ])

  constructor(private dwxxApi: DwxxApi) {
    super()
  }

  setUp({providerListType = 'Provider', selectedHandler, takesDisabled = false}: Opening) {
    this.providerListType = providerListType
    this.takesDisabled = takesDisabled
    this.rights = this.kind.rights
    this.providerType = selectedHandler?.providerType
    // The first load asks by these rows already.
    if (takesDisabled) this.filterStore.layOutAnew()
  }
  get kind() {
    return kinds[this.providerListType]
  }
  protected get operations() {
    return this.kind.operations(this.dwxxApi)
  }
  /** Reports let others choose a factory here. */
  get mayInvite() {
    return useGlobalData(PermissionSvc).hasPermission(permissionMap.workbench.provider.processingFactor.id)
  }

  protected params() {
    const filter = this.filterStore.getParam()
    return {
      ...filter,
      ...(this.providerType && {typeId: provderTypeId(this.providerType)}),
      ...(this.providerListType === 'ProcessingVuzavad' && {processIds: filter.processId}),
    }
  }

  /** Material that a factory has is given back, also afterwards. */
  async lossBy({id}: Provider) {
    if (this.providerListType === 'Provider') return
    const {data} = await this.dwxxApi.processingVuzavadDetail({id})
    return data?.stockNames && `加工厂还有${data.stockNames}`
  }
  /** What the card that invites this factory says. */
  shareParam(id: number) {
    return this.dwxxApi.inviteVuzavadShareParam({id})
  }
  async unbindProcessVuzavad(row: Provider) {
    await this.dwxxApi.unbindProcessVuzavad({id: row.id})
    this.replaceRow({...row, relTenantId: 0})
  }
}
