// @vitest-environment happy-dom
import {fireEvent, screen, waitFor} from '@testing-library/react'
import {beforeEach, expect, test} from 'vitest'
import {StaffApi, UserApi} from '@/core/api'
import {container, useGlobalData} from '@/core/inject'
import {permissionMap} from '@/core/permissionMap'
import {PermissionSvc} from '@/core/permissionSvc'
import {UserStore} from '@/core/session/userStore'
import {SensitiveSettingScreen} from '@/mine/sensitive'
import {PermissionSettingScreen, RoleManageDetailScreen, RoleManageScreen} from '@/partner/role'
import {type PermissionItem, PermissionSettingStore} from '@/partner/role/permissionSettingStore'
import {StaffDetailScreen} from '@/partner/staff'
import {loseAnswer} from '../badNetwork'
import {refusal} from '../shell/appWithServer'
import {openPhone, openScreens, type Phone, press} from '../shell/openScreens'

const screens = {RoleManageScreen, RoleManageDetailScreen, PermissionSettingScreen, SensitiveSettingScreen}
const update = permissionMap.mine.roleManger.update.id
let app: Phone

beforeEach(async () => {
  app = await openPhone()
})

const roles = async () => (await container.resolve(StaffApi).fetchRoleList({pageSize: 0})).data.rows
const newRole = async (name: string): Promise<string> =>
  String((await container.resolve(StaffApi).updateRole({jsonParam: {name}})).data.val)
/**
 * Reads the codes of a role from the server, independent of what a store still holds unsaved.
 */
const codesOf = (roleId: string) => useGlobalData(PermissionSvc).loadUserPermissionIdsByRole(roleId)

/**
 * The store must know its role before it loads, so setId comes first. Two calls for one role give
 * two people at work on it.
 */
async function storeOf(roleId: string) {
  const store = container.resolve(PermissionSettingStore)
  store.setId(roleId)
  await store.loadPermissions()
  return store
}
/**
 * Searches the tree depth first and returns the first item with the code. Items without children
 * count as having an empty list.
 */
const find = (items: PermissionItem[], code: string): PermissionItem | undefined => {
  for (const item of items) {
    const found = item.code === code ? item : find(item.childItems ?? [], code)
    if (found) return found
  }
  return undefined
}
/**
 * Takes away the right to change roles in the app only; the role on the server keeps it.
 */
const mayNoLongerUpdate = () => {
  const rights = useGlobalData(PermissionSvc)
  rights.permissionIds = rights.permissionIds.filter(id => id !== update)
}

test('two roles added in a row from one open form', async () => {
  const navigation = openScreens(screens)
  navigation.push('RoleManageScreen')
  await press('新增岗位')
  // A role that isn't saved yet has no id to which rights could be tied, so the entry for them is
  // absent.
  expect(screen.queryByText('菜单权限')).toBeNull()
  const name = () => screen.findByLabelText('岗位名称') as Promise<HTMLInputElement>
  for (const added of ['裁床主管', '质检']) {
    fireEvent.change(await name(), {target: {value: added}})
    await press('保存')
    // The emptied field shows that the role is saved and the form is ready. Without this wait the
    // second name could be typed while the first is still being saved.
    await waitFor(async () => expect((await name()).value).toBe(''))
  }
  navigation.goBack()
  await screen.findByText('裁床主管')
  await screen.findByText('质检')
  expect(screen.queryByText('菜单权限')).toBeNull()
})

