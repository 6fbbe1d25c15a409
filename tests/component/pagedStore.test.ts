import {autorun} from 'mobx'
import {expect, onTestFinished, test, vi} from 'vitest'
import {thisMonth} from '@/component/lists/date-filter-sheet/period'
import {CountedDays} from '@/component/lists/date-filter-view/countedDays'
import {PagedStore} from '@/component/lists/paged-store'
import {RefreshState} from '@/component/lists/refresh-list-view/refreshState'
import {dateRangeRow, filterOf, isVoidRow, type SearchFilterRow} from '@/component/lists/search-filter-store'
import type {ApiResult} from '@/core/request/client'
import {store} from '@/core/store'

type Row = {id: number; name?: string; flag?: number; billTime?: string}

/** Plans on a server that can be slow or gone. */
let plans: Row[] = []
let isGone = false
const asked: any[] = []
const waiting: (() => void)[] = []
let isSlow = false
let knowsPages = true

vi.stubGlobal('qxlog', () => {})

@store
class Plans extends PagedStore<Row> {
  readonly readsRows: boolean = true
  flag = 1
  protected params(): Record<string, unknown> {
    return {flag: this.flag}
  }
  protected async request(query: any): Promise<ApiResult> {
    asked.push(query)
    if (isGone && query.id !== undefined) throw new Error('网络不可用')
    if (query.id !== undefined) return {code: 0, data: {rows: plans.filter(({id}) => id === query.id)}}
    const from = knowsPages ? (query.pageNo - 1) * query.pageSize : 0
    const rows = plans
      .slice(from, from + ((knowsPages && query.pageSize) || plans.length))
      .filter(({id}) => !query.searchToken || id % 2)
    if (isSlow) await new Promise<void>(resolve => waiting.push(resolve))
    if (isGone) throw new Error('网络不可用')
    return {code: 0, data: {rows, total: plans.length, sum: {num: plans.length}}}
  }
}

const list = (count: number) => {
  plans = Array.from({length: count}, (_, id) => ({id}))
  isGone = false
  isSlow = false
  asked.length = 0
  return new Plans()
}
const ids = (store: Plans) => store.source.map(({id}) => id)

test('pages until a short one; an exact last page is asked once more; nothing is no end', async () => {
  const shown = list(27)
  await shown.fetchData()
  expect(shown).toMatchObject({refreshState: RefreshState.Idle, total: 27})
  await shown.fetchData(false)
  expect(shown).toMatchObject({refreshState: RefreshState.NoMoreData, pageNo: 2})
  expect(ids(shown)).toEqual(plans.map(({id}) => id))

  const exact = list(20)
  await exact.fetchData()
  expect(exact.refreshState).toBe(RefreshState.Idle)
  await exact.fetchData(false)
  expect(exact.refreshState).toBe(RefreshState.NoMoreData)

  const empty = list(0)
  await empty.fetchData()
  expect(empty).toMatchObject({refreshState: RefreshState.Idle, source: []})
})

test('a list without pages is whole at once', async () => {
  const store = list(30)
  store.pageSize = 0
  await store.fetchData()
  await store.fetchData(false)
  expect(store.refreshState).toBe(RefreshState.Idle)
  expect(asked).toHaveLength(1)
})

test.each([20, 25])('%d rows from an operation that knows no pages are asked for twice at most', async count => {
  const store = list(count)
  knowsPages = false
  await store.fetchData()
  await store.fetchData(false)
  knowsPages = true
  expect(store).toMatchObject({refreshState: RefreshState.NoMoreData, total: count})
  expect([ids(store).length, asked.length]).toEqual([count, 2])
})

test('a page that failed is asked for again', async () => {
  const store = list(50)
  await store.fetchData()
  isGone = true
  await expect(store.fetchData(false)).rejects.toThrow('网络不可用')
  expect(store).toMatchObject({refreshState: RefreshState.Failure, pageNo: 1})
  isGone = false
  await store.fetchData(false)
  await store.fetchData(false)
  expect(ids(store)).toEqual(plans.map(({id}) => id))
})

test('a further page repeats the query of the last fresh load', async () => {
  const store = list(50)
  await store.fetchData()
  store.setSearchText('黑')
  store.flag = 0
  await store.fetchData(false)
  expect(asked[1]).toEqual({...asked[0], pageNo: 2})
  await store.fetchData()
  expect(asked[2]).toMatchObject({searchToken: '黑', flag: 0, pageNo: 1})
})

test('an answer to an older load is dropped, also when it comes last', async () => {
  const store = list(5)
  isSlow = true
  const older = store.fetchData()
  store.setSearchText('odd')
  const newer = store.fetchData()
  waiting.splice(1, 1)[0]?.()
  await newer
  waiting.splice(0)[0]?.()
  await older
  expect(ids(store)).toEqual([1, 3])
})

