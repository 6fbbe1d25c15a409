import {useRef, useState} from 'react'
import {dropPress} from '@/component/basics/primary-button'
import {Toast} from '@/component/dialogs/toast'
import {plainNumber} from '@/core/typedNumber'

/**
 * What a field shows whose owner keeps its value. All that was typed stays as long as the field has the focus, also
 * where the owner keeps it in another form or not at all: 12 is then not made of "1e2". A value that is changed from
 * elsewhere takes its place.
 */
export function useTyped(kept: string) {
  const [typed, setTyped] = useState<string>()
  const answer = useRef<string>(undefined)
  const before = useRef(kept)
  // The owner's answer comes with the drawing that follows the typing.
  if (typed !== undefined) answer.current ??= kept
  const isShown = typed !== undefined && (kept === answer.current || isSameNumber(typed, kept))
  return {
    text: isShown ? typed : kept,
    isTyped: isShown,
    type(text: string) {
      if (typed === undefined) before.current = kept
      answer.current = undefined
      setTyped(text)
    },
    /**
     * When the field of a number is left: where its owner has not taken what was typed, he gets back what stood there.
     * The part that he did take is another number.
     */
    refuse(change: (text: string) => void) {
      if (!isShown || typed === kept || typed === '' || plainNumber(typed) !== undefined) return
      Toast.show(`“${typed}”不是数字，请重新输入`)
      dropPress()
      if (kept !== before.current) change(before.current)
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
