// @vitest-environment happy-dom
import {cleanup, fireEvent, render, screen, waitFor} from '@testing-library/react'
import {printerTypes} from 'print-module/engine/models'
import {TamroPrintSvc} from 'print-module/engine/tamroPrintSvc'
import {createRef} from 'react'
import {DeviceEventEmitter} from 'react-native'
import {afterEach, expect, test, vi} from 'vitest'
import {AppFrame} from '@/appFrame'
import {request} from '@/core/request/client'
import {
  addPrinter,
  type BleSettings,
  PrintBleDeviceView,
  PrintBleSettingView,
  PrintDeviceSvc,
  PrinterConfigView,
} from '@/print/host'
import {printing} from '@/print/printing'
import {testHost} from './host'

// The app's code calls this global, which the test environment does not have.
vi.stubGlobal('qxlog', () => {})
// No server stands behind these screens.
vi.stubGlobal('fetch', async () => {
  // Fails the way a browser's fetch does without a network, so no request leaves the test.
  throw new TypeError('Failed to fetch')
})
afterEach(() => {
  cleanup()
  Reflect.set(TamroPrintSvc, 'instance', undefined) // it listens to the printers of its first host
})

test('a host reads which printers are found and matched, and matches one by its name', async () => {
  testHost()
  // Requests through the app's own client succeed with empty data.
  vi.spyOn(request, 'postFullUrl').mockResolvedValue({code: 0, data: {}})
  const view = createRef<BleSettings>()
  const matchSuccess = vi.fn()
  render(
    <AppFrame>
      <PrintBleSettingView ref={view} matchSuccess={matchSuccess} itemTitleStyle={{color: 'rgb(1, 2, 3)'}} />
    </AppFrame>,
  )
  // The host's style has to reach the row. The colour may be read back as rgb or rgba.
  expect((await screen.findByText('JV98-A')).style.color).toMatch(/^rgba?\(1, 2, 3/)
  expect(screen.queryByText('连接模式')).toBeNull()
  // The host matches through the ref, with the name alone and no press on the screen.
  await view.current?.matchesToDeviceName({name: 'JV98-B'})
  expect(matchSuccess).toHaveBeenCalledTimes(1)
  await waitFor(() => screen.getByText('已匹配'))
  expect(view.current?.sectionData.find(({type}) => type === 'PrinterPair')?.data).toMatchObject([{name: 'JV98-B'}])
})

test('a host hears that a printer of its list is to be deleted, not saved', async () => {
  testHost()
  const addDevice = vi.fn()
  // The host's list is its only source of printers here; the second function receives what is to
  // be stored.
  PrintDeviceSvc.setConfig({getDevices: () => [{id: 1, connectTypeId: 3, code: 'YL-1'}], addDevice})
  render(
    <AppFrame>
      <PrintBleDeviceView />
    </AppFrame>,
  )
  fireEvent.click(await screen.findByRole('button', {name: '更多操作'}))
  fireEvent.click(await screen.findByText('删除'))
  await waitFor(() => expect(addDevice).toHaveBeenCalledTimes(1))
  // Deleting goes through the same function as saving, and the flag of -1 tells the two apart. The
  // numeric id of the list comes back as text.
  expect(addDevice).toHaveBeenCalledWith(expect.objectContaining({id: '1', code: 'YL-1', flag: -1}))
})

test('a printer that is in use already can be added for something else, after another was tried', async () => {
  testHost()
  vi.spyOn(request, 'postFullUrl').mockResolvedValue({code: 0, data: {}})
  await printing.svc.setConfig({needScene: true, getPrinterTypes: () => printerTypes})
  await printing.svc.detectBleDevice({id: 'A', name: 'JV98-A'})
  // Printer A now serves scene 1, yet it must still be offered in the dialog.
  await printing.svc.setBleDeviveIdByScene('1')
  render(<AppFrame>{null}</AppFrame>)
  // The promise settles only when the dialog is done, so it is kept and awaited after the last
  // press.
  const added = addPrinter({onScan: () => {}})
  await screen.findByText('JV98-B')
  screen.getByText('JV98-A')
  fireEvent.click(screen.getByRole('button', {name: '扫码添加'}))
  // The scan leads to JV98-B and brings a password after the ampersand, which must not carry over
  // to the printer chosen next.
  DeviceEventEmitter.emit('ble_scan_result', 'JV98-BL&0000')
  await screen.findByText('请先选择您需要打印的内容')
  fireEvent.click(screen.getByText('返回'))
  await screen.findByText('JV98-A')
  expect(screen.queryByRole('alertdialog')).toBeNull() // it isn't connected again by itself
  // Repeated until the form appears. A press is made only while B is still the current printer, so
  // one that worked is not followed by another.
  await waitFor(() => {
    // A row that has just come doesn't hear the first press.
    if (printing.svc.currentPrintName === 'JV98-B') fireEvent.click(screen.getByText('JV98-A'))
    screen.getByText('请先选择您需要打印的内容')
  })
  expect(screen.queryByText(/0000/)).toBeNull() // the other one's password
  fireEvent.click(screen.getByText('打印条码'))
  fireEvent.click(screen.getByText('保存'))
  // Barcodes are scene 2. The result is for A, with its own type, although B was tried first.
  expect(await added).toMatchObject({connectTypeId: '1', scene: '2', code: 'JV98-A', printerTypeId: 460})
})

test('a code that is scanned for a new printer leaves the form behind the dialog as it was', async () => {
  testHost()
  const addDevice = vi.fn()
  PrintDeviceSvc.setConfig({getDevices: () => [{id: 1, connectTypeId: 3, code: 'YL-1'}], addDevice})
  render(
    <AppFrame>
      <PrinterConfigView />
    </AppFrame>,
  )
  // The form must have loaded its printer first, or there would be nothing for the scan to
  // disturb.
  await screen.findByDisplayValue('YL-1')
  const added = addPrinter({onScan: () => {}})
  await screen.findByRole('dialog', {name: '添加打印机'})
  // The event is global, so the form behind could hear it as well as the dialog.
  DeviceEventEmitter.emit('ble_scan_result', 'https://x.cn/?deviceId=YL-2')
  await screen.findByText('请先选择您需要打印的内容')
  // Both the form and the dialog have a save button; the dialog's comes last in the document.
  fireEvent.click(screen.getAllByText('保存').at(-1) as HTMLElement)
  expect(await added).toMatchObject({code: 'YL-2'})
  fireEvent.click(screen.getByText('保存'))
  // The form still saves the code it was opened with, not the scanned one.
  await waitFor(() => expect(addDevice).toHaveBeenCalledWith(expect.objectContaining({id: '1', code: 'YL-1'})))
})

test('a printer that is being upgraded can’t be upgraded once more until it is done', async () => {
  testHost()
  vi.spyOn(request, 'postFullUrl').mockResolvedValue({code: 0, data: {}})
  await printing.svc.setConfig({getPrinterTypes: () => printerTypes})
  render(
    <AppFrame>
      <PrintBleSettingView isPrintUpgrade matchBleAddress="a" />
    </AppFrame>,
  )
  const button = await screen.findByText('开始升级')
  await waitFor(() => {
    // One that has just come doesn't hear the first press.
    fireEvent.click(button)
    screen.getByText('升级中...')
  })
  // The old button has to leave the document, so there is nothing to press while the upgrade runs.
  await waitFor(() => expect(button.isConnected).toBe(false))
  // Sent without a share of progress, the event ends the upgrade on screen and the button returns.
  DeviceEventEmitter.emit('FirmwareUpgrade')
  await screen.findByText('开始升级')
})

test('what was entered for a printer is still there when its template has been chosen', async () => {
  testHost()
  // Answers with a template for any request; the arguments show later which one was asked for.
  const loadPrinterTemplate = vi.fn(async () => ({name: '三联'}))
  await printing.svc.setConfig({loadPrinterTemplate})
  const addDevice = vi.fn()
  PrintDeviceSvc.setConfig({getDevices: () => [{id: 1, connectTypeId: 3, code: 'YL-1'}], addDevice})
  render(
    <AppFrame>
      <PrinterConfigView />
    </AppFrame>,
  )
  const change = await screen.findByText('修改')
  // The remark is typed before leaving for the templates and is not saved yet, so it exists only
  // in the form.
  fireEvent.change(screen.getByPlaceholderText('打印机备注'), {target: {value: '仓库'}})
  fireEvent.click(change)
  await screen.findByText('选择模板')
  // The choice is announced by an event while the form is covered; going back has to show the form
  // with both changes.
  DeviceEventEmitter.emit('ble_templateSelected', {templateid: 7})
  fireEvent.click(screen.getByText('返回'))
  await waitFor(() => expect(loadPrinterTemplate).toHaveBeenLastCalledWith(expect.objectContaining({templateid: 7})))
  fireEvent.click(screen.getByText('保存'))
  // The typed remark and the chosen template must arrive in the same save.
  await waitFor(() => expect(addDevice).toHaveBeenCalledWith(expect.objectContaining({rem: '仓库', templateid: 7})))
})

test('saving a printer’s form binds that printer, though another one has printed meanwhile', async () => {
  testHost()
  const {svc} = printing
  await svc.setConfig({needScene: true, getPrinterTypes: () => printerTypes})
  // Binds A to scene 1 and then B to scene 2, which leaves B as the printer used last.
  for (const [id, scene] of Object.entries({A: '1', B: '2'})) {
    await svc.detectBleDevice({id, name: `JV98-${id}`})
    await svc.setBleDeviveIdByScene(scene)
  }
  const addDevice = vi.fn()
  // The list gives the scene as a number, while the service is asked with text.
  PrintDeviceSvc.setConfig({getDevices: () => [{id: 1, connectTypeId: 1, code: 'JV98-B', scene: 2}], addDevice})
  render(
    <AppFrame>
      <PrinterConfigView />
    </AppFrame>,
  )
  await screen.findByText('已匹配')
  // Looking up scene 1 is what a print for A would do while the form of B is open.
  await svc.getBleDeviveIdByScene('1')
  fireEvent.click(screen.getByText('保存'))
  await screen.findByText('保存成功')
  // Had saving bound whichever printer was used last, scene 2 would now lead to A.
  expect(await svc.getBleDeviveIdByScene('2')).toMatchObject({deviceId: 'B'})
})
