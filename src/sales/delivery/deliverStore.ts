import {theOnly} from '@/component/choosers/common-choose-view'
import {messageOf, Offer} from '@/component/dialogs/busy'
import {chooseRow, readRow} from '@/component/forms/form-store'
import {EditStore, type RecordParams, type SaveRequest} from '@/component/screens/edit-screen'
import {OrderApi, type RowFrom} from '@/core/api'
import {DocSvc} from '@/core/doc/docSvc'
import {permissionMap} from '@/core/permissionMap'
import {PermissionSvc} from '@/core/permissionSvc'
import {refusalOf} from '@/core/request/errors'
import {store} from '@/core/store'
import {sum} from '@/core/sum'
import {PrintApi} from '@/print/printApi'
import {PrintStore} from '@/print/printStore'
import {DeliveredStyle} from './openOrders'

export enum DeliverType {
  byStyle = 'byStyle',
  byCustomer = 'byCustomer',
}

export type Delivery = {
  productId?: number
  clientId?: number
  clientName?: string
  deliverType: DeliverType
  orderTimeGte: string
  orderTimeLte: string
}

/** What is first known is which style it is. */
type StyleInfo = Pick<RowFrom<OrderApi['orderSpuByClient']>, 'matProductId'> &
  Partial<RowFrom<OrderApi['orderSpuByClient']>>

/** Garments that leave for a client: one style, or all that he still gets. */
@store
export class DeliverDetailStore extends EditStore<'clientId' | 'invId'> {
  protected readonly isFinal = true
  protected readonly headerName = 'mainBean'
  delivery = {} as Delivery
  spuList: DeliveredStyle[] = []
  index = 0
  private inView?: number = undefined
  /** Older orders, from this day on, still have something open. */
  openSince?: string = undefined
  /** Why what is open can't be shown. */
  failure = ''
  private chooseWarehouse = () => {}

  constructor(
    private orderApi: OrderApi,
    private docSvc: DocSvc,
    private permissionSvc: PermissionSvc,
    private printStore: PrintStore,
    private printApi: PrintApi,
  ) {
    super()
  }
  setDelivery(delivery: Delivery) {
    this.delivery = delivery
  }
  setWarehouseChooser(choose: () => void) {
    this.chooseWarehouse = choose
  }
  private get range() {
    const {orderTimeGte, orderTimeLte} = this.delivery
    return {orderTimeGte: `${orderTimeGte} 00:00:00`, orderTimeLte: `${orderTimeLte} 23:59:59`}
  }
  get isByClient() {
    return this.delivery.deliverType === DeliverType.byCustomer
  }
  protected rows() {
    const {clientId, clientName, productId} = this.delivery
    return [
      clientId
        ? readRow<'clientId' | 'invId'>('clientId', '客户', clientName, {paramValue: clientId, isRequired: true})
        : chooseRow<'clientId' | 'invId'>(
            'clientId',
            '客户',
            {},
            {
              isRequired: true,
              placeholder: '请选择客户',
              dataKey: 'clientByOrderSpu',
              queryCondition: {productId, ...this.range},
            },
          ),
      chooseRow<'clientId' | 'invId'>(
        'invId',
        '发货仓库',
        {},
        {isRequired: true, placeholder: '请选择', handler: () => this.chooseWarehouse()},
      ),
    ]
  }
  async open(params?: RecordParams) {
    await super.open(params)
    const {clientId, productId} = this.delivery
    const [warehouse, client] = await Promise.all([
      theOnly('ProductInv'),
      clientId ? undefined : theOnly('clientByOrderSpu', {productId, ...this.range}),
    ])
    this.proposeOnly('invId', warehouse)
    this.proposeOnly('clientId', client)
    // What fails is shown in its place, with a way to try again.
    await this.fetchData().catch(() => {})
    this.keepAsSaved()
  }
  get canDeliver() {
    return this.permissionSvc.hasPermission(permissionMap.workbench.deliver.deliver.deliver.id)
  }
  get canSave() {
    return this.canDeliver
  }
  get canPrint() {
    return !!this.printStore.PCConfig
  }
  get style(): DeliveredStyle | undefined {
    return this.spuList[this.index] ?? this.spuList[0]
  }
  get totalNum() {
    return sum(this.spuList.map(({total}) => total))
  }
  /** What comes back. */
  get backNum() {
    return sum(this.spuList.map(({backTotal}) => backTotal))
  }
  protected get entered() {
    return this.spuList.map(({productId, entered}) => ({productId, entered}))
  }

  private get chosen() {
    const [clientId, invId] = [
      this.itemPropsForKey('clientId', 'paramValue'),
      this.itemPropsForKey('invId', 'paramValue'),
    ]
    return clientId && invId ? {clientId, invId} : undefined
  }
  /** Another client or warehouse: nothing of what was shown holds, but the style stays in view. */
  drop() {
    this.inView = this.style?.productId ?? this.inView
    this.spuList = []
  }
  private setStyles(styles: DeliveredStyle[]) {
    this.spuList = styles
    this.index = Math.max(
      styles.findIndex(({productId}) => productId === this.inView),
      0,
    )
  }
  choose(index: number) {
    this.index = index
  }

