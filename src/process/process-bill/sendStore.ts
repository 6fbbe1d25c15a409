/*
 * Holds the state of sending one process of a plan out. read brings the saved bill, if there is
 * one, and what is still open; show makes the first item from them, and further items can be added
 * to a new bill. The amounts available come from take and feed the proposal and the doubt about
 * sending too much. All items share one price, which follows the first processor until somebody
 * types one. setWork has to come before a new bill is read.
 */
import {inputRow, plannedRow, type RowChange, readRow} from '@/component/forms/form-store'
import {byCell, type Cells, type ColorsAndSizes, Quantities, type SkuRow} from '@/component/quantities/quantity-grid'
import {EditStore, type Id, newQuantities} from '@/component/screens/edit-screen'
import {type Answered, ProcessApi, ProduceApi} from '@/core/api'
import {cellKey} from '@/core/cell'
import {DateUtils} from '@/core/date'
import type {Doubt} from '@/core/doubts'
import {numberUtil} from '@/core/numberUtil'
import {store} from '@/core/store'
import {sum} from '@/core/sum'
import {plainNumber} from '@/core/typedNumber'
import {tooMany} from './tooMany'
import {type Work, withKey} from './work'

/** Who gets how much; one bill for each. */
export type OutSourceItem = {
  /**
   * Tells the items apart for the list and the methods below. The place won't do, since it shifts
   * when an item is removed.
   */
  key: number
  /**
   * Undefined until one is chosen; content refuses to send quantities without it.
   */
  processVuzavad?: {vuzavadId: Id; vuzavadName: string; processorTypeId: number}
  quantities: Quantities
}

type OutBill = Answered<'processOutBill'>
/**
 * The signature is a row to be read and is left out of what is written.
 */
type Key = 'deliveryDate' | 'price' | 'remark' | 'signature'

/** What of a plan can still be sent out for a process. */
type Open = {
  process?: {price?: number}
  simpleProductInfo?: ColorsAndSizes & {matProductId?: number}
  /** `flawedNum`: came back flawed, and can go there again to be mended. */
  processSummary: (SkuRow & {num: number; flawedNum: number; producePlanProductId: number})[]
  /**
   * Taken as the processor of the first item of a new bill.
   */
  processVuzavad?: OutSourceItem['processVuzavad']
  seen?: string
}
/**
 * saved is undefined for a new bill.
 */
type Opened = {saved?: {mainBean: OutBill; details: (SkuRow & {id: number})[]}; open: Open}

/** A price has two decimals. */
function toCents(typed: string) {
  // Up to two decimals the text stays as typed, so a half-finished "1." isn't disturbed. "2.341"
  // becomes "2.34".
  const number = plainNumber(typed)
  return number && /\.\d{3}/.test(number) ? String(numberUtil.toFixed(number, 2)) : typed
}

/** One process of a plan goes out to one or several factories or workers. */
@store
export class ProcessOutSourceStore extends EditStore<Key, OutBill, Opened> {
  protected readonly hasDefaults = true
  protected readonly headerName = 'mainBean'
  work: Work = {}
  /**
   * Undefined until show has run, hence the optional access where it is read.
   */
  toSend?: Open
  /** The factory has signed for it as it is. */
  isSigned = false
  /** Some of it has come back or was handed on: its day and remark can still be changed. */
  isUsed = false
  outsourceItems: OutSourceItem[] = []
  /** By cell: what there is to be sent. */
  available: ReadonlyMap<string, string> = new Map()
  /**
   * By cell alone, as these bills know no qualities. Empty for a new bill.
   */
  private lineIds: ReadonlyMap<string, string> = new Map()
  /**
   * Counts on and isn't set back, so the key of a removed item doesn't return. The first item has
   * 0, the next one 1.
   */
  private lastKey = 0
  /**
   * Keeps the last agreed price from replacing one that somebody has typed.
   */
  private isPriceTyped = false

  constructor(
    private processApi: ProcessApi,
    private produceApi: ProduceApi,
  ) {
    super()
  }

  setWork({producePlanId, processId, id}: Work & {id?: Id}) {
    this.work = {producePlanId, processId}
    // Several bills may come of a new one.
    this.isFinal = id === undefined
  }

