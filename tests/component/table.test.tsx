// @vitest-environment happy-dom
import {cleanup, fireEvent, render, screen} from '@testing-library/react'
import {observable} from 'mobx'
import {afterEach, expect, test, vi} from 'vitest'
import {AppFrame} from '@/appFrame'
import {StepperInput} from '@/component/forms/stepper-input'
import {type DataTableColumn, DataTableView} from '@/component/quantities/data-table-view'
import {tableWidths} from '@/component/quantities/data-table-view/column'
import {SkuGridView} from '@/component/quantities/sku-quantity'

afterEach(cleanup)

type Style = {code: string; num: string}

const name: DataTableColumn<Style> = {title: '款号', key: 'code', width: 80}
const oper: DataTableColumn<Style> = {title: '操作', key: 'remove', width: 60, type: 'oper'}

test('a table fills the window beside what stays at its right edge', () => {
  // A single column of 80 is stretched to 375 - 26 = 349. With 16 taken off by the caller and 60
  // pinned for the buttons, 349 - 16 - 60 = 273 is left for the scrolling part.
  expect(tableWidths([name], {widthByScreen: true}, 375)).toEqual({pinned: 0, content: 349})
  expect(tableWidths([name, oper], {widthByScreen: true, containerWidthMinus: 16}, 375)).toEqual({
    pinned: 60,
    content: 273,
  })
  // Five columns of 100 need more than the window has, so the content grows beyond 375 and is not
  // squeezed into it.
  const wide = Array(5).fill({...name, width: 100})
  expect(tableWidths(wide, {widthByScreen: true, showArrow: true}, 375).content).toBe(568)
  // The left margin of a column counts too: 5 × 100 + 80 + 20 = 600.
  expect(
    tableWidths([...wide, {...name, marginLeft: 20}], {widthByScreen: true, isOwnDrawing: true}, 375).content,
  ).toBe(600)
})

test('cells tell the row and the column that was pressed or typed into', async () => {
  // The handlers take their arguments in different orders: operHandler gets row and key,
  // onValueChange gets key, text and row, and onBatchValueChange gets text and key. Swapping two
  // of them would often still compile, as keys and texts are both strings.
  const handlers = {
    operHandler: vi.fn(),
    onValueChange: vi.fn(),
    onBatchValueChange: vi.fn(),
    selectRowHandler: vi.fn(),
  }
  const rows = observable([
    {code: 'K8806', num: ''},
    {code: 'K8812', num: '3'},
  ])
  const num: DataTableColumn<Style> = {title: '单价/千克', key: 'num', width: 80, type: 'input', batchEdit: true}
  render(<DataTableView widthByScreen item={{header: [name, num, oper], addtionValue: rows}} {...handlers} />, {
    wrapper: AppFrame,
  })
  // The second button belongs to row 1, and the key of its column, remove, tells which action was
  // meant.
  fireEvent.click(screen.getAllByRole('button', {name: '删除'})[1] as HTMLElement)
  expect(handlers.operHandler).toHaveBeenCalledWith(1, 'remove')
  fireEvent.change(screen.getAllByLabelText('单价/千克')[0] as HTMLElement, {target: {value: '2.5'}})
  expect(handlers.onValueChange).toHaveBeenCalledWith('num', '2.5', 0)
  fireEvent.click(screen.getByText('K8812'))
  expect(handlers.selectRowHandler).toHaveBeenCalledWith(1)
  // The head of a column with batchEdit is a button. The question that follows drops the unit from
  // the title, so 单价/千克 is asked for as 单价.
  fireEvent.click(screen.getByRole('button', {name: '单价/千克 批量输入'}))
  // It asks for what the column holds.
  fireEvent.change(await screen.findByPlaceholderText('请输入单价'), {target: {value: '6'}})
  fireEvent.click(screen.getByRole('button', {name: '确定'}))
  await vi.waitFor(() => expect(handlers.onBatchValueChange).toHaveBeenCalledWith('6', 'num'))
})

test('sums of more than four digits are grouped, but neither codes nor what is typed', () => {
  const sum: DataTableColumn<{code: string; sum: number; typed: number}> = {title: '入库量', key: 'sum', width: 80}
  // The same column is used three times under different keys. Only the plain sum gets a separator:
  // 26001 is a text in its row, and a comma in the input would stand in the way of typing.
  const header = [{...sum, key: 'code'}, sum, {...sum, key: 'typed', type: 'input'}] as (typeof sum)[]
  const rows = [{code: '26001', sum: 11001.5, typed: 12000}]
  render(<DataTableView item={{header, addtionValue: rows}} />, {wrapper: AppFrame})
  // getByText throws when nothing matches, so finding the text is the check.
  for (const text of ['26001', '11,001.5']) screen.getByText(text)
  screen.getByDisplayValue('12000')
})

test('a summary shows the second figure only beside a quantity', () => {
  const header = [{...name, key: 'size'}, ...['11', '12', '13'].map(key => ({title: key, key, width: 72}))]
  const {container} = render(
    <SkuGridView
      isSumary
      header={header}
      addtionValue={[{color: '5', size: '红色', 11: '5', 12: '0', 13: '8'}]}
      sumaryValue={
        new Map([
          ['5_12', 9],
          ['5_13', 7],
        ])
      }
    />,
    {wrapper: AppFrame},
  )
  expect(container.textContent).toBe('款号111213红色5/08/7')
})

test('a stepper reports whole numbers, and its minus ends at 0', () => {
  const report = vi.fn()
  // curNum stays 0 throughout, as nobody renders the stepper again, so minus reports 0 instead of
  // -1 and plus reports 1.
  render(<StepperInput curNum={0} onValueChange={report} />)
  fireEvent.click(screen.getByRole('button', {name: '减少'}))
  fireEvent.click(screen.getByRole('button', {name: '增加'}))
  for (const value of ['12', '3.7', '4a', '']) fireEvent.change(screen.getByRole('textbox'), {target: {value}})
  // Six inputs give five reports: 3.7 is cut to 3, and 4a and the emptied field together give a
  // single 0, so 4a never counts as 4. Flattening the calls would also show an argument too many.
  expect(report.mock.calls.flat()).toEqual([0, 1, 12, 3, 0])
})
