/*
 * Gathers the operations of the finance area in one array; `satisfies` checks each entry against
 * `Operations` without widening its type.
 */
import type {Operations} from '../../request/operation'
import {accountOperations} from './accounts'
import {adjustmentOperations} from './adjustments'
import {payableOperations} from './payables'
import {paymentOperations} from './payments'
import {receiptOperations} from './receipts'
import {statementOperations} from './statement'

export const financeArea = [
  accountOperations,
  adjustmentOperations,
  payableOperations,
  paymentOperations,
  receiptOperations,
  statementOperations,
] satisfies Operations[]
