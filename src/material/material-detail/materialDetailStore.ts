import {chooseOne} from '@/component/choosers/common-choose-view'
import {alert} from '@/component/dialogs/alert'
import type {Said} from '@/component/forms/form-store'
import {EditStore, type Id, type SaveRequest} from '@/component/screens/edit-screen'
import {AccessoriesApi, AccessoriesDetailApi, FabricApi, FabricDetailApi} from '@/core/api'
import {BizParamsStore} from '@/core/bizParamsStore'
import {MaterialType} from '@/core/enums'
import {hexColorIn} from '@/core/material/specs'
import {accessoryUnits, fabricUnits, type UnitFields, type Units} from '@/core/material/units'
import {numberUtil} from '@/core/numberUtil'
import {permissionMap} from '@/core/permissionMap'
import {PermissionSvc} from '@/core/permissionSvc'
import {SensitiveSvc} from '@/core/sensitiveSvc'
import {store} from '@/core/store'
import {accessoriesUnit, forYarn, type Key, rowsOf} from './rows'
import {chooseSupply, type SupplyStep} from './supplySheet'

const {fabric, accessories} = permissionMap.workbench.basic
const {accDiv, accMul, toFixed} = numberUtil

export type Color = {id: string; name: string; hexColor?: string}
type SpecPrice = {id: string; name: string; price: string}
type Prices = Record<string, string>

