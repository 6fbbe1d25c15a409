import {DateUtils} from '@/core/date'
import {useGlobalData} from '@/core/inject'
import {NetErrorType, QXError} from '@/core/request/errors'
import {UserStore} from '@/core/session/userStore'

const isAnswered = (error: unknown) => error instanceof QXError && error.type === NetErrorType.requestSettingError

/** What was entered since could not be saved: the record can't be changed any more. */
export class SavedBefore extends Error {
  constructor(readonly answer: unknown) {
    super('网络中断前提交的内容已经保存成功，之后的修改没有保存，请核对')
  }
}

type Save<Content, Answer> = {
  /**
   * What is sent. `time` is that of the press; pressed again after a lost answer it is the same as before, or the
   * content would be another one.
   */
  content: (time: string) => Content
  post: (content: Content, hashKey: string) => Promise<Answer>
  /** Told which record it was: what is sent from then on changes that one. Absent where a record can't be changed. */
  change?: (saved: Answer) => void
}

type Lost = {text: string; time: string; repeat: () => Promise<any>}

/**
 * Saves a record once, whatever becomes of the answers. A save whose answer was lost may have been done: it is first
 * sent again under its own `hashKey`, which counts once. What has been entered since then follows as a change.
 */
export class SaveKey {
  private lost?: Lost

  /** Whether the server may have saved something that the app doesn't know of. */
  get isUnsure() {
    return !!this.lost
  }

  async send<Content, Answer>({content, post, change}: Save<Content, Answer>): Promise<Answer> {
    const {lost} = this
    if (lost) {
      if (JSON.stringify(content(lost.time)) === lost.text) return this.attempt(lost)
      const saved = await this.settle(lost)
      if (saved && !change) throw new SavedBefore(saved.answer)
      if (saved) change?.(saved.answer as Answer)
    }
    const time = DateUtils.currentTime()
    const sent = content(time)
    const hashKey = useGlobalData(UserStore).getHashKey()
    return this.attempt({text: JSON.stringify(sent), time, repeat: () => post(sent, hashKey)})
  }

  private async attempt(save: Lost) {
    this.lost = save
    try {
      const answer = await save.repeat()
      this.lost = undefined
      return answer
    } catch (error) {
      if (isAnswered(error)) this.lost = undefined
      throw error
    }
  }

  /** Nothing where the server refuses it: then it was not saved, and what is entered now stands for itself. */
  private async settle(lost: Lost) {
    try {
      return {answer: await this.attempt(lost)}
    } catch (error) {
      if (isAnswered(error)) return undefined
      throw error
    }
  }
}
