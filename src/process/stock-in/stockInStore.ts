import {chooseRow, inputRow, type Named, switchRow} from '@/component/forms/form-store'
import {byCell, type ColorsAndSizes, Qualities, qualityKinds, type SkuRow} from '@/component/quantities/quantity-grid'
import {named} from '@/component/quantities/size-table-input/templates'
import {EditStore, type Id, newQuantities, type SaveRequest} from '@/component/screens/edit-screen'
import {ProduceApi, ProductApi} from '@/core/api'
import {BizParamsStore} from '@/core/bizParamsStore'
import {cellKey} from '@/core/cell'
import {MaterialType, ProductType} from '@/core/enums'
import {useGlobalData} from '@/core/inject'
import {numberUtil} from '@/core/numberUtil'
import {store} from '@/core/store'
import {sum} from '@/core/sum'
import {onlyWarehouse} from '@/inventory'
import {tooMany} from '../process-bill/tooMany'
import {type Received, withKey} from '../process-bill/work'
import {noShop, toShop} from './toShop'

export type StockInParams = {
  producePlanId: Id
  productId: Id
  /** What has just been received: it can be stocked in as it is. */
  received?: Received
}

type Cell = SkuRow & {
  num: number
  deliveryNum?: number
  /** What of the rest can come into stock now. */
  stockInNum: number
  /** So many of these were entered as defective or scrap on their way. */
  defectNum: number
  scrapNum: number
  /** What has come through the last process and isn't in stock yet. */
  finishedNum: number
}
type Plan = {products: Cell[]; productsSeen?: string; lastProcess?: string}
type Opened = {style: ColorsAndSizes; plan: Plan; warehouse?: Named}

/** What is still to come into stock, as far as it may. */
const openOf = ({products}: Plan) => byCell(products, 'stockInNum')
const flawedOf = ({products}: Plan) => {
  const flawed = (field: 'defectNum' | 'scrapNum') =>
    byCell(
      products.filter(cell => cell[field]),
      field,
    )
  return {defective: flawed('defectNum'), scraps: flawed('scrapNum')}
}

/**
 * Of what has just been received, what isn't in stock yet. What went in before it was received went in as good: so these
 * come last, or flawed pieces would be stocked in as good ones.
 */
function notYetIn({lines}: Received, {products}: Plan) {
  const left = byCell(products, 'finishedNum')
  return [...lines].sort(byFlaws).map(line => {
    const key = cellKey(line.spec1Id, line.spec2Id)
    const num = Math.min(Number(line.num), Number(left.get(key) ?? 0))
    left.set(key, String(numberUtil.minus(left.get(key), num)))
    return {...line, num: String(num)}
  })
}
const byFlaws = (a: {qualityFlag: number}, b: {qualityFlag: number}) => b.qualityFlag - a.qualityFlag

/** By quality: the row of its warehouse. */
const warehouses = {
  [ProductType.qualified]: 'qualifiedInv',
  [ProductType.defective]: 'defectiveInv',
  [ProductType.scraps]: 'scrapsInv',
} as const
type Key = (typeof warehouses)[ProductType] | 'toHFN' | 'hfnInvId' | 'recorderId' | 'rem'

/** Of a style only the colours and sizes that these lines have. */
function madeOf(style: ColorsAndSizes, lines: readonly SkuRow[]): ColorsAndSizes {
  const of = (field: 'spec1' | 'spec2') => {
    const names = style[`${field}Names`] ?? style.qzCaption?.[`${field}Ids`]
    const made = named(style[`${field}Ids`], names).filter(({id}) =>
      lines.some(line => String(line[`${field}Id`]) === id),
    )
    return {[`${field}Ids`]: made.map(({id}) => id).join(), [`${field}Names`]: made.map(({name}) => name).join()}
  }
  return {...of('spec1'), ...of('spec2')}
}

/** Finished garments of a plan come into stock, each quality into a warehouse of its own. */
@store
export class ProducePurinStore extends EditStore<Key> {
  protected readonly hasDefaults = true
  protected readonly isFinal = true
  qualities = new Qualities()
  plan = {} as StockInParams
  private made?: Plan
  /** Where there is only one. */
  private warehouse?: Named

  constructor(
    private produceApi: ProduceApi,
    private productApi: ProductApi,
  ) {
    super()
  }

  setPlan(plan: StockInParams) {
    this.plan = plan
  }

