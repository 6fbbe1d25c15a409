import {Keyboard} from 'react-native'
import {alertConfirm} from '@/component/dialogs/alert'
import {busy, messageOf} from '@/component/dialogs/busy'
import {Toast} from '@/component/dialogs/toast'
import {useLeaveGuard} from '@/component/screens/leave-guard'
import {type At, type Told, told} from '@/component/screens/screen'
import type {ApiResult} from '@/core/request/client'
import type {EditStore} from './editStore'
import {useQuickAdd} from './useQuickAdd'

export type SaveTable<S> = {
  /** Said when it is saved; what follows waits until that has gone. */
  saved?: string | ((answer: ApiResult) => string)
  /** What the caller is told: its `completionHandler`, and its `quickAddHandler` where it wants a new record back. */
  result?: (answer: ApiResult, at: At<S>) => unknown
  /** Printing, sharing. What fails there is offered again by itself: the record is saved already. */
  after?: (answer: ApiResult, at: At<S>) => Promise<unknown>
  /** Whether the screen then closes, as it does where nothing is said; otherwise it is ready for the next record. */
  closes?: Told<boolean, S>
}

/**
 * Saves what the store holds: one press, one record. The button is dead, and the screen stays, until all that follows
 * is done.
 */
export function useSave<S extends EditStore<any, any>>(at: At<S>, table: SaveTable<S>, reopen: () => unknown) {
  const {store, params} = at
  const close = useLeaveGuard({hasChanged: store.isReady && store.hasChanged, isHeld: store.isSaving})
  const tellQuickAdd = useQuickAdd(params.quickAddHandler)

  async function follow(answer: ApiResult) {
    const result = table.result?.(answer, at)
    const closes = told(table.closes ?? true, at)
    const message = typeof table.saved === 'function' ? table.saved(answer) : table.saved
    if (message) await Toast.success(message, 1)
    await untilDone(async () => table.after?.(answer, at))
    const isClosed = closes && close()
    tellQuickAdd?.(result)
    params.completionHandler?.(result)
    if (!isClosed) await reopen()
    return isClosed
  }

  return async function save() {
    if (store.isSaving) return
    store.setSaving(true)
    Keyboard.dismiss()
    let isClosed = false
    try {
      const saved = await busy(() => store.save())
      isClosed = !!saved && (await follow(saved.value))
    } finally {
      // A closing screen can be seen for a moment longer; its button stays dead.
      if (!isClosed) store.setSaving(false)
    }
  }
}

/** Or until the user gives up what fails. */
async function untilDone(work: () => Promise<unknown>): Promise<void> {
  try {
    await work()
  } catch (error) {
    const options = {title: '已保存', cancleTitle: '不用了', confirmTitle: '重试'}
    if (await alertConfirm(messageOf(error), undefined, undefined, options)) await untilDone(work)
  }
}
