/*
 * Signs in somebody with a chosen set of functions and checks which operations answer him, which
 * refuse with no_right, and which rows and fields are held back. signedIn creates the person with
 * his role 新人 and returns a function that sends his requests; many tests then change that role's
 * funcCodes between two calls, and the next request of the same session already follows them. ask
 * prepares records beside him and reads what is really stored. Where only msgId is compared, the
 * request may still fail for another reason, since many are sent with empty or invented contents.
 */
import {expect, test} from 'vitest'
import type {ApiKey} from '@/core/api/operations'
import {permissionMap} from '@/core/permissionMap'
import {contentOf} from '../../server/docs/bills'
import {published} from '../../server/docs/document'
import {handling} from '../../server/fixed/states'
import {operations} from '../../server/ops'
import {Codes} from '../../server/people/codes'
import {seed} from '../../server/seed'
import {type Row, sql} from '../../server/store/db'
import {type TestFactory, testFactory} from './factory'
import {purchasing} from './purchases'

/** Somebody with these functions signs in; his requests answer whole, refusals included. */
function signedIn({answer, books, house, signIn}: TestFactory, funcCodes: string) {
  const phone = '13911110000'
  const roleId = books.save('role', {mainBean: {name: '新人'}}).id
  books.change('role', roleId, {funcCodes})
  const {id} = books.save('staff', {mainBean: {name: '小新', staffType: 1, roleIds: roleId}})
  books.change('staff', id, {authPhone: phone})
  house.codes = new Codes()
  const sessionId = signIn(phone)
  // The fields come last and would replace the sessionId if they had one, so a request prepared
  // for several people must not carry it along.
  return (apiKey: string, fields: Row = {}) => answer({apiKey, sessionId, ...fields})
}

/** What is everybody's own, and what the app asks before it knows who may do what. */
const forEveryone: ApiKey[] = [
  'qz-fact-erp-getCurrentRoleFuncList',
  'qz-fact-erp-device-info-save',
  'qz-fact-erp-user-setPassword',
  'qz-fact-erp-role-column-permission-getApiColumnConfig',
  'qz-fact-erp-company-info-get',
  'qz-fact-erp-staff-auth-detail',
  'qz-fact-erp-checkUpgrade',
  'qz-fact-erp-switchToTestModel',
  'qz-fact-erp-switchToFormalModel',
  'qz-market-getExamUrl',
  'qz-fac-erp-config-param-getParamVals',
  'qz-fact-erp-config-param-getFabricBaseNumUnit',
]

test('who has no function is refused everything, or told of nothing', () => {
  const ask = signedIn(testFactory(':memory:', seed), '')
  // Each operation is called without any field. The right has to be checked first, or a complaint
  // about a missing field would make the operation count as allowed.
  const allowed = Object.entries(operations).filter(([apiKey, operation]) => {
    if ('open' in operation) return false
    const {msgId, data} = ask(apiKey)
    // An operation with others refuses nobody here but answers with that fixed object. It has to
    // be the very same object, and without a digit other than 0, so that it tells nothing.
    if (!operation.others) return msgId !== 'no_right'
    expect(data).toBe(operation.others)
    expect(JSON.stringify(data)).not.toMatch(/[1-9]/)
    return false
  })
  // The two lists must match exactly: an operation that asks for no right fails here until it is
  // entered in forEveryone.
  expect(allowed.map(([apiKey]) => apiKey).sort()).toEqual([...forEveryone].sort())
})

test('who makes a return smaller than what was paid back for it is asked, and reads how much only if he may see accounts', () => {
  const {books, header, line, red = 0, ...factory} = purchasing()
  const {ask, answer, sessionId} = factory
  const save = (num: number) =>
    ask('fabric-pur-bill-saveBill', {jsonParam: {mainBean: header, details: [{...line(red, num), originalNum: num}]}})
  save(10)
  const {id, ver} = save(-4)
  const acctId = books.save('finAccount', {mainBean: {typeId: 0, name: '现金', acctNo: '1'}}).id
  ask('fin-provider-pay-bill-saveFull', {
    jsonParam: {
      mainBean: {traderId: header.providerId, acctId},
      details: [{relBillId: id, relBillVer: ver, payMoney: -80}],
    },
  })
  const {mainBean, details} = ask('fabric-pur-bill-getFull', {id})
  const [back] = details
  // 80 was paid back for a return of 4. Cut down to 3 it is worth 60, so 20 too much was paid:
  // that is the ¥20 in the message.
  const less = {mainBean, details: [{...back, originalNum: -3, num: -3}]}
  const edit = {apiKey: 'qz-fact-erp-fabric-pur-bill-saveBill', jsonParam: less, sure: ''}
  // This person may change purchases and nothing else, so the same question reaches him without
  // the amount.
  const buyer = signedIn({...factory, books}, permissionMap.workbench.fabrics.purchaseSaleOrder.update.id)
  expect(answer({...edit, sessionId}).msg).toContain('比修改后的多¥20，')
  expect(buyer(edit.apiKey, edit).msg).toContain('比修改后的多，')
})

