import {permissionMap} from '@/core/permissionMap'
import type {Right} from '../../request/operation'
import type {Sent} from '../../store/sent'

const {stock, produce} = permissionMap.homePage
const {basic, fabrics, accessorieser, inv, order, deliver} = permissionMap.workbench
/** Whoever buys, issues, moves or counts material. */
const movers = [inv.moveout, inv.invAdjust, inv.invInOut, order.pickingout, produce.take, produce.back]

/** Who may see how much there is. */
export const readers = {
  fabric: [stock.fabric, basic.fabric, fabrics, ...movers],
  accessories: [stock.accessories, basic.accessories, accessorieser, ...movers],
  /** Whoever looks after garments, moves or sells them. */
  garments: [
    stock.clothing,
    basic.matCode,
    inv.moveout,
    inv.invAdjust,
    inv.invInOut,
    inv.repair,
    order.productPurIn,
    order.saleOrder,
    deliver.deliver,
  ],
} satisfies Record<string, Right[]>

/** Of which quality the app asks for: "0", "10", "11"; or for defective garments above a number. */
export function qualityOf(sent: Sent): number {
  if (sent.has('defectNumGt')) return 2
  return {'10': 2, '11': 3}[sent.text('numType')] ?? 1
}
