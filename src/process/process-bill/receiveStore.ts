/*
 * Holds the state of taking back one process: who has it, what he still has of it, and what he
 * brings by quality. A new bill starts from the list of holders, a saved one from its own lines;
 * both end in show, which fills the quantities. What is awaited of the holder feeds the proposal,
 * the doubts, the agreed price and the lines that are written. setWork has to come before a new
 * bill is read, since the requests are built from it.
 */
import {reaction} from 'mobx'
import {inputRow} from '@/component/forms/form-store'
import {
  byCell,
  type Cells,
  type ColorsAndSizes,
  Qualities,
  type SkuRow,
  sumByCell,
} from '@/component/quantities/quantity-grid'
import {EditStore, type Id, newQuantities} from '@/component/screens/edit-screen'
import {type Answered, ProcessApi, ProduceApi} from '@/core/api'
import {cellKey} from '@/core/cell'
import type {Doubt} from '@/core/doubts'
import {numberUtil} from '@/core/numberUtil'
import {permissionMap} from '@/core/permissionMap'
import {store} from '@/core/store'
import {type Agreed, agreedFor, differentPrices, otherPrice} from './agreed'
import {moreThanAwaited, tooMany} from './tooMany'
import {type Received, type Work, withKey} from './work'

/** Who has the process, and how much of it. */
export type Holder = {
  processingVuzavadId: number
  /**
   * Missing, like the sums below, for the holder that readBill makes from a saved bill.
   */
  processingVuzavadName?: string
  processorTypeId: number
  outSum?: number
  receiveSum?: number
  diffNum?: number
}

type Bill = Answered<'processReceiveBill'>
type Style = ColorsAndSizes & {matProductId: number}
type Awaited = {
  simpleProductInfo: Style
  planedSkuList: SkuRow[]
  details: (Agreed & {num: number; skuId?: number})[]
  /**
   * Goes back with the bill in content just as it came.
   */
  seen?: string
}
/**
 * A new bill brings factorys, and holder with awaited if there is just one; a saved bill brings
 * the others but no factorys.
 */
type Opened = {
  factorys?: Holder[]
  holder?: Holder
  awaited?: Awaited
  saved?: {mainBean: Bill; details: (SkuRow & {id: number; qualityFlag: number})[]}
}

/**
 * A negative number counts as nothing: -2 becomes 0.
 */
const numsOf = ({details}: Awaited) => byCell(details, ({num}) => Math.max(0, num))

/** What a factory or worker brings back of one process, by quality. */
@store
export class ProcessReceiveStore extends EditStore<'price' | 'remark', Bill, Opened> {
  protected readonly hasDefaults = true
  protected readonly headerName = 'mainBean'
  protected rights = {update: permissionMap.workbench.process.processOutSourcePurin.edit}
  qualities = new Qualities()
  work: Work = {}
  factorys: Holder[] = []
  holder?: Holder
  awaited?: Awaited
  /**
   * By quality and cell, since a cell can have a line for each quality. Empty for a new bill,
   * whose lines have no ids yet.
   */
  private lineIds = new Map<string, Id>()
  /** Of the bill that is changed, by cell and all qualities together: so many may come back once more. */
  private own: Cells = new Map()

  constructor(
    private processApi: ProcessApi,
    private produceApi: ProduceApi,
  ) {
    super()
  }

  /** Each colour and size has its own price, as long as nobody has typed one. */
  onCreate() {
    // Doesn't run for the first proposal, which rows puts in; it reacts to changes from then on.
    reaction(
      () => this.proposedPrice,
      (price, before) => {
        // When the proposal goes from 5 to 6, a field holding 5 becomes 6, while a typed 5.5
        // stays.
        if (this.isNew && this.itemPropsForKey('price', 'value') === before) this.setPrice(price)
      },
    )
  }
  private setPrice(price: string) {
    this.updateItemPropsForKey('price', {value: price, paramValue: price})
  }
  /**
   * Keeps just the two ids, because work is spread into the requests and into the bill.
   */
  setWork({producePlanId, processId}: Work) {
    this.work = {producePlanId, processId}
  }

