/*
 * These tests replace request.post and request.get with spies and check what the API tables hand
 * to them: the operation key, the caller's fields and the options. The options decide how a call
 * may be repeated: onlyReads marks a question, and hashKey ties a repeated print to the first
 * attempt. A sweep over the operations of the server then checks that no key that sounds like a
 * change passes for a question.
 */
import {afterEach, expect, test, vi} from 'vitest'
import {FinApi, ProduceApi, StaffApi, UserApi} from '@/core/api'
import {onlyReads} from '@/core/api/operations/reads'
import {container} from '@/core/inject'
import {NetErrorType, QXError, request} from '@/core/request/client'
import {PrintApi} from '@/print/printApi'
import {operations} from '../../server/ops'

afterEach(() => void vi.restoreAllMocks())

test('a method asks for its operation with the caller’s fields, also when taken out of its table', async () => {
  const answer = {code: 0, data: {}}
  const post = vi.spyOn(request, 'post').mockResolvedValue(answer)
  const get = vi.spyOn(request, 'get').mockResolvedValue(answer)
  // Taken out of their objects, the methods are called without this, so they must not depend on
  // it.
  const {fetchAppUpgrade, getPermissionTree, syncHFNData, uploadClientId} = container.resolve(UserApi)
  const {fetchStaffList} = container.resolve(StaffApi)
  const query = {wrapper: 'true', pageNo: 1}

  expect(await fetchStaffList(query)).toBe(answer)
  await fetchAppUpgrade()
  await getPermissionTree({})
  await syncHFNData()
  uploadClientId({cid: '1'})
  // Only the sync lacks onlyReads, since it changes data; it gets a timeout of a minute instead.
  // uploadClientId has added no post to this list.
  expect(post.mock.calls).toEqual([
    ['api.do', {apiKey: 'qz-fact-erp-staff-list', ...query}, {onlyReads: true}],
    ['api.do', {apiKey: 'qz-fact-erp-checkUpgrade'}, {onlyReads: true}],
    ['api.do', {apiKey: 'qz-fact-erp-func-tree', includeSubs: true, terminalBits: '4'}, {onlyReads: true}],
    ['api.do', {apiKey: 'qz-fact-erp-sync-from-defaultClient'}, {timeout: 60_000}],
  ])

  await container.resolve(FinApi).getBillPdf({jsonParam: {traderId: 5}})
  expect(get.mock.calls).toEqual([
    [
      'api.do',
      {apiKey: 'qz-fact-erp-fin-report-trader-statement-pdf-get', jsonParam: {traderId: 5}},
      {onlyReads: true},
    ],
  ])
})

test('nothing that changes something is taken for a question, which is repeated unasked', () => {
  const asked = Object.keys(operations).filter(onlyReads)
  // Without a lower bound the check below would also pass if onlyReads accepted nothing.
  expect(asked.length).toBeGreaterThan(150)
  // Only the last part of a key counts, and it has to begin with one of the verbs. The lookahead
  // lets parts that begin with printer through.
  const verbs =
    /-(save|delete|disable|enable|append|copy|sync|change|finish|transmit|return|send|register|create|share|print(?!er)|batch|set|add)[^-]*$/
  expect(asked.filter(key => verbs.test(key))).toEqual([])
})

test('a print whose answer was lost is asked for again under its own key; a new one has its own', async () => {
  const lost = new QXError({type: NetErrorType.timeout})
  const refused = new QXError({type: NetErrorType.requestSettingError})
  const answer = {code: 0, data: {}}
  const post = vi.spyOn(request, 'post')
  // Each press uses up one outcome. The catch further down lets the loop go on after a failure.
  for (const failure of [lost, lost, undefined, refused, undefined])
    if (failure) post.mockRejectedValueOnce(failure)
    else post.mockResolvedValueOnce(answer)
  const {printSalesDeliverBill} = container.resolve(PrintApi)
  for (let press = 0; press < 5; press++) await printSalesDeliverBill({printConfigId: '1', billId: 2}).catch(() => {})
  const keys = post.mock.calls.map(([, asked]) => asked?.hashKey)
  // Each key is replaced by the place where it first occurred. Two timeouts and the success after
  // them share key 0; the refused print is a new one at 3, and as a refusal is no lost answer, the
  // press after it gets its own key at 4.
  expect(keys.map(key => keys.indexOf(key))).toEqual([0, 0, 0, 3, 4])

  // What the phone prints itself is only fetched.
  post.mockResolvedValue(answer)
  await container.resolve(ProduceApi).printPackageTicket({id: 1, printConfigId: '1', printerType: 1})
  expect(post.mock.lastCall?.[1]).not.toHaveProperty('hashKey')
})