  protected async read(id: Id) {
    // "0" stands for a new bill, for which there is nothing to load.
    const saved = id === '0' ? undefined : (await this.processApi.outBillDetail({id, wrapper: true})).data
    // A bill that isn't found gives undefined data, and what is open isn't asked for.
    if (id !== '0' && !saved?.mainBean) return {code: 0, data: undefined}
    const {producePlanId, processId} = saved?.mainBean ?? this.work
    const answer = await this.processApi.purInBillByProduce({producePlanId, processId, billId: saved?.mainBean.id})
    const open: Open = answer.data
    const from = saved?.mainBean.fromProcessVuzavadId
    // Replaces processSummary and seen, while the price of the process and the product stay as
    // they were answered.
    if (from)
      Object.assign(
        open,
        await this.leftWith({processingVuzavadId: from, producePlanId, processId, billId: id}, open.processSummary),
      )
    return {...answer, data: {saved, open}}
  }
  /** What was handed on comes from whoever had it: there is only what he still has. */
  private async leftWith(work: Work & {processingVuzavadId: Id; billId: Id}, cells: Open['processSummary']) {
    const {data} = await this.produceApi.prepareForReceive({...work, wrapper: true})
    const left = byCell(data.details as SkuRow[])
    // A cell he has nothing of counts 0, even if the plan has 10 of it open.
    const numOf = ({spec1Id, spec2Id}: SkuRow) => Number(left.get(cellKey(spec1Id, spec2Id)) ?? 0)
    // Nothing flawed is added, so tooMuch measures against what he has and no more.
    return {processSummary: cells.map(cell => ({...cell, num: numOf(cell), flawedNum: 0})), seen: data.seen}
  }

  /**
   * The order counts: rows reads isUsed, isSigned and toSend, so they are set before the base
   * class gets the bill, and the proposal for a new bill is what take has just worked out.
   */
  protected show({saved, open}: Opened) {
    const bill = saved?.mainBean
    const own = byCell(saved?.details)
    const {processSummary: cells, simpleProductInfo: style} = open
    if (bill) this.work = {producePlanId: bill.producePlanId, processId: bill.processId}
    this.isSigned = !!bill?.proFactSignDocId
    this.isUsed = Number(bill?.receiptFlag) > 0
    this.lineIds = byCell(saved?.details, 'id')
    this.take(open, own)
    // A saved bill shows its own numbers, a new one proposes all there is.
    const proposed = saved ? own : this.available
    const quantities = new Quantities()
    quantities.fill(style, proposed, {open: cells, hints: proposed})
    // A newly shown bill starts with a price that nobody has typed yet.
    this.isPriceTyped = false
    this.outsourceItems = [{key: 0, processVuzavad: bill ? processorOf(bill) : open.processVuzavad, quantities}]
    super.show(bill)
  }

  /**
   * With 3 open and 5 in the bill, 8 are available. An open number below 0 is cut first, so -2 and
   * 5 give 5.
   */
  private take(open: Open, own?: Cells) {
    this.toSend = open
    // What this bill has sent out itself it may send out again.
    this.available = byCell(open.processSummary, ({num, spec1Id, spec2Id}) =>
      numberUtil.plus(Math.max(0, num), own?.get(cellKey(spec1Id, spec2Id))),
    )
  }
  protected get basis() {
    return [...this.available]
  }
  protected async renew() {
    const {data} = await this.processApi.purInBillByProduce(this.work)
    this.takeNews(data)
    return newQuantities
  }
  /**
   * The new amounts are offered to the first item alone; further ones start empty and keep what
   * was typed.
   */
  private takeNews(open: Open) {
    this.take(open)
    this.outsourceItems[0]?.quantities.proposeAnew(this.available)
  }