test('who may only add factories gives an old one no other process', () => {
  const factory = testFactory()
  const {books} = factory
  const [sewing, printing] = ['车缝', '印花'].map(name => books.save('process', {mainBean: {name}}).id)
  const vuzavadId = books.save('processingFactory', {mainBean: {name: '巧手', processIds: String(sewing)}}).id
  const adder = signedIn(factory, permissionMap.workbench.provider.processingFactor.add.id)
  const append = (processIds: number | undefined) =>
    adder('qz-fact-erp-produce-process-factory-appendRelation', {vuzavadId, processIds}).msgId
  // The factory already does the sewing, so adding it again changes nothing and passes; the
  // printing would change an existing factory, which takes more than the right to add one.
  expect([sewing, printing].map(append)).toEqual(['', 'no_right'])
})

test('a field shows only to whom it is meant for, and survives the edits of others', () => {
  const factory = testFactory()
  const {ask, books} = factory
  const {supplier, client} = permissionMap.workbench.provider
  const secrets = {phone: '13911112222', bankCard: '6222023602098765432'}
  const {id} = books.save('provider', {mainBean: {name: '锦绣', typeId: 1, ...secrets}})
  const {id: workerId} = books.save('staff', {mainBean: {name: '黄秀英', staffType: 2, ...secrets}})
  // The right to add clients has nothing to do with suppliers or workers, so it stands for anybody
  // who reads these lists in passing.
  const other = signedIn(factory, client.add.id)
  const rowsOf = (table: string, fields: Row) => other(`qz-fact-erp-${table}-list`, fields).data.rows as Row[]

  expect(ask('provider-get', {id})).toMatchObject(secrets)
  for (const row of [
    other('qz-fact-erp-provider-get', {id}).data,
    ...rowsOf('provider', {}),
    ...rowsOf('staff', {staffType: 2}),
  ]) {
    expect(row).toHaveProperty('name')
    expect(JSON.stringify(row)).not.toMatch(/139111|62220/)
  }
  // Nor can it be guessed at by searching or sorting.
  expect(rowsOf('provider', {searchToken: '1391111'})).toEqual([])
  // A filter on a hidden field is ignored, not applied. If no row came back, trying one number
  // after another would reveal the right one.
  expect(rowsOf('provider', {bankCard: 'another'})).toHaveLength(1)
  expect(ask('provider-list', {searchToken: '1391111'}).rows).toHaveLength(1)

  // Who changes suppliers reads where their money goes, but the phone number only beside the list of them.
  const [role] = books.where('role', {name: '新人'})
  books.change('role', role?.id ?? 0, {funcCodes: supplier.update.id})
  const {phone: _phone, ...seen} = secrets
  expect(other('qz-fact-erp-provider-get', {id}).data).toMatchObject(seen)
  expect(other('qz-fact-erp-provider-get', {id}).data).not.toHaveProperty('phone')
  // He can't see the phone, so the 1 he sends for it is dropped and the stored number stays. The
  // card goes back as he read it.
  other('qz-fact-erp-provider-save', {jsonParam: {id, name: '新锦绣', typeId: 1, phone: '1', ...seen}})
  expect(ask('provider-get', {id})).toMatchObject({name: '新锦绣', ...secrets})
  expect(ask('staff-getStaff', {id: workerId})).toMatchObject(secrets)
})

test('who only takes in awaited garments hears nothing of those that were bought', () => {
  const factory = testFactory(':memory:', seed)
  const {db, books} = factory
  // A purchase without relBillId was simply bought; one with it belongs to another bill, and its
  // garments were awaited.
  const [bought, awaited] = ['is null', '> 0'].map(
    isOf => db.get({text: `select id from garmentPurBill where relBillId ${isOf}`, values: []})?.id,
  )
  const {order} = permissionMap.workbench
  const other = signedIn(factory, order.wattingForPurin.id)
  const bill = (operation: string, fields: Row = {}) =>
    other(`qz-fact-erp-mat-product-pur-bill-${operation}` as ApiKey, fields)
  // The four places tell whether the list shows any supplier, whether each of the two bills can be
  // read, and whether the last price is given.
  const told = () => [
    bill('list', {pageSize: 0}).data.rows.some((row: Row) => row.providerId),
    ...[bought, awaited].map(id => bill('getFull', {id}).code),
    bill('detail-getBatchLastPrice', {productIds: 1, providerId: 1}).code,
  ]
  expect(told()).toEqual([false, -1, 0, -1])
  const [role] = books.where('role', {name: '新人'})
  books.change('role', role?.id ?? 0, {funcCodes: order.productPurIn.id})
  expect(told()).toEqual([true, 0, 0, 0])
})

