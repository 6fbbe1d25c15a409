/*
 * Exercises the store beneath the operations: how a list is filtered, what a save keeps, empties
 * or refuses, how stock follows the bills, and how an older schema gains its new columns. Each
 * test builds its own factory with testFactory and works on books directly or through ask, which
 * sends an operation with its jsonParam. Where the stored value matters and not the answer, db is
 * queried with plain SQL. One test adds a column to table descriptions that outlive it, so it has
 * to take it off again.
 */
import {expect, test} from 'vitest'
import {post} from '../../server/ledger/post'
import {disable, save} from '../../server/ops/common'
import {perform} from '../../server/request/api'
import type {Books} from '../../server/store/books'
import {sql} from '../../server/store/db'
import {ref, text} from '../../server/store/fields'
import {record} from '../../server/store/kind'
import {nameOfAny} from '../../server/store/names'
import {migrate} from '../../server/store/schema'
import {Sent, sentBy} from '../../server/store/sent'
import {infoOf} from '../../server/store/tables'
import {newId} from '../../server/store/write'
import {purchaseData, testFactory} from './factory'

test('a list pages, filters, searches and orders as it is asked to', () => {
  const {books} = testFactory()
  const roles = ['裁剪', '车间', '仓管'].map(name => books.save('role', {mainBean: {name}}).id)
  for (let i = 0; i < 20; i++) {
    // The staff with i = 18 gets the first role twice, and i = 19 gets the second role and the
    // first. So the first role belongs to 0, 3, 6, 9, 12, 15, 18 and 19, which are the 8 counted
    // below, and a double id neither counts nor shows twice.
    const roleIds = [roles[i % 3], i > 17 && roles[0]].filter(Boolean).join(',')
    books.save('staff', {mainBean: {name: i ? `员工${i}` : '100%_棉', staffType: 1, roleIds}})
  }
  const list = (query: object) => books.list('staff', new Sent({staffType: '1', ...query}))
  const names = (query: object) => list(query).rows.map(row => row.name)

  // Owner and twenty: a full last page, then none. "All rows" has no second page.
  expect([list({pageNo: 1, pageSize: 20}).rows.length, list({pageNo: 2, pageSize: '20'}).rows.length]).toEqual([20, 1])
  expect([list({pageSize: 0}).rows.length, list({}).rows.length, list({pageNo: 2, pageSize: 0}).rows.length]).toEqual([
    21, 21, 0,
  ])
  expect(list({pageNo: 1, pageSize: 5}).total).toBe(21)

  expect(new Sent({flags: '0,1,0'}).codes('flags')).toEqual([0, 1])
  // The token is matched letter by letter: as wildcards of SQL's LIKE, %_ would match every name
  // here and 1_ would match 员工10.
  expect(names({searchToken: '%_'})).toEqual(['100%_棉'])
  expect(names({searchToken: '1_'})).toEqual([])
  expect(names({names: '员工3,员工5', orderBy: 'name'})).toEqual(['员工3', '员工5'])
  // An order that is no field of the table is dropped, not passed on to SQL, and the list falls
  // back to newest first.
  expect(names({names: '员工3,员工5', orderBy: 'password; drop table staff'})).toEqual(['员工5', '员工3'])
  // All were entered within a second or two.
  expect(names({orderBy: 'createdDate'})).toEqual(names({orderBy: 'createdDate desc'}).toReversed())
  expect(list({roleIds: roles[0]}).total).toBe(8)
  expect(list({roleIds: String(roles[0]).slice(0, 2)}).total).toBe(0)
  const [shown] = list({name: '员工18', wrapper: 'true'}).rows
  expect(shown?.qzCaption).toMatchObject({roleIds: '裁剪', createdBy: '厂长', flag: '启用', staffType: '员工'})

  const first = list({orderBy: 'id', pageNo: 1, pageSize: 1}).rows[0]
  books.setFlag('staff', first?.id, 0)
  expect([list({flag: 1}).total, list({flagGte: 0}).total, list({flags: '0,1'}).total]).toEqual([20, 21, 21])
  // The upper bound is a bare day and still includes what was entered later on that day.
  expect(list({createdDateGte: '2020-01-01', createdDateLte: first?.createdDate.slice(0, 10)}).total).toBe(21)
})

