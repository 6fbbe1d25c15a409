// @vitest-environment happy-dom

import {cleanup, fireEvent, render, screen} from '@testing-library/react'
import {runInAction} from 'mobx'
import {afterEach, expect, test, vi} from 'vitest'
import {AppFrame} from '@/appFrame'
import {GroupByView, GroupByViewStore, type GroupTable} from '@/component/lists/group-by-view'

afterEach(cleanup)

/**
 * Each call builds new objects, so a row that one test writes into doesn't show up in the next.
 * The rows 0 and 2 share 红色 with another colour between them, and the first carries an index of 40
 * that must not be taken for its place.
 */
const table = (): GroupTable => ({
  uiConfig: [
    {key: 'qzCaption.spec1Id', title: '颜色', width: 90},
    {key: 'hidden', title: '批号', width: 0},
    {key: 'size', title: '尺码', width: 80},
    {key: 'num', title: '数量', width: 80, type: 'input', batchEdit: true},
  ],
  rows: [
    {qzCaption: {spec1Id: '红色'}, size: 'S', num: 0, index: 40},
    {qzCaption: {spec1Id: '蓝色'}, size: 'S', num: ''},
    {qzCaption: {spec1Id: '红色'}, size: 'M', num: '5'},
  ],
})

/**
 * Flattens each group to its key followed by size and place. The arrays details and places run in
 * parallel, so 'M2' is the row of size M at place 2 of the ungrouped list.
 */
const groups = (store: GroupByViewStore) =>
  store.source.map(({key, details, places}) => [key, ...details.map(({size}, i) => `${size}${places[i]}`)])

test('rows with the same first value stand together, and know their place in the list', () => {
  const store = new GroupByViewStore()
  expect(store.source).toEqual([])
  store.setTable(table())
  expect(groups(store)).toEqual([
    ['红色', 'S0', 'M2'],
    ['蓝色', 'S1'],
  ])
  // Without its first row the list begins with 蓝色, so the groups change their order and the places
  // count anew: M moves from 2 to 1.
  runInAction(() => {
    store.rows = store.rows.slice(1)
  })
  expect(groups(store)).toEqual([
    ['蓝色', 'S0'],
    ['红色', 'M1'],
  ])
})

test('what is pressed and typed reaches the owner with the place in the original list', async () => {
  const handlers = {onAddBatch: vi.fn(), onChangeText: vi.fn(), onSelectRow: vi.fn(), onBatchValueChange: vi.fn()}
  render(<GroupByView config={table()} {...handlers} />, {wrapper: AppFrame})
  expect(screen.queryByText('批号')).toBeNull()
  const fields = screen.getAllByPlaceholderText('输入数量') as HTMLInputElement[]
  // The fields come in the order of the groups, that is rows 0, 2 and 1. A num of 0 shows as an
  // empty field, just like ''.
  expect(fields.map(({value}) => value)).toEqual(['', '5', ''])
  // The second field drawn belongs to the third row, so the owner has to hear 2 and not 1.
  fireEvent.change(fields[1] as HTMLElement, {target: {value: '7'}})
  expect(handlers.onChangeText).toHaveBeenCalledWith('7', 2, 'num')
  fireEvent.click(screen.getByRole('button', {name: '蓝色 添加'}))
  expect(handlers.onAddBatch).toHaveBeenCalledWith(1)
  fireEvent.click(screen.getByText('M'))
  expect(handlers.onSelectRow).toHaveBeenCalledWith(2)
  fireEvent.click(screen.getByRole('button', {name: '数量 批量输入'}))
  // The dialog for the batch comes up only after the click has been handled, hence the waiting
  // query.
  fireEvent.change(await screen.findByPlaceholderText('请输入数量'), {target: {value: '9'}})
  fireEvent.click(screen.getByRole('button', {name: '确定'}))
  await vi.waitFor(() => expect(handlers.onBatchValueChange).toHaveBeenCalledWith('9', 'num'))
})

