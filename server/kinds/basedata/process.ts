import {code, int, text} from '../../store/fields'
import {record} from '../../store/kind'
import {refuseComma} from './names'

export const process = record({
  title: '工序',
  fields: {
    name: text({need: '工序名称', search: true, order: true}),
    /** A style that changes its processes keeps the prices of those with the same code. */
    code: text({computed: true}),
    /** Whether fabric, accessories or both are drawn from stock for it. */
    consumerMatTypeBit: code({0: '不用料', 1: '面料', 2: '辅料', 3: '面料和辅料'}, {title: '用料'}),
    /** The template from which it was copied; 0 for one of the factory's own. */
    templateId: int({computed: true}),
  },
  unique: ['name'],
})

process.rules = {
  work(process) {
    refuseComma(process.name)
    process.code ||= String(process.id)
    process.consumerMatTypeBit ??= 0
  },
}
