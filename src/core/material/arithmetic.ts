import {type Numeric, numberUtil} from '@/core/numberUtil'

const {accDiv, accMul, ceilToFixed, isNumber, plus, toFixed} = numberUtil

/** The number that was typed or stored. Nothing, and what is no number, is none. */
export const figure = (value: unknown): number | undefined => (isNumber(value) ? Number(value) : undefined)

/** 3.5 (%) is 0.035, and back, digit by digit. */
export const fractionOf = (percent: Numeric): number => accMul(figure(percent) ?? 0, 0.01)
export const percentOf = (fraction: Numeric): number => accMul(figure(fraction) ?? 0, 100)

/** A line of a bill of materials. Both are as they are stored: losses and the shares of yarns are fractions. */
export type Usage = {dosage?: Numeric; attrition?: Numeric}

/** Garments that use a material alike. `grams` is what one of them weighs, for those made of yarn. */
export type Garments = {pieces: Numeric; grams?: Numeric}

/** The line's own loss, and the overall one only where it has none: new lines copy that one, so both would count it twice. */
export const lossOf = ({attrition}: Usage, overall?: Numeric): number => figure(attrition) ?? figure(overall) ?? 0

/** What is cut or knitted into the garments, without loss, in the stock unit. A yarn's usage is its share of their weight. */
export function usedBy({dosage}: Usage, garments: Garments[]): number {
  const one = figure(dosage) ?? 0
  const all = garments.map(({pieces, grams}) =>
    accMul(pieces, grams === undefined ? one : accMul(one, accMul(grams, 0.001))),
  )
  return all.reduce(plus, 0)
}

/** What has to be there to make the garments: with loss, in the stock unit. */
export const neededFor = (usage: Usage, garments: Garments[], overallLoss?: Numeric): number =>
  toFixed(accMul(usedBy(usage, garments), plus(1, lossOf(usage, overallLoss))), 4)

/** What that much material costs. Prices are per purchase unit, quantities in the stock unit. */
export const costOf = (quantity: Numeric, price: Numeric, rate: Numeric): number =>
  toFixed(accDiv(accMul(quantity, price), rate), 2)

/** How many purchase units bring what is lacking: to the next hundredth, or whole ones. */
export const stillToBuy = (lacking: Numeric, perUnit: Numeric, isWhole = false): number =>
  Math.max(ceilToFixed(accDiv(lacking, perUnit), isWhole ? 0 : 2), 0)

/** How much of a roll is cloth, in percent. Nobody means 0. */
export const airGapOf = (typed: unknown): number => figure(typed) || 100

/** The exact sum of yarns' shares in percent: a garment's must come to 100. */
export const sumOfShares = (shares: Numeric[]): number => shares.reduce<number>(plus, 0)

/** As a line shows it: nothing for 0. */
export function subtotalText(price: Numeric, num: Numeric): string {
  const product = accMul(price, num)
  if (Number.isNaN(product)) return '0'
  return product ? String(toFixed(product, 2)) : ''
}
