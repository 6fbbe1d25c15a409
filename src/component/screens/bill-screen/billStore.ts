import {EditStore, type Id, type SaveRequest} from '@/component/screens/edit-screen'
import {numberUtil} from '@/core/numberUtil'

export type BillLine = {id?: Id; [field: string]: any}

/**
 * A record with lines, read and saved as `{mainBean, details}`; `record` is its header. Lines keep their ids, since
 * other bills point at them. Subclasses carry `@store`.
 */
export abstract class BillStore<Key extends string = string, Line extends BillLine = BillLine> extends EditStore<Key> {
  lines: Line[] = []
  /** What says that a bill needs lines; empty where it needs none. */
  protected noLines = '请添加明细'
  /** Bills have a field for the key that makes a save count once; other records carry it beside. */
  protected hasKeyInHeader = true

  /** A line as the screen has it. */
  protected lineOf(detail: any): Line {
    return detail
  }
  /** A line as it is sent; `undefined` leaves it out. */
  protected lineToSend(line: Line, _place: number): object | undefined {
    return line
  }

  protected get entered(): unknown {
    return this.lines
  }
  protected setEntered(lines: Line[]) {
    this.lines = lines
  }
  protected show(data?: {mainBean?: object; details?: unknown[]}) {
    this.lines = (data?.details ?? []).map(this.lineOf)
    super.show(data?.mainBean)
  }

  setLines(lines: Line[]) {
    this.lines = lines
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
  /** An exact sum over the lines. What is no number yet, since it is being typed, counts as nothing. */
  total(field: keyof Line & string): number {
    const numbers = this.lines.map(line => line[field]).filter(numberUtil.isNumber)
    return numbers.reduce<number>(numberUtil.plus, 0)
  }

  protected headerName = 'mainBean'
  /** What is sent of the record itself; its `id` and `ver` are added. `time` is that of the press. */
  protected header(_time: string): object {
    return this.params
  }
  protected content(time: string) {
    const mainBean = this.header(time)
    const details = this.lines.flatMap((line, place) => this.lineToSend(line, place) ?? [])
    if (!details.length && this.noLines) throw new Error(this.noLines)
    return {mainBean, details}
  }
  protected request(content: object, hashKey: string): SaveRequest {
    return this.hasKeyInHeader ? {jsonParam: this.withHeader(content, {hashKey})} : super.request(content, hashKey)
  }
}
