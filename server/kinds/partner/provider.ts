import {code, text} from '../../store/fields'
import {record} from '../../store/kind'
import {levels} from '../basedata/levels'

export const provider = record({
  title: '供应商',
  fields: {
    name: text({need: '供应商名称', search: true, order: true}),
    code: text(),
    level: code(levels, {title: '供应商等级'}),
    typeId: code({1: '面料供应商', 2: '辅料供应商', 3: '成衣供应商'}, {need: '供应商类型'}),
    phone: text({search: true}),
    addressDetail: text(),
    remark: text(),
    bankCard: text(),
    bankName: text(),
  },
  unique: ['typeId', 'name'],
})