  protected async read(id: Id): Promise<{code: number; data: Opened | undefined}> {
    if (id !== '0') return this.readBill(id)
    const factorys = await this.readHolders()
    // A single holder is taken at once. With none or several the user has to choose, and nothing
    // is awaited until then.
    const holder = factorys.length === 1 ? factorys[0] : undefined
    return {code: 0, data: {factorys, holder, awaited: holder && (await this.prepare(this.work, holder))}}
  }
  private async readHolders(): Promise<Holder[]> {
    const {data} = await this.produceApi.vuzavadOutReceiveByProducePlan({...this.work, wrapper: true})
    return data?.rows ?? []
  }
  private async readBill(id: Id) {
    const {data: saved} = await this.processApi.purInBillDetail({id, wrapper: true})
    // An answer without the bill itself gives undefined data and asks for nothing more.
    if (!saved?.mainBean) return {code: 0, data: undefined}
    const {processVuzavadId: processingVuzavadId, processorTypeId, producePlanId, processId} = saved.mainBean
    const holder = {processingVuzavadId, processorTypeId}
    const awaited = await this.prepare({producePlanId, processId, billId: id}, holder)
    return {code: 0, data: {saved: saved as Opened['saved'], holder, awaited}}
  }
  private async prepare(work: Work & {billId?: Id}, {processingVuzavadId, processorTypeId}: Holder): Promise<Awaited> {
    const asked = {...work, processingVuzavadId, processorTypeId, wrapper: true}
    return (await this.produceApi.prepareForReceive(asked)).data
  }

  protected show({factorys = [], holder, awaited, saved}: Opened) {
    this.factorys = factorys
    // This puts the proposal into the quantities, so the saved lines have to be filled in after it
    // to take its place.
    this.take(holder, awaited)
    if (saved && awaited) {
      const {mainBean, details} = saved
      this.work = {producePlanId: mainBean.producePlanId, processId: mainBean.processId}
      this.qualities.fill(awaited.simpleProductInfo, details, awaited.planedSkuList)
      // 3 good and 2 defective pieces of a cell make 5 here.
      this.own = sumByCell(details)
      this.lineIds = new Map(
        details.map(({id, qualityFlag, spec1Id, spec2Id}) => [`${qualityFlag}_${cellKey(spec1Id, spec2Id)}`, id]),
      )
    }
    super.show(saved?.mainBean)
  }
  /** All that he still has is proposed as good. */
  private take(holder?: Holder, awaited?: Awaited) {
    this.holder = holder
    this.awaited = awaited
    // Called without goods it clears holder and awaited, but leaves the quantities as they are.
    if (!awaited) return
    this.qualities.propose(awaited.simpleProductInfo, numsOf(awaited), awaited.planedSkuList)
  }
  async chooseHolder(holder: Holder) {
    // Loaded before anything is changed, so a failed request leaves the former holder in place.
    const awaited = await this.prepare(this.work, holder)
    this.take(holder, awaited)
    // Replaces a typed price too, as that was entered for the former holder.
    this.setPrice(this.proposedPrice)
    this.keepAsSaved()
  }
  /**
   * Added up before the cut at 0: -2 awaited and 5 in the bill give 3, where cutting first would
   * give 5.
   */
  protected get basis() {
    // Of the bill itself its own lines tell.
    const all = ({num, ...cell}: Awaited['details'][number]) =>
      Math.max(0, numberUtil.plus(num, this.own.get(cellKey(cell.spec1Id, cell.spec2Id))))
    return this.awaited && [...byCell(this.awaited.details, all)]
  }
  protected async renew() {
    // Held on to, because takeNews may clear this.holder and the message still needs the name.
    const {work, holder} = this
    if (!holder) return
    // Nothing is taken over until both have arrived, so the list and the goods change together.
    const [factorys, awaited] = await Promise.all([this.readHolders(), this.prepare(work, holder)])
    this.takeNews(factorys, awaited)
    if (this.holder) return newQuantities
    return `${holder.processingVuzavadName}已经没有待接收的货，请重新选择加工厂/工人`
  }
  private takeNews(factorys: Holder[], awaited: Awaited) {
    this.factorys = factorys
    this.awaited = awaited
    this.qualities.proposeAnew(numsOf(awaited))
    // His bill may have gone over to another, or be void.
    const hasWork = factorys.some(({processingVuzavadId: id}) => id === this.holder?.processingVuzavadId)
    if (!hasWork) this.take()
  }
  /** What comes in and is mostly a slip of the finger. */
  get doubts(): Doubt[] {
    const tooMany = moreThanAwaited(this.tooMany)
    // The price is held against what was agreed for a new bill only.
    return this.isNew ? [tooMany, otherPrice(this.itemPropsForKey('price', 'value'), this.agreed)] : [tooMany]
  }
  get tooMany(): string[] {
    const {awaited, qualities, own} = this
    if (!awaited) return []
    // Without "this" the name means the imported function, not this getter, so it doesn't call
    // itself.
    return tooMany({cells: qualities.sums, awaited: numsOf(awaited), own, nameOf: qualities.qualified.nameOf})
  }
  /**
   * Follows the quantities filled in, so the proposed price can change while they are typed.
   */
  private get agreed() {
    return agreedFor(this.awaited?.details, this.qualities.sums)
  }
  /** Where he was promised several prices: a bill has one. */
  get differentPrices() {
    return this.isNew ? differentPrices(this.agreed, this.qualities.qualified) : ''
  }
  /**
   * The first of several agreed prices; empty where there is none, while an agreed 0 stays "0".
   */
  private get proposedPrice() {
    return String(this.agreed[0]?.price ?? '')
  }

