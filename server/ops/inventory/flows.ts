/*
 * Shows how goods came into stock and left it, in two steps: flow lists the bills that moved one
 * material or style, and flowLines opens one of these bills by colour, size and batch. Both are
 * built once for each kind of goods and read from standingMoves, narrowed by the quality that was
 * asked for. The billId and bizType of a row in the first list are what the second is asked with.
 */
import {specCaptions} from '../../figures/goodsFacts'
import {billTypeNames} from '../../fixed/billTypes'
import {matTypes} from '../../fixed/goods'
import {fabric, garments} from '../../kinds/inventory/goods'
import {byStyle} from '../../ledger/planProgress'
import {standingMoves} from '../../ledger/stockFigures'
import type {Operations, SignedIn} from '../../request/operation'
import {sql} from '../../store/db'
import {among, rangeOf} from '../../store/list'
import {codeOf, qty, report} from '../../store/report'
import {Sent} from '../../store/sent'
import {qualityOf, readers} from './readers'

const kinds = {...matTypes, garments}
type Goods = keyof typeof kinds

/** One row for each bill that has moved the goods; the two sides of a transfer are two. */
const flow = (goods: Goods) =>
  ({
    right: readers[goods],
    run(sent, books) {
      const moves = standingMoves(books, kinds[goods], qualityOf(sent), [
        sql`matId = ${sent.id('matId')}`,
        ...among(sent, 'bizType', sql`billType`),
        ...among(sent, 'invId', sql`holder`),
        ...rangeOf(sent, 'billTime', sql`time`),
      ])
      // A group is one bill and one billType, and its num is the sum over the SKUs that were
      // moved. Ordering by id and type after the time leaves no ties, so bills of the same time
      // don't change places between calls.
      return report(books, sent, {
        columns: {
          billId: sql`billId`,
          bizType: codeOf(billTypeNames)`billType`,
          billNo: sql`billNo`,
          billTime: sql`time`,
          createdDate: sql`min(at)`,
          num: qty`sum(num)`,
        },
        from: sql`${moves} join bill on bill.id = billId`,
        group: sql`billId, billType`,
        order: sql`time desc, billId desc, billType desc`,
      })
    },
  }) satisfies SignedIn

/**
 * The SKUs that one bill has moved. The warehouse by which the screen's stock is filtered is sent along, but not that of
 * the movement: whichever was tapped is shown whole.
 */
const flowLines = (goods: Goods) =>
  ({
    right: readers[goods],
    run(sent, books) {
      // The + keeps SQLite from using an index on matId, so that the search can go by billId
      // instead; the condition itself still holds.
      const moves = standingMoves(books, kinds[goods], qualityOf(sent), [
        sql`+matId = ${sent.id('matId')} and billId = ${sent.id('billId')}`,
        ...among(sent, 'bizType', sql`billType`),
      ])
      // The empty Sent keeps what the screen sends from shaping this report; the moves are already
      // narrowed above. The style is only there to sort by, and joined from the left, so that
      // goods without one keep their rows.
      const {rows, ...answer} = report(books, new Sent({}), {
        columns: {
          spec1Id: sql`cell.spec1Id`,
          spec2Id: sql`cell.spec2Id`,
          batchNo: sql`iif(batchNo = '', '0', batchNo)`,
          num: qty`sum(num)`,
        },
        from: sql`(select spec1 spec1Id, spec2 spec2Id, batchNo, num from ${moves}) cell
        left join style on style.id = ${sent.id('matId')}`,
        group: sql`cell.spec1Id, cell.spec2Id, batchNo`,
        order: sql`${byStyle}, cell.spec1Id, cell.spec2Id, batchNo`,
      })
      const captionOf = specCaptions(
        rows.flatMap(row => [row.spec1Id, row.spec2Id]),
        kinds[goods],
        books,
      )
      // Captions can only be added now, since specCaptions needs the ids of the finished rows.
      // Fabric gets none for spec2Id.
      return {
        ...answer,
        rows: rows.map(row => ({
          ...row,
          qzCaption: {
            spec1Id: captionOf(row.spec1Id),
            ...(kinds[goods] !== fabric && {spec2Id: captionOf(row.spec2Id)}),
          },
        })),
      }
    },
  }) satisfies SignedIn

export const flowOperations = {
  'qz-fact-erp-inv-listForFabricSpu': flow('fabric'),
  'qz-fact-erp-inv-listForAccessoriesSpu': flow('accessories'),
  'qz-fact-erp-inv-listForMatProductSpu': flow('garments'),
  'qz-fact-erp-inv-fabricInvSkuInoutFlow': flowLines('fabric'),
  'qz-fact-erp-inv-accessoriesInvSkuInoutFlow': flowLines('accessories'),
  'qz-fact-erp-inv-matProductInvSkuInoutFlow': flowLines('garments'),
} satisfies Operations
