/*
 * Runs the dictionary storage on the Node version of the SQLite platform module, from opening and
 * migrating to saving a download and clearing it. The helper openedWith builds the services around
 * a fake download and connects them, and the tests then read back through a DictDao of their own.
 */
import {beforeEach, expect, test, vi} from 'vitest'

vi.mock('@/platform/sqlite', () => import('@/platform/sqlite/node'))

const lines: string[] = []
globalThis.qxlog = line => void lines.push(line)

beforeEach(() => {
  lines.length = 0
  // With the module cache emptied, the imports in openedWith give each test new module state, so
  // an earlier connection isn't taken for an open one.
  vi.resetModules()
})

async function openedWith(rows: object[] = []) {
  const {DictDao} = await import('@/core/db')
  const {DBSvc} = await import('@/core/db/dbSvc')
  const {DBSyncSvc} = await import('@/core/db/dbSyncSvc')
  const syncData = async () => ({code: 0, data: {rows, total: rows.length}}) as any
  const sync = new DBSyncSvc({syncData})
  const service = new DBSvc(sync)
  await service.configureDB()
  return {service, sync, dao: new DictDao()}
}

/**
 * Odd ids get flag 1 and even ids flag 0, so of 1201 rows 600 have flag 0; that is what getItems
 * returns without isAll.
 */
const row = (id: number) => ({id, codeName: `颜色${id}`, flag: id % 2, parentCode: 0, typeId: 601})

test('the database is opened and migrated once', async () => {
  const {service, dao} = await openedWith()
  expect(lines).toContain('-->成功执行的数据库迁移: init1669973625577')
  lines.length = 0
  await service.configureDB()
  expect(lines).toEqual(['-->数据库已连接，不需重复连接'])

  await dao.addDictItems()
  // Adding the same items a second time must neither fail nor double them: the lookup below
  // expects exactly one.
  await dao.addDictItems()
  expect(await dao.getItems({sids: ['一']})).toMatchObject([{id: '100001', flag: 0}])
  await dao.deleteItem('100001')
  expect(await dao.getItem('100001')).toBeUndefined()
})

test('a download is saved in chunks of 500 under text ids', async () => {
  const {service, sync, dao} = await openedWith(Array.from({length: 1201}, (_, n) => row(n + 1)))
  const {DictDao} = await import('@/core/db')
  // The spy sits on the prototype because the service saves through a DictDao that the test
  // doesn't hold.
  const saved = vi.spyOn(DictDao.prototype, 'saveItems')
  await service.syncData()
  expect(saved.mock.calls.map(([items]) => items.length)).toEqual([500, 500, 201])
  expect(await dao.getItem('7')).toMatchObject({codeName: '颜色7'})
  expect(await dao.getItems()).toHaveLength(600)
  expect(await dao.getItems({isAll: true})).toHaveLength(1201)
  await sync.clearData()
  expect(await dao.getAllItems()).toEqual([])
})
