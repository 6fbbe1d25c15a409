import {Keyboard} from 'react-native'
import {alert, alertChoice, alertConfirm, type Way} from '@/component/dialogs/alert'
import {busy, messageOf} from '@/component/dialogs/busy'
import {Toast} from '@/component/dialogs/toast'
import type {EditStore} from '@/component/forms/form-store'
import {type At, type Told, told} from '@/component/screens/screen'
import {wayToCount} from '@/component/screens/screen/wayToCount'
import {questionAbout} from '@/core/doubts'
import type {ApiResult} from '@/core/request/client'
import {type Asked, askedBy} from '@/core/request/errors'
import {SavedBefore} from '@/core/saveKey'

type Question = {message: string; title?: string; confirmTitle?: string}

export type SaveTable<S> = {
  /** Asked before it is saved; an empty text asks nothing. What has to be looked up first may come later. */
  question?: Told<string | Question | Promise<string>, S>
  /** To what the server asks about before it saves: the question waits until the user is back. */
  leadsTo?: (asked: Asked, at: At<S>) => Way | undefined
  /** Said when it is saved; what follows waits until that has gone. */
  saved?: string | ((answer: ApiResult) => string)
  /** What the caller is told: its `completionHandler`, and its `quickAddHandler` where it wants a new record back. */
  result?: (answer: ApiResult, at: At<S>) => unknown
  /** Printing, sharing. What fails there is offered again by itself: the record is saved already. */
  after?: (answer: ApiResult, at: At<S>) => Promise<unknown>
  /** Whether the form then closes, as it does where nothing is said; otherwise it is ready for the next record. */
  closes?: Told<boolean, S>
}

export type Ending = {
  /** Tells the caller, and closes the form if it is to close. Answers whether it has closed. */
  finish: (result: unknown, closes: boolean, saved: unknown) => boolean
  reopen: () => unknown
}

/**
 * Saves what the store holds: one press, one record. The button is dead, and the form stays, until all that follows
 * is done.
 */
export function useSave<S extends EditStore<any, any>>(at: At<S>, usual: SaveTable<S>, {finish, reopen}: Ending) {
  const {store} = at

  async function follow({answer, news}: Outcome, table: SaveTable<S>) {
    const result = table.result?.(answer, at)
    const closes = told(table.closes ?? true, at)
    const message = typeof table.saved === 'function' ? table.saved(answer) : table.saved
    if (news) await alert(news)
    else if (message) await Toast.success(message, 1, !closes)
    await untilDone(async () => table.after?.(answer, at))
    const isClosed = finish(result, closes, answer.data)
    if (!isClosed) await reopen()
    return isClosed
  }

  /** `other` is what a second button does in another way. */
  return async function save(other?: SaveTable<S>) {
    if (store.isSaving) return
    store.setSaving(true)
    Keyboard.dismiss()
    const table = {...usual, ...other}
    let isClosed = false
    try {
      // Each form has this one without being told.
      const {toCome} = store
      const asks = table.question || toCome.where.length
      if (asks && !(await busy(async () => store.check(), {quiet: true}))) return
      const asked = told(table.question ?? '', at)
      const question = asked instanceof Promise ? (await busy(() => asked))?.value : asked
      if (question === undefined) return
      const {message, ...options} = typeof question === 'string' ? {message: question} : question
      const all = questionAbout([toCome], message || '确认保存吗？') || message
      if (all && !(await alertConfirm(all, undefined, undefined, options))) return
      let saved = await busy(() => outcomeOf(store))
      while (saved && 'asked' in saved.value) {
        const {asked, message} = saved.value
        const way = table.leadsTo?.(asked, at) ?? wayToCount(asked)
        // He may have saved it elsewhere meanwhile, where that led him.
        const chosen = asked.choices
          ? await alertChoice({message}, asked.choices)
          : (await alertConfirm(message, undefined, undefined, {way, confirmTitle: '仍要保存'})) && {answer: {}}
        if (!chosen) return
        store.insist(asked, chosen.answer)
        saved = await busy(() => outcomeOf(store))
      }
      isClosed = !!saved && 'answer' in saved.value && (await follow(saved.value, table))
    } finally {
      // A closing form can be seen for a moment longer; its button stays dead.
      if (!isClosed) store.setSaving(false)
    }
  }
}

/** `news`: what was saved is not what the form shows. */
type Outcome = {answer: ApiResult; news?: string}

async function outcomeOf(store: EditStore<any, any>): Promise<Outcome | {asked: Asked; message: string}> {
  try {
    return {answer: await store.save()}
  } catch (error) {
    const asked = askedBy(error)
    if (asked) return {asked, message: messageOf(error)}
    if (error instanceof SavedBefore) return {answer: error.answer as ApiResult, news: error.message}
    throw error
  }
}

/** What `after` asks first: where it fails, just that is offered again, not the question. */
export async function ifWanted(question: string, work: () => Promise<unknown>) {
  if (await alertConfirm(question)) await untilDone(work)
}

/** One of several things in `after`: what fails is offered again by itself, until the user gives it up. */
export async function untilDone(work: () => Promise<unknown>): Promise<void> {
  try {
    await work()
  } catch (error) {
    const options = {title: '已保存', cancleTitle: '不用了', confirmTitle: '重试'}
    if (await alertConfirm(messageOf(error), undefined, undefined, options)) await untilDone(work)
  }
}
