// @vitest-environment happy-dom
import {cleanup, fireEvent, render, screen, waitFor} from '@testing-library/react'
import {afterEach, expect, test, vi} from 'vitest'
import {OverlayHost} from '@/component/dialogs/overlay'
import {BillFilterBar} from '@/component/lists/bill-filter-bar'
import {thisMonth} from '@/component/lists/date-filter-sheet'
import {SortSearchFilterBar} from '@/component/lists/sort-search-filter-bar'

afterEach(cleanup)

/**
 * A name given as a string has to match in full, so pressing a button also proves what its label
 * says at that moment.
 */
const press = (name: string, role = 'button') => fireEvent.click(screen.getByRole(role, {name}))

test('a search leaves the chosen order in sight, and its text for the next one', async () => {
  const sortHandler = vi.fn()
  const searchHandler = vi.fn()
  const cancelSearchHandler = vi.fn()
  render(
    <OverlayHost>
      <SortSearchFilterBar
        sortSource={['默认排序', '按款号']}
        quickFilter={{source: [], onSelect: () => {}}}
        {...{sortHandler, searchHandler, cancelSearchHandler}}
      />
    </OverlayHost>,
  )
  expect(screen.getByRole('button', {name: '类别：全部'})).toBeTruthy()
  press('排序：默认排序')
  fireEvent.click(await screen.findByRole('menuitem', {name: '按款号'}))
  // The handler need not have run when the click on the menu item returns, hence the wait.
  await waitFor(() => expect(sortHandler).toHaveBeenCalledWith(1))

  press('搜索')
  // It is searched for in this category alone.
  expect(screen.getByRole('button', {name: '类别：全部'})).toBeTruthy()
  fireEvent.change(screen.getByRole('searchbox'), {target: {value: 'K88'}})
  fireEvent.keyDown(screen.getByRole('searchbox'), {key: 'Enter'})
  expect(searchHandler).toHaveBeenCalledWith('K88')
  // Cancelling ends the search once but touches neither the order nor the text: the button still
  // says 按款号, and the search button now carries K88, which is back in the box when it is opened
  // again.
  press('取消')
  expect(cancelSearchHandler).toHaveBeenCalledTimes(1)
  expect(screen.getByRole('button', {name: '排序：按款号'})).toBeTruthy()
  press('搜索：K88')
  expect(screen.getByRole<HTMLInputElement>('searchbox').value).toBe('K88')
})

test('the period in which a search looks stays in sight', () => {
  // The label depends on the day the test runs, so the check below matches only its form, a year
  // and a month.
  const month = {key: 'billtime', type: 'date', value: thisMonth()} as const
  render(<BillFilterBar filterItems={[month]} filterItemSelectItem={() => {}} searchHandler={() => {}} />)
  press('搜索')
  expect(screen.getByRole('searchbox')).toBeTruthy()
  expect(screen.getByRole('button', {name: /^日期：\d+年\d+月$/})).toBeTruthy()
})
