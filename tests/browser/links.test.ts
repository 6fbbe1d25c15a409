/*
 * Tests the pages that outsiders reach by a link: bills to sign and invitations to accept. One
 * seeded server serves all tests, and they make their links and look up or change rows directly
 * through the books, while strangers' phones act on the pages. Much of it is about answers that
 * get lost: the server has done the work, the page does not know, and a repeated try by the same
 * phone must succeed while another phone is turned away. The last two tests hold the pages to what
 * older browsers can do, first in syntax and then in built-in functions.
 */
import {transform} from 'esbuild'
import type {Page} from 'playwright-core'
import {expect, test} from 'vitest'
import {shareBill} from '../../server/docs/bills'
import {sheetPage} from '../../server/docs/sheetPage'
import {invitationTo} from '../../server/people/invitations'
import {Books} from '../../server/store/books'
import {asOwner} from '../server/factory'
import {losingAnswers, startApp} from './app'

const {server, newPhone} = await startApp()
const {books} = asOwner(server.house)
/** As he reaches the server. */
const shared = new Books(server.house, {...books.who, address: `${server.url}/`})

/**
 * Draws one stroke over the signature field. The mouse works in window coordinates, so the box is
 * measured first, and an absent box throws here and not later at some unclear place. The five
 * steps make moves in between, as a finger would.
 */
async function draw(page: Page) {
  await page.waitForLoadState()
  const field = await page.getByLabel('签名处').boundingBox()
  if (!field) throw new Error('no field to sign in')
  await page.mouse.move(field.x + 40, field.y + 40)
  await page.mouse.down()
  await page.mouse.move(field.x + 200, field.y + 120, {steps: 5})
  await page.mouse.up()
}

test('a factory signs on its phone, whatever the network loses and whoever else does', async () => {
  const [{id} = {id: 0}] = books.where('processOutBill', {flag: 1, receiptFlag: 0, proFactSignDocId: ''})
  const {url} = shareBill(shared, 'processOutBill', id).share
  const [{page, errors}, other] = [await newPhone(), await newPhone()]
  for (const phone of [page, other.page]) await phone.goto(url)
  const sign = async (page: Page) => {
    await draw(page)
    await page.getByRole('button', {name: '确认签名'}).click()
  }

  // Both phones have the bill open by now, so the first signature is for a bill that has changed
  // since and must not count. Prices are kept in ten-thousandths: 72,500 is shown as ¥7.25.
  books.change('processOutBill', id, {price: 72_500})
  await sign(page)
  await page.getByText('委外加工单刚刚有更新').waitFor()
  await page.getByText('¥7.25').waitFor()
  await losingAnswers(page, async () => {
    await sign(page)
    await page.getByText('网络不通').waitFor()
  })
  // The lost signature did reach the server. Signing again from the same phone has to end in
  // 签名已提交, while the other phone hears that somebody has signed already.
  await page.getByRole('button', {name: '重写'}).click()
  await sign(page)
  for (const phone of [page, other.page]) {
    if (phone === other.page) await sign(phone)
    await phone.getByText(phone === page ? '签名已提交' : '已经签过名了').waitFor()
    await phone.getByRole('img', {name: '签名'}).waitFor()
    await expect.poll(() => phone.getByText(/网络不通|刚刚有更新|确认签名/).count()).toBe(0)
  }
  // The failed requests were brought about by the test itself, so only other errors count.
  expect(errors.filter(error => !error.includes('ERR_FAILED'))).toEqual([])
})

test('whoever comes back to an open page finds the bill as it is then', async () => {
  const {page} = await newPhone()
  const [{id} = {id: 0}] = books.where('fabricPurOrder', {flag: 1, receiptFlag: 0})
  await page.goto(shareBill(shared, 'fabricPurOrder', id).share.url)
  async function comesBack() {
    // Before that nobody listens.
    await page.waitForLoadState()
    await page.evaluate(() => void document.dispatchEvent(new Event('visibilitychange')))
  }
  books.change('fabricPurOrder', id, {remark: '改为送到后门'})
  await comesBack()
  await page.getByText('刚刚有更新').waitFor()
  await page.getByText('改为送到后门').waitFor()
  await page.route('**', route => route.abort())
  // Set up before the page comes back, or the failure could pass unseen. Waiting for it makes sure
  // that the attempt is over before the network returns, so the next return has to ask anew after
  // a failed one.
  const isLost = page.waitForEvent('requestfailed')
  await comesBack()
  await isLost
  await page.unroute('**')
  books.setFlag('fabricPurOrder', id, -1)
  await comesBack()
  await page.getByText('订货单已作废').waitFor()
})

test('a shared bill fits the narrowest phone, and leaves room for its sizes between colour and amount', async () => {
  const {page} = await newPhone()
  await page.setViewportSize({width: 280, height: 653})
  // Twelve sizes with five-digit names, 12345 to 12356, make the table far wider than the phone.
  const sizes = Array.from({length: 12}, (_, i) => `${12_345 + i}`)
  const table = {texts: 1, head: ['颜色', ...sizes, '金额'], rows: [['雾霾蓝拼浅花灰', ...sizes, '14,746,497.00']]}
  const about = {kind: 'sheet', company: '南口制衣厂', title: '客户订单', no: '1'} as const
  const facts: [string, string][] = [['联系人和电话', 'HX-2027-AW-LONG-000123']]
  await page.setContent(sheetPage({...about, facts, tables: [table]}, {pdf: '', addressOf: String}))
  // Measures what the sticky head cells leave free: with a table 260 wide and two such cells of 70
  // each, 120 would remain for the sizes.
  const room = await page
    .locator('.table')
    .first()
    .evaluate(table => {
      const stay = [...table.querySelectorAll('th')].filter(cell => getComputedStyle(cell).position === 'sticky')
      return table.clientWidth - stay.reduce((sum, cell) => sum + cell.offsetWidth, 0)
    })
  expect(room).toBeGreaterThan(100)
  // The table may scroll within itself, but the page as a whole must be no wider than the window.
  expect(await page.evaluate(() => document.documentElement.scrollWidth)).toBe(280)
})