test('who only enters orders takes money for them, but pays none out and gives none away', () => {
  const factory = testFactory(':memory:', seed)
  const {ask, books, db} = factory
  const {fin, order} = permissionMap.workbench
  const traderId = books.save('client', {mainBean: {name: '云裳'}}).id
  const acctId = books.save('finAccount', {mainBean: {typeId: 0, name: '现金', acctNo: '1'}}).id
  // Two balance adjustments, one up and one down. Their ids are sent as orderId later on, to try
  // whether something that is no order passes as one.
  const [adjusted, back] = [100, -240].map(
    money => ask('fin-trader-balance-adjust-save', {jsonParam: {traderId, money}}).id as number,
  )
  const {id: owed, rest: cents} =
    db.get<Row>(sql`select id, rest from invoice join salesOrder using (id) where rest > 0`) ?? {}
  // The rest is stored in cents. The 10 taken off are settled by the first allowed payment, 5 in
  // money and 5 as favour, so this is what is still open when tries() runs.
  const rest = cents / 100 - 10
  const other = signedIn(factory, '')
  const [role] = books.where('role', {name: '新人'})
  const settle = (orderId: unknown, more: Row) =>
    other('qz-fact-erp-fin-client-pay-bill-save-by-salesOrder', {jsonParam: {orderId, acctId, aheadMoney: 0, ...more}})
  // Three things that go beyond taking money for an order: paying money out, giving away the whole
  // rest, and taking money for an adjustment.
  const tries = () => [
    settle(back, {payMoney: -240}).code,
    settle(owed, {payMoney: 0, favorMoney: rest, restMoney: rest}).code,
    settle(adjusted, {payMoney: 5}).code,
  ]
  books.change('role', role?.id ?? 0, {funcCodes: order.saleOrder.add.id})
  expect(settle(owed, {payMoney: 5, favorMoney: 5}).code).toBe(0)
  expect(tries().every(code => code < 0)).toBe(true)
  // Nor nearly all of it.
  expect(settle(owed, {payMoney: 0, favorMoney: rest - 1, restMoney: rest}).code).toBeLessThan(0)
  // With the right to receive money all three pass. The amounts still fit, so the refused attempts
  // have left nothing behind.
  books.change('role', role?.id ?? 0, {funcCodes: fin.recBill.add.id})
  expect(tries()).toEqual([0, 0, 0])
})

