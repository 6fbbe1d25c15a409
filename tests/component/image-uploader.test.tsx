// @vitest-environment happy-dom
import {cleanup, fireEvent, render, screen} from '@testing-library/react'
import {container} from 'tsyringe'
import {afterEach, beforeEach, expect, test, vi} from 'vitest'
import {AppFrame} from '@/appFrame'
import {type ImageDoc, ImageGridUploader} from '@/component/pictures/image-grid-uploader'
import {columnsFor} from '@/component/pictures/image-grid-uploader/columns'
import {DocSvc} from '@/core/doc/docSvc'
import {NetErrorType, QXError} from '@/core/request/errors'
import {pickImages, takePicture} from '@/platform/image-picker'
import {dropCopies} from '@/platform/image-picker/dropCopies'

/**
 * Mock factories are moved above the imports, so what they read has to be hoisted as well.
 */
const device = vi.hoisted(() => ({isPhone: false}))
vi.mock('@/platform/image-picker', () => ({
  // A getter is asked at each access, so a test can turn the device into a phone after the module
  // has been mocked.
  get asksForCamera() {
    return device.isPhone
  },
  pickImages: vi.fn(),
  takePicture: vi.fn(),
}))

vi.mock('@/platform/image-picker/dropCopies', () => ({dropCopies: vi.fn()}))
/**
 * Names of the files whose copies were given up, over all calls since the mocks were last cleared.
 */
const dropped = () => vi.mocked(dropCopies).mock.calls.flatMap(([files]) => files.map(({name}) => name))

const old: ImageDoc[] = ['1', '2', '3'].map(fileid => ({fileid, uri: `/small${fileid}`, org: `/large${fileid}`}))
/**
 * What the server says to a file, chosen by the file's name. They are functions so that two of
 * them can throw, and so that a test can exchange one between two attempts.
 */
const answers: Record<string, () => string> = {
  good: () => '{"code":0,"data":{"id":"7","h120":["/small7"],"org":["/large7"]}}',
  better: () => '{"code":0,"data":{"id":"8","h120":["/small8"],"org":["/large8"]}}',
  // A code of 0 without data still counts as a failed upload.
  empty: () => '{"code":0}',
  refused: () => {
    throw new QXError({message: '图片太大', errorCode: -1, type: NetErrorType.requestSettingError})
  },
  lost: () => {
    throw new QXError({type: NetErrorType.network})
  },
}
const changes = vi.fn()

// The service has to be registered before rendering, so that the component finds this one in the
// container. Clearing the mocks forgets their calls, on which ids and dropped rely.
beforeEach(() => {
  vi.clearAllMocks()
  container.registerInstance(DocSvc, {uploadImage: async ({name}: {name: string}) => answers[name]?.()} as any)
  render(
    <AppFrame>
      <ImageGridUploader originDocArray={old} onSourceChange={changes} maxNumberOFImage={5} />
    </AppFrame>,
  )
})
afterEach(cleanup)

const ids = () => changes.mock.lastCall?.[0].map((doc: ImageDoc) => doc.fileid).join()

// Three pictures are there and five are allowed, so two more fit. Of three picked ones the last is
// left out with a message about the limit, and a refused one doesn't keep the next from being
// added.
test.each([
  {picked: ['good', 'better'], result: '1,2,3,7,8', message: undefined},
  {picked: ['refused', 'good'], result: '1,2,3,7', message: '图片太大'},
  {picked: ['good', 'empty'], result: '1,2,3,7', message: '上传文件失败'},
  {picked: ['good', 'better', 'refused'], result: '1,2,3,7,8', message: '最多只能添加5张图片'},
])('of the new pictures $picked the form gets $result', async ({picked, result, message}) => {
  vi.mocked(pickImages).mockResolvedValue(picked.map(name => ({name, uri: 'blob:http://x/1'})))
  fireEvent.click(await screen.findByRole('button', {name: '添加图片'}))
  if (message) {
    await screen.findByText(message)
    fireEvent.click(screen.getByRole('button', {name: '确定'}))
  } else await vi.waitFor(() => expect(changes).toHaveBeenCalled())
  expect(ids()).toBe(result)
})

test('what a lost network has kept is sent again as it is, and only then lost to the phone', async () => {
  const files = ['lost', 'better'].map(name => ({name, uri: `file://${name}`}))
  vi.mocked(pickImages).mockResolvedValue(files)
  const {lost, good} = answers
  const press = async (name: string) => fireEvent.click(await screen.findByRole('button', {name}))
  await press('添加图片')
  await screen.findByText('网络不可用，请检查网络后重试')
  // The second file was uploaded although the first failed. Its copy can go, while that of the
  // lost one is still needed for another attempt.
  expect(dropped()).toEqual(['better'])
  // From here on the network is back: the same file, sent again, gets an id.
  answers.lost = good as () => string
  await press('重试')
  await vi.waitFor(() => expect(changes).toHaveBeenCalled())
  // In the order in which they were picked.
  expect([ids(), dropped()]).toEqual(['1,2,3,7,8', ['better', 'lost']])

  // Only the changes are forgotten. The dropped names go on adding up, which is why four are
  // expected at the end.
  changes.mockClear()
  answers.lost = lost as () => string
  await press('添加图片')
  // Declining gives up the lost file's copy too, and the form hears nothing of this round, not
  // even of the picture that was uploaded.
  await press('不用了')
  await vi.waitFor(() => expect(dropped()).toEqual(['better', 'lost', 'better', 'lost']))
  expect(changes).not.toHaveBeenCalled()
})

test('a phone asks whether a picture is there already or has to be taken', async () => {
  device.isPhone = true
  vi.mocked(takePicture).mockResolvedValue([{name: 'good', uri: 'file://1'}])
  fireEvent.click(await screen.findByRole('button', {name: '添加图片'}))
  fireEvent.click(await screen.findByRole('button', {name: '拍照'}))
  await vi.waitFor(() => expect(changes).toHaveBeenCalled())
  expect(ids()).toBe('1,2,3,7')
  expect(pickImages).not.toHaveBeenCalled()
  // The hoisted object is shared by the tests of this file, so the next one needs its browser
  // back.
  device.isPhone = false
})

test('pictures are removed and moved without an upload, and the tapped one is shown large', async () => {
  fireEvent.click(await screen.findByRole('button', {name: '删除图片2'}))
  expect(ids()).toBe('1,3')
  // The form keeps passing in the three old pictures, as the changes go to a mock. So this move
  // starts from 1,2,3 and gives 2,1,3, without regard to the removal before.
  fireEvent.keyDown(screen.getByRole('button', {name: '图片1'}), {key: 'ArrowRight', shiftKey: true})
  expect(ids()).toBe('2,1,3')
  fireEvent.click(screen.getByRole('button', {name: '图片3'}))
  await screen.findByText('3/3')
})

test('as many pictures stand side by side as there is room for', () => {
  // With no number wished for, the width decides. A wish for 4 is kept on a width of 375, where 3
  // would be the choice, but 9 is cut down to 5.
  expect([375, 1000, 1700].map(width => columnsFor(undefined, 10, width))).toEqual([3, 5, 7])
  expect(columnsFor(4, 10, 375)).toBe(4)
  expect(columnsFor(9, 10, 375)).toBe(5)
})
