/*
 * Checks on the server who may do what: which apps a role is shown, which requests it is refused,
 * who can sign in, and how rights reach roles when the set of functions grows. Each test builds
 * its own house with `testFactory` and talks to it in two ways. `ask` acts as the owner and throws
 * when refused, while `phoneOf` signs a number in and hands back the raw answer, so `msgId` and
 * `code` can be compared. Within a test the steps share one store, so later expectations build on
 * what earlier requests saved. The last test works on a database file, since it has to be closed
 * and opened again.
 */
import {mkdtempSync, rmSync} from 'node:fs'
import {tmpdir} from 'node:os'
import {expect, test, vi} from 'vitest'
import {permissionMap} from '@/core/permissionMap'
import {entryGroups} from '@/entries/workbench'
import {ownerMobile} from '../../server/house'
import {Codes} from '../../server/people/codes'
import {allFunctionCodes, functionsOf} from '../../server/people/functions'
import {grantNewRights} from '../../server/people/newRights'
import {seed} from '../../server/seed'
import type {Row} from '../../server/store/db'
import {type TestFactory, testFactory} from './factory'

// The app's entries have pictures, which nobody looks at here.
vi.mock('react-native-svg', () => ({}))

/** A second phone. Its requests answer whole, refusals included. */
function phoneOf({answer, house, signIn}: TestFactory, mobile: string) {
  house.codes = new Codes() // nobody waits a minute for the next code
  // Signed in once, with the session kept in the closure. A phone made before a number is
  // withdrawn therefore goes on sending its old session, which is how the tests below meet
  // `session_expired`.
  const sessionId = signIn(mobile)
  return (operation: string, fields: Row = {}) => answer({apiKey: `qz-fact-erp-${operation}`, sessionId, ...fields})
}

const designer = '13800000005'
const [manager, keeper, cutter] = ['13800000002', '13800000003', '13800000004']

test('each example role signs in and sees its own apps', () => {
  const factory = testFactory(':memory:', seed)
  // Rebuilds what the workbench would show: a group must be granted itself before its items are
  // looked at, and each item needs its own right too. Groups left without items are dropped, so an
  // empty card would not appear as a key in the expected objects.
  const apps = (mobile: string) => {
    const codes: string[] = phoneOf(factory, mobile)('getCurrentRoleFuncList').data.rows
    const shown = ({right}: {right: {id: string}}) => codes.includes(right.id)
    const cards = entryGroups.filter(shown).map(({key, items}) => [key, items.filter(shown).map(item => item.key)])
    return Object.fromEntries(cards.filter(([, items]) => items?.length))
  }
  const stock = ['product', 'fabric', 'accessories']
  expect(apps(manager)).toEqual({
    goods: ['mat', 'fabric', 'accessories'],
    production: ['processOutSource', 'processOutSourcePurIn', 'invout', 'processManage', 'produceBatchPurIn'],
    purchase: ['FabricPurchaseOrder', 'AccessoriesPurchaseOrder'],
    inv: stock,
    provider: ['processVuzavad'],
    basic: ['color', 'size'],
    selfProduce: ['cutsheet', 'cutsheetPack', 'cutsheetPackScan', 'cutsheetPackReturn', 'processTrack'],
  })
  expect(apps(keeper)).toEqual({
    production: ['processOutSourcePurIn', 'invout', 'produceBatchPurIn'],
    purchase: [
      'productPurIn',
      'FabricPurchaseOrder',
      'AccessoriesPurchaseOrder',
      'fabricPurchase',
      'accessoriesPurchase',
    ],
    sale: ['deliver'],
    inv: [...stock, 'moveout', 'invAdjust', 'fabricProcess', 'defectiveRepair'],
    provider: ['provider'],
  })
  // A looser check than the others: groups beyond these three may be there, but each list named
  // must match in full.
  expect(apps('13800000007')).toMatchObject({
    sale: ['shoporder', 'order', 'deliver'],
    provider: ['client'],
    fin: ['recPayBill'],
  })
  expect(apps(cutter)).toEqual({inv: ['fabric'], selfProduce: ['cutsheet', 'cutsheetPack']})
  expect(apps(designer)).toEqual({
    goods: ['matNew', 'mat', 'fabric', 'accessories'],
    provider: ['client'],
    basic: ['color'],
  })
  // The owner sees everything, so comparing the number of items is enough and no list has to be
  // kept up as apps are added.
  expect(Object.values(apps(ownerMobile)).flat()).toHaveLength(entryGroups.flatMap(group => group.items).length)
})

