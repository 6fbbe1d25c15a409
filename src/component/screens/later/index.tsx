import {type ComponentType, useCallback, useEffect, useState} from 'react'
import {Page} from '@/component/basics/page'
import {EmptyView} from '@/component/lists/empty-view'
import {renewApp} from '@/platform/renew'
import {hideSplash} from '@/platform/splash'

type Options<Props> = {
  /** The part itself where its code has been fetched already. */
  atOnce?: () => ComponentType<Props> | undefined
  /** Stands in its place until it is there. */
  Header?: ComponentType
  /** Shows the same, also where the rest can't be had. */
  Meanwhile?: ComponentType<Props>
}

/**
 * A part of the app whose code is fetched when it is first shown, so that what comes before it starts at once. When
 * the network is gone it says so and offers to try again.
 */
export function later<Props extends object>(
  load: () => Promise<ComponentType<Props>>,
  {atOnce, Header, Meanwhile}: Options<Props> = {},
) {
  let loaded: ComponentType<Props> | undefined
  return function Later(props: Props) {
    const [Part, setPart] = useState(() => loaded ?? atOnce?.())
    const [isFailed, setFailed] = useState(false)
    const fetchPart = useCallback(async () => {
      try {
        loaded = await load()
        setPart(() => loaded)
        return true
      } catch (error) {
        qxlog(`later: ${error}`)
        setFailed(true)
        hideSplash()
        return false
      }
    }, [])
    useEffect(() => {
      if (!Part) fetchPart()
    }, [fetchPart])
    /** Where it still can't be had although the server answers, the app has been renewed since it was opened. */
    const tryAgain = async () => {
      if (!(await fetchPart())) await renewApp().catch(error => qxlog(`later: ${error}`))
    }
    if (Part) return <Part {...props} />
    if (Meanwhile) return <Meanwhile {...props} />
    if (!isFailed)
      return Header ? (
        <Page>
          <Header />
        </Page>
      ) : null
    return (
      <Page>
        {Header && <Header />}
        <EmptyView emptyViewType="ERROR" desc="网络不可用，请检查网络后重试" containReload onReloadHandler={tryAgain} />
      </Page>
    )
  }
}
