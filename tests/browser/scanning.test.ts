/*
 * Tries the gallery's page for scanning in two ways: with a camera, whose picture is a film that
 * is drawn here byte by byte, and with a scanner, which is nothing but quick typing that ends each
 * code with Enter. Where typing is tried, `navigator.mediaDevices` is taken away before the page
 * loads. The counts on the page tell what was accepted: each good ticket adds 40 pieces, and
 * refused or repeated ones add none. The camera tests also watch when the reader's wasm is
 * fetched, and from where.
 */
import {mkdtempSync, rmSync, writeFileSync} from 'node:fs'
import {tmpdir} from 'node:os'
import {afterAll, expect, test, vi} from 'vitest'
import {barcodeModules, type Modules, qrModules} from '@/core/codes'
import {startApp} from './app'

const folder = mkdtempSync(`${tmpdir()}/film-`)
afterAll(() => rmSync(folder, {recursive: true}))

const [width, height, picturesASecond] = [480, 360, 5]

/** The code in the middle of a white picture, as brightness and then as two colours without any. */
function picture(code: Modules, size: number) {
  // One byte of brightness for each pixel, then two planes of colour at a quarter of that: 172800
  // + 2 × 43200 = 259200 bytes. 235 is white and 16 black in video, and 128 means no colour.
  const pixels = Buffer.alloc((width * height * 3) / 2, 128).fill(235, 0, width * height)
  // A bar code has a single row, which is stretched to 100 pixels. For a square code each module
  // becomes `size` pixels: 21 rows at 8 make 168, which puts its top at (360 − 168) / 2 = 96.
  const tall = code.height === 1 ? 100 : code.height * size
  const [left, top] = [Math.round((width - code.width * size) / 2), Math.round((height - tall) / 2)]
  for (let y = 0; y < tall; y++)
    for (let x = 0; x < code.width * size; x++)
      if (code.isDark(Math.floor(x / size), code.height === 1 ? 0 : Math.floor(y / size)))
        pixels[(top + y) * width + left + x] = 16
  // In this format each picture is preceded by a line of its own.
  return Buffer.concat([Buffer.from('FRAME\n'), pixels])
}

/** First a bundle's ticket is held before the camera, then another, which has a bar code. */
function film() {
  // Said once for the whole film. The pictures don't tell their size, so width and height must be
  // those that `picture` draws with.
  const head = Buffer.from(`YUV4MPEG2 W${width} H${height} F${picturesASecond}:1 Ip A1:1 C420jpeg\n`)
  const scenes = [picture(qrModules('K8806-014'), 8), picture(barcodeModules('K8806-013'), 3)]
  const path = `${folder}/tickets.y4m`
  // Each scene is repeated 3 × 5 = 15 times, which is three seconds at five pictures a second. The
  // film lasts six seconds in all.
  writeFileSync(path, Buffer.concat([head, ...scenes.flatMap(scene => Array(3 * picturesASecond).fill(scene))]))
  return path
}

/**
 * The film is an argument here, so it is complete on the disk before the app and its browser
 * start.
 */
const app = await startApp({seed: false, film: film()})
const scanner = `${app.server.url}/gallery/${encodeURIComponent('扫码')}`

test('the camera reads tickets, each once; the reader comes from the app’s own server when it is needed', async () => {
  const {page, errors} = await app.newPhone()
  // Listening begins before the first page is opened, so that no request escapes the lists below.
  const asked: string[] = []
  page.on('request', request => asked.push(request.url()))
  await page.goto(`${app.server.url}/gallery`)
  await page.getByRole('link').first().waitFor()
  expect(asked.filter(url => url.endsWith('.wasm'))).toEqual([])

  await page.goto(scanner)
  await page.getByText('扫码成功').waitFor()
  await page.getByText('重复扫码').waitFor()
  // Two tickets at 40 pieces make 80, although each is before the camera for many pictures: a
  // repeated one is told but not counted.
  await page.getByText('2包80件').waitFor()
  await page.getByText('K8806-014').waitFor()
  await page.getByText('K8806-013').waitFor()
  expect(asked.filter(url => url.endsWith('.wasm'))).toHaveLength(1)
  // What the page makes itself, as `blob:` or `data:`, is left out; the rest must come from the
  // app's own server.
  expect(asked.filter(url => !/^(blob|data):/.test(url) && !url.startsWith(app.server.url))).toEqual([])
  expect(errors).toEqual([])
})