  protected async read() {
    const {productId, received} = this.plan
    const [style, plan, warehouse] = await Promise.all([
      received?.style ?? this.productApi.productDetail({id: productId, wrapper: true}).then(({data}) => data?.product),
      this.readPlan(),
      onlyWarehouse(MaterialType.Product),
    ])
    return {code: 0, data: {style, plan, warehouse}}
  }
  private async readPlan(): Promise<Plan> {
    const {data} = await this.produceApi.producePlanDetail({id: this.plan.producePlanId, partBit: 2})
    return {products: data?.products ?? [], productsSeen: data?.productsSeen, lastProcess: data?.lastProcess}
  }
  protected show({style, plan, warehouse}: Opened) {
    this.warehouse = warehouse
    const {received} = this.plan
    this.made = plan
    if (received) this.fillReceived(received)
    else this.qualities.propose(madeOf(style, plan.products), openOf(plan), plan.products, flawedOf(plan))
    super.show()
  }
  protected get basis() {
    return this.made && [...byCell(this.made.products, this.plan.received ? 'finishedNum' : 'stockInNum')]
  }
  protected async renew() {
    this.takeNews(await this.readPlan())
    return newQuantities
  }
  private takeNews(plan: Plan) {
    const {received} = this.plan
    this.made = plan
    if (!received) this.qualities.proposeAnew(openOf(plan), flawedOf(plan))
    else if (!this.qualities.hasChanged) this.fillReceived(received)
  }
  private fillReceived(received: Received) {
    if (this.made) this.qualities.fill(received.style, notYetIn(received, this.made), received.cells)
  }

  /** Elsewhere the server takes no more than was ordered. */
  get tooMany() {
    const {made, qualities} = this
    if (!made || !useGlobalData(BizParamsStore).canInvByUnlimited) return []
    return tooMany({cells: qualities.sums, awaited: openOf(made), nameOf: qualities.qualified.nameOf})
  }

  /** Why less is proposed than the user may expect. */
  get note() {
    const {made, plan} = this
    if (!made) return ''
    const {products, lastProcess} = made
    if (plan.received) {
      const out = numberUtil.minus(
        sum(plan.received.lines.map(({num}) => num)),
        sum(notYetIn(plan.received, made).map(({num}) => num)),
      )
      return out ? `有${out}件已经入库，或超出下单数量，没有填入` : ''
    }
    const rest = sum(
      products.map(({num, deliveryNum, stockInNum}) => Math.max(0, numberUtil.minus(num, deliveryNum)) - stockInNum),
    )
    // Where unfinished garments may come in, no process keeps the rest.
    return rest > 0 && lastProcess
      ? `另有${rest}件还没有完成工序“${lastProcess}”。要先入库，请在“功能设置”中开启“未完成工序可直接入库”`
      : ''
  }

  /** The rows of the warehouses stand with their quality's quantities. */
  protected rows() {
    const hidden = true
    const only = this.warehouse ?? {}
    return [
      chooseRow('recorderId', '入库人', {}, {dataKey: 'staff'}),
      inputRow('rem', '备注'),
      chooseRow('qualifiedInv', '成品仓库', only, {dataKey: 'ProductInv', hidden}),
      switchRow('toHFN', '入库到禾帆', false, {hidden}),
      chooseRow('hfnInvId', '禾帆门店', {}, {dataKey: 'HFNShop', hidden}),
      chooseRow('defectiveInv', '次品仓库', only, {dataKey: 'ProductInv', hidden}),
      chooseRow('scrapsInv', '残品仓库', only, {dataKey: 'ProductInv', hidden}),
    ]
  }
  get warehouseRows() {
    const {shown} = this.qualities
    const goesToShop = this.itemPropsForKey('toHFN', 'paramValue')
    const keys: Key[] =
      shown === ProductType.qualified
        ? ['qualifiedInv', 'toHFN', ...(goesToShop ? (['hfnInvId'] as const) : [])]
        : [warehouses[shown]]
    return this.mainItems.filter(({key}) => keys.includes(key))
  }

  protected get entered() {
    return this.qualities.entered
  }

  protected content() {
    const {recorderId = '', rem = '', toHFN} = this.params
    const {producePlanId, productId} = this.plan
    const lines = this.qualities.toLines()
    const hasGood = lines.some(({qualityFlag}) => qualityFlag === 1)
    if (hasGood) this.warehouseOf(1)
    const shop = hasGood && toHFN ? this.chosenShop() : undefined
    const details = lines.map(({key: _, ...line}) => ({
      ...line,
      producePlanId,
      productId,
      invId: this.warehouseOf(line.qualityFlag),
    }))
    if (!details.length) throw new Error('请输入入库数量')
    return {mainBean: {producePlanId, recorderId, rem, seen: this.made?.productsSeen}, details, ...shop}
  }
  /** Shows the quality whose warehouse is missing. */
  private warehouseOf(qualityFlag: number) {
    const {type} = qualityKinds.find(kind => kind.qualityFlag === qualityFlag) ?? qualityKinds[0]
    const {title, paramValue} = this.itemForKey(warehouses[type]) ?? {}
    if (paramValue) return paramValue
    this.qualities.show(type)
    throw new Error(`请选择${title}`)
  }
  private chosenShop() {
    const {paramValue, value} = this.itemForKey('hfnInvId') ?? {}
    if (!paramValue) {
      this.qualities.show(ProductType.qualified)
      throw new Error(noShop)
    }
    return toShop({id: paramValue, name: String(value ?? '')})
  }
  protected request(content: object, hashKey: string): SaveRequest {
    return withKey(content, hashKey)
  }
  protected write(request: SaveRequest) {
    return this.produceApi.producePurin(request)
  }
}
