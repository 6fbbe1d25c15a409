import {orHolding} from '@/component/choosers/common-choose-view'
import {messageOf, Offer} from '@/component/dialogs/busy'
import {
  chooseRow,
  dateRow,
  type FormItemFields,
  imageRow,
  inputRow,
  plannedRow,
  readRow,
  toldNews,
} from '@/component/forms/form-store'
import type {Id, RecordParams, SaveRequest} from '@/component/screens/edit-screen'
import {AccessoriesApi, ProduceApi} from '@/core/api'
import {BizParamsStore} from '@/core/bizParamsStore'
import {DateUtils} from '@/core/date'
import {type Doubt, isFarMore, isOtherPrice} from '@/core/doubts'
import {BillType, MaterialType} from '@/core/enums'
import {Gone} from '@/core/gone'
import {grouped} from '@/core/grouped'
import {planNeeds} from '@/core/material/planNeeds'
import {lineOfRow, type MaterialRow, type MaterialSkuLine, type PlanNeed, skuKey} from '@/core/material/skuLine'
import {merged} from '@/core/merged'
import {yuan} from '@/core/numberUtil'
import {PermissionSvc} from '@/core/permissionSvc'
import {refusalOf} from '@/core/request/errors'
import {store} from '@/core/store'
import {sum} from '@/core/sum'
import {type LineRow, MaterialBillStore, nameOfLine} from '@/material'
import {canAddSupplier} from '@/partner'
import {PrintStore} from '@/print/printStore'
import {boughtAs, purchaseKind, type UsualInv, usualInvOf} from '../kinds'
import {finishedOrder, ReceiptFlag} from '../list/purchaseListStore'
import {lineToBuy, openNews, proposeAnew, refuseForgotten, withoutArrived} from '../news'

/** `rule`: by which its accessories are issued; `about`: what people call it. */
export type PlanInfo = {id: number | string; skus: PlanNeed[]; seen?: string; rule?: number; about?: string}

type Key =
  'providerId' | 'partnerBillNo' | 'buyerId' | 'invId' | 'deliveryDate' | 'purTime' | 'remark' | 'attachmentDocId'
type Header = {[K in Key]?: any} & {
  id?: Id
  ver?: number
  flag?: number
  receiptFlag?: number
  usualInvs?: UsualInv[]
  orderNo?: string
  billNo?: string
  qzCaption?: Record<string, string>
}
type Row = MaterialRow & {diffNum?: number}
/** With its open lines as the user has seen them. */
type Order = {id: Id; ver?: number; lines: string}

/** Under 面料入库, before its order was thought of. */
type Typed = {
  lines: MaterialSkuLine[]
  header: {key: Key; value: unknown; paramValue: unknown}[]
  onSaved: (id: number) => void
}

const openLine = ({relBillDetId, num}: MaterialSkuLine) => [relBillDetId, num] as const

const [direct, forPlan, forOrder] = ['0', '1', '2']

/** A purchase order, a purchase-in, or the receipt of an order; of fabric or of accessories. */
@store
export class PurchaseBillStore extends MaterialBillStore<Key, Header> {
  billType = BillType.FabricPurchase
  producePlan?: PlanInfo
  /** The order of which goods are received. */
  private order?: Order
  private typed?: Typed
  /** Its order was ended while the receipt was typed: it goes on without. */
  private isAlone = false
  protected hasDefaults = true
  /** Since the screen was opened. */
  hasSaved = false

  constructor(
    readonly bizParamsStore: BizParamsStore,
    private permissionSvc: PermissionSvc,
    private printStore: PrintStore,
    private accessoriesApi: AccessoriesApi,
    private produceApi: ProduceApi,
  ) {
    super()
  }
  setUp(billType: BillType | string = BillType.FabricPurchase, producePlan?: PlanInfo, typed?: Typed) {
    this.billType = Number(billType)
    this.typed = typed
    this.producePlan = producePlan
    this.canReturn = !this.isOrder && !this.isOrderPurIn
  }

  setSaved(id: number) {
    if (!this.hasSaved) this.typed?.onSaved(id)
    this.hasSaved = true
  }

