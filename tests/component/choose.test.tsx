// @vitest-environment happy-dom
import {cleanup, fireEvent, render, screen, waitFor, within} from '@testing-library/react'
import {SafeAreaProvider} from 'react-native-safe-area-context'
import {afterEach, beforeEach, expect, test, vi} from 'vitest'
import {
  type BaseDataSelectType,
  CommonChooseStore,
  CommonChooseView,
  chooseMany,
  chooseOne,
} from '@/component/choosers/common-choose-view'
import {choosers} from '@/component/choosers/common-choose-view/choosers'
import {OverlayHost} from '@/component/dialogs/overlay'
import {layers} from '@/component/dialogs/overlay/layers'
import {RefreshState} from '@/component/lists/refresh-list-view'
import {container} from '@/core/inject'
import {seed} from '../../server/seed'
import {testFactory} from '../server/factory'
import {answerRequests, rows} from './answers'

/**
 * With initial metrics SafeAreaProvider draws its children at once, instead of waiting for a
 * measurement that a test DOM doesn't deliver.
 */
const metrics = {frame: {x: 0, y: 0, width: 375, height: 812}, insets: {top: 0, left: 0, right: 0, bottom: 0}}
/**
 * Draws the host in which chooseOne and chooseMany show their sheets, so it must be called before
 * them. Children are needed only where a list stands directly on the screen.
 */
const frame = (children?: React.ReactNode) =>
  render(
    <SafeAreaProvider initialMetrics={metrics}>
      <OverlayHost>{children}</OverlayHost>
    </SafeAreaProvider>,
  )

/**
 * The tests up to the failed page work on this store without drawing anything: setup names the
 * kind of record and the query, fetchData loads, and source and refreshState show the outcome. The
 * later ones go through the drawn sheet.
 */
let store: CommonChooseStore
beforeEach(() => {
  store = container.resolve(CommonChooseStore)
})
afterEach(() => {
  cleanup()
  // The open layers live in a module and outlast the unmounted tree, so a sheet left by one test
  // would appear in the next.
  layers.clear()
  vi.unstubAllGlobals()
})

const ids = () => store.source.map(({id}) => id)

test('to look something up disabled records are offered too, and marked', async () => {
  const {ask, books} = testFactory()
  const id = books.save('processingFactory', {mainBean: {name: '旧厂'}}).id
  books.save('processingFactory', {mainBean: {name: '新厂'}})
  // Flag 0 disables the first factory, which leaves one record of each sort.
  books.setFlag('processingFactory', id, 0)
  // The in-memory server knows its queries by their bare names, so the prefix is cut off and the
  // rest of the request goes on as the query.
  answerRequests(({apiKey, ...query}) => ask(String(apiKey).replace('qz-fact-erp-', ''), query))
  const shown = async (hasDisabled: boolean) => {
    store.setup('processVuzavad', {}, [], undefined, undefined, hasDisabled)
    await store.fetchData()
    return store.source.map(row => [row.name, store.isDisabled(row)])
  }
  expect(await shown(false)).toEqual([['新厂', false]])
  // 旧厂 was saved first and still comes last, behind the record that is in use.
  expect(await shown(true)).toEqual([
    ['新厂', false],
    ['旧厂', true],
  ])
})

test('records chosen already lead the list from the moment they are loaded', async () => {
  // 26 records with 15 at the very end: the first page of 20 holds 1 to 14 and 16 to 21, so of the
  // chosen 12 and 15 only 12 is known at first.
  const all = [...rows(1, 14), ...rows(16, 26), ...rows(15, 15)]
  answerRequests(({pageSize, searchToken}) => ({rows: searchToken ? rows(40, 41) : all.slice(0, pageSize)}))
  store.setup('provider', {}, [], '12,15')
  await store.fetchData()
  expect(ids().slice(0, 3)).toEqual([12, 1, 2])
  await store.fetchData(false)
  // The second load asks for more and brings 15, which moves up beside 12 instead of staying at
  // the end.
  expect(ids().slice(0, 3)).toEqual([12, 15, 1])
  expect(new Set(ids()).size).toBe(26)
  store.search('布')
  await store.fetchData()
  // The server answered the search with 40 and 41 only; both chosen records are kept in front of
  // them.
  expect(ids()).toEqual([12, 15, 40, 41])
  // Suppliers have no place in a list of another kind.
  store.setup('client', {searchToken: '布'})
  await store.fetchData()
  expect(ids()).toEqual([40, 41])
})

