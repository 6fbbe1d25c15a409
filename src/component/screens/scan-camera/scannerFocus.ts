import {type RefObject, useEffect, useRef, useState} from 'react'
import {Platform, TextInput, type TextInputInstance} from 'react-native'

/** In milliseconds: by then another field has taken the focus, if a finger went there. */
const settled = 200

/**
 * A scanner that is connected to a phone types into the focused field and nowhere else. So this one has the focus whenever
 * no other wants it, also below a dialog, whose button its Enter would press; the phone's own keys come up only for a
 * finger. In a browser signs are caught wherever they go.
 */
export function useScannerFocus(field: RefObject<TextInputInstance | null>, isFocused: boolean, isInFront: boolean) {
  const [isByHand, setByHand] = useState(false)
  const [timesLeft, setTimesLeft] = useState(0)
  const latest = useRef(isByHand)
  function show(isByHand: boolean) {
    latest.current = isByHand
    setByHand(isByHand)
  }
  const isPhone = Platform.OS !== 'web'
  useEffect(() => {
    if (!isPhone) return
    if (!isFocused || (isByHand && !isInFront)) return field.current?.blur()
    const take = () => TextInput.State.currentlyFocusedInput() || field.current?.focus()
    const timer = setTimeout(take, isByHand ? 0 : settled)
    return () => clearTimeout(timer)
  }, [field, isPhone, isFocused, isInFront, isByHand, timesLeft])
  return {
    // A field that has the focus already shows no keys: another one takes its place.
    key: String(isByHand),
    ...(isPhone && {
      showSoftInputOnFocus: isByHand,
      onPressIn: () => show(true),
      onBlur() {
        // Of the field that has just been replaced: nobody left it.
        if (latest.current !== isByHand) return
        show(false)
        setTimesLeft(times => times + 1)
      },
    }),
  }
}