test('ticks follow their branch, and reach the app at once where they are the own role', async () => {
  const {basic, process} = permissionMap.workbench
  const roleId = await newRole('仓管')
  const store = await storeOf(roleId)
  expect(store.getAllSelectedTargetids()).toEqual([])

  const workbench = store.permissions.find(({code}) => code === permissionMap.workbench.id)
  store.selectedOneItem(workbench, 0)
  // The first list is filled by now and can be read at once. The second is a function because its
  // level is filled only when the card below is selected.
  const [level1, level2] = [store.levels[1] ?? [], () => store.levels[2] ?? []]
  const card = level1.find(({code}) => code === basic.id) as PermissionItem
  store.selectedOneItem(card, 1)
  const colors = level2().find(({code}) => code === basic.colorManger.id) as PermissionItem
  const {add, update, disabled, id} = basic.colorManger
  // Selecting an item merely opens its branch on the next level; ticking is left to
  // handleChildren.
  store.selectedOneItem(colors, 2)
  store.handleChildren(colors, 2)
  // A tick on the colours reaches both ways: up to the workbench and its basic group, down to add,
  // update and disable.
  const granted = [permissionMap.workbench.id, basic.id, id, add.id, update.id, disabled.id]
  expect(store.getAllSelectedTargetids()).toEqual(granted)
  store.handleChildren(colors, 2)
  // Taking the tick off clears the branch below but leaves the two groups above as they are.
  expect(store.getAllSelectedTargetids()).toEqual([permissionMap.workbench.id, basic.id])
  store.handleChildren(colors, 2)

  useGlobalData(UserStore).user.roleIds = roleId
  const asked = () => app.sentKeys().filter(key => key === 'getCurrentRoleFuncList').length
  // Counted just before saving, so the one further request can only come from the save, which
  // reads the user's rights anew because the role is his own.
  const before = asked()
  await store.savePositionPermissions()
  expect(asked()).toBe(before + 1)
  expect(await codesOf(roleId)).toEqual(granted)
  expect(find(store.permissions, process.id)?.checked).toBe(false)
  // What was saved is saved, also where the user's own rights can't be read anew.
  app.answers['qz-fact-erp-getCurrentRoleFuncList'] = refusal
  await store.savePositionPermissions()
})

test('who is given an entry of the workbench is given the group in which he finds it', async () => {
  const {processManage, id} = permissionMap.workbench.process
  const {production} = permissionMap.workbench
  const store = await storeOf(await newRole('工艺'))
  // Has to be called from the top down, as each selection fills the level that the next one
  // searches.
  const select = (code: string, level: number) => {
    const item = store.levels[level]?.find(item => item.code === code) as PermissionItem
    store.selectedOneItem(item, level)
    return item
  }
  select(permissionMap.workbench.id, 0)
  select(id, 1)
  select(processManage.id, 2)
  const add = select(processManage.add.id, 3)
  store.handleChildren(add, 3)
  // The last code was never selected: the group of production comes along because the entry is
  // found there.
  const granted = [permissionMap.workbench.id, id, processManage.id, processManage.add.id, production.id]
  expect(store.getAllSelectedTargetids()).toEqual(granted)

  // It stays as long as the entry does.
  store.handleChildren(select(production.id, 1), 1)
  expect(store.getAllSelectedTargetids()).toEqual(granted)
  select(id, 1)
  // The order matters: only when the entry has lost its tick can the group lose its own. The two
  // groups above the entry remain.
  store.handleChildren(select(processManage.id, 2), 2)
  store.handleChildren(select(production.id, 1), 1)
  expect(store.getAllSelectedTargetids()).toEqual([permissionMap.workbench.id, id])

  // Flows are a tab of the processes' screen.
  const {processFlow} = permissionMap.workbench.process
  select(id, 1)
  store.handleChildren(select(processFlow.id, 2), 2)
  // One tick draws a chain: the flows need the screen of the processes, and that in turn needs the
  // group of production.
  expect(store.getAllSelectedTargetids()).toEqual(expect.arrayContaining([processManage.id, production.id]))

  const {productSum, statistics, id: reports} = permissionMap.statistics
  select(reports, 0)
  store.handleChildren(select(productSum.id, 1), 1)
  // The same rule holds among the reports, where productSum brings the group of statistics with
  // it.
  expect(find(store.permissions, statistics.id)?.checked).toBe(true)
})

const managerId = async () => String((await roles()).find(({code}) => code === 'gm')?.id)

test('who is no general manager ticks only what he may do himself', async () => {
  const {colorManger} = permissionMap.workbench.basic
  const roleId = await newRole('文员')
  const store = await storeOf(roleId)
  const rights = useGlobalData(PermissionSvc)
  // The user lacks one right in the middle of the branch that is ticked below, so the tick has to
  // pass over it and still reach its neighbours.
  rights.permissionIds = rights.permissionIds.filter(id => id !== colorManger.update.id)
  const {user} = useGlobalData(UserStore)
  user.roleCodes = ''
  store.selectedOneItem(
    store.permissions.find(({code}) => code === permissionMap.workbench.id),
    0,
  )
  const colors = find(store.permissions, colorManger.id) as PermissionItem
  store.handleChildren(colors, 2)
  const codes = store.getAllSelectedTargetids()
  expect(codes).toEqual(expect.arrayContaining([colorManger.id, colorManger.add.id]))
  expect(codes).not.toContain(colorManger.update.id)
  // The item is still in the tree; it just can't be ticked.
  expect(store.canTick(find(store.permissions, colorManger.update.id) as PermissionItem)).toBe(false)
})

