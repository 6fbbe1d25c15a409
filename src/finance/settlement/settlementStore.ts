import {type FormItemFields, inputRow, readRow} from '@/component/forms/form-store'
import {BillStore} from '@/component/screens/bill-screen'
import {type Either, FinApi, type RecApi, type RowFrom} from '@/core/api'
import {numberUtil} from '@/core/numberUtil'
import type {ApiResult} from '@/core/request/client'
import {sum} from '@/core/sum'
import {plainNumber} from '@/core/typedNumber'
import {accountRow} from '../accounts/accountRow'
import {passedOver} from '../passedOver'

const {minus} = numberUtil

type Owed = Either<RowFrom<FinApi['fetchPayableList']>, RowFrom<RecApi['fetchRecBillList']>>
/** A bill that is to be settled, as its list has it; the last two are entered here. */
export type Settled = Partial<Omit<Owed, 'favorMoney'>> & {input_money: number | string; favorMoney: number | string}

export type SettlementKey = 'trader' | 'payee' | 'acctId' | 'remark'

/** What was given up of a bill before: without it what was paid and what is open wouldn't add up. */
export const givenUp = ({settlementMoney, paidMoney, restMoney}: Partial<Settled>) =>
  minus(minus(settlementMoney, paidMoney), restMoney)

function amountOf(typed: number | string = '') {
  const number = typed === '' ? 0 : plainNumber(String(typed))
  if (number === undefined) throw new Error('输入不合法!')
  return Number(number)
}

/** What is no number yet, since it is being typed, counts as nothing. */
const numberOf = (typed: number | string = '') => Number(plainNumber(String(typed || 0)) ?? 0)

const openOf = ({restMoney, favorMoney}: Settled) => minus(restMoney || 0, numberOf(favorMoney))

/** Chosen bills of one trader, settled in one payment: how much of each now, and what is taken off. */
export abstract class SettlementStore extends BillStore<SettlementKey, Settled> {
  protected readonly isFinal = true
  protected readonly noLines = '请选择需要结算的单据!'
  /** Discounts are being entered, and can still be taken back. */
  discounts = false
  private linesBefore = new Map<unknown, Pick<Settled, 'favorMoney' | 'input_money'>>()

  constructor(protected finApi: FinApi) {
    super()
  }
  /** The trader's bills as they are now. */
  protected abstract readBills(query: object): Promise<ApiResult>

  protected lineOf(bill: Settled): Settled {
    return {...bill, input_money: bill.restMoney || 0, favorMoney: '0'}
  }
  protected show(data?: {mainBean?: object; details?: unknown[]}) {
    super.show(data)
    this.propose(this.lines.map(({id}) => id))
    this.keepAsSaved()
  }

  /** What was paid ahead, and is used up by this settlement. */
  private get ahead() {
    return Number(this.lines[0]?.aheadMoney ?? 0)
  }
  /** How much of it each bill takes beside what is given up and paid of it: the first one first. */
  private sharesBeside(paidOf: (line: Settled) => number, most = this.ahead) {
    let left = Math.min(this.ahead, most)
    return this.lines.map(line => {
      const [open, paid] = [openOf(line), paidOf(line)]
      // Of a return, or of money that goes back, none is used.
      const share = open > 0 && paid >= 0 ? Math.min(left, Math.max(minus(open, paid), 0)) : 0
      left = minus(left, share)
      return share
    })
  }
  /** What of it is used, bill by bill. */
  get shares() {
    return this.sharesBeside(({input_money}) => numberOf(input_money))
  }
  get usedMoney() {
    return sum(this.shares)
  }
  /** Returns pay for the bills beside them first: nobody gives money back for what was paid ahead. */
  protected get proposed() {
    const open = this.lines.map(openOf)
    const shares = this.sharesBeside(() => 0, Math.max(sum(open), 0))
    return open.map((money, place) => minus(money, shares[place]))
  }
  /** Those bills of which all that is open is paid, as was proposed. */
  private get asProposed() {
    const {proposed} = this
    return this.lines.flatMap(({id, input_money}, place) => (numberOf(input_money) === proposed[place] ? id : []))
  }
  /** For these bills what is open by now is proposed anew. What was typed stays, as far as it is still open. */
  private propose(ids: unknown[]) {
    const {proposed} = this
    for (const [place, line] of this.lines.entries()) {
      const open = openOf(line)
      if (ids.includes(line.id)) line.input_money = proposed[place] ?? 0
      else if (open >= 0 && numberOf(line.input_money) > open) line.input_money = open
    }
  }
  /** What is to go through the account: where it is nothing, as when goods were exchanged, none is asked for. */
  protected abstract get accountMoney(): number
  protected rows(): FormItemFields<SettlementKey>[] {
    return [
      readRow('trader', '收款方', this.lines[0]?.qzCaption?.traderId),
      {...accountRow(), isRequired: !!this.accountMoney, missing: '请选择结算账户'},
      inputRow('remark', '备注', '', {group: 'remark', placeholder: '请输入备注'}),
    ]
  }

