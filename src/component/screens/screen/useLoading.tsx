import {useEffect, useRef, useState} from 'react'
import {messageOf} from '@/component/dialogs/busy'
import {EmptyView} from '@/component/lists/empty-view'
import {Gone} from '@/core/gone'
import {useReading} from './useReading'

/**
 * Loads what a screen shows when it opens. `failure` then stands in its place, and offers to try again. What stands there
 * before the first answer can be used; what is loaded anew can't be, but for the way back.
 */
export function useLoading(load: () => Promise<unknown>) {
  const [state, setState] = useState<'loading' | 'loaded' | 'failed'>('loading')
  const [reason, setReason] = useState<unknown>()
  const read = useReading()
  const hasLoaded = useRef(false)
  const newest = useRef(0)
  async function reload() {
    const mine = ++newest.current
    setState('loading')
    const end = (state: 'loaded' | 'failed', reason?: unknown) => {
      if (mine !== newest.current) return
      hasLoaded.current ||= state === 'loaded'
      setReason(reason)
      setState(state)
    }
    // The page says it, with the way to try again: a dialog would say it twice.
    const settle = () =>
      load().then(
        () => end('loaded'),
        error => end('failed', error),
      )
    await read(settle, {letsTouch: hasLoaded.current ? 'back' : true})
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
  return {reload, failure, isLoading: state === 'loading'}
}
