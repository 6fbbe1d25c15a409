import {useEffect, useRef, useState} from 'react'
import {Keyboard, Platform, type TextInputInstance} from 'react-native'
import {useTyped} from '@/component/forms/input'
import {holdsNumber, problemOf, type Rules, refusalOf, tidied} from './checks'

type Options = Rules & {
  value: string
  onChangeText?: (text: string) => void
  onBlur?: () => void
  autoFocus?: boolean
}

/** What a field shows while it is typed into and after it was left, and what is wrong with it. */
export function useEntry({value, onChangeText, onBlur, autoFocus, ...rules}: Options) {
  const input = useRef<TextInputInstance>(null)
  const [isFocused, setFocused] = useState(false)
  const field = useTyped(value)
  const text = isFocused ? field.text : value

  function change(next: string) {
    field.type(next)
    onChangeText?.(next)
  }

  function focus() {
    setFocused(true)
    // One goes on from what stood there at rest, as where a price was rounded.
    if (field.text !== value) field.end()
  }

  function leave() {
    setFocused(false)
    const tidy = tidied(text, rules)
    if (tidy !== text) change(tidy)
    else if (holdsNumber(rules)) field.refuse(change)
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

  // On its way to 1,000 a text is no number for a while.
  const check = isFocused || !text ? problemOf : refusalOf
  const error = field.isTyped && field.text === text ? check(text, rules) : undefined
  return {input, text, error, isFocused, change, focus, leave}
}
