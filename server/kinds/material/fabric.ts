import {code, files, ref, text} from '../../store/fields'
import {record} from '../../store/kind'

export const fabric = record({
  title: '面料',
  fields: {
    code: text({need: '面料编号', search: true, order: true}),
    name: text({need: '面料名称', search: true, order: true}),
    typeId: code({1: '布', 2: '纱'}),
    imgIds: files(),
    remark: text(),
  },
  /** The colour numbers that it comes in. */
  lines: {details: {colorId: ref('dict', {need: '色号'})}},
  unique: ['code'],
})