test('a save empties or keeps what it does not send, and takes no field that is the server’s', () => {
  const {books, ask} = testFactory()
  const provider = {name: '锦绣纺织', typeId: 1, phone: '13912345678'}
  const {id} = books.save('provider', {mainBean: provider})
  // Under its own id the record may keep its name, which without an id is refused as a duplicate
  // further down.
  books.save('provider', {mainBean: {id, name: '锦绣纺织', typeId: '1'}})
  expect(books.find('provider', id).phone).toBeNull()
  expect(() => books.save('provider', {mainBean: provider})).toThrow('已存在')
  expect(() => books.save('provider', {mainBean: {...provider, name: ' '}})).toThrow('请填写供应商名称')
  expect(() => books.save('provider', {mainBean: {...provider, name: 'x', ver: 9, id}})).toThrow('刷新')

  const unit = books.save('dict', {mainBean: {typeId: '13003', codeName: '打', props: {rate: 2}}}).id
  // The props that are not sent survive here, unlike the phone above, and the codeValue that is
  // sent gives way to the entry's own id.
  books.save('dict', {mainBean: {id: unit, codeName: '十二件', codeValue: '7'}})
  expect(books.get('dict', unit).mainBean).toMatchObject({
    codeName: '十二件',
    codeValue: String(unit),
    props: '{"rate":2}',
  })

  const roleId = books.save('role', {mainBean: {name: '杂工', funcCodes: '2000', code: 'gm'}}).id
  expect(books.find('role', roleId)).toMatchObject({funcCodes: '', code: ''})
  expect(ask('fabric-pur-bill-getFull', {id: '0', wrapper: true})).toMatchObject({mainBean: {}, details: []})
})

test('a save empties what its form has a field for, and older apps nothing that came since', () => {
  const [provider, flow] = [infoOf('provider'), infoOf('processFlow')]
  const note = {name: 'note', ...text()}
  const places = [provider.own, provider.all, flow.lists[0]?.columns ?? []]
  // This has to come before testFactory, so that the database is created with the column in its
  // tables.
  for (const columns of places) columns.push(note)
  const {ask, db, books} = testFactory()

  const own = {name: '锦绣纺织', typeId: 1}
  const {id} = ask('provider-save', {jsonParam: {...own, remark: '月结', phone: '13912345678', note: '老客户'}})
  const after = (formFields?: string) => {
    ask('provider-save', {jsonParam: {id, ...own}, formFields})
    const {remark, phone, note} = db.get(sql`select * from provider where id = ${id}`) ?? {}
    return [remark, phone, note]
  }
  // The form names remark but not phone or note. None of the three is sent, so remark is emptied
  // and the other two stay.
  expect(after('id,name,typeId,remark')).toEqual([null, '13912345678', '老客户'])
  // Without formFields the phone goes as well, while note, a column added later than the rest, is
  // kept for an app that can't know it.
  expect(after()).toEqual([null, null, '老客户'])
  expect(after('note,__proto__.note')).toEqual([null, null, null])
  expect(() => ask('provider-save', {jsonParam: {id, typeId: 1}, formFields: 'name,typeId'})).toThrow(
    '请填写供应商名称',
  )

  // Lines too, which this form sends without their ids.
  const [cut, sew] = ['裁剪', '车缝'].map(name => books.save('process', {mainBean: {name}}).id)
  const steps = (formFields: string | undefined, ...details: object[]) => {
    // The first call finds no flow and creates one; later calls save over that same flow.
    const old = books.where('processFlow', {})[0]?.id
    ask('produce-process-flow-saveFull', {jsonParam: {mainBean: {id: old, name: '全流程'}, details}, formFields})
    return db.all(sql`select processId, note from processFlow_details order by id`).map(line => Object.values(line))
  }
  steps(undefined, {processId: cut, note: '先'}, {processId: sew, note: '后'})
  // The lines come back in the other order and without notes. Each finds its old line by processId
  // and keeps that line's note, whether formFields is missing or names only the process.
  for (const names of [undefined, 'details,details.processId'])
    expect(steps(names, {processId: sew}, {processId: cut})).toEqual([
      [sew, '后'],
      [cut, '先'],
    ])
  expect(steps('details.note', {processId: cut}, {processId: sew, note: '再'})).toEqual([
    [cut, null],
    [sew, '再'],
  ])
  // The descriptions outlive this test, so the column is taken off each array again.
  for (const columns of places) columns.pop()
})

