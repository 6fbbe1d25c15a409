// @vitest-environment happy-dom
import {cleanup, fireEvent, render, screen, waitFor} from '@testing-library/react'
import {createRef} from 'react'
import {afterEach, expect, test, vi} from 'vitest'
import {AppFrame} from '@/appFrame'
import {request} from '@/core/request/client'
import {type BleSettings, PrintBleDeviceView, PrintBleSettingView, PrintDeviceSvc} from '@/print/host'
import {testHost} from './host'

vi.stubGlobal('qxlog', () => {})
afterEach(cleanup)

test('a host reads which printers are found and matched, and matches one by its name', async () => {
  testHost()
  vi.spyOn(request, 'postFullUrl').mockResolvedValue({code: 0, data: {}})
  const view = createRef<BleSettings>()
  const matchSuccess = vi.fn()
  render(
    <AppFrame>
      <PrintBleSettingView ref={view} matchSuccess={matchSuccess} itemTitleStyle={{color: 'rgb(1, 2, 3)'}} />
    </AppFrame>,
  )
  expect((await screen.findByText('JV98-A')).style.color).toMatch(/^rgba?\(1, 2, 3/)
  expect(screen.queryByText('连接模式')).toBeNull()
  await view.current?.matchesToDeviceName({name: 'JV98-B'})
  expect(matchSuccess).toHaveBeenCalledTimes(1)
  await waitFor(() => screen.getByText('已匹配'))
  expect(view.current?.sectionData.find(({type}) => type === 'PrinterPair')?.data).toMatchObject([{name: 'JV98-B'}])
})

test('a host hears that a printer of its list is to be deleted, not saved', async () => {
  testHost()
  const addDevice = vi.fn()
  PrintDeviceSvc.setConfig({getDevices: () => [{id: 1, connectTypeId: 3, code: 'YL-1'}], addDevice})
  render(
    <AppFrame>
      <PrintBleDeviceView />
    </AppFrame>,
  )
  fireEvent.click(await screen.findByRole('button', {name: '更多操作'}))
  fireEvent.click(await screen.findByText('删除'))
  await waitFor(() => expect(addDevice).toHaveBeenCalledTimes(1))
  expect(addDevice).toHaveBeenCalledWith(expect.objectContaining({id: '1', code: 'YL-1', flag: -1}))
})
