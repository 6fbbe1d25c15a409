/*
 * Shares one bill three times, with a picture that is drawn, one that fails and one that comes
 * back as `undefined`, and looks at the cards handed to `shareMiniProgram`.
 */
import {expect, test, vi} from 'vitest'

/**
 * Hoisted, because the `vi.mock` factories run before the ordinary constants of the module exist.
 */
const {pictureOfHtml, services} = vi.hoisted(() => {
  const data = {webPageUrl: 'https://f.example/document/1', extProps: {coverHtml: '<p>'}}
  const services = {
    user: {},
    shareProcessOutBillParam: async () => ({data}),
    shareMiniProgram: vi.fn(async (_card: object) => {}),
  }
  return {pictureOfHtml: vi.fn(async (): Promise<string | undefined> => '/cache/card.jpg'), services}
})
vi.mock('@/platform/html-picture', () => ({pictureOfHtml}))
vi.mock('@/core/inject', async original => ({
  ...(await original<object>()),
  container: {resolve: () => services},
  useGlobalData: () => services,
}))
const {shareOutBill} = await import('@/share/outBill')

test("a factory is told of its work also where the card's picture can't be drawn; an emulator tells nobody", async () => {
  vi.stubGlobal('qxlog', vi.fn())
  await shareOutBill(1)
  pictureOfHtml.mockRejectedValueOnce(new Error('no web view'))
  await shareOutBill(1)
  pictureOfHtml.mockResolvedValueOnce(undefined)
  await shareOutBill(1)
  const cards = services.shareMiniProgram.mock.calls.map(([card]) => card)
  const webpageUrl = 'https://f.example/document/1'
  // Three calls give two cards: the failed picture costs the card only its picture, while
  // `undefined` stops the sharing.
  expect(cards).toEqual([
    expect.objectContaining({webpageUrl, hdImageDataFilePath: '/cache/card.jpg'}),
    expect.not.objectContaining({hdImageDataFilePath: expect.anything()}),
  ])
})
