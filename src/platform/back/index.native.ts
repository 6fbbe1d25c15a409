import {BackHandler} from 'react-native'

/** `handler` answers whether it has dealt with the press of the back key; the newest is asked first. */
export function onBack(handler: () => boolean): () => void {
  const listener = BackHandler.addEventListener('hardwareBackPress', handler)
  return () => listener.remove()
}