  protected rows(bill?: OutBill) {
    // A bill shows its own price, even an empty one; the price of the process is for new bills.
    const price = String((bill ? bill.price : this.toSend?.process?.price) ?? '')
    // The delivery day is cut to ten characters, which drops a time behind it. The price of a bill
    // in use can only be read.
    return [
      plannedRow('deliveryDate', '计划交期', bill ? bill.deliveryDate?.slice(0, 10) : DateUtils.currentDate()),
      this.isUsed ? readRow('price', '加工价', price) : inputRow('price', '加工价', price, {keyboardType: 'numeric'}),
      inputRow('remark', '备注', bill?.remark),
      // Whoever edits it while the factory signs is told by this row.
      readRow('signature', '加工厂签名', this.isSigned ? '已签名，修改后要重新签名' : '未签名', {
        hidden: !this.isSigned,
      }),
    ]
  }
  updateItemPropsForKey(key: Key, fields: RowChange) {
    // False means that no price text is being changed, and then isPriceTyped stays as it is.
    const price = key === 'price' && typeof fields.value === 'string' && toCents(fields.value)
    // Emptying the field counts as not typed, so the next choice of a processor may fill in a
    // price again.
    if (price !== false) this.isPriceTyped = price !== ''
    // Rounded text goes into value and paramValue alike, so "2.341" is shown and kept as "2.34".
    // Other changes pass through untouched.
    super.updateItemPropsForKey(key, price ? {...fields, value: price, paramValue: price} : fields)
  }

  /**
   * Starts without numbers, since the first item has already been offered what is available. The
   * open cells still say what can be filled in.
   */
  addOutSourceItem() {
    const quantities = new Quantities()
    quantities.fill(this.toSend?.simpleProductInfo, undefined, {open: this.toSend?.processSummary})
    this.outsourceItems.push({key: ++this.lastKey, quantities})
  }
  removeOutSourceItem({key}: OutSourceItem) {
    this.outsourceItems = this.outsourceItems.filter(item => item.key !== key)
  }
  /**
   * Looked up by key, so an item that was removed while the picker was open matches none and
   * nothing happens.
   */
  private setProcessor({key}: OutSourceItem, processVuzavad: OutSourceItem['processVuzavad']) {
    for (const item of this.outsourceItems) if (item.key === key) item.processVuzavad = processVuzavad
  }
  /** The price is that which was last agreed with the first of them, unless somebody has typed one. */
  async chooseProcessor(
    item: OutSourceItem,
    {id, name, processorTypeId}: {id: Id; name: string; processorTypeId: number},
  ) {
    // Set before the request, so the choice shows at once and can be compared with when the answer
    // arrives.
    this.setProcessor(item, {vuzavadId: id, vuzavadName: name, processorTypeId})
    // The items share one price, so the further ones don't ask for theirs.
    if (item.key !== this.outsourceItems[0]?.key) return
    const {data} = await this.produceApi.getProcessLastOutPrice({
      processId: this.work.processId,
      matProductId: this.toSend?.simpleProductInfo?.matProductId,
      processingVuzavadId: id,
    })
    // Somebody else may have been chosen meanwhile.
    if (!data || this.isPriceTyped || this.outsourceItems[0]?.processVuzavad?.vuzavadId !== id) return
    // An answer without a value empties the price.
    this.takePrice(String(data.val ?? ''))
  }
  /** As it was agreed, to the last digit; only what is typed is rounded. */
  private takePrice(price: string) {
    // Goes past the override above, which would round the price and mark it as typed. So the next
    // choice can still replace it.
    super.updateItemPropsForKey('price', {value: price, paramValue: price})
  }

  /**
   * Shown on the save button, and content refuses a total of 0.
   */
  get totalNum() {
    return sum(this.outsourceItems.map(({quantities}) => quantities.total))
  }

  /** What goes out though nobody is known to have it: mostly a slip of the finger. */
  get tooMuch(): Doubt {
    // Items are added up by cell before they are compared, since each may be fine and their sum
    // too much. With 10 available and 2 flawed, 8 and 4 raise no doubt, while 8 and 5 do.
    const quantities = this.outsourceItems.map(item => item.quantities)
    const keys = new Set(quantities.flatMap(({cells}) => [...cells.keys()]))
    const flawed = byCell(this.toSend?.processSummary, 'flawedNum')
    const cells = [...keys]
      .map((key): [string, number] => [key, sum(quantities.map(({cells}) => cells.get(key)))])
      .filter(([key, num]) => num > numberUtil.plus(this.available.get(key), flawed.get(key)))
    // The first item can name the cells of all, because they are filled from the same product.
    const nameOf = (key: string) => quantities[0]?.nameOf(key) ?? ''
    return {what: '比可外发的多', where: tooMany({cells, awaited: this.available, nameOf})}
  }

