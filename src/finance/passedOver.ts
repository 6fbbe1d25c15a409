import {numberUtil, yuan} from '@/core/numberUtil'

type Amount = {title: string; money: number | string; favor?: number | string}

/** What is paid and given up together: either alone may be less than is owed. */
export const amountNamed = ({title, money, favor}: Amount) =>
  `${title}${yuan(money)}${Number(favor) ? `、优惠${yuan(favor)}` : ''}`

/** Asked where that is more than is owed in all: returns, or what was paid ahead, were passed over. */
export function passedOver(amount: Amount, owed: number) {
  const {money, favor = 0} = amount
  if (Number(money) <= 0 || numberUtil.plus(money, favor) <= owed) return ''
  return `${amountNamed(amount)}，总共只有${yuan(owed)}未结：还有预付款或应退的款项没有抵扣。确认结算吗？`
}
