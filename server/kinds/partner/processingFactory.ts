import {code, ids, int, text} from '../../store/fields'
import {record} from '../../store/kind'

export const processingFactory = record({
  title: '加工厂',
  fields: {
    name: text({need: '加工厂名称', search: true, order: true}),
    code: text(),
    typeId: code({1: '外厂', 2: '本厂'}, {title: '加工厂类型'}),
    needleTypes: ids('dict', {title: '针型', search: true}),
    phone: text({search: true}),
    addressDetail: text(),
    remark: text(),
    /** What it can be given to do. */
    processIds: ids('process', {title: '工序'}),
    bankCard: text(),
    bankName: text(),
    /** Its own account, once it has accepted an invitation. */
    relTenantId: int({computed: true}),
  },
  keeps: ['processIds', 'bankCard', 'bankName'],
  unique: ['name'],
})

processingFactory.rules = {
  work(factory) {
    factory.typeId ??= 1
  },
}
