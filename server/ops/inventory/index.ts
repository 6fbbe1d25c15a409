/*
 * Gathers the tables of stock operations into one list for the server's index, which merges them
 * with the other areas and throws on loading if a key stands in two tables.
 */
import type {Operations} from '../../request/operation'
import {adjustmentOperations} from './adjustments'
import {flowOperations} from './flows'
import {garmentPurchaseOperations} from './garmentPurchases'
import {inOutOperations} from './inOuts'
import {issueReportOperations} from './issueReports'
import {issueOperations} from './issues'
import {moveOperations} from './moves'
import {stockOperations} from './stock'

export const inventoryArea = [
  stockOperations,
  flowOperations,
  issueOperations,
  issueReportOperations,
  moveOperations,
  adjustmentOperations,
  inOutOperations,
  garmentPurchaseOperations,
] satisfies Operations[]
