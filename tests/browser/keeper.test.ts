/*
 * Follows stock through the keeper's work and compares the figures at home before and after. One
 * app and one phone serve both tests, and the second goes on in the session the first has signed
 * in, so they must run in this order. Each reads its starting figures from the screen, so no
 * seeded amount is written down here.
 */
import {expect, test} from 'vitest'
import {startApp} from './app'
import {handsOn} from './hands'

const app = await startApp()
const phone = await app.newPhone()
const {press, tab, title, text, sheet, figure, shows, page} = {...handsOn(phone), ...phone}

test('the keeper takes in what was ordered and counts: stock is the same on every screen', async () => {
  await app.signIn(phone, '13800000003')
  await tab('首页')
  const [fabric, accessories] = [await figure('面料库存'), await figure('辅料库存')]

  await tab('工作台')
  await press('库存调整')
  await press('新增调整')
  await page.getByRole('tab', {name: '辅料', exact: true}).last().click()
  await text('ZM01').click()
  await press('确认')
  await press(/仓库/)
  await text('辅料仓').click()
  const before = await figure('ZM01', '调整后', '20×60mm')
  // Enters 18 less than is there: from 500 it would be 482, and home must then show 18 less for
  // 辅料库存.
  await page
    .getByRole('textbox', {name: '调整后'})
    .first()
    .fill(String(before - 18))
  await press('确认调整')
  // Back at the choice of what is counted next.
  await text('没有更多了').waitFor()
  await press('返回')
  await title('调整记录')
  await press('返回')

  await press('面料采购')
  await page.getByRole('button', {name: '更多', exact: true}).first().click()
  await page.getByRole('menuitem', {name: '入库'}).click()
  await press('保存')
  // What was received leaves the form, which is then ready to be left.
  await text('小计').waitFor({state: 'detached'})
  await press('返回')
  await title('面料采购')
  await press('返回')
  await tab('首页')
  await shows(['辅料库存'], accessories - 18)
  // How much the purchase brings in is not known here, so the figure only has to grow.
  await expect.poll(() => figure('面料库存')).toBeGreaterThan(fabric)
  expect(phone.errors).toEqual([])
})

test('the keeper gives out fabric for a plan and takes in its garments: home says so at once', async () => {
  await tab('首页')
  const [fabric, garments] = [await figure('面料库存'), await figure('成衣库存')]

  await page.getByRole('button', {name: '更多', exact: true}).first().click()
  await page.getByRole('menuitem', {name: '领料'}).click()
  await press(/加工厂/)
  await text('本厂二车间').click()
  // What is asked for first is what the plan still needs.
  const amounts = page.getByRole('textbox', {name: '数量'})
  await amounts.first().fill('100')
  // The other rows are emptied so that exactly 100 go out, whatever the form proposed. The list
  // does not wait for rows, but the fill before it has.
  for (const amount of (await amounts.all()).slice(1)) await amount.fill('')
  await press('领料出库')
  await shows(['面料库存'], fabric - 100)

  await tab('工作台')
  await press('生产入库')
  await press('选择款式')
  await title('选择款式')
  await press(/MS7103/)
  await sheet('数量')
  const awaited = await figure('合计')
  // With nothing awaited the last comparison would hold even if no garment came in.
  expect(awaited).toBeGreaterThan(0)
  await press('确认')
  await press('完成')
  await press('确认入库')
  await tab('首页')
  await shows(['成衣库存'], garments + awaited)
  expect(phone.errors).toEqual([])
})
