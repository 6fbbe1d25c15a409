import {useEffect, useState} from 'react'
import {busy, messageOf} from '@/component/dialogs/busy'
import {EmptyView} from '@/component/lists/empty-view'

/** Loads what a screen shows when it opens. `failure` then stands in its place, and offers to try again. */
export function useLoading(load: () => Promise<unknown>) {
  const [state, setState] = useState<'loading' | 'loaded' | 'failed'>('loading')
  const [reason, setReason] = useState('')
  async function reload() {
    setState('loading')
    // The page says it, with the way to try again: a dialog would say it twice.
    const failed = (error: unknown) => {
      setReason(messageOf(error))
      return true
    }
    const hasFailed = await busy(() => load().then(() => false, failed))
    setState(hasFailed?.value === false ? 'loaded' : 'failed')
  }
  useEffect(() => {
    reload()
  }, [])
  const failure = state === 'failed' && (
    <EmptyView emptyViewType="ERROR" desc={reason || '加载失败'} containReload onReloadHandler={reload} />
  )
  return {reload, failure, isLoading: state === 'loading'}
}
