/*
 * Follows cut cloth from the table to the wages on three phones, each with a login of its own. The
 * bundles that the cutter saves are what the manager scans. The owner's wage totals are read
 * before, between and after, so that giving a bundle out and taking it back can be told apart.
 */
import {expect, test} from 'vitest'
import {asOwner} from '../server/factory'
import {startApp} from './app'
import {handsOn, numberIn} from './hands'

const app = await startApp()
const {books} = asOwner(app.server.house)
const [cutter, manager] = ['13800000004', '13800000002']

test('cloth is cut into bundles; a worker takes one, hands it in, and is paid for its good pieces', async () => {
  const atTable = await app.newPhone()
  const {press, tab, title, field, text, shows} = handsOn(atTable)
  await app.signIn(atTable, cutter)
  await tab('工作台')
  await press('裁床单')
  await shows(['WY7201', '已裁', '/'], 0)
  await atTable.page.getByRole('button', {name: '更多', exact: true}).first().click()
  await atTable.page.getByRole('menuitem', {name: '裁床'}).click()
  await title('裁床明细')
  await text('M').click()
  await text('军绿').click()
  await field('层数').fill('10')
  await field('包数').fill('2')
  // 合计 counts bundles here, not pieces: 10 layers in 2 bundles become the 20 pieces cut below.
  await shows(['合计'], 2)
  await press('保存')
  await title('裁床单')
  await shows(['WY7201', '已裁', '/'], 20)

  // The owner has the wages before his eyes.
  const owners = await app.newPhone()
  const owner = handsOn(owners)
  await app.signIn(owners)
  await owner.tab('工作台')
  const wages = async () => {
    await owner.press('工资汇总')
    // The totals are read once without waiting, so the list has to have reached its end.
    await owner.text('没有更多了').waitFor()
    const earned = [await owner.behind('总件数'), await owner.behind('计件金额')].map(numberIn)
    await owner.press('返回')
    return earned as [number, number]
  }
  const [pieces, money] = await wages()

  const inHall = await app.newPhone()
  const hall = handsOn(inHall)
  await app.signIn(inHall, manager)
  await hall.tab('工作台')
  // Read after the cut was saved, the last bundle is one of the two new ones, both 军绿 in M with 10
  // pieces.
  const ticket = `FP${books.where('bundle', {}).at(-1)?.id}`
  const scan = async () => {
    await hall.field('条码').fill(ticket)
    await hall.field('条码').press('Enter')
    await hall.text('军绿，M').waitFor()
  }
  await hall.press('扫码分包')
  await scan()
  await hall.press(/分配给/)
  await hall.text('王大勇').click()
  await hall.press('确认')
  await hall.text('军绿，M').waitFor({state: 'detached'})
  await inHall.page.goBack()
  // Giving out pays nothing; only the handing in below adds 10 pieces and 5 yuan.
  expect(await wages()).toEqual([pieces, money])
  await hall.press('扫码交包')
  await scan()
  await hall.press('确认')
  await hall.text('军绿，M').waitFor({state: 'detached'})
  expect(await wages()).toEqual([pieces + 10, money + 5])
  expect([...atTable.errors, ...owners.errors, ...inHall.errors]).toEqual([])
})
