// @vitest-environment happy-dom
import {screen} from '@testing-library/react'
import type {ReactNode} from 'react'
import {Text} from 'react-native'
import {test, vi} from 'vitest'
import {ScreenGuard} from '@/shell/navigators/screenGuard'
import {openPhone, openScreens, press} from './openScreens'

// Opens a sound screen and then one that throws while it is drawn, each in its own `ScreenGuard`,
// and tries the broken one again.
test('a screen that can’t be drawn leaves the one below as it was, and is tried again', async () => {
  await openPhone()
  // React reports the caught error there, which would fill the test's output.
  vi.spyOn(console, 'error').mockReturnValue()
  let isBroken = true
  const Broken = () => {
    if (isBroken) throw new Error('no such colour')
    return <Text>款号明细</Text>
  }
  const guarded = (content: ReactNode) => () => <ScreenGuard>{content}</ScreenGuard>
  const navigation = openScreens({
    MatManageScreen: guarded(<Text>款式管理</Text>),
    MatEditScreen: guarded(<Broken />),
  })
  navigation.push('MatManageScreen')
  navigation.push('MatEditScreen')
  await screen.findByText('页面出错了！')
  screen.getByText('款式管理')
  // `Broken` reads this at each drawing, so it has to change before the retry.
  isBroken = false
  await press('重试')
  await screen.findByText('款号明细')
})
