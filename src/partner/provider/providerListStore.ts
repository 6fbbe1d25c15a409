import {provderTypeId} from '@/component/choosers/common-choose-view'
import {
  codeOptions,
  type FilterOption,
  isDisabledRow,
  oneOfRow,
  SearchFilterStore,
  SearchType,
} from '@/component/lists/search-filter-store'
import {MasterStore} from '@/component/screens/master-list'
import {DwxxApi} from '@/core/api'
import {CacheSvc} from '@/core/cacheSvc'
import {store} from '@/core/store'
import {levelOptions} from '../levels'
import {kinds, type Provider, type ProviderListType} from './kinds'

@store
export class ProviderFilterStore extends SearchFilterStore {
  providerTypes: FilterOption[]
  isProcessingVuzavad = false

  constructor(cacheSvc: CacheSvc) {
    super()
    this.providerTypes = codeOptions(cacheSvc, 'domainProviderType')
  }
  setIsProcessingVuzavad(is: boolean) {
    this.isProcessingVuzavad = is
  }
  setUpSearchData() {
    const ofSuppliers = [
      oneOfRow('typeId', '供应商类型', this.providerTypes),
      oneOfRow('level', '客户等级', levelOptions),
    ]
    const ofFactories = {
      key: 'processId',
      type: SearchType.SearchTypeMutilSelectChoose,
      title: '工序',
      placeholder: '选择工序',
      chooseConfig: {title: '工序', key: 'process' as const},
    }
    this.setRows([isDisabledRow(), ...(this.isProcessingVuzavad ? [ofFactories] : ofSuppliers)])
  }
}

type Opening = {providerListType?: ProviderListType; selectedHandler?: {providerType?: string}}

@store
export class ProviderListStore extends MasterStore<Provider> {
  providerListType: ProviderListType = 'Provider'
  /** The one kind of supplier that is offered to a caller. */
  providerType?: string
  protected rights = kinds.Provider.rights

  constructor(
    private dwxxApi: DwxxApi,
    public filterStore: ProviderFilterStore,
  ) {
    super()
  }

  setUp({providerListType = 'Provider', selectedHandler}: Opening) {
    this.providerListType = providerListType
    this.rights = this.kind.rights
    this.providerType = selectedHandler?.providerType
    this.filterStore.setIsProcessingVuzavad(providerListType === 'ProcessingVuzavad')
  }
  get kind() {
    return kinds[this.providerListType]
  }
  private get operations() {
    return this.kind.operations(this.dwxxApi)
  }

  protected params() {
    const filter = this.filterStore.getParam()
    return {
      ...filter,
      ...(this.providerType && {typeId: provderTypeId(this.providerType)}),
      ...(this.filterStore.isProcessingVuzavad && {processIds: filter.processId}),
    }
  }
  protected request(query: object) {
    return this.operations.list(query)
  }
  protected setFlag(id: string, enable: boolean) {
    return enable ? this.operations.enable({id}) : this.operations.disable({id})
  }
  /** The filter always asks for one of the two. */
  protected get isByFlag() {
    return true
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
