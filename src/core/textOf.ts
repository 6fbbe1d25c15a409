import {computed, type IComputedValue, isObservableArray, isObservableObject} from 'mobx'

const texts = new WeakMap<object, IComputedValue<string>>()

const isRecord = (value: unknown): value is object =>
  typeof value === 'object' && value !== null && Object.getPrototypeOf(value) === Object.prototype

/**
 * What was entered, as JSON, to tell whether it has changed. As long as something watches, only those lines of a bill
 * are written anew that were typed into.
 */
export function textOf(value: unknown): string {
  if (isObservableArray(value)) return `[${value.map(item => textOf(item) || 'null').join()}]`
  if (typeof value !== 'object' || value === null || !isObservableObject(value)) {
    if (!isRecord(value)) return JSON.stringify(value) ?? ''
    const fields = Object.entries(value).map(([name, field]) => [JSON.stringify(name), textOf(field)])
    return `{${fields.flatMap(([name, text]) => (text ? `${name}:${text}` : [])).join()}}`
  }
  const text = texts.get(value) ?? computed(() => JSON.stringify(value))
  texts.set(value, text)
  return text.get()
}

/** What was entered at a certain time, to tell whether it has changed since. */
export class Entered {
  readonly text: string
  private readonly lines?: string[]
  private changed = -1

  constructor(value?: unknown) {
    this.text = textOf(value)
    if (Array.isArray(value)) this.lines = value.map(textOf)
  }

  /** Of a long bill only the line that was last found changed is looked at, as long as it is. */
  differsFrom(value: unknown): boolean {
    const {lines} = this
    if (!lines || !Array.isArray(value) || value.length !== lines.length) return textOf(value) !== this.text
    const isNew = (place: number) => textOf(value[place]) !== lines[place]
    if (this.changed < 0 || !isNew(this.changed)) this.changed = lines.findIndex((_, place) => isNew(place))
    return this.changed >= 0
  }
}
