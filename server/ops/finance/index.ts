import type {Operations} from '../../request/operation'
import {accountOperations} from './accounts'
import {adjustmentOperations} from './adjustments'
import {payableOperations} from './payables'
import {paymentOperations} from './payments'
import {statementOperations} from './statement'

export const financeArea = [
  accountOperations,
  adjustmentOperations,
  payableOperations,
  paymentOperations,
  statementOperations,
] satisfies Operations[]
