import {observable, runInAction} from 'mobx'
import {onGlobalDataClear} from '@/core/inject'

/** What can be touched while it stands there: all, the header's way back, or nothing. */
export type LetsTouch = boolean | 'back'
type Notice = {text: string; busy: boolean; letsTouch: LetsTouch}

/** The one short message or busy sign in the middle of the screen. A new one takes the place of the old one. */
export const notice = observable.box<Notice | null>(null, {deep: false})

function show(next: Notice | null) {
  runInAction(() => notice.set(next))
}

/** Settles, and calls `onClose`, when the message has had its time. */
async function message(text: string, seconds = 2, letsTouch: LetsTouch = true, onClose?: () => void) {
  const mine = {text, busy: false, letsTouch}
  show(mine)
  await new Promise(resolve => setTimeout(resolve, seconds * 1000))
  if (notice.get() === mine) show(null)
  onClose?.()
}

export const Toast = {
  /**
   * Stays until `dismiss` or until another toast takes its place. Answers how to take away this very sign, and not what
   * stands there by then.
   */
  loading(text = '加载中', letsTouch: LetsTouch = false) {
    const mine = {text, busy: true, letsTouch}
    // What a save keeps out of reach stays so.
    if (letsTouch === true && notice.get()?.letsTouch === false) return () => {}
    show(mine)
    return () => {
      if (notice.get() === mine) show(null)
    }
  },
  dismiss(onGone?: () => void) {
    show(null)
    onGone?.()
  },
  show: (text: string, seconds?: number, onClose?: () => void) => message(text, seconds, true, onClose),
  /** What closes afterwards lets nothing be touched: it would open over what comes next. */
  success: message,
}

onGlobalDataClear(() => show(null))
