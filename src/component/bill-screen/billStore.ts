import {EditStore, type Id} from '@/component/edit-screen'
import {numberUtil} from '@/core/numberUtil'
import {store} from '@/core/store'

export type BillLine = {id?: Id; [field: string]: any}

/** A header with lines. Lines keep their ids, since other bills point at them. */
@store
export class BillStore<Key extends string = string, Line extends BillLine = BillLine> extends EditStore<Key> {
  lines: Line[] = []
  private linesAtStart = ''

  /** The record's lines, as the screen shows them. */
  protected linesOf(_record?: any): Line[] {
    return []
  }
  /** A line as it is sent; `undefined` leaves it out. */
  protected lineToSend(line: Line): object | undefined {
    return line
  }
  /** What says that a line is missing, where a bill needs one. */
  protected readonly noLines: string | undefined = '请添加明细'

  protected show(record?: any) {
    super.show(record)
    this.lines = this.linesOf(record)
    this.linesAtStart = JSON.stringify(this.lines)
  }
  get hasChanged() {
    return !!this.changedItems || JSON.stringify(this.lines) !== this.linesAtStart
  }

  addLines(more: Line[]) {
    this.lines = [...this.lines, ...more]
  }
  changeLine(place: number, fields: Partial<Line>) {
    this.lines = this.lines.map((line, i) => (i === place ? {...line, ...fields} : line))
  }
  removeLine(place: number) {
    this.lines = this.lines.filter((_, i) => i !== place)
  }
  /** An exact sum over the lines. */
  total(field: keyof Line & string): number {
    return this.lines.reduce((sum, line) => numberUtil.plus(sum, line[field] || 0), 0)
  }

  protected header(): object {
    return {...(this.id !== undefined && {id: this.id, ver: this.record?.mainBean?.ver}), ...this.params}
  }
  protected content() {
    const mainBean = this.header()
    const details = this.lines.flatMap(line => this.lineToSend(line) ?? [])
    if (!details.length && this.noLines) throw new Error(this.noLines)
    return {mainBean, details}
  }

  async save() {
    const answer = await super.save()
    this.linesAtStart = JSON.stringify(this.lines)
    return answer
  }
}