/** Who may make something, by any of these; how it is seen, and corrected or made void. */
const made: [made: string, seen: string, corrected: string][] = [
  ['fabric-pur-order-batchSave', 'fabric-pur-order-list', 'fabric-pur-order-deleteBill'],
  ['accessories-pur-order-saveBill', 'accessories-pur-order-list', 'accessories-pur-order-deleteBill'],
  ['fabric-pur-bill-saveBill', 'fabric-pur-bill-list', 'fabric-pur-bill-deleteBill'],
  ['mat-product-pur-bill-saveFull', 'mat-product-pur-bill-list', 'mat-product-pur-bill-deleteBill'],
  ['produce-plan-saveFull', 'produce-plan-findBill', 'produce-plan-modifyProducePlan'],
  ['produce-plan-saveFull', 'produce-plan-findBill', 'produce-plan-delete'],
  ['produce-cropping-record-saveFull', 'produce-cropping-record-list', 'produce-cropping-record-deleteRecord'],
  ['trade-inv-produce-plan-saveFull', 'produce-plan-findBill', 'trade-inv-produce-plan-deleteBill'],
  ['fabric-taken-bill-saveFull', 'fabric-taken-bill-list', 'fabric-taken-bill-deleteBill'],
  ['process-out-bill-batchSave', 'process-out-bill-list', 'process-out-bill-deleteBill'],
  ['process-receive-bill-saveFull', 'process-receive-bill-list', 'process-receive-bill-deleteBill'],
  ['inv-move-out-saveFull', 'inv-move-out-list', 'inv-move-out-delete'],
  ['inv-adjust-saveFull', 'inv-adjust-findBill', 'inv-adjust-deleteBill'],
  ['trade-sales-order-saveFull', 'trade-sales-order-findBill', 'trade-sales-order-deleteBill'],
  ['trade-sales-deliver-saveFull', 'trade-sales-deliver-findBill', 'trade-sales-deliver-deleteBill'],
  ['fin-client-pay-bill-save-by-salesOrder', 'fin-client-pay-bill-list', 'fin-client-pay-bill-deleteBill'],
]

test('whoever makes something by an example role also finds it, and can correct it', () => {
  const factory = testFactory(':memory:', seed)
  // Each person yields one row: whether they can make anything, followed by a text for each
  // request they lack. The extra brackets keep that row whole, as `flatMap` takes off one level.
  const found = [manager, keeper, cutter, designer, '13800000007'].flatMap(mobile => {
    const phone = phoneOf(factory, mobile)
    // Anything but `no_right` counts as allowed, even a failure over the nearly empty fields or an
    // id that isn't there. This works only while the right is checked before the content of a
    // request.
    const may = (operation: string) =>
      phone(operation, {id: 1, jsonParam: {mainBean: {}}, mainBean: {}}).msgId !== 'no_right'
    const makes = made.filter(([make]) => may(make))
    // If the cutter could save a cropping record but not list it, his row would be `[true,
    // 'produce-cropping-record-saveFull: produce-cropping-record-list']`.
    const blind = makes.flatMap(([make, see, correct]) =>
      [see, correct].filter(operation => !may(operation)).map(operation => `${make}: ${operation}`),
    )
    return [[makes.length > 0, ...blind]]
  })
  // A lone `true` means that nothing is missing. The designer's `false` says she makes none of the
  // listed things, so there is nothing for her to find or correct.
  expect(found).toEqual([[true], [true], [true], [false], [true]])
  // Taking money from clients shows nobody what is paid to others.
  const seller = phoneOf(factory, '13800000007')
  for (const operation of ['list', 'deleteBill'])
    expect(seller(`fin-provider-pay-bill-${operation}`, {id: 1}).msgId).toBe('no_right')
})

