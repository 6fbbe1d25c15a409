import {createNavigationContainerRef, NavigationContainer, StackActions} from '@react-navigation/native'
import {cleanup, fireEvent, render, screen, waitFor} from '@testing-library/react'
import type {ComponentType} from 'react'
import {onTestFinished, vi} from 'vitest'
import {AppFrame} from '@/appFrame'
import {layers} from '@/component/dialogs/overlay/layers'
import {notice} from '@/component/dialogs/toast'
import type {ScreenNavigation} from '@/component/screens/screen'
import {useGlobalData} from '@/core/inject'
import {NavigationSvc} from '@/core/navigationSvc'
import {pushed} from '@/shell/navigators/pushed'
import {oncePerTap, Stack} from '@/shell/navigators/stack'
import {Codes} from '../../server/people/codes'
import type {House} from '../../server/request/operation'
import {onUnknownField} from '../../server/store/unknown'
import {asOwner} from '../server/factory'
import {appWithServer} from './appWithServer'

/**
 * The owner signed in to a new factory, or to the one that `begin` makes, such as `busyWeek`; all is put away after the
 * test. The date stands still: see `press`.
 */
export async function openPhone<Begun extends {house: House}>(begin?: () => Begun) {
  vi.useFakeTimers({toFake: ['Date']})
  onTestFinished(() => {
    cleanup()
    layers.clear()
    vi.restoreAllMocks()
    vi.useRealTimers()
  })
  // What isn't entered by the app may hold more than a screen sends.
  onUnknownField(undefined)
  const begun = begin?.()
  // Its owner has just had a code, and gets the next one after a minute that no faked clock brings.
  if (begun) begun.house.codes = new Codes()
  const app = appWithServer(begun?.house)
  await app.signIn()
  return {...(begun as Begun), ...app, ...asOwner(app.house)}
}
export type Phone = Awaited<ReturnType<typeof openPhone>>

const Home = () => null

/** The app's own stack with these screens over an empty one. Answers how to open them from outside. */
export function openScreens(screens: Record<string, ComponentType<any>>): ScreenNavigation {
  const root = createNavigationContainerRef<any>()
  render(
    <AppFrame>
      <NavigationContainer ref={root} onReady={() => useGlobalData(NavigationSvc).setNavigator(root.current)}>
        <Stack.Navigator screenOptions={pushed} UNSTABLE_router={oncePerTap}>
          {Object.entries({Home, ...screens}).map(([name, component]) => (
            <Stack.Screen key={name} name={name} component={component as never} />
          ))}
        </Stack.Navigator>
      </NavigationContainer>
    </AppFrame>,
  )
  return {push: (name, params) => root.dispatch(StackActions.push(name, params)), goBack: () => root.goBack()}
}

/** The newest button of that name: the screens below stay in the page. Needs a faked `Date`: a button rests a second. */
export async function press(name: string | RegExp) {
  vi.setSystemTime(Date.now() + 2000)
  const all = await screen.findAllByRole('button', {name})
  fireEvent.click(all.at(-1) as HTMLElement)
}

/** What can be read there, hidden or not: the screens below the newest one stay in the page. */
export function textOfPage() {
  const words: string[] = []
  const nodes = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT)
  while (nodes.nextNode()) words.push(nodes.currentNode.textContent ?? '')
  // Without the places where a long text may be broken.
  return words
    .join(' ')
    .replace(/[\u200b：]/g, '')
    .replace(/\s+/g, ' ')
}

let touched: Element | undefined

/**
 * Whatever is called so, or reads so: a row, a tab, a button of icons. The newest of them, but for the one that was touched
 * last: what it opens may be called the same. Needs a faked `Date`, as `press` does.
 */
export async function touch(name: string) {
  vi.setSystemTime(Date.now() + 2000)
  const isMeant = (element: Element) =>
    (element.getAttribute('aria-label') ?? element.textContent?.replace(/\u200b/g, '')) === name &&
    !(touched && element.contains(touched))
  touched = await waitFor(() => {
    const target = [...document.body.querySelectorAll('*')].findLast(isMeant)
    if (!target) throw new Error(`${name} is nowhere in: ${textOfPage()}`)
    // What the screen before has just saved keeps all out of reach for a second.
    if (notice.get()?.letsTouch === false) throw new Error(`${name} can't be touched yet`)
    return target
  })
  fireEvent.click(touched)
}

/** What a row can do besides being opened: a phone shows it when the row is pushed aside. */
export const rowsWithActions = () => screen.queryAllByRole('button', {name: '更多操作'})
export async function chooseAction(name: string, row = 0) {
  fireEvent.click(rowsWithActions()[row] as HTMLElement)
  fireEvent.click(await screen.findByRole('menuitem', {name}))
}
