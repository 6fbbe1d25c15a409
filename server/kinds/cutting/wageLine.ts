import {priceOf} from '../../ledger/wages'
import {price, qty, ref, time} from '../../store/fields'
import {record} from '../../store/kind'

/** What a worker has earned with one bundle that he handed in, at the price of that day. */
export const wageLine = record({
  title: '计件工资',
  fields: {
    at: time({need: '时间', order: true}),
    workerId: ref('staff', {need: '工人', retired: true}),
    productId: ref('style', {need: '款号', retired: true}),
    processId: ref('process', {need: '工序', retired: true}),
    /** Good pieces: only these are paid. */
    num: qty({need: '件数'}),
    price: price({computed: true}),
    /** The hand-in that it pays, and with which it is taken back. */
    stepId: ref('bundleLog'),
  },
})

wageLine.rules = {
  work(line, _lines, {db}) {
    line.price = priceOf(db, line)
  },
}
