// @vitest-environment happy-dom
import {fireEvent, screen, waitFor} from '@testing-library/react'
import {expect, test, vi} from 'vitest'
import {DateUtils} from '@/core/date'
import {StatisticsScreen} from '@/statistics/overview'
import {ProductPlanSumScreen} from '@/statistics/reports/production'
import {openPhone, openScreens} from '../shell/openScreens'

const day = 24 * 60 * 60 * 1000
/** The phone was put away, and is taken up again. */
const takeUp = () => fireEvent(document, new Event('visibilitychange'))

test('figures are read anew when the phone is taken up again, and end today; days chosen by hand stay', async () => {
  const {sent} = await openPhone()
  const navigation = openScreens({StatisticsScreen, ProductPlanSumScreen})
  // Gives one end date per matching request, in the order sent, so the list's length counts the
  // reads and a repeated date still shows a new one.
  const asked = (operation: string) =>
    sent
      .filter(({apiKey}) => apiKey.endsWith(operation))
      .map(query => (query.dateLte ?? query.billTimeLte)?.slice(0, 10))
  const overview = () => asked('produceOverview')
  navigation.push('StatisticsScreen')
  const first = DateUtils.currentDate()
  await waitFor(() => expect(overview()).toEqual([first]))
  // The day is unchanged here, so only a second equal entry proves that the figures were read
  // again.
  takeUp()
  await waitFor(() => expect(overview()).toEqual([first, first]))

  vi.setSystemTime(Date.now() + day)
  const second = DateUtils.currentDate()
  takeUp()
  await waitFor(() => expect(overview()).toEqual([first, first, second]))

  const customDate = {start: first, end: first}
  navigation.push('ProductPlanSumScreen', {dateIndex: 3, customDate})
  await screen.findByText('生产概况')
  // The opening request must be in before the clock moves, or it could not be told from the one
  // that taking up causes.
  await waitFor(() => expect(overview()).toHaveLength(4))
  vi.setSystemTime(Date.now() + day)
  takeUp()
  // Two days on, the fifth entry is still the first day. Exactly five also means the covered
  // StatisticsScreen asked nothing.
  await waitFor(() => expect(overview()).toEqual([first, first, second, first, first]))
  navigation.goBack()
  await waitFor(() => expect(overview().at(-1)).toBe(DateUtils.currentDate()))
})
