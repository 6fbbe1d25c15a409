import {permissionMap} from '@/core/permissionMap'
import {showUncut} from '../../ledger/waitingBundles'
import {endSessions} from '../../people/sessions'
import {code, ids, idsIn, ref, text} from '../../store/fields'
import {record} from '../../store/kind'
import {labelStaff} from '../../store/labels'
import {Refusal} from '../../store/refusal'
import {refuseRoles} from './grants'

const {staffManger, worker} = permissionMap.mine
const keepers = [staffManger, worker]
const payers = [worker, permissionMap.workbench.fin.workerSalary]

/** Staff and workers. A staff member with an authorised phone number is a user and can sign in. */
export const staff = record({
  title: '员工',
  fields: {
    name: text({need: '姓名', search: true, order: true}),
    label: text({computed: true, hidden: true}),
    code: text({search: true, order: true}),
    phone: text({search: true, isPhone: true, seenBy: keepers}),
    staffType: code({1: '员工', 2: '工人'}, {need: '员工类型'}),
    depId: ref('department', {title: '部门'}),
    roleIds: ids('role', {title: '岗位'}),
    /** What a worker can do, and where his wages go. */
    processIds: ids('process', {title: '工序'}),
    bankCard: text({seenBy: payers}),
    bankName: text({seenBy: payers}),
    /** The mobile number with which he signs in; empty when he may not. */
    authPhone: text({computed: true, hidden: true}),
  },
  caption: 'label',
  unique: ['code'],
  typedBy: 'staffType',
})

staff.rules = {
  work(person, _lines, books, old) {
    if (old && old.staffType !== person.staffType) throw new Refusal('员工和工人不能互换')
    refuseRoles(books, idsIn(person.roleIds), idsIn(old?.roleIds))
  },
  after({id, flag}, _lines, {db, who}) {
    labelStaff(db)
    if (flag < 1) endSessions(db, id)
    showUncut(db, who.factoryId)
  },
}
