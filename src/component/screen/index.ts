import {useNavigation, useRoute} from '@react-navigation/native'
import {useMemo} from 'react'
import {useLocalStore} from '@/core/inject'

export type ScreenNavigation = {push: (screen: string, params?: object) => void; goBack: () => void}

/** What a screen's table is told wherever it says something as a function. */
export type At<Store, Params = any> = {store: Store; navigation: ScreenNavigation; params: Params}

/** Something fixed, or worked out from the store. */
export type Told<T, Store> = T | ((at: At<Store>) => T)

export const told = <T, Store>(value: Told<T, Store>, at: At<Store>): T =>
  typeof value === 'function' ? (value as (at: At<Store>) => T)(at) : value

export function useAt<Store>(): At<Store> {
  const store = useLocalStore<Store>()
  const navigation = useNavigation() as unknown as ScreenNavigation
  const {params} = useRoute()
  return useMemo(() => ({store, navigation, params: params ?? {}}), [store, navigation, params])
}
