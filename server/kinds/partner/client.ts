import {code, text} from '../../store/fields'
import {record} from '../../store/kind'
import {levels} from '../basedata/levels'

export const client = record({
  title: '客户',
  fields: {
    name: text({need: '客户名称', search: true, order: true}),
    code: text(),
    level: code(levels, {title: '客户等级'}),
    phone: text({search: true}),
    addressDetail: text(),
    remark: text(),
  },
  unique: ['name'],
})
