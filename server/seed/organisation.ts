/*
 * Builds up the people and places of the example factory: the owner's details, departments, roles
 * with their rights, office staff, workers and warehouses. Each step looks up by name what an
 * earlier one entered, so departments and roles come before the staff who belong to them, and the
 * warehouse department before the warehouses. The head department, the owner and his role must be
 * there already.
 */
import type {Example} from './example'
import {rolesWithCodes} from './roles'

const departments = ['生产部', '裁床车间', '仓库部', '业务部']

const staff = [
  {name: '林晓梅', code: '002', phone: '13800000002', role: '生产经理', department: '生产部'},
  {name: '周建军', code: '003', phone: '13800000003', role: '仓库管理员', department: '仓库部'},
  {name: '吴海波', code: '004', phone: '13800000004', role: '裁床师傅', department: '裁床车间'},
  {name: '徐静', code: '005', phone: '13800000005', role: '设计师', department: '业务部'},
  {name: '陈雨薇', code: '006', phone: '13800000006', role: '总经理', department: '总经办'},
  {name: '何志远', code: '007', phone: '13800000007', role: '业务员', department: '业务部'},
]

/**
 * The processes are names that must have been entered by an earlier part. The bank card may be
 * left out.
 */
const workers: [name: string, phone: string, processes: string[], bankCard?: string][] = [
  ['黄秀英', '13800000101', ['车缝'], '6217003320012345678'],
  ['李桂兰', '13800000102', ['车缝', '锁眼钉扣'], '6217003320012345686'],
  ['王大勇', '13800000103', ['裁剪']],
  ['张小凤', '13800000104', ['整烫', '包装'], '6222023602098765432'],
  ['刘德明', '13800000105', ['横机织片']],
  ['赵春燕', '13800000106', ['套口'], '6222023602098765440'],
  ['杨国强', '13800000107', ['整烫']],
  ['孙丽娟', '13800000108', ['车缝', '包装']],
]

const warehouses = [
  {name: '成品仓', typeId: 4, remark: '一楼东侧'},
  {name: '辅料仓', typeId: 2, remark: '二楼'},
  {name: '纱线仓', typeId: 1, remark: '二楼，注意防潮'},
  {name: '面料仓', typeId: 1, remark: '一楼西侧'},
]

export function organisation({ask, save, id}: Example) {
  const parentId = id('department', '总经办')
  // The owner is found under the name he got when the factory was furnished. This has to happen
  // before the next save, which gives him another name under the same id.
  const owner = {id: id('staff', '厂长'), name: '陈国华', code: '001', phone: '13800000001'}
  save('qz-fact-erp-staff-saveStaff', {...owner, staffType: 1, roleIds: id('role', '总经理'), depId: parentId})
  for (const name of departments) save('qz-fact-erp-department-save', {name, parentId})
  // The role has to be saved first, as its rights are set by a second operation that needs its id.
  // They are kept as comma-separated text and sent as an array.
  for (const [name, funcCodes] of Object.entries(rolesWithCodes)) {
    const roleId = save('qz-fact-erp-role-save', {name})
    ask('qz-fact-erp-saveRoleFunc', {jsonParam: {roleId, funcCodes: funcCodes.split(',')}})
  }
  // Role and department are taken out of the person so that only their ids are saved. The
  // authorisation is a separate step and needs the id of the saved staff member.
  for (const {role, department, ...person} of staff) {
    const known = {staffType: 1, roleIds: id('role', role), depId: id('department', department)}
    const staffId = save('qz-fact-erp-staff-saveStaff', {...person, ...known})
    ask('qz-fact-erp-staff-add-auth', {staffId, phone: person.phone})
  }
  // Workers have staffType 2 and carry processes instead of a role and department, and no
  // authorisation follows. The bank is chosen by the first digits of the card; without a card both
  // bank fields stay undefined.
  for (const [name, phone, processes, bankCard] of workers)
    save('qz-fact-erp-staff-saveStaff', {
      staffType: 2,
      name,
      phone,
      processIds: processes.map(process => id('process', process)).join(','),
      bankCard,
      bankName: bankCard && (bankCard.startsWith('6217') ? '建设银行' : '工商银行'),
    })
  const depId = id('department', '仓库部')
  for (const warehouse of warehouses) save('qz-fact-erp-inventory-save', {...warehouse, depId})
}
