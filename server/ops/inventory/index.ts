import type {Operations} from '../../operation'
import {issueReportOperations} from './issueReports'
import {issueOperations} from './issues'
import {stockOperations} from './stock'

export const inventoryArea = [issueOperations, issueReportOperations, stockOperations] satisfies Operations[]
