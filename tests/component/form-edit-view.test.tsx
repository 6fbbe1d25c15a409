// @vitest-environment happy-dom
import {act, cleanup, fireEvent, render, screen} from '@testing-library/react'
import {afterEach, expect, test, vi} from 'vitest'
import {AppFrame} from '@/appFrame'
import {chooseOne} from '@/component/choosers/common-choose-view'
import {FormEditView} from '@/component/forms/form-edit-view'
import {type FormItemFields, FormStore, GoodsFormItemType} from '@/component/forms/form-store'

// Edits a form through its drawn rows and checks what reaches the store. open turns plain fields
// into rows with getFormItem, hands the same row objects to FormEditView and keeps them as table,
// so a test can follow an edit from the screen into both the rows and store.params. Choosing a
// record is mocked, while the date picker is the real one and is worked by keys.
vi.mock('@/component/choosers/common-choose-view', () => ({chooseOne: vi.fn()}))

afterEach(cleanup)

/**
 * switch is a reserved word and can't name a variable, hence onOff.
 */
const {input, choose, date, switch: onOff, quickChoose, image, text} = GoodsFormItemType

async function open(...rows: FormItemFields[]) {
  const store = new FormStore()
  const table = rows.map(store.getFormItem)
  const view = render(
    <AppFrame>
      <FormEditView store={store} mainItems={table} renderGroup={({group}) => <h2>{group}</h2>} />
    </AppFrame>,
  )
  // Waits for the title of the first row, so a test has to put a visible row first.
  await screen.findByText(rows[0]?.title ?? '')
  return {store, table, view}
}

test('every kind of edit lands on the rows of the caller', async () => {
  const {store, table} = await open(
    {key: 'name', title: '名称', type: input, isRequired: true},
    {key: 'isOpen', title: '启用', type: onOff, paramValue: false},
    {
      key: 'settle',
      title: '结算',
      type: quickChoose,
      quickChooseData: [
        {id: 1, title: '现结'},
        {id: 2, title: '月结'},
      ],
    },
  )
  // params throws while a required row is empty; the arrow function lets expect catch that.
  expect(() => store.params).toThrow('名称必填')
  fireEvent.change(screen.getByRole('textbox', {name: '名称'}), {target: {value: '锦绣纺织'}})
  fireEvent.click(screen.getByRole('switch', {name: '启用'}))
  fireEvent.click(screen.getByRole('radio', {name: '月结'}))
  // The quick choice gives the id of the option, 2, not its title 月结.
  expect(store.params).toEqual({name: '锦绣纺织', isOpen: true, settle: 2})
  // The edits are found in the very rows that were passed in, not just in copies kept by the view.
  expect(table.map(row => row.paramValue)).toEqual(['锦绣纺织', true, 2])
  expect(screen.getByRole('radio', {name: '月结'}).getAttribute('aria-checked')).toBe('true')
})

test('a record is chosen by its own list or by the handler, and can be cleared', async () => {
  const handler = vi.fn()
  const {store} = await open(
    {key: 'providerId', title: '供应商', type: choose, dataKey: 'fabricprovider', showClear: true},
    {key: 'colorId', title: '颜色', type: choose, handler},
  )
  // An empty row offers nothing to clear, even with showClear.
  expect(screen.queryByRole('button', {name: '清除'})).toBe(null)
  vi.mocked(chooseOne).mockResolvedValue({id: 7, name: '锦绣纺织'} as any)
  // The choice arrives through a promise; the async act lets it settle and redraw before params is
  // read.
  await act(async () => fireEvent.click(screen.getByText('供应商')))
  expect(chooseOne).toHaveBeenCalledWith({type: 'fabricprovider', title: '选择供应商', queryCondition: undefined})
  // The id 7 becomes the parameter and the name is what the row shows. The empty colorId is left
  // out.
  expect(store.params).toEqual({providerId: 7})
  screen.getByText('锦绣纺织')

  fireEvent.click(screen.getByRole('button', {name: '清除'}))
  expect(store.itemForKey('providerId')).toMatchObject({value: '', paramValue: undefined})

  fireEvent.click(screen.getByText('颜色'))
  expect(handler).toHaveBeenCalledOnce()
  // Still one call, the one for 供应商: a row with a handler doesn't open the common chooser.
  expect(chooseOne).toHaveBeenCalledOnce()
})

test('a day is picked from the one that the row holds', async () => {
  const {store} = await open(
    {key: 'due', title: '交期', type: date, value: '2024-03-05'},
    {key: 'made', title: '制单日期', type: date, value: '2024-03-01', disabled: true},
  )
  // A disabled row opens no picker, yet its day is among the params at the end.
  fireEvent.click(screen.getByText('制单日期'))
  expect(screen.queryByRole('dialog')).toBe(null)
  fireEvent.click(screen.getByText('交期'))
  // ArrowDown moves the month one on from the day of the row: 2024-03-05 becomes 2024-04-05.
  fireEvent.keyDown(await screen.findByRole('spinbutton', {name: '月'}), {key: 'ArrowDown'})
  fireEvent.click(screen.getByText('确定'))
  // The row gets the day some time after the press, so it has to be waited for.
  await vi.waitFor(() => expect(store.params).toEqual({due: '2024-04-05', made: '2024-03-01'}))
})

test('hidden rows open no group, a new table shows at once', async () => {
  const {store, view} = await open(
    {key: 'a', title: '甲', type: text, group: '1'},
    {key: 'b', title: '乙', type: text, group: '2', hidden: true},
    {key: 'c', title: '丙', type: text, group: '1'},
    {key: 'd', title: '丁', type: text, group: '3'},
    {key: 'e', title: '图', type: image, value: '', group: '3'},
  )
  // Rows a and c share one heading, since the hidden b between them opens no group 2. Row d opens
  // group 3.
  expect(screen.getAllByRole('heading').map(group => group.textContent)).toEqual(['1', '3'])
  expect(screen.queryByText('乙')).toBe(null)
  // An image row without a picture isn't drawn at all.
  expect(screen.queryByText('图')).toBe(null)
  // Both tables use the key f and no store is passed. The title must change within the same
  // render, so it is looked up without waiting.
  for (const title of ['戊', '己']) {
    view.rerender(<FormEditView mainItems={[store.getFormItem({key: 'f', title, type: text})]} />)
    screen.getByText(title)
  }
  expect(screen.queryByText('戊')).toBe(null)
})
