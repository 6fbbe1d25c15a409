import {useEffect, useRef, useState} from 'react'
import {Keyboard, Platform, type TextInputInstance} from 'react-native'
import {dropPress} from '@/component/basics/primary-button'
import {Toast} from '@/component/dialogs/toast'
import {useTyped} from '@/component/forms/input'
import {plainNumber} from '@/core/typedNumber'
import {problemOf, type Rules, tidied} from './checks'

type Options = Rules & {
  value: string
  onChangeText?: (text: string) => void
  onBlur?: () => void
  autoFocus?: boolean
}

/** What a field shows while it is typed into and after it was left, and what is wrong with it. */
export function useEntry({value, onChangeText, onBlur, autoFocus, ...rules}: Options) {
  const input = useRef<TextInputInstance>(null)
  const lastNumber = useRef('')
  const [isFocused, setFocused] = useState(false)
  const field = useTyped(value)
  const text = isFocused ? field.text : value

  function change(next: string) {
    field.type(next)
    lastNumber.current = (next && plainNumber(next)) ?? lastNumber.current
    onChangeText?.(next)
  }

  function focus() {
    setFocused(true)
    // One goes on from what stood there at rest, as where a price was rounded.
    if (field.text !== value) field.end()
    lastNumber.current = plainNumber(value) ?? ''
  }

  function leave() {
    setFocused(false)
    const tidy = tidied(text, lastNumber.current, rules)
    if (tidy && tidy !== text) {
      change(tidy)
      if (plainNumber(text) === undefined) {
        Toast.show(`“${text}”不是数字，已恢复为${tidy}`)
        dropPress()
      }
    }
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

  const error = field.isTyped && field.text === text ? problemOf(text, rules) : undefined
  return {input, text, error, isFocused, change, focus, leave}
}