test('what clients owe is told by a right on 应收, what the factory owes by one on 应付, and changed by nobody else', () => {
  const factory = testFactory()
  const {ask, books} = factory
  const {finBill, recBill} = permissionMap.workbench.fin
  const adjust = (traderId: number) => ({jsonParam: {traderId, money: 5}})
  const traders = [
    books.save('provider', {mainBean: {name: '锦绣', typeId: 1}}).id,
    books.save('processingFactory', {mainBean: {name: '巧手'}}).id,
    books.save('client', {mainBean: {name: '云裳'}}).id,
  ]
  const adjustments = traders.map(id => ask('fin-trader-balance-adjust-save', adjust(id)).id as number)
  const other = signedIn(factory, '')
  const [role] = books.where('role', {name: '新人'})
  const may = (...rights: {id: string}[]) =>
    books.change('role', role?.id ?? 0, {funcCodes: rights.map(({id}) => id).join()})
  const call = (operation: string, fields: Row = {}) => other(`qz-fact-erp-fin-trader-${operation}` as ApiKey, fields)
  // Each list holds places in traders: 0 the supplier, 1 the processing factory, 2 the client. In
  // order: who stands in the accounts, who in the adjustments, whose adjustment can be read, for
  // whom one can be saved, and whose can be deleted. The last step really deletes, so a later call
  // starts from less.
  const told = () => [
    ...['acct-list', 'balance-adjust-list'].map(list =>
      call(list)
        .data.rows.map((row: Row) => traders.indexOf(row.traderId))
        .sort(),
    ),
    adjustments.flatMap((id, place) => (call('balance-adjust-get', {id}).code < 0 ? [] : place)),
    traders.flatMap((id, place) => (call('balance-adjust-save', adjust(id)).code < 0 ? [] : place)),
    adjustments.flatMap((id, place) => (call('balance-adjust-delete', {id}).code < 0 ? [] : place)),
  ]
  // recBill and its add show what the client owes, but allow no adjusting and no deleting.
  may(recBill, recBill.add)
  expect(told()).toEqual([[2], [2], [2], [], []])
  may(finBill, finBill.adjust, finBill.invalidAdjust)
  expect(told()).toEqual([
    [0, 1],
    [0, 1],
    [0, 1],
    [0, 1],
    [0, 1],
  ])
  expect(call('acct-list', {traderType: 4, traderId: traders[2]}).data.rows).toEqual([])
  // Nor where a supplier, or what he was adjusted by, is named beside it.
  const [supplier, , client] = traders
  const [his, , clients] = traders.map(id => ask('fin-trader-balance-adjust-save', adjust(id)).id as number)
  // Each request names the supplier or his adjustment, which are within his rights, beside
  // something of the client. The client's part decides, wherever it stands in the request, so all
  // four are refused.
  expect([
    call('balance-adjust-get', {id: clients, traderId: supplier}).code,
    call('balance-adjust-save', {traderId: supplier, jsonParam: {mainBean: adjust(client ?? 0).jsonParam}}).code,
    call('balance-adjust-delete', {id: clients, traderId: supplier}).code,
    call('balance-adjust-delete', {id: his, ids: [clients]}).code,
  ]).toEqual([-1, -1, -1, -1])
  may(finBill, finBill.adjust, finBill.invalidAdjust, recBill)
  // The last list is [2] alone because the adjustments of places 0 and 1 were deleted by the call
  // above and can't be deleted twice. They can still be read.
  expect(told().slice(2)).toEqual([[0, 1, 2], [0, 1, 2], [2]])
})

test('nobody hands on, or takes away, what he may not do himself', () => {
  const factory = testFactory()
  const {ask, books, owner} = factory
  const {staffManger, roleManger, storehouse} = permissionMap.mine
  const mine = [staffManger.add, staffManger.update, staffManger.disable, roleManger.update, roleManger.disable]
  const own = mine.map(({id}) => id)
  const other = signedIn(factory, own.join())
  const roleOf = (name: string, ...funcCodes: string[]) => {
    const {id} = ask('role-save', {jsonParam: {name}})
    ask('saveRoleFunc', {jsonParam: {roleId: id, funcCodes}})
    return id as number
  }
  // lower holds only what he has himself, higher adds a right that he lacks, and costly has no
  // functions at all but a setting for the column costPrice.
  const lower = roleOf('文员', staffManger.add.id)
  const higher = roleOf('仓管', staffManger.add.id, storehouse.add.id)
  const costly = roleOf('核价')
  const costs = {columns: [{columnName: 'costPrice', ctrlBit: 7}]}
  ask('role-column-permission-saveRoleColumnConfig', {jsonParam: {roleId: costly, ...costs}})
  const gm = books.where('role', {code: 'gm'})[0]?.id
  const self = books.where('staff', {name: '小新'})[0]
  const keeper = ask('staff-saveStaff', {jsonParam: {name: '老周', staffType: 1, roleIds: higher}}).id
  const person = (id: unknown, roleIds: unknown) => ({jsonParam: {id, name: '某人', staffType: 1, roleIds}})

  // He may not raise himself or others to a role beyond his own rights, nor take such a role away,
  // as keeper would lose higher for lower. The owner and the role gm are out of his reach, and his
  // own role can't gain a function he lacks. Column settings count like rights: he can neither
  // hand out costly nor write such a setting.
  const refused: [operation: string, fields: Row][] = [
    ['staff-saveStaff', person(self?.id, `${self?.roleIds},${gm}`)],
    ['staff-saveStaff', person(self?.id, `${self?.roleIds},${higher}`)],
    ['staff-saveStaff', person(undefined, gm)],
    ['staff-saveStaff', person(undefined, costly)],
    ['staff-saveStaff', person(keeper, lower)],
    ['staff-saveStaff', person(owner.id, '')],
    ['staff-disableStaff', {id: owner.id}],
    ['staff-add-auth', {staffId: owner.id, phone: '13911119999'}],
    ['saveRoleFunc', {jsonParam: {roleId: self?.roleIds, funcCodes: [...own, storehouse.add.id]}}],
    ['saveRoleFunc', {jsonParam: {roleId: higher, funcCodes: [staffManger.add.id]}}],
    ['saveRoleFunc', {jsonParam: {roleId: gm, funcCodes: own}}],
    ['role-column-permission-saveRoleColumnConfig', {jsonParam: {roleId: lower, ...costs}}],
    ['role-disable', {id: higher}],
    ['role-disable', {id: gm}],
    ['func-init', {}],
  ]
  for (const [operation, fields] of refused)
    expect(other(`qz-fact-erp-${operation}`, fields).msgId, operation + JSON.stringify(fields)).toBe('no_right')

  // Here only things within his rights change: keeper keeps higher and gains lower, and the role
  // higher loses staffManger.add, which he holds himself. These come after the refusals because
  // they change the very staff and roles that those rely on.
  const allowed: [operation: string, fields: Row][] = [
    ['staff-saveStaff', person(undefined, lower)],
    ['staff-saveStaff', person(keeper, `${higher},${lower}`)],
    ['staff-disableStaff', {id: keeper}],
    ['saveRoleFunc', {jsonParam: {roleId: higher, funcCodes: [storehouse.add.id]}}],
    ['role-disable', {id: lower}],
  ]
  for (const [operation, fields] of allowed)
    expect(other(`qz-fact-erp-${operation}`, fields).msg, operation + JSON.stringify(fields)).toBe('')
})

