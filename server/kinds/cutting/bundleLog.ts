import {code, qty, ref, time} from '../../store/fields'
import {record} from '../../store/kind'

export const handling = {out: 1, over: 2, back: 3}

/** Each time a bundle changed hands. */
export const bundleLog = record({
  title: '加工轨迹',
  fields: {
    bundleId: ref('bundle', {need: '裁片包', holds: '有裁片包已经分给工人，不能作废'}),
    did: code({[handling.out]: '领包', [handling.over]: '转包', [handling.back]: '交包'}, {need: '操作'}),
    processId: ref('process', {title: '工序', retired: true}),
    workerId: ref('staff', {need: '工人', of: 2, retired: ({did}) => did === handling.back}),
    at: time({need: '时间', order: true}),
    qualityNum: qty(),
    defectNum: qty(),
  },
})
