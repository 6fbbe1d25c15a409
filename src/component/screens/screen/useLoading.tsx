import {useEffect, useState} from 'react'
import {busy} from '@/component/dialogs/busy'
import {EmptyView} from '@/component/lists/empty-view'

/** Loads what a screen shows when it opens. `failure` then stands in its place, and offers to try again. */
export function useLoading(load: () => Promise<unknown>) {
  const [state, setState] = useState<'loading' | 'loaded' | 'failed'>('loading')
  async function reload() {
    setState('loading')
    setState((await busy(load)) ? 'loaded' : 'failed')
  }
  useEffect(() => {
    reload()
  }, [])
  const failure = state === 'failed' && (
    <EmptyView emptyViewType="ERROR" desc="加载失败" containReload onReloadHandler={reload} />
  )
  return {reload, failure, isLoading: state === 'loading'}
}