test('who works with pieces does his own step, and sees prices only where they are his work', () => {
  const factory = testFactory(':memory:', seed)
  const {process, production, selfProduce, fin, inv} = permissionMap.workbench
  const {transmit, purin} = permissionMap.homePage.produce
  // Each operation with the rights that open it, one being enough. The table is read both ways:
  // for each right, the operations it opens must be exactly those that list it here.
  const steps = {
    'process-out-bill-batchSave': [process.processOutSource.add],
    'process-out-bill-transmit': [transmit],
    'process-out-bill-deleteBill': [process.processOutSource.invaild],
    'process-receive-bill-saveFull': [process.processOutSourcePurin.add, production.scanPurIn.add],
    'process-receive-bill-deleteBill': [process.processOutSourcePurin.invaild],
    'trade-inv-produce-plan-saveFull': [purin, production.batchPurIn.add],
    'produce-cropping-record-saveFull': [selfProduce.cutSheet.add],
    'produce-cropping-record-getPrintPackageTicketXml': [selfProduce.cutSheet.print, selfProduce.pack.print],
    'produce-plan-takenAwayPackage': [selfProduce.packScan],
    'produce-plan-returnPackage': [selfProduce.packReturn],
    'produce-plan-changeWorker': [selfProduce.pack.transfer],
    'fin-mat-process-price-set': [fin.matProcessPrice.add],
    'fin-staffSalary-staffSalaryDetailByDay': [fin.workerSalary.detail],
    'defectiveRepairBill-saveFull': [inv.repair.out.add],
    'defectiveRepairReceiveBill-saveFull': [inv.repair.in.add],
  }
  const phone = signedIn(factory, purin.id)
  const [role] = factory.books.where('role', {name: '新人'})
  const rights = new Set(Object.values(steps).flat())
  for (const right of rights) {
    factory.books.change('role', role?.id ?? 0, {funcCodes: right.id})
    // The bill is empty and the id may fit nothing, so an allowed request can still fail; it only
    // has to fail with something other than no_right.
    const sent = {mainBean: {}, id: 1}
    const allowed = Object.keys(steps).filter(key => phone(`qz-fact-erp-${key}`, sent).msgId !== 'no_right')
    const own = Object.entries(steps).flatMap(([key, rights]) => (rights.includes(right as never) ? key : []))
    expect([right.name, right.id, allowed]).toEqual([right.name, right.id, own])
  }

  // Whoever may do a step may take it back: with a hand-in goes its wage.
  const mayUndo = [selfProduce.packScan, selfProduce.packReturn].map(right => {
    factory.books.change('role', role?.id ?? 0, {funcCodes: right.id})
    return [handling.out, handling.back].map(did => {
      const [step] = factory.books.where('bundleLog', {did, flag: 1})
      return phone('qz-fact-erp-produce-plan-voidPackageStep', {id: step?.id}).msgId !== 'no_right'
    })
  })
  // Handing out and handing back can each be undone only by the right that allows that step.
  expect(mayUndo).toEqual([
    [true, false],
    [false, true],
  ])

  const [{producePlanId, processId, processVuzavadId} = {}] = factory.books.where('processOutBill', {receiptFlag: 0})
  const work = {producePlanId, processId, processingVuzavadId: processVuzavadId}
  const pricesSeenWith = (right: {id: string}) => {
    factory.books.change('role', role?.id ?? 0, {funcCodes: right.id})
    const answers = ['process-out-bill-list', 'process-receive-bill-list', 'outReceive-prepareForReceive'].map(key =>
      JSON.stringify(phone(`qz-fact-erp-${key}`, work).data),
    )
    // The fields themselves must be missing: a price of 0 or null would still be found by its
    // name.
    return answers.map(answer => /"(price|priceNow|totalSum)":/.test(answer))
  }
  const {basic, order} = permissionMap.workbench
  const planning = [order.productorder, order.productorder.add, order.shoporder.transformPlan]
  const others = [purin, basic.matCode, ...planning]
  // Each right gives three values, one for each answer. The five in others see no price anywhere;
  // the last two see them in all three.
  expect([...others, process.processOutSource, production.scanPurIn].map(pricesSeenWith)).toEqual([
    ...[...others.map(() => false), true, true].map(isSeen => [isSeen, isSeen, isSeen]),
  ])
})

