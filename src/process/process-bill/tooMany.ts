import type {Cells} from '@/component/quantities/quantity-grid'
import type {Doubt} from '@/core/doubts'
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

/** Asked about before it is booked all the same. */
export const moreThanAwaited = (where: string[]): Doubt => ({what: '比待入的多', where})
