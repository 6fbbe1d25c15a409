/*
 * Checks the DateUtils helpers in one table of helper, arguments and expected answer, all under a
 * frozen clock. The answers that depend on today hold only while that clock is in force, so it is
 * set before the table runs and released after it.
 */
import {afterAll, beforeAll, expect, test, vi} from 'vitest'
import {DateUtils} from '@/core/date'

beforeAll(() => {
  // Months count from zero, so 2 is March. The time is local and just past midnight: in zones
  // ahead of UTC the UTC day is still 29 February, which would show up in the answers.
  vi.useFakeTimers({now: new Date(2024, 2, 1, 0, 5, 9, 7)})
})
afterAll(() => {
  vi.useRealTimers()
})

// daysDiff counts whole days: 47 hours give 1. dateDiff leaves out both ends, and getLastMonth
// shortens 31 March to 29 February.
test.each([
  [DateUtils.currentTimeS, [], '2024-03-01 00:05:09.007'],
  [DateUtils.transferDaySinceToday, [1], '2024-02-29'],
  [DateUtils.transferDaySinceToday, [1, 'MM/DD'], '02/29'],
  [DateUtils.transferDayAfterToday, [31], '2024-04-01'],
  [DateUtils.getTargerPastDays, ['7'], {startDate: '2024-02-23', endDate: '2024-03-01'}],
  [DateUtils.getTargerPastDays, ['week'], {startDate: '2024-03-01', endDate: '2024-03-01'}],
  [DateUtils.stringFromDate, [null], ''],
  [DateUtils.formatDateTimeToM_D_H_M, ['2024-03-01 08:30:00'], '03-01 08:30'],
  [DateUtils.formatDateTimeToM_D_H_M, ['2024-03-01'], '2024-03-01'],
  [DateUtils.formatDateTimeToM_D_H_M, [undefined], undefined],
  [DateUtils.getMonth, [], 3],
  [DateUtils.getYear, ['2019-12-31 23:59:59'], 2019],
  [DateUtils.daysDiff, ['2024-03-01 12:00', '2024-03-03 11:00'], 1],
  [DateUtils.daysDiff, ['2024-03-03', '2024-03-01'], -2],
  [DateUtils.comparerDate, ['2024-03-01', '2024-03-01'], false],
  [DateUtils.getMonthBeginDay, [2024, 2], '2024-02-01'],
  [DateUtils.getMonthLastDay, ['2024', '2'], '2024-02-29'],
  [DateUtils.getLastMonth, ['2024-03-31'], '2024-02-29'],
  [DateUtils.getLastMonth, ['2024-01-15'], '2023-12-15'],
  [DateUtils.dateDiff, ['2024-02-28', '2024-03-02'], ['2024-02-29', '2024-03-01']],
  [DateUtils.dateDiff, ['2024-03-01', '2024-03-01'], []],
  [DateUtils.dateDiff, ['2024-03-01', 'soon'], []],
])('%o %j', (helper: (...args: any[]) => unknown, args, answer) => {
  expect(helper(...args)).toEqual(answer)
})
