import {useCallback} from 'react'
import type {busy} from '@/component/dialogs/busy'
import type {PagedStore} from '@/component/lists/paged-store'
import {useReading} from '@/component/screens/screen/useReading'

/** Reads rows. A list that is empty says itself what has failed: a dialog would say it twice. */
export function useRowLoading(store: PagedStore<any, any>) {
  const read = useReading()
  return useCallback(
    (work: () => Promise<void>, options?: Parameters<typeof busy>[1]) =>
      void read(async () => {
        try {
          await work()
        } catch (error) {
          if (store.source.length) throw error
        }
      }, options),
    [store, read],
  )
}
