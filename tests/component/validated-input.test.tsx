// @vitest-environment happy-dom
import {act, cleanup, fireEvent, render, screen} from '@testing-library/react'
import {useState} from 'react'
import {Platform, View} from 'react-native'
import {afterEach, expect, onTestFinished, test, vi} from 'vitest'
import {PrimaryButton} from '@/component/basics/primary-button'
import {entersDown} from '@/component/forms/next-field'
import {NumberField} from '@/component/forms/number-field'
import {TypedInput} from '@/component/forms/typed-input'
import {InputValidatorType, int, moneyAmount, ValidatedInput, zeroToOne} from '@/component/forms/validated-input'
import {tidied} from '@/component/forms/validated-input/checks'

afterEach(cleanup)

const {money, numString} = InputValidatorType

// An empty text is no amount, int refuses even 2.0, and both ends of the range 0 to 1 are allowed.
test.each([
  [moneyAmount, ['12.50', '-5', '0'], ['12a', '', '1,000', '1 000', '.'], '请输入正确的数字'],
  [int, ['3', '-2'], ['3.5', '2.0'], '请输入整数'],
  [zeroToOne, ['0', '1', '0.25'], ['1.2', '-0.1'], '请输入0-1之间的数字'],
])('%o', (check, good, bad, errorMsg) => {
  for (const text of good) expect(check(text), text).toBe(undefined)
  for (const text of bad) expect(check(text), text).toEqual({errorMsg})
})

// Commas go only where they clearly separate thousands: 12,5 and 0,125 could be decimals and stay,
// to be refused later. The two long cases show that the text itself is tidied, since a number
// would lose digits above 2^53 and print 0.0000001 as 1e-7.
test.each([
  ['01.50', '1.5'],
  [' 12 ', '12'],
  ['12.', '12'],
  ['1,234,000', '1234000'],
  ['１，０００', '1000'],
  ['12,5', '12,5'],
  ['0,125', '0,125'],
  ['1.2.3', '1.2.3'],
  ['', ''],
  ['12345678901234567.10', '12345678901234567.1'],
  ['0.0000001', '0.0000001'],
])('a number typed as "%s" is left as "%s"', (text, tidy) => {
  expect(tidied(text, {keyboardType: 'decimal-pad'})).toBe(tidy)
})

test('digits that are no number, and texts, stay as they were typed', () => {
  // Leading zeros can be part of a code. They stay for numString even on a number pad, and in the
  // second case for want of a numeric keyboard.
  expect(tidied('0012', {keyboardType: 'number-pad', validatorType: numString})).toBe('0012')
  expect(tidied('0012', {validatorType: money})).toBe('0012')
})

/** Keeps the value as a number where it is one, as a screen with a total might. */
function Price({start = '', onChange}: {start?: string; onChange?: (text: string) => void}) {
  const [price, setPrice] = useState(start)
  return (
    <>
      <ValidatedInput
        title="单价"
        keyboardType="decimal-pad"
        validatorType={money}
        value={price}
        onChangeText={text => {
          onChange?.(text)
          // The parent keeps 12 for a typed 12. and so hands back a value other than the text. The
          // empty text is excepted, as Number would turn it into 0.
          setPrice(Number.isFinite(Number(text)) && text ? String(Number(text)) : text)
        }}
      />
      <button type="button" onClick={() => setPrice('99')}>
        套用
      </button>
    </>
  )
}

const field = () => screen.getByRole<HTMLInputElement>('textbox', {name: '单价'})
const type = (value: string) => fireEvent.change(field(), {target: {value}})

test('a field shows what was typed while it has the focus, and stays wrong when it is left so', () => {
  render(<Price />)
  field().focus()
  type('12.')
  // The parent holds 12 by now. If the field followed it, the point would vanish and 12.5 could
  // not be typed.
  expect(field().value).toBe('12.')
  type('12.5')
  type('12.5a')
  screen.getByText(/请输入正确的数字/)
  fireEvent.blur(field())
  // Leaving the field neither repairs the text nor hides the message.
  expect(field().value).toBe('12.5a')
  screen.getByText(/请输入正确的数字/)
})

test('a field that is entered again goes on from what it showed', () => {
  function Rounded() {
    // The parent rounds at each key, so 2.346 is held as 2.35. The field shows that only after it
    // has been left, and typing then goes on from 2.35.
    const [price, setPrice] = useState('')
    return <ValidatedInput title="单价" value={price} onChangeText={text => setPrice(Number(text).toFixed(2))} />
  }
  render(<Rounded />)
  field().focus()
  type('2.346')
  expect(field().value).toBe('2.346')
  // Moving the real focus updates state outside of fireEvent, hence act.
  act(() => field().blur())
  act(() => field().focus())
  expect(field().value).toBe('2.35')
})

