import {afterEach, expect, test, vi} from 'vitest'
import {FinApi, StaffApi, UserApi} from '@/core/api'
import {container} from '@/core/inject'
import {request} from '@/core/request/client'

afterEach(() => void vi.restoreAllMocks())

test('a method asks for its operation with the caller’s fields, also when taken out of its table', async () => {
  const answer = {code: 0, data: {}}
  const post = vi.spyOn(request, 'post').mockResolvedValue(answer)
  const get = vi.spyOn(request, 'get').mockResolvedValue(answer)
  const {fetchAppUpgrade, getPermissionTree, syncHFNData, uploadClientId} = container.resolve(UserApi)
  const {fetchStaffList} = container.resolve(StaffApi)
  const query = {wrapper: 'true', pageNo: 1}

  expect(await fetchStaffList(query)).toBe(answer)
  await fetchAppUpgrade()
  await getPermissionTree({})
  await syncHFNData()
  uploadClientId({cid: '1'})
  expect(post.mock.calls).toEqual([
    ['api.do', {apiKey: 'qz-fact-erp-staff-list', ...query}, {}],
    ['api.do', {apiKey: 'qz-fact-erp-checkUpgrade'}, {}],
    ['api.do', {apiKey: 'qz-fact-erp-func-tree', includeSubs: true, terminalBits: '4'}, {}],
    ['api.do', {apiKey: 'qz-fact-erp-sync-from-defaultClient'}, {timeout: 60_000}],
  ])

  await container.resolve(FinApi).getBillPdf({jsonParam: {traderId: 5}})
  expect(get.mock.calls).toEqual([
    ['api.do', {apiKey: 'qz-fact-erp-fin-report-trader-statement-pdf-get', jsonParam: {traderId: 5}}, {}],
  ])
})
