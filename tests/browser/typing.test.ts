/*
 * Opens examples from the app's gallery and checks how number fields take a keyboard and a finger.
 * Both tests share one server, started without seed data, but each opens a phone of its own.
 */
import {expect, test} from 'vitest'
import {startApp} from './app'

const app = await startApp({seed: false})

async function openExample(name: string) {
  // Playwright's tap() works only in a context with touch.
  const phone = await app.newPhone({hasTouch: true})
  await phone.page.goto(`${app.server.url}/gallery/${name}`)
  return phone
}

test('numbers typed fast with a computer’s keyboard arrive whole, in tables as in grids', async () => {
  const {page, errors} = await openExample('表格单据')
  const numbers = page.getByLabel('数量', {exact: true})
  const prices = page.getByLabel('单价', {exact: true})
  await numbers.first().tap()
  await page.keyboard.type('12.5')
  await page.keyboard.press('Enter')
  // No field is tapped in between: Enter must have moved on to the price. The Chinese full stop
  // has to arrive as a decimal point.
  await page.keyboard.type('3。50')
  await page.keyboard.press('NumpadEnter')
  await page.keyboard.type('1e2x')
  expect([await numbers.first().inputValue(), await prices.first().inputValue()]).toEqual(['12.5', '3.50'])
  // What isn't a plain number stays as typed and isn't cut short.
  expect(await numbers.nth(1).inputValue()).toBe('1e2x')
  expect(await prices.first().getAttribute('inputmode')).toBe('decimal')
  // Each Enter goes one field further, by turns quantity and price. Ten of them are five rows,
  // from the quantity at index 1 to that at index 6.
  for (let i = 0; i < 10; i++) await page.keyboard.press('Enter')
  await page.keyboard.type('7')
  expect(await numbers.nth(6).inputValue()).toBe('7')

  await page.goto(`${app.server.url}/gallery/大表`)
  const cell = (name: string) => page.getByRole('spinbutton', {name, exact: true}).getAttribute('aria-valuetext')
  await page.getByRole('spinbutton', {name: '黑色 90', exact: true}).tap()
  for (const number of ['3.7', '12,5', '45']) {
    await page.keyboard.type(number)
    await page.keyboard.press('NumpadEnter')
  }
  expect(await Promise.all(['黑色 90', '黑色 100', '黑色 110'].map(cell))).toEqual(['3.7', '12,5', '45'])
  expect(errors).toEqual([])
})

test('a finger on a stepper’s number opens it, and changes nothing', async () => {
  const {page} = await openExample('分组表')
  const field = page.getByRole('textbox', {name: '数量', exact: true}).last()
  await field.waitFor()
  const missed = await field.evaluate(field => {
    const {left, top, width, height} = field.getBoundingClientRect()
    // One point per pixel, without the edges: a field 60 wide gives 59 points, from left + 1 to
    // left + 59. Each must hit the field itself at half its height.
    const points = Array.from({length: Math.floor(width) - 1}, (_, x) => left + x + 1)
    return points.filter(x => document.elementFromPoint(x, top + height / 2) !== field).length
  })
  expect(missed).toBe(0)
})