test('a role changes what it was granted, and what its own forms let it add', () => {
  const factory = testFactory(':memory:', seed)
  const idOf = (operation: string, searchToken = '') => factory.ask(operation, {searchToken}).rows[0].id
  const worker = idOf('staff-listByProcess')
  const color = factory.ask('dict-list', {typeId: 601}).rows[0].id
  const phones = Object.entries({manager, keeper, cutter, designer}).map(
    ([name, mobile]) => [name, phoneOf(factory, mobile)] as const,
  )
  // The names in `allowed` must stand in the order of `phones`, since the arrays are compared in
  // order. One operation can be judged by its fields: `dict-save` is open to different roles
  // depending on `typeId`, and `processing-factory-save` lets the keeper add a factory but not
  // change one that has an id.
  const cases: [operation: string, fields: Row, allowed: string[]][] = [
    ['dict-save', {jsonParam: {typeId: 601, codeName: '新色'}}, ['manager', 'designer']],
    ['dict-save', {jsonParam: {typeId: '13009', codeName: '20mm'}}, ['designer']],
    ['dict-save', {jsonParam: {typeId: '13016', codeName: '借用'}}, ['keeper']],
    ['dict-disable', {id: color}, ['manager', 'designer']],
    ['inventory-save', {jsonParam: {name: '新仓', typeId: 1}}, []],
    ['processing-factory-save', {jsonParam: {name: '新厂'}}, ['manager', 'keeper']],
    ['processing-factory-save', {jsonParam: {id: idOf('processing-factory-list'), name: '改名'}}, ['manager']],
    ['staff-disableStaff', {id: worker}, ['manager']],
    ['staff-disableStaff', {id: idOf('staff-list', '徐静')}, []],
    ['staff-saveStaff', {jsonParam: {staffType: 1, name: '新员工'}}, []],
    ['saveRoleFunc', {jsonParam: {roleId: idOf('role-list'), funcCodes: []}}, []],
    ['staff-add-auth', {staffId: worker, phone: '13800000009'}, []],
    ['processing-factory-unbindProcessVuzavad', {id: idOf('processing-factory-list')}, ['manager']],
  ]
  for (const [operation, fields, allowed] of cases) {
    // Every phone sends the request for real, so an allowed one may run several times on the same
    // store. A second `dict-save` of the same colour may fail for another reason and still counts
    // as allowed.
    const passed = phones.filter(([, phone]) => phone(operation, fields).msgId !== 'no_right')
    const who = passed.map(([name]) => name)
    expect(who, operation + JSON.stringify(fields)).toEqual(allowed)
  }
  // Nobody but a general manager reads the numbers of others.
  for (const [, phone] of phones) expect(phone('staff-auth-detail', {}).data.details).toHaveLength(1)
  // Even the owner may not do this: somebody listed by process cannot be turned into staff of type
  // 1, whatever else is sent along.
  const asStaff = {id: worker, staffType: 1, name: '改成员工', roleIds: idOf('role-list')}
  expect(() => factory.ask('staff-saveStaff', {jsonParam: asStaff})).toThrow('不能互换')
})

