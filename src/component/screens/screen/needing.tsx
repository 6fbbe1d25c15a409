import {useRoute} from '@react-navigation/native'
import type {ComponentType} from 'react'
import {Page} from '@/component/basics/page'
import {EmptyView} from '@/component/lists/empty-view'
import {NavigationHeader} from '@/component/screens/navigation-header'

/** What a screen can't do without, by the names of its parameters. */
export type Needing = {needs?: readonly string[]}

/** A screen that is nothing without a record says 没有找到 when it is opened without one, by an old link for example. */
export function needing<P extends object>(needs: readonly string[], Screen: ComponentType<P>) {
  function Found(props: P) {
    const params = {...useRoute().params} as Record<string, unknown>
    if (needs.every(name => params[name] !== undefined)) return <Screen {...props} />
    return (
      <Page>
        <NavigationHeader />
        <EmptyView desc="没有找到" />
      </Page>
    )
  }
  return Object.assign(Found, {needs}) as ComponentType<P> & Needing
}
