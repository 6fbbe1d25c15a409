import type {Cells, Quantities, SkuRow} from '@/component/quantities/quantity-grid'
import {cellKey} from '@/core/cell'
import {type Doubt, isOtherPrice} from '@/core/doubts'
import {yuan} from '@/core/numberUtil'
import {sum} from '@/core/sum'

/** What a piece of a colour and size pays, by the oldest bill that still has some open; and how many are open at each price. */
export type Agreed = SkuRow & {price?: number; prices?: {price?: number; num: number}[]}

/** Of what comes back, in any quality, what still has a price of its own; where nothing has, all there is. */
export function agreedFor(rows: readonly Agreed[] = [], filled: ReadonlyMap<string, number | string>) {
  const isFilled = ({spec1Id, spec2Id}: Agreed) => Number(filled.get(cellKey(spec1Id, spec2Id))) > 0
  const isOpen = ({prices}: Agreed) => !!prices?.length
  return [rows.filter(row => isFilled(row) && isOpen(row)), rows.filter(isOpen)].find(found => found.length) ?? rows
}

/** ¥64 for ¥6.40, whichever of those that are open he comes with. */
export function otherPrice(price: string | undefined, agreed: readonly Agreed[]): Doubt {
  const known = agreed.flatMap(({price, prices = []}) => [price, ...prices.map(open => open.price)])
  const isOther = !!known[0] && known.every(before => isOtherPrice(price, before))
  return {
    what: '单价和外发时约定的相差很多',
    where: isOther ? [`${yuan(price)}（约定 ${yuan(known[0])}）`] : [],
  }
}

type Back = {cells: Cells; nameOf: (key: string) => string}

/** More of them come back at a price than were given at it, and others are open at another one: a bill has one price. */
export function otherPrices(price: string | undefined, agreed: readonly Agreed[], {cells, nameOf}: Back): Doubt {
  const isHis = (open: {price?: number}) => open.price === Number(price)
  // Where he gets another price than was agreed for any of them, that is meant.
  const isKnown = agreed.some(({prices}) => prices?.some(isHis))
  const where = agreed.flatMap(({spec1Id, spec2Id, prices = []}) => {
    const key = cellKey(spec1Id, spec2Id)
    const rest = Number(cells.get(key) ?? 0) - sum(prices.filter(isHis).map(({num}) => num))
    const other = prices.find(open => !isHis(open))
    return isKnown && rest > 0 && other ? [`${nameOf(key)} ${rest}件（约定 ${yuan(other.price)}）`] : []
  })
  return {what: '外发时约定的单价不同，请按单价分开接收', where}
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