test('each answer says when somebody may do more or less than before', () => {
  const factory = testFactory(':memory:', seed)
  const {statistics} = permissionMap
  const phone = signedIn(factory, statistics.productSum.id)
  const overview = () => phone('qz-fact-report-produce-produceOverview')
  const before = overview()
  expect(before.rights).toMatch(/\w/)
  // The value of rights stays the same as long as the functions do, so a different one is a signal
  // and not chance.
  expect(overview().rights).toBe(before.rights)
  const [role] = factory.books.where('role', {name: '新人'})
  factory.books.change('role', role?.id ?? 0, {funcCodes: statistics.planSum.id})
  // Zeros alone would say that nothing was made.
  const after = overview()
  expect(after.data.producePlanNum).toBe(0)
  expect(after.rights).not.toBe(before.rights)
  // The sums of a report are no list of its styles.
  const {rows, sum} = phone('qz-fact-erp-produce-plan-summaryByProduct', {pageNo: 1, pageSize: 20}).data
  // This right opens the sums of the report but leaves its rows empty, so both are checked
  // together.
  expect([rows, sum.plannedNum > 0]).toEqual([[], true])
})

test('an order is delivered at once only by who may deliver', () => {
  const factory = testFactory()
  const {order, deliver} = permissionMap.workbench
  const sent = {jsonParam: {mainBean: {}, details: [], autoDeliver: '1', deliverInvId: 1}}
  const phone = signedIn(factory, order.saleOrder.add.id)
  // The right to add orders covers the order but not the autoDeliver in it, and the message names
  // delivery as the part that was refused.
  expect(phone('qz-fact-erp-trade-sales-order-saveFull', sent).msg).toContain('发货的权限')
  const [role] = factory.books.where('role', {name: '新人'})
  factory.books.change('role', role?.id ?? 0, {funcCodes: [order.saleOrder.add.id, deliver.deliver.deliver.id].join()})
  expect(phone('qz-fact-erp-trade-sales-order-saveFull', sent).msgId).not.toBe('no_right')
})

test('whoever may settle a trader’s bills may not pay him at will, nor the other way round', () => {
  const {pay, balance} = permissionMap.workbench.fin.finBill
  const mainBean = {traderId: 1, totalMoney: 5}
  const days = {startBillTime: '2027-01-01 00:00:00', endBillTime: '2027-01-31 23:59:59'}
  // The pair says whether a payment is refused without a period and with one: pay needs it to be
  // missing, balance needs it to be there.
  for (const [right, ...refused] of [
    [pay, false, true],
    [balance, true, false],
  ] as const) {
    const ask = signedIn(testFactory(), right.id)
    const pay = (more: Row) => ask('qz-fact-erp-fin-provider-pay-bill-saveFull', {jsonParam: {mainBean, ...more}})
    const blank = {startBillTime: ' ', endBillTime: ' '}
    // Blank dates count as no period, hence the first value of the pair twice.
    expect([{}, blank, days].map(more => pay(more).msgId === 'no_right')).toEqual([refused[0], ...refused])
    // Half a range is neither: no limit would hold.
    for (const half of [{startBillTime: '2027-01-01'}, {endBillTime: '2027-01-31'}, {...days, startBillTime: ' '}])
      expect(pay(half).msg).toContain('开始日期和结束日期')
  }
})

