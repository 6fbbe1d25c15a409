import {orHolding} from '@/component/choosers/common-choose-view'
import {chooseRow, dateRow, inputRow, plannedRow, readRow, switchRow} from '@/component/forms/form-store'
import {sumByCell} from '@/component/quantities/quantity-grid'
import {BillStore} from '@/component/screens/bill-screen'
import type {Id, RecordParams, SaveRequest} from '@/component/screens/edit-screen'
import {type AnswerOf, OrderApi, ProductApi} from '@/core/api'
import {DateUtils} from '@/core/date'
import {useGlobalData} from '@/core/inject'
import {permissionMap} from '@/core/permissionMap'
import {PermissionSvc} from '@/core/permissionSvc'
import {store} from '@/core/store'
import {sum} from '@/core/sum'
import {plainNumber} from '@/core/typedNumber'
import {type EnteredStyle, type OrderedStyle, storedStyles} from './orderedStyle'

const {deliver} = permissionMap.workbench.deliver.deliver

type Key = 'clientId' | 'orderTime' | 'plannedDeliveryDate' | 'remark' | 'isReturn' | 'productInv'
type Order = AnswerOf<OrderApi['orderDetail']>

/** Where the goods of a new order leave from at once, or come to. */
const atOnce = (isReturn: boolean) =>
  isReturn
    ? {title: '直接入库', noun: '入库仓库', placeholder: '请选择入库仓库，不选则待退'}
    : {title: '直接发货', noun: '发货仓库', placeholder: '请选择发货仓库，不选则不发货'}

/** What a client orders, or sends back. */
@store
export class AddOrderStore extends BillStore<Key, OrderedStyle, Order['mainBean'], Order> {
  protected readonly noLines = '请选择款式'
  protected rights = permissionMap.workbench.order.saleOrder
  /** Of the order that is changed. */
  billNo?: string
  /** Every style that was here, for those that others have not, or have taken out meanwhile. */
  private known = new Map<number, OrderedStyle>()
  /** The stored lines of each style: one that is taken out and chosen again goes on with them. */
  private stored = new Map<number, Pick<OrderedStyle, 'lineIds' | 'sent'>>()

  constructor(
    private orderApi: OrderApi,
    private productApi: ProductApi,
  ) {
    super()
  }
  protected rows(order?: Order['mainBean']) {
    const isReturned = Number(order?.totalNum) < 0
    const {currentDate, stringFromDate} = DateUtils
    const day = (date?: string) => (date ? stringFromDate(date) : currentDate())
    return [
      // Once he has got or paid anything it stays his.
      order?.sendNum || (order && order.restMoney !== order.settlementMoney)
        ? readRow<Key>('clientId', '客户', order.qzCaption?.clientId, {paramValue: order.clientId})
        : chooseRow<Key>(
            'clientId',
            '客户',
            {id: order?.clientId, name: order?.qzCaption?.clientId},
            {isRequired: true, placeholder: '请选择', chooseOn: {screen: 'ClientListScreen'}},
          ),
      dateRow<Key>('orderTime', '开单日期', day(order?.orderTime)),
      plannedRow<Key>('plannedDeliveryDate', '计划交期', day(order?.plannedDeliveryDate)),
      inputRow<Key>('remark', '备注', order?.remark),
      switchRow<Key>('isReturn', '客户退货', isReturned, {
        disabled: !this.isNew,
        hidden: !this.isNew && !isReturned,
      }),
      chooseRow<Key>(
        'productInv',
        '直接发货',
        {},
        {
          ...atOnce(false),
          group: 'deliver',
          dataKey: 'ProductInv',
          queryCondition: orHolding,
          showClear: true,
          hidden: !this.isNew || !useGlobalData(PermissionSvc).hasPermission(deliver.id),
        },
      ),
    ]
  }
  /** All of it comes back: so many pieces, and so much money, are below 0. */
  get isReturn() {
    return !!this.itemPropsForKey<boolean>('isReturn', 'paramValue')
  }
  private get returnedBy() {
    return this.isReturn && this.itemPropsForKey('clientId', 'paramValue')
  }
  private get sign() {
    return this.isReturn ? -1 : 1
  }
  updateItemPropsForKey(...[key, props]: Parameters<BillStore<Key, OrderedStyle>['updateItemPropsForKey']>) {
    super.updateItemPropsForKey(key, props)
    if (key === 'isReturn') super.updateItemPropsForKey('productInv', atOnce(this.isReturn))
  }
  /** After a settlement the form is there for a new order, also where an old one was changed. */
  open(order?: RecordParams) {
    return super.open(this.isReady ? {} : order)
  }
  protected show(data?: Order) {
    this.isFinal = false
    this.billNo = data?.mainBean.billNo
    super.show({mainBean: data?.mainBean, details: storedStyles(data?.details ?? [])})
    this.stored = new Map(this.lines.map(({id, lineIds, sent}) => [id, {lineIds, sent}]))
    for (const style of this.lines) {
      // What was ordered here is shown also where others have entered the style meanwhile.
      style.quantities.alsoShow(this.known.get(style.id)?.quantities.style)
      this.known.set(style.id, style)
    }
  }
  protected read(id: Id) {
    return this.orderApi.orderDetail({id, wrapper: true})
  }

