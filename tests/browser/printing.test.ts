import {expect, test} from 'vitest'
import {startApp} from './app'

const app = await startApp({seed: false})
const {outbox, printers} = app.server.house

test('twenty labels come out of the printer that was found and connected', async () => {
  const {page, errors} = await app.newPhone()
  const button = (name: string) => page.getByRole('button', {name})
  await page.goto(`${app.server.url}/gallery/${encodeURIComponent('打印')}`)
  await button('搜索打印机').click()
  await button('JV98-01').click()
  await page.getByText('已连接').waitFor()
  await button('测试页').click()
  await page.getByText('已发送到打印机').waitFor()
  await button('打印20张标签').click()
  await page.getByText('打印成功').waitFor()
  const done = page.getByText('已打印').locator('xpath=ancestor::*[contains(., "张")][1]')
  expect(await done.innerText()).toMatch(/20\s*张/)

  const tickets = () => outbox.entries.flatMap(({to, tickets = []}) => (to === 'JV98-01' ? tickets : []))
  const labels = () => tickets().filter(({kind}) => kind === '标签')
  await expect.poll(() => labels().length).toBe(20)
  expect(labels().at(-1)?.codes).toEqual(['QRCode A2301-020'])
  expect(tickets().map(({text}) => text)).toContain('打印测试')

  const street = await page.context().newPage()
  await street.goto(`${app.server.url}/outbox`)
  const picture = street.getByAltText('A2301-001').first()
  await picture.waitFor()
  await expect.poll(() => picture.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBe(480)

  // Somebody switches it off.
  printers.find('JV98-01').set({isOff: true})
  await page.getByText('已连接').waitFor({state: 'detached'})
  await button('JV98-01').click()
  await page.getByRole('alertdialog').getByText('打印机没有响应，请确认它已经开机').waitFor()
  expect(errors).toEqual([])
}, 60_000)
