import type {Id} from '@/component/forms/form-store'
import {cellKey} from '@/core/cell'
import {numberUtil} from '@/core/numberUtil'
import {textOf} from '@/core/textOf'

/** What clients have ordered of one style, to be made by a plan. */
export type OrderInfo = {
  productId: Id
  /** Where all of it is one client's. */
  clientId?: Id
  clientName?: string
  /** Each has the id of the client's order. */
  skus: {colorId: Id; spec: Id; num?: string; id?: Id}[]
}

/** Those that say how many of what. */
export const orderedLines = (order?: OrderInfo) =>
  (order?.skus ?? []).flatMap(({id, num, ...sku}) => (id && num ? [{...sku, id, num}] : []))

/** Several orders may be for one colour and size. */
export function orderedCells(order?: OrderInfo) {
  const cells = new Map<string, string>()
  for (const {colorId, spec, num} of orderedLines(order)) {
    const key = cellKey(colorId, spec)
    cells.set(key, String(numberUtil.plus(cells.get(key) ?? 0, num)))
  }
  return cells
}

/** What a client waits for, as its style's list has it. */
export type WaitingOrder = {orderDemandId: Id; spec1Id: Id; spec2Id: Id}

const skuOf = ({id, colorId, spec}: OrderInfo['skus'][number]) => [id, colorId, spec].map(String)

/**
 * What of it still waits: somebody else may have planned some of the orders, or said that another colour is meant. Nothing
 * where all is as it was.
 */
export function changedOrder(order: OrderInfo, waiting: readonly WaitingOrder[]): OrderInfo | undefined {
  const lines = new Map(waiting.map(line => [String(line.orderDemandId), line]))
  const skus = order.skus.flatMap(({id, num}) => {
    const line = lines.get(String(id))
    return line ? [{id, num, colorId: line.spec1Id, spec: line.spec2Id}] : []
  })
  return textOf(skus.map(skuOf)) === textOf(order.skus.map(skuOf)) ? undefined : {...order, skus}
}
