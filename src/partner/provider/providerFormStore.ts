import {provderTypeId} from '@/component/choosers/common-choose-view'
import {
  chooseRow,
  dropDownRow,
  GoodsFormItemType,
  inputRow,
  joined,
  type Named,
  quickRow,
} from '@/component/forms/form-store'
import {EditStore, type Id, type RecordParams, type SaveRequest} from '@/component/screens/edit-screen'
import {DwxxApi, ProcessApi} from '@/core/api'
import {CacheSvc, type DirectCode} from '@/core/cacheSvc'
import {store} from '@/core/store'
import {levels} from '../levels'
import {kinds, type Provider, type ProviderListType} from './kinds'

const factoryTypes = [
  {id: '1', title: '外厂'},
  {id: '2', title: '本厂'},
]

export type Opening = {
  providerListType?: ProviderListType
  /** What a new factory is wanted for. */
  processItem?: Named
  /** The kind of supplier that a material's form lacks. */
  quickAddHandler?: {providerType?: string}
}

type Loaded = Provider & {processes?: Named[]}

@store
export class ProviderFormStore extends EditStore<keyof Provider | 'process', Loaded> {
  providerListType: ProviderListType = 'Provider'
  providerTypeList: readonly DirectCode[] = []
  initialProcessItem?: Named
  private givenTypeId?: string

  constructor(
    private dwxxApi: DwxxApi,
    private processApi: ProcessApi,
    private cacheSvc: CacheSvc,
  ) {
    super()
  }

  setUp({providerListType = 'Provider', processItem, quickAddHandler}: Opening) {
    this.providerListType = providerListType
    this.rights = this.kind.rights
    this.initialProcessItem = processItem
    this.givenTypeId = provderTypeId(quickAddHandler?.providerType ?? '')
  }
  get kind() {
    return kinds[this.providerListType]
  }
  private get isFactory() {
    return this.providerListType === 'ProcessingVuzavad'
  }
  private get operations() {
    return this.kind.operations(this.dwxxApi)
  }
  /** A disabled one is only looked at. */
  get canUpdate() {
    return super.canUpdate && this.record?.flag !== 0
  }

  async open(params?: RecordParams) {
    await (this.isFactory ? this.nameInitialProcess() : this.providerType())
    await super.open(params)
  }
  private async providerType() {
    const types = await this.cacheSvc.fetchDirectCodes('domainProviderType')
    // The cache says nothing of a failure, and without its type no supplier can be saved.
    if (!types.length) throw new Error('供应商类型加载失败，请重试')
    this.setProviderTypes(types)
  }
  private setProviderTypes(types: readonly DirectCode[]) {
    this.providerTypeList = types
  }
  /** Some callers know no more than its id. */
  private async nameInitialProcess() {
    const {id, name} = this.initialProcessItem ?? {}
    if (id && !name) this.setInitialProcess((await this.processApi.processDetail({id})).data)
  }
  private setInitialProcess(process?: Named) {
    this.initialProcessItem = process
  }

  protected rows(record?: Loaded) {
    const {noun} = this.kind
    const text = (key: keyof Provider, title: string, more?: Parameters<typeof inputRow>[3]) =>
      inputRow(key, title, record?.[key], more)
    return [
      text('name', `${noun}名称`, {isRequired: true}),
      text('code', `${noun}代码`),
      ...(this.isFactory ? this.factoryRows(record) : this.supplierRows(record)),
      text('phone', '手机号', {keyboardType: 'phone-pad'}),
      text('addressDetail', '地址'),
      text('remark', '备注'),
      ...(this.isFactory ? [] : [text('bankCard', '银行卡号', {group: '2'}), text('bankName', '开户行', {group: '2'})]),
    ]
  }
  private supplierRows(record?: Loaded) {
    const types = this.providerTypeList.map(({code, value}) => ({id: String(code), title: value}))
    const typeId = record ? String(record.typeId) : this.givenTypeId
    const name = record?.qzCaption?.typeId ?? types.find(({id}) => id === typeId)?.title
    return [
      quickRow('level', '供应商等级', record?.level && String(record.level), levels),
      dropDownRow('typeId', '供应商类型', {id: typeId, name}, types, {isRequired: true, hidden: !!this.givenTypeId}),
    ]
  }
  private factoryRows(record?: Loaded) {
    const {initialProcessItem: first} = this
    const processes = record?.processes ?? (first?.id ? [first] : [])
    const several = {isMultiple: true}
    return [
      quickRow('typeId', '加工厂类型', String(record?.typeId || 1), factoryTypes),
      chooseRow('process', '工序', {}, {...several, ...joined(processes), isRequired: true, placeholder: first?.name}),
      chooseRow('needleTypes', '针型', {id: record?.needleTypes, name: record?.qzCaption?.needleTypes}, several),
    ]
  }

  protected async read(id: Id) {
    const [answer, processes] = await Promise.all([
      this.operations.detail({id, wrapper: 'true'}),
      this.isFactory ? this.processesOf(id) : undefined,
    ])
    return {...answer, data: answer.data && {...answer.data, processes}}
  }
  private async processesOf(vuzavadId: Id): Promise<Named[]> {
    const {data} = await this.dwxxApi.vuzavadProcessList({vuzavadId, wrapper: 'true'})
    return (data?.rows ?? []).map(({processId, qzCaption}) => ({id: processId, name: qzCaption?.processId}))
  }

  /** As they are sent: a text that is empty is sent as well. */
  get formParams(): Record<string, any> {
    const texts = this.mainItems.filter(({type}) => type === GoodsFormItemType.input).map(({key}) => [key, ''])
    return {...Object.fromEntries(texts), ...this.params}
  }
  protected content() {
    return this.formParams
  }
  protected async write(request: SaveRequest) {
    const answer = await this.operations.save(request)
    if (this.isFactory) {
      // It is saved by now: should the next step fail, another save changes it and adds no second one. Who may only add
      // sends the same again, which counts once.
      if (this.canUpdate) this.becomes(answer)
      const processIds = this.itemPropsForKey('process', 'paramValue')
      await this.dwxxApi.updateVuzavadProcess({jsonParam: {vuzavadId: String(answer.data.val), processIds}})
    }
    return answer
  }
  /** What callers are told of. */
  saved({data}: {data: {val: Id}}) {
    const {name, ...params} = this.formParams
    return {id: String(data.val), name: String(name), ...params}
  }
}