test('the general manager decides who signs in, and somebody always can', () => {
  const factory = testFactory()
  const {ask, books, owner} = factory
  const roleId = books.where('role', {code: 'gm'})[0]?.id
  const person = {staffType: 1, code: '9', roleIds: roleId, phone: '13911112222'}
  const staffId = ask('staff-saveStaff', {jsonParam: {...person, name: '小陈'}}).val
  // The number entered with the person does not authorise them yet: they are still found with
  // `authFlag: 0`, and `staff-add-auth` has to follow.
  expect(ask('staff-list', {authFlag: 0, flagGte: 1}).rows).toMatchObject([{id: staffId}])
  expect(() => ask('staff-add-auth', {staffId, phone: '1391111222'})).toThrow('请输入有效的手机号')
  expect(() => ask('staff-add-auth', {staffId, phone: ownerMobile})).toThrow('该手机号已授权给厂长')
  // Blanks in a number are dropped before it is stored, as the detail below shows. The ten digits
  // tried above are refused.
  ask('staff-add-auth', {staffId, phone: '139 1111 2222'})
  expect(ask('staff-auth-detail', {searchToken: '小陈'})).toEqual({
    details: [{phone: '13911112222', staffId, staffName: '小陈', flag: 1}],
  })

  const phone = phoneOf(factory, '13911112222')
  // Moving the person to another number must end the session opened with the old one.
  ask('staff-del-auth', {staffId})
  ask('staff-add-auth', {staffId, phone: '13911113333'})
  expect(phone('role-list').msgId).toBe('session_expired')
  const second = phoneOf(factory, '13911113333')
  ask('staff-disableStaff', {id: staffId})
  // Goes through `answer`, as `ask` would throw, and without a session, as somebody would who is
  // only about to sign in.
  const captcha = factory.answer({apiKey: 'qz-fact-erp-sendCaptcha', mobile: '13911113333'})
  expect(captcha.msg).toContain('已停用')
  ask('staff-enableStaff', {id: staffId})
  // Enabling the person again does not bring back the session that was lost when they were
  // disabled.
  expect(second('role-list').msgId).toBe('session_expired')

  // This person holds the general manager's role too. Only once their number is gone is the owner
  // the last one able to sign in with it, and each change below would lock everybody out.
  ask('staff-del-auth', {staffId})
  const lockouts: [operation: string, fields: Row][] = [
    ['staff-del-auth', {staffId: owner.id}],
    ['staff-saveStaff', {jsonParam: {id: owner.id, name: '厂长', staffType: 1}}],
    ['role-disable', {id: roleId}],
    ['saveRoleFunc', {jsonParam: {roleId, funcCodes: ['2000']}}],
  ]
  for (const [operation, fields] of lockouts) expect(() => ask(operation, fields), operation).toThrow('至少要有一位')
  expect(() => ask('staff-disableStaff', {id: owner.id})).toThrow('不能停用自己')
  // The refused `saveRoleFunc` must not have stored its single code before failing.
  expect(ask('getRoleFunc', {roleId}).funcCodes).toEqual(allFunctionCodes)
})

test('who may only look at roles changes none; a reset completes the general manager alone', () => {
  const factory = testFactory()
  const {ask, books} = factory
  const {roleManger, staffManger} = permissionMap.mine
  const gm = books.where('role', {code: 'gm'})[0]?.id
  const roleId = ask('role-save', {jsonParam: {name: '跟单'}}).val
  const saveCodes = (roleId: unknown, ...funcCodes: string[]) => ask('saveRoleFunc', {jsonParam: {roleId, funcCodes}})
  // Gives the role the right to look at roles without the one to update them, which is what the
  // refusals below depend on.
  saveCodes(roleId, roleManger.id)
  const person = {name: '小陈', code: '9', staffType: 1, roleIds: roleId}
  const staffId = ask('staff-saveStaff', {jsonParam: person}).val
  ask('staff-add-auth', {staffId, phone: '13911112222'})

  const phone = phoneOf(factory, '13911112222')
  const column = 'role-column-permission'
  for (const operation of ['getRoleFunc', `${column}-getRoleColumnConfig`])
    expect(phone(operation, {roleId}).code, operation).toBe(0)
  const changes: [operation: string, jsonParam: Row][] = [
    ['saveRoleFunc', {roleId, funcCodes: []}],
    ['func-init', {}],
    [`${column}-saveRoleColumnConfig`, {roleId, columns: [{columnName: 'costPrice', ctrlBit: 7}]}],
    ['role-save', {id: roleId, name: '改名'}],
  ]
  for (const [operation, jsonParam] of changes) expect(phone(operation, {jsonParam}).msgId, operation).toBe('no_right')

  // Leaves the general manager with just these two update rights. That is accepted, whereas
  // `['2000']` alone is refused in the test above.
  saveCodes(gm, roleManger.update.id, staffManger.update.id)
  ask('func-init')
  expect(ask('getRoleFunc', {roleId: gm}).funcCodes).toEqual(allFunctionCodes)
  expect(ask('getRoleFunc', {roleId}).funcCodes).toEqual([roleManger.id])
})

