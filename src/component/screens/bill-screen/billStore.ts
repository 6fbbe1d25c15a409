import type {Said} from '@/component/forms/form-store'
import {moneyAmount, type Validator} from '@/component/forms/validated-input/checks'
import {EditStore, type Id, type SaveRequest} from '@/component/screens/edit-screen'
import type {Numeric} from '@/core/numberUtil'
import {sum} from '@/core/sum'
import {plainNumber} from '@/core/typedNumber'

type NumberField = string | {title: string; check?: Validator}

/** What every stored line has. */
export type BillLine = {id?: Id}

/**
 * A record with lines, read and saved as `{mainBean, details}`; `record` is its header. Lines keep their ids, since
 * other bills point at them. Subclasses carry `@store`.
 */
export abstract class BillStore<
  Key extends string,
  Line extends object = {id?: Id; [field: string]: any},
  Header extends object = any,
  Answer extends {mainBean?: object; details?: unknown[]} = any,
> extends EditStore<Key, Header, Answer> {
  lines: Line[] = []
  /** What says that a bill needs lines; empty where it needs none. */
  protected noLines = '请添加明细'
  /** Bills have a field for the key that makes a save count once; other records carry it beside. */
  protected hasKeyInHeader = true

  /**
   * The lines' fields that hold numbers, by what they are called: `{num: '数量'}`, or `{num: {title: '件数', check: int}}` with
   * a check of its own. What was typed there and is none is refused at the save.
   */
  protected numbers: {[Field in keyof Line]?: NumberField} = {}

  /** A line as the screen has it. */
  protected lineOf(detail: any): Line {
    return detail
  }
  /** A line as it is sent; `undefined` leaves it out. */
  protected lineToSend(line: Line, _place: number): object | undefined {
    return line
  }

  /** Says in a message which line is meant. */
  protected nameOf(_line: Line, place: number): string {
    return `第${place + 1}行`
  }

  protected get entered(): unknown {
    return this.lines
  }
  protected setEntered(lines: Line[]) {
    this.lines = lines
  }
  /** Lines that hold no numbers are a list of names, whose order may count. */
  protected said(lines: Line[]): Said[] {
    const numbers = Object.entries(this.numbers) as [keyof Line, NumberField][]
    if (!numbers.length) return [{says: {明细: lines.map(this.nameOf).join('、')}}]
    return lines.map((of, place) => {
      const says = numbers.map(([field, named]) => {
        const text = String(of[field] ?? '')
        return [typeof named === 'string' ? named : named.title, plainNumber(text) ?? text]
      })
      return {of, name: this.nameOf(of, place), says: Object.fromEntries(says)}
    })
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
    // In its place, so that only its own row is drawn anew.
    Object.assign(this.lines[place] ?? {}, fields)
  }
  /** One value for a whole column. */
  changeAll(fields: Partial<Line>) {
    for (const line of this.lines) Object.assign(line, fields)
  }
  removeLine(place: number) {
    this.lines = this.lines.filter((_, i) => i !== place)
  }
  /** An exact sum over the lines. What is no number yet, since it is being typed, counts as nothing. */
  total(field: keyof Line & string): number {
    return sum(this.lines.map(line => line[field] as Numeric | undefined))
  }
  /** With its numbers as they are sent: 1.50 is 1.5, １２ is 12. */
  private checked(line: Line, place: number): Line {
    const numbers = Object.entries(this.numbers) as [keyof Line, NumberField][]
    // Without any a line may be more than its fields.
    if (!numbers.length) return line
    const sent = {...line}
    for (const [field, named] of numbers) {
      const text = sent[field]
      if (typeof text !== 'string' || text === '') continue
      const {title, check = moneyAmount} = typeof named === 'string' ? {title: named} : named
      const number = plainNumber(text)
      const problem = check(number ?? text)?.errorMsg
      if (problem) throw new Error(`${this.nameOf(line, place)} ${title}：${problem}`)
      sent[field] = number as Line[keyof Line]
    }
    return sent
  }

  protected headerName = 'mainBean'
  /** What is sent of the record itself; its `id` and `ver` are added. `time` is that of the press. */
  protected header(_time: string): object {
    return this.params
  }
  protected content(time: string) {
    const mainBean = this.header(time)
    const details = this.lines.flatMap((line, place) => this.lineToSend(this.checked(line, place), place) ?? [])
    if (!details.length && this.noLines) throw new Error(this.noLines)
    return {mainBean, details}
  }
  protected request(content: object, hashKey: string): SaveRequest {
    return this.hasKeyInHeader ? {jsonParam: this.withHeader(content, {hashKey})} : super.request(content, hashKey)
  }
}