  /**
   * By place, so that setEntered can find the items again. A missing processor becomes null, which
   * unlike undefined survives JSON, and is turned back there.
   */
  protected get entered(): Record<string, unknown> {
    const entries = this.outsourceItems.map(({processVuzavad = null, quantities}, place) => [
      place,
      {processVuzavad, cells: quantities.entered},
    ])
    return Object.fromEntries(entries)
  }
  protected setEntered(entered: EnteredItems) {
    // An item with no entry at its place loses its processor and gets empty cells.
    for (const [place, item] of this.outsourceItems.entries()) {
      const {processVuzavad, cells = {}} = entered[place] ?? {}
      item.processVuzavad = processVuzavad ?? undefined
      item.quantities.enter(cells)
    }
  }
  protected said(entered: EnteredItems) {
    return Object.values(entered).map(({processVuzavad, cells}) => {
      // The first item's quantities put the cells of each entry into words, as the product is the
      // same for all.
      const [grid] = this.outsourceItems[0]?.quantities.said(cells) ?? []
      return {says: {'加工厂/工人': processVuzavad?.vuzavadName, ...grid?.says}}
    })
  }

  /**
   * Works out what is written and throws a message for the user if a processor or the quantities
   * are missing. A single empty item without a processor is told about the processor first.
   */
  protected content(time: string) {
    const {price = '', signature: _shown, ...params} = this.params
    // Among several items an empty one needs no processor. A single one needs it in any case.
    const isMeant = ({quantities}: OutSourceItem) => this.outsourceItems.length === 1 || quantities.total > 0
    if (this.outsourceItems.filter(isMeant).some(({processVuzavad}) => !processVuzavad))
      throw new Error('请选择加工厂/工人')
    if (!this.totalNum) throw new Error('请输入外发数量')
    const mainBean = {...this.work, billTime: time, ...params, price: price || '0'}
    const entries = this.outsourceItems.map(({processVuzavad, quantities}) => ({
      processVuzavadId: processVuzavad?.vuzavadId,
      processorTypeId: processVuzavad?.processorTypeId,
      details: this.linesOf(quantities, price),
    }))
    // A changed bill has one item, so its processor goes into the bill itself and its lines stand
    // beside it. The default keeps this working for an empty list.
    const [{details, ...processor} = {details: []}] = entries
    const seen = this.toSend?.seen
    // A new bill sends a list with an entry for each item, each with its own lines; a changed one
    // sends its lines directly.
    return this.isNew
      ? {mainBean: {...mainBean, seen}, details: entries}
      : {mainBean: {...mainBean, ...processor, seen}, details}
  }
  /**
   * A cell that the bill had keeps its line id, and a newly filled one has none. The row of the
   * plan is found by the same cell key.
   */
  private linesOf(quantities: Quantities, price: string) {
    const rowIds = byCell(this.toSend?.processSummary, 'producePlanProductId')
    return quantities
      .toLines()
      .map(({key, num}) => ({id: this.lineIds.get(key), producePlanProductId: rowIds.get(key), num, price}))
  }
  protected request(content: object, hashKey: string) {
    return withKey(content, hashKey)
  }
  /**
   * The two calls take the two shapes that content makes, so both have to choose by isNew.
   */
  protected write(request: {jsonParam: object}) {
    return this.isNew ? this.processApi.batchUpdateOutBill(request) : this.processApi.updateOutBill(request)
  }
}

/**
 * The keys are the places of the items as text: "0" is the first.
 */
type EnteredItems = Record<string, {processVuzavad: any; cells: Record<string, string>}>

/**
 * Gives a saved bill's processor the shape that the picker's choice has in an item. The name is
 * empty where the bill brings no caption.
 */
const processorOf = ({processVuzavadId, processorTypeId, qzCaption}: OutBill) => ({
  vuzavadId: processVuzavadId,
  vuzavadName: qzCaption?.processVuzavadId ?? '',
  processorTypeId,
})
