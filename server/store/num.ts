import {yuan} from '@/core/numberUtil'
import {Refusal} from './refusal'

/** No single number may be larger, so that no sum of them passes 2^53. */
const most = 1e13

/** Decimals are stored as whole numbers: a quantity of 12.5 is 125000. On the wire they are plain numbers. */
export function toInt(value: unknown, digits: number, title = ''): number {
  const [, sign, whole = '', fraction = ''] = /^\s*([+-]?)(\d{1,15})(?:\.(\d*?)0*)?\s*$/.exec(String(value)) ?? []
  if (!whole) throw new Refusal(`${title}不是有效的数字：${short(value)}`)
  if (fraction.length > digits)
    throw new Refusal(digits ? `${title}最多${digits}位小数：${short(value)}` : `${title}应为整数：${short(value)}`)
  const int = Number(whole + fraction.padEnd(digits, '0'))
  if (int > most) throw new Refusal(`${title}数值过大：${short(value)}`)
  return sign === '-' ? 0 - int : int
}

export const fromInt = (int: number, digits: number) => int / 10 ** digits

/** Cents as every sentence tells them: 1954050 is ¥19,540.50. */
export const inYuan = (cents: number) => yuan(fromInt(cents, 2))

export const short = (value: unknown) => String(value).slice(0, 30)

/** a × b with `drop` digits fewer, half away from zero. BigInt, because quantity × price passes 2^53. */
export function times(a: number, b: number, drop: number): number {
  const product = BigInt(a) * BigInt(b)
  const unit = 10n ** BigInt(drop)
  const size = ((product < 0n ? -product : product) * 2n + unit) / (2n * unit)
  const result = Number(product < 0n ? -size : size)
  if (Math.abs(result) > most) throw new Refusal('金额过大')
  return result
}

/** Quantity × price in cents. */
export const amountOf = (qty: number, price: number | null) => times(qty, price ?? 0, 6)

/** Exact, or refused: a sum past 2^53 would silently lose its last digits. */
export function sum(numbers: Iterable<number>): number {
  let total = 0
  for (const number of numbers) total += number
  if (!Number.isSafeInteger(total)) throw new Refusal('合计数值过大')
  return total
}
