import {chooseRow, inputRow, type Named} from '@/component/forms/form-store'
import {EditStore, type RecordParams, type SaveRequest} from '@/component/screens/edit-screen'
import {DictApi} from '@/core/api'
import {permissionMap} from '@/core/permissionMap'
import {store} from '@/core/store'
import {type ColorCard, type ColorNumber, colorCardType} from './entries'

type Detail = Partial<ColorCard> & {details?: ColorNumber[]}
type Given = RecordParams & {dictItem?: ColorCard; quickAddHandler?: {providerInfo?: Named}}

const ofFabrics = {providerListType: 'Provider', selectedHandler: {providerType: 'fabricprovider'}}

/** A colour card and the colours on it. These are saved one by one, whatever happens to the form. */
@store
export class ColorCardDetailStore extends EditStore<'name' | 'providerId', Detail> {
  protected rights = permissionMap.workbench.basic.colorCard
  private codeValue?: string
  /** Of whoever adds a card to a supplier that is chosen already. */
  private providerInfo?: Named

  constructor(private dictApi: DictApi) {
    super()
  }
  async open({dictItem, quickAddHandler}: Given = {}) {
    this.codeValue = dictItem?.codeValue
    this.providerInfo = quickAddHandler?.providerInfo
    await super.open({id: dictItem?.id})
  }

  protected rows(card?: Detail) {
    const provider = this.providerInfo ?? {id: card?.providerId, name: card?.qzCaption?.providerId}
    return [
      inputRow('name', '色卡名称', card?.codeName, {isRequired: true}),
      chooseRow('providerId', '供应商', provider, {
        isRequired: true,
        missing: '色卡供应商必填',
        hidden: !!this.providerInfo,
        chooseOn: {screen: 'ProviderListScreen', params: ofFabrics},
      }),
    ]
  }
  protected read() {
    return this.dictApi.fetchColorCardDetail({codeValue: this.codeValue, wrapper: 'true'})
  }
  protected content() {
    const {name: codeName, providerId} = this.params
    return {typeId: colorCardType, codeName, props: {providerId}}
  }
  protected write(request: SaveRequest) {
    return this.dictApi.updateDict(request)
  }

  /** None for a new card: it must have been saved. */
  get colors() {
    const details = this.record?.details
    if (!details) return []
    return [
      {key: 'checked', title: '已选颜色', data: details.filter(({flag}) => flag === 1)},
      {key: 'all', title: '所有颜色', data: details.filter(({flag}) => flag === 0)},
    ]
  }
  /** What is typed in the form stays. */
  async fetchColors() {
    this.showColors((await this.read()).data.details)
  }
  private showColors(details: ColorNumber[]) {
    this.record = {...this.record, details}
  }
  async enableColorCardColor(id: number) {
    await this.dictApi.enableDict({id: String(id)})
    this.mark(id, 1)
  }
  async disableColorCardColor(id: number) {
    await this.dictApi.disableDict({id: String(id)})
    this.mark(id, 0)
  }
  /** Without reading them again: where that fails, what was saved would look as if it weren't. */
  private mark(id: number, flag: number) {
    this.showColors((this.record?.details ?? []).map(color => (color.id === id ? {...color, flag} : color)))
  }
}
