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
