/*
 * Keeps a named list of processes in order. Saving refuses an empty list or a process that occurs
 * twice; a line without `showOrder` gets its index, while a 0 that was sent stays.
 */
import {int, ref, text} from '../../store/fields'
import {record} from '../../store/kind'
import {Refusal} from '../../store/refusal'

export const processFlow = record({
  title: '工序流程',
  fields: {name: text({need: '工序流程名称', search: true, order: true})},
  lines: {
    details: {
      processId: ref('process', {need: '工序'}),
      showOrder: int(),
    },
  },
  unique: ['name'],
})

processFlow.rules = {
  work(_flow, {details}) {
    if (!details.length) throw new Refusal('请添加工序')
    if (new Set(details.map(line => line.processId)).size < details.length) throw new Refusal('工序重复')
    details.forEach((line, i) => {
      line.showOrder ??= i
    })
  },
}
