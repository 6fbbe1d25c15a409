import {reprice} from '../../ledger/wages'
import {day, price, ref} from '../../store/fields'
import {record} from '../../store/kind'

/**
 * What each process of a style pays a worker for one good piece, by day. The enabled set has all prices that hold or ever
 * held; those before it say what was known when they were saved.
 */
export const piecePrice = record({
  title: '计件工价',
  fields: {
    matProductId: ref('style', {need: '款号', search: true, retired: true}),
    /** From when on work is paid by the prices that were last saved. */
    salaryRerunStartDate: day({title: '开始时间'}),
  },
  lines: {
    details: {
      processId: ref('process', {need: '工序', key: true, retired: true}),
      /** It holds from this day to the next one of its process; without a day from the beginning. */
      startDate: day({title: '开始时间', key: true}),
      price: price({need: '价格'}),
    },
  },
})

piecePrice.rules = {
  after({flag, matProductId, salaryRerunStartDate}, {details}, {db}) {
    if (flag <= 0) return
    const from = salaryRerunStartDate ?? ''
    const changed = details.filter(({startDate}) => (startDate ?? '') === from).map(({processId}) => processId)
    reprice(db, matProductId, changed, from)
  },
}
