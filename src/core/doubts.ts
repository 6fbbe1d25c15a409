import {numberUtil} from '@/core/numberUtil'

/** What is mostly a slip of the finger: what is odd about it, and where. */
export type Doubt = {what: string; where: readonly string[]}

/** Half as much again as there should be: no rounding, and no few pieces to spare. */
export const isFarMore = (num: number | string, expected: number | string = 0) =>
  Number(num) > 0 && Number(num) >= numberUtil.accMul(expected, 1.5)

/** ¥72 for ¥7.20. */
export const isOtherPrice = (price: number | string = 0, agreed: number | string = 0) =>
  !!Number(price) && !!Number(agreed) && (isFarMore(price, agreed) || isFarMore(agreed, price))

/** The rest is counted: a question must fit its dialog. */
const mostNamed = 6

/** One question before a save that names all that is odd. Where nothing is, it asks nothing. */
export function questionAbout(doubts: readonly Doubt[], question: string) {
  const named = doubts
    .filter(({where}) => where.length)
    .map(({what, where}) => {
      const more = where.length > mostNamed ? [`…等${where.length}条`] : []
      return [`${what}：`, ...where.slice(0, mostNamed), ...more].join('\n')
    })
  return named.length ? [...named, question].join('\n') : ''
}