test('the function tree is the app’s own, and a role’s codes are replaced as a whole', () => {
  const {ask} = testFactory()
  const {rows} = ask('func-tree', {includeSubs: true, terminalBits: '4'})
  // Flattens the tree and checks on the way down that each node names the code of the node it
  // hangs under. Comparing sets afterwards leaves order and repeats out of account.
  const all = (nodes: Row[], parentId = ''): Row[] =>
    nodes.flatMap(node => {
      expect(node.parentId).toBe(parentId)
      return [node, ...all(node.childItems, node.code)]
    })
  expect(new Set(all(rows).map(row => row.code))).toEqual(new Set(allFunctionCodes))
  expect(rows.map((row: Row) => row.value)).toEqual(['首页', '工作台', '看板', '统计', '我的'])

  const roleId = ask('role-save', {jsonParam: {name: '跟单'}}).val
  // Sends the role's id as text, while `getRoleFunc` below asks with the id as it was returned;
  // both must reach the same role.
  const save = (...funcCodes: string[]) => ask('saveRoleFunc', {jsonParam: {roleId: String(roleId), funcCodes}})
  const {invInOut} = permissionMap.workbench.inv
  save('2010', invInOut.id, invInOut.out.add.id)
  // The second save names one code, so `2010` and the right to add from the first are gone rather
  // than merged.
  save(invInOut.id)
  expect(ask('getRoleFunc', {roleId}).funcCodes).toEqual(['2000-10-40'])
  // One unknown code is enough to refuse the save, even beside a known one.
  expect(() => save('2010', '9999')).toThrow('刷新')
  expect(ask('role-list', {flagGte: 0}).rows[0]).not.toHaveProperty('funcCodes')
})

test('an update gives a new right to the general manager, and one that was split off to whoever had that, once', () => {
  const folder = mkdtempSync(`${tmpdir()}/rights-`)
  const file = `${folder}/data.db`
  const {storehouse, department} = permissionMap.mine
  // Of these two rights the general manager will lack both, but only `storehouse.add` is made to
  // look new further down. `department.add` stays recorded as met and so must not come back.
  const [first, without] = [testFactory(file), [storehouse.add.id, department.add.id]]
  const gm = first.books.where('role', {code: 'gm'})[0]?.id ?? 0
  const keeper = first.books.save('role', {mainBean: {name: '仓管'}}).id
  const others = allFunctionCodes.filter(code => !without.includes(code)).join()
  first.books.change('role', gm, {funcCodes: others, columnRights: {}})
  first.books.change('role', keeper, {funcCodes: storehouse.update.id})
  // The version before knew one right less; the other he has taken away himself.
  first.db.exec(`delete from met_right where code in ('${storehouse.add.id}', 'costPrice')`)
  first.db.close()

  // Opening the file again is what hands out the new rights; nothing else is called before the
  // codes are read.
  const {db, books} = testFactory(file)
  const codesOf = (id: number) => books.find('role', id).funcCodes
  expect(codesOf(gm)).toBe(`${others},${storehouse.add.id}`)
  expect(codesOf(keeper)).toBe(storehouse.update.id)
  // Nor does anybody else see what garments cost.
  expect([gm, keeper].map(id => books.find('role', id).columnRights)).toEqual([{costPrice: 7}, {}])

  // Of a function that is split off whole, each part goes to who had it; one that is new there is the manager's.
  const name = ''
  const [update, more] = [
    {id: 'part-20', name},
    {id: 'part-90', name},
  ]
  // `part` comes from the whole storehouse function. The keeper, who holds only its update right,
  // gets `part-20` and neither `part` nor `part-90`. `taken` comes from a right nobody holds here,
  // so nobody gets it, the general manager included.
  const parts = functionsOf({
    part: {id: 'part', name, splitOff: storehouse.id, update, more},
    taken: {id: 'taken', name, splitOff: department.add.id},
    none: {id: 'new', name},
  })
  grantNewRights(db, parts)
  // Anchored at the end, so `taken` slipping in before `new` would fail the match.
  expect(codesOf(gm)).toMatch(/,part,part-20,part-90,new$/)
  expect(codesOf(keeper)).toBe(`${storehouse.update.id},part-20`)
  books.change('role', gm, {funcCodes: others})
  // The same parts were met in the first run, so rights removed since then stay removed.
  grantNewRights(db, parts)
  expect(codesOf(gm)).toBe(others)

  // One that has never kept which it has met was made when there were none but these.
  db.exec('delete from met_right')
  // With nothing recorded as met, the two rights the general manager lacks could be taken for new
  // ones; the codes must stay as they were.
  grantNewRights(db)
  expect([codesOf(gm), codesOf(keeper)]).toEqual([others, `${storehouse.update.id},part-20`])
  // Closed before the folder is deleted, as some systems refuse to remove a file that is still
  // open.
  db.close()
  rmSync(folder, {recursive: true})
})
