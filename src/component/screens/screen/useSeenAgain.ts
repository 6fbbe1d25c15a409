import {useIsFocused} from '@react-navigation/native'
import {useEffect, useRef} from 'react'
import {AppState} from 'react-native'
import {DateUtils} from '@/core/date'

/**
 * `load` runs whenever the screen is in front again: what it shows may have changed meanwhile. It also runs where the phone
 * is taken up on another day: 近7天 ends today. `onlyNextDay` leaves it at that, also for who comes back to the screen.
 */
export function useSeenAgain(load: () => unknown, {onlyNextDay = false} = {}) {
  const isFocused = useIsFocused()
  const isNew = useRef(true)
  const day = useRef(DateUtils.currentDate())
  useEffect(() => {
    const isAgain = !isNew.current
    isNew.current = false
    if (!isFocused) return
    function look(always = false) {
      const today = DateUtils.currentDate()
      if (always || today !== day.current) load()
      day.current = today
    }
    look(isAgain && !onlyNextDay)
    const heard = AppState.addEventListener('change', state => state === 'active' && look())
    return () => heard?.remove()
  }, [isFocused])
}
