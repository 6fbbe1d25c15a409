/*
 * Checks the number, text and printer-trait helpers of the template engine. Each test sends a row
 * of inputs through a helper and compares the results as one array, so the place in that array
 * tells which input went wrong. The tests share no state.
 */
import {DeviceType} from 'print-module/template-engine'
import {numberUtil} from 'print-module/template-engine/numbers'
import {textUtil} from 'print-module/template-engine/texts'
import {traitsOf} from 'print-module/template-engine/types'
import {expect, test} from 'vitest'

const {isNumber, toFixed, accMul, toPercent} = numberUtil

test('numbers', () => {
  // Blanks and the empty string disqualify a text here, though Number(' 12') and Number('') would
  // both give a number.
  expect(['1e3', '12', 12.5, '1 000', '', ' 12', 'abc', undefined, Infinity, NaN].map(isNumber)).toEqual([
    true,
    true,
    true,
    ...Array(7).fill(false),
  ])
  // In floating point 1.005 × 100 is 100.49999999999999, so plain rounding would yield 1; here
  // halves go away from zero on both sides.
  expect([toFixed(-1.005, 2), toFixed(1.005, 2), toFixed(2.5), toFixed(undefined, 2)]).toEqual([-1.01, 1.01, 3, 0])
  expect([accMul(0.1, 0.2), accMul(5, 100), accMul('1.15', 100)]).toEqual([0.02, 500, 115])
  expect([toPercent(0.123), toPercent()]).toEqual(['12.3%', '0%'])
})

test('texts', () => {
  const {isNull, splitByWholeSeperator, isContainSpecialChar, getFileNameFromPath, stringWithComma} = textUtil
  expect([undefined, null, '', [], 0, 'a', [0]].map(isNull)).toEqual([true, true, true, true, false, false, false])
  expect(splitByWholeSeperator(',a,b,', ',')).toEqual(['a', 'b'])
  // An empty separator yields an empty list, where split('') would cut the text into characters.
  expect([splitByWholeSeperator('', ','), splitByWholeSeperator('a', '')]).toEqual([[], []])
  expect(['a"%+-\\_', 'a.b', 'a，b', '[', '缝制'].map(isContainSpecialChar)).toEqual([false, true, true, true, false])
  expect([getFileNameFromPath('a/b.bin'), getFileNameFromPath('b'), getFileNameFromPath()]).toEqual(['b.bin', 'b', ''])
  expect(stringWithComma('a', '', 0, undefined, 'b', false)).toBe('a, b')
  expect(textUtil.getFirstStringFromSplitString('a,b')).toBe('a')
  expect([textUtil.filterChineseSpace('a\u2006 b'), textUtil.filterSpaceChar(' a\t\u2006b\n')]).toEqual(['a b', 'ab'])
})

test('a model that nobody knows is treated the general way', () => {
  expect(traitsOf({id: 999})).toEqual({...traitsOf(''), id: 999})
  const {PRINTER_ZK_80, SPRT_587} = DeviceType
  // PRINTER_ZK_80 is there to show that the flag depends on the model and isn't simply set for
  // everybody.
  expect([999, SPRT_587, PRINTER_ZK_80].map(id => !traitsOf({id}).hasNoRaster)).toEqual([false, false, true])
})
