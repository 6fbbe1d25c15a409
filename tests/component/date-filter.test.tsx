// @vitest-environment happy-dom
import {act, cleanup, fireEvent, render, screen, waitFor} from '@testing-library/react'
import dayjs from 'dayjs'
import {useState} from 'react'
import {SafeAreaProvider} from 'react-native-safe-area-context'
import {afterEach, expect, test, vi} from 'vitest'
import {OverlayHost} from '@/component/dialogs/overlay'
import {pickDate} from '@/component/forms/date-picker'
import {DateWheel} from '@/component/forms/date-picker/dateWheel'
import {BillFilterBar, type FilterHeaderItem} from '@/component/lists/bill-filter-bar'
import {
  billTimeParams,
  type DateRangeViewCompletionProps,
  dateDesc,
  pickPeriod,
} from '@/component/lists/date-filter-sheet'
import {DateFilterView, DateFilterViewRangeType} from '@/component/lists/date-filter-view'
import {DateUtils} from '@/core/date'
import {hearServerTime} from '@/core/date/serverClock'

afterEach(cleanup)

const frame = {frame: {x: 0, y: 0, width: 375, height: 667}, insets: {top: 0, bottom: 0, left: 0, right: 0}}
/**
 * Gives the sheets a host to appear in; pickPeriod and pickDate need it drawn first, even when the
 * content is null.
 */
const framed = (content: React.ReactNode) => (
  <SafeAreaProvider initialMetrics={frame}>
    <OverlayHost>{content}</OverlayHost>
  </SafeAreaProvider>
)
/**
 * Finds by role as well as by name; the modes of the period sheet are tabs, not buttons.
 */
const press = (name: string | RegExp, role = 'button') => fireEvent.click(screen.getByRole(role, {name}))

// Each row gives a period, the text of its chip and the two ends of its query. The last day counts
// in full, to 23:59:59, and February 2024 ends on the 29th. A time of day in the start is cut off,
// and by year the month is ignored. A period that lacks a part yields no query and no text.
test.each<[DateRangeViewCompletionProps | undefined, string, string[]]>([
  [{mode: 'yearmonth', data: {year: 2024, month: 2}}, '2024年2月', ['2024-02-01', '2024-02-29 23:59:59']],
  [{mode: 'year', data: {year: 2023, month: 5}}, '2023年', ['2023-01-01', '2023-12-31 23:59:59']],
  [
    {mode: 'range', data: {start: new Date(2024, 4, 1, 15), end: '2024-05-31'}},
    '24/05/01-24/05/31',
    ['2024-05-01', '2024-05-31 23:59:59'],
  ],
  [{mode: 'range', data: {start: new Date(), year: 2024, month: 1}}, '', []],
  [{mode: 'yearmonth', data: {year: 2024}}, '', []],
  [undefined, '', []],
])('the query and the chip of %o', (period, text, [billTimeGte, billTimeLte]) => {
  expect(billTimeParams(period)).toEqual(billTimeGte ? {billTimeGte, billTimeLte} : {})
  expect(dateDesc(period)).toBe(text)
})

test('an end before the start is refused, and the sheet stays with what was chosen', async () => {
  render(framed(null))
  let answer: DateRangeViewCompletionProps | undefined
  const defaultData = {mode: 'range', data: {start: '2024-05-04 08:00', end: '2024-05-03 20:00'}} as const
  // The void keeps act from waiting for the promise, which settles only after the sheet is
  // answered further down.
  act(() => void pickPeriod({defaultData, multiType: true}).then(period => (answer = period)))

  press('确定')
  expect(await screen.findByText('结束日期不能小于开始日期')).toBeTruthy()
  // The sheet behind has a 确定 too. The message lies above it and so comes last in the document.
  fireEvent.click(screen.getAllByRole('button', {name: '确定'}).at(-1) as HTMLElement)
  await waitFor(() => expect(screen.queryByRole('alertdialog')).toBeNull())
  expect(screen.getByRole('button', {name: '结束日期 2024-05-03'})).toBeTruthy()
  expect(answer).toBeUndefined()

  // The two days don't matter by year.
  press('按年', 'tab')
  // Puts the clock two seconds on, so that the next 确定 isn't taken for a quick repeat of the
  // refused one.
  vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 2000)
  press('确定')
  await waitFor(() => expect(answer).toMatchObject({mode: 'year', data: {year: dayjs().year()}}))
  vi.restoreAllMocks()
})

test('two wheels that turn at once each keep what they come to rest on', async () => {
  const Day = () => {
    const [day, setDay] = useState(dayjs('2024-05-04'))
    return (
      <>
        <DateWheel value={day} onChange={setDay} from={2020} />
        {day.format('YYYY-MM-DD')}
      </>
    )
  }
  render(<Day />)
  const scrollerOf = (name: string) => screen.getByRole('spinbutton', {name}).lastElementChild as HTMLElement
  // A row is 40 high and day 4 has index 3. Scrolling must wait until the wheel stands on its
  // starting day.
  await waitFor(() => expect(scrollerOf('日').scrollTop).toBe(3 * 40))
  // Years begin at 2020, so one row down is 2021; eight rows down in the months is September. Both
  // wheels move before either has reported, and if each built on the date it was drawn with, the
  // later one would undo the earlier.
  fireEvent.scroll(scrollerOf('年'), {target: {scrollTop: 40}})
  fireEvent.scroll(scrollerOf('月'), {target: {scrollTop: 8 * 40}})
  await screen.findByText('2021-09-04')
})

