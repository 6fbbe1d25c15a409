import type {Books} from '../../store/books'
import {type Row, sql} from '../../store/db'
import type {FullAnswered} from '../../store/kind'
import {pageOf} from '../../store/list'
import {Sent} from '../../store/sent'
import {linesByBill} from './facts'

type Bill = FullAnswered<'planStockIn'>
type StockIn = {
  /** With `relBillId` it is a bill for awaited garments. */
  planInvBill: Bill['mainBean'] & {relBillId?: number; purTime?: string}
  planInvBillDetails: Bill['details']
}

/**
 * By what garments of a plan came into stock: its own bills with their lines, and those for garments that were awaited from
 * somebody who makes them elsewhere.
 */
export function listStockIns(sent: Sent, books: Books) {
  const {id} = books.find('producePlan', sent.id('planId'))
  const all = new Sent({...sent.fields, pageNo: undefined, pageSize: 0})
  const own = books.list('planStockIn', all, {where: [sql`producePlanId = ${id}`]}).rows
  const awaited = books.list('garmentPurBill', all, {
    where: [sql`relBillId in (select id from outsourceProduceBill where producePlanId = ${id})`],
  }).rows
  const [lines, bought] = [linesByBill(books, 'planStockIn', own), linesByBill(books, 'garmentPurBill', awaited)]
  const rows = [
    ...own.map(planInvBill => ({planInvBill, planInvBillDetails: lines.get(planInvBill.id) ?? []})),
    ...awaited.map(({totalNum, invId, qzCaption, ...bill}) => ({
      planInvBill: {
        ...{...bill, invId, qzCaption, purTime: bill.billTime},
        ...{totalQualifiedNum: totalNum, totalDefectNum: 0, totalScrapNum: 0},
      },
      // The bill has one warehouse, and only good ones.
      planInvBillDetails: (bought.get(bill.id) ?? []).map(line => ({
        ...{...line, invId, qualityFlag: 1},
        qzCaption: {...line.qzCaption, invId: qzCaption?.invId},
      })),
    })),
  ]
  const keyOf = ({planInvBill: {billTime, id}}: Row) => `${billTime} ${String(id).padStart(15, '0')}`
  rows.sort((a, b) => (keyOf(a) < keyOf(b) ? 1 : -1))
  const {size, offset} = pageOf(sent)
  const page = size < 0 ? rows : rows.slice(offset, offset + size)
  return {rows: page as StockIn[], total: rows.length}
}
