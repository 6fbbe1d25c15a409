import {type ColorNumber, hexColorOf} from '@/basedata/color-card/entries'
import {chooseOne} from '@/component/choosers/common-choose-view'
import {alert} from '@/component/dialogs/alert'
import {EditStore, type Id, type SaveRequest} from '@/component/screens/edit-screen'
import {AccessoriesApi, FabricApi} from '@/core/api'
import {BizParamsStore} from '@/core/bizParamsStore'
import {MaterialType} from '@/core/enums'
import {hexColorIn} from '@/core/material/specs'
import {permissionMap} from '@/core/permissionMap'
import {PermissionSvc} from '@/core/permissionSvc'
import {store} from '@/core/store'
import {chooseColorNumbers} from './colorNumbers'
import {type Key, rowsOf} from './rows'

const {fabric, accessories} = permissionMap.workbench.basic

type Color = {id: string; name: string; hexColor?: string}
type SpecPrice = {id: string; name: string; price: string}
type Prices = Record<string, string>

/** What a fabric is told by. Which of them the form shows depends on what the factory makes. */
const fabricFacts = ['airGap', 'fabricWidth', 'yarnCount', 'composition', 'fabricWeight'] as const

const split = (texts?: unknown) => (texts ? String(texts).split(',') : [])

/** A fabric with its supplier's colours, or an accessory with its measures and colours. */
@store
export class MaterialDetailStore extends EditStore<Key> {
  protected readonly headerName = 'mainBean'
  materialType = MaterialType.Fabric
  /** The main supplier's line comes first; it is the only one that is shown. */
  supplies: any[] = []
  details: any[] = []
  colors: Color[] = []
  private prices: Prices = {}

  constructor(
    private fabricApi: FabricApi,
    private accessoriesApi: AccessoriesApi,
    private permissionSvc: PermissionSvc,
    readonly bizParamsStore: BizParamsStore,
  ) {
    super()
  }
  setUp(materialType: MaterialType) {
    // An address holds it as a text.
    this.materialType = Number(materialType)
    this.handleValueChange = ({key}) => {
      if (key === 'numUnit') this.takeUnitRate()
      if (key === 'typeId') this.showConversion()
    }
  }
  get isAccessories() {
    return this.materialType === MaterialType.Accessories
  }
  get kindName() {
    return this.bizParamsStore.materialName(this.materialType)
  }
  private get kindRights() {
    return this.isAccessories ? accessories : fabric
  }
  get canUpdate() {
    return this.permissionSvc.hasPermission(this.kindRights.update.id)
  }
  get canSave() {
    return this.canUpdate
  }
  get canDisable() {
    return !this.isNew && this.permissionSvc.hasPermission(this.kindRights.disabled.id)
  }

  protected read(id: Id) {
    const query = {id, wrapper: 'true'}
    return this.isAccessories ? this.accessoriesApi.accessoriesDetail(query) : this.fabricApi.fabricDetail(query)
  }
  protected show(data?: any) {
    this.supplies = data?.purchaseProperties ?? []
    this.details = data?.details ?? []
    this.colors = this.details
      .filter(({colorId}) => colorId)
      .map(({colorId, colorProps, qzCaption}) => ({
        id: String(colorId),
        name: qzCaption?.colorId ?? '',
        hexColor: hexColorIn(colorProps),
      }))
    // Each measure costs the same in all colours: its first line tells.
    this.prices = Object.fromEntries(
      this.details.toReversed().map(({spec1Id, price}) => [spec1Id, String(price ?? '')]),
    )
    super.show(data?.mainBean)
    this.showConversion()
    this.keepAsSaved()
  }
  protected rows(material?: object) {
    return rowsOf(this, material)
  }
  /** Colours belong to a card: those of another one are never mixed in. */
  protected get entered() {
    return {prices: this.prices, colors: {[this.cardId]: this.colors}}
  }
  protected setEntered({prices, colors}: {prices: Prices; colors: Record<string, Color[]>}) {
    this.prices = prices
    if (!this.isAccessories) this.setColors(colors[this.cardId] ?? [])
  }
  private get cardId() {
    return String(this.itemPropsForKey('colorCard', 'paramValue') ?? '')
  }

  /** A fabric that is bought in another unit than the factory reckons in. */
  get showUnitConversion() {
    const {isKnit, isIndustryBoth, isEnableFabricPurInUnitConversion} = this.bizParamsStore
    if (this.isAccessories || isKnit || !isEnableFabricPurInUnitConversion) return false
    if (isIndustryBoth && this.itemPropsForKey('typeId', 'paramValue') === '2') return false
    const unit = this.itemPropsForKey('numUnit', 'paramValue')
    return !!unit && String(unit) !== String(this.bizParamsStore.conversionSettings.fabricBaseUnit.value)
  }
  private showConversion() {
    if (this.isAccessories) return
    const isShown = this.showUnitConversion
    const base = this.bizParamsStore.conversionSettings.fabricBaseUnit.name
    this.updateItemPropsForKey('stockConversionRate', {
      hidden: !isShown,
      isRequired: isShown,
      title: `1${this.itemPropsForKey('numUnit', 'value') ?? ''} = ?${base}`,
    })
  }
  /** A unit may say itself how much it usually is. */
  private takeUnitRate() {
    const props = this.itemPropsForKey('numUnit', 'chosen')?.props
    const rate = props && (typeof props === 'string' ? JSON.parse(props) : props).defaultConversionRate
    this.updateItemPropsForKey('stockConversionRate', {value: String(rate ?? ''), paramValue: ''})
    this.showConversion()
  }

