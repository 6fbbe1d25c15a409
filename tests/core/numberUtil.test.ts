import fc from 'fast-check'
import {expect, test} from 'vitest'
import {numberUtil, yuan} from '@/core/numberUtil'

const floatSum = 0.1 + 0.2

test.each([
  ['toFixed', [1.005, 2], 1.01],
  ['toFixed', [2.675, 2], 2.68],
  ['toFixed', [-1.005, 2], -1.01],
  ['toFixed', [0.5, 0], 1],
  ['toFixed', [-0.5, 0], -1],
  ['toFixed', [-0.004, 2], 0],
  ['toFixed', ['1.10', 2], 1.1],
  ['toFixed', [undefined, 2], 0],
  ['toFixed', ['abc', 2], Number.NaN],
  ['plus', [0.1, 0.2], 0.3],
  ['plus', ['1.1', '2.2'], 3.3],
  ['plus', [undefined, 5], 5],
  ['plus', ['', null], 0],
  ['minus', [0.3, 0.1], 0.2],
  ['accMul', [0.1, 3], 0.3],
  ['accMul', ['19.9', 100], 1990],
  ['stringValue', [1.1, 2], '1.1'],
  ['stringValue', [0, 2], ''],
  ['stringValue', [0, 2, false], '0'],
  ['stringValue', ['0', 2], '0'],
  ['stringValue', [-0.004, 2], '0'],
  ['moneyFormat', [1234567.891], '1,234,567.89'],
  ['moneyFormat', [5], '5'],
  ['moneyFormat', [-0.004], '0'],
  ['moneyFormat', ['abc'], '0'],
  ['moneyFormat', [''], '0'],
  ['moneyFormat', [null], '0'],
  ['ceilToFixed', [1.231, 2], 1.24],
  ['ceilToFixed', [1.235, 2], 1.24],
  ['ceilToFixed', [1.2, 2], 1.2],
  ['ceilToFixed', [-1.235, 2], -1.23],
  ['ceilToFixed', [2.0000001, 2], 2.01],
  ['ceilToFixed', [floatSum, 2], 0.31],
  ['ceilToFixed', ['abc', 2], 'abc'],
  ['toPercent', [0.1234], '12.34%'],
  ['prefixZero', [5, 3], '005'],
  ['prefixZero', [1234, 3], '234'],
  ['addChineseUnit', [9999], 9999],
  ['addChineseUnit', [-50_000], -50_000],
  ['addChineseUnit', [12_345], '1.23万'],
  ['addChineseUnit', [1_234_567], '123.46万'],
  ['addChineseUnit', [99_999_999], '10000万'],
  ['addChineseUnit', [123_456_789], '1.23亿'],
  ['addChineseUnit', [123_456_789_012], '1234.57亿'],
  ['addChineseUnit', [1_000_000_000_000], '1万亿'],
] as const)('%s of %j', (name, args, expected) => {
  expect((numberUtil[name] as (...args: readonly unknown[]) => unknown)(...args)).toBe(expected)
})

test('money is written in one way, a price with all its decimals', () => {
  const written = [11520, '9146.4', -428.4, 0.125, 0, null, ''].map(amount => yuan(amount))
  expect(written).toEqual(['¥11,520', '¥9,146.40', '-¥428.40', '¥0.125', '¥0', '–', '¥0'])
})

test('what counts as a number, and as the beginning of one', () => {
  const numbers = [12, '12.5', '1e3', '0x1A', '1.', '.5']
  const begun = ['', '-', Number.NaN, Number.POSITIVE_INFINITY]
  const neither = [' 12', '12 ', 'abc', '-.', '1.2.3', null, undefined, true, {}, []]
  expect(numbers.filter(numberUtil.isNumber)).toEqual(numbers)
  expect([...begun, ...neither].filter(numberUtil.isNumber)).toEqual([])
  expect([...numbers, ...begun, ...neither].filter(numberUtil.isValidNumber)).toEqual([...numbers, ...begun])
})

test('sums and products of cents are exact', () => {
  const cents = fc.integer({min: -1e9, max: 1e9})
  fc.assert(
    fc.property(cents, cents, (a, b) => {
      expect(numberUtil.plus(a / 100, b / 100)).toBe((a + b) / 100 + 0)
      expect(numberUtil.toFixed(numberUtil.accMul(a / 100, 100), 0)).toBe(a + 0)
    }),
  )
})
