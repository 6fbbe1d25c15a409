// @vitest-environment happy-dom
import {NavigationContainer} from '@react-navigation/native'
import {createNativeStackNavigator} from '@react-navigation/native-stack'
import {cleanup, fireEvent, render, screen, waitFor} from '@testing-library/react'
import {afterEach, expect, test, vi} from 'vitest'
import {OverlayHost} from '@/component/dialogs/overlay'
import {container} from '@/core/inject'
import {request} from '@/core/request/client'
import {fileNameOf} from '@/platform/share-file'
import {PreviewFDFScreen} from '@/print/preview-pdf-screen'
import {PrintStore} from '@/print/printStore'

// Takes the screen and its dialogs out of the document, so that the queries of the next test don't
// find them.
afterEach(cleanup)
// There is no server to load the page from.
vi.mock('@/platform/web-frame', () => ({
  // Shows the address it was given as text under its title, and has a button for each way to fail:
  // the page itself doesn't load, or it loads and reports an error as JSON.
  WebFrame: ({uri, title, onMessage, onFailure}: any) => (
    <>
      <p title={title}>{uri}</p>
      <button type="button" onClick={onFailure}>
        page lost
      </button>
      <button type="button" onClick={() => onMessage('{"error":"文件不存在或已过期，请重新生成"}')}>
        file lost
      </button>
    </>
  ),
}))

// A phone has none.
const browser = vi.hoisted(() => ({printPdf: undefined as ((url: string) => boolean) | undefined}))
vi.mock('@/platform/print-pdf', () => ({
  // Read anew at each access, so a test can switch between a browser and a phone, where it is
  // undefined.
  get printPdf() {
    return browser.printPdf
  },
}))

// Dots at the start and characters that file systems refuse become underscores one by one, while
// dots further in stay. In the second title the first '../' turns into '___', the next into '.._',
// and the line break at the end is dropped. An empty title still gives a name.
test.each([
  ['【圆领/短袖】成本核算表', '【圆领_短袖】成本核算表.pdf'],
  ['../../a:b*c?"<d>|e\n', '___.._a_b_c___d__e.pdf'],
  ['..', '__.pdf'],
  ['', '_.pdf'],
])('the title %j becomes the file name %s', (title, name) => expect(fileNameOf(title, 'pdf')).toBe(name))

const Stack = createNativeStackNavigator()
/**
 * Mounts the screen as the first route with the given params. The host around it is where dialogs
 * appear, and the second route only has to show that somebody got there.
 */
const open = (params: object) =>
  render(
    <OverlayHost>
      <NavigationContainer>
        <Stack.Navigator screenOptions={{headerShown: false}}>
          <Stack.Screen name="PreviewFDFScreen" component={PreviewFDFScreen as any} initialParams={params} />
          <Stack.Screen name="PrinterSettingScreen">{() => <>打印设置</>}</Stack.Screen>
        </Stack.Navigator>
      </NavigationContainer>
    </OverlayHost>,
  )

test('with nothing but an address it is a statement that can be shared', () => {
  open({shareUrl: 'http://factory.test/doc/1.pdf'})
  expect(screen.getByRole('heading').textContent).toBe('对账单')
  expect(screen.getByRole('button', {name: '分享'})).toBeTruthy()
  expect(screen.queryByRole('button', {name: '打印'})).toBeNull()
  // The viewer page comes from the same host as the PDF, whose address is encoded so that it stays
  // one single parameter.
  expect(screen.getByTitle('对账单').textContent).toBe(
    'http://factory.test/pdf/view.html?file=http%3A%2F%2Ffactory.test%2Fdoc%2F1.pdf',
  )
})

// A lost page gets the fixed text about the network, whereas a lost file is reported in the words
// the page has sent.
test.each([
  ['page lost', '网络不可用，请检查网络后重试'],
  ['file lost', '文件不存在或已过期，请重新生成'],
])('with the %s it says so, and tries again', (lost, message) => {
  open({shareUrl: 'http://factory.test/doc/1.pdf'})
  fireEvent.click(screen.getByText(lost))
  expect(screen.getByText(message)).toBeTruthy()
  // The frame is taken away with the failure, so trying again mounts a new one that loads from the
  // start.
  expect(screen.queryByTitle('对账单')).toBeNull()
  fireEvent.click(screen.getByRole('button', {name: '重试'}))
  expect(screen.getByTitle('对账单')).toBeTruthy()
})

test('a browser gets the PDF itself to print, with all of its pages', async () => {
  const shareUrl = 'http://factory.test/doc/1.pdf'
  // True stands for a PDF that was handed over, and no dialog follows; false stands for a window
  // the browser has blocked, which the user has to be told.
  browser.printPdf = vi.fn().mockReturnValueOnce(true).mockReturnValueOnce(false)
  open({shareUrl, print: true})
  fireEvent.click(screen.getByRole('button', {name: '打印'}))
  expect(browser.printPdf).toHaveBeenCalledWith(shareUrl)
  expect(screen.queryByRole('alertdialog')).toBeNull()
  fireEvent.click(screen.getByRole('button', {name: '打印'}))
  await screen.findByText(/拦截了新窗口/)
  // The object is shared, and the next test prints the way a phone does.
  browser.printPdf = undefined
  fireEvent.click(screen.getByRole('button', {name: '确定'}))
  await waitFor(() => expect(screen.queryByRole('alertdialog')).toBeNull())
})

test('it prints on the PC print program, and without one asks to set it up', async () => {
  const shareUrl = 'http://factory.test/doc/1.pdf'
  const post = vi.spyOn(request, 'post').mockResolvedValue({code: 0, data: {}})
  // The screen takes its printers from this same instance in the container, so what is set here
  // reaches it.
  const printStore = container.resolve(PrintStore)
  printStore.printerConfigs = [{id: 7, connectTypeId: 4}]
  open({shareUrl, print: true, share: false})
  expect(screen.queryByRole('button', {name: '分享'})).toBeNull()
  fireEvent.click(screen.getByRole('button', {name: '打印'}))
  expect(await screen.findByText('打印成功')).toBeTruthy()
  // The id is a number in the configuration but goes out as a string.
  expect(post.mock.calls[0]?.[1]).toMatchObject({pdfUrl: shareUrl, printConfigId: '7'})

  // The server has nobody to print it.
  post.mockResolvedValue({code: 0, data: {url: shareUrl}})
  fireEvent.click(screen.getByRole('button', {name: '打印'}))
  expect(await screen.findByText(/没有打印。请点“分享”/)).toBeTruthy()
  fireEvent.click(screen.getByRole('button', {name: '确定'}))
  // The dialog has to be gone before the next one comes, or the query for 确定 could find the old
  // button.
  await waitFor(() => expect(screen.queryByRole('alertdialog')).toBeNull())

  // The text of a failed request is shown as it is.
  post.mockRejectedValue(new Error('打印程序不在线'))
  fireEvent.click(screen.getByRole('button', {name: '打印'}))
  expect(await screen.findByText('打印程序不在线')).toBeTruthy()
  fireEvent.click(screen.getByRole('button', {name: '确定'}))
  await waitFor(() => expect(screen.queryByRole('alertdialog')).toBeNull())

  // Without any configuration the question comes up in place of a print, and agreeing leads to the
  // printer settings.
  printStore.printerConfigs = undefined
  fireEvent.click(screen.getByRole('button', {name: '打印'}))
  expect(await screen.findByText('未配置打印机，是否去配置打印机?')).toBeTruthy()
  fireEvent.click(screen.getByRole('button', {name: '确定'}))
  expect(await screen.findByText('打印设置')).toBeTruthy()
})