  private get kind() {
    return purchaseKind(this.billType)
  }
  /** What is saved. */
  get document() {
    return this.kind.document
  }
  get isOrder() {
    return this.document.isOrder
  }
  get isOrderPurIn() {
    return !!this.kind.order
  }
  /** The form shows the order; once it was saved, the receipt. */
  private get receives() {
    return this.isOrderPurIn && this.isNew
  }
  get materialType() {
    return this.document.materialType
  }
  get isFabric() {
    return this.materialType === MaterialType.Fabric
  }
  private get material() {
    return boughtAs(this.materialType)
  }
  get isEnableBatchNo() {
    return this.isFabric && !this.isOrder && this.bizParamsStore.isEnableBatchNo
  }
  get title() {
    const name = this.bizParamsStore.materialName(this.materialType)
    return `${name}${this.isOrderPurIn ? '入库' : this.document.heading}`
  }

  /** Also while other rows of the header are still empty. */
  get providerId() {
    return this.itemPropsForKey('providerId', 'paramValue')
  }

  private may(right?: {id: string}) {
    return !!right && this.permissionSvc.hasPermission(right.id)
  }
  private get isValid() {
    return !!this.record?.id && this.record.flag !== -1
  }
  get canSave() {
    if (this.isOrderPurIn) return this.isValid && this.may(this.kind.order?.rights.purin)
    return this.isNew || (this.isValid && this.canUpdate)
  }
  get canUpdate() {
    const {update, edit} = this.document.rights
    return [update, edit].some(right => this.may(right))
  }
  /** By the number of the order that is received, or of the bill that is changed; or the plan for which is bought. */
  get about(): string | undefined {
    const {orderNo, billNo, qzCaption} = this.record ?? {}
    if (this.producePlan) return this.producePlan.about
    return [orderNo ?? billNo, qzCaption?.providerId].filter(Boolean).join(' · ')
  }
  /** What is received is the order: it is made void and printed from here, too. */
  private get shown() {
    return this.kind.order ?? this.document
  }
  get canInvaild() {
    return this.isValid && this.may(this.shown.rights.invaild)
  }
  get canEnd() {
    return this.isValid && !this.isOrderPurIn && this.may(this.document.rights.end)
  }
  get canPrint() {
    return !!this.printStore.PCConfig
  }
  get canPrintShown() {
    return this.isValid && this.canPrint
  }

  protected rows(bill?: Header): FormItemFields<Key>[] {
    const {receives} = this
    const {suppliers, warehouses} = this.material
    const chosen = (key: 'providerId' | 'buyerId' | 'invId') => ({id: bill?.[key], name: bill?.qzCaption?.[key]})
    const today = DateUtils.currentDate()
    const day = (value?: string) => (value ? DateUtils.stringFromDate(value) : today)
    const required = {isRequired: true}
    // Once something has come from him it stays his.
    const hasCome = this.isOrder && [ReceiptFlag.Part, ReceiptFlag.All].includes(Number(bill?.receiptFlag))
    const rows: Record<Key, FormItemFields<Key>> = {
      providerId: hasCome
        ? readRow('providerId', '供应商', bill?.qzCaption?.providerId, {paramValue: bill?.providerId})
        : chooseRow('providerId', '供应商', chosen('providerId'), {
            ...required,
            dataKey: suppliers,
            ...canAddSupplier(suppliers),
          }),
      partnerBillNo: inputRow('partnerBillNo', '供应商单号', receives ? '' : bill?.partnerBillNo),
      buyerId: chooseRow('buyerId', '采购人', chosen('buyerId'), {dataKey: 'staff'}),
      invId: chooseRow('invId', '仓库', chosen('invId'), {
        ...required,
        dataKey: warehouses,
        // Below 0 a purchase-in sends goods back to the supplier.
        ...(this.canReturn && {queryCondition: orHolding}),
      }),
      deliveryDate: plannedRow('deliveryDate', '预计到货日期', day(bill?.deliveryDate)),
      purTime: dateRow('purTime', '入库日期', receives ? today : day(bill?.purTime)),
      remark: inputRow('remark', '备注', bill?.remark),
      attachmentDocId: imageRow('attachmentDocId', '', bill, {group: 'pictures', maxNumberOFImage: 6}),
    }
    return this.document.rows.map(key => rows[key])
  }
  protected lineOf(row: Row) {
    if (!this.receives) return super.lineOf(row)
    const {id: relBillDetId, diffNum: num} = row
    return Number(num) > 0 ? {...lineOfRow(row, this.lineContext, {num}), relBillDetId} : undefined
  }

