// @vitest-environment happy-dom
import {act, cleanup, fireEvent, render, screen, waitFor} from '@testing-library/react'
import {afterEach, beforeEach, expect, test, vi} from 'vitest'
import {AppFrame} from '@/appFrame'
import {PrimaryButton} from '@/component/basics/primary-button'
import {ActionSheet} from '@/component/dialogs/action-sheet'
import {AlertModal, alert, alertConfirm, alertInput, alertUtil} from '@/component/dialogs/alert'
import {busy} from '@/component/dialogs/busy'
import {layers, openLayer} from '@/component/dialogs/overlay/layers'
import {notice, Toast} from '@/component/dialogs/toast'
import {Input} from '@/component/forms/input'
import {installLogFunctions} from '@/core/log/globals'

// Draws the app's frame, in which the dialogs, sheets and notices of these tests appear, around a
// single field. The field gets the focus, so that a test can check that a dialog gives it back
// when it closes.
beforeEach(async () => {
  installLogFunctions()
  render(
    <AppFrame>
      <input aria-label="款号" />
    </AppFrame>,
  )
  screen.getByLabelText('款号').focus()
})
afterEach(cleanup)

const press = (name: string) => fireEvent.click(screen.getByRole('button', {name}))
const shown = (text: string) => screen.findByText(text)
const texts = () => screen.getAllByRole('button').map(button => button.textContent)

test('a dialog’s button is heard when the dialog has gone, so that the next one never meets it', async () => {
  // The handler asks a second question of its own, and the promise settles only when that is
  // answered too.
  const asked = alertConfirm('确认作废吗?', async () => {
    // Checked within the handler: by the time it runs, the first dialog must have left the stack.
    expect(layers).toHaveLength(0)
    await alert('库存不足')
  })
  await shown('确认作废吗?')
  expect(texts()).toEqual(['取消', '确定'])
  press('确定')
  await shown('库存不足')
  press('确定')
  expect(await asked).toBe(true)
})

test('a question stays until it is answered; a failing answer closes it all the same', async () => {
  const asked = alertUtil.alert('', () => Promise.reject(new Error('断网')))
  // An empty title is replaced by 提示.
  await shown('提示')
  fireEvent.keyDown(window, {key: 'Escape'})
  // Escape doesn't even begin to close a question; it takes a button.
  expect(layers[0]?.closing).toBe(false)
  press('确定')
  // Resolves although the handler rejected, so a caller isn't left hanging and the dialog doesn't
  // stay.
  await asked
  // With nothing to say no dialog opens, or this line would wait for a button that nobody presses.
  await alert('')
  expect(layers).toHaveLength(0)
})

test('Escape closes a sheet from within its field too', async () => {
  const closed = openLayer(() => <Input aria-label="颜色名称" />)
  // The key is sent to the field and not to the window, so it has to get past the input to reach
  // the sheet.
  fireEvent.keyDown(await screen.findByLabelText('颜色名称'), {key: 'Escape'})
  await closed
  expect(layers).toHaveLength(0)
})

test('what stood above the screens goes with them when the system ends the app’s window', async () => {
  const asked = alertConfirm('有数据没有保存，是否返回')
  await shown('有数据没有保存，是否返回')
  // Unmounting stands for the end of the window while the question is still open. The list of
  // layers outlasts it, so without care the new frame would draw the old question.
  cleanup()
  render(<AppFrame>{null}</AppFrame>)
  // The open question is answered as if cancelled, so the code waiting for it can end.
  expect(await asked).toBe(false)
  expect(screen.queryByText('有数据没有保存，是否返回')).toBe(null)
})

test('what is said twice stands there once, and every one of many buttons can be reached', async () => {
  alert('网络不可用')
  alert('网络不可用')
  // The second message found the same one standing there and added no layer; a single 确定 then
  // clears it.
  await waitFor(() => expect(layers).toHaveLength(1))
  await shown('网络不可用')
  press('确定')
  await waitFor(() => expect(layers).toHaveLength(0))

  const chosen = vi.fn()
  const printers = ['裁床', '成品仓', '东厂', '取消'].map(text => ({text, onPress: () => chosen(text)}))
  const done = AlertModal.alert({title: '打印', buttons: printers})
  await shown('裁床')
  press('东厂')
  await done
  expect(chosen.mock.calls).toEqual([['东厂']])
})