test('确定 while a wheel still turns gives the day on which it comes to rest', async () => {
  render(framed(null))
  let answer = ''
  // 'none' tells a sheet closed without a day from one that hasn't answered yet.
  act(() => void pickDate('交货日期', '2024-05-04').then(day => (answer = day?.format('MM-DD') ?? 'none')))
  const days = () => screen.getByRole('spinbutton', {name: '日'}).lastElementChild as HTMLElement
  await waitFor(() => expect(days().scrollTop).toBe(3 * 40))
  fireEvent.scroll(days(), {target: {scrollTop: 10 * 40}})
  press('确定')
  // The wheel passed the 11th when 确定 was pressed and goes on to index 19, the 20th. That the
  // answer is 05-20 shows that the press waited for the wheel.
  fireEvent.scroll(days(), {target: {scrollTop: 19 * 40}})
  await waitFor(() => expect(answer).toBe('05-20'))
})

test('a day that is not chosen yet begins with today of the factory, whatever the phone says', async () => {
  const now = Date.now()
  // The server's time is heard as 40 days ahead of the phone's, enough that the two days can't be
  // the same.
  hearServerTime(new Date(now + 40 * 24 * 3_600_000).toUTCString(), now)
  const today = DateUtils.currentDate()
  render(framed(null))
  let answer = ''
  act(() => void pickDate('交货日期', '').then(day => (answer = day?.format('YYYY-MM-DD') ?? 'none')))
  press('确定')
  await waitFor(() => expect(answer).toBe(today))
  expect(today).not.toBe(dayjs().format('YYYY-MM-DD'))
  // The clock's offset is kept outside this test, so it is set back to none for the tests that
  // follow, which reckon from the phone's today.
  hearServerTime(new Date().toUTCString(), Date.now())
})

test('a chip shows the choice and hands it to the screen, whose items are made anew at each drawing', async () => {
  const selected: FilterHeaderItem[] = []
  // Makes a new items array at each drawing, without a value. The choice can therefore last only
  // if the bar keeps it itself.
  const bar = () => (
    <BillFilterBar
      filterItems={[{key: 'invId', type: 'bottomchoose', title: '仓库', source: ['全部仓库', '成品仓']}]}
      filterItemSelectItem={item => selected.push({...item})}
    />
  )
  const {rerender} = render(framed(bar()))
  // With no value given, the first entry of the source is shown as the one in force.
  press('仓库：全部仓库')
  expect(screen.getByRole('dialog', {name: '选择仓库'})).toBeTruthy()
  press('成品仓')
  await waitFor(() => expect(selected).toMatchObject([{key: 'invId', value: '成品仓'}]))
  rerender(framed(bar()))
  expect(screen.getByRole('button', {name: '仓库：成品仓'})).toBeTruthy()
})

test('a chip shows what is in force again when its screen begins anew', async () => {
  const bar = (value: string) => (
    <BillFilterBar
      filterItems={[{key: 'processId', type: 'bottomchoose', source: ['全部类型', '车缝'], value}]}
      filterItemSelectItem={() => {}}
    />
  )
  const {rerender} = render(framed(bar('全部类型')))
  // The item has no title here: 类型 is what remains of 全部类型 without its 全部.
  press('类型：全部类型')
  press('车缝')
  await screen.findByRole('button', {name: '类型：车缝'})
  rerender(framed(bar('车缝')))
  // The value goes from 车缝 back to 全部类型, as when the screen resets. This change from outside must
  // win over the choice that the bar remembers.
  rerender(framed(bar('全部类型')))
  expect(screen.getByRole('button', {name: '类型：全部类型'})).toBeTruthy()
})

test('the presets end today, a custom range keeps its title', async () => {
  const chosen = vi.fn()
  const daysAgo = (days: number) => dayjs().subtract(days, 'day').format('YYYY-MM-DD')
  const {Custome, Month} = DateFilterViewRangeType
  const year = dayjs().year()
  // One end is text and the other a Date, whose months count from 0: both lie in March.
  const range = {start: `${year}-03-03`, end: new Date(year, 2, 9)}
  render(framed(<DateFilterView initialData={{rangeType: Custome, range}} onSelectDate={chosen} />))
  const isOn = (name: string) => screen.getByRole('button', {name}).getAttribute('aria-pressed')

  expect(isOn('03-03 - 03-09')).toBe('true')
  // Showing the initial range is no choice and must not set off a query.
  expect(chosen).not.toHaveBeenCalled()
  press('近30天')
  press('近30天')
  // Thirty days include today, so the range starts 29 days back. The second tap on the preset
  // already in force reports nothing.
  expect(chosen.mock.calls).toEqual([[daysAgo(29), daysAgo(0), Month]])
  expect(isOn('03-03 - 03-09')).toBe('false')

  // Tapping the custom range opens its sheet again with the same days, so 确定 gives them back, now
  // as plain text on both ends.
  press('03-03 - 03-09')
  press('确定')
  await waitFor(() => expect(chosen).toHaveBeenLastCalledWith(`${year}-03-03`, `${year}-03-09`, Custome))
  expect(isOn('近30天')).toBe('false')

  // Of another year it says so, as briefly as it can: the end of December may be this one's or the last one's.
  cleanup()
  const turn = {start: `${year - 1}-12-30`, end: `${year}-01-02`}
  render(framed(<DateFilterView initialData={{rangeType: Custome, range: turn}} onSelectDate={chosen} />))
  // In 2025 this would read 24/12/30 - 25/01/02: two digits of the year on both ends, since the
  // days alone would leave the year open.
  expect(isOn(`${(year - 1) % 100}/12/30 - ${year % 100}/01/02`)).toBe('true')
})
