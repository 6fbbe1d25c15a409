// @vitest-environment happy-dom
import {act, cleanup, fireEvent, render, screen} from '@testing-library/react'
import {afterEach, beforeEach, expect, test, vi} from 'vitest'
import {BannerView} from '@/component/pictures/banner-view'

beforeEach(() => {
  vi.useFakeTimers()
})
afterEach(() => {
  // Unmounts while the fake clock still stands, so that timers started on it are also cleared on
  // it.
  cleanup()
  vi.useRealTimers()
})

/**
 * act lets React finish the updates that the timers set off before the next line looks at them.
 */
const wait = (milliseconds: number) => act(() => vi.advanceTimersByTime(milliseconds))

function show(count: number) {
  const onSelectedChanged = vi.fn()
  const pictures = Array.from({length: count}, (_, place) => `https://pictures.test/${place}.png`)
  render(
    <BannerView
      dataSource={pictures}
      containerStyle={{width: 300, height: 300}}
      onSelectedChanged={onSelectedChanged}
      renderIndicatorItem={(_, place) => <i data-testid="dot">{place}</i>}
    />,
  )
  const scroller = screen.getByTestId('banner')
  const touch = {changedTouches: [{identifier: 0, target: scroller}]}
  // Nothing scrolls by itself here, so the offset is set by hand and the events are fired around
  // it. Answers the last page reported, whether or not this drag caused it. A page is 300 wide.
  function drag(from: number, way: number) {
    scroller.scrollLeft = from
    fireEvent.scroll(scroller)
    fireEvent.touchStart(scroller, touch)
    wait(20)
    scroller.scrollLeft = from + way
    fireEvent.scroll(scroller)
    fireEvent.touchEnd(scroller, touch)
    return onSelectedChanged.mock.lastCall?.[0]
  }
  return {onSelectedChanged, drag}
}

test('it goes round by itself; a drag of 50 turns the page, and the time then begins anew', () => {
  const {onSelectedChanged, drag} = show(3)
  wait(2999)
  expect(onSelectedChanged).not.toHaveBeenCalled()
  wait(1)
  wait(3000)
  wait(3000)
  expect(onSelectedChanged.mock.calls).toEqual([[1], [2], [0]])

  // With three drags of 20 ms, 2960 ms pass since the last turn. If the drag didn't start the time
  // anew, the page would turn 40 ms later and the wait of 2999 would end on the wrong page.
  wait(2900)
  expect(drag(0, 49)).toBe(0)
  // There is no page before the first, so even a long drag backwards stays.
  expect(drag(0, -80)).toBe(0)
  expect(drag(0, 50)).toBe(1)
  wait(2999)
  expect(onSelectedChanged).toHaveBeenLastCalledWith(1)
  wait(1)
  expect(onSelectedChanged).toHaveBeenLastCalledWith(2)
  // 600 is the offset of the third and last page. A drag beyond it doesn't go round to the first.
  expect(drag(600, 90)).toBe(2)
  expect(drag(600, -50)).toBe(1)
})

test('a single picture stays, without dots', () => {
  const {onSelectedChanged} = show(1)
  wait(3000)
  expect(onSelectedChanged).not.toHaveBeenCalled()
  expect(screen.queryByTestId('dot')).toBeNull()
})
