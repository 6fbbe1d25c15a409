import {useEffect, useRef, useState} from 'react'
import {Keyboard, Platform, type TextInputInstance} from 'react-native'
import {plainNumber, problemOf, type Rules, tidied} from './checks'

type Options = Rules & {
  value: string
  onChangeText?: (text: string) => void
  onBlur?: () => void
  autoFocus?: boolean
}

/** Whoever keeps the value may keep it as a number: "12." and 12 are then the same entry. */
function isSameEntry(typed: string, value: string) {
  const number = plainNumber(typed)
  return typed === value || (number !== undefined && number === plainNumber(value))
}

/** What a field shows while it is typed into and after it was left, and what is wrong with it. */
export function useEntry({value, onChangeText, onBlur, autoFocus, ...rules}: Options) {
  const input = useRef<TextInputInstance>(null)
  const lastNumber = useRef('')
  const [isFocused, setFocused] = useState(false)
  const [lastTyped, setLastTyped] = useState<string>()
  // A value that was changed from elsewhere, or a refused entry, takes the typed text's place.
  const typed = lastTyped !== undefined && isSameEntry(lastTyped, value) ? lastTyped : undefined
  const text = (isFocused ? typed : undefined) ?? value

  function change(next: string) {
    setLastTyped(next)
    lastNumber.current = (next && plainNumber(next)) ?? lastNumber.current
    onChangeText?.(next)
  }

  function focus() {
    setFocused(true)
    lastNumber.current = plainNumber(value) ?? ''
  }

  function leave() {
    setFocused(false)
    const tidy = tidied(text, lastNumber.current, rules)
    if (tidy && tidy !== text) change(tidy)
    onBlur?.()
  }

  useEffect(() => {
    if (!isFocused) return
    // Android leaves the focus where it is when the keyboard is put away.
    const listener = Keyboard.addListener('keyboardDidHide', () => input.current?.blur())
    return () => listener.remove()
  }, [isFocused])

  useEffect(() => {
    if (!autoFocus || Platform.OS !== 'android') return
    // While its screen is still coming in, a field gets no keyboard.
    const timer = setTimeout(() => input.current?.focus(), 300)
    return () => clearTimeout(timer)
  }, [autoFocus])

  const error = typed === undefined ? undefined : problemOf(typed, rules)
  return {input, text, error, isFocused, change, focus, leave}
}
