/*
 * Publishes the statement of one trader's account between two dates as a document, for users with
 * the checkBill right.
 */
import {permissionMap} from '@/core/permissionMap'
import {publish} from '../../docs/document'
import {statement} from '../../docs/statement'
import type {Operations} from '../../request/operation'
import {dateFrom} from '../../store/wire'

export const statementOperations = {
  'qz-fact-erp-fin-report-trader-statement-pdf-get': {
    right: permissionMap.workbench.fin.checkBill,
    run(sent, books) {
      // Only the first ten characters count: '2024-05-01 08:30:00' becomes '2024-05-01', so a time
      // of day has no say.
      const [from = '', to = ''] = [
        ['billTimeGte', '开始日期'],
        ['billTimeLte', '结束日期'],
      ].map(([key = '', title = '']) => dateFrom(sent.text(key), title).slice(0, 10))
      return {val: publish(books, statement(books, sent.id('traderId'), from, to))}
    },
  },
} satisfies Operations
