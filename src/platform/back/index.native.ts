import {BackHandler} from 'react-native'

export type BackBy = 'back' | 'escape'

/** `handler` answers whether it has dealt with the press of the back key; the newest is asked first. */
export function onBack(handler: (by: BackBy) => boolean): () => void {
  const listener = BackHandler.addEventListener('hardwareBackPress', () => handler('back'))
  return () => listener.remove()
}

/** A phone keeps no pages of the last user. */
export function beginVisit(_arrives?: boolean) {}
