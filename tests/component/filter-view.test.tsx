// @vitest-environment happy-dom
import {cleanup, fireEvent, render, screen} from '@testing-library/react'
import dayjs from 'dayjs'
import {SafeAreaProvider} from 'react-native-safe-area-context'
import {afterEach, expect, test, vi} from 'vitest'
import {OverlayHost} from '@/component/dialogs/overlay'
import {closeLayer, layers} from '@/component/dialogs/overlay/layers'
import {notice} from '@/component/dialogs/toast'
import {pickDate} from '@/component/forms/date-picker'
import {dateRangeRow, eitherRow, SearchFilterStore, SearchType} from '@/component/lists/search-filter-store'
import {openFilter} from '@/component/lists/search-filter-view'
import {DateUtils} from '@/core/date'
import {store} from '@/core/store'

// Works the filter panel of a list through a store with a date range, a multiple choice, an
// either-or row and a searched row. open draws a host for layers and calls openFilter, whose
// promise gives true after 确定 and false when the layer is closed without it. Presses change the
// rows, and getParam turns these into the query that the tests compare. The layers outlive a drawn
// tree, so they are cleared after each test. The date picker is mocked, so a day has to be queued
// before it is asked for.
vi.mock('@/component/forms/date-picker', () => ({pickDate: vi.fn()}))

@store
class Filter extends SearchFilterStore {
  setUpSearchData() {
    this.setRows([
      dateRangeRow('billTime'),
      {
        key: 'flags',
        type: SearchType.SearchTypeMutilSelect,
        title: '状态',
        data: [
          {title: '不限', isSelectedAll: true, isSelected: true},
          {title: '未生效', paramValue: '0'},
          {title: '生产中', paramValue: '1'},
        ],
      },
      eitherRow('urgent', '加急', [{title: '是', paramValue: '1'}]),
      {key: 'trader', type: SearchType.SearchTypeSearch, title: '客户'},
    ])
  }
}

/**
 * The provider draws its children once it knows its measures, and no layout is measured here, so
 * they are given.
 */
const metrics = {frame: {x: 0, y: 0, width: 375, height: 812}, insets: {top: 0, left: 0, right: 0, bottom: 0}}
async function open(filter: SearchFilterStore, options = {}) {
  // A second opening in one test finds no layer left; the old tree is removed then, so that
  // queries don't meet two hosts.
  if (!layers.length) cleanup()
  render(
    <SafeAreaProvider initialMetrics={metrics}>
      <OverlayHost>{null}</OverlayHost>
    </SafeAreaProvider>,
  )
  const confirmed = openFilter(filter, options)
  await screen.findByText('状态')
  // The promise is wrapped in an object: returned bare, it would be awaited along with open, which
  // would then hang until the panel closes.
  return {confirmed}
}
const press = (role: 'button' | 'radio' | 'checkbox', name: string | RegExp) =>
  fireEvent.click(screen.getByRole(role, {name}))
const ticked = () => screen.getAllByRole('checkbox', {checked: true}).map(({textContent}) => textContent)

afterEach(() => {
  cleanup()
  layers.clear()
})

test('the option for all stands exactly while no other is selected', async () => {
  await open(new Filter())
  press('checkbox', '生产中')
  press('checkbox', '未生效')
  // The order is that of the options, not of the presses: 生产中 was ticked first.
  expect(ticked()).toEqual(['未生效', '生产中'])
  press('checkbox', '未生效')
  press('checkbox', '生产中')
  // Taking back the last single option brings 不限 back by itself.
  expect(ticked()).toEqual(['不限'])
  press('checkbox', '生产中')
  press('checkbox', '不限')
  expect(ticked()).toEqual(['不限'])
})

test('重置 brings back the rows of the first opening, also after other changes were confirmed', async () => {
  const filter = new Filter()
  // Taken before the panel was ever opened, as the measure for 重置 below.
  const first = filter.getParam()
  const {confirmed} = await open(filter)
  press('radio', '昨天')
  press('radio', '是')
  // A selected one can't be taken back, only changed.
  press('radio', '是')
  const yesterday = DateUtils.transferDaySinceToday(1)
  // One day becomes a range from the bare date to 23:59:59 of the same date, so the whole day is
  // inside.
  const changed = {billTimeGte: yesterday, billTimeLte: `${yesterday} 23:59:59`, urgent: '1'}
  expect(filter.getParam()).toEqual(changed)
  press('button', '确定')
  expect(await confirmed).toBe(true)

  await open(filter)
  expect(filter.getParam()).toEqual(changed)
  press('button', '重置')
  expect(filter.getParam()).toEqual(first)
  expect(screen.getByRole('radio', {name: '近30天', checked: true})).toBeTruthy()
  // 重置 changes the rows but leaves the panel open; 确定 isn't pressed here.
  expect(layers.length).toBe(1)
})

test('what is left without 确定 filters nothing, and stands there when the panel is opened again', async () => {
  const filter = new Filter()
  const confirmedRows = filter.getParam()
  const {confirmed} = await open(filter)
  press('checkbox', '生产中')
  // Closes the layer from outside, as if the panel were left without 确定.
  closeLayer(layers[0]?.id ?? 0)
  expect(await confirmed).toBe(false)
  // While the panel is in use getParam follows the presses, as the test above shows before its 确定.
  // Once a load has begun it must give the confirmed rows again, without the flag 1.
  filter.beginLoad(false)
  expect(filter.getParam()).toEqual(confirmedRows)
  const again = await open(filter)
  expect(ticked()).toEqual(['生产中'])
  press('button', '确定')
  expect(await again.confirmed).toBe(true)
  expect(filter.getParam()).toEqual({...confirmedRows, flags: '1'})
})

test('a period can’t end before it begins', async () => {
  const filter = new Filter()
  await open(filter)
  const before = filter.getParam()
  const choose = (label: RegExp, day: dayjs.Dayjs) => {
    // The day is queued for one call, so it has to be set before the press that opens the picker.
    vi.mocked(pickDate).mockResolvedValueOnce(day)
    press('button', label)
  }
  const isTold = (text: string) => vi.waitFor(() => expect(notice.get()?.text).toBe(text))
  // The range stands at 近30天, so a beginning of tomorrow would lie after its end, and is refused.
  choose(/^开始日期/, dayjs().add(1, 'day'))
  await isTold('起始时间要小于结束时间')
  // Forty days ago lies before the beginning, 29 days ago, and is refused as well.
  choose(/^结束日期/, dayjs().subtract(40, 'day'))
  await isTold('结束时间要大于起始时间')
  expect(filter.getParam()).toEqual(before)
  // This is the day of the beginning itself: a period of one day is allowed, and its end is the
  // last second of that day.
  choose(/^结束日期/, dayjs().subtract(29, 'day'))
  await vi.waitFor(() => expect(filter.getParam().billTimeLte).toBe(`${filter.getParam().billTimeGte} 23:59:59`))
})

test('a row filled by the list screen’s own picker, and cleared', async () => {
  const filter = new Filter()
  const onItemDidClear = vi.fn()
  // Stands in for the list screen's picker and answers at once: value is what the row shows,
  // paramValue what the query carries.
  const onPushItemClick = (_: unknown, done: (changes: object) => void) => done({value: '陈记服饰', paramValue: '8'})
  await open(filter, {onPushItemClick, onItemDidClear})
  press('button', '客户 请选择')
  await screen.findByText('陈记服饰')
  expect(filter.getParam().trader).toBe('8')
  press('button', '清空客户')
  expect(filter.getParam().trader).toBeUndefined()
  expect(onItemDidClear.mock.calls[0]?.[0].key).toBe('trader')
})