  async open(params: RecordParams = {}) {
    if (this.isAlone) return super.open()
    if (this.isOrderPurIn) {
      await this.openOrder(params.id)
      if (this.typed && !this.hasSaved) this.takeTyped(this.typed)
      return
    }
    await super.open(params)
    if (this.producePlan) this.takePlan(this.producePlan.skus)
  }
  /** What the plan still lacks is proposed; of the others it can get more. */
  private takePlan(needs: PlanNeed[]) {
    this.materialLines.fill(needs.map(need => lineToBuy(need, this.lineContext)))
    this.keepAsSaved()
  }
  /** The open lines of an order begin a new purchase-in. */
  private async openOrder(id?: Id) {
    const {data} = (await this.kind.order?.api.read({id, wrapper: true})) ?? {}
    if (!data) throw new Error('没有找到这张订货单')
    const {flag, receiptFlag} = data.mainBean
    // Before it is shown: what was typed for it is still to be saved.
    if (flag === -1) this.refuseVoid()
    if (receiptFlag === finishedOrder) throw new Gone('这张订货单已终结，到货请另开入库单')
    await super.open({start: data})
    this.keepOrder(id, data.mainBean.ver)
  }
  /** Of its open lines only what has come now. */
  private takeTyped({lines, header}: Typed) {
    const open = grouped(this.materialLines.toLines(), skuKey)
    const came = lines.flatMap(line => {
      const [ordered] = open.get(skuKey(line)) ?? []
      const {num, price, airGap, batchNo, rem} = line
      return ordered ? [{...ordered, id: undefined, num, price: price || ordered.price, airGap, batchNo, rem}] : []
    })
    this.setEntered(came)
    for (const {key, ...row} of header) this.updateItemPropsForKey(key, row)
  }
  /** What an order awaits goes on in its receipt, and is here no longer. */
  handOver(skus: string[]): Typed {
    const {materialLines, mainItems, changedItems = []} = this
    const changed = changedItems.map(({key}) => key)
    const header = mainItems.flatMap(({key, value, paramValue}) =>
      key !== 'providerId' && changed.includes(key) ? [{key, value, paramValue}] : [],
    )
    const given = materialLines.rows.filter(row => !row.id && skus.includes(skuKey(row)))
    const lines = materialLines.toLines(given)
    for (const row of given) materialLines.remove(row)
    // Ready for the next delivery, as after a save.
    if (this.isNew && !materialLines.rows.length) {
      this.meant = []
      this.show({mainBean: this.record})
    }
    // What is left came with the same delivery, under its number.
    const onSaved = (id: number) => materialLines.rows.length && this.meant.push({ids: [id]})
    return {lines, header, onSaved}
  }
  private keepOrder(id: Id | undefined, ver?: number) {
    if (id !== undefined) this.order = {id, ver, lines: JSON.stringify(this.entered)}
  }
  protected read(id: Id) {
    return this.document.api.read({id, wrapper: true})
  }
  /** The last bill may have been of yarn, and this is cloth. What the user has chosen stays. */
  proposeWarehouse() {
    const inv = usualInvOf(this.record, this.materialLines.rows[0]?.typeId)
    if (!inv || this.changedItems?.some(({key}) => key === 'invId')) return
    const proposed = {value: inv.name, paramValue: inv.id}
    this.updateItemPropsForKey('invId', proposed)
    this.cacheMap.set('invId', proposed)
  }

  async save() {
    try {
      return await super.save()
    } catch (error) {
      throw this.order && refusalOf(error) === 'closed' ? this.withoutOrder(messageOf(error)) : error
    }
  }
  /** What has come is there, whatever has become of its order: nothing is typed again. */
  private withoutOrder(message: string) {
    const mayAdd = this.may(this.document.rights.add)
    return mayAdd ? new Offer(message, '不按订货单入库', this.leaveOrder) : new Error(message)
  }
  private leaveOrder() {
    const lines = this.materialLines.toLines().map(line => ({...line, id: undefined, relBillDetId: undefined}))
    this.billType = this.material.bill
    Object.assign(this, {isAlone: true, order: undefined, record: undefined})
    this.canReturn = true
    this.setEntered(lines)
  }

