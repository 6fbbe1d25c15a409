// @vitest-environment happy-dom
import {cleanup, fireEvent, render, screen} from '@testing-library/react'
import {afterEach, expect, test, vi} from 'vitest'
import {AppFrame} from '@/appFrame'
import {byCell, Filled, Qualities, QualityGrid, Quantities, QuantityGrid} from '@/component/quantities/quantity-grid'
import {ProductType} from '@/core/enums'

afterEach(cleanup)

const style = {spec1Ids: '5,6', spec1Names: '红色,蓝色', spec2Ids: '11,12', spec2Names: 'S,M'}
const [redS, redM, blueS] = [
  {spec1Id: 5, spec2Id: 11, num: 30},
  {spec1Id: 5, spec2Id: '12', num: 10},
  {spec1Id: 6, spec2Id: 11, num: 20},
]
/**
 * Ids come as numbers and once as the text '12', yet the tests find all of them under keys such as
 * 5_11 and 5_12, so a key must not depend on the type of an id. The three quantities add up to 60.
 */
const awaited = byCell([redS, redM, blueS])

const cell = (name: string) => screen.getByRole('spinbutton', {name})
const shown = (name: string) => cell(name).getAttribute('aria-valuetext')
/**
 * The keys are separated by blanks and go to the body, not to a cell. The grid has to hear them
 * there and apply them to the cell that was clicked or moved to last.
 */
const press = (keys: string) => {
  for (const key of keys.split(' ')) fireEvent.keyDown(document.body, {key})
}

function open(quantities: Quantities) {
  render(<QuantityGrid quantities={quantities} title="生产数量" clear="全部清空" />, {wrapper: AppFrame})
}

test('a typed text is read whole: what is no quantity stays to be seen, and nothing is saved until it is mended', () => {
  const whole = new Quantities()
  // The names come in qzCaption here, while style has them as spec1Names and spec2Names. The cells
  // get the same labels either way.
  whole.fill({spec1Ids: '5,6', spec2Ids: '11,12', qzCaption: {spec1Ids: '红色,蓝色', spec2Ids: 'S,M'}}, awaited)
  open(whole)
  // The first key after a move replaces what the cell held: 30 becomes 3.7 and, once Enter has
  // gone one cell to the right, 10 becomes 12,5.
  fireEvent.click(cell('红色 S'))
  press('3 . 7 Enter 1 2 , 5')
  expect([shown('红色 S'), shown('红色 M')]).toEqual(['3.7', '12,5'])
  expect(() => whole.toLines()).toThrow('红色 S：请输入整数')
  press('ArrowLeft 3 Enter')
  expect(() => whole.toLines()).toThrow('红色 M：请输入正确的数字')
  press('ArrowDown - 5')
  expect(shown('蓝色 M')).toBe('-5')
  // Delete empties the -5 in 蓝色 M, and two Backspaces leave 12 of the 12,5 in 红色 M, so toLines has
  // nothing left to refuse.
  press('Delete ArrowUp Backspace Backspace')
  expect(whole.toLines().map(({key, num}) => [key, num])).toEqual([
    ['5_11', '3'],
    ['5_12', '12'],
    ['6_11', '20'],
  ])
  // A code that a scanner typed into a cell.
  press('6 9 0 1 2 3 4 5 6 7 8 9 2')
  expect(() => whole.toLines()).toThrow('红色 M')

  // Also in a cell that had no quantity before.
  press('ArrowDown - 5')
  // Clearing has to drop texts that are no quantity as well, or toLines would still throw for the
  // -5.
  fireEvent.click(screen.getByRole('button', {name: '全部清空'}))
  expect(whole.toLines()).toEqual([])
})

test('decimals are kept where they can be meant', () => {
  const kilos = new Quantities({decimals: true})
  kilos.fill(style)
  open(kilos)
  fireEvent.click(cell('红色 S'))
  press('1 2 . 5 0')
  expect(kilos.toLines()).toEqual([{key: '5_11', spec1Id: '5', spec2Id: '11', num: '12.5'}])
  expect(kilos.total).toBe(12.5)
})

