// @vitest-environment happy-dom
import {NavigationContainer} from '@react-navigation/native'
import {createNativeStackNavigator} from '@react-navigation/native-stack'
import {cleanup, fireEvent, render, screen} from '@testing-library/react'
import {SafeAreaProvider} from 'react-native-safe-area-context'
import {afterEach, beforeEach, expect, test, vi} from 'vitest'
import {OverlayHost} from '@/component/dialogs/overlay'
import {logBridge} from '@/core/log/logBridge'
import {UploadLogScreen} from '@/shell/upload-log-screen'

const {Navigator, Screen} = createNativeStackNavigator()
const frame = {x: 0, y: 0, width: 375, height: 667}
const insets = {top: 0, left: 0, right: 0, bottom: 0}
const days = vi.spyOn(logBridge, 'allFilesInfo')
const upload = vi.spyOn(logBridge, 'uploadLogFile')

beforeEach(() => {
  render(
    <SafeAreaProvider initialMetrics={{frame, insets}}>
      <OverlayHost>
        <NavigationContainer>
          <Navigator screenOptions={{headerShown: false}}>
            <Screen name="UploadLogScreen" component={UploadLogScreen} />
          </Navigator>
        </NavigationContainer>
      </OverlayHost>
    </SafeAreaProvider>,
  )
})
afterEach(cleanup)

const tapRow = () => fireEvent.click(screen.getByRole('button', {name: '上传日志'}))

test('the chosen day is sent, and a failure without a message still shows', async () => {
  days.mockResolvedValue(['2026-03-03', '2026-03-02', '2026-03-01'])
  upload.mockRejectedValueOnce(new Error(''))
  tapRow()
  tapRow() // of a double tap: one sheet is enough
  fireEvent.click(await screen.findByText('2026-03-02'))
  await screen.findByText('上传失败')
  expect(upload).toHaveBeenCalledExactlyOnceWith('2026-03-02')
  expect(screen.queryByText('加载中')).toBeNull()
})

test('without logs there is nothing to choose', async () => {
  days.mockResolvedValue([])
  tapRow()
  await screen.findByText('当前没有日志信息')
  expect(screen.queryByText('选择日志上传')).toBeNull()
})