// The answer is text, so a default of 12 comes back as '12'. A default of 0 starts the field
// empty, and clearing the field gives '' rather than the default.
test.each([
  {defaultValue: 12, typed: undefined, answer: '12'},
  {defaultValue: 0, typed: undefined, answer: ''},
  {defaultValue: 12, typed: '', answer: ''},
  {defaultValue: undefined, typed: '30', answer: '30'},
])('an input dialog that starts with $defaultValue and gets $typed answers "$answer"', async ({typed, ...asked}) => {
  const answer = alertInput({title: '输入数量', defaultValue: asked.defaultValue})
  const field = await screen.findByRole<HTMLInputElement>('textbox', {name: '输入数量'})
  expect(field.maxLength).toBe(100)
  // Undefined leaves the field untouched, while '' really clears it.
  if (typed !== undefined) fireEvent.change(field, {target: {value: typed}})
  press('确定')
  expect(await answer).toBe(asked.answer)
  expect(document.activeElement).toBe(screen.getByLabelText('款号'))
})

test('a list of choices tells the place of the chosen one, and nothing when it is cancelled', async () => {
  const heard = vi.fn()
  for (const [name, answer] of [
    ['面纱', 1],
    ['取消', undefined],
  ] as const) {
    const chosen = ActionSheet.showActionSheetWithOptions({message: '原料类型', options: ['布料', '面纱']}, heard)
    await shown('原料类型')
    press(name)
    expect(await chosen).toBe(answer)
  }
  // Two sheets were shown but only one place was reported: cancelling settles the promise with
  // undefined and leaves the callback alone.
  expect(heard.mock.calls).toEqual([[1]])
})

test('the busy sign gives way to the message, which is followed up when it has gone', async () => {
  const close = vi.fn()
  act(() => Toast.loading())
  await shown('加载中')
  const gone = Toast.success('保存成功!', 2, undefined, close)
  await shown('保存成功!')
  expect(screen.queryByText('加载中')).toBe(null)
  // The follow-up must wait until the message has gone; it's checked again after gone has settled.
  expect(close).not.toHaveBeenCalled()
  await act(() => gone)
  expect(screen.queryByText('保存成功!')).toBe(null)
  expect(close).toHaveBeenCalledOnce()

  // What is said on the way, as by a scan, is not taken away with the sign.
  await act(() => busy(async () => void Toast.show('扫码成功', 2)))
  await shown('扫码成功')

  // A row that was touched now would open over what comes next.
  const closing = busy(async () => {}, {success: '已绑定', closes: true})
  await shown('已绑定')
  expect(notice.get()?.letsTouch).toBe(false)
  await act(() => closing)

  const failed = busy(() => Promise.reject(new Error('库存不足')))
  await shown('库存不足')
  expect(screen.queryByText('加载中')).toBe(null)
  press('确定')
  // The error was told to the user already, so busy settles with undefined instead of rejecting a
  // second time.
  expect(await failed).toBe(undefined)
})

test('a main button acts once for a burst of taps, and after the clock was put back', () => {
  const save = vi.fn()
  const clock = vi.spyOn(Date, 'now')
  render(<PrimaryButton title="保存" onPress={save} />)
  // Each pair is the time of a tap and the number of saves by then. Taps at 400 and 800 ms belong
  // to the first, the one at 1800 counts anew. After the clock has gone back a day the time passed
  // is negative; taken simply as less than the pause, it would block the button until the clock
  // caught up.
  for (const [time, count] of [
    [0, 1],
    [400, 1],
    [800, 1],
    [1800, 2],
    // Somebody has put the phone's clock right.
    [-86_400_000, 3],
  ] as const) {
    clock.mockReturnValue(time)
    press('保存')
    expect(save, `after ${time} ms`).toHaveBeenCalledTimes(count)
  }
  clock.mockRestore()
})
