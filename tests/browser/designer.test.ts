/*
 * Lets two people edit one style at once and checks that both changes last. The designer adds a
 * colour, is warned about missing materials and enters them; the owner then saves a remark from a
 * form opened before that. Both forms therefore have to be open before the first save.
 */
import {expect, test} from 'vitest'
import {type Phone, startApp} from './app'
import {handsOn} from './hands'

const app = await startApp()
const designer = '13800000005'

test('a style gets a further colour: nobody forgets its materials, nor what somebody else has written meanwhile', async () => {
  const phone = await app.newPhone()
  const other = await app.newPhone()
  async function openStyle(phone: Phone) {
    const {tab, press, text, title} = handsOn(phone)
    await tab('工作台')
    await press('款号管理')
    await text(/^WY7202/).click()
    await title('款号明细')
    await press('编辑')
  }
  await app.signIn(phone, designer)
  await app.signIn(other)
  await openStyle(phone)
  await openStyle(other)

  const {page} = phone
  const {press, text, title, confirm} = handsOn(phone)
  await press(/^\*? ?颜色/)
  await title('选择颜色')
  await press('黑色')
  await press('确认选择')
  await press('保存')
  await text(/【黑色】没有面料信息，【黑色】没有辅料信息，/).waitFor()
  // Declining keeps the form open, so that the materials can be entered before it is saved.
  await confirm('取消')

  // It begins with the fabrics of the first colour, each still in a colour number of its own.
  await press('+新增面辅料')
  await title('面辅料设置')
  const open = page.getByText('色号', {exact: true}).filter({visible: true})
  await open.first().waitFor()
  for (let left = await open.count(); left > 0; left--) {
    await open.first().click()
    const sheet = page.getByRole('dialog', {name: /^黑色成衣/})
    await sheet.getByText('103#黑').click()
    await press('确认选择')
    // Until the sheet is gone, it could take the tap meant for the next fabric.
    await sheet.waitFor({state: 'detached'})
  }
  await press('继续设置辅料')
  await text('使用辅料规格信息').click()
  // The button has just been 继续设置辅料: the second tap of a double tap must not save.
  const settings = page.getByRole('heading', {name: '面辅料设置'})
  const rested = {interval: 1500, timeout: 20_000}
  // A tap may go unheeded, so it is repeated every 1.5 seconds while the heading is visible.
  await expect
    .poll(async () => {
      if (await settings.isVisible()) await press('保存')
      return settings.isVisible()
    }, rested)
    .toBe(false)
  await page.getByText(/没有面料信息/).waitFor({state: 'detached'})
  await press('保存')
  await title('款号明细')

  const hands = handsOn(other)
  await hands.field('备注').fill('领口加固')
  await hands.press('保存')
  await hands.text(/颜色：豆沙粉,藏青 → /).waitFor()
  await hands.confirm()
  await expect
    .poll(async () => {
      // Tapped again only while the form still shows its button; after that the remark is read
      // from the details.
      if (await hands.button('保存').isVisible()) await hands.press('保存')
      return hands.behind('备注')
    }, rested)
    .toBe('领口加固')
  // The owner's form was opened without black, so saving it as it stood would have dropped the
  // colour.
  expect(await hands.behind('颜色')).toMatch(/黑色/)
  expect([...phone.errors, ...other.errors]).toEqual([])
})