test('a role keeps its rights when its tree could not be loaded, and from whoever may only look', async () => {
  const gm = await managerId()
  const rights = (await codesOf(gm)).length
  app.answers['qz-fact-erp-func-tree'] = refusal
  const navigation = openScreens(screens)
  navigation.push('PermissionSettingScreen', {id: gm})
  await screen.findByRole('button', {name: '重试'})
  // Saving what never loaded would store an empty choice and strip the role of all its rights, so
  // only a retry is offered.
  expect(screen.queryByRole('button', {name: '保存'})).toBeNull()

  delete app.answers['qz-fact-erp-func-tree']
  mayNoLongerUpdate()
  navigation.push('RoleManageDetailScreen', {id: gm})
  await press(/菜单权限/)
  // Waiting for the tree comes first. Before it is drawn the buttons would be missing in any case,
  // and the checks below would prove nothing.
  await screen.findByRole('checkbox', {name: '库存'})
  expect(screen.queryByRole('button', {name: '保存'})).toBeNull()
  expect(screen.queryByRole('button', {name: '重置'})).toBeNull()
  expect(await codesOf(gm)).toHaveLength(rights)
})

test('a reset begins anew: at the first tab, without what was ticked, and with what it gave the user himself', async () => {
  const gm = await managerId()
  const {id} = permissionMap.workbench.provider
  // The role loses the right for providers on the server, and then the user's own rights are read
  // anew, so that he lacks it too. The reset has to give it back to both.
  const codes = (await codesOf(gm)).filter(code => code !== id)
  await container.resolve(UserApi).savePositionPermissions({jsonParam: {roleId: gm, funcCodes: codes}})
  await useGlobalData(PermissionSvc).loadPermissionIds()
  openScreens(screens).push('PermissionSettingScreen', {id: gm})
  fireEvent.click(await screen.findByRole('tab', {name: '工作台'}))
  // This click is never saved; the reset must discard it, which the last check sees from the tick
  // on 基础.
  fireEvent.click(screen.getByRole('checkbox', {name: '基础'}))
  await press('重置')
  await press('确定')
  // The return to the first tab shows that the tree was built anew. The test then has to open 工作台
  // again to see its boxes.
  await waitFor(() => expect(screen.getByRole('tab', {selected: true}).textContent).toBe('首页'))
  await waitFor(() => expect(useGlobalData(PermissionSvc).hasPermission(id)).toBe(true))
  fireEvent.click(screen.getByRole('tab', {name: '工作台'}))
  for (const name of ['基础', '厂商'])
    expect(screen.getByRole('checkbox', {name}).getAttribute('aria-checked'), name).toBe('true')
})

test('a sensitive column is given and taken by its switch', async () => {
  const roleId = await newRole('采购')
  // Gives the body of the latest save of columns, or undefined as long as there was none.
  const columns = async () => app.sent.findLast(({apiKey}) => apiKey.endsWith('saveRoleColumnConfig'))?.jsonParam
  openScreens(screens).push('SensitiveSettingScreen', {id: roleId})
  const cost = await screen.findByRole('switch', {name: '成本价'})
  fireEvent.click(cost)
  await waitFor(async () => expect((await columns())?.columns).toMatchObject([{columnName: 'costPrice', ctrlBit: 7}]))
  await waitFor(() => expect((cost as HTMLInputElement).checked).toBe(true))

  app.answers['qz-fact-erp-role-column-permission-saveRoleColumnConfig'] = refusal
  fireEvent.click(cost)
  await screen.findByText(refusal.msg)
  // The refused change must not show: the server still has the column granted, so the switch stays
  // on.
  expect((cost as HTMLInputElement).checked).toBe(true)
})

/** From now on the owner has another role, with these functions alone. */
function demote(...funcCodes: string[]) {
  const {books, owner} = app
  const {id} = books.save('role', {mainBean: {name: '文员'}})
  books.change('role', id, {funcCodes: funcCodes.join()})
  // The new role replaces whatever roles the owner had. All this happens on the server, so the app
  // goes on with the old rights until it hears of the change.
  books.change('staff', owner.id, {roleIds: String(id)})
}

