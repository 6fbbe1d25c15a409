import {ServerBillType} from '@/core/enums'
import {states} from '../../fixed/states'
import {follow} from '../../ledger/waitingBundles'
import type {Books} from '../../store/books'
import {code, int, pieces, qty, ref, text, time} from '../../store/fields'
import {record} from '../../store/kind'
import {sum} from '../../store/num'
import {Refusal} from '../../store/refusal'
import {garmentCell} from '../material/cell'
import {planFor} from '../produce/planState'

/** So begins the code on its ticket. */
export const bundleTicket = 'FP'

/** Cut pieces of one colour and size that go from hand to hand together, with a ticket on them. */
export const bundle = record({
  title: '裁片包',
  type: ServerBillType.BILL_TYPE_CROPPING_BILL,
  voids: true,
  caption: 'packageNo',
  fields: {
    recordId: ref('cuttingRecord', {need: '裁剪记录', once: true, partOf: true}),
    /** Two plans of one style both have a bundle 1-1. */
    producePlanId: ref('producePlan', {computed: true, partOf: true, search: true}),
    productId: ref('style', {computed: true, search: true}),
    /** "3-12": the twelfth of its plan's third record. */
    packageNo: text({need: '包号', once: true, search: true}),
    billTime: time({need: '日期', once: true, order: true}),
    ...garmentCell({once: true}),
    /** As it was cut. */
    num: pieces({amount: '数量'}),
    /** The process at which it is, and in what state; after the last one it stays there. */
    currentProcessId: ref('process', {computed: true}),
    produceFlag: code(states.produceFlag, {computed: true, order: true}),
    /**
     * Where lists show it: see `showBundles`. Part of its work may have been done outside. With `order` the index has both:
     * lists filter by them.
     */
    shownProcessId: int({computed: true, hidden: true, order: true}),
    shownFlag: code(states.produceFlag, {computed: true, hidden: true, order: true}),
    /** Who has it, or had it last. */
    workerId: ref('staff', {computed: true, search: true}),
    takenTime: time({computed: true}),
    handInTime: time({computed: true}),
    /** When it was last handed in. What was defective stays with it until somebody has mended it. */
    qualityNum: qty({computed: true}),
    defectNum: qty({computed: true}),
  },
})

bundle.rules = {
  work(bundle, _lines, books, old) {
    const {relBillId} = books.find('cuttingRecord', bundle.recordId)
    const plan = planFor(books, relBillId, ServerBillType.BILL_TYPE_CROPPING_BILL)
    if (old && books.where('bundleLog', {bundleId: bundle.id, flag: 1}).length)
      throw new Refusal(`包${bundle.packageNo}已经分出去，数量不能再改`)
    if (old) return
    bundle.producePlanId = plan.id
    bundle.productId = plan.productId
    bundle.currentProcessId = books.lines('producePlan', 'processes', plan.id)[0]?.processId ?? null
  },
  post: ({producePlanId, spec1Id, spec2Id, num}) => ({
    progress: [{forBill: producePlanId ?? 0, step: 'cut', spec1: spec1Id, spec2: spec2Id, num}],
  }),
}

/** Somebody has counted the layers again, before anybody got the bundle. Nothing in it makes it void, and its record with the last one. */
export function recountBundle(books: Books, id: number, num: unknown) {
  const {recordId, producePlanId} = books.find('bundle', id)
  if (Number(num) === 0 && String(num).trim()) {
    planFor(books, producePlanId ?? 0, ServerBillType.BILL_TYPE_CROPPING_BILL)
    books.setFlag('bundle', id, -1)
  } else books.save('bundle', {mainBean: {id, num}}, {keepsAll: true})
  const left = books.where('bundle', {recordId, flag: 1})
  if (!left.length) books.setFlag('cuttingRecord', recordId, -1)
  else books.change('cuttingRecord', recordId, {packageNum: left.length, totalNum: sum(left.map(bundle => bundle.num))})
  follow(books.db, producePlanId ?? 0, {since: id})
}
