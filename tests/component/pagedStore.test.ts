/*
 * Drives a paged list store against a pretended server that lives in module variables: its rows,
 * whether it is slow or gone, and every query it was asked. The tests load afresh, ask for more
 * and refresh, then compare the rows shown with those on the server and the queries with what was
 * expected. A slow request waits until a test lets it go, which allows answers to arrive in any
 * order. As the variables are shared, a test begins with list(), which resets most of them and
 * gives a new store.
 */
import {autorun} from 'mobx'
import {expect, onTestFinished, test, vi} from 'vitest'
import {thisMonth} from '@/component/lists/date-filter-sheet/period'
import {CountedDays} from '@/component/lists/date-filter-view/countedDays'
import {PagedStore} from '@/component/lists/paged-store'
import {RefreshState} from '@/component/lists/refresh-list-view/refreshState'
import {dateRangeRow, filterOf, isVoidRow, type SearchFilterRow} from '@/component/lists/search-filter-store'
import type {ApiResult} from '@/core/request/client'
import {store} from '@/core/store'

type Row = {id: number; name?: string; flag?: number; billTime?: string; billNo?: string}

/** Plans on a server that can be slow or gone. */
let plans: Row[] = []
let isGone = false
const asked: any[] = []
/**
 * Holds the release of each slow request, in the order in which they were asked.
 */
const waiting: (() => void)[] = []
let isSlow = false
let knowsPages = true

vi.stubGlobal('qxlog', () => {})

/**
 * The smallest list there can be: one parameter of its own, and a request that is answered from
 * the variables above.
 */
@store
class Plans extends PagedStore<Row> {
  flag = 1
  protected params(): Record<string, unknown> {
    return {flag: this.flag}
  }
  protected async request(query: any): Promise<ApiResult> {
    asked.push(query)
    // The rows are picked before any waiting, so a slow answer tells how things stood when it was
    // asked for. pageNo plays no part: more rows come by a larger pageSize, and a size of 0 gives
    // them all. A row with a billNo is found by that alone; otherwise any search text leaves the
    // odd ids.
    const rows = plans
      .slice(0, (knowsPages && query.pageSize) || plans.length)
      .filter(({id, billNo}) => (billNo ? query.billNo === billNo : !query.searchToken || id % 2))
    if (isSlow) await new Promise<void>(resolve => waiting.push(resolve))
    // Looked at after the wait, so a request can still fail once it is under way.
    if (isGone) throw new Error('网络不可用')
    return {code: 0, data: {rows, total: plans.length, sum: {num: plans.length}}}
  }
}

/**
 * Also empties the record of queries, so that asked[0] is the first one of the new store.
 * knowsPages is left as it is.
 */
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
  // A page has 20 rows. The first 20 of 27 fill it, so there may be more; the next request wants
  // 40 and gets 27, which is the end.
  await shown.fetchData()
  expect(shown).toMatchObject({refreshState: RefreshState.Idle, total: 27})
  await shown.fetchData(false)
  expect(shown).toMatchObject({refreshState: RefreshState.NoMoreData})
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
  // The first answer was the whole list, so asking for more sends nothing.
  await store.fetchData(false)
  expect(store.refreshState).toBe(RefreshState.Idle)
  expect(asked).toHaveLength(1)
})

test.each([20, 25])('%d rows from an operation that knows no pages are asked for twice at most', async count => {
  const store = list(count)
  knowsPages = false
  await store.fetchData()
  await store.fetchData(false)
  // Set back before the checks, as the variable is shared with the tests that follow.
  knowsPages = true
  expect(store).toMatchObject({refreshState: RefreshState.NoMoreData, total: count})
  expect([ids(store).length, asked.length]).toEqual([count, 2])
})

test('more rows that failed to come are asked for again', async () => {
  const store = list(50)
  await store.fetchData()
  isGone = true
  await expect(store.fetchData(false)).rejects.toThrow('网络不可用')
  expect(store).toMatchObject({refreshState: RefreshState.Failure})
  isGone = false
  // The failed step isn't skipped: 20 rows are shown, so 40 are wanted again, and the call after
  // that reaches all 50.
  await store.fetchData(false)
  await store.fetchData(false)
  expect(ids(store)).toEqual(plans.map(({id}) => id))
})

