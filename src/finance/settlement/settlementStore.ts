import {inputRow, readRow} from '@/component/forms/form-store'
import {type BillLine, BillStore} from '@/component/screens/bill-screen'
import {numberUtil} from '@/core/numberUtil'
import type {ApiResult} from '@/core/request/client'
import {sum} from '@/core/sum'
import {plainNumber} from '@/core/typedNumber'
import {accountRow} from '../accounts/accountRow'

const {minus} = numberUtil

/** A bill that is to be settled, as its list has it; the last two are entered here. */
export type Settled = BillLine & {
  ver?: number
  traderId?: number
  settlementMoney?: number
  paidMoney?: number
  restMoney?: number
  input_money: number | string
  favorMoney: number | string
}

export type SettlementKey = 'trader' | 'payee' | 'acctId' | 'remark'

/** What was given up of a bill before: without it what was paid and what is open wouldn't add up. */
export const givenUp = ({settlementMoney, paidMoney, restMoney}: Partial<Settled>) =>
  minus(minus(settlementMoney, paidMoney), restMoney)

function amountOf(typed: number | string = '') {
  const number = typed === '' ? 0 : plainNumber(String(typed))
  if (number === undefined) throw new Error('输入不合法!')
  return Number(number)
}

/** Chosen bills of one trader, settled in one payment: how much of each now, and what is taken off. */
export abstract class SettlementStore extends BillStore<SettlementKey, Settled> {
  protected readonly isFinal = true
  protected readonly noLines = '请选择需要结算的单据!'
  /** Discounts are being entered, and can still be taken back. */
  discounts = false
  private discountsBefore = new Map<unknown, Settled['favorMoney']>()

  /** The trader's bills as they are now. */
  protected abstract readBills(query: object): Promise<ApiResult>

  protected lineOf(bill: Settled): Settled {
    return {...bill, input_money: bill.restMoney || 0, favorMoney: '0'}
  }
  protected rows() {
    return [
      readRow<SettlementKey>('trader', '收款方', this.lines[0]?.qzCaption?.traderId),
      {...accountRow(), missing: '请选择结算账户'},
      inputRow<SettlementKey>('remark', '备注', '', {group: 'remark', placeholder: '请输入备注'}),
    ]
  }

  /** Of a return nothing is taken off. */
  mayDiscount({restMoney}: Settled) {
    return Number(restMoney) > 0
  }
  beginDiscounts() {
    this.discountsBefore = new Map(this.lines.map(({id, favorMoney}) => [id, favorMoney]))
    this.discounts = true
  }
  dropDiscounts() {
    for (const line of this.lines) line.favorMoney = this.discountsBefore.get(line.id) ?? '0'
    this.discounts = false
  }
  /** One that is too high is taken back at once, while its bill is in sight. */
  checkDiscount(place: number) {
    const line = this.lines[place]
    if (!line || !this.mayDiscount(line) || amountOf(line.favorMoney) < Number(line.restMoney)) return
    Object.assign(line, {favorMoney: '', input_money: line.restMoney})
    throw new Error(`${line.billNo ?? line.orderNo}：优惠金额不能大于等于待收金额`)
  }
  /** What its discount leaves of a bill is what is paid now. Where that is as before, so is what was typed. */
  confirmDiscounts() {
    for (const place of this.lines.keys()) this.checkDiscount(place)
    for (const line of this.lines) {
      const discount = amountOf(line.favorMoney)
      if (discount !== amountOf(this.discountsBefore.get(line.id)))
        line.input_money = minus(line.restMoney || 0, discount)
    }
    this.discounts = false
  }
  get canSave() {
    return !this.discounts
  }

  get payMoney() {
    return this.total('input_money')
  }
  get restMoney() {
    const open = sum(this.lines.map(({restMoney}) => restMoney))
    return minus(minus(open, this.payMoney), this.total('favorMoney'))
  }

  /** That nothing is left to settle comes before what else is missing. */
  protected content(time: string) {
    if (!this.lines.length) throw new Error(this.noLines)
    return super.content(time)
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
    return this.lines.map(({id, restMoney}) => [id, Number(restMoney)])
  }
  /** A bill of which others have left something else to settle begins anew; what was entered for the rest stays. */
  protected async renew() {
    const {lines} = this
    const {data} = await this.readBills({traderId: lines[0]?.traderId, flag: 1, pageSize: 0, wrapper: true})
    const bills = new Map<unknown, Settled>((data?.rows ?? []).map((bill: Settled) => [bill.id, bill]))
    this.setLines(
      lines.flatMap(line => {
        const bill = bills.get(line.id)
        if (!bill || !Number(bill.restMoney)) return []
        return Number(bill.restMoney) === Number(line.restMoney) ? {...line, ver: bill.ver} : this.lineOf(bill)
      }),
    )
    return '别人刚刚动过这些单据，待结金额已更新，请核对后再结算'
  }
}