test('one slip of the thumb overwrites no row of different numbers', async () => {
  const quantities = new Quantities()
  quantities.fill(style, awaited)
  open(quantities)
  fireEvent.click(cell('红色 S'))
  const fill = () => fireEvent.click(screen.getByRole('button', {name: '整行同数'}))
  // 红色 holds 30 and 10, so the press has to ask first, and 取消 must leave the 10 as it was.
  fill()
  await screen.findByText('红色已有不同的数量，都改为30吗？')
  fireEvent.click(screen.getByRole('button', {name: '取消'}))
  await screen.findByRole('button', {name: '整行同数'})
  expect(shown('红色 M')).toBe('10')
  fill()
  fireEvent.click(await screen.findByRole('button', {name: '确定'}))
  await vi.waitFor(() => expect(shown('红色 M')).toBe('30'))
  // Nothing is lost where the others are empty.
  fireEvent.click(cell('蓝色 S'))
  // 蓝色 M is empty, so the 20 is copied at once: the next line doesn't wait for any question.
  fill()
  expect(shown('蓝色 M')).toBe('20')
})

test('cells that are closed take nothing, but never hide a quantity', () => {
  const quantities = new Quantities()
  // 红色 S is open but empty, 蓝色 S isn't open but holds 20, so both are shown. The 4 for size 11
  // goes into both and makes 8; the 4 for size 12 finds no cell.
  quantities.fill(style, byCell([blueS]), {open: [redS]})
  open(quantities)
  expect(screen.getAllByRole('spinbutton').map(one => one.getAttribute('aria-label'))).toEqual(['红色 S', '蓝色 S'])
  quantities.setAll('11', '4', false)
  quantities.setAll('12', '4', false)
  expect(quantities.total).toBe(8)
  fireEvent.click(screen.getByRole('button', {name: '全部清空'}))
  expect(quantities.toLines()).toEqual([])
})

test('what is typed as defective or scrap leaves fewer qualified, unless those were typed too', () => {
  const received = new Qualities()
  received.propose(style, awaited)
  const all = [received.qualified, received.defective, received.scraps]
  render(
    <>
      <QualityGrid qualities={received} />
      <Filled title="待入" awaited={received.awaited} filled={all} />
    </>,
    {wrapper: AppFrame},
  )
  const type = (quality: string, name: string, keys: string) => {
    fireEvent.click(screen.getByRole('tab', {name: new RegExp(quality)}))
    fireEvent.click(cell(name))
    press(keys)
  }
  type('次品', '红色 S', '3')
  type('残品', '红色 S', '2')
  // Of the 30 proposed, 3 and 2 are taken off, so the sum of all three grids stays 60.
  expect(received.qualified.cells.get('5_11')).toBe('25')
  screen.getByText('待入 60 · 已填 60')
  type('合格品', '红色 M', '9')
  type('次品', '红色 M', '4')
  // The 9 was typed, so the 4 defective ones take nothing from it: 30 + 13 + 20 = 63.
  expect(received.qualified.cells.get('5_12')).toBe('9')
  screen.getByText('待入 60 · 已填 63')
  expect(received.toLines().map(({qualityFlag, key, num}) => `${qualityFlag} ${key} ${num}`)).toEqual([
    '1 5_11 25',
    '1 5_12 9',
    '1 6_11 20',
    '2 5_11 3',
    '2 5_12 4',
    '3 5_11 2',
  ])

  const saved = new Qualities()
  saved.fill(style, received.toLines())
  expect(saved.toLines()).toEqual(received.toLines())
  saved.show(ProductType.defective)
  // Quantities that come from saved lines count like typed ones: 5 defective instead of 3 leave
  // the 25 alone.
  saved.defective.set('5_11', '5')
  expect(saved.qualified.cells.get('5_11')).toBe('25')
})
