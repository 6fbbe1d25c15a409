import {dateRow} from '@/component/forms/form-store'
import {notNegative} from '@/component/forms/validated-input/checks'
import {type BillLine, BillStore} from '@/component/screens/bill-screen'
import type {SaveRequest} from '@/component/screens/edit-screen'
import {FinApi, ProductApi} from '@/core/api'
import {DateUtils} from '@/core/date'
import {DocSvc} from '@/core/doc/docSvc'
import {store} from '@/core/store'
import {plainNumber} from '@/core/typedNumber'

const startDate = 'salaryRerunStartDate'

/** `isLost`: the style no longer has this process, but plans do. */
type Line = BillLine & {name: string; price: string; isLost?: boolean}
type Prices = {
  id?: number
  details?: {processId: number; price: number}[]
  lost?: {processId: number; processName: string}[]
}
type Opened = {mainBean?: object; details: Line[]; pricesId?: number}

/** What each process of a style pays for a good piece. A save replaces the whole set. */
@store
export class MatProcessPriceEditStore extends BillStore<typeof startDate, Line> {
  protected hasDefaults = true
  protected isFinal = true
  protected hasKeyInHeader = false
  /** All prices may be taken away. */
  protected noLines = ''
  /** A slip must not take a price away. */
  protected numbers = {price: {title: '价格', check: notNegative}}
  matId?: unknown
  /** The prices that there are already: the new ones then count from some day on, and replace only these. */
  private oldPrices?: number
  /** As they were read, line by line. */
  private before: string[] = []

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
    const {id, details: priced = [], lost = []}: Prices = prices.data ?? {}
    const priceOf = new Map(priced.map(({processId, price}) => [String(processId), price]))
    const own = (style.data?.processes ?? []).map(({processId, qzCaption}: any) => [processId, qzCaption?.processId])
    // Work on these goes on in plans that were made before.
    const gone = lost.map(({processId, processName}) => [processId, `${processName}（款式已去掉）`])
    const details = [...own, ...gone].map(([id, name]) => ({
      ...{id, name, price: String(priceOf.get(String(id)) ?? '')},
      isLost: lost.some(({processId}) => processId === id),
    }))
    return {...style, data: {mainBean: style.data?.product, details, pricesId: id}}
  }
  protected show(data?: Opened) {
    this.oldPrices = data?.pricesId
    super.show(data)
    this.before = this.lines.map(({price}) => price)
  }
  protected get basis() {
    return [this.oldPrices ?? 0]
  }
  /** What was typed stays; the others are those that somebody else has just set. */
  protected async renew() {
    const {data} = await this.read()
    this.takeNews(data)
    return '刚刚有人修改了这个款式的工价，您填写的还在，请核对后再保存'
  }
  private takeNews({details, pricesId}: Opened) {
    const typed = new Map(this.lines.flatMap(({id, price}, i) => (price === this.before[i] ? [] : [[id, price]])))
    this.oldPrices = pricesId
    this.lines = details.map(line => ({...line, price: typed.get(line.id) ?? line.price}))
    this.before = details.map(({price}) => price)
    this.updateItemPropsForKey(startDate, {hidden: !this.isModify, isRequired: this.isModify})
  }
  protected rows() {
    return [
      dateRow(startDate, '开始时间', '', {
        hidden: !this.isModify,
        isRequired: this.isModify,
        missing: '请选择开始按新工价计价的时间',
        placeholder: '请选择',
      }),
    ]
  }
  protected nameOf({name}: Line) {
    return name
  }
  protected lineToSend({id: processId, price, isLost}: Line) {
    if (Number(price) > 0) return {processId, price}
    // Only who names it takes its price away.
    return isLost ? {processId, price: '0'} : undefined
  }
  protected content(time: string): any {
    const {mainBean, details} = super.content(time)
    return {matProductId: this.matId, seen: this.oldPrices ?? 0, ...mainBean, details}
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
    return {
      title: '修改工价提醒',
      message:
        this.isModify && startDay && !this.hasSlip ? `修改工价后将影响计件工资\n${from}起的工作按新工价计算` : '',
      confirmTitle: '确认修改',
    }
  }
}
