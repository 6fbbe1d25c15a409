/*
 * Drives the app in a browser while chosen requests are held back, and checks what a waiting
 * screen still lets its user do. holdBack takes the key of a request and gives a function that the
 * test later calls with 'continue' or 'abort'. Each part starts from the list that the part before
 * has left, so the steps can't change places.
 */
import {expect, test} from 'vitest'
import {holdBack, startApp} from './app'
import {handsOn} from './hands'

const {newPhone, signIn} = await startApp()

test('while a screen waits for its answer all that is sound can be done, and nothing follows who has left it', async () => {
  const phone = await newPhone()
  const {page} = phone
  const {press, tab, title, field, text} = handsOn(phone)
  const sign = page.getByText('加载中')
  const search = page.getByPlaceholder('请输入名称搜索')
  await signIn(phone)
  await tab('工作台')

  // A list: back, its search, a new record.
  let answer = await holdBack(page, 'qz-fact-erp-client-list')
  await press('客户')
  await title('客户')
  await sign.waitFor()
  await press('返回')
  await search.waitFor()
  // The list's answer is still held back here, so the sign must go because its screen was left.
  await sign.waitFor({state: 'detached'})
  await press('客户')
  await page.getByPlaceholder('输入客户名称、手机号搜索').fill('云裳')
  await press('新增客户')
  await field('客户名称').fill('云裳服饰')
  await answer('continue')
  await press('保存')
  await text('云裳服饰').waitFor()

  // A record to be changed, which then never comes.
  answer = await holdBack(page, 'qz-fact-erp-client-get')
  await text('云裳服饰').click()
  await title('编辑客户')
  await sign.waitFor()
  await press('返回')
  await title('客户')
  // The request fails only after its screen was left, and the count of dialogs at the end shows
  // that no message stayed behind.
  await answer('abort')
  await sign.waitFor({state: 'detached'})
  await answer('continue')

  // After a save old rows stand there for a moment: only the way back is open.
  await text('云裳服饰').click()
  await field('客户名称').fill('云裳')
  answer = await holdBack(page, 'qz-fact-erp-client-list')
  await press('保存')
  await title('客户')
  await sign.waitFor()
  expect(
    await text('云裳服饰').evaluate(row => {
      // Looks up what lies on top one pixel inside the row's corner. If that isn't part of the
      // row, something covers it and would catch a tap.
      const {x, y} = row.getBoundingClientRect()
      return row.contains(document.elementFromPoint(x + 1, y + 1))
    }),
  ).toBe(false)
  await press('返回')
  await search.waitFor()
  await answer('continue')

  expect(await page.getByRole('alertdialog').count()).toBe(0)
})