  protected async renew() {
    const {order, producePlan} = this
    if (order) return this.renewOrder(order)
    if (producePlan) return this.renewPlan(producePlan)
  }
  /** Somebody else has received or changed it. */
  private async renewOrder({id, lines}: Order) {
    const [before, mine, header] = [JSON.parse(lines), JSON.parse(JSON.stringify(this.entered)), this.mainItems]
    try {
      await this.openOrder(id)
    } catch (error) {
      if (!(error instanceof Gone)) throw error
      this.layOverOrder(mine, header)
      throw this.withoutOrder('这张订货单刚刚作废或终结了，到货请另开入库单')
    }
    const now = JSON.parse(JSON.stringify(this.entered))
    this.layOverOrder(withoutArrived(merged(before, now, mine), before, now), header)
    return toldNews('这张订货单刚刚有人入库或修改过', openNews(before, now))
  }
  private setPlan(now: Pick<PlanInfo, 'skus' | 'seen'>) {
    this.producePlan = this.producePlan && {...this.producePlan, ...now}
  }
  /** Somebody else has bought for it. */
  private async renewPlan({id, skus, rule}: PlanInfo) {
    const now = await planNeeds(this.produceApi, id, !this.isFabric, rule)
    const news = proposeAnew(this.materialLines, skus, now.skus)
    this.setPlan(now)
    return toldNews('这张计划的待采数量刚刚有变动', news)
  }
  private layOverOrder(lines: MaterialSkuLine[], header: typeof this.mainItems) {
    this.setEntered(lines)
    this.mainItems = header
    this.isReady = true
  }

  protected header() {
    const {order, producePlan} = this
    const from = order ? {relBillId: String(order.id), relBillVer: order.ver, srcType: forOrder} : {srcType: direct}
    return {
      ...this.params,
      ...from,
      ...(producePlan && {
        srcType: forPlan,
        producePlanId: producePlan.id,
        seen: producePlan.seen,
        accessoriesTakenStrategy: producePlan.rule,
      }),
    }
  }
  /** What comes in and is mostly a slip of the finger. */
  get doubts(): Doubt[] {
    return this.isOrder ? [] : [this.farTooMuch, this.otherPrices, this.materialLines.unpriced]
  }
  private get ordered() {
    return JSON.parse(this.order?.lines ?? '[]') as MaterialSkuLine[]
  }
  private get otherPrices(): Doubt {
    const agreed = new Map(this.ordered.map(({relBillDetId, price}) => [relBillDetId, price]))
    const where = this.materialLines.rows.flatMap(row => {
      const before = agreed.get(row.relBillDetId)
      return isOtherPrice(row.price, before) ? [`${nameOfLine(row)} ${yuan(row.price)}（订货 ${yuan(before)}）`] : []
    })
    return {what: '单价和订货单相差很多', where: [...new Set(where)]}
  }
  private get farTooMuch(): Doubt {
    const awaited = new Map(this.ordered.map(openLine))
    const lines = [...grouped(this.materialLines.rows, ({relBillDetId}) => relBillDetId)]
    const where = lines.flatMap(([id, rows]) => {
      // A colour may come in several batches.
      const num = sum(rows.map(row => row.num))
      const open = awaited.get(id)
      const [row] = rows
      if (!row || open === undefined || !isFarMore(num, open)) return []
      return [`${nameOfLine(row)} ${num}${row.purchaseUnitName}（待入 ${open}）`]
    })
    return {what: '比待入的多出一半以上', where}
  }
  /** By SKU, what the plan has to buy. */
  private get lacking() {
    const needs = this.producePlan?.skus ?? []
    return new Map(needs.map(need => [String(need.accessoriesSkuId ?? need.fabricSkuId), String(need.purchaseLackNum)]))
  }
  /** What the plan has to buy of these lines, also where it is left to another supplier. */
  lackingOf(rows: LineRow[]) {
    return sum(rows.map(({skuId}) => this.lacking.get(String(skuId))))
  }
  /**
   * Of a plan's needs, what is usually bought from another supplier waits for an order of its own. Who usually sells
   * none of them was chosen to sell them all.
   */
  leaveToOthers() {
    const {lacking, isOthers} = this
    for (const row of this.materialLines.rows) {
      const proposed = lacking.get(String(row.skuId))
      if (proposed && row.num === (isOthers(row) ? proposed : '0')) row.num = isOthers(row) ? '0' : proposed
    }
  }
  private get isOthers() {
    const {lacking, providerId} = this
    const isOwn = (row: LineRow) => String(row.providerId) === String(providerId)
    const sellsSome = this.materialLines.rows.some(row => isOwn(row) && Number(lacking.get(String(row.skuId))))
    return (row: LineRow) => sellsSome && !!row.providerId && !isOwn(row)
  }
  protected checkLines() {
    super.checkLines()
    const {lacking, isOthers} = this
    const isLacking = (row: LineRow) => Number(lacking.get(String(row.skuId))) > 0 && !isOthers(row)
    refuseForgotten(this.materialLines.rows.filter(row => !Number(row.num) && isLacking(row)))
  }
  protected lineToSend = (line: MaterialSkuLine) => {
    const {id, ...sent} = this.document.lineToSend(line)
    // The lines of an order have ids of their own.
    return {...this.material.goodsOf(line), ...sent, ...(!this.order && {id})}
  }
  protected write({jsonParam}: SaveRequest) {
    return this.document.api.save({jsonParam})
  }