test('a value that is set from elsewhere shows at once, also in the focused field', () => {
  render(<Price start="12.5" />)
  field().focus()
  type('7.')
  // A fired click does not move the focus, so the field still has it. 99 is not what came of
  // typing 7., so it replaces the text.
  fireEvent.click(screen.getByText('套用'))
  expect(field().value).toBe('99')
})

// Tidying happens on leaving a field, and it must not report a value that nobody touched.
test('a field that is only visited reports no change', () => {
  const changes: string[] = []
  render(<Price start="12.5" onChange={text => changes.push(text)} />)
  field().focus()
  fireEvent.blur(field())
  expect(changes).toEqual([])
})

test('Enter leads to the next field, past those that cannot be typed into', () => {
  render(
    <>
      <ValidatedInput title="单价" value="1" />
      <ValidatedInput title="编号" value="2" disabled />
      <input type="checkbox" />
      <ValidatedInput title="数量" value="3" />
    </>,
  )
  field().focus()
  // Both the disabled field and the checkbox lie between the two, and Enter has to skip them.
  fireEvent.keyDown(field(), {key: 'Enter'})
  expect(document.activeElement).toBe(screen.getByRole('textbox', {name: '数量'}))
})

test('in a table of materials Enter leads down the column, and from its end on', () => {
  const cell = (label: string) => <TypedInput label={label} text="" onChangeText={() => {}} />
  render(
    ['米', '千克'].map(unit => (
      <View key={unit} {...entersDown}>
        {cell(`数量/${unit}`)}
        {cell('单价')}
      </View>
    )),
  )
  const fields = screen.getAllByRole('textbox')
  fields[0]?.focus()
  const seen = [1, 2].map(() => {
    fireEvent.keyDown(document.activeElement as Element, {key: 'Enter'})
    return fields.indexOf(document.activeElement as HTMLElement)
  })
  // The fields are numbered row by row. From 0 Enter goes down to 2, the first field of the second
  // row; there is no row below, so the next step is simply the following field, 3.
  expect(seen).toEqual([2, 3])
})

/** Takes only numbers, as the weights of sizes do. */
function Weight({saved}: {saved: string[]}) {
  const [weight, setWeight] = useState('100')
  // Texts such as 1,000 are refused here, so the parent gets the number only once the field has
  // tidied it.
  const take = (text: string) => Number.isFinite(Number(text)) && setWeight(text)
  return (
    <>
      <ValidatedInput title="单价" keyboardType="decimal-pad" value={weight} onChangeText={take} />
      <TypedInput label="克重" keyboardType="decimal-pad" text={weight} onChangeText={take} />
      <PrimaryButton title="保存" onPress={() => saved.push(weight)} />
    </>
  )
}

test.each(['单价', '克重'])('of "1,000" a field that takes only numbers gets 1000, of "12,5" nothing: %s', name => {
  const saved: string[] = []
  vi.useFakeTimers()
  render(<Weight saved={saved} />)
  const weight = () => screen.getByRole<HTMLInputElement>('textbox', {name})
  const save = (text: string) => {
    // The two presses on 保存 have to lie more than a second apart, or the second might be dropped
    // as a double press.
    vi.advanceTimersByTime(1500)
    fireEvent.focus(weight())
    // Typing goes key by key, so 12,5 passes through 1 and 12, which the parent accepts on the
    // way.
    for (let end = 1; end <= text.length; end++) fireEvent.change(weight(), {target: {value: text.slice(0, end)}})
    expect(weight().value).toBe(text)
    fireEvent.blur(weight())
    fireEvent.click(screen.getByText('保存'))
  }
  save('12,5')
  // The 12 from halfway must not remain: the field is back at 100, and the press saves nothing.
  expect([weight().value, saved]).toEqual(['100', []])
  save('1,000')
  expect([weight().value, saved]).toEqual(['1000', ['1000']])
  vi.useRealTimers()
})

test.each([
  ['ios', null],
  ['android', 'numeric'],
] as const)('what may be below 0 is typed on a keypad with a minus (%s)', (system, keypad) => {
  vi.spyOn(Platform, 'OS', 'get').mockReturnValue(system as never)
  // The cleanup after each test does not restore the platform, so this test does it itself.
  onTestFinished(() => void vi.restoreAllMocks())
  render(<NumberField title="退款" value="-5" isSigned onChange={() => {}} />)
  // On iOS no input mode is set at all, while Android gets numeric.
  expect(screen.getByRole('textbox', {name: '退款'}).getAttribute('inputmode')).toBe(keypad)
})
