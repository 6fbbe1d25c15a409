// @vitest-environment happy-dom
import {act, cleanup, fireEvent, render, screen} from '@testing-library/react'
import {observer} from 'mobx-react-lite'
import {afterEach, expect, test, vi} from 'vitest'
import {AppFrame} from '@/appFrame'
import {typed} from '@/component/quantities/number-pad'
import {getAddtionValueTemplate, getHeaderTemplate, SizeTableInput} from '@/component/quantities/size-table-input'
import {SkuQuantityGridView, SkuQuantityStore} from '@/component/quantities/sku-quantity'
import {store} from '@/core/store'

// Fills grids of quantities per colour and size, first in the store alone, then through the drawn
// table and its keys. A style gives the columns and rows, a cell is known by the colour id and the
// size id joined with an underscore, and enableSkus limits which cells can be edited. Keys, pastes
// and batch input all reach the store through the callbacks of the table, and the tests read the
// result back with quantities. openGrid connects both sides, so a stored value returns to the
// screen at once.
afterEach(cleanup)

/**
 * Ids and names belong together by position: 5 is 红色 and 12 is M, so 5_12 is the red M.
 */
const style = {spec1Ids: '5,6', spec1Names: '红色,蓝色', spec2Ids: '11,12', spec2Names: 'S,M'}

function storeWith(enableSkus?: string[]) {
  const store = new SkuQuantityStore()
  act(() => {
    store.productInfo = style
    store.enableSkus = enableSkus
  })
  return store
}

const quantities = ({skus}: SkuQuantityStore) => Object.fromEntries(skus)

test('columns and rows of the grid come from the lists of the style', () => {
  const header = getHeaderTemplate('11,12', 'S,M')
  expect(header).toEqual([
    {title: '尺码表', width: 72, key: 'size'},
    {title: 'S', width: 72, key: '11'},
    {title: 'M', width: 72, key: '12'},
  ])
  // Lists of unequal length can't be paired, so no columns come back instead of wrong ones; the
  // rows below keep the same rule.
  expect(getHeaderTemplate('11,12', 'S')).toEqual([])
  // A cell without a quantity becomes empty text, not 0.
  expect(getAddtionValueTemplate('5,6', '红色,蓝色', header, new Map([['5_12', '3']]))).toEqual([
    {color: '5', size: '红色', 11: '', 12: '3'},
    {color: '6', size: '蓝色', 11: '', 12: ''},
  ])
  expect(getAddtionValueTemplate('5,6', '红色', header, new Map())).toEqual([])
})

test('columns fill the window, but stay wide enough for a quantity', () => {
  const store = storeWith()
  store.setScreenWidth(375)
  // Three columns of 117 take 351 of the 375.
  expect(store.header.map(({width}) => width)).toEqual([117, 117, 117])
  act(() => {
    store.productInfo = {...style, spec2Ids: '1,2,3,4,5,6', spec2Names: 'S,M,L,XL,2XL,3XL'}
  })
  // Seven columns would get about 50 each from the same room, so the least width of 72 applies.
  expect(store.header[0]?.width).toBe(72)
})

// Decimals are cut towards zero, so -2.5 gives -2. Empty text clears the cell, and text that is no
// number leaves the 7 from before.
test.each([
  ['3.7', '3'],
  ['08', '8'],
  ['-2.5', '-2'],
  ['.5', '0'],
  ['', ''],
  ['12a', '7'],
  ['1 2', '7'],
])('of %j the store keeps %j', (text, kept) => {
  const store = storeWith()
  store.updateSKUItem('5_11', '7')
  store.updateSKUItem('5_11', text)
  expect(store.skus.get('5_11')).toBe(kept)
})

test('batch fill reaches the cells that can be edited: without a list all of them, with an empty one none', () => {
  const all = storeWith()
  // The flag tells whether the id is a row: true fills colour 5, false fills size 12. The red M
  // gets 9 first and then 4.
  all.batchUpdateSKUItem('5', '9', true)
  all.batchUpdateSKUItem('12', '4', false)
  expect(quantities(all)).toEqual({'5_11': '9', '5_12': '4', '6_12': '4'})

  const some = storeWith(['5_12', '6_11'])
  some.batchUpdateSKUItem('5', '9', true)
  // 6_11 can be edited too, but it isn't in row 5.
  expect(quantities(some)).toEqual({'5_12': '9'})

  // An empty list locks each cell, unlike a missing one, which opens them all.
  const none = storeWith([])
  none.batchUpdateSKUItem('5', '9', true)
  expect(quantities(none)).toEqual({})
})

// A lone 0 gives way to the next digit, a second point is ignored, and a point without a digit
// before it gets a 0.
test.each([
  ['0', '7', '7'],
  ['', '00', '0'],
  ['12', '.', '12.'],
  ['12.', '.', '12.'],
  ['', '.', '0.'],
  ['12', 'back', '1'],
] as const)('%j and the key %s make %j', (text, key, result) => {
  expect(typed(text, key)).toBe(result)
})

/**
 * The observer draws the table again when the store changes, which closes the circle from key to
 * cell.
 */
const Grid = observer(({store}: {store: SkuQuantityStore}) => (
  <SizeTableInput
    header={store.header}
    values={store.addtionValue}
    enableKeys={store.enableSkus}
    onValueChange={store.updateSKUItem}
    onBatchEdit={store.batchUpdateSKUItem}
  />
))

