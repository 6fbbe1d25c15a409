import {useEffect, useRef, useState} from 'react'
import {messageOf} from '@/component/dialogs/busy'
import {EmptyView} from '@/component/lists/empty-view'
import {NotUpdated} from '@/component/lists/not-updated'
import {Gone} from '@/core/gone'
import {useReading} from './useReading'

type State = 'loading' | 'loaded' | 'failed' | 'outdated'

/**
 * Loads what a screen shows when it opens. `failure` then stands in its place, and offers to try again. What stands there
 * before the first answer can be used; what is loaded anew can't be, but for the way back. `refresh` is for `useFresh`: what
 * was there stays, and where that fails `outdated` says so above it.
 */
export function useLoading(load: () => Promise<unknown>) {
  const [state, setState] = useState<State>('loading')
  const [reason, setReason] = useState<unknown>()
  const read = useReading()
  const hasLoaded = useRef(false)
  const newest = useRef(0)
  // The page says what has failed, with the way to try again: a dialog would say it twice.
  function attempt(failed: State) {
    const mine = ++newest.current
    const end = (state: State, reason?: unknown) => {
      if (mine !== newest.current) return
      hasLoaded.current ||= state === 'loaded'
      setReason(reason)
      setState(state)
    }
    return load().then(
      () => end('loaded'),
      error => end(hasLoaded.current ? failed : 'failed', error),
    )
  }
  async function reload() {
    setState('loading')
    await read(() => attempt('failed'), {letsTouch: hasLoaded.current ? 'back' : true})
  }
  useEffect(() => {
    reload()
  }, [])
  const desc = messageOf(reason) || '加载失败'
  const failure =
    state === 'failed' &&
    (reason instanceof Gone ? (
      <EmptyView desc={desc} />
    ) : (
      <EmptyView emptyViewType="ERROR" desc={desc} containReload onReloadHandler={reload} />
    ))
  const outdated = state === 'outdated' && <NotUpdated isAbove onRetry={reload} />
  return {reload, refresh: () => attempt('outdated'), failure, outdated, isLoading: state === 'loading'}
}