  get colorsShown() {
    return {id: this.colors.map(({id}) => id).join(), name: this.colors.length ? `${this.colors.length}个` : ''}
  }
  private take(key: Key, {id = '', name = ''}: {id?: unknown; name?: string}) {
    this.updateItemPropsForKey(key, {value: name, paramValue: id})
  }
  setColors(colors: Color[]) {
    this.colors = colors
    this.take('color', this.colorsShown)
  }
  /** Supplier, his colour card, its colours: each leads on to the next. */
  async chooseProvider() {
    const provider = await chooseOne({
      type: 'fabricprovider',
      title: '选择供应商',
      add: {
        screen: 'ProviderDetailScreen',
        params: {providerListType: 'Provider', quickAddHandler: {providerType: 'fabricprovider'}},
      },
    })
    if (!provider) return
    if (String(provider.id) !== String(this.itemPropsForKey('provider', 'paramValue'))) {
      this.take('colorCard', {})
      this.setColors([])
    }
    this.take('provider', provider)
    await this.chooseColorCard()
  }
  async chooseColorCard() {
    const [id, name] = [this.itemPropsForKey('provider', 'paramValue'), this.itemPropsForKey('provider', 'value')]
    if (!id) return void alert('请先选择供应商!')
    const card = await chooseOne({
      type: 'colorCard',
      title: '选择色卡',
      queryCondition: {providerId: id},
      add: {screen: 'ColorCardDetailScreen', params: {quickAddHandler: {providerInfo: {id, name}}}},
    })
    if (!card) return
    const codeValue = card.codeValue ?? card.id
    if (String(codeValue) !== String(this.itemPropsForKey('colorCard', 'paramValue'))) this.setColors([])
    this.take('colorCard', {id: codeValue, name: card.name})
    await this.chooseColors()
  }
  async chooseColors() {
    const card = this.itemPropsForKey('colorCard', 'paramValue')
    if (!card) return void alert('请先选择供应商和色卡!')
    const chosen = await chooseColorNumbers(
      String(card),
      this.colors.map(({id}) => id),
    )
    const colorOf = (color: ColorNumber) => ({
      id: String(color.codeValue),
      name: color.codeName,
      hexColor: hexColorOf(color),
    })
    if (chosen) this.setColors(chosen.map(colorOf))
  }

  get specs(): SpecPrice[] {
    const names = split(this.itemPropsForKey('spec1Ids', 'value'))
    return split(this.itemPropsForKey('spec1Ids', 'paramValue')).map((id, place) => ({
      id,
      name: names[place] ?? '',
      price: this.prices[id] ?? '',
    }))
  }
  setPrices(specs: SpecPrice[]) {
    this.prices = {...this.prices, ...Object.fromEntries(specs.map(({id, price}) => [id, String(price ?? '')]))}
  }

  protected content() {
    const {provider: providerId, colorCard, color, panel, ...mainBean} = this.params as Record<string, any>
    const supply = this.isAccessories ? {} : {price: mainBean.price, colorCardId: colorCard}
    // What is left empty is meant to be empty.
    const fields = {code: '', ...this.unseenFacts, ...mainBean}
    return {
      mainBean: fields,
      purchaseProperties: [{providerId, ...supply}],
      details: this.isAccessories ? this.accessorySkus : split(color).map(colorId => ({colorId})),
    }
  }
  /** What the form has no row for stays as it was. */
  private get unseenFacts() {
    const unseen = fabricFacts.filter(key => !this.itemForKey(key) && this.record?.[key] != null)
    return Object.fromEntries(unseen.map(key => [key, this.record[key]]))
  }
  /** Each measure in each colour; those that there are keep their ids. */
  private get accessorySkus() {
    const known = new Map(this.details.map(({id, spec1Id, spec2Id}) => [`${spec1Id}_${spec2Id}`, id]))
    return split(this.itemPropsForKey('spec2Ids', 'paramValue')).flatMap(spec2Id =>
      this.specs.map(({id: spec1Id, price}) => ({
        id: known.get(`${spec1Id}_${spec2Id}`),
        spec1Id,
        spec2Id,
        price: price || '0',
      })),
    )
  }
  protected request(content: object, hashKey: string): SaveRequest {
    return {jsonParam: this.withHeader(content, {hashKey})}
  }
  protected write({jsonParam}: SaveRequest) {
    return this.isAccessories
      ? this.accessoriesApi.updateAccessories({jsonParam})
      : this.fabricApi.updateFabric({jsonParam})
  }

  get isEnabled() {
    return this.record?.flag === 1
  }
  toggleStatus() {
    const {fabricApi, accessoriesApi, isEnabled, id} = this
    if (this.isAccessories)
      return isEnabled ? accessoriesApi.disableAccessories({id}) : accessoriesApi.enableAccessories({id})
    return isEnabled ? fabricApi.disableFabric({id}) : fabricApi.enableFabric({id})
  }
}
