import {DictCodes} from '@/core/enums'
import {permissionMap} from '@/core/permissionMap'
import {code, ids, int, text} from '../../store/fields'
import {record} from '../../store/kind'

const {provider, process, order, inv, fin} = permissionMap.workbench
/** Whoever gives work or material to factories; others know them by name. */
const employers = [
  provider.processingFactor,
  process.processOutSource,
  process.processOutSourcePurin,
  permissionMap.homePage.produce,
  order.pickingout,
  inv.repair,
  fin.finBill,
  fin.checkBill,
]
/** Whoever enters or pays them. */
const payers = [provider.processingFactor.add, provider.processingFactor.update, fin.finBill]

export const processingFactory = record({
  title: '加工厂',
  fields: {
    name: text({need: '加工厂名称', search: true, order: true}),
    code: text(),
    typeId: code({1: '外厂', 2: '本厂'}, {title: '加工厂类型'}),
    needleTypes: ids('dict', {of: DictCodes.PinType, title: '针型', search: true}),
    phone: text({search: true, isPhone: true, seenBy: employers}),
    addressDetail: text({seenBy: employers}),
    remark: text({seenBy: employers}),
    /** What it can be given to do. */
    processIds: ids('process', {title: '工序'}),
    bankCard: text({seenBy: payers}),
    bankName: text({seenBy: payers}),
    /** Its own account, once it has accepted an invitation. */
    relTenantId: int({computed: true}),
  },
  unique: ['name'],
})

processingFactory.rules = {
  work(factory) {
    factory.typeId ??= 1
  },
}