// Each row gives a kind, the caller's query and the request that must come of it. The kind's own
// fields win where both name one: typeId '9' goes out as '1', and a pageSize of 5 as 20. Other
// fields pass through, as does flag 0 for staff beside flagGte 1, but invType drops the caller's
// id.
test.each<[BaseDataSelectType, Record<string, unknown>, object]>([
  ['fabricInv', {typeId: '9', name: 'x'}, {flag: 1, pageSize: 20, typeId: '1', name: 'x'}],
  [
    'staff',
    {roleCode: 'designer', flag: 0},
    {flagGte: 1, wrapper: 'true', flag: 0, pageSize: 20, roleCode: 'designer'},
  ],
  ['processVuzavadRelevance', {processId: 3, pageSize: 5}, {processId: 3, pageSize: 20, wrapper: 'true'}],
  ['invType', {id: 1}, {domain: 'domainInventoryType'}],
  [
    'unit',
    {searchToken: '条'},
    {flag: 1, typeId: '633', wrapper: 'true', pageSize: 0, codeNameLike: '条', searchToken: '条'},
  ],
])('%s sends its own fields and the caller’s', async (type, query, expected) => {
  const sent = answerRequests(() => ({}))
  store.setup(type, query)
  await store.fetchData()
  // The whole request is compared, so a stray extra field fails as surely as a missing one.
  expect(sent).toEqual([{apiKey: expect.any(String), ...expected, pageNo: 1}])
})

// Answers come in different shapes: a list under the key 0, options with code and value, or
// processes with their names in qzCaption. For productProcess the id must be the processId 7 and
// not the row's own id 1, because 7 is what gets chosen.
test.each<[BaseDataSelectType, object]>([
  ['year', {0: [{codeValue: 7, codeName: '2026年'}]}],
  ['invType', {options: [{code: 7, value: '2026年'}]}],
  ['productProcess', {processes: [{id: 1, processId: 7, qzCaption: {processId: '2026年'}}]}],
])('%s finds its rows, their ids and names', async (type, data) => {
  answerRequests(() => data)
  store.setup(type)
  await store.fetchData()
  expect(store.source).toMatchObject([{id: 7, name: '2026年'}])
})

test('the real server has records of every kind, each with an id and a name', async () => {
  const {answer, sessionId, ask} = testFactory(':memory:', seed)
  // Requests go through the server's own answer function with the session added. Turning both ways
  // through JSON makes the store see just what a network would deliver.
  vi.stubGlobal('fetch', async (_address: string, {body}: {body: string}) => {
    const text = JSON.stringify(answer({...JSON.parse(body), sessionId}))
    return new Response(text)
  })
  const processId = ask('produce-process-list').rows[0].id
  // These kinds list what belongs to another record, so each needs the id of one that the seed
  // really holds. The other kinds get undefined as their query.
  const queries: Record<string, Record<string, unknown>> = {
    productProcess: {id: ask('mat-product-list').rows[0].id},
    processVuzavadRelevance: {processId},
    staffByProcess: {processId},
    processByStaff: {staffId: ask('staff-list', {staffType: 2}).rows[0].id},
  }
  // The example factory has no shop and sells nothing yet.
  const {HFNShop: _shop, clientByOrderSpu: _buyer, ...known} = choosers
  for (const type of Object.keys(known) as BaseDataSelectType[]) {
    store.setup(type, queries[type])
    await store.fetchData()
    // The kind is passed as the message, since a bare count wouldn't tell which turn of the loop
    // failed.
    expect(store.source.length, type).toBeGreaterThan(0)
    for (const {id, name} of store.source) expect([type, !!id, !!name]).toEqual([type, true, true])
  }
})

