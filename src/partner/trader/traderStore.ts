import {PagedStore} from '@/component/lists/paged-store'
import {ClientApi, DwxxApi, type RowFrom} from '@/core/api'
import {store} from '@/core/store'

/** Whoever the factory settles accounts with, numbered as on the statements. */
export enum TraderType {
  provider = 2,
  processingVuzavad = 3,
  client = 4,
}

export type Trader = {
  id: number
  name: string
  phone?: string
  flag: number
  /** The kind that it was loaded as. */
  traderType: TraderType
  qzCaption?: RowFrom<DwxxApi['fetchProviderList']>['qzCaption']
}
/** All of one kind. */
type Page = {rows: Omit<Trader, 'traderType'>[]}

@store
export class ProviderOrVuzavadStore extends PagedStore<Trader, Page> {
  providerListType = TraderType.provider

  constructor(
    private dwxxApi: DwxxApi,
    private clientApi: ClientApi,
  ) {
    super()
  }
  setProviderListType(type: TraderType) {
    this.providerListType = type
  }

  protected request(query: object) {
    const lists = {
      [TraderType.provider]: this.dwxxApi.fetchProviderList,
      [TraderType.processingVuzavad]: this.dwxxApi.fetchProcessingVuzavadList,
      [TraderType.client]: this.clientApi.fetchClientList,
    }
    return lists[this.providerListType](query)
  }
  protected rowsOf(data?: Page) {
    return data?.rows?.map(row => ({...row, traderType: this.providerListType}))
  }
}
