import type {Cells} from '@/component/quantities/quantity-grid'
import {numberUtil} from '@/core/numberUtil'

type Received = {
  /** By cell, all qualities together. */
  cells: Iterable<[string, number | string]>
  awaited: Cells
  /** What the bill itself had before, where one is changed. */
  own?: Cells
  nameOf: (key: string) => string
}

/** What comes though nobody is known to have it: mostly a slip of the finger. Nothing where all is as it should be. */
export const tooMany = ({cells, awaited, own, nameOf}: Received): string[] =>
  [...cells].flatMap(([key, num]) => {
    const more = numberUtil.minus(num, numberUtil.plus(awaited.get(key), own?.get(key)))
    return more > 0 ? [`${nameOf(key)} 多${more}件`] : []
  })

/** Asked before it is booked all the same. */
export const tooManyQuestion = (names: string[], word = '接收') =>
  names.length ? `比待入的多：\n${names.join('\n')}\n确认${word}吗？` : ''