test('who pays sees the bank cards, and who keeps the accounts what is in them', () => {
  const factory = testFactory(':memory:', seed)
  const {books} = factory
  const {finBill, balanceAccount} = permissionMap.workbench.fin
  const phone = signedIn(factory, '')
  const [role] = books.where('role', {name: '新人'})
  const [payment] = books.where('providerPayBill', {})
  books.change('providerPayBill', payment?.id ?? 0, {bankCard: '6222023602098765432'})
  const seen = [finBill, balanceAccount].map(({id}) => {
    books.change('role', role?.id ?? 0, {funcCodes: id})
    const {mainBean} = phone('qz-fact-erp-fin-provider-pay-bill-getFull', {id: payment?.id}).data
    const [account] = phone('qz-fact-erp-fin-account-list').data.rows
    // The presence of the key is checked, not its value, so a field that was sent empty would be
    // noticed as well.
    return [account.name !== '', 'bankCard' in mainBean, 'balMoney' in account]
  })
  expect(seen).toEqual([
    [true, true, false],
    [true, false, true],
  ])
})

test('who works for a plan, or receives what was ordered, does it for nothing else', () => {
  const factory = testFactory(':memory:', seed)
  const {homePage, workbench} = permissionMap
  const {take, back, fabricPuchase, accessoriesPurchase} = homePage.produce
  const {fabrics, accessorieser, order} = workbench
  const plan = {producePlanId: 1}
  const received = {relBillId: 1}
  // mine is the right that holds only with a plan or an order in the header, always the one that
  // needs neither.
  const cases: [operation: string, header: Row, mine: {id: string}, always: {id: string}][] = [
    ['fabric-pur-order-saveBill', plan, fabricPuchase, fabrics.purchaseOrder.add],
    ['accessories-pur-order-saveBill', plan, accessoriesPurchase, accessorieser.purchaseOrder.add],
    ['fabric-pur-order-batchSave', plan, fabricPuchase, fabrics.purchaseOrder.add],
    ['fabric-pur-bill-saveBill', received, fabrics.purchaseOrder.purin, fabrics.purchaseSaleOrder.add],
    ['accessories-pur-bill-saveBill', received, accessorieser.purchaseOrder.purin, accessorieser.purchaseSaleOrder.add],
    ['fabric-taken-bill-saveFull', plan, take, order.pickingout.add],
    ['accessories-taken-bill-refund-saveFull', plan, back, order.pickingout.add],
  ]
  const phone = signedIn(factory, take.id)
  const [role] = factory.books.where('role', {name: '新人'})
  const allowed = (operation: string, mainBean: Row, right: {id: string}) => {
    factory.books.change('role', role?.id ?? 0, {funcCodes: right.id})
    // The header is sent twice because the batch operation takes it from trades and the others
    // from mainBean.
    return phone(`qz-fact-erp-${operation}`, {jsonParam: {mainBean, trades: [{mainBean}]}}).msgId !== 'no_right'
  }
  // The same right is tried with and without the header, so it's the header that makes the
  // difference.
  for (const [operation, header, mine, always] of cases)
    expect(
      [allowed(operation, header, mine), allowed(operation, {}, mine), allowed(operation, {}, always)],
      operation,
    ).toEqual([true, false, true])

  // Who buys for a plan receives and issues that at once only where he may do so.
  const atOnce = (step: string, ...rights: {id: string}[]) => {
    factory.books.change('role', role?.id ?? 0, {funcCodes: rights.map(({id}) => id).join()})
    const jsonParam = {trades: [{mainBean: plan}], [step]: 1}
    return phone('qz-fact-erp-fabric-pur-order-batchSave', {jsonParam}).msgId !== 'no_right'
  }
  // Each step asked for at once needs its own right beside the one to buy for a plan.
  for (const [step, further] of [
    ['autoWarehousing', fabrics.purchaseOrder.purin],
    ['autoTakenOut', take],
  ] as const)
    expect([atOnce(step, fabricPuchase), atOnce(step, fabricPuchase, further)], step).toEqual([false, true])
})

test('whoever stocks in for a reason reads nothing of what goes out, and makes none of it void', () => {
  const factory = testFactory(':memory:', seed)
  const {books} = factory
  const {invInOut} = permissionMap.workbench.inv
  const [out] = books.where('invInOut', {inOutType: 2, flag: 1})
  if (!out) throw new Error('nothing went out')
  // The right to make void is included for his own direction, so a refusal comes from the
  // direction and not from a missing kind of right.
  const mayAll = (way: 'in' | 'out') => [invInOut.id, invInOut[way].id, invInOut[way].invaild.id].join()
  const phone = signedIn(factory, mayAll('in'))
  const types = () => phone('qz-fact-erp-inv-in-out-adjust-findBill', {}).data.rows.map(({inOutType}: Row) => inOutType)
  const read = () => phone('qz-fact-erp-inv-in-out-adjust-getFull', {id: out.id}).msgId
  const remove = () => phone('qz-fact-erp-inv-in-out-adjust-deleteBill', {id: out.id, ver: out.ver}).msgId
  expect([types().includes(2), read(), remove()]).toEqual([false, 'no_right', 'no_right'])
  const [role] = books.where('role', {name: '新人'})
  books.change('role', role?.id ?? 0, {funcCodes: mayAll('out')})
  // The refused deletion left the record as it was, so the same id and ver still serve for the
  // allowed one. It comes last, after the list and the reading.
  expect([types().includes(2), read(), remove()]).toEqual([true, '', ''])
})

