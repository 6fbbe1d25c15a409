import {NavigationContext} from '@react-navigation/native'
import {useContext, useEffect, useRef} from 'react'
import {AppState} from 'react-native'

/** The user is back from another screen, or has taken the phone up again. */
export type SeenAgain = 'back' | 'taken up'

/**
 * `load` runs whenever the screen is seen again: what it shows may have changed meanwhile. Nobody has asked for it, so it
 * is to be quiet, and what fails leaves what is there.
 */
export function useSeenAgain(load: (how: SeenAgain) => unknown) {
  // A sheet has none.
  const navigation = useContext(NavigationContext)
  const latest = useRef(load)
  latest.current = load
  useEffect(() => {
    // The first time that a screen is in front nobody comes back to it, unless it was made behind others, as tabs are.
    let wasLeft = navigation?.isFocused() === false
    const stops = [
      navigation?.addListener('blur', () => {
        wasLeft = true
      }),
      navigation?.addListener('focus', () => {
        if (wasLeft) latest.current('back')
        wasLeft = false
      }),
    ]
    const heard = AppState.addEventListener('change', state => {
      if (state === 'active' && navigation?.isFocused() !== false) latest.current('taken up')
    })
    return () => {
      heard?.remove()
      for (const stop of stops) stop?.()
    }
  }, [navigation])
}
