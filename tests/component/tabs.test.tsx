// @vitest-environment happy-dom
import {cleanup, fireEvent, render, screen} from '@testing-library/react'
import {afterEach, expect, test, vi} from 'vitest'
import {Tabs} from '@/component/basics/tabs'
import {renderInvFlowTab} from '@/component/lists/inv-flow-tab'

afterEach(cleanup)

const items = ['外发', '接收', '返厂'].map((title, place) => ({key: `k${place}`, item: {title}}))
const active = () => screen.getByRole('tab', {selected: true}).textContent

test('the strip follows its input, but the same input does not take back a tap', () => {
  const clicked = vi.fn()
  const strip = (place?: number) => <Tabs items={items} activeItemIndex={place} onTabItemClick={clicked} />
  const {rerender} = render(strip(0))
  // A new place moves the selection without a report; only taps are reported.
  rerender(strip(2))
  expect(active()).toBe('返厂')
  expect(clicked).not.toHaveBeenCalled()

  fireEvent.click(screen.getByRole('tab', {name: '接收'}))
  // A tap on the tab that is already chosen is reported again, so the handler has to bear repeats.
  fireEvent.click(screen.getByRole('tab', {name: '接收'}))
  expect(clicked.mock.calls).toEqual([
    [1, items[1]],
    [1, items[1]],
  ])
  // The place was 2 before and is 2 now. Only a change of the input moves the strip, so the tap on
  // 接收 stands, and leaving the place out does not reset it either.
  rerender(strip(2))
  expect(active()).toBe('接收')
  rerender(strip(undefined))
  expect(active()).toBe('接收')
})

test('arrow keys go round the tabs', () => {
  render(<Tabs items={items} />)
  screen.getByRole('tab', {selected: true}).focus()
  // The first tab is chosen at the start, so left wraps round to the last one, and right from
  // there leads back to the first.
  fireEvent.keyDown(document.activeElement as Element, {key: 'ArrowLeft'})
  expect(active()).toBe('返厂')
  fireEvent.keyDown(document.activeElement as Element, {key: 'ArrowRight'})
  expect(active()).toBe('外发')
})

test('the parts of a detail page are chosen by the page', () => {
  const onSelect = vi.fn()
  const parts = [
    {title: '库存', key: 'inv'},
    {title: '流水', key: 'invflow'},
  ]
  render(renderInvFlowTab({items: parts, selectedIndex: 1, onSelect}))
  fireEvent.click(screen.getByRole('tab', {name: '库存'}))
  expect(onSelect).toHaveBeenCalledWith('inv', 0)
  // The page has not passed another selectedIndex, so 流水 stays chosen: here a tap only asks, with
  // the key and the place.
  expect(active()).toBe('流水')
})