/** What decides in which unit a material is bought, and how much that holds. */
const unitKeys: Key[] = ['typeId', 'numUnit', 'numUnitIds', 'purchaseNumUnitId', 'stockConversionRate']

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
  /** Where its user was when he last chose a supplier, a card or colour numbers. */
  supplyStep: SupplyStep = 0
  private prices: Prices = {}
  /** As they are stored, and what follows from these in the units that are chosen now: what was typed stays. */
  private storedPrices: Prices = {}
  private proposed: Prices = {}
  /** Rates by purchase and stock unit: each comes back with the units for which it was typed. */
  private rates: Record<string, string> = {}
  private ratedUnits = ''

  constructor(
    private fabricApi: FabricApi,
    private accessoriesApi: AccessoriesApi,
    private permissionSvc: PermissionSvc,
    private sensitiveSvc: SensitiveSvc,
    readonly bizParamsStore: BizParamsStore,
  ) {
    super()
  }
  setUp(materialType: MaterialType) {
    // An address holds it as a text.
    this.materialType = Number(materialType)
    this.handleValueChange = ({key}) => {
      if (key === 'stockConversionRate') this.rates[this.unitPair] = this.fieldOf(key)
      if (key === 'numUnit' || key === 'numUnitIds' || key === 'purchaseNumUnitId') this.takeUnitRate()
      if (key === 'typeId') this.takeType()
      if (unitKeys.includes(key)) this.takePrices()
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
    return this.isNew ? this.permissionSvc.hasPermission(this.kindRights.add.id) : this.canUpdate
  }
  get canDisable() {
    return !this.isNew && this.permissionSvc.hasPermission(this.kindRights.disabled.id)
  }

  protected async read(id: Id) {
    const query = {id, wrapper: 'true'}
    await this.sensitiveSvc.getApiColumnConfig(this.isAccessories ? AccessoriesDetailApi : FabricDetailApi)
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
      [...this.details].reverse().map(({spec1Id, price}) => [spec1Id, String(price ?? '')]),
    )
    super.show(data?.mainBean)
    this.ratedUnits = this.unitPair
    this.rates = {[this.unitPair]: this.fieldOf('stockConversionRate'), ...data?.mainBean?.rates}
    this.showConversion()
    this.storedPrices = this.pricesNow
    this.proposed = this.pricesNow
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
  protected said({prices, colors}: {prices: Prices; colors: Record<string, Color[]>}): Said[] {
    const price = this.isAccessories ? this.specs.map(({id, name}) => [`${name} 价格`, prices[id]]) : []
    const numbers = Object.values(colors).flat()
    return [{says: Object.fromEntries(price)}, ...numbers.map(of => ({of, name: `色号${of.name}`, says: {}}))]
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
  /** What is bought by another unit has a rate before purchases are converted: usages are then converted by it. */
  private get mayBeConverted() {
    const {isKnit, isEnableFabricPurInUnitConversion: isOn, conversionSettings} = this.bizParamsStore
    const isOther = this.fieldOf('numUnit') !== String(conversionSettings.fabricBaseUnit.value)
    return !isOn && !this.isNew && !isKnit && this.fieldOf('typeId') !== '2' && isOther
  }
  private showConversion() {
    if (this.isAccessories) return
    const isNeeded = this.showUnitConversion
    const base = this.bizParamsStore.conversionSettings.fabricBaseUnit.name
    this.updateItemPropsForKey('stockConversionRate', {
      hidden: !isNeeded && !this.mayBeConverted,
      isRequired: isNeeded,
      title: `1${this.itemPropsForKey('numUnit', 'value') ?? ''} = ?${base}`,
    })
  }
  private takeType() {
    const isYarn = this.bizParamsStore.isKnit || this.fieldOf('typeId') === '2'
    this.updateItemPropsForKey('numUnit', {queryCondition: isYarn ? forYarn : {}})
    this.showConversion()
  }
  private get unitPair() {
    const [purchaseUnit, stockUnit] = this.isAccessories
      ? [this.fieldOf('purchaseNumUnitId'), this.fieldOf('numUnitIds')]
      : [this.fieldOf('numUnit'), this.bizParamsStore.conversionSettings.fabricBaseUnit.value]
    return [purchaseUnit, stockUnit].join('_')
  }
  /** A unit may say itself how much it usually is. Those that were chosen already change nothing. */
  private takeUnitRate() {
    const {unitPair, ratedUnits} = this
    if (unitPair === ratedUnits) return
    this.ratedUnits = unitPair
    const props = this.itemPropsForKey<{props?: any}>('numUnit', 'chosen')?.props
    const usual = props && (typeof props === 'string' ? JSON.parse(props) : props).defaultConversionRate
    const rate = String(this.rates[unitPair] ?? usual ?? '')
    // The first units are chosen before or after their rate was typed.
    if (!rate && this.isAccessories && this.isNew) return
    this.updateItemPropsForKey('stockConversionRate', {value: rate, paramValue: this.isAccessories ? rate : ''})
    this.showConversion()
  }

  /** As they stand in the form: a fabric has one, an accessory one for each measure. */
  private get pricesNow(): Prices {
    return this.isAccessories ? this.prices : {price: String(this.itemPropsForKey('price', 'value') ?? '')}
  }
  private fieldOf(key: Key) {
    const {paramValue, value} = this.itemForKey(key) ?? {}
    return String(paramValue || (key === 'stockConversionRate' && value) || '')
  }
  private get units(): Units {
    const shown = unitKeys.filter(key => this.itemForKey(key))
    return this.unitsOf(Object.fromEntries(shown.map(key => [key, this.fieldOf(key)])))
  }
  private unitsOf(fields: UnitFields) {
    const all = {...this.record, ...fields}
    const {conversionSettings: settings} = this.bizParamsStore
    return this.isAccessories ? accessoryUnits(all, settings) : fabricUnits(all, settings)
  }
  /** By how much a purchase unit holds more than the stored one. Nothing where nobody knows: prices are entered anew then. */
  private get priceFactor(): number | undefined {
    const [before, now] = [this.unitsOf({}), this.units]
    if (String(before.purchaseUnit) === String(now.purchaseUnit)) return 1
    if (String(before.stockUnit) !== String(now.stockUnit) || !before.rate || !now.rate) return undefined
    return accDiv(now.rate, before.rate)
  }
  /** Prices are for one purchase unit: 0.08 a button are 80 for a pack of 1000. */
  private takePrices() {
    if (this.isNew) return
    const {priceFactor: factor, pricesNow, storedPrices: stored} = this
    const convert = (price: string) => (factor && price ? String(toFixed(accMul(price, factor), 4)) : '')
    const next = Object.entries(pricesNow).map(([key, price]) => {
      if (price !== this.proposed[key]) return [key, price]
      this.proposed = {...this.proposed, [key]: convert(stored[key] ?? '')}
      return [key, this.proposed[key]]
    })
    const prices: Prices = Object.fromEntries(next)
    if (this.isAccessories) this.prices = prices
    else this.updateItemPropsForKey('price', {value: prices.price, paramValue: prices.price})
  }
  private refuseOldPrices() {
    const lacks = Object.entries(this.pricesNow).some(
      ([key, price]) => !Number(price) && Number(this.storedPrices[key]),
    )
    if (!this.isNew && this.priceFactor === undefined && lacks) throw new Error('单位已改，请重新填写价格')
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
  get supply() {
    const chosen = (key: Key) => ({
      id: this.itemPropsForKey(key, 'paramValue'),
      name: this.itemPropsForKey(key, 'value'),
    })
    return {provider: chosen('provider'), colorCard: chosen('colorCard')}
  }
  /** Another one has other cards. */
  takeProvider(provider: {id: unknown; name: string}) {
    if (String(provider.id) !== String(this.supply.provider.id)) this.takeCard({})
    this.take('provider', provider)
  }
  takeCard({id, codeValue = id, name}: {id?: unknown; codeValue?: unknown; name?: string}) {
    if (String(codeValue ?? '') !== this.cardId) this.setColors([])
    this.take('colorCard', {id: codeValue, name})
  }
  /** What has to be chosen before. */
  private lackFor(step: SupplyStep) {
    const {provider, colorCard} = this.supply
    if (step === 2 && !(provider.id && colorCard.id)) return '请先选择供应商和色卡!'
    return step && !provider.id ? '请先选择供应商!' : ''
  }
  goToSupply(step: SupplyStep) {
    const lack = this.lackFor(step)
    if (lack) alert(lack)
    else this.supplyStep = step
    return !lack
  }
  /** Goes on where he was, unless he wants a certain step. */
  chooseSupply(step = this.lackFor(this.supplyStep) ? 0 : this.supplyStep) {
    if (this.goToSupply(step)) chooseSupply(this)
  }

  get accessoryColors() {
    return split(this.itemPropsForKey('spec2Ids', 'value'))
  }
  /** An accessory costs so much for one of them. */
  get priceUnit() {
    const bought = this.itemForKey('purchaseNumUnitId') && this.itemPropsForKey('purchaseNumUnitId', 'value')
    return String(bought || this.itemPropsForKey('numUnitIds', 'value') || '')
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

  /** Which unit of the accessory is meant stands in its conversion, all in one line. */
  async chooseUnit(key: 'purchaseNumUnitId' | 'numUnitIds') {
    const title = '请选择辅料单位'
    const unit = await chooseOne({type: 'accessoriesUnit', title, maskClosable: false, ...accessoriesUnit})
    if (unit) this.take(key, unit)
  }

  protected content() {
    const {provider: providerId, colorCard, color, ...mainBean} = this.params as Record<string, any>
    this.refuseOldPrices()
    const supply = this.isAccessories ? {} : {price: mainBean.price, colorCardId: colorCard}
    const priceUnitId = this.units.purchaseUnit || undefined
    // What is left empty is meant to be empty: a roll isn't as long as a kilogram was.
    const empty = {code: '', ...(!this.isAccessories && {stockConversionRate: ''})}
    const fields = {...empty, ...mainBean, priceUnitId}
    return {
      mainBean: fields,
      purchaseProperties: [{providerId, ...supply}],
      details: this.isAccessories ? this.accessorySkus : split(color).map(colorId => ({colorId})),
    }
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
  /** What there is of it, on its way or at factories. */
  async fetchRest(): Promise<string> {
    const query = {id: this.id, withRest: 1, pageSize: 0}
    const {fabricApi, accessoriesApi} = this
    const {data} = await (this.isAccessories
      ? accessoriesApi.fetchAccessoriesList(query)
      : fabricApi.fetchFabricList(query))
    return data?.rows?.[0]?.rest ?? ''
  }
  toggleStatus() {
    const {fabricApi, accessoriesApi, isEnabled, id} = this
    if (this.isAccessories)
      return isEnabled ? accessoriesApi.disableAccessories({id}) : accessoriesApi.enableAccessories({id})
    return isEnabled ? fabricApi.disableFabric({id}) : fabricApi.enableFabric({id})
  }
}