test('further rows come with those shown, by the query of the last fresh load', async () => {
  const store = list(50)
  await store.fetchData()
  store.setSearchText('黑')
  store.flag = 0
  // Text and flag have changed, but no fresh load has taken them up. With the new values here, one
  // list would mix the rows of two queries.
  await store.fetchData(false)
  expect(asked[1]).toEqual({...asked[0], pageSize: 40})
  await store.fetchData()
  expect(asked[2]).toMatchObject({searchToken: '黑', flag: 0, pageNo: 1})
})

test('an answer to an older load is dropped, also when it comes last', async () => {
  const store = list(5)
  isSlow = true
  const older = store.fetchData()
  store.setSearchText('odd')
  const newer = store.fetchData()
  // Both requests are waiting by now. The second is let go first, and the older one, which would
  // bring all five rows, comes after it.
  waiting.splice(1, 1)[0]?.()
  await newer
  waiting.splice(0)[0]?.()
  await older
  expect(ids(store)).toEqual([1, 3])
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
  // Runs at once and again whenever the source changes. A list emptied in between would show up as
  // a 0 between 3 and 1.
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

test('what is shown is asked for anew in one request; what fails stays, and is said to be old', async () => {
  const store = list(70)
  await store.fetchData()
  await store.fetchData(false)
  // One row is new at the top and one within the first 40 is gone, so every row has to be found by
  // its id and not by its place.
  plans = [{id: 99}, ...plans.filter(({id}) => id !== 7)]
  asked.length = 0
  const shown: unknown[] = []
  onTestFinished(autorun(() => shown.push(store.source.length)))
  const [first] = store.source
  await store.refresh()
  expect(asked).toMatchObject([{pageNo: 1, pageSize: 40}])
  expect([ids(store), shown]).toEqual([plans.slice(0, 40).map(({id}) => id), [40, 40]])
  // A row that hasn't changed remains the same object although it has moved from 0 to 1. When
  // nothing at all has changed, even the array stays.
  expect(store.source[1]).toBe(first)
  // The same answer changes nothing.
  const {source} = store
  await store.refresh()
  expect(store.source).toBe(source)

  isGone = true
  // Unlike fetchData, a refresh that fails doesn't reject; it leaves its mark in isOutdated.
  await store.refresh()
  expect(store).toMatchObject({source, isOutdated: true, refreshState: RefreshState.Idle})
  isGone = false
  plans = plans.slice(1)
  await store.refresh()
  expect([store.isOutdated, ids(store)]).toEqual([false, plans.slice(0, 40).map(({id}) => id)])
})

test('more rows that are on their way come along with a newer request', async () => {
  const store = list(70)
  await store.fetchData()
  isSlow = true
  const late = store.fetchData(false)
  plans = plans.slice(2)
  isSlow = false
  // Asks for 40 at once, the 20 shown and the 20 on their way. The late answer still holds the two
  // rows that were removed, so it has to be dropped.
  await store.refresh()
  for (const go of waiting.splice(0)) go()
  await late
  expect(ids(store)).toEqual(plans.slice(0, 40).map(({id}) => id))
  expect(store.refreshState).toBe(RefreshState.Idle)
  await store.fetchRest()
  expect(ids(store)).toEqual(plans.map(({id}) => id))
})

test('what the user has done to a row is not undone by an answer from before; it stays until the next fresh load', async () => {
  const store = list(3)
  await store.fetchData()
  isSlow = true
  const refreshed = store.refresh()
  isSlow = false
  plans = [{id: 0}, {id: 2}]
  // The answer under way was made up before this and has row 1 without a name. The next one lacks
  // the row altogether, and still it keeps its place between 0 and 2.
  store.replaceRow({id: 1, name: '已作废'})
  for (const go of waiting.splice(0)) go()
  await refreshed
  const voided = [{id: 0}, {id: 1, name: '已作废'}, {id: 2}]
  expect(store.source).toEqual(voided)
  await store.refresh()
  expect(store.source).toEqual(voided)
  await store.fetchData()
  expect(ids(store)).toEqual([0, 2])

  // He has changed it, and somebody else has finished it since.
  store.replaceRow({id: 2, name: '已下单'})
  // This answer was asked for after the change and contains row 2, so the row isn't held any
  // longer and goes with the next answer that lacks it.
  await store.refresh()
  plans = [{id: 0}]
  await store.refresh()
  expect(ids(store)).toEqual([0])

  // One that has only stayed in sight doesn't stand for one that is still to come.
  const long = list(22)
  await long.fetchData()
  plans = plans.slice(1)
  // The server now has 21 rows, 1 to 21, and a refresh brings 1 to 20. With the kept row 0 that
  // makes 21 on screen; counted as one of the server's, it would make the list look complete and
  // row 21 would be left out.
  long.replaceRow({id: 0, name: '已作废'})
  await long.refresh()
  await long.fetchRest()
  expect(ids(long)).toEqual(Array.from({length: 22}, (_, id) => id))
})

/**
 * Takes its days from two places, the row of the filter and the counted days, so both have to move
 * on at midnight. The flag of its parent isn't sent.
 */
@store
class Sent extends Plans {
  protected readonly findsNumbers = true
  readonly days = new CountedDays()
  readonly filterStore = filterOf(() => [dateRangeRow('billTime'), isVoidRow()])
  protected params() {
    return {...this.filterStore.getParam(), start: this.days.start, end: this.days.end}
  }
}

test('a list that stays open overnight shows the new day; days that were chosen by hand stay, a text is sought in all', async () => {
  // Only the clock is pretended; promises and timers run as usual.
  vi.useFakeTimers({toFake: ['Date'], now: new Date('2026-01-31T20:00')})
  onTestFinished(() => void vi.useRealTimers())
  list(3)
  const sent = new Sent()
  sent.dateFilterData = thisMonth()
  await sent.fetchData()
  // The range starts on the 2nd, not on the 1st, so the filter's thirty days win over the month.
  expect(asked.at(-1)).toMatchObject({billTimeGte: '2026-01-02', billTimeLte: '2026-01-31 23:59:59', end: '2026-01-31'})
  vi.setSystemTime(new Date('2026-02-01T07:00'))
  sent.setSearchText('还没输完')
  // The text has been typed but not searched for, so it stays out of the query, while the days do
  // move on.
  await sent.refresh()
  expect(asked.at(-1)).not.toHaveProperty('searchToken')
  expect(asked.at(-1)).toMatchObject({billTimeLte: '2026-02-01 23:59:59', start: '2026-01-26', end: '2026-02-01'})
  expect(sent.dateFilterData).toMatchObject({data: {month: 2}})

  sent.dateFilterData = undefined
  sent.setSearchText('K88')
  await sent.fetchData()
  expect(asked.at(-1)).not.toHaveProperty('billTimeGte')
  const row = sent.filterStore.rowsMap.get('billTime') as SearchFilterRow
  // Puts the row in the state of a choice by hand: no count of days back, and no longer a
  // proposal. Two days later the same dates must still be asked for, even with a text.
  Object.assign(row, {start: '2026-01-05', end: '2026-01-09', daysBack: undefined, isProposed: false})
  sent.days.choose('2026-01-05', '2026-01-09')
  vi.setSystemTime(new Date('2026-02-03T07:00'))
  await sent.fetchData()
  expect(asked.at(-1)).toMatchObject({billTimeGte: '2026-01-05', billTimeLte: '2026-01-09 23:59:59', end: '2026-01-09'})

  // Found by its number, whatever the days say, it is still there the next morning.
  plans = [{id: 1, billNo: 'SC2601310004', flag: -1}]
  sent.setSearchText('SC2601310004')
  await sent.fetchData()
  expect(ids(sent)).toEqual([1])
  vi.setSystemTime(new Date('2026-02-04T07:00'))
  // The new day makes a new query, which has to carry the number along; without it the server
  // above would leave the row out.
  await sent.refresh()
  expect(ids(sent)).toEqual([1])
})
