/*
 * Shares the same bill as Android and as iOS and compares what reaches the system's share sheet.
 * The native packages are mocked so that the module can be loaded here.
 */
import {expect, test, vi} from 'vitest'

const {sheet, phone} = vi.hoisted(() => ({
  sheet: vi.fn(async (_content: object, _options?: object) => ({action: 'sharedAction'})),
  phone: {OS: 'android'},
}))
vi.mock('react-native', () => ({Platform: phone, Share: {share: sheet, dismissedAction: 'dismissedAction'}}))
vi.mock('expo-sharing', () => ({}))
vi.mock('expo-file-system', () => ({}))
vi.mock('@/platform/image-resizer', () => ({}))

const {share} = await import('@/platform/share/index.native')

const bill = {title: '采购单', text: '5件', url: 'https://f.example/s/1'}

test('a bill goes out as a text with its link; on an iPhone as the link alone, which messengers there take', async () => {
  await share(bill)
  // Changes the object that serves as `Platform`, so the system must be looked up at each share
  // and not once at import.
  phone.OS = 'ios'
  await share(bill)
  expect(sheet.mock.calls.map(([content]) => content)).toEqual([
    {title: '采购单', message: '采购单\n5件\nhttps://f.example/s/1'},
    {url: 'https://f.example/s/1'},
  ])
})