async function openGrid(enableSkus?: string[]) {
  const store = storeWith(enableSkus)
  render(<Grid store={store} />, {wrapper: AppFrame})
  await screen.findByText('合计')
  return store
}

const cell = (name: string) => screen.getByRole('spinbutton', {name})
/**
 * The keys go to the body, not to a cell: what they change depends on the cell that was entered
 * last.
 */
const press = (...keys: string[]) => {
  for (const key of keys) fireEvent.keyDown(document.body, {key})
}

test('the keys walk the cells that can be edited, row by row, and stop at the last', async () => {
  const store = await openGrid(['5_12', '6_11', '6_12'])
  expect(screen.queryByRole('spinbutton', {name: '红色 S'})).toBeNull()
  fireEvent.click(cell('红色 M'))
  // The red M takes 12. Enter leads to the blue S, past the locked red S, for 3, and Tab to the
  // blue M for 4. Enter has nowhere to go there, so 5 is added to make 45. ArrowUp returns to the
  // red M, where 6 replaces the 12.
  press('1', '2', 'Enter', '3', 'Tab', '4', 'Enter', '5', 'ArrowUp', '6')
  expect(quantities(store)).toEqual({'5_12': '6', '6_11': '3', '6_12': '45'})
  // The red M is the first open cell, so 上一项 stays there and 下一项 leads to the blue S, where 8
  // replaces the 3.
  fireEvent.click(screen.getByRole('button', {name: '上一项'}))
  fireEvent.click(screen.getByRole('button', {name: '下一项'}))
  fireEvent.click(screen.getByRole('button', {name: '8'}))
  expect(store.skus.get('6_11')).toBe('8')
  press('ArrowRight', '-')
  expect(await screen.findByText('数量不能小于0')).toBeTruthy()
  expect(store.skus.get('6_11')).toBe('8')
})

test('one number can be pasted into a cell, as if it were typed there', async () => {
  const store = await openGrid()
  fireEvent.click(cell('红色 M'))
  const paste = (text: string) => fireEvent.paste(document.body, {clipboardData: {getData: () => text}})
  // Blanks around the number and the comma between thousands are dropped.
  paste(' 1,204\n')
  expect(quantities(store)).toEqual({'5_12': '1204'})
  paste('12\t13') // two cells of a spreadsheet
  expect(await screen.findByText('只能粘贴一个数字')).toBeTruthy()
  expect(quantities(store)).toEqual({'5_12': '1204'})
  // Full-width digits count as digits, and the pasted number replaces the 1204 instead of being
  // added to it.
  paste('１５')
  expect(quantities(store)).toEqual({'5_12': '15'})
})

test('one quantity for a whole row or column, from its heading and from the keys', async () => {
  const store = await openGrid(['5_11', '6_11', '6_12'])
  fireEvent.click(screen.getByRole('button', {name: 'S 批量输入'}))
  fireEvent.change(await screen.findByPlaceholderText('请输入数量'), {target: {value: '20'}})
  fireEvent.click(screen.getByRole('button', {name: '确定'}))
  // Column S reaches both colours, while the blue M keeps no quantity.
  await vi.waitFor(() => expect(quantities(store)).toEqual({'5_11': '20', '6_11': '20'}))

  fireEvent.click(cell('蓝色 S'))
  press('3')
  // Copies the 3 of the current cell along the blue row; the red S keeps its 20.
  fireEvent.click(screen.getByRole('button', {name: '整行同数'}))
  expect(quantities(store)).toEqual({'5_11': '20', '6_11': '3', '6_12': '3'})
})

test('a decimal point stays while one types, where decimals are allowed', () => {
  const onValueChange = vi.fn()
  const header = getHeaderTemplate('11', 'S')
  const values = getAddtionValueTemplate('5', '红色', header, new Map([['5_11', '12']]))
  render(<SizeTableInput decimals header={header} values={values} onValueChange={onValueChange} />, {wrapper: AppFrame})
  fireEvent.click(cell('红色 S'))
  // The first key replaces the 12 that was there. values never changes here, so the point on
  // screen can't come from it: the table keeps the typed text itself.
  press('1', '2', '.')
  expect(onValueChange).toHaveBeenLastCalledWith('5_11', '12.')
  expect(screen.getByText('12.')).toBeTruthy()
})

test('a sheet of quantities takes no second press while it saves', async () => {
  // Lets the test decide when the save ends, so both presses fall into it.
  const saved = Promise.withResolvers<void>()
  const save = vi.fn(() => saved.promise)
  @store
  class StockInStore extends SkuQuantityStore {
    /**
     * No quantity is entered here, so saving is allowed outright.
     */
    get canSave() {
      return true
    }
    save() {
      return save()
    }
  }
  render(<SkuQuantityGridView store={new StockInStore()} />, {wrapper: AppFrame})
  const button = await screen.findByRole('button', {name: '保存'})
  fireEvent.click(button)
  // Moves the clock two seconds on, so that the second press can't be held back just for following
  // too quickly; the running save has to do it.
  const later = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 2000)
  fireEvent.click(button)
  expect(save).toHaveBeenCalledOnce()
  later.mockRestore()
  // Ends the save within act, so what it draws afterwards is done before the test is over.
  await act(async () => saved.resolve())
})
