// @vitest-environment happy-dom
import {fireEvent, screen, waitFor, within} from '@testing-library/react'
import {beforeEach, expect, test, vi} from 'vitest'
import {inputRow} from '@/component/forms/form-store'
import {NumberField} from '@/component/forms/number-field'
import {int} from '@/component/forms/validated-input'
import {GroupByView} from '@/component/lists/group-by-view'
import {BillStore, billScreen} from '@/component/screens/bill-screen'
import type {SaveRequest} from '@/component/screens/edit-screen'
import {store} from '@/core/store'
import {chooseAction, openPhone, openScreens, press} from '../shell/openScreens'

/**
 * Gathers the details of each write that OrderStore makes, so a test can check what a save handed
 * over and also that a refused save handed over nothing. The tests below drive a whole bill
 * screen: they type into its fields, press its buttons, answer its dialogs and then look here.
 */
const sent: any[] = []

type Line = {id?: number; color: string; num?: string | number; layers?: string}

@store
class OrderStore extends BillStore<string, Line> {
  /**
   * The title of a number field ends up in the message of a refused save: nameOf gives 蓝色, this
   * map gives 数量, and together they read 蓝色 数量：请输入正确的数字.
   */
  protected numbers = {num: '数量', layers: {title: '层数', check: int}}
  protected nameOf({color}: Line) {
    return color
  }
  /**
   * The group of invId matches lastGroup in the screen's options, which is what puts that row
   * below the lines.
   */
  protected rows() {
    return [inputRow('remark', '备注'), inputRow('invId', '直接发货', '', {group: '发货'})]
  }
  /**
   * Stands in for the server: the details are noted first, then code 0 with an id and a version
   * lets the save finish as a success.
   */
  protected async write({jsonParam}: SaveRequest) {
    sent.push(jsonParam.details)
    return {code: 0, data: {id: 1, val: 1, ver: 1}}
  }
}

/**
 * Builds new objects at each call, so what one bill changes in its lines can't turn up in the
 * next. The three lines have ids 1 to 3 and a num of 5 each.
 */
const start = () => ({
  mainBean: {},
  details: ['红色', '蓝色', '黑色'].map((color, id) => ({id: id + 1, color, num: 5})),
})
/**
 * Notes the colour of each line whenever its row is drawn. It isn't emptied between tests, so a
 * test that counts must clear it first.
 */
const drawn = vi.fn()

const Order = billScreen(OrderStore, {
  title: '订单',
  right: ({close}) => (
    <button type="button" onClick={close}>
      作废
    </button>
  ),
  record: () => ({start: start()}),
  lastGroup: '发货',
  closes: false,
  // The label holds the running total, so the name of the button changes with what is typed. Tests
  // find it by /保存/ when the sum doesn't matter.
  save: ({store}) => `保存（${store.total('num')}）`,
  otherSave: {title: '结算', question: '确认结算吗？', saved: '结算成功!'},
  lines: {
    add: {title: '添加', open: ({store}) => store.addLines([{color: '白色'}])},
    // Undefined means that the line goes without a question. An emptied field counts as no number
    // here, and so would 0.
    removal: ({num}) => (num ? '确认删除吗?' : undefined),
    row({color, num}, place, {store}) {
      drawn(color)
      return <NumberField title={color} value={num} onChange={num => store.changeLine(place, {num})} />
    },
  },
})

beforeEach(async () => {
  await openPhone()
  // Emptied in place, because write keeps pushing to this same array.
  sent.length = 0
})

const field = (name: string) => screen.getByLabelText<HTMLInputElement>(name)
const type = (name: string, value: string) => fireEvent.change(field(name), {target: {value}})
/**
 * Looks for the button within the dialog only, since the screen behind it may have one of the same
 * name.
 */
const answerDialog = async (name: string) =>
  fireEvent.click(await within(await screen.findByRole('alertdialog')).findByRole('button', {name}))
/**
 * Waits until the dialog has really left, so that the next answerDialog can't catch the one that
 * is closing.
 */
const noDialog = () => waitFor(() => expect(screen.queryByRole('alertdialog')).toBeNull())

