import {type ComponentType, useCallback, useEffect, useState} from 'react'
import {Page} from '@/component/basics/page'
import {EmptyView} from '@/component/lists/empty-view'
import {renewApp} from '@/platform/renew'
import {hideSplash} from '@/platform/splash'

/**
 * A part of the app whose code is fetched when it is first shown, so that what comes before it starts at once. When
 * the network is gone it says so and offers to try again.
 */
export function later<Props extends object>(load: () => Promise<ComponentType<Props>>) {
  let loaded: ComponentType<Props> | undefined
  return function Later(props: Props) {
    const [Part, setPart] = useState(() => loaded)
    const [isFailed, setFailed] = useState(false)
    const fetchPart = useCallback(async () => {
      setFailed(false)
      try {
        loaded = await load()
        setPart(() => loaded)
      } catch (error) {
        qxlog(`later: ${error}`)
        setFailed(true)
        hideSplash()
      }
    }, [])
    useEffect(() => {
      if (!Part) fetchPart()
    }, [fetchPart])
    const tryAgain = () => void renewApp().catch(error => qxlog(`later: ${error}`))
    if (Part) return <Part {...props} />
    if (!isFailed) return null
    return (
      <Page>
        <EmptyView emptyViewType="ERROR" desc="网络不可用，请检查网络后重试" containReload onReloadHandler={tryAgain} />
      </Page>
    )
  }
}
