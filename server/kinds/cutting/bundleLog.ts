import {handling} from '../../fixed/states'
import {code, int, qty, ref, time} from '../../store/fields'
import {record} from '../../store/kind'

/** How the track says that one of these was a slip. */
export const voided = (did: number) => did + 3

/** Each time a bundle changed hands. A step that was made void has the flag -1, and so has what says so. */
export const bundleLog = record({
  title: '加工轨迹',
  fields: {
    bundleId: ref('bundle', {need: '裁片包', holds: '有裁片包已经分给工人，不能作废'}),
    did: code({1: '领包', 2: '转包', 3: '交包', 4: '作废领包', 5: '作废转包', 6: '作废交包'}, {need: '操作'}),
    processId: ref('process', {title: '工序', retired: true}),
    workerId: ref('staff', {need: '工人', of: 2, retired: ({did}) => did >= handling.back}),
    at: time({need: '时间', order: true}),
    qualityNum: qty(),
    defectNum: qty(),
    /** So many pieces the worker had: those that were defective before are nobody's work. */
    begun: qty({computed: true, hidden: true}),
    /** As its bundle says it: by these the steps of a whole plan are added up. */
    producePlanId: int({computed: true, hidden: true}),
    spec1Id: int({computed: true, hidden: true}),
    spec2Id: int({computed: true, hidden: true}),
  },
})

bundleLog.rules = {
  work(step, _lines, books) {
    const {producePlanId, spec1Id, spec2Id, num, defectNum} = books.find('bundle', step.bundleId)
    Object.assign(step, {producePlanId, spec1Id, spec2Id, begun: num - defectNum})
  },
}
