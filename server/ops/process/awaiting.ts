import {cellKey} from '@/core/cell'
import {permissionMap} from '@/core/permissionMap'
import {type StyleInfo, styleInfo} from '../../figures/styleInfo'
import {stockedIn} from '../../ledger/awaiting'
import {cellsOf} from '../../ledger/planProgress'
import {noRows, type Operations} from '../../request/operation'
import type {Books} from '../../store/books'
import {type Row, sql} from '../../store/db'
import {fromInt, sum} from '../../store/num'
import {type FullOf, getFull, invalidate, type ListOf, list, save} from '../common'
import {addWork, type WorkFacts} from './facts'

const {wattingForPurin} = permissionMap.workbench.order

function addDelivered(bills: Row[], books: Books) {
  addWork(bills, books)
  const done = stockedIn(
    books.db,
    bills.map(bill => bill.id),
  )
  for (const bill of bills) bill.deliveryNum = fromInt(sum((done.get(bill.id) ?? new Map()).values()), 4)
}

const keyOf = ({spec1Id, spec2Id}: Row) => cellKey(spec1Id, spec2Id)

/** Garments that are made elsewhere and awaited: what of them has come into stock. */
export const awaitingOperations = {
  'qz-fact-erp-outsource-produce-bill-list': list('outsourceProduceBill', {
    right: wattingForPurin,
    others: noRows,
    open: sql`(flag > 0 and receiptFlag in (0, 1))`,
    more: addDelivered,
  }) as ListOf<'outsourceProduceBill', {deliveryNum: number; producePlanNo: string}>,
  'qz-fact-erp-outsource-produce-bill-getFull': getFull('outsourceProduceBill', {
    right: wattingForPurin,
    more(data, books) {
      const {mainBean, details} = data
      addDelivered([mainBean], books)
      if (mainBean.matProductId) data.matProductInfo = styleInfo(books, mainBean.matProductId, details)
      const done = stockedIn(books.db, [mainBean.id ?? 0]).get(mainBean.id)
      // Some may have come in by the plan itself.
      const lacking = new Map(
        cellsOf(books.db, mainBean.producePlanId ?? 0).map(cell => [keyOf(cell), fromInt(cell.rest, 4)]),
      )
      for (const line of details) {
        line.deliveryNum = fromInt(done?.get(keyOf(line)) ?? 0, 4)
        line.deliveryDiffNum = Math.max(Math.min(line.num - line.deliveryNum, lacking.get(keyOf(line)) ?? 0), 0)
      }
    },
  }) as FullOf<
    'outsourceProduceBill',
    WorkFacts & {deliveryNum: number},
    {deliveryNum: number; deliveryDiffNum: number},
    {matProductInfo?: StyleInfo}
  >,
  'qz-fact-erp-outsource-produce-bill-saveFull': save('outsourceProduceBill', {add: wattingForPurin.add}),
  'qz-fact-erp-outsource-produce-bill-deleteBill': invalidate('outsourceProduceBill', wattingForPurin.invaild),
} satisfies Operations