  protected rows(bill?: Bill) {
    return [
      inputRow('price', '单价', bill ? String(bill.price ?? 0) : this.proposedPrice, {
        keyboardType: 'numeric',
        isRequired: true,
      }),
      inputRow('remark', '备注', bill?.remark),
    ]
  }

  protected get entered() {
    return this.qualities.entered
  }
  protected setEntered(entered: Record<string, Record<string, string>>) {
    this.qualities.enter(entered)
  }
  protected said(entered: Record<string, Record<string, string>>) {
    return this.qualities.said(entered)
  }

  protected content(time: string) {
    const {holder, awaited} = this
    if (!holder || !awaited) throw new Error('请选择加工厂/工人')
    // Taken out of the rest, because the bill and each of its lines carry it.
    const {price, ...params} = this.params
    const skuIds = byCell(awaited.details, 'skuId')
    // A line with quality flag 2 in cell K finds its id under 2_K. One that the bill didn't have
    // yet gets no id.
    return {
      mainBean: {
        ...this.work,
        processVuzavadId: holder.processingVuzavadId,
        processorTypeId: holder.processorTypeId,
        billTime: time,
        price,
        ...params,
        seen: awaited.seen,
      },
      details: this.qualities.toLines().map(({key, ...line}) => ({
        ...line,
        id: this.lineIds.get(`${line.qualityFlag}_${key}`),
        price,
        skuId: skuIds.get(key),
        productId: awaited.simpleProductInfo.matProductId,
      })),
    }
  }
  protected request(content: object, hashKey: string) {
    return withKey(content, hashKey)
  }
  /**
   * The same call writes new and changed bills.
   */
  protected write(request: {jsonParam: object}) {
    return this.processApi.updatePurInBill(request)
  }

  /** For the stock-in that may follow. */
  get received(): Received | undefined {
    // Undefined as long as no goods are awaited, and then no stock-in follows.
    const {simpleProductInfo: style, details: cells = []} = this.awaited ?? {}
    return style && {productId: style.matProductId, style, cells, lines: this.qualities.toLines()}
  }
}