test('a line that holds no number is named once, at the save; numbers are sent as plain ones', async () => {
  openScreens({Order}).push('Order' as never)
  await screen.findByLabelText('蓝色')
  // Full-width digits and a Chinese full stop are understood as a number: １２。50 is sent as '12.5'.
  type('红色', '１２。50')
  type('蓝色', '12,5')
  expect(field('蓝色').value).toBe('12,5')
  await press(/保存/)
  expect((await screen.findByRole('alertdialog')).textContent).toContain('蓝色 数量：请输入正确的数字')
  await answerDialog('确定')
  await noDialog()
  // The refused save stopped before write, so not even the valid lines were sent.
  expect(sent).toEqual([])
  type('蓝色', '3')
  await press('保存（20.5）')
  // Typed numbers travel as text, while the untouched third line keeps its numeric 5. The total on
  // the button was 12.5 + 3 + 5 = 20.5.
  await waitFor(() => expect(sent[0]?.map(({num}: Line) => num)).toEqual(['12.5', '3', 5]))
})

test('a key draws the line that it is typed into, and no other', async () => {
  openScreens({Order}).push('Order' as never)
  await screen.findByLabelText('蓝色')
  type('蓝色', '1')
  // Drawings up to the first change don't count. From here two changes must give exactly two
  // drawings, both of 蓝色, although the total on the save button changes as well.
  drawn.mockClear()
  type('蓝色', '12')
  type('蓝色', '123')
  expect(drawn.mock.calls.flat()).toEqual(['蓝色', '蓝色'])
})

test('rows below the lines, a second button with its own question, a removal that asks, a new bill after the save', async () => {
  openScreens({Order}).push('Order' as never)
  const last = await screen.findByLabelText('直接发货')
  expect(field('黑色').compareDocumentPosition(last)).toBe(Node.DOCUMENT_POSITION_FOLLOWING)

  await chooseAction('删除')
  await answerDialog('取消')
  await noDialog()
  expect(field('红色')).toBeTruthy()
  // With its number gone, removal returns undefined for this line. If a question came all the
  // same, nobody would answer it and 红色 would stay.
  type('红色', '')
  await chooseAction('删除')
  await waitFor(() => expect(screen.queryByLabelText('红色')).toBeNull())

  await press('结算')
  await answerDialog('取消')
  await noDialog()
  await press('结算')
  await answerDialog('确定')
  await screen.findByText('结算成功!')
  // 结算 was pressed twice but cancelled once, so a single write proves that the question is asked
  // before anything is sent.
  expect(sent).toHaveLength(1)
  // 红色 was removed above, so seeing it again shows that a new bill was made by record. The screen
  // is still there because closes is false.
  await screen.findByLabelText('红色')
})

test('a bill in a grouped table has changed when something was typed, and not by being looked at', async () => {
  let order: OrderStore | undefined
  const Table = billScreen(OrderStore, {
    title: '订单',
    record: () => ({start: start()}),
    below({store}) {
      // Hands the screen's store out to the test, which can then read hasChanged directly.
      order = store
      return (
        <GroupByView
          config={{
            uiConfig: [
              {key: 'color', title: '颜色', width: 80},
              {key: 'num', title: '数量', width: 80, type: 'input', keyboardType: 'numeric'},
            ],
            rows: store.lines,
          }}
        />
      )
    },
  })
  openScreens({Table}).push('Table' as never)
  const [first, second] = (await screen.findAllByLabelText('数量')) as HTMLInputElement[]
  // Drawing the table's input cells must not write anything back to the lines, or a bill that was
  // only opened would count as changed.
  expect(order?.hasChanged).toBe(false)
  fireEvent.change(first as HTMLElement, {target: {value: '6'}})
  expect(order?.hasChanged).toBe(true)
  fireEvent.change(first as HTMLElement, {target: {value: '5'}})
  // Enter leads on, in tables as in grids.
  first?.focus()
  fireEvent.keyDown(first as HTMLElement, {key: 'Enter'})
  expect(document.activeElement).toBe(second)
})

test('an action in the header closes a changed form without a second question', async () => {
  openScreens({Order}).push('Order' as never)
  await screen.findByLabelText('红色')
  type('红色', '7')
  await press('作废')
  // The form was changed by the 7, yet close, as handed to the right slot, must leave without
  // asking. A question would keep the field on the screen and this wait would fail.
  await waitFor(() => expect(screen.queryByLabelText('红色')).toBeNull())
  expect(screen.queryByRole('alertdialog')).toBeNull()
})