test('a full page leaves the list open, whatever is left out of it', async () => {
  let answer = rows(1, 20)
  const sent = answerRequests(() => ({rows: answer}))
  // Record 3 is to be left out of the list.
  store.setup('provider', {}, [3])
  await store.fetchData()
  // 20 rows came and 19 are shown. Whether more may follow is judged by the 20, otherwise leaving
  // one out would end the list too early.
  expect([store.source.length, store.refreshState]).toEqual([19, RefreshState.Idle])
  answer = rows(1, 27)
  await store.fetchData(false)
  // Now 40 were asked for and 27 came, so the list is complete: 27 less the one left out is 26.
  expect([store.source.length, store.refreshState]).toEqual([26, RefreshState.NoMoreData])
  // A code table gives all it has at once, and the same again when asked for more.
  answer = rows(1, 20).map(({id, name}) => ({id, codeValue: id, codeName: name, name}))
  store.setup('unit')
  await store.fetchData()
  // Only the request of the second load is to be counted.
  sent.length = 0
  await store.fetchData(false)
  // The same 20 rows came again and took the place of the old ones; added to them they would make
  // 40.
  expect([store.source.length, store.refreshState, sent.length]).toEqual([20, RefreshState.NoMoreData, 1])
})

test('a failed page is asked for again, and the answer to an older search is dropped', async () => {
  let isDown = false
  const sent = answerRequests(({searchToken}) => {
    if (isDown) throw new Error('down')
    return {rows: searchToken ? rows(90, 91) : rows(1, 20)}
  })
  store.setup('provider')
  await store.fetchData()
  isDown = true
  await expect(store.fetchData(false)).rejects.toThrow()
  // A failure keeps the rows already loaded and is marked, so that the next call can ask for the
  // same page again.
  expect([store.source.length, store.refreshState]).toEqual([20, RefreshState.Failure])
  isDown = false
  // Deliberately not awaited: the search has to begin while this answer is still on its way.
  const older = store.fetchData(false)
  store.search('布')
  await Promise.all([older, store.fetchData()])
  // What the network loses is asked for three times before it counts as failed.
  expect(sent.map(({pageSize}) => pageSize)).toEqual([20, 40, 40, 40, 40, 20])
  // The older answer held rows 1 to 20; had it been let in, they would show here.
  expect(ids()).toEqual([90, 91])
})

const processes = ['裁剪', '印花', '车缝', '包装'].map((name, i) => ({id: i + 1, name}))
/**
 * Typing alone isn't enough in these tests: Enter follows, as it would from the keyboard's search
 * key.
 */
const search = (text: string) => {
  fireEvent.change(screen.getByRole('searchbox'), {target: {value: text}})
  fireEvent.keyDown(screen.getByRole('searchbox'), {key: 'Enter'})
}

test('every ticked record comes back, whatever was searched for in between', async () => {
  answerRequests(({searchToken = ''}) => ({rows: processes.filter(({name}) => name.includes(searchToken))}))
  frame()
  // 9 is never loaded.
  const chosen = chooseMany({type: 'process', title: '选择工序', initialValue: '4,9'})
  fireEvent.click(await screen.findByRole('checkbox', {name: '裁剪'}))
  search('车')
  // Waits for the searched list, so that the next tick falls on it and not on the old one. 裁剪 is
  // now out of sight but must stay chosen.
  await waitFor(() => expect(screen.queryByRole('checkbox', {name: '裁剪'})).toBeNull())
  fireEvent.click(await screen.findByRole('checkbox', {name: '车缝'}))
  fireEvent.click(screen.getByRole('button', {name: '确定'}))
  // Both sides are sorted because the order doesn't matter here. The unknown 9 is left out of the
  // result, having neither a row nor a name.
  expect((await chosen)?.map(({name}) => name).sort()).toEqual(['包装', '裁剪', '车缝'].sort())
  expect(layers.length).toBe(0)
})

test('what was chosen stays so, also on a page that has not come and where it is no longer offered', async () => {
  answerRequests(({pageNo}) => ({rows: pageNo === 1 ? rows(1, 20) : rows(21, 25)}))
  frame()
  // 23 stands on the second page and 99 on neither, so their rows can be drawn only by the names
  // given along.
  const chosen = chooseMany({type: 'process', title: '选择工序', initialValue: '23,99', initialNames: '车缝,停用的'})
  fireEvent.click(await screen.findByRole('checkbox', {name: '停用的'}))
  fireEvent.click(screen.getByRole('checkbox', {name: '供应商7'}))
  fireEvent.click(screen.getByRole('button', {name: '确定'}))
  // 99 was unticked, 7 was added and 23 was never touched. String makes it indifferent whether an
  // id came as text or as a number.
  expect((await chosen)?.map(({id}) => String(id))).toEqual(['23', '7'])
})

