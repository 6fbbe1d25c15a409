/*
 * Drives the app in a browser and checks both ends of printing: the words on the page, and the
 * tickets that reach the house's `outbox` for JV98-01. The first test prints labels from a gallery
 * page with an empty factory. The second is one long story in a factory of its own, from adding a
 * printer through missing paper and an interrupted ticket to printing for another phone. Its parts
 * build on each other: the printer saved at the start serves the later ones, and the tickets are
 * counted through to the end.
 */
import type {Locator} from 'playwright-core'
import {expect, test} from 'vitest'
import {startSession} from '../../server/people/sessions'
import {sql} from '../../server/store/db'
import {openAt, type Phone, startApp} from './app'
import {repeat} from './hands'

/** From a menu, which may not open with the first tap while the page is still busy. */
async function choose(opener: Locator, item: Locator) {
  // The opener is tapped only while the item can't be seen, so another try doesn't tap on a menu
  // that has merely opened late. The short limits let a failed try end soon and the next one
  // begin.
  await repeat(async () => {
    if (!(await item.isVisible())) await opener.click({timeout: 2000})
    await item.waitFor({timeout: 2000})
  })
  // Outside the repeated part, so that the item is chosen once and not again with another try.
  await item.click()
}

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
  // `ancestor` counts from the inside outwards, so `[1]` is the nearest element around the label
  // that also holds the unit 张; the number is read from there.
  const done = page.getByText('已打印').locator('xpath=ancestor::*[contains(., "张")][1]')
  await expect.poll(() => done.innerText()).toMatch(/20\s*张/)

  // A function, so that each poll reads the outbox afresh. Entries for other receivers, and those
  // without tickets, add nothing.
  const tickets = () => outbox.entries.flatMap(({to, tickets = []}) => (to === 'JV98-01' ? tickets : []))
  const labels = () => tickets().filter(({kind}) => kind === '标签')
  await expect.poll(() => labels().length).toBe(20)
  // Twenty labels that begin with A2301-001 end with A2301-020, so the last one shows that the
  // numbers ran on and in order.
  expect(labels().at(-1)?.codes).toEqual(['QRCode A2301-020'])
  expect(tickets().map(({text}) => text)).toContain('打印测试')

  const street = await page.context().newPage()
  await street.goto(app.server.outbox)
  const picture = street.getByAltText('A2301-001').first()
  await picture.waitFor()
  // The picture's own width, whatever size it is shown at. It is 0 until the picture has loaded,
  // hence the poll.
  await expect.poll(() => picture.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBe(480)

  // Somebody switches it off.
  printers.find('JV98-01').set({isOff: true})
  // The page has to notice the loss by itself. Only then is the printer tapped, so that the tap
  // tries to connect anew.
  await page.getByText('已连接').waitFor({state: 'detached'})
  await button('JV98-01').click()
  await page.getByRole('alertdialog').getByText('打印机没有响应，请确认它已经开机').waitFor()
  expect(errors).toEqual([])
})

