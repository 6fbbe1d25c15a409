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

type Line = BillLine & {name: string; price: string}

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
    this.setOldPrices(prices.data?.id)
    const priceOf = new Map<string, unknown>(
      (prices.data?.details ?? []).map(({processId, price}: any) => [String(processId), price]),
    )
    const details = (style.data?.processes ?? []).map(({processId, qzCaption}: any) => ({
      id: processId,
      name: qzCaption?.processId,
      price: String(priceOf.get(String(processId)) ?? ''),
    }))
    return {...style, data: {mainBean: style.data?.product, details}}
  }
  private setOldPrices(id?: number) {
    this.oldPrices = id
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
  protected lineToSend({id: processId, price}: Line) {
    return Number(price) > 0 ? {processId, price} : undefined
  }
  protected content(time: string): any {
    const {mainBean, details} = super.content(time)
    return {matProductId: this.matId, seen: this.oldPrices, ...mainBean, details}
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