test('what was chosen and is disabled now says so, and stays until it is taken out', async () => {
  answerRequests(() => ({rows: processes}))
  frame()
  // Only the plain comma parts the names. The full-width one belongs to a name, so two ids meet
  // two names: 印花 and 平车，锁边.
  const chosen = chooseMany({type: 'process', title: '选择工序', initialValue: '2,99', initialNames: '印花,平车，锁边'})
  await screen.findByRole('checkbox', {name: '平车，锁边（已停用）', checked: true})
  fireEvent.click(screen.getByRole('button', {name: '确定'}))
  // The mark （已停用） is for the label only and must not slip into the name that is handed back.
  expect((await chosen)?.map(({name}) => name)).toEqual(['印花', '平车，锁边'])
})

test('a list that has not come can’t hand over that nothing is chosen', async () => {
  let isDown = true
  answerRequests(() => {
    if (isDown) throw new Error('down')
    return {rows: processes}
  })
  frame()
  const chosen = chooseMany({type: 'process', title: '选择工序', initialValue: '2'})
  const alert = within(await screen.findByRole('alertdialog'))
  // Alert and sheet both have a 确定, so the click is kept within the alert.
  fireEvent.click(alert.getByRole('button', {name: '确定'}))
  await waitFor(() => expect(screen.queryByRole('alertdialog')).toBeNull())
  // 2 is chosen but has no name yet. If the sheet could be confirmed now, the caller would take an
  // empty answer for a choice of nothing.
  expect(screen.getByRole<HTMLButtonElement>('button', {name: '确定'}).disabled).toBe(true)
  isDown = false
  fireEvent.click(screen.getByRole('button', {name: '重试'}))
  await screen.findByRole('checkbox', {name: '印花'})
  fireEvent.click(screen.getByRole('button', {name: '确定'}))
  expect(await chosen).toMatchObject([{id: 2, name: '印花'}])
})

test('one record answers when the sheet has gone; a closed sheet answers nothing', async () => {
  answerRequests(() => ({rows: processes}))
  frame()
  const chosen = chooseOne({type: 'process', title: '选择工序'})
  fireEvent.click(await screen.findByRole('button', {name: '印花'}))
  expect(await chosen).toEqual({id: 2, name: '印花'})
  // The promise settles only after the sheet has left, so the caller may open its next dialog at
  // once.
  expect(layers.length).toBe(0)
  // Rows handed in as data take the place of a kind that is loaded from the server.
  const none = chooseOne({data: processes, title: '选择工序'})
  fireEvent.click(await screen.findByRole('button', {name: '关闭'}))
  expect(await none).toBeUndefined()
})

test('where a new factory has none yet, the list says where they are entered, but not of a search', async () => {
  answerRequests(() => ({rows: []}))
  frame(<CommonChooseView type="process" />)
  await screen.findByText(/请先到工作台的“工序管理”/)
  const search = screen.getByPlaceholderText('输入名称搜索')
  fireEvent.change(search, {target: {value: '钉扣'}})
  fireEvent.keyDown(search, {key: 'Enter'})
  // An empty search says nothing about the factory's records, so the hint gives way to the plain
  // text.
  await screen.findByText('暂无数据')
})

test('a list that stays open moves its tick and reports each time', async () => {
  answerRequests(() => ({rows: processes}))
  const report = vi.fn()
  // Without a sheet there is no 确定, so each tap reports through completionHandler. With
  // singleSelect the rows are radios.
  frame(<CommonChooseView type="process" hideHeader singleSelect initialValue="1" completionHandler={report} />)
  fireEvent.click(await screen.findByRole('radio', {name: '车缝'}))
  fireEvent.click(screen.getByRole('radio', {name: '印花'}))
  expect(report.mock.calls.map(([row]) => row.name)).toEqual(['车缝', '印花'])
  // Exactly one stays ticked: the first choice 裁剪 and the passing 车缝 have both lost theirs.
  expect(screen.getAllByRole('radio', {checked: true}).map(({textContent}) => textContent)).toEqual(['印花'])
})
