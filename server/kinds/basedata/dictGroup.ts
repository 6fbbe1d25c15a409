import {ref, text} from '../../store/fields'
import {record} from '../../store/kind'
import {Refusal} from '../../store/refusal'

/** A named selection of entries of one type, in an order of its own: the sizes of a style. */
export const dictGroup = record({
  title: '尺码组',
  fields: {
    groupName: text({need: '尺码组名称', search: true, order: true}),
    typeId: text({need: '类型'}),
  },
  lines: {details: {codeValue: ref('dict', {of: group => group.typeId, need: '尺码'})}},
  caption: 'groupName',
  unique: ['typeId', 'groupName'],
})

dictGroup.rules = {
  work(_group, {details}) {
    if (!details.length) throw new Refusal('请选择尺码')
    if (new Set(details.map(line => line.codeValue)).size < details.length) throw new Refusal('尺码重复')
  },
}
