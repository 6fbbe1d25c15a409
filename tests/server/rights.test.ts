import {expect, test} from 'vitest'
import type {ApiKey} from '@/core/api/operations'
import {permissionMap} from '@/core/permissionMap'
import {Codes} from '../../server/codes'
import {operations} from '../../server/ops'
import {seed} from '../../server/seed'
import type {Row} from '../../server/store/db'
import {type TestFactory, testFactory} from './factory'

/** Somebody with these functions signs in; his requests answer whole, refusals included. */
function signedIn({answer, books, house, signIn}: TestFactory, funcCodes: string) {
  const phone = '13911110000'
  const roleId = books.save('role', {mainBean: {name: '新人'}}).id
  books.change('role', roleId, {funcCodes})
  const {id} = books.save('staff', {mainBean: {name: '小新', staffType: 1, roleIds: roleId}})
  books.change('staff', id, {authPhone: phone})
  house.codes = new Codes()
  const sessionId = signIn(phone)
  return (apiKey: string, fields: Row = {}) => answer({apiKey, sessionId, ...fields})
}

/** What is everybody's own, and what the app asks before it knows who may do what. */
const forEveryone: ApiKey[] = [
  'qz-fact-erp-getCurrentRoleFuncList',
  'qz-fact-erp-device-info-save',
  'qz-fact-erp-user-setPassword',
  'qz-fact-erp-role-column-permission-getApiColumnConfig',
  'qz-fact-erp-company-info-get',
  'qz-fact-erp-checkUpgrade',
  'qz-fact-erp-switchToTestModel',
  'qz-fact-erp-switchToFormalModel',
  'qz-market-getExamUrl',
  'qz-fac-erp-config-param-getParamVals',
  'qz-fact-erp-config-param-getFabricBaseNumUnit',
]

test('who has no function is refused everything, or told of nothing', () => {
  const ask = signedIn(testFactory(':memory:', seed), '')
  const allowed = Object.entries(operations).filter(([apiKey, operation]) => {
    if ('open' in operation) return false
    const {msgId, data} = ask(apiKey)
    if (!operation.others) return msgId !== 'no_right'
    expect(data).toBe(operation.others)
    expect(JSON.stringify(data)).not.toMatch(/[1-9]/)
    return false
  })
  expect(allowed.map(([apiKey]) => apiKey).sort()).toEqual([...forEveryone].sort())
})

test('a field shows only to whom it is meant for, and survives the edits of others', () => {
  const factory = testFactory()
  const {ask, books} = factory
  const {supplier, client} = permissionMap.workbench.provider
  const secrets = {phone: '13911112222', bankCard: '6222023602098765432'}
  const {id} = books.save('provider', {mainBean: {name: '锦绣', typeId: 1, ...secrets}})
  const {id: workerId} = books.save('staff', {mainBean: {name: '黄秀英', staffType: 2, ...secrets}})
  const other = signedIn(factory, [supplier.update.id, client.add.id].join())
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
  expect(rowsOf('provider', {bankCard: 'another'})).toHaveLength(1)
  expect(ask('provider-list', {searchToken: '1391111'}).rows).toHaveLength(1)

  other('qz-fact-erp-provider-save', {jsonParam: {id, name: '新锦绣', typeId: 1, phone: '1', bankCard: ''}})
  expect(ask('provider-get', {id})).toMatchObject({name: '新锦绣', ...secrets})
  expect(ask('staff-getStaff', {id: workerId})).toMatchObject(secrets)
})
