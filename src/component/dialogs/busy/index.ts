import {alert, alertConfirm, type Way} from '@/component/dialogs/alert'
import {type LetsTouch, Toast} from '@/component/dialogs/toast'
import {wayToCount} from '@/component/screens/screen/wayToCount'
import {askedBy} from '@/core/request/errors'

type Options = {
  /** Beside the busy sign. */
  text?: string
  /** Shown afterwards; the answer comes when it has gone. */
  success?: string
  /** What is in front closes then, and takes no taps until it has. */
  closes?: boolean
  /** Without the busy sign, for what the screen shows in another way. */
  quiet?: boolean
  /** What can be touched meanwhile: only for what reads, and overwrites nothing that was typed. */
  letsTouch?: LetsTouch
  /** Whoever wanted it has gone: the sign goes at once, and nothing follows, nor is a failure shown. */
  left?: AbortSignal
}

export const messageOf = (error: unknown) => (error instanceof Error ? error.message : String(error ?? ''))

/** A failure that the app can help with: what it offers stands below the message. */
export class Offer extends Error {
  constructor(
    message: string,
    readonly title: string,
    readonly open: () => void,
  ) {
    super(message)
  }
}

/**
 * Runs something that takes time under the busy sign, which goes away on every road, and shows a failure. Answers the
 * outcome, or undefined after a failure: `const saved = await busy(() => store.save()); if (!saved) return`.
 */
export async function busy<T>(work: () => Promise<T>, {text, success, closes, quiet, letsTouch, left}: Options = {}) {
  // What `work` itself has said meanwhile stays.
  const done = quiet || left?.aborted ? undefined : Toast.loading(text, letsTouch)
  left?.addEventListener('abort', () => done?.())
  try {
    const value = await work()
    if (success) await Toast.success(success, 1, !closes)
    else done?.()
    return left?.aborted ? undefined : {value}
  } catch (error) {
    done?.()
    if (left?.aborted) qxlog(`left: ${messageOf(error)}`)
    else if (error instanceof Offer) await alert(messageOf(error), {...error, ends: true})
    else await alert(messageOf(error))
    return undefined
  }
}

/**
 * The same after a question, which names the record it is `about`. Answers whether it is done:
 * `if (await ifSure('确认作废吗?', () => store.void(id), {about: billNo})) close()`. What the server then asks about is asked,
 * too, and `work` is done again with the ids that it hears of as `sure`.
 */
export async function ifSure(
  question: string,
  work: (sure: string) => Promise<unknown>,
  {about, success, ...options}: Options & {about?: string} = {},
) {
  const sure: number[] = []
  async function askedAgain() {
    try {
      await work(sure.join())
    } catch (error) {
      const asked = askedBy(error)
      if (!asked) throw error
      sure.push(...asked.ids)
      return {message: messageOf(error), way: wayToCount(asked)}
    }
  }
  let next: {message: string; way?: Way} = {message: question}
  while (await alertConfirm(next.message, undefined, undefined, {about, way: next.way})) {
    const done = await busy(askedAgain, options)
    if (!done?.value) {
      if (done && success) await Toast.success(success, 1, !options.closes)
      return !!done
    }
    next = done.value
  }
  return false
}
