import {useRef} from 'react'
import {Platform, type TextInputInstance} from 'react-native'
import {filterSpaceChar} from './mobile'

/**
 * For a field that groups what is typed: a browser puts the caret at the end of a text that was changed on the way,
 * though the user mends a figure in its middle. It goes back behind the same figure.
 */
export function useKeptCaret() {
  const input = useRef<TextInputInstance>(null)
  function keepCaret() {
    if (Platform.OS !== 'web') return
    const field = input.current as unknown as HTMLInputElement
    const figures = filterSpaceChar(field.value.slice(0, field.selectionStart ?? undefined)).length
    queueMicrotask(() => {
      const place = field.value.match(new RegExp(`^(\\s*\\S){${figures}}`))?.[0].length ?? 0
      field.setSelectionRange(place, place)
    })
  }
  return {input, keepCaret}
}
