import Keyboard from 'lucide-react-native/icons/keyboard'
import {useEffect, useRef, useState} from 'react'
import {Platform, StyleSheet, type TextInputInstance, View} from 'react-native'
import {DefaultTheme} from '@/component/basics/theme'
import {Input, takeFocus} from '@/component/forms/input'
import {useScannerFocus} from './scannerFocus'

const {colors, radius} = DefaultTheme

type Props = {
  /** Whether it gets what is typed without having been touched: whoever scans on under a dialog loses no code. */
  isFocused: boolean
  /** Nothing lies over it. */
  isInFront: boolean
  /** In place of the camera: it has the focus at once. */
  isAlone: boolean
  /** While the answer stands in its place. */
  isCovered: boolean
  onCode: (text: string) => void
}

/** Where a field takes Chinese, the phone's input method makes 发票 of a scanner's FP. */
const plainKeyboard = Platform.select({android: 'email-address', ios: 'ascii-capable'} as const)

/**
 * For scanners that type what they read, and for hands. It stays ready for the next code after each Enter. In a browser it
 * loses the focus to an input method: what is typed beside all fields arrives as it is.
 */
export function TypedCode({isFocused, isInFront, isAlone, isCovered, onCode}: Props) {
  const field = useRef<TextInputInstance>(null)
  const [text, setText] = useState('')
  // A scanner's next sign comes before the last one is drawn.
  const typed = useRef('')
  function type(text: string) {
    typed.current = text
    setText(text)
  }
  function submit() {
    onCode(typed.current)
    type('')
  }
  useKeys(isFocused, event => {
    const target = event.target as HTMLElement
    const sign = signOf(event)
    if (target.matches('input, textarea')) {
      const isCode = target === (field.current as unknown) ? !!sign : isNumberField(target) && /[a-z]/i.test(sign)
      if (!isCode || !isByMethod(event)) return
      takeFocus(target)
    }
    if (sign) type(typed.current + sign)
    // Enter then presses a button.
    else if (!typed.current) return
    else if (event.code === 'Enter' || event.key === 'Enter') submit()
    else if (event.key === 'Backspace') type(typed.current.slice(0, -1))
    else return
    event.preventDefault()
    event.stopPropagation()
  })
  useEffect(() => {
    if (isAlone) field.current?.focus()
  }, [isAlone])
  const {key, ...focus} = useScannerFocus(field, isFocused, isInFront)
  return (
    <View style={isAlone ? styles.alone : [styles.line, isCovered && {opacity: 0}]}>
      <Keyboard size={18} strokeWidth={1.75} color={isAlone ? colors.tertiaryInfoColor : colors.depthBgInfoColor} />
      <Input
        key={key}
        {...focus}
        ref={field}
        aria-label="条码"
        placeholder="扫码枪扫描或手动输入条码"
        placeholderTextColor={isAlone ? colors.placeholderColor : 'rgba(255, 255, 255, 0.8)'}
        autoCapitalize="none"
        autoCorrect={false}
        autoComplete="off"
        keyboardType={plainKeyboard}
        submitBehavior="submit"
        // The browser's part of React Native knows only the older name.
        {...{blurOnSubmit: false}}
        value={text}
        onChangeText={type}
        onSubmitEditing={submit}
        style={[styles.input, !isAlone && {color: colors.depthBgInfoColor}]}
      />
    </View>
  )
}

const isNumberField = (field: HTMLElement) => /^(numeric|decimal)$/.test(field.inputMode)

/** An input method has the key, and tells only where it is. */
const isByMethod = ({isComposing, keyCode}: KeyboardEvent) => isComposing || keyCode === 229

/** What a key types, if anything: "KeyF", "Digit5", "Minus". */
function signOf(event: KeyboardEvent) {
  const {key, code, ctrlKey, metaKey, altKey} = event
  if (ctrlKey || metaKey || altKey) return ''
  if (isByMethod(event)) return code === 'Minus' ? '-' : (/^(?:Key|Digit|Numpad)(\w)$/.exec(code)?.[1] ?? '')
  return key.length === 1 && key !== ' ' ? key : ''
}

/**
 * A scanner at a computer types wherever the focus is, and ends with Enter: on a button that was just clicked, that
 * would press it once more.
 */
function useKeys(isHeard: boolean, onKey: (event: KeyboardEvent) => void) {
  const latest = useRef(onKey)
  latest.current = onKey
  useEffect(() => {
    if (Platform.OS !== 'web' || !isHeard) return
    const hear = (event: KeyboardEvent) => latest.current(event)
    document.addEventListener('keydown', hear, true)
    return () => document.removeEventListener('keydown', hear, true)
  }, [isHeard])
}

const row = {height: 44, flexDirection: 'row', alignItems: 'center', gap: 8, paddingHorizontal: 12} as const

const styles = StyleSheet.create({
  line: {...row, backgroundColor: 'rgba(0, 0, 0, 0.35)'},
  alone: {
    ...row,
    marginHorizontal: 12,
    // The answer stands below.
    marginBottom: 52,
    borderRadius: radius.radiusSm,
    backgroundColor: colors.primaryBackgroundColor,
  },
  input: {flex: 1, height: 44, fontSize: 15},
})