test('rows removed on the spot leave no gap behind them', async () => {
  const store = list(70)
  await store.fetchData()
  for (const id of [0, 3, 19]) {
    plans = plans.filter(plan => plan.id !== id)
    store.removeRow(id)
  }
  expect(store.total).toBe(67)
  isSlow = true
  const next = store.fetchData(false)
  plans = plans.filter(plan => plan.id !== 1)
  store.removeRow(1)
  waiting.splice(0)[0]?.()
  await next
  isSlow = false
  for (let i = 0; i < 6 && store.refreshState === RefreshState.Idle; i++) await store.fetchData(false)
  expect(ids(store)).toEqual(plans.map(({id}) => id))
})

test('rows that somebody else takes away let none be skipped, and the order stays', async () => {
  const store = list(70)
  await store.fetchData()
  await store.fetchData(false)
  const disabled = [2, 5, 11, 17, 33]
  plans = plans.filter(({id}) => !disabled.includes(id))
  for (let i = 0; i < 6 && store.refreshState === RefreshState.Idle; i++) await store.fetchData(false)
  expect(ids(store)).toEqual(Array.from({length: 70}, (_, id) => id))
  expect(store).toMatchObject({refreshState: RefreshState.NoMoreData, total: 65})
})

test('another period keeps the old rows until the new ones come; neither they nor their totals stay after a failure', async () => {
  list(3)
  @store
  class Flows extends Plans {
    dateFilterData = thisMonth()
    protected readonly keepsRows = true
  }
  const shown = new Flows()
  await shown.fetchData()
  shown.setDateFilterData({mode: 'year', data: {year: 2025}})
  plans = [{id: 9}]
  const counts: number[] = []
  const stop = autorun(() => counts.push(shown.source.length))
  await shown.fetchData()
  stop()
  expect(counts).toEqual([3, 1])
  expect(asked.at(-1)).toMatchObject({billTimeGte: '2025-01-01', billTimeLte: '2025-12-31 23:59:59', flag: 1})
  expect(shown.sum).toEqual({num: 1})
  isGone = true
  await expect(shown.fetchData()).rejects.toThrow()
  expect(shown).toMatchObject({source: [], sum: undefined, failure: '网络不可用'})
})

test('one row is read anew without the others', async () => {
  const store = list(3)
  await store.fetchData()
  plans = plans.map(({id}) => ({id, name: '改过'}))
  await store.refreshRow(1)
  expect(store.source).toEqual([{id: 0}, {id: 1, name: '改过'}, {id: 2}])
})

test('what is shown is loaded anew in its place, and the next page follows on it', async () => {
  const store = list(70)
  await store.fetchData()
  await store.fetchData(false)
  plans = [{id: 99}, ...plans.filter(({id}) => id !== 7)]
  const counts: number[] = []
  const stop = autorun(() => counts.push(store.source.length))
  await store.refresh()
  stop()
  expect(ids(store)).toEqual(plans.slice(0, 40).map(({id}) => id))
  expect(counts).not.toContain(0)
  for (let i = 0; i < 3; i++) await store.fetchData(false)
  expect(ids(store)).toEqual(plans.map(({id}) => id))

  isGone = true
  await store.refresh()
  expect(ids(store)).toEqual(plans.map(({id}) => id))
  expect(store).toMatchObject({isOutdated: true, refreshState: RefreshState.NoMoreData})
  isGone = false
  plans = plans.slice(1)
  await store.readMissed()
  expect([store.isOutdated, ids(store)]).toEqual([false, plans.map(({id}) => id)])
})

test('a page that is asked for while all is read anew waits for it; one that was on its way comes along', async () => {
  const store = list(70)
  await store.fetchData()
  isSlow = true
  plans = [{id: 99}, ...plans]
  const refreshed = store.refresh()
  const next = store.fetchData(false)
  expect(store.refreshState).toBe(RefreshState.FooterRefreshing)
  isSlow = false
  waiting.splice(0)[0]?.()
  await Promise.all([refreshed, next])
  expect(ids(store)).toEqual(plans.slice(0, 40).map(({id}) => id))

  isSlow = true
  const late = store.fetchData(false)
  plans = plans.slice(2)
  isSlow = false
  await store.refresh()
  waiting.splice(0)[0]?.()
  await late
  expect(ids(store)).toEqual(plans.slice(0, 60).map(({id}) => id))
  expect(store.refreshState).toBe(RefreshState.Idle)
})

