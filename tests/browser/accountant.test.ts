/*
 * Takes an accountant through two settlements in the browser and checks that the money moved shows
 * the same everywhere. One account's balance is read first and again after each settlement, so
 * later sums build on earlier ones and the order of the steps matters. The factory's statement is
 * compared through the server's database, the rest on the screen.
 */
import {expect, test} from 'vitest'
import {type Row, sql} from '../../server/store/db'
import {startApp} from './app'
import {handsOn, numberIn} from './hands'

const app = await startApp()
const accountant = '13800000006'

test('the accountant settles with a factory and a client: accounts, lists and statement agree to the cent', async () => {
  const phone = await app.newPhone()
  const {page, errors} = phone
  const {press, tab, title, sheet, field, figure, shows, behind} = handsOn(phone)
  await app.signIn(phone, accountant)
  await tab('工作台')
  const inAccount = async () => {
    await press('结算账户')
    // `behind` looks once without waiting, so a balance has to stand there first.
    await page.getByText(/余额/).last().waitFor()
    const [, money] = /余额 (-?¥[\d,.]+)/.exec((await behind('6228480402564890018')) ?? '') ?? []
    await press('返回')
    return numberIn(money)
  }
  // Has to pick the account whose balance `inAccount` reads, or the differences below would not
  // appear.
  const chooseAccount = async () => {
    await press(/账户/)
    await title('结算账户')
    await page.getByText('基本户', {exact: true}).last().click()
  }
  const before = await inAccount()

  // All that a factory is owed, a little less by agreement.
  const factory = '大朗毛织加工厂'
  await press('应付')
  const owed = await figure(factory, '未付金额')
  const paid = await figure(factory, '已付金额')
  await press(factory)
  await shows(['未付金额'], owed)
  await press('结算')
  await sheet('结算金额')
  await chooseAccount()
  // Owing 1000, 993 is paid and 7 waived: the debt drops to 0, while the paid sum and the account
  // move by 993 only.
  await field('本次付款').fill(String(owed - 7))
  await field('优惠').fill('7')
  await press('确认结算')
  await shows(['未付金额'], 0)
  await shows(['已付金额'], paid + owed - 7)
  await page.getByRole('tab', {name: '付款', exact: true}).last().click()
  // Named twice, the title is found at its second place on the screen.
  await shows(['付款金额', '付款金额'], owed - 7)
  await press('返回')
  await shows([factory, '未付金额'], 0)
  await press('返回')
  expect(await inAccount()).toBeCloseTo(before - owed + 7, 2)

  // The statement that the factory is sent ends with the same.
  await press('对账单')
  await press(/往来/)
  await page.getByRole('tab', {name: '加工厂', exact: true}).last().click()
  await page.getByText(factory, {exact: true}).last().click()
  await press('查看对账单')
  await press('分享')
  const address = decodeURIComponent((await page.locator('iframe').last().getAttribute('src')) ?? '')
  const [, token = ''] = /document\/(\w{30})\.pdf/.exec(address) ?? []
  const {content} = app.server.house.db.get(sql`select content from document where token = ${token}`) as Row
  const {facts} = JSON.parse(content)
  expect([facts[0][1], facts.at(-1)[1]]).toEqual([factory, '0.00'])
  await press('返回')
  await press('返回')

  // A client pays part of his order.
  await press('应收单')
  const open = await figure('成都荷花池 暖衣阁', '待收')
  await press('结算')
  await page.getByRole('checkbox', {name: '选择'}).first().click()
  await press('结算')
  await title('结算页')
  await chooseAccount()
  await field('收款金额').fill('1500.5')
  await press('结算')
  await shows(['成都荷花池 暖衣阁', '待收'], open - 1500.5)
  await press('返回')
  // From 10000 with 1000 owed: 9007 after the factory, 10507.5 now.
  expect(await inAccount()).toBeCloseTo(before - owed + 7 + 1500.5, 2)
  expect(errors).toEqual([])
})