test('stock can’t fall below zero, and lines that are left out go', () => {
  const factory = testFactory()
  const {books, db, owner} = factory
  const {providers, warehouses, fabrics, colors} = purchaseData(factory)
  const mainBean = {providerId: providers[0], invId: warehouses[0]}
  const line = {fabricId: fabrics[0], colorId: colors[0], num: 10, price: '1.005'}
  const bill = books.save('fabricPurBill', {mainBean, details: [line, {...line, fabricId: fabrics[1]}]})
  // 10 × 1.005 is 10.05, kept as 1005 cents for each of the two lines. The price isn't rounded to
  // cents before it is multiplied.
  expect(books.find('fabricPurBill', bill.id).totalSum).toBe(2 * 1005)
  for (const purTime of ['0207-01-31', '2207-01-31'])
    expect(() => books.save('fabricPurBill', {mainBean: {...mainBean, purTime}, details: [line]})).toThrow('年份有误')

  const issue = {id: newId(db), factoryId: owner.factoryId, type: 4000, time: '2027-01-02 08:00:00'}
  const taken = {matType: 1 as const, matId: fabrics[0] ?? 0, spec1: colors[0], holder: warehouses[0] ?? 0}
  const take = (num: number) => post(db, issue, {stock: [{...taken, num: -num}]}, String)
  // Quantities are stored in ten-thousandths, so 100_000 is the 10 that was bought, and the stock
  // may reach exactly zero. The try after it runs in a transaction, which undoes the movement when
  // the refusal is thrown.
  take(100_000)
  expect(() => db.transaction(() => take(100_001))).toThrow('库存不足')
  expect(() => books.setFlag('fabricPurBill', bill.id, -1)).toThrow('“面料仓0”的 面料0 色号0 库存不足，还差10')

  const [first, second] = books.lines('fabricPurBill', 'details', bill.id)
  // The refused saves below change nothing, so this ver is still valid for the one that succeeds.
  const edit = {...mainBean, id: bill.id, ver: bill.ver}
  expect(() => books.save('fabricPurBill', {mainBean: edit, details: [{...line, id: 7}]})).toThrow('刷新')
  expect(() => books.save('fabricPurBill', {mainBean: {...edit, ver: ''}, details: [line]})).toThrow('刷新')
  books.save('fabricPurBill', {mainBean: edit, details: [{...line, id: first?.id, num: 12}]})
  expect(books.lines('fabricPurBill', 'details', bill.id)).toMatchObject([{id: first?.id, num: 120_000}])
  // The second line was left out of the save, and the 10 it had brought in are taken out of stock.
  expect(db.get(sql`select num from stock where matId = ${second?.fabricId ?? 0}`)?.num).toBe(0)
})

test('a new bill takes only what is enabled, of the right kind and made; an old one stays as it was', () => {
  const factory = testFactory()
  const {books, ask} = factory
  const {providers, warehouses, fabrics, colors, accounts} = purchaseData(factory)
  const entry = (typeId: string, codeName: string) => books.save('dict', {mainBean: {typeId, codeName}}).id
  const [black, size, number] = [entry('601', '黑色'), entry('605', 'M'), entry('13002', '9#红')]
  const garments = books.save('inventory', {mainBean: {name: '成品仓', typeId: 4}}).id
  const line = {fabricId: fabrics[0], colorId: colors[0], num: 10, price: 1}
  const header = {providerId: providers[0], invId: warehouses[0], billTime: '2027-01-02 08:00:00'}
  const buy = (head: object, lines: object[] = [line]) =>
    books.save('fabricPurBill', {mainBean: {...header, ...head}, details: lines})
  // Each case spoils one thing in an otherwise valid bill, so the message can come from nothing
  // else.
  for (const [head, lines, message] of [
    [{invId: garments}, [line], '“成品仓”不是面料仓'],
    [{}, [{...line, colorId: number}], '面料0没有9#红'],
    [{}, [{...line, colorId: null}], '请选择面料0的颜色'],
    [{}, [{...line, colorId: black}], '“黑色”不是色号'],
    [{}, [{...line, num: ''}], '请输入数量'],
  ] as const)
    expect(() => buy(head, [...lines])).toThrow(message)
  const style = {name: '衬衫', spec1Ids: black, spec2Ids: size}
  expect(() => books.save('style', {mainBean: {...style, season: black}})).toThrow('“黑色”不是季节')

  // A line with 0 is dropped without a word, whereas the empty quantity above is refused.
  const bill = buy({}, [line, {...line, num: 0}])
  const details = books.lines('fabricPurBill', 'details', bill.id).map(({id}) => ({...line, id}))
  expect(details).toHaveLength(1)
  for (const [table, id] of [
    ['provider', providers[0]],
    ['inventory', warehouses[0]],
    ['fabric', fabrics[0]],
  ] as const)
    books.setFlag(table, id ?? 0, 0)
  // The message gathers both the supplier and the fabric at once. warehouses[1] is still enabled,
  // so it isn't named.
  expect(() => buy({invId: warehouses[1]})).toThrow('“供应商0”“面料0”已停用')
  // What is left over goes back to him, out of the warehouse that is to be emptied.
  books.setFlag('fabricPurBill', buy({}, [{...line, num: -10}]).id, -1)
  const edit = {id: bill.id, ver: bill.ver, billTime: '2027-03-04 08:00:00'}
  const moves = () => books.db.get(sql`select count(*) n from stock_move`)?.n
  const before = moves()
  expect(nameOfAny(books.db, details[0]?.id ?? 0)).toBe('面料0 色号0')
  // Only the date of the bill changes, so the save passes although supplier, warehouse and fabric
  // are disabled, and it writes no new stock movement.
  const {ver} = buy(edit, details)
  expect(moves()).toBe(before)
  const payment = {relBillId: bill.id, relBillVer: ver, payMoney: 10}
  ask('fin-provider-pay-bill-saveFull', {
    jsonParam: {mainBean: {traderId: providers[0], acctId: accounts[0]}, details: [payment]},
  })
})

