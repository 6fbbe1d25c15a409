import {messageOf} from '@/component/dialogs/busy'
import type {Id} from '@/component/screens/edit-screen'
import type {ApiResult} from '@/core/request/client'

/** One record with its lines, to read. Subclasses carry `@store`. */
export abstract class DetailStore<
  R extends object = any,
  Line extends object = any,
  Answer = R | {mainBean: R; details?: Line[]},
> {
  id?: Id
  record?: R
  lines: Line[] = []
  /** What is shown may be older than the last change: reading it anew has failed. */
  isOutdated = false
  /** An answer that a newer one will follow counts no more. */
  private newestLoad = 0
  private answer = ''

  protected abstract read(id: Id): Promise<ApiResult<NoInfer<Answer> | undefined>>
  /** Bills answer `{mainBean, details}`, other records themselves. */
  protected partsOf(data?: Answer): {record?: R; lines?: Line[]} {
    const {mainBean, details} = (data ?? {}) as {mainBean?: R; details?: Line[]}
    return mainBean ? {record: mainBean, lines: details} : {record: data as R | undefined}
  }

  async open(id: Id) {
    const load = ++this.newestLoad
    try {
      const {data} = await this.read(id)
      if (load === this.newestLoad) this.take(id, data)
    } catch (error) {
      if (load !== this.newestLoad) return
      this.miss()
      throw error
    }
  }
  private miss() {
    this.isOutdated = !!this.record
  }
  /** Others may have changed it. Nobody has asked for this: where it fails, what was there stays, and is said to be old. */
  async refresh() {
    if (this.id) await this.open(this.id).catch(error => qxlog(`refresh: ${messageOf(error)}`))
  }
  /** The same answer changes nothing. */
  private take(id: Id, data?: Answer) {
    const answer = JSON.stringify([id, data])
    if (answer !== this.answer) {
      const {record, lines = []} = this.partsOf(data)
      if (!record) throw new Error('没有找到这条记录，可能已被删除')
      Object.assign(this, {id, record, lines, answer})
    }
    this.isOutdated = false
  }
}
