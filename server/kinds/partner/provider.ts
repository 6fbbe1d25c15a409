/*
 * Declares suppliers of fabric, accessories and garments, with two circles of viewers: contact
 * details go by `buyers`, bank details by `payers`, which names the add and update rights of
 * suppliers instead of the whole entry.
 */
import {permissionMap} from '@/core/permissionMap'
import {code, text} from '../../store/fields'
import {record} from '../../store/kind'
import {levels} from '../basedata/levels'

/**
 * Renamed, as `provider` is the name of the record exported below.
 */
const {provider: partners, basic, order, fabrics, accessorieser, fin} = permissionMap.workbench
const {fabricPuchase, accessoriesPurchase} = permissionMap.homePage.produce
/** Whoever enters or buys material; others know suppliers by name. */
const buyers = [
  partners.supplier,
  basic.fabric,
  basic.accessories,
  fabrics,
  accessorieser,
  order.productPurIn,
  fabricPuchase,
  accessoriesPurchase,
  fin.finBill,
  fin.checkBill,
]
/** Whoever enters or pays them. */
const payers = [partners.supplier.add, partners.supplier.update, fin.finBill]

/**
 * Names are unique within a type: one name may stand once under 1 and once under 2.
 */
export const provider = record({
  title: '供应商',
  fields: {
    name: text({need: '供应商名称', search: true, order: true}),
    code: text(),
    level: code(levels, {title: '供应商等级'}),
    typeId: code({1: '面料供应商', 2: '辅料供应商', 3: '成衣供应商'}, {need: '供应商类型'}),
    phone: text({search: true, isPhone: true, seenBy: buyers}),
    addressDetail: text({seenBy: buyers}),
    remark: text({seenBy: buyers}),
    bankCard: text({seenBy: payers}),
    bankName: text({seenBy: payers}),
  },
  unique: ['typeId', 'name'],
})