  /** Of a return nothing is taken off. */
  mayDiscount({restMoney}: Settled) {
    return Number(restMoney) > 0
  }
  beginDiscounts() {
    this.linesBefore = new Map(
      this.lines.map(({id, favorMoney, input_money}) => [id, {favorMoney, input_money}] as const),
    )
    this.discounts = true
  }
  /** With the amounts that a discount which was too high has changed. */
  dropDiscounts() {
    for (const line of this.lines) Object.assign(line, this.linesBefore.get(line.id))
    this.discounts = false
  }
  /** One that is too high is taken back at once, while its bill is in sight. */
  checkDiscount(place: number) {
    const line = this.lines[place]
    if (!line || !this.mayDiscount(line) || amountOf(line.favorMoney) < Number(line.restMoney)) return
    line.favorMoney = ''
    this.propose([line.id])
    throw new Error(`${line.billNo ?? line.orderNo}：优惠金额不能大于等于待收金额`)
  }
  /** Of a bill that was to be paid in full, what its discount leaves is paid now. A typed amount stays. */
  confirmDiscounts() {
    for (const place of this.lines.keys()) this.checkDiscount(place)
    const discounts = this.lines.map(({favorMoney}) => favorMoney)
    for (const line of this.lines) line.favorMoney = this.linesBefore.get(line.id)?.favorMoney ?? '0'
    const {asProposed} = this
    for (const [place, line] of this.lines.entries()) line.favorMoney = discounts[place] ?? '0'
    this.propose(asProposed)
    this.discounts = false
  }
  get canSave() {
    return !this.discounts
  }
  /** Once others have settled everything nothing is lost. */
  get hasChanged() {
    return this.lines.length > 0 && super.hasChanged
  }

  get payMoney() {
    return this.total('input_money')
  }
  get restMoney() {
    const open = sum(this.lines.map(({restMoney}) => restMoney))
    return minus(minus(minus(open, this.payMoney), this.total('favorMoney')), this.usedMoney)
  }

  /** Whoever settles some bills may have passed over returns, or over what was paid ahead: that is more than is owed in all. */
  async askAbout(title: string) {
    const {payMoney: money} = this
    // Of returns alone none comes in: the save says which sign is meant.
    if (money <= 0 || this.mayBeSaved || !this.lines.some(this.mayDiscount)) return ''
    const {data} = await this.finApi.finTraderAcctList({traderId: this.lines[0]?.traderId})
    const owed = Math.max(-(data?.rows[0]?.balMoney || 0), 0)
    const question = passedOver({title, money, favor: this.total('favorMoney')}, owed)
    if (!question) return ''
    // Where somebody else has just settled these bills nothing was passed over: the save says so.
    const bills = await this.readNow()
    return this.lines.every(({id, ver}) => bills.get(id)?.ver === ver) ? question : ''
  }

  /** That nothing is left to settle comes before what else is missing. */
  protected content(time: string) {
    if (!this.lines.length) throw new Error(this.noLines)
    // The server is told how much of what was paid ahead was shown as used.
    return {...super.content(time), aheadMoney: this.usedMoney}
  }
  /** All are read before anything is sent: a wrong one must not count as nothing paid. */
  protected lineToSend({id, ver, input_money, favorMoney}: Settled) {
    return {relBillId: id, relBillVer: ver, payMoney: amountOf(input_money), favorMoney: amountOf(favorMoney)}
  }
  protected header(_time: string): object {
    const {acctId, remark} = this.params
    return {traderId: this.lines[0]?.traderId, acctId, remark}
  }

  protected get basis() {
    return [this.ahead, this.lines.map(({id, restMoney}) => [id, Number(restMoney)])]
  }
  private async readNow() {
    const traderId = this.lines[0]?.traderId
    const {data} = await this.readBills({traderId, flag: 1, pageSize: 0, wrapper: true})
    return new Map<unknown, Settled>((data?.rows ?? []).map((bill: Settled) => [bill.id, bill]))
  }
  /** A bill of which others have left something else to settle begins anew; what was entered for the rest stays. */
  protected async renew() {
    const {lines, asProposed} = this
    const bills = await this.readNow()
    this.setLines(
      lines.flatMap(line => {
        const bill = bills.get(line.id)
        if (!bill || !Number(bill.restMoney)) return []
        const {ver, aheadMoney} = bill
        return Number(bill.restMoney) === Number(line.restMoney) ? {...line, ver, aheadMoney} : this.lineOf(bill)
      }),
    )
    const isNew = ({id, restMoney}: Settled) =>
      Number(restMoney) !== Number(lines.find(line => line.id === id)?.restMoney)
    this.propose([...asProposed, ...this.lines.filter(isNew).map(({id}) => id)])
    return this.lines.length
      ? '别人刚刚动过这些单据，待结金额已更新，请核对后再结算'
      : '别人刚刚动过这些单据，已没有要结算的'
  }
}
