// @vitest-environment happy-dom
import {fireEvent, screen} from '@testing-library/react'
import {expect, test} from 'vitest'
import {DashBoardScreen} from '@/statistics/dash-board'
import {StatisticsScreen} from '@/statistics/overview'
import {openPhone, openScreens, press} from '../shell/openScreens'

test('figures of days without bills name these and lead to all: nobody is asked to order again what was ordered before', async () => {
  await openPhone()
  const navigation = openScreens({StatisticsScreen, DashBoardScreen})
  navigation.push('StatisticsScreen')
  await screen.findByText('近7天没有单据')
  // `queryByText` gives null where `findByText` would wait and throw. Checked after the empty text
  // has appeared, so the loading is over.
  expect(screen.queryByText('生产下单')).toBeNull()
  await press('查看全部时间')
  // On a phone without bills, even all time is empty, and now the invitation to place an order is
  // right.
  await screen.findByText('还没有单据')
  await screen.findByText('生产下单')

  navigation.goBack()
  navigation.push('DashBoardScreen')
  // The tab has its own default span, 30 days where the overview had 7.
  fireEvent.click(await screen.findByRole('tab', {name: '损耗'}))
  await screen.findByText('近30天没有数据')
  await press('查看全部时间')
  await screen.findByText('全部时间')
})
