import {reprice} from '../../ledger/wages'
import {day, price, ref} from '../../store/fields'
import {record} from '../../store/kind'

/**
 * What each process of a style pays a worker for one good piece. The newest set is enabled; those before it stay for the
 * days on which they held.
 */
export const piecePrice = record({
  title: '计件工价',
  fields: {
    matProductId: ref('style', {need: '款号', search: true, retired: true}),
    /** From this day on; the first set holds from the beginning. */
    salaryRerunStartDate: day({title: '开始时间'}),
  },
  lines: {
    details: {
      processId: ref('process', {need: '工序', key: true, retired: true}),
      price: price({need: '价格'}),
    },
  },
})

piecePrice.rules = {
  after({flag, matProductId, salaryRerunStartDate}, _lines, {db}) {
    if (flag > 0) reprice(db, matProductId, salaryRerunStartDate ?? '')
  },
}
