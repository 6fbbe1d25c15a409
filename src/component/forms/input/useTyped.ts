import {useRef, useState} from 'react'
import {plainNumber} from '@/core/typedNumber'

/**
 * What a field shows whose owner keeps its value. All that was typed stays as long as the field has the focus, also
 * where the owner keeps it in another form or not at all: 12 is then not made of "1e2". A value that is changed from
 * elsewhere takes its place.
 */
export function useTyped(kept: string) {
  const [typed, setTyped] = useState<string>()
  const answer = useRef<string>(undefined)
  // The owner's answer comes with the drawing that follows the typing.
  if (typed !== undefined) answer.current ??= kept
  const isShown = typed !== undefined && (kept === answer.current || isSameNumber(typed, kept))
  return {
    text: isShown ? typed : kept,
    isTyped: isShown,
    type(text: string) {
      answer.current = undefined
      setTyped(text)
    },
    /** When the field is left, or its value was set by something else than typing. */
    end() {
      answer.current = undefined
      setTyped(undefined)
    },
  }
}

function isSameNumber(a: string, b: string) {
  const number = plainNumber(a)
  return number !== undefined && number === plainNumber(b)
}
