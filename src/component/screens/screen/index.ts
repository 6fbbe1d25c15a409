import {StackActions, useNavigation, useRoute} from '@react-navigation/native'
import {type ReactElement, useMemo, useState} from 'react'
import {useLocalStore} from '@/core/inject'

/** Every route adds its name here, so that a misspelt one is found before the app runs. */
// biome-ignore lint/suspicious/noEmptyInterface: filled where the routes are listed
export interface ScreenNames {}

export type ScreenNavigation = {push: (screen: keyof ScreenNames, params?: object) => void; goBack: () => void}

/**
 * What a table has drawn. A text needs its `Txt`: React Native fails over a bare one, also over the 0 or the empty text
 * that `count && …` leaves.
 */
export type Drawn = ReactElement | readonly Drawn[] | false | null | undefined

/** What a screen's table is told wherever it says something as a function. */
export type At<Store, Params = any> = {
  store: Store
  navigation: ScreenNavigation
  params: Params
  /** Closes this very screen. */
  close: () => boolean
}

/** Something fixed, or worked out from the store. */
export type Told<T, Store> = T | ((at: At<Store>) => T)

export const told = <T, Store>(value: Told<T, Store>, at: At<Store>): T =>
  typeof value === 'function' ? (value as (at: At<Store>) => T)(at) : value

/** `setUp` runs once, before anything is drawn or loaded; `given` stands over what the route brought. */
export function useAt<Store>(setUp?: (at: At<Store>) => void, given?: object): At<Store> {
  const store = useLocalStore<Store>()
  const navigation = useNavigation() as unknown as ScreenNavigation
  const {params} = useRoute()
  const close = useClose()
  // The same object as long as nothing in it has changed: rows that are given it are then not drawn anew.
  const at = useMemo(
    () => ({store, navigation, params: {...params, ...given}, close}),
    [store, navigation, params, given],
  )
  useState(() => setUp?.(at))
  return at
}

/**
 * `goBack` closes whatever is on top by then. This closes the screen that asked for it, also below another one, and
 * answers false where it is gone already or has nothing below.
 */
export function useClose() {
  const navigation = useNavigation()
  const {key: source} = useRoute()
  return function close() {
    const {key: target, routes} = navigation.getState() ?? {routes: []}
    const canClose = routes.findIndex(({key}) => key === source) > 0
    if (canClose) navigation.dispatch({...StackActions.pop(), source, target})
    return canClose
  }
}

/** A form, and what it is told, in which a record can be added that a list lacks. */
export type Adding = {screen: keyof ScreenNames; params?: {quickAddHandler?: object; [name: string]: unknown}}

/** Has a form add a record and answers it, or undefined where the user leaves the form without one. */
export const addOn = <Row = any>(navigation: ScreenNavigation, {screen, params}: Adding) =>
  new Promise<Row | undefined>(handler =>
    navigation.push(screen, {...params, quickAddHandler: {...params?.quickAddHandler, handler}}),
  )

type Handler = (...args: any[]) => unknown

/** Some callers hand over a function, others an object that holds it. */
export const handlerOf = (given?: Handler | {handler: Handler}) => (typeof given === 'object' ? given.handler : given)

/** What a list is told that chooses; some read in `selectedHandler` which of their records to offer. */
export type Choosing = {selectedHandler?: object; [name: string]: unknown}

/**
 * Has a list of records choose one, and closes it: `const client = await chooseFrom(navigation, 'ClientListScreen')`.
 * Nothing follows where the user goes back.
 */
export const chooseFrom = <Row = any>(
  navigation: ScreenNavigation,
  screen: keyof ScreenNames,
  {selectedHandler, ...params}: Choosing = {},
) =>
  new Promise<Row>(resolve => {
    let isChosen = false
    function handler(row: Row) {
      // A second tap would close the caller.
      if (!isChosen) navigation.goBack()
      isChosen = true
      resolve(row)
    }
    navigation.push(screen, {...params, selectedHandler: {...selectedHandler, handler}})
  })
