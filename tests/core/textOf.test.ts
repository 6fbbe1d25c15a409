/*
 * Checks that Entered keeps the lines as they were when it was made and that differsFrom compares
 * them all with the present ones. An autorun collects the answers, so a change that mobx doesn't
 * notice fails the test as well.
 */
import {autorun, observable, runInAction} from 'mobx'
import {expect, test} from 'vitest'
import {Entered} from '@/core/textOf'

test('a bill has changed until each of its lines is as it was', () => {
  const lines = observable(['20', '30', '40'].map(num => ({num})))
  const atStart = new Entered(lines)
  const seen: boolean[] = []
  const stop = autorun(() => seen.push(atStart.differsFrom(lines)))
  const type = (place: number, num: string) =>
    runInAction(() => {
      Object.assign(lines[place] ?? {}, {num})
    })
  const now = () => seen.at(-1)
  type(1, '31')
  expect(now()).toBe(true)
  type(0, '21')
  type(1, '30')
  expect(now()).toBe(true)
  type(0, '20')
  expect(now()).toBe(false)
  runInAction(() => lines.push({num: ''}))
  expect(now()).toBe(true)
  runInAction(() => lines.pop())
  expect(now()).toBe(false)
  type(2, '4')
  expect(now()).toBe(true)
  stop()
})
