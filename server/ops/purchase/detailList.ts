/*
 * Builds the handler that lists purchase-in lines of fabric or accessories, a row per line with
 * its bill's number, date, state and supplier. The material picks the table, the goods column and
 * the specs. From these and the request report makes the rows, to which addGoods then adds facts
 * about the goods.
 */
import type {MaterialRow} from '@/core/material/skuLine'
import {addGoods} from '../../figures/materialFacts'
import type {Material} from '../../fixed/goods'
import {billTable} from '../../kinds/purchase/goods'
import type {SignedIn} from '../../request/operation'
import {name, type Sql, sql} from '../../store/db'
import {cents, idOf, qty, report, type Shown} from '../../store/report'

/** The lines of purchase-ins one by one, with the bill on which each stands. */
export const detailList = (material: Material, {right}: Pick<SignedIn, 'right'>) =>
  ({
    right,
    run(sent, books) {
      const table = billTable(material)
      // Either fabricId or accessoriesId; the one name serves as output column, filter and search
      // field.
      const matId = `${material}Id`
      const specs: Record<string, Sql | Shown> =
        material === 'fabric'
          ? {colorId: idOf('dict')`colorId`, batchNo: sql`batchNo`}
          : {spec1Id: idOf('dict')`spec1Id`, spec2Id: idOf('dict')`spec2Id`}
      // The join is an inner one, so a bill without lines doesn't appear. The latest bills come
      // first, and line.id keeps the lines of a bill in a fixed order.
      const answer = report(books, sent, {
        columns: {
          id: sql`line.id`,
          billId: sql`bill.id`,
          billNo: sql`billNo`,
          purTime: sql`purTime`,
          flag: sql`bill.flag`,
          providerId: idOf('provider')`providerId`,
          [matId]: sql`line.${name(matId)}`,
          ...specs,
          num: qty`line.num`,
          originalNum: qty`originalNum`,
          price: qty`line.price`,
          total: cents`line.total`,
        },
        from: sql`${name(table)} bill join ${name(`${table}_details`)} line on line.billId = bill.id`,
        where: [sql`bill.factoryId = ${books.who.factoryId}`],
        filters: {
          flag: sql`bill.flag`,
          buyerId: sql`buyerId`,
          providerId: sql`providerId`,
          [matId]: sql`line.${name(matId)}`,
        },
        ranges: {purTime: sql`purTime`},
        search: [
          sql`billNo`,
          idOf('provider')`providerId`,
          idOf('producePlan')`producePlanId`,
          idOf(material)`line.${name(matId)}`,
        ],
        order: sql`bill.billTime desc, bill.id desc, line.id`,
      })
      // The rows are filled in place, as the result isn't used; the cast below tells the type what
      // was added.
      addGoods(material, answer.rows, books)
      return {...answer, rows: answer.rows as ((typeof answer)['rows'][number] & MaterialRow)[]}
    },
  }) satisfies SignedIn
