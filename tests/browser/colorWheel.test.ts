/*
 * Drags the brightness bar and the colour wheel with the mouse, then the wheel with a finger, each
 * time ending outside the control. The pure colours expected of the wheel rest on the brightness
 * set before.
 */
import {expect, test} from 'vitest'
import {startApp} from './app'

const app = await startApp({seed: false})

test('the mouse and a finger drag a colour, also past the rim', async () => {
  const {page, errors} = await app.newPhone({hasTouch: true, isMobile: true})
  await page.goto(`${app.server.url}/gallery/${encodeURIComponent('色轮')}`)
  const boxOf = async (slider: string) => {
    const {x = 0, y = 0, width = 0, height = 0} = (await page.getByRole('slider', {name: slider}).boundingBox()) ?? {}
    // The centre, not the corner: a whole width from here ends half a width past the rim.
    return {x: x + width / 2, y: y + height / 2, width}
  }
  const chosen = (hex: string) => page.getByText(`已选 ${hex}`).waitFor()
  const [wheel, bar] = [await boxOf('颜色'), await boxOf('明暗')]

  await page.mouse.move(bar.x, bar.y)
  await page.mouse.down()
  await page.mouse.move(bar.x + bar.width, bar.y + 80, {steps: 4})
  await page.mouse.up()
  await page.mouse.move(wheel.x, wheel.y)
  await page.mouse.down()
  await page.mouse.move(wheel.x + wheel.width, wheel.y, {steps: 4})
  await page.getByText('#ff0000', {exact: true}).waitFor()
  await page.mouse.up()
  await chosen('#ff0000')

  // Playwright's own touchscreen only taps, so the moves go through the devtools protocol.
  const devtools = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', x?: number) =>
    devtools.send('Input.dispatchTouchEvent', {type, touchPoints: x === undefined ? [] : [{x, y: wheel.y}]})
  await touch('touchStart', wheel.x)
  // With a width of 200 the last step is 190, which is 90 past the rim.
  for (let way = 10; way < wheel.width; way += 10) await touch('touchMove', wheel.x - way)
  await touch('touchEnd')
  await chosen('#00ffff')
  expect(errors).toEqual([])
})