  async invalidBill(sure = '') {
    const {order} = this
    const {invalidate} = this.shown.api
    if (!order) return this.end(invalidate, sure)
    try {
      await invalidate({id: order.id, ver: order.ver})
    } catch (error) {
      if (refusalOf(error) === 'stale') await this.renewOrder(order)
      throw error
    }
  }
  async terminalBill() {
    await this.end(async seen => this.document.api.finish?.(seen))
  }
  /** Of what the screen shows; after a save, of what was saved. */
  async printBills(saved?: Id) {
    const {print} = (saved ? this.document : this.shown).api
    await print({printConfigId: this.printStore.PCConfig?.id, billId: saved ?? this.order?.id ?? this.id})
  }

  /** The supplier's last prices take the place of those on the lines; unknown ones, of the material's own. */
  async fetchLastPrice() {
    const {providerId} = this
    const {rows} = this.materialLines
    if (!providerId || !rows.length) return
    const ids = rows.map(({matId}) => matId).join(',')
    const {name, pricedBy} = this.material
    const {data} = await this.document.api.lastPrice({[`${name}Ids`]: ids, providerId})
    const last = new Map<string, unknown>()
    const own = new Map<string, unknown>()
    for (const {details = [], originPrice, originPriceDetails = [], ...row} of data?.rows ?? []) {
      own.set(String(row[`${name}Id`]), originPrice)
      for (const sku of originPriceDetails) own.set(`sku ${sku[`${name}SkuId`]}`, sku.price)
      for (const sku of details) last.set(String(sku[`${name}SkuId`]), sku.price)
    }
    this.setPrices(line => last.get(String(line.skuId)) || own.get(pricedBy(line)) || '')
  }
  private setPrices(priceOf: (line: MaterialSkuLine) => unknown) {
    for (const row of this.materialLines.rows) this.materialLines.set(row, 'price', String(priceOf(row)))
  }

  /** Whether the plan's style takes other accessories now than when its needs were worked out. */
  async checkAccessoriesChanged() {
    const {data} = await this.accessoriesApi.accessoriesChanged({producePlanId: this.producePlan?.id})
    return String(data?.val) === '1'
  }
  async updateAccessoriesChangedData() {
    const {id = '', rule} = this.producePlan ?? {}
    await this.accessoriesApi.refreshAccessoriesData({producePlanId: id})
    const now = await planNeeds(this.produceApi, id, true, rule)
    this.setPlan(now)
    this.takePlan(now.skus)
  }
}