test('from no printer to the first ticket; what goes wrong on the way is told, and offered again', async () => {
  const factory = await startApp()
  // These names hide the ones above: this app has example data and an outbox of its own, so the
  // labels of the first test don't count here.
  const {outbox, printers, db, phones} = factory.server.house
  const printer = printers.find('JV98-01')
  const phone = await factory.newPhone()
  const {page} = phone
  const button = (name: string) => page.getByRole('button', {name, exact: true}).last()
  const dialog = page.getByRole('alertdialog')
  await factory.signIn(phone)
  await page.getByRole('tab', {name: '首页'}).waitFor()

  // Forbidden before the search begins, so that it has to fail first; 刷 新 then finds the printer
  // once the permission is back.
  printers.phone.isForbidden = true
  await openAt(phone, '/PrinterListScreen')
  await choose(page.getByText('新增配置', {exact: true}), page.getByRole('menuitem', {name: '蓝牙直连'}))
  await page.getByText('请打开蓝牙权限').waitFor()
  printers.phone.isForbidden = false
  await button('刷 新').click()
  // A phone that does nothing with what it hears. While it holds the printer the app is refused,
  // and the same object has to let go of it again.
  const anotherPhone = {heard: () => {}, lost: () => {}}
  printer.connect(anotherPhone)
  const nearby = page.getByRole('button', {name: 'JV98-01'})
  await nearby.click()
  await dialog.getByText('打印机正在被其他手机使用').waitFor()
  await dialog.getByRole('button').click()
  printer.disconnect(anotherPhone)
  await nearby.click()
  await page.getByText('沃岚98').waitFor()
  await button('保存').click()
  await page.getByText('还没有打印机').waitFor({state: 'detached'})
  await page.getByRole('button', {name: 'JV98-01'}).waitFor()

  // A bundle's ticket, on a printer that has run out of paper.
  printer.set({isOutOfPaper: true})
  const bundle = db.get(sql`select recordId, packageNo from bundle where flag = 1`)
  const bundles = {name: 'CutSheetsCroppingDetailScreen', params: {listItem: {id: bundle?.recordId}, productInfo: {}}}
  const printTicket = async ({page}: Phone) => {
    // The address alone doesn't carry the bundle's record, so the screen and its parameters are
    // laid into the session storage first. `path` is the same as the address opened next, and
    // HomeScreen comes first in the list as the screen below.
    await page.evaluate(screen => {
      const kept = [{name: 'HomeScreen'}, screen]
      sessionStorage.setItem('vuzavad-openScreens', JSON.stringify({path: `/${screen.name}`, kept}))
    }, bundles)
    await page.goto(`${factory.server.url}/${bundles.name}`)
    await page.getByText('包号').last().waitFor()
    const row = page.getByText(String(bundle?.packageNo), {exact: true}).last()
    await choose(row, page.getByRole('button', {name: '打菲票'}).last())
    await page.getByRole('alertdialog').getByRole('button', {name: 'JV98-01'}).click()
  }
  await printTicket(phone)
  await dialog.getByText('打印机缺纸，请装好纸后重试').waitFor()
  printer.set({isOutOfPaper: false})
  await dialog.getByRole('button', {name: '重新打印'}).click()
  await page.getByText('打印成功').waitFor()
  const tickets = () => outbox.entries.flatMap(({to, tickets = []}) => (to === 'JV98-01' ? tickets : []))
  // One ticket, though printing was asked for twice: the try without paper has left nothing in the
  // outbox.
  await expect.poll(() => tickets().map(({kind}) => kind)).toEqual(['标签'])

  // Closed before the printer has taken the ticket, the app tells of it at its next start.
  printer.set({stalls: true})
  await printTicket(phone)
  // Reloaded before this note is stored, the app would have nothing to tell of. Local storage
  // outlives the reload.
  await page.waitForFunction(() => localStorage.getItem('PRINTUNFINISHED'))
  await page.reload()
  await dialog.getByText('可能没有打完').waitFor()
  await dialog.getByRole('button').click()
  printer.set({stalls: false})

  // This phone keeps the printer from now on, and prints for another one.
  await openAt(phone, '/PrinterListScreen')
  await page.getByRole('button', {name: 'JV98-01'}).last().click()
  await button('固件升级').click()
  await dialog.getByRole('button', {name: '确定'}).click()
  await dialog.getByText('固件升级成功').waitFor()
  expect(printer.version).toBe('V1.07')
  await dialog.getByRole('button', {name: '确定'}).click()
  await page.getByRole('switch', {name: '蓝牙一对多连接'}).click()
  await expect.poll(() => printer.isConnected).toBe(true)
  // The first phone has to be listening before the second one prints, or nobody would be there to
  // take the ticket.
  await expect.poll(() => phones.listening.size).toBe(1)
  const mobile = '13800000004'
  const cutter = db.get(sql`select id, factoryId from staff where authPhone = ${mobile}`)
  // A session made directly in the store lets the call below act for this person before their
  // phone has signed in.
  const sessionId = startSession(db, cutter as {id: number; factoryId: number})
  const {id: mac, name} = printer.model
  const jsonParam = {connectTypeId: 1, scene: '2', printerTypeId: 460, params: {name, mac}}
  await fetch(`${factory.server.url}/api.do`, {
    method: 'POST',
    headers: {'content-type': 'application/json'},
    body: JSON.stringify({apiKey: 'qz-print-printer-save', sessionId, jsonParam}),
  })
  const second = await factory.newPhone()
  await factory.signIn(second, mobile)
  await second.page.getByRole('tab', {name: '首页'}).waitFor()
  await expect.poll(() => phones.listening.size).toBe(2)
  await expect.poll(() => phones.held).toContain('JV98-01')
  await printTicket(second)
  await page.getByText('收到来自').waitFor()
  await second.page.getByText('打印成功').waitFor()
  // The ticket after the paper was refilled and this one make two; the one that stalled has added
  // none.
  await expect.poll(() => tickets().length).toBe(2)
  expect([...phone.errors, ...second.errors]).toEqual([])
})