test('of a long list only what is on the screen is read anew when it is seen again', async () => {
  const store = list(130)
  for (let page = 0; page < 6; page++) await store.fetchData(!page)
  store.see({viewableItems: [{index: 58}, {index: 59}, {index: 61}]})
  plans = plans.filter(({id}) => id !== 0).map(plan => ({...plan, name: '新'}))
  asked.length = 0
  isSlow = true
  const seen = store.lookAgain()
  store.replaceRow({id: 59, name: '刚作废'})
  isSlow = false
  for (const go of waiting.splice(0)) go()
  await seen
  expect(asked.map(({pageNo}) => pageNo)).toEqual([3, 4])
  expect(store.source.slice(57, 61).map(({name}) => name)).toEqual(['新', '新', '刚作废', '新'])
  expect(store).toMatchObject({total: 129, sum: {num: 129}})
  await store.fetchData(false)
  await store.fetchData(false)
  expect(ids(store)).toEqual(Array.from({length: 130}, (_, id) => id))
})

test('what was changed while all is read anew is not undone by an answer from before', async () => {
  const store = list(3)
  await store.fetchData()
  isSlow = true
  const refreshed = store.refresh()
  store.replaceRow({id: 1, name: '已作废'})
  store.removeRow(2)
  waiting.splice(0)[0]?.()
  await refreshed
  expect(store.source).toEqual([{id: 0}, {id: 1, name: '已作废'}])
})

test('when the last row that is shown leaves, the next page is asked for', async () => {
  const store = list(30)
  await store.fetchData()
  const shown = ids(store)
  plans = plans.slice(20)
  for (const id of shown) store.removeRow(id)
  await expect.poll(() => ids(store)).toEqual(plans.map(({id}) => id))
  expect(store.refreshState).toBe(RefreshState.NoMoreData)
})

test('of a long list only the changed row and the totals are read; where that fails the list says so, and tries just that again', async () => {
  const store = list(90)
  for (let page = 0; page < 4; page++) await store.fetchData(!page)
  plans = plans.filter(({id}) => id !== 3).map(plan => (plan.id === 70 ? {...plan, name: '改过'} : plan))
  isGone = true
  await store.refreshRow(70)
  expect([ids(store).length, store.isOutdated]).toEqual([80, true])
  isGone = false
  asked.length = 0
  await store.readMissed()
  expect(asked).toHaveLength(2)
  expect(store.source[70]).toEqual({id: 70, name: '改过'})
  expect(store).toMatchObject({isOutdated: false, total: 89, sum: {num: 89}})
  // Somebody has taken a row away, and the next page skips none.
  await store.fetchData(false)
  await store.fetchData(false)
  expect(ids(store)).toEqual(Array.from({length: 90}, (_, id) => id))
  // Made void: it has left.
  plans = plans.map(plan => (plan.id === 71 ? {...plan, flag: -1} : plan))
  await store.refreshRow(71)
  expect(ids(store)).not.toContain(71)
})

@store
class Sent extends Plans {
  readonly days = new CountedDays()
  readonly filterStore = filterOf(() => [dateRangeRow('billTime'), isVoidRow()])
  protected params() {
    return {...this.filterStore.getParam(), start: this.days.start, end: this.days.end}
  }
}

test('a list that stays open overnight shows the new day; days that were chosen by hand stay, a text is sought in all', async () => {
  vi.useFakeTimers({toFake: ['Date'], now: new Date('2026-01-31T20:00')})
  onTestFinished(() => void vi.useRealTimers())
  list(3)
  const sent = new Sent()
  sent.dateFilterData = thisMonth()
  await sent.fetchData()
  expect(asked.at(-1)).toMatchObject({billTimeGte: '2026-01-02', billTimeLte: '2026-01-31 23:59:59', end: '2026-01-31'})
  vi.setSystemTime(new Date('2026-02-01T07:00'))
  await sent.refresh()
  expect(asked.at(-1)).toMatchObject({billTimeLte: '2026-02-01 23:59:59', start: '2026-01-26', end: '2026-02-01'})
  expect(sent.dateFilterData).toMatchObject({data: {month: 2}})
  // Also for who comes back from a row that he has opened the day before.
  vi.setSystemTime(new Date('2026-02-02T07:00'))
  await sent.refreshRow(1)
  expect(asked.at(-1)).toMatchObject({billTimeLte: '2026-02-02 23:59:59', end: '2026-02-02'})

  sent.dateFilterData = undefined
  sent.setSearchText('K88')
  await sent.fetchData()
  expect(asked.at(-1)).not.toHaveProperty('billTimeGte')
  const row = sent.filterStore.rowsMap.get('billTime') as SearchFilterRow
  Object.assign(row, {start: '2026-01-05', end: '2026-01-09', daysBack: undefined, isProposed: false})
  sent.days.choose('2026-01-05', '2026-01-09')
  vi.setSystemTime(new Date('2026-02-03T07:00'))
  await sent.fetchData()
  expect(asked.at(-1)).toMatchObject({billTimeGte: '2026-01-05', billTimeLte: '2026-01-09 23:59:59', end: '2026-01-09'})
})