  protected get entered(): unknown {
    return this.lines.map(({entered}) => entered)
  }
  protected setEntered(styles: any[]) {
    this.lines = (styles as EnteredStyle[]).flatMap(({id, styleId, price, cells}) => {
      const style = this.lines.find(line => line.id === styleId) ?? this.known.get(styleId)
      // Its stored lines are gone with it.
      if (id === undefined) style?.take({isRemoved: true, lineIds: new Map()})
      style?.setPrice(price)
      style?.quantities.enter(cells)
      return style ?? []
    })
  }
  protected said(styles: unknown[]) {
    return (styles as EnteredStyle[]).map(of => {
      const {code, name, quantities} = this.known.get(of.styleId) ?? {}
      const [grid] = quantities?.said(of.cells) ?? []
      // Where there is only one, everybody knows which.
      return {
        of,
        name: this.known.size > 1 ? code || name : undefined,
        says: {销售价: plainNumber(of.price) ?? of.price, ...grid?.says},
      }
    })
  }
  /** Of a style that is there already the quantities are added up. */
  addStyle(style: OrderedStyle) {
    const same = this.lines.find(({id}) => id === style.id)
    // What is in stock was for choosing; among ordered quantities it would look like one of them.
    style.quantities.setHints()
    this.known.set(style.id, same ?? style)
    if (same) return same.add(style)
    style.take(this.stored.get(style.id) ?? {})
    this.addLines([style])
  }
  /** A client gets back what he last paid, less its share of what was given up then; what he buys has its own price. */
  async proposePrice(style: OrderedStyle) {
    const clientId = this.returnedBy
    const answer = clientId && (await this.orderApi.lastPrice({clientId, productId: style.id}))
    // Another client may have been chosen meanwhile, or that he buys it.
    if (clientId === this.returnedBy) style.propose(answer ? answer.data?.price : undefined)
  }
  async proposePrices() {
    if (this.isNew) await Promise.all(this.lines.map(this.proposePrice))
  }
  /** In the warehouse from which it is delivered at once, otherwise in all. */
  async readStock(matIds: number) {
    const invId = this.itemPropsForKey('productInv', 'paramValue')
    const {data} = await this.productApi.productInv({matIds, ...(invId && {invId}), wrapper: true, pageSize: 0})
    return sumByCell((data?.rows ?? []).map(({spec1Id, spec2Id, invNum: num}) => ({spec1Id, spec2Id, num})))
  }
  /** What the picker says of the styles that are there. */
  get selectedProductCount() {
    return new Map(this.lines.map(({id, count}) => [String(id), count]))
  }
  /** The styles that are ordered for nothing. */
  get unpriced() {
    const free = this.lines.filter(({count, price}) => count && !Number(plainNumber(price || '0') ?? 1))
    return free.map(({code}) => code).join('、')
  }
  get totalNum() {
    return this.sign * sum(this.lines.map(({count}) => count)) || 0
  }
  get totalMoney() {
    return this.sign * sum(this.lines.map(({total}) => total)) || 0
  }

  protected lineToSend(style: OrderedStyle) {
    const {sign} = this
    return style.toLines().map(line => ({...line, num: sign * Number(line.num), total: sign * line.total}))
  }
  protected header(_time: string) {
    const {productInv, isReturn, remark = '', ...fields} = this.params
    return {srcType: '0', remark, ...fields}
  }
  protected content(time: string) {
    const {mainBean, details} = super.content(time)
    const lines = details.flat()
    if (!lines.length) throw new Error('请输入数量')
    const deliverInvId = this.isNew ? this.params.productInv : undefined
    return {...(deliverInvId && {autoDeliver: '1', deliverInvId}), mainBean, details: lines}
  }
  protected write({jsonParam}: SaveRequest) {
    return this.orderApi.updateSalesOrder({jsonParam})
  }
  save() {
    // Goods leave at once with a new order alone: neither before nor after a lost answer does an edit send them.
    this.isFinal ||= this.isNew && !!this.itemPropsForKey('productInv', 'paramValue')
    return super.save()
  }
}
