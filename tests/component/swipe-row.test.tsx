// @vitest-environment happy-dom
import {cleanup, render, screen} from '@testing-library/react'
import {afterEach, expect, test, vi} from 'vitest'
import {AppFrame} from '@/appFrame'
import {FormEditCell} from '@/component/forms/form-edit-cell'
import {SwipeRow} from '@/component/lists/swipe-row'
import {chooseAction} from '../shell/openScreens'

afterEach(cleanup)

test('the actions are reached without swiping; one without a handler of its own reaches the row', async () => {
  const disable = vi.fn()
  const onSwipeItemClick = vi.fn()
  // The first item has a handler of its own; the second has none and therefore goes to
  // onSwipeItemClick of the row.
  const rightItems = [
    {text: '停用', onPress: disable},
    {text: '删除', type: 'delete', key: 'delete'},
  ]
  render(
    <AppFrame>
      <SwipeRow rightItems={rightItems} onSwipeItemClick={onSwipeItemClick}>
        <FormEditCell title="车缝" />
      </SwipeRow>
    </AppFrame>,
  )
  await chooseAction('停用')
  await vi.waitFor(() => expect(disable).toHaveBeenCalledOnce())
  await chooseAction('删除')
  // Exactly one call, with the item itself, also proves that 停用 was not reported to the row in
  // addition to its own handler.
  await vi.waitFor(() => expect(onSwipeItemClick).toHaveBeenCalledExactlyOnceWith(rightItems[1]))
})

test('a disabled row offers nothing, and a form row with actions is not typed into', async () => {
  render(
    <AppFrame>
      <SwipeRow disabled rightItems={[{text: '删除'}]}>
        <FormEditCell title="车缝" />
      </SwipeRow>
      <FormEditCell type="input" title="面料" value="32支精梳棉" swipeBtnItems={[{text: '移除'}]} />
    </AppFrame>,
  )
  // Two rows have actions but only one button is found: it belongs to the form row, since the
  // disabled row gives none.
  expect(await screen.findAllByRole('button', {name: '更多操作'})).toHaveLength(1)
  expect(screen.queryByText('删除')).toBe(null)
  // Although its type is input, the form row shows no text box as long as it has actions.
  expect(screen.queryByRole('textbox')).toBe(null)
})