  async fetchData() {
    this.setFailure('')
    try {
      await this.load()
    } catch (error) {
      this.setFailure(messageOf(error))
      throw error
    }
  }
  private setFailure(failure: string) {
    this.failure = failure
  }
  private async load() {
    const {chosen} = this
    if (!chosen) return
    if (!this.spuList.length) {
      const styles = this.isByClient
        ? await this.stylesOf(chosen.clientId)
        : [this.styleOf({matProductId: this.delivery.productId})]
      if (this.chosen?.clientId !== chosen.clientId) return
      this.setStyles(styles)
    }
    if (this.style && !this.style.orders) await this.fetchOrders(this.style)
  }
  /** Before a client is chosen: whether others than those of these days wait for the style. Nobody has asked for it. */
  async lookBack() {
    const {productId, clientId} = this.delivery
    if (clientId) return
    const {data} = await this.orderApi.clientByOrderSpu({productId, pageNo: 1, pageSize: 1, ...this.range})
    this.setOpenSince(data?.openSince)
  }
  private setOpenSince(openSince?: string) {
    this.openSince = openSince
  }
  /** Shows the older orders, too. What was entered stays. */
  async widen() {
    const {openSince} = this
    if (!openSince) return
    try {
      await this.readFrom(openSince)
    } catch (error) {
      // They are still not there: the way to them stays.
      this.setOpenSince(openSince)
      throw error
    }
  }
  private async readFrom(day: string) {
    const {chosen} = this
    this.beginAt(day)
    const known = new Set(this.spuList.map(({productId}) => productId))
    const styles = this.isByClient && chosen ? await this.stylesOf(chosen.clientId) : []
    this.addStyles(styles.filter(({productId}) => !known.has(productId)))
    await Promise.all(this.spuList.filter(({orders}) => orders).map(this.fetchOrders))
    await this.fetchData()
  }
  private beginAt(orderTimeGte: string) {
    this.delivery = {...this.delivery, orderTimeGte}
    this.openSince = undefined
    const client = this.itemForKey('clientId')
    if (client?.queryCondition) client.queryCondition = {...client.queryCondition, ...this.range}
  }
  private addStyles(styles: DeliveredStyle[]) {
    this.spuList = [...this.spuList, ...styles]
  }
  private async stylesOf(clientId: unknown): Promise<DeliveredStyle[]> {
    const {data} = await this.orderApi.orderSpuByClient({wrapper: true, clientId, pageSize: 0, ...this.range})
    this.setOpenSince(data?.openSince)
    return (data?.rows ?? []).map(this.styleOf)
  }
  private styleOf(info: StyleInfo) {
    const style = new DeliveredStyle()
    this.describe(style, info)
    return style
  }
  private describe(style: DeliveredStyle, info: StyleInfo) {
    const {matProductId: productId, matProductCode: code, matProductName: name, qzDocCaptions, matProductImgIds} = info
    const pictures = this.docSvc.getImageUrlsByArr(qzDocCaptions?.matProductImgIds, matProductImgIds)
    style.take({productId, code, name, pictures})
  }
  private async fetchOrders(style: DeliveredStyle) {
    const {chosen} = this
    const {data} = await this.orderApi.waitDeliverDetail({
      wrapper: true,
      ...chosen,
      pageSize: 0,
      productId: style.productId,
      ...this.range,
    })
    const isOld = this.chosen?.clientId !== chosen?.clientId || this.chosen?.invId !== chosen?.invId
    if (isOld || !data?.orders) return
    if (!this.isByClient) this.setOpenSince(data.openSince)
    if (data.simpleProductInfo) this.describe(style, data.simpleProductInfo)
    style.setOrders(data.orders)
  }

  protected content() {
    const details = this.spuList.flatMap(style => style.toLines())
    const mainBean = this.params
    if (!details.length) throw new Error('请输入数量')
    return {mainBean, details}
  }
  protected request(content: object, hashKey: string) {
    return {jsonParam: this.withHeader(content, {hashKey})}
  }
  protected write({jsonParam}: SaveRequest) {
    return this.orderApi.updateSalesDeliver({jsonParam})
  }
  protected get basis() {
    return this.spuList.map(({open}) => open)
  }
  /** What is open and in stock; what was entered is kept as far as it is still open. */
  protected async renew() {
    await Promise.all(this.spuList.filter(({orders}) => orders).map(this.fetchOrders))
    return '未发数量刚刚有变动，现在是最新的，请核对后再发货'
  }
  /** Two warehouses may hold together what is open: of each this one sends what it has. */
  async save() {
    try {
      return await super.save()
    } catch (error) {
      const isShort = [error, (error as Error).cause].some(each => refusalOf(each) === 'no_stock')
      throw isShort ? new Offer(messageOf(error), '按库存填写', this.fallToStock) : error
    }
  }
  private fallToStock() {
    for (const style of this.spuList) style.fallToStock()
  }
  printBills(billId: number) {
    return this.printApi.printSalesDeliverBill({printConfigId: this.printStore.PCConfig?.id, billId})
  }
}
