/*
 * Checks validUtil by a table in which each row names a method, its arguments and the exact
 * result, and withPermissionValue by a pair of calls. Some rows hold down behaviour that one might
 * not expect, such as an empty text that counts as a pure number, so a change there is noticed.
 */
import {expect, test} from 'vitest'
import validUtil, {withPermissionValue} from '@/core/validUtil'

// The limit itself, 100,000,000 on either side of zero, is still within the limit, and a cent more
// is not. Of a short colour each digit is doubled: #1a2 is 11, aa, 22, which gives 17, 170, 34.
test.each([
  ['isPhoneNumber', ['13800138000'], true],
  ['isPhoneNumber', ['23800138000'], false],
  ['isPhoneNumber', ['1380013800'], false],
  ['isPhoneNumber', ['138 0013 8000'], false],
  ['getRealPhone', ['+86 138-0013-8000'], '13800138000'],
  ['getRealPhone', ['138-0013-8000'], '13800138000'],
  ['getRealPhone', ['+861'], '+861'],
  ['isPhoneValid', ['+86 138-0013-8000'], true],
  ['isNumberOrChar', ['aZ09'], true],
  ['isNumberOrChar', [''], false],
  ['isNumberOrChar', ['款1'], false],
  ['isPureNumber', [''], true],
  ['isPureNumber', ['12a'], false],
  ['isEmpty', [undefined], true],
  ['isEmpty', [' \t'], true],
  ['isEmpty', ['0'], false],
  ['isIDCard', ['11010119900101123X'], true],
  ['isIDCard', ['110101900101123'], true],
  ['isIDCard', ['1101011990010112'], false],
  ['isMoneyOnLimited', [100_000_000], true],
  ['isMoneyOnLimited', ['-100000000'], true],
  ['isMoneyOnLimited', ['100000000.01'], false],
  ['isMoneyOnLimited', ['12abc'], true],
  ['isMoneyOnLimited', ['abc'], false],
  ['showPhone', ['13800138000'], '138****8000'],
  ['showPhone', ['1380013'], '1380013'],
  ['hexToRGBA', ['#FF5500', 0.5], 'rgba(255,85,0,0.5)'],
  ['hexToRGBA', ['#fff', 1], 'rgba(255,255,255,1)'],
  ['hexToRGBA', ['#1a2', 1], 'rgba(17,170,34,1)'],
  ['hexToRGBA', ['Red', 1], 'red'],
  ['hexToRGBA', [undefined, 1], undefined],
  ['isHexColor', ['#aBc'], true],
  ['isHexColor', ['#abcd'], false],
  ['isHexColor', ['#ab)'], false],
  ['isHexColor', [undefined], false],
] as const)('%s of %j', (name, args, expected) => {
  // The methods differ in their parameters, so the cast gives them one common signature; without
  // it the spread arguments wouldn't compile.
  expect((validUtil[name] as (...args: readonly unknown[]) => unknown)(...args)).toBe(expected)
})

test('a value that may not be seen', () => {
  expect([withPermissionValue(5, true), withPermissionValue(5, false)]).toEqual([5, '***'])
})
