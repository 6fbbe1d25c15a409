import type {Operations} from '../../operation'
import {flowOperations} from './flows'
import {issueReportOperations} from './issueReports'
import {issueOperations} from './issues'
import {stockOperations} from './stock'

export const inventoryArea = [
  flowOperations,
  issueOperations,
  issueReportOperations,
  stockOperations,
] satisfies Operations[]
