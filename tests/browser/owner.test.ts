import {expect, test} from 'vitest'
import {sum} from '@/core/sum'
import {startApp} from './app'
import {handsOn, numberIn} from './hands'

const app = await startApp()

test('the owner asks what is late, what is out, who is owed and what got lost: every screen says the same', async () => {
  const phone = await app.newPhone()
  const {page, errors} = phone
  const {press, tab, title, sheet, figure, shows, texts, button} = handsOn(phone)
  await app.signIn(phone)

  // What runs late: the bar at home counts the rows behind it, and names the first.
  await tab('首页')
  const bar = await button('超期提醒').innerText()
  const [, billNo] = /#(\w+)】/.exec(bar) ?? []
  await press('超期提醒')
  await title('超期提醒')
  await page.getByText('没有更多了').last().waitFor()
  const late = (await texts()).filter(text => /^[A-Z]{2}\d+$/.test(text))
  expect(late[0]).toBe(billNo)
  expect(bar.trim().endsWith(String(late.length))).toBe(true)
  await press('返回')

  // What is out: the dashboard's bars, the overview, its report and the list by factory count the same 30 days.
  await tab('统计')
  const answerOf = async (operation: string) => {
    const answer = await page.waitForResponse(answer => !!answer.request().postData()?.includes(`${operation}"`))
    return (await answer.json()).data
  }
  const answers = Promise.all([answerOf('processOutReceiveStatics'), answerOf('produceOverview')])
  await press('近30天')
  // The figures of the days before stand there until then.
  const [work, plans] = await answers
  await shows(['工序外发', '外发量'], work.outSum)
  await shows(['生产概况', '下单量'], plans.producePlanNum)
  const [sent, received] = [await figure('工序外发', '外发量'), await figure('工序外发', '接收量')]
  const ordered = await figure('生产概况', '下单量')
  await shows(['款式汇总', '下单量'], ordered)
  await press(/^工序外发/)
  await title('工序外发汇总')
  await shows(['外发量'], sent)
  await page.getByText('没有更多了').last().waitFor()
  const table = (await texts()).slice((await texts()).lastIndexOf('接收量') + 1, -1)
  const column = (place: number) => sum(table.filter((_text, i) => i % 4 === place).map(numberIn))
  expect([column(2), column(3)]).toEqual([sent, received])
  const [, factory = '', out = '', back = ''] = table
  await press('返回')

  await tab('看板')
  await page.getByText(factory, {exact: true}).locator('visible=true').last().click()
  await sheet('加工厂详情')
  await shows(['外发/接收'], Number(out))
  await shows(['外发/接收', out, '/'], Number(back))
  await press('关闭')

  // Who is owed: the list, the trader's own page and his bills one by one.
  await tab('工作台')
  await press('应付')
  const owed = await figure(factory, '未付金额')
  await press(factory)
  await title('应付')
  await shows(['未付金额'], owed)
  await page.getByText('没有更多了').last().waitFor()
  const pieces = await texts()
  const open = pieces.filter((_text, i) => pieces[i - 1] === '未付').map(numberIn)
  expect(sum(open)).toBe(owed)
  await press('返回')
  await press('返回')

  // What got lost: a plan's row and its sheet.
  await tab('看板')
  await page.getByRole('tab', {name: '损耗'}).click()
  await page.getByText('CS7301', {exact: true}).locator('visible=true').last().click()
  await sheet('损耗详情')
  const [taken, used] = [await figure('领料数/用料数'), await figure('领料数/用料数', '/')]
  expect(taken).toBeGreaterThan(used)
  expect(errors).toEqual([])
})
