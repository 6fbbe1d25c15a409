import {observable} from 'mobx'
import {isValidElement} from 'react'
import {DateUtils} from '@/core/date'
import {deepCopy} from '@/core/deepCopy'
import type {Doubt} from '@/core/doubts'
import {valueAtPath} from '@/core/fieldPath'
import {store} from '@/core/store'
import {
  type FormItem,
  type FormItemFields,
  formParams,
  GoodsFormItemType,
  getFormItem,
  type RowChange,
} from './formItem'

/** One changed row: `value` and `value_cached` (and so on for each path of the snapshot) tell what it was and is. */
export type ChangedItem = {key: string; title?: string; [path: string]: unknown}

/** What is drawn in a value's place is no input. */
export const comparable = (value: unknown) =>
  isValidElement(value) ? undefined : typeof value === 'object' ? JSON.stringify(value) : value

/** The server's 3 and the typed "3" are the same. */
// biome-ignore lint/suspicious/noDoubleEquals: a number equals its text here
export const isSame = (a: unknown, b: unknown) => comparable(a) == comparable(b)

/** A form as a list of rows. Screens derive their own store from it and name its keys: `FormStore<'name' | 'mobile'>`. */
@store
export class FormStore<Key extends string = string> {
  mainItems: FormItem<Key>[] = []
  /** Hears of each row that was changed, to show or hide another one for example, and what it sent before. */
  handleValueChange?: (row: FormItem<any>, before: unknown) => void
  cacheMap = observable.map<string, Record<string, unknown>>(undefined, {deep: false})
  cacheKeys?: string[]

  getFormItem(fields: FormItemFields<Key>) {
    return getFormItem<Key>(fields)
  }

  updateItemPropsForKey(key: Key, fields: RowChange) {
    for (const row of this.mainItems.filter(row => row.key === key)) {
      const {paramValue} = row
      Object.assign(row, fields)
      this.handleValueChange?.(row, paramValue)
    }
  }

  itemForKey(key: Key) {
    return this.mainItems.findLast(row => row.key === key)
  }

  /** A row holds what its owner has given it: a text and an id, unless he says otherwise. */
  itemPropsForKey<T = string>(key: Key, field: 'value'): T | undefined
  itemPropsForKey<T = number | string>(key: Key, field: 'paramValue'): T | undefined
  itemPropsForKey<T>(key: Key, field: 'chosen' | 'addtionValue'): T | undefined
  itemPropsForKey<Field extends keyof FormItem>(key: Key, field: Field): FormItem<Key>[Field] | undefined
  itemPropsForKey(key: Key, field: keyof FormItem) {
    return this.itemForKey(key)?.[field]
  }

  /** Fails with the message for the user when a required row is empty. */
  get params() {
    return formParams(this.mainItems)
  }

  get enabledSource() {
    return this.mainItems.filter(row => row.hidden !== true)
  }

  /** One turn too far of the wheel books what has just happened in another year, where no list shows it. */
  get toCome(): Doubt {
    const today = DateUtils.currentDate()
    const isToCome = ({type, isPlanned, value}: FormItem) =>
      type === GoodsFormItemType.date && !isPlanned && String(value).slice(0, 10) > today
    const where = this.enabledSource.filter(isToCome).map(({title, value}) => `${title} ${value}`)
    return {what: '这一天还没有到', where}
  }

  /** From here on `changedItems` tells what the user has changed. */
  initialedAndCache(paths = ['value', 'paramValue']) {
    this.cacheKeys = [...paths]
    this.cacheMap.merge(this.snapshot(paths))
  }
  /** What each row holds there by now. */
  snapshot(paths: string[]): [key: string, fields: Record<string, unknown>][] {
    const fieldsOf = (row: FormItem) => paths.map(path => [path, deepCopy(valueAtPath(row, path))])
    return this.mainItems.map(row => [row.key, Object.fromEntries(fieldsOf(row))])
  }

  get changedItems(): ChangedItem[] | undefined {
    const changed = this.mainItems.flatMap(row => {
      const before = this.cacheMap.get(row.key)
      const paths = (this.cacheKeys ?? []).filter(path => !isSame(valueAtPath(row, path), before?.[path]))
      if (!paths.length) return []
      const fields = paths.flatMap(path => [
        [path, valueAtPath(row, path)],
        [`${path}_cached`, before?.[path]],
      ])
      return [{key: row.key, title: row.title, ...Object.fromEntries(fields)}]
    })
    return changed.length ? changed : undefined
  }
}
