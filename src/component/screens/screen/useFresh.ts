import {NavigationContext} from '@react-navigation/native'
import {useContext, useEffect, useRef} from 'react'
import {AppState} from 'react-native'
import {isChanging} from '@/core/api/heard'
import {EventTypes, emitter} from '@/core/events'

/** In milliseconds. Of changes that follow each other, as when bundles are scanned, only the last is heard. */
const pause = 300

/**
 * Keeps what a screen shows as it is by now: `load` runs when the screen is seen again, when the phone is taken up, and
 * after each change (it is then told so) while the screen is in front. Nobody has asked for it: it is to be quiet, what fails
 * leaves what is there, and what the user has opened, chosen or typed stays.
 */
export function useFresh(load: (hasChanged: boolean) => unknown) {
  // A sheet has none.
  const navigation = useContext(NavigationContext)
  const latest = useRef(load)
  latest.current = load
  useEffect(() => {
    let change: ReturnType<typeof setTimeout> | undefined
    async function look(hasChanged = false) {
      clearTimeout(change)
      try {
        if (navigation?.isFocused() !== false) await latest.current(hasChanged)
      } catch (error) {
        qxlog(`not read anew: ${error}`)
      }
    }
    // The first time that a screen is in front nobody comes back to it, unless it was made behind others, as tabs are.
    let wasLeft = navigation?.isFocused() === false
    const stops = [
      navigation?.addListener('blur', () => {
        wasLeft = true
      }),
      navigation?.addListener('focus', () => {
        if (wasLeft) look()
        wasLeft = false
      }),
    ]
    const heard = [
      AppState.addEventListener('change', state => state === 'active' && look()),
      emitter.addListener(EventTypes.PerhapsOutdatedEvent, () => {
        clearTimeout(change)
        change = setTimeout(() => isChanging() || look(true), pause)
      }),
    ]
    // On a PC the window may have stood in sight beside another.
    const takeUp = () => void look()
    globalThis.addEventListener?.('focus', takeUp)
    return () => {
      globalThis.removeEventListener?.('focus', takeUp)
      clearTimeout(change)
      for (const listener of heard) listener?.remove()
      for (const stop of stops) stop?.()
    }
  }, [navigation])
}