test('whoever sees a bill may print it, and reads no price that he may not see', () => {
  const factory = testFactory(':memory:', seed)
  const {books, house} = factory
  const phone = signedIn(factory, permissionMap.homePage.produce.purin.id)
  const config = phone('qz-print-printer-save', {jsonParam: {connectTypeId: 4, params: {proxyId: '8'}}}).data.id
  const print = (operation: string, billId?: number) =>
    phone(`qz-fact-erp-trade-print${operation}`, {printConfigId: config, billId})

  // Only a bill with a price can show that the price was left out.
  const [sent] = books.where('processOutBill', {flag: 1}).filter(bill => bill.price)
  expect(print('ProcessOutBill', sent?.id).msg).toBe('')
  const [, token = ''] = /document\/([\w-]+)/.exec(house.outbox.entries[0]?.url ?? '') ?? []
  const found = published(factory.db, token)
  // The label 单价 stays in the document with an empty value beside it.
  expect(JSON.stringify(found && contentOf(house, found))).toMatch(/"单价",""/)
  expect(print('FabricTakenBill', books.where('materialIssue', {matType: 1, flag: 1})[0]?.id).msg).toBe('')
  expect(print('FabricPurOrder', books.where('fabricPurOrder', {})[0]?.id).msgId).toBe('no_right')
})

test('who only plans sets a style’s processes and materials, and nothing else of it', () => {
  const factory = testFactory(':memory:', seed)
  const {ask, books} = factory
  const {order, basic} = permissionMap.workbench
  const phone = signedIn(factory, order.productorder.add.id)
  const {id = 0} = books.where('style', {flag: 1})[0] ?? {}
  // Read through ask and not through phone, so that what he can't see is compared too.
  const read = () => ask('mat-product-getFull', {id}).product
  const {name, salePrice, processesFlowId} = read()
  const flow = ask('produce-process-flow-findList').rows.find((row: Row) => row.id !== processesFlowId).id
  const change = () => {
    // The captions are there for display and are taken out before the product is sent back.
    const {qzCaption: _, qzDocCaptions: __, ...product} = read()
    const changed = {...product, name: '改名', salePrice: 1, processesFlowId: flow}
    // He sends a new name, a price and no other costs along with the flow. The save passes without
    // a message and takes over the flow alone.
    return phone('qz-fact-erp-mat-product-saveFull', {jsonParam: {product: changed, otherCosts: []}}).msg
  }
  const costs = books.lines('style', 'otherCosts', id).length
  expect(change()).toBe('')
  expect(read()).toMatchObject({name, salePrice, processesFlowId: flow})
  expect(books.lines('style', 'otherCosts', id)).toHaveLength(costs)

  const [role] = books.where('role', {name: '新人'})
  // With the right to change styles the same request takes effect on name and price too.
  books.change('role', role?.id ?? 0, {funcCodes: basic.matCode.update.id})
  expect(change()).toBe('')
  expect(read()).toMatchObject({name: '改名', salePrice: 1})
})

test('what is late is pointed out to those who may see its list', () => {
  const {fabrics, order} = permissionMap.workbench
  const kindsFor = (funcCodes: string) => {
    const ask = signedIn(testFactory(':memory:', seed), funcCodes)
    const {rows} = ask('qz-fact-erp-overdue-getOverdueList', {pageNo: 1, pageSize: 100}).data
    return [...new Set((rows as Row[]).map(row => row.bizTypeName))].sort()
  }
  const forAll = kindsFor(fabrics.purchaseSaleOrder.id)
  expect(forAll).toContain('生产计划')
  // Each of these two rights adds exactly its own kind to the common ones; the right used for
  // forAll adds none.
  expect(kindsFor(fabrics.purchaseOrder.id)).toEqual([...forAll, '面料采购'].sort())
  expect(kindsFor(order.saleOrder.id)).toEqual([...forAll, '客户订单'].sort())
})
