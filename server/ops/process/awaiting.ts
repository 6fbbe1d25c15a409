/*
 * Answers the list, full view, saving and invalidating of outsourced produce bills, and tells how
 * much of each has been delivered. Deliveries are read at each request through `stockedIn`, which
 * gives amounts by bill and then by cell. The list adds these up for a bill, while the full view
 * also sets them beside each line and tells what that line still lacks.
 */
import {cellKey} from '@/core/cell'
import {permissionMap} from '@/core/permissionMap'
import {styleInfo} from '../../figures/styleInfo'
import {stockedIn} from '../../ledger/awaiting'
import {cellsOf} from '../../ledger/planProgress'
import {noRows, type Operations} from '../../request/operation'
import type {Books} from '../../store/books'
import {telling} from '../../store/captions'
import {type Row, sql} from '../../store/db'
import {fromInt, sum} from '../../store/num'
import {getFull, invalidate, list, save} from '../common'
import {addWork} from './facts'

const {wattingForPurin} = permissionMap.workbench.order

function addDelivered<R extends Row>(bills: R[], books: Books) {
  const done = stockedIn(
    books.db,
    bills.map(bill => bill.id),
  )
  return telling(addWork(bills, books), ({id}) => ({
    deliveryNum: fromInt(sum((done.get(id) ?? new Map()).values()), 4),
  }))
}

/**
 * Lines, deliveries and plan cells meet by this key; a key that isn't found counts as 0.
 */
const keyOf = ({spec1Id, spec2Id}: Row) => cellKey(spec1Id, spec2Id)

/** Garments that are made elsewhere and awaited: what of them has come into stock. */
export const awaitingOperations = {
  'qz-fact-erp-outsource-produce-bill-list': list('outsourceProduceBill', {
    right: wattingForPurin,
    others: noRows,
    open: sql`(flag > 0 and receiptFlag in (0, 1))`,
    more: addDelivered,
  }),
  'qz-fact-erp-outsource-produce-bill-getFull': getFull('outsourceProduceBill', {
    right: wattingForPurin,
    more({mainBean, details}, books) {
      // The single bill goes through the list's own function, so both views show the same total.
      const [told] = addDelivered([mainBean], books)
      const done = stockedIn(books.db, [mainBean.id ?? 0]).get(mainBean.id)
      // Some may have come in by the plan itself.
      const lacking = new Map(
        cellsOf(books.db, mainBean.producePlanId ?? 0).map(cell => [keyOf(cell), fromInt(cell.rest, 4)]),
      )
      return {
        mainBean: told,
        matProductInfo: told?.matProductId ? styleInfo(books, told.matProductId, details) : undefined,
        details: telling(details, line => {
          const deliveryNum = fromInt(done?.get(keyOf(line)) ?? 0, 4)
          // The plan's own lack caps the line's: with 100 ordered, 30 delivered and 50 lacking in
          // the plan, 50 is left and not 70. A line delivered beyond its number would fall below
          // 0, so the answer stops there.
          const left = Math.min(line.num - deliveryNum, lacking.get(keyOf(line)) ?? 0)
          return {deliveryNum, deliveryDiffNum: Math.max(left, 0)}
        }),
      }
    },
  }),
  'qz-fact-erp-outsource-produce-bill-saveFull': save('outsourceProduceBill', {add: wattingForPurin.add}),
  'qz-fact-erp-outsource-produce-bill-deleteBill': invalidate('outsourceProduceBill', wattingForPurin.invaild),
} satisfies Operations
