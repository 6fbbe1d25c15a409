import {permissionMap} from '@/core/permissionMap'
import {wages} from '../../ledger/wages'
import type {Operations} from '../../request/operation'
import type {Books} from '../../store/books'
import {sql} from '../../store/db'
import {Refusal} from '../../store/refusal'
import {cents, exact, idOf, qty, report} from '../../store/report'
import type {Sent} from '../../store/sent'

const {workerSalary} = permissionMap.workbench.fin

/** All paid work of the month that is asked for. */
function ofMonth(sent: Sent, {who}: Books) {
  const [year, month] = [sent.int('year'), sent.int('month')]
  if (year < 2000 || year > 2999 || month < 1 || month > 12) throw new Refusal('请选择月份')
  const start = `${year}-${String(month).padStart(2, '0')}`
  return wages(who.factoryId, `${start}-01`, `${start}-31 23:59:59`)
}

const nums = {num: qty`sum(num)`, total: exact`sum(total)`}

export const wageOperations = {
  'qz-fact-erp-fin-staffSalary-staffSalary': {
    right: workerSalary,
    run: (sent, books) =>
      report(books, sent, {
        columns: {
          staffId: idOf('staff')`workerId`,
          totalNum: qty`sum(num)`,
          // Each is paid whole cents, and the month comes to what all are paid.
          salary: cents`(sum(total) + 50) / 100`,
        },
        from: ofMonth(sent, books),
        group: sql`workerId`,
        order: sql`sum(total) desc, workerId`,
        sum: ['totalNum', 'salary'],
      }),
  },
  'qz-fact-erp-fin-staffSalary-staffSalaryDetailByDay': {
    right: workerSalary.detail,
    run: (sent, books) =>
      report(books, sent, {
        columns: {date: sql`substr(at, 1, 10)`, ...nums},
        from: ofMonth(sent, books),
        where: [sql`workerId = ${sent.id('staffId')}`],
        group: sql`substr(at, 1, 10)`,
        order: sql`substr(at, 1, 10)`,
        sum: ['num', 'total'],
      }),
  },
  'qz-fact-erp-fin-staffSalary-staffSalaryDetailByProduct': {
    right: workerSalary.detail,
    run: (sent, books) =>
      report(books, sent, {
        columns: {
          matProductCode: sql`style.label`,
          processName: sql`process.name`,
          price: qty`work.price`,
          ...nums,
        },
        from: sql`${ofMonth(sent, books)} work join style on style.id = productId join process on process.id = processId`,
        where: [sql`workerId = ${sent.id('staffId')}`],
        group: sql`productId, processId, work.price`,
        order: sql`style.label, process.id, work.price`,
        sum: ['num', 'total'],
      }),
  },
} satisfies Operations