test('what was granted or taken is heard with the next answer, whatever that is about', async () => {
  const rights = useGlobalData(PermissionSvc)
  const {staffManger, roleManger} = permissionMap.mine
  await roles()
  demote(staffManger.id, roleManger.id)
  // The demotion is done, but no answer has arrived since, so the app still believes in the old
  // right.
  expect(rights.hasPermission(update)).toBe(true)
  await roles()
  // A request about roles is enough: its answer makes the app load the rights of its user.
  await waitFor(() => expect(rights.permissionIds).toEqual([staffManger.id, roleManger.id]))
  const asked = app.sentKeys().length
  await roles()
  // One more call means one more request. If the app loaded the rights after every answer, there
  // would be two.
  expect(app.sentKeys()).toHaveLength(asked + 1)
})

test('what its user may not give stands in choosers and among sensitive columns, and can’t be changed there', async () => {
  const {staffManger, roleManger} = permissionMap.mine
  const roleId = await newRole('采购')
  demote(staffManger.id, staffManger.add.id, roleManger.id, update)
  await useGlobalData(PermissionSvc).loadPermissionIds()
  const navigation = openScreens({...screens, StaffDetailScreen})
  navigation.push('SensitiveSettingScreen', {id: roleId})
  // The user may change roles, but the cost price is not among his own rights, so he can't pass it
  // on.
  expect(((await screen.findByRole('switch', {name: '成本价'})) as HTMLInputElement).disabled).toBe(true)

  navigation.push('StaffDetailScreen')
  await press(/岗位/)
  const row = async (name: string) => (await screen.findByRole('checkbox', {name})) as HTMLElement
  // Both rows are clicked, but only one takes the tick. The general manager has rights that this
  // user lacks, while the new role 采购 has none at all.
  for (const name of ['总经理', '采购']) fireEvent.click(await row(name))
  expect((await row('总经理')).getAttribute('aria-checked')).toBe('false')
  expect((await row('采购')).getAttribute('aria-checked')).toBe('true')
})

test('two people who change one role take nothing from each other', async () => {
  const {fabric, accessories} = permissionMap.homePage.stock
  const roleId = await newRole('仓管')
  // Both stores load before either saves, so each starts from the same empty role.
  const [first, second] = [await storeOf(roleId), await storeOf(roleId)]
  const tick = (store: PermissionSettingStore, code: string) =>
    store.handleChildren(find(store.permissions, code) as PermissionItem, 2)
  tick(first, fabric.id)
  await first.savePositionPermissions()
  tick(second, accessories.id)
  // The refusal also brings the other's change into the second store and leaves its own tick in
  // place, so saving once more stores fabric and accessories together.
  await expect(second.savePositionPermissions()).rejects.toThrow('别人刚刚修改了')
  await second.savePositionPermissions()
  const both = await codesOf(roleId)
  expect(both).toEqual(expect.arrayContaining([fabric.id, accessories.id]))

  // What one has taken away the other doesn't give back.
  tick(first, fabric.id)
  // The first store knows only its own save and not the accessories added since, so it is told in
  // its turn. The repeated save takes fabric away and leaves accessories alone.
  await expect(first.savePositionPermissions()).rejects.toThrow('别人刚刚修改了')
  await first.savePositionPermissions()
  expect(await codesOf(roleId)).toEqual(both.filter(code => code !== fabric.id))
})

test('who saves a role again after a lost answer hears nothing of others', async () => {
  const {fabric, accessories} = permissionMap.homePage.stock
  const roleId = await newRole('仓管')
  const store = await storeOf(roleId)
  const tick = (code: string) => store.handleChildren(find(store.permissions, code) as PermissionItem, 2)
  tick(fabric.id)
  // The method is handed over without its store, so it must keep its own this. The server has the
  // tick although the store heard nothing.
  await loseAnswer(store.savePositionPermissions)
  // The server now differs from what the store loaded, but by the store's own doing. It must
  // recognise this and not blame another user.
  await store.savePositionPermissions()
  tick(accessories.id)
  await loseAnswer(store.savePositionPermissions)
  tick(fabric.id)
  // This save is not a plain repeat: accessories may be stored already, and fabric has lost its
  // tick since. The store has to accept its lost save as its own and still send the newer state,
  // so accessories stays and fabric goes.
  await store.savePositionPermissions()
  const codes = await codesOf(roleId)
  expect(codes).toContain(accessories.id)
  expect(codes).not.toContain(fabric.id)
})
