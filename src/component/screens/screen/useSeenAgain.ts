import {useIsFocused} from '@react-navigation/native'
import {useEffect, useRef} from 'react'

/** `load` runs whenever the screen is in front again: what it shows may have changed meanwhile. */
export function useSeenAgain(load: () => void) {
  const isFocused = useIsFocused()
  const isNew = useRef(true)
  useEffect(() => {
    if (isFocused && !isNew.current) load()
    isNew.current = false
  }, [isFocused])
}
