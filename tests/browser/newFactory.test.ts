/*
 * Fills an unseeded factory through the screens, in the order in which things need each other: a
 * process first, then the subcontractor that does it, a post, the employee who holds it, and a
 * worker. What was entered on one screen is picked by name on a later one, which shows that it was
 * saved and offered there. At the end the stored rows are compared with what was typed and ticked.
 */
import {expect, test} from 'vitest'
import {asOwner} from '../server/factory'
import {startApp} from './app'

const app = await startApp({seed: false})

test('a new factory enters what it works with, each in its place, and finds it where it is needed', async () => {
  const phone = await app.newPhone()
  const {page, errors} = phone
  // Takes the last match, since screens below the present one may still hold buttons and fields of
  // the same name.
  const button = (name: string | RegExp) => page.getByRole('button', {name}).last()
  const press = (name: string | RegExp) => button(name).click()
  const title = (name: string) => page.getByRole('heading', {name, exact: true}).last().waitFor()
  const enter = (row: string, text: string) => page.getByRole('textbox', {name: row}).last().fill(text)
  const tick = (name: string) => page.getByRole('checkbox', {name}).last().click()
  // Waits for the tab bar, which the next call of open presses.
  const back = async () => {
    await page.goBack()
    await page.getByRole('tab', {name: '我的'}).waitFor()
  }
  const open = async (tab: string, entry: string) => {
    await page.getByRole('tab', {name: tab}).click()
    await page.getByRole('button', {name: entry, exact: true}).click()
  }

  await app.signIn(phone)
  await page.getByRole('radio', {name: '布料+毛纱'}).click()
  await press('确定')
  await page.getByRole('alertdialog').getByRole('button', {name: '确定'}).click()

  await open('工作台', '工序管理')
  await press('裁剪') // a built-in one
  await page.getByText('内置').waitFor()
  await press('自定义')
  await enter('工序名称', '手缝盘扣')
  await press('保存')
  await page.getByRole('tab', {name: '工序流程'}).waitFor()
  await button('手缝盘扣').waitFor()
  await back()

  await open('工作台', '加工厂')
  await press('新增加工厂')
  await enter('加工厂名称', '巧手盘扣坊')
  await press(/工序 *请选择/)
  await tick('手缝盘扣')
  await press('确定')
  await press('保存')
  await title('加工厂')
  await page.getByText('巧手盘扣坊').last().waitFor()
  await back()

  await open('我的', '岗位设置')
  await press('新增岗位')
  await enter('岗位名称', '裁床师傅')
  await press('保存')
  // An emptied field is the sign that the post was saved and the form is ready for another.
  await expect.poll(() => page.getByRole('textbox', {name: '岗位名称'}).last().inputValue()).toBe('')
  await page.goBack()
  await page.getByText('裁床师傅').waitFor()
  await back()

  await open('我的', '员工设置')
  await press('新增员工')
  await title('员工详情')
  // The number is typed with spaces, 138 0000 0009, and must be stored without them, as the
  // comparison at the end shows.
  for (const [row, text] of Object.entries({姓名: '吴海波', 工号: '002', 手机号: '138 0000 0009'}))
    await enter(row, text)
  await press(/岗位/)
  await tick('裁床师傅')
  await press('确定')
  await press(/部门/)
  await page.getByText('总经办').last().click()
  await press('保存')
  await title('员工设置')
  await page.getByText('吴海波').last().waitFor()
  await back()

  await open('我的', '工人设置')
  await press('新增')
  await title('工人详情')
  await enter('姓名', '陈秀英')
  await enter('手机号', '13800000010')
  await press(/可加工工序/)
  await tick('裁剪')
  await press('确认选择')
  await title('工人详情')
  await press('保存')
  await expect.poll(() => page.getByRole('textbox', {name: '姓名'}).last().inputValue()).toBe('')

  const {books} = asOwner(app.server.house)
  // The rows refer to processes by id, so the ids are looked up by name and made into text, the
  // form in which processIds holds them.
  const [cutting, buttons] = ['裁剪', '手缝盘扣'].map(name => String(books.where('process', {name})[0]?.id))
  // Matching against a list also compares its length, so there must be exactly one such row.
  expect(books.where('processingFactory', {})).toMatchObject([{name: '巧手盘扣坊', processIds: buttons}])
  expect(books.where('staff', {name: '吴海波'})).toMatchObject([{phone: '13800000009', staffType: 1}])
  expect(books.where('staff', {name: '陈秀英'})).toMatchObject([{processIds: cutting, staffType: 2}])
  expect(errors).toEqual([])
})
