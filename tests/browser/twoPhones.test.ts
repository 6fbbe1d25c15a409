/*
 * Takes a production plan through sending out, receiving and stocking on two phones at one server,
 * with answers lost on the way, and checks that repeated work isn't counted twice. What the
 * screens show is compared with the plan's numbers, which are asked anew from the server's side
 * after each stage. Each stage builds on the numbers of the one before, and both phones often open
 * a screen before either acts, so that one of them works with old quantities.
 */
import {expect, test} from 'vitest'
import {shareBill} from '../../server/docs/bills'
import {operations} from '../../server/ops'
import {startSession} from '../../server/people/sessions'
import {createApi} from '../../server/request/api'
import {Books} from '../../server/store/books'
import type {Row} from '../../server/store/db'
import {onUnknownField} from '../../server/store/unknown'
import {asOwner} from '../server/factory'
import {checkPlanNumbers} from '../server/planNumbers'
import {losingAnswers, type Phone, startApp} from './app'
import {handsOn} from './hands'

const app = await startApp()
const {house} = app.server
const {owner, books} = asOwner(house)
// Each report is asked with the plan's id, also where it knows none.
onUnknownField(undefined)

/** On the first plan at home. */
function atWork(phone: Phone) {
  const {page} = phone
  const hands = handsOn(phone)
  const cell = (name: string) => page.getByRole('spinbutton', {name, exact: true}).last()
  return {
    ...hands,
    ...phone,
    open: (process: string) => page.getByRole('button', {name: process, exact: true}).first().click(),
    async menu(item: string) {
      await page.getByRole('button', {name: '更多', exact: true}).first().click()
      await page.getByRole('menuitem', {name: item}).click()
    },
    async fill(name: string, num: number) {
      await cell(name).click()
      await page.keyboard.type(String(num))
      await hands.press('完成')
    },
    /** Answers what the app says, and has it go away. */
    async told() {
      const dialog = page.getByRole('alertdialog').last()
      // The words must be read before confirming, which takes the dialog away.
      const text = await dialog.innerText()
      await hands.confirm()
      return text
    },
    async lose(work: () => Promise<unknown>) {
      await losingAnswers(page, async () => {
        await work()
        // Waiting inside the callback keeps the answers lost until the app has noticed. The
        // message is confirmed only afterwards.
        await hands.text(/网络不可用/).waitFor()
      })
      await hands.confirm()
    },
  }
}

test('two phones send out, receive and stock in the same pieces, and one loses answers: each piece counts once', async () => {
  const [plan] = books.where('producePlan', {flag: 1}).slice(-1) as Row[]
  const sessionId = startSession(house.db, owner as never)
  // Asks anew at each call, so it can be compared before and after a step.
  const numbers = () => checkPlanNumbers({answer: createApi(house, operations), sessionId}, plan?.id)
  const [near, far] = [atWork(await app.newPhone()), atWork(await app.newPhone())]
  await app.signIn(near, '13800000002')
  await app.signIn(far, '13800000006')
  for (const {tab} of [near, far]) await tab('首页')
  const garments = await far.figure('成衣库存')
  const {ordered, 'stocked in': stockedIn} = numbers()

  // Both phones see the full quantity before either sends. That makes the later sending of `near`
  // outdated.
  for (const {open, shows} of [near, far]) {
    await open('车缝')
    await shows(['可外发'], ordered)
  }
  const send = async ({press, confirm}: typeof near) => {
    await press(/^确认外发/)
    await confirm()
  }
  // The server has counted this sending although `far` never hears of it, which is why `near` is
  // then told that the quantities were changed.
  await far.lose(() => send(far))
  await send(near)
  expect(await near.told()).toContain('别人刚刚动过这些数量')
  await near.shows(['可外发'], 0)
  await near.press('关闭')
  // `far` repeats what it believes has failed. The sum sent out must stay at `ordered`, not become
  // twice that.
  await send(far)
  await far.text(`0/${ordered}`).waitFor()
  expect(numbers()).toMatchObject({'车缝 outSum': ordered, '车缝 receiveSum': 0})

  const atFactory = await app.newPhone()
  // The same user's books, but with the address of the running server, so that the shared link
  // opens on a third phone. That phone doesn't sign in.
  const shared = new Books(house, {...books.who, address: `${app.server.url}/`})
  const [bill = {id: 0}] = books.where('processOutBill', {producePlanId: plan?.id})
  await atFactory.page.goto(shareBill(shared, 'processOutBill', bill.id).share.url)
  await atFactory.page.getByText(String(ordered), {exact: true}).first().waitFor()

  await near.open('车缝')
  await near.tab('接收')
  await near.shows(['待入'], ordered)
  await near.press('全部清空')
  await near.fill('军绿 S', 27)
  await near.tab('次品')
  await near.fill('军绿 S', 2)
  await near.lose(() => near.press('确认接收'))
  // Counted once more while the network was away.
  await near.fill('军绿 S', 1)
  await near.press('确认接收')
  await near.confirm('取消')
  await near.text(`28/${ordered}`).waitFor()
  expect(numbers()).toMatchObject({'车缝 outSum': ordered, '车缝 receiveSum': 28, '车缝 diffNum': ordered - 28})

  // Unfinished garments may come in, but for the piece that came back flawed.
  const made = ordered - stockedIn - 1
  for (const {menu, shows} of [near, far]) {
    await menu('入库')
    await shows(['待入'], made)
  }
  await far.lose(() => far.press('确认入库'))
  await near.press('确认入库')
  expect(await near.told()).toContain('别人刚刚动过这些数量')
  await near.press('关闭')
  await far.press('确认入库')
  // `far` has confirmed twice, yet the stock grows by `made` once.
  await far.shows(['成衣库存'], garments + made)
  // stockedIn + made = ordered - 1, which leaves the one flawed piece still to be stocked.
  expect(numbers()).toMatchObject({'stocked in': ordered - 1, 'to stock in': 1})
  // The requests whose answers were lost leave ERR_FAILED among the errors. Whatever else stands
  // there fails the test.
  expect([...near.errors, ...far.errors].filter(error => !error.includes('ERR_FAILED'))).toEqual([])
})