test('without a listener a field writes into its row', () => {
  const store = new GroupByViewStore()
  render(<GroupByView store={store} config={table()} />, {wrapper: AppFrame})
  const [field] = screen.getAllByPlaceholderText('输入数量') as HTMLInputElement[]
  // The value passes through '12.' as it does while somebody types a decimal. Turned into a number
  // on the way, it would lose its point, so field and row both have to keep the text.
  for (const value of ['1', '12', '12.']) fireEvent.change(field as HTMLElement, {target: {value}})
  expect(field?.value).toBe('12.')
  expect(store.rows[0]?.num).toBe('12.')
})

test('rows that are grouped by a hidden value show nothing of it', () => {
  // Cutting off the first two columns leaves size and num behind a grouping column of width 0. All
  // rows share the colour 7, so they form one group, whose key must not appear as text.
  const {uiConfig, rows} = table()
  const hidden = {key: 'color', title: '色号', width: 0}
  render(
    <GroupByView config={{uiConfig: [hidden, ...uiConfig.slice(2)], rows: rows.map(row => ({...row, color: 7}))}} />,
    {
      wrapper: AppFrame,
    },
  )
  expect(screen.getAllByText('S')).toHaveLength(2)
  expect(screen.queryByText('7')).toBeNull()
})

test('of a long table only what is near the screen is drawn, each row in its place below its group’s name', async () => {
  const uiConfig = (['name', 'code'] as const).map(key => ({key, title: key, width: 80}))
  const rows = Array.from({length: 3000}, (_, place) => ({name: `厂${Math.floor(place / 1000)}`, code: `款${place}`}))
  render(
    <GroupByView
      widthByScreen
      manageKeyBoard={false}
      rowHeight={50}
      page={{testID: 'page'}}
      config={{uiConfig, rows}}
    />,
    {
      wrapper: AppFrame,
    },
  )
  const page = screen.getByTestId('page')
  // Reads the row numbers back from the codes on screen. The query throws when no code is drawn,
  // which inside waitFor just means another try.
  const drawn = () => screen.getAllByText(/^款\d+$/).map(({textContent}) => Number(textContent?.slice(1)))
  expect(drawn()[0]).toBe(0)
  expect(drawn().length).toBeLessThan(100)
  // The height is taken from the drawn row, as it need not be the 50 that was passed in.
  const rowHeight = Number.parseFloat(screen.getByText('款0').parentElement?.style.height ?? '')
  for (const [row, name] of [
    [1500, '厂1'],
    [1994, '厂1'],
    [2980, '厂2'],
    [10, '厂0'],
  ] as const) {
    // A row takes up its height and one more, so at a height of 50 row 1500 begins at 76500. The
    // DOM here does no layout, so position and scroll event are both set by hand.
    Object.assign(page, {scrollTop: row * (rowHeight + 1)})
    fireEvent.scroll(page)
    await vi.waitFor(() => expect(drawn()).toContain(row))
    expect(drawn().length).toBeLessThan(100)
    // It stands in the middle of what its padding leaves, which is in sight.
    const {paddingTop, paddingBottom} = screen.getByText(name).parentElement?.style ?? {}
    const [above, below] = [paddingTop, paddingBottom].map(room => Number.parseFloat(room ?? ''))
    // Start of the group plus the middle between its two paddings. With rows of 50, row 1500 lies
    // in a group that starts at 51000 and is 51000 high; paddings of 25500 and 25000 would put the
    // name at 51000 + 25750 = 76750, just below the scroll position of 76500.
    const middle = Math.floor(row / 1000) * 1000 * (rowHeight + 1) + (above + 1000 * (rowHeight + 1) - below) / 2
    expect(middle).toBeGreaterThan(page.scrollTop)
    expect(middle).toBeLessThan(page.scrollTop + 600)
  }
})
