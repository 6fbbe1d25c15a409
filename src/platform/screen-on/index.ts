import {activateKeepAwakeAsync, deactivateKeepAwake} from 'expo-keep-awake'
import {AppState} from 'react-native'

let lastTag = 0

/**
 * The screen stays on until the answered function is called, as where nobody touches the phone while it works. Some
 * browsers can't do it: there it goes off as always.
 */
export function keepScreenOn(): () => void {
  const tag = `factory ${++lastTag}`
  let asked = Promise.resolve()
  const ask = (change: typeof activateKeepAwakeAsync) => {
    asked = asked.then(() => change(tag)).catch(error => qxlog(`screen: ${error}`))
  }
  ask(activateKeepAwakeAsync)
  // A browser forgets it while another of its pages is in front.
  const heard = AppState.addEventListener('change', state => state === 'active' && ask(activateKeepAwakeAsync))
  return () => {
    heard.remove()
    ask(deactivateKeepAwake)
  }
}
