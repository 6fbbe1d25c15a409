import {newsOfLines, plannedRow, toldNews} from '@/component/forms/form-store'
import {notNegative} from '@/component/forms/validated-input/checks'
import {longDay} from '@/component/lists/date-filter-sheet/period'
import {type BillLine, BillStore} from '@/component/screens/bill-screen'
import type {SaveRequest} from '@/component/screens/edit-screen'
import {FinApi, ProductApi} from '@/core/api'
import {DateUtils} from '@/core/date'
import {DocSvc} from '@/core/doc/docSvc'
import {yuan} from '@/core/numberUtil'
import {store} from '@/core/store'
import {plainNumber} from '@/core/typedNumber'

const startDate = 'salaryRerunStartDate'
const nothing = '空'

/**
 * `later` is what it is to pay some day; `isPriced` also where it pays nothing today, but did or will; `isTyped` also where
 * the same figure was typed again. `saved` says what it pays by what was read.
 */
export type PriceLine = BillLine & {
  name: string
  later: string
  price: string
  saved: string
  isPriced: boolean
  isTyped?: boolean
}
type Prices = {
  id?: number
  details?: {processId: number; price: number; laterPrice?: number; laterDate?: string}[]
  lost?: {processId: number; processName: string}[]
}
type Opened = {mainBean?: object; details: PriceLine[]; pricesId?: number}

/** From which day on another price holds. */
export const laterPrice = ({laterPrice, laterDate}: {laterPrice?: number; laterDate?: string}) =>
  laterDate ? `${longDay(laterDate)}起 ${yuan(laterPrice)}` : ''

/** What each process of a style pays for a good piece. A save changes only those that were typed. */
@store
export class MatProcessPriceEditStore extends BillStore<typeof startDate, PriceLine> {
  protected hasDefaults = true
  protected isFinal = true
  protected hasKeyInHeader = false
  protected noLines = '请输入工价'
  /** A slip must not take a price away. */
  protected numbers = {price: {title: '价格', check: notNegative}}
  matId?: unknown
  /** The prices that there are already: the new ones then count from some day on. */
  private oldPrices?: number
  constructor(
    private productApi: ProductApi,
    private finSvc: FinApi,
    private docSvc: DocSvc,
  ) {
    super()
  }
  setStyle(matId: unknown) {
    this.matId = matId
  }
  get product() {
    const {code, name} = this.record ?? {}
    return {code, name, imageUrls: this.docSvc.picturesIn(this.record, 'imgIds')}
  }
  get isModify() {
    return this.oldPrices !== undefined
  }
  get canSave() {
    return this.lines.length > 0
  }
  get startDay(): string {
    return this.itemPropsForKey(startDate, 'value') ?? ''
  }

  protected async read() {
    const {matId} = this
    const [style, prices] = await Promise.all([
      this.productApi.productDetail({id: matId, wrapper: true}),
      this.finSvc.matProcessPriceDetail({matProductId: matId, wrapper: true}),
    ])
    const {id, details = [], lost = []}: Prices = prices.data ?? {}
    const priced = new Map(details.map(line => [String(line.processId), line]))
    const own = (style.data?.processes ?? []).map(({processId, qzCaption}: any) => [processId, qzCaption?.processId])
    // Work on these goes on in plans that were made before.
    const gone = lost.map(({processId, processName}) => [processId, `${processName}（款式已去掉）`])
    const lines = [...own, ...gone].map(([id, name]) => {
      const {price: today, ...others} = priced.get(String(id)) ?? {}
      const [price, later] = [String(today || ''), laterPrice(others)]
      const saved = [price || nothing, later].filter(Boolean).join('，')
      return {id, name, later, price, saved, isPriced: priced.has(String(id))}
    })
    return {...style, data: {mainBean: style.data?.product, details: lines, pricesId: id}}
  }
  protected show(data?: Opened) {
    this.oldPrices = data?.pricesId
    super.show(data)
  }
  protected get basis() {
    return [this.oldPrices ?? 0]
  }
  /** What was typed stays; the others are those that somebody else has just set. */
  protected async renew() {
    const {data} = await this.read()
    const what = '刚刚有人修改了这个款式的工价'
    // Also those of days gone by are people's pay, which no line shows.
    return toldNews(what, this.takeNews(data)) ?? `${what}，您填写的还在，请核对后再保存`
  }
  private takeNews({details, pricesId}: Opened) {
    const mine = new Map(this.lines.map(line => [line.id, line]))
    const [before, theirs] = [this.lines, details].map(lines => this.said(lines))
    const own = this.said(this.lines.map(line => (line.isTyped ? {...line, saved: line.price} : line)))
    const news = newsOfLines(before, theirs, own)
    this.oldPrices = pricesId
    this.lines = details.map(line => {
      const {isTyped, price = ''} = mine.get(line.id) ?? {}
      return isTyped ? {...line, price, isTyped} : line
    })
    this.updateItemPropsForKey(startDate, {hidden: !this.isModify, isRequired: this.isModify})
    return news
  }
  protected rows() {
    return [
      plannedRow(startDate, '开始时间', '', {
        hidden: !this.isModify,
        isRequired: this.isModify,
        missing: '请选择开始按新工价计价的时间',
        placeholder: '请选择',
      }),
    ]
  }
  protected nameOf({name}: PriceLine) {
    return name
  }
  protected said(lines: PriceLine[]) {
    return lines.map(of => ({of, name: of.name, says: {'': of.saved}}))
  }
  changeLine(place: number, fields: Partial<PriceLine>) {
    super.changeLine(place, {...fields, isTyped: true})
  }
  changeAll(fields: Partial<PriceLine>) {
    super.changeAll({...fields, isTyped: true})
  }
  /** Those that nobody has touched stay as they are; an emptied one is worth nothing from then on. */
  protected lineToSend({id: processId, price, isPriced, isTyped}: PriceLine) {
    if (!isTyped) return undefined
    if (Number(price) > 0) return {processId, price}
    return isPriced ? {processId, price: '0'} : undefined
  }
  protected content(time: string): any {
    const {mainBean, details} = super.content(time)
    return {matProductId: this.matId, seen: this.oldPrices ?? 0, onlyTyped: true, ...mainBean, details}
  }
  protected write(request: SaveRequest) {
    return this.finSvc.updateMatProcessPrice(request)
  }
  private get hasSlip() {
    return this.lines.some(({price}) => price && notNegative(plainNumber(price) ?? price)?.errorMsg)
  }
  /** What a change does, before it is done. Of a slip the save itself tells. */
  get question() {
    const {startDay} = this
    const from = DateUtils.formatDateTimeToCustom(startDay, 'YYYY年M月D日')
    const changed = this.lines.flatMap(({name, price, isTyped}) =>
      isTyped ? `${name} ${yuan(plainNumber(price) || 0)}` : [],
    )
    return {
      title: '修改工价提醒',
      message:
        this.isModify && startDay && changed.length && !this.hasSlip
          ? `修改工价后将影响计件工资\n${from}起的工作按新工价计算：\n${changed.join('\n')}`
          : '',
      confirmTitle: '确认修改',
    }
  }
}
