import {alert, alertConfirm} from '@/component/dialogs/alert'
import {Toast} from '@/component/dialogs/toast'

type Options = {
  /** Beside the busy sign. */
  text?: string
  /** Shown afterwards; the answer comes when it has gone. */
  success?: string
  /** Without the busy sign, for what the screen shows in another way. */
  quiet?: boolean
  /** What stands on the screen can be touched meanwhile: only for what reads, and overwrites nothing that was typed. */
  letsTouch?: boolean
}

export const messageOf = (error: unknown) => (error instanceof Error ? error.message : String(error ?? ''))

/**
 * Runs something that takes time under the busy sign, which goes away on every road, and shows a failure. Answers the
 * outcome, or undefined after a failure: `const saved = await busy(() => store.save()); if (!saved) return`.
 */
export async function busy<T>(work: () => Promise<T>, {text, success, quiet, letsTouch}: Options = {}) {
  // What `work` itself has said meanwhile stays.
  const done = quiet ? undefined : Toast.loading(text, {holds: !letsTouch})
  try {
    const value = await work()
    if (success) await Toast.success(success, 1)
    else done?.()
    return {value}
  } catch (error) {
    done?.()
    await alert(messageOf(error))
    return undefined
  }
}

/**
 * The same after a question, which names the record it is `about`. Answers whether it is done:
 * `if (await ifSure('确认作废吗?', () => store.void(id), {about: billNo})) close()`.
 */
export const ifSure = async (
  question: string,
  work: () => Promise<unknown>,
  {about, ...options}: Options & {about?: string} = {},
) => (await alertConfirm(question, undefined, undefined, {about})) && !!(await busy(work, options))