test('a key saves one content: the same again is answered as before, another one is not lost in silence', () => {
  const factory = testFactory()
  const {ask, db} = factory
  const {providers, accounts} = purchaseData(factory)
  // What is in beside travels next to jsonParam, what is in header inside mainBean; a key is
  // understood in either place.
  const pay = (totalMoney: number, beside: object, header = {}) =>
    ask('fin-provider-pay-bill-saveFull', {
      jsonParam: {mainBean: {traderId: providers[0], acctId: accounts[0], totalMoney, ...header}},
      ...beside,
    })
  const first = pay(5, {hashKey: 'a'})
  expect(pay(5, {hashKey: 'a'})).toEqual(first)
  expect(() => pay(6, {hashKey: 'a'})).toThrow(`已保存为“付款单${first.billNo}”`)
  expect(pay(6, {}, {shahKey: 'b'})).toEqual(pay(6, {}, {shahKey: 'b'}))
  // Five calls left two bills, one for each key. The repeats were answered from the first save,
  // and the changed amount was refused.
  expect(db.get(sql`select count(*) n from providerPayBill`)?.n).toBe(2)
})

test('who may change a record can depend on the record', () => {
  const {house, books} = testFactory()
  const [cheap, dear, both] = [{id: 'cheap'}, {id: 'dear'}, {id: 'both'}]
  const rightOf = (typeId: unknown) => (Number(typeId) === 1 ? cheap : dear)
  // For a new record the right follows from what is sent, for an old one from the stored typeId.
  const operation = save('provider', {add: header => rightOf(header.int('typeId')), update: old => rightOf(old.typeId)})
  const remove = disable('provider', old => [rightOf(old.typeId), both])
  const as = (...rights: string[]) => ({
    ...books.who,
    may: ({id}: {id: string}) => ['anyFunction', ...rights].includes(id),
  })
  const ask = (who: typeof books.who, jsonParam: object, what = operation) =>
    perform(house, 'qz-fact-erp-provider-save', what, sentBy({jsonParam}), who) as {id: number}
  const [first, second] = [1, 2].map(typeId => ask(as('cheap', 'dear'), {name: `${typeId}`, typeId}).id)
  expect(() => ask(as('cheap'), {name: '3', typeId: 2})).toThrow('权限')
  // What is stored decides, not what is sent.
  expect(() => ask(as('cheap'), {id: second, name: '2', typeId: 1})).toThrow('权限')
  // cheap covers the first record only, and the second one makes the request fail.
  expect(() => ask(as('cheap'), {ids: [first, second]}, remove)).toThrow('权限')
  ask(as('both'), {ids: [first, second]}, remove)
  expect(books.where('provider', {flag: 0})).toHaveLength(2)
})

test('an older database gets the fields that are new', () => {
  const {db} = testFactory()
  // SQLite refuses to drop a column that an index uses, so the index goes first.
  db.exec('drop index provider_find; alter table provider drop column phone; alter table role drop column funcCodes')
  migrate(db)
  // SQLite raises schema_version with each change of the schema; if it stays the same, the second
  // migrate changed nothing.
  const version = db.get(sql`pragma schema_version`)
  migrate(db)
  expect(db.get(sql`pragma schema_version`)).toEqual(version)
  expect(db.get(sql`select funcCodes from role`)?.funcCodes).toBe('')
})

/** Never called: `npm run check` fails when one of these compiles. */
export function misspelt(books: Books) {
  // @ts-expect-error: a field of a record
  books.find('provider', 1).nmae
  // @ts-expect-error: a table
  books.find('provder', 1)
  // @ts-expect-error: a field to save
  books.save('provider', {mainBean: {nmae: ''}})
  // @ts-expect-error: a table that a field points at
  ref('provder')
  // @ts-expect-error: an option of a field
  record({title: '', fields: {name: text({serach: true})}})
  // @ts-expect-error: a field in an option
  record({title: '', fields: {name: text()}, unique: ['nmae']})
}
