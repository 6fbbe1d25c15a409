import {permissionMap} from '@/core/permissionMap'
import type {MatType} from '../../fixed/goods'
import * as kinds from '../../kinds'
import type {Right} from '../../request/operation'
import type {Kind} from '../../store/kind'
import type {Sent} from '../../store/sent'

const {stock} = permissionMap.homePage
const {basic, order} = permissionMap.workbench

const takersOf = (matType: MatType) =>
  new Set(Object.values<Kind>(kinds).flatMap(({moves, takenBy = []}) => (moves?.[matType] ? takenBy : [])))

/** Who may see how much there is: whoever looks after the goods, takes them out or sells them. */
export const readers = {
  fabric: [stock.fabric, basic.fabric, ...takersOf(1)],
  accessories: [stock.accessories, basic.accessories, ...takersOf(2)],
  garments: [stock.clothing, basic.matCode, order.productPurIn, order.saleOrder, ...takersOf(3)],
} satisfies Record<string, Right[]>

/** Of which quality the app asks for: "0", "10", "11"; or for defective garments above a number. */
export function qualityOf(sent: Sent): number {
  if (sent.has('defectNumGt')) return 2
  return {'10': 2, '11': 3}[sent.text('numType')] ?? 1
}