test('a scanner types wherever the focus is, quicker than the answers come, and nothing is lost', async () => {
  const {page} = await app.newPhone()
  // As on a page without a camera.
  await page.addInitScript(() => Object.defineProperty(navigator, 'mediaDevices', {value: undefined}))
  // The script above runs before the page's own at each load, so it has to be in place before
  // this.
  await page.goto(scanner)
  await page.getByText('没有可用的摄像头').waitFor()
  // Each answer stands until the next one: that of the last code stays.
  await page.keyboard.type('K1\nK2\n断网\nK3\n断网\n')
  await page.getByText('网络不可用，请检查网络后重试').last().waitFor() // its row says so, too
  // K1, K2 and K3 count, 3 × 40 = 120. The two codes in between are refused and add nothing.
  await page.getByText('3包120件').waitFor()
  await page.getByRole('button', {name: '确认'}).click()
  await page.keyboard.type('K4\n')
  // Confirming has begun a new count, so K4 stands alone.
  await page.getByText('1包40件').waitFor()
})

test('what the network has lost of the reader is fetched again', async () => {
  const {page} = await app.newPhone()
  await page.route(/\.wasm$/, route => route.abort())
  await page.goto(scanner)
  await page.getByText('摄像头无法使用').waitFor()
  // The way is free again before the button is pressed, so the success comes from fetching anew.
  await page.unroute(/\.wasm$/)
  await page.getByRole('button', {name: '重试'}).click()
  await page.getByText('扫码成功').waitFor()
})

test('on a small phone, and on one that is turned meanwhile, the newest ticket and the button are seen whole', async () => {
  const {page} = await app.newPhone()
  await page.addInitScript(() => Object.defineProperty(navigator, 'mediaDevices', {value: undefined}))
  const lying = {width: 667, height: 375}
  await page.setViewportSize(lying)
  await page.goto(scanner)
  await page.getByText('没有可用的摄像头').waitFor()
  for (const [i, size] of [lying, {width: 320, height: 480}, lying].entries()) {
    await page.setViewportSize(size)
    // Each round adds one good ticket and two that are refused, which take up room without being
    // counted. The third round ends at 3包120件.
    await page.keyboard.type(`坏${i}\n断网\nK${i}\n`)
    await page.getByText(`${i + 1}包${40 * (i + 1)}件`).waitFor()
    const [row, button] = [page.getByText(`K${i}`, {exact: true}), page.getByRole('button', {name: '确认'})]
    // Gives four numbers: top and bottom of the row, then of the button. An element without a box
    // gives −1 as its top, which fails the comparison below.
    const edges = async () =>
      (await Promise.all([row, button].map(one => one.boundingBox()))).flatMap(box => [
        box?.y ?? -1,
        (box?.y ?? 0) + (box?.height ?? 0),
      ])
    await vi.waitFor(async () => {
      // Already in ascending order means that the row is whole, the button is whole below it, and
      // both lie within the window. [0, 200, 240, 300, 350, 375] passes; were the button's top at
      // 230, it would cover the row and fail.
      const places = [0, ...(await edges()), size.height]
      expect(places).toEqual(places.toSorted((a, b) => a - b))
    })
  }
})

test('once the last ticket is answered, those that were refused are in sight; for one far below the camera stays', async () => {
  const {page} = await app.newPhone()
  await page.addInitScript(() => Object.defineProperty(navigator, 'mediaDevices', {value: undefined}))
  await page.setViewportSize({width: 320, height: 480})
  await page.goto(scanner)
  await page.getByText('没有可用的摄像头').waitFor()
  const field = page.getByLabel('条码')
  const place = await field.boundingBox()
  // As on an iPhone, where what leaves the list above takes along what is seen.
  await page.addStyleTag({content: '* {overflow-anchor: none}'})
  const later = Array.from({length: 8}, (_, i) => `K慢慢慢${i}\n`)
  await page.keyboard.type(`慢坏\n${later.join('')}`)
  // Eight tickets at 40 pieces make 320, without the refused one. Once this stands, the last of
  // them has been answered.
  await page.getByText('8包320件').waitFor()
  const isSeen = (row: Element) => {
    // Asks what lies topmost at a point just inside the row's left edge, halfway down. A row that
    // is covered or outside the window isn't found there, although it is in the document.
    const {x, y, height} = row.getBoundingClientRect()
    return row.contains(document.elementFromPoint(x + 1, y + height / 2))
  }
  const see = (code: string) =>
    vi.waitFor(async () => expect(await page.getByText(code, {exact: true}).evaluate(isSeen)).toBe(true))
  await see('慢坏')
  await page.keyboard.type('K慢慢慢0\n')
  await see('K慢慢慢0')
  // The row came into sight within the list: had the whole page scrolled instead, the field would
  // have moved too.
  expect(await field.boundingBox()).toEqual(place)
})
