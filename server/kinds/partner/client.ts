/*
 * Declares what is kept of a client: name, code and level carry no list of viewers, while phone,
 * address and remark are tied to the rights in `sellers`.
 */
import {permissionMap} from '@/core/permissionMap'
import {code, text} from '../../store/fields'
import {record} from '../../store/kind'
import {levels} from '../basedata/levels'

const {provider, order, deliver, fin} = permissionMap.workbench
/** Whoever sells to clients; others know them by name. */
const sellers = [provider.client, order.shoporder, order.saleOrder, deliver, fin.recBill, fin.prepayment, fin.checkBill]

/**
 * Only the name must be unique, so two clients may share a code or phone.
 */
export const client = record({
  title: '客户',
  fields: {
    name: text({need: '客户名称', search: true, order: true}),
    code: text(),
    level: code(levels, {title: '客户等级'}),
    phone: text({search: true, isPhone: true, seenBy: sellers}),
    addressDetail: text({seenBy: sellers}),
    remark: text({seenBy: sellers}),
  },
  unique: ['name'],
})
