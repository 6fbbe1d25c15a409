import type {Quantities, SkuRow} from '@/component/quantities/quantity-grid'
import {cellKey} from '@/core/cell'
import {sum} from '@/core/sum'

/** What a piece of a colour and size pays, by the oldest bill that still has some open; and how many are open at each price. */
export type Agreed = SkuRow & {price?: number; prices?: {price?: number; num: number}[]}

/** Of what comes back, in any quality, what still has a price of its own; where nothing has, all there is. */
export function agreedFor(rows: readonly Agreed[] = [], filled: ReadonlyMap<string, number | string>) {
  const isFilled = ({spec1Id, spec2Id}: Agreed) => Number(filled.get(cellKey(spec1Id, spec2Id))) > 0
  const isOpen = ({prices}: Agreed) => !!prices?.length
  return [rows.filter(row => isFilled(row) && isOpen(row)), rows.filter(isOpen)].find(found => found.length) ?? rows
}

/** One line for each price, with the colours and sizes that have it. Nothing where all have the same. */
export function differentPrices(agreed: readonly Agreed[], {colors, sizes}: Pick<Quantities, 'colors' | 'sizes'>) {
  const open = agreed.flatMap(({prices = [], ...cell}) => prices.map(({price, num}) => ({...cell, price, num})))
  const prices = [...new Set(open.map(({price}) => price))]
  if (prices.length < 2) return ''
  const lineOf = (price?: number) => {
    const rows = open.filter(row => row.price === price)
    const cells = rows.map(({spec1Id, spec2Id}) => cellKey(spec1Id, spec2Id))
    const ofColors = colors.flatMap(color => {
      const names = sizes.flatMap(({id, name}) => (cells.includes(cellKey(color.id, id)) ? name : []))
      return names.length ? `${color.name} ${names.join('/')}` : []
    })
    return `${price === undefined ? '未定价' : `¥${price}`}　${ofColors.join('，')}　${sum(rows.map(({num}) => num))}件`
  }
  return prices.map(lineOf).join('\n')
}