test('a factory accepts though the answer is lost, and nobody after it', async () => {
  const [{id} = {id: 0}] = books.where('processingFactory', {flag: 1, relTenantId: 0})
  const [{page}, other] = [await newPhone(), await newPhone()]
  const accept = async (page: Page) => page.getByRole('button', {name: '接受邀请'}).click()
  for (const phone of [page, other.page]) await phone.goto(invitationTo(shared, id))
  // The acceptance arrives and only its answer is lost. So the link is used up for the other
  // phone, while the first one may press again and is told that it has accepted.
  await losingAnswers(page, async () => {
    await accept(page)
    await page.getByText('网络不通').waitFor()
  })
  await accept(other.page)
  await other.page.getByText('邀请已失效').waitFor()
  await accept(page)
  await page.getByText('已接受邀请').waitFor()
})

test('a worker joins over a network that loses half', async () => {
  const [{page}, other] = [await newPhone(), await newPhone()]
  let asked = 0
  // The counter is read before it is raised: at 0 the request gets a 502 with a body that is not
  // JSON and goes no further, from 1 on requests continue.
  await page.route('**/invitation', route =>
    asked++ ? route.continue() : route.fulfill({status: 502, body: '<html>'}),
  )
  const join = async (page: Page, name: string) => {
    await page.getByLabel('姓名').fill(name)
    await page.getByRole('button', {name: '登记'}).click()
  }
  for (const phone of [page, other.page]) {
    await phone.goto(invitationTo(shared))
    await phone.getByLabel('手机号').fill('13911112222')
    await phone.getByText(books.where('process', {flag: 1})[0]?.name ?? '', {exact: true}).click()
  }
  await losingAnswers(page, async () => {
    await join(page, '小丁')
    await page.getByText('网络不通').waitFor()
  })
  // Same number and same name, but another phone: it is refused. The first phone may send again,
  // and its new name replaces the earlier one, so a single row is left with 丁小明.
  await join(other.page, '小丁')
  await other.page.getByText('该手机号已经登记过了').waitFor()
  await join(page, '丁小明')
  await page.getByText('登记成功').waitFor()
  expect(books.where('staff', {phone: '13911112222'}).map(({name}) => name)).toEqual(['丁小明'])
})

/** As old as some in which chats open links. */
const target = ['chrome79', 'safari14']

test('pages that strangers open are written for the browsers of their chats', async () => {
  const bill = (table: 'processOutBill' | 'fabricPurOrder' | 'salesOrder') =>
    shareBill(shared, table, books.where(table, {flag: 1})[0]?.id ?? 0).share.url
  for (const url of [invitationTo(shared), bill('processOutBill'), bill('fabricPurOrder'), bill('salesOrder')]) {
    const page = await (await fetch(url)).text()
    const parts = [...page.matchAll(/<(script|style)[^>]*>([\s\S]*?)<\/\1>/g)]
    // Without this a page in which nothing was found would pass, as the loop would have nothing to
    // compare.
    expect(parts.length).toBeGreaterThan(1)
    for (const [, tag, code = ''] of parts) {
      const loader = tag === 'script' ? 'js' : 'css'
      // What has to be written in another way for them stands there in that way.
      const [old, now] = await Promise.all(
        [target, 'esnext'].map(target => transform(code, {loader, target, supported: {destructuring: true}})),
      )
      // If nothing needs rewriting for the old targets, both outputs are the same. An optional
      // chain, for example, would be spelled out for Chrome 79 but kept for esnext, and the two
      // would differ. Destructuring is declared as supported and so makes no difference.
      expect(old?.code).toBe(now?.code)
    }
  }
})

test('who has such a browser joins and signs', async () => {
  const phone = await newPhone()
  const {page, errors} = phone
  // Runs in the page before its own scripts and again at each navigation, so it must be set up
  // before the first goto and holds for the bill as well. It removes functions only; syntax is the
  // matter of the test above.
  await page.addInitScript(() => {
    for (const [owner, names] of [
      [AbortSignal, ['timeout', 'any']],
      [Element.prototype, ['replaceChildren']],
      [HTMLElement.prototype, ['inert']],
      [Array.prototype, ['at', 'findLast', 'toSorted', 'toReversed']],
      [String.prototype, ['replaceAll', 'at']],
      [Object, ['hasOwn', 'groupBy']],
    ] as const)
      for (const name of names) Reflect.deleteProperty(owner, name)
  })
  await page.goto(invitationTo(shared))
  await page.getByLabel('姓名').fill('小夏')
  await page.getByLabel('手机号').fill('13911113333')
  await page.getByText(books.where('process', {flag: 1})[0]?.name ?? '', {exact: true}).click()
  await page.getByRole('button', {name: '登记'}).click()
  await page.getByText('登记成功').waitFor()

  const [{id} = {id: 0}] = books.where('processOutBill', {flag: 1, receiptFlag: 0})
  // Puts the bill into the state of one whose signature no longer holds, so that the page asks for
  // a new one.
  books.change('processOutBill', id, {proFactSignDocId: '', isSignatureLost: 1})
  await page.goto(shareBill(shared, 'processOutBill', id).share.url)
  await page.getByText('签名后有修改，请重新核对并签名').waitFor()
  await draw(page)
  await page.getByRole('button', {name: '确认签名'}).click()
  await page.getByText('签名已提交').waitFor()
  expect(errors).toEqual([])
})
