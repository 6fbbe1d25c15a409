import {deepCopy} from '@/core/deepCopy'
import {store} from '@/core/store'
import {type FormItem, type FormItemFields, getFormItem} from './formItem'

/** A form whose rows stand in sections. Derived stores build their parameters with `formParams(this.rowsMap.values())`. */
@store
export class GoodsFormStore<Key extends string = string> {
  rowsMap = new Map<Key, FormItem<Key>>()
  cacheRowsMap = new Map<Key, FormItem<Key>>()
  /** Set by every change of a row, and by screens that change what stands outside the rows. */
  chageDetails = false

  getFormItem(fields: FormItemFields<Key>) {
    return getFormItem(fields)
  }

  updateItemPropsForKey(key: Key, fields?: Partial<FormItem<Key>>) {
    this.chageDetails = true
    if (fields) this.putFields(key, fields)
  }

  /** Clears a choice. */
  resetItemForKey(key: Key) {
    this.putFields(key, {value: '', paramValue: undefined, subValue: undefined, paramSubValue: undefined})
  }

  /** The row is replaced, so that lists which draw a row only when it is another one draw it too. */
  private putFields(key: Key, fields: Partial<FormItem<Key>>) {
    const row = this.rowsMap.get(key)
    if (row) this.rowsMap.set(key, getFormItem({...row, ...fields}))
  }

  itemPropsForKey<Field extends keyof FormItem>(key: Key, field: Field): FormItem<Key>[Field] | undefined {
    return this.rowsMap.get(key)?.[field]
  }

  /** Groups named by whole numbers come first, in their order, as an object keeps its keys. */
  get sections() {
    const groups: Record<string, FormItem<Key>[]> = {}
    for (const row of this.rowsMap.values()) {
      const group = row.group ?? ''
      groups[group] ??= []
      if (!row.hidden) groups[group].push(row)
    }
    return Object.entries(groups).map(([groupName, data]) => ({groupName, data}))
  }

  /** From here on `propertyHasChanged` tells whether the user has changed anything. */
  handleCatchRowsMap() {
    this.chageDetails = false
    for (const [key, row] of this.rowsMap) this.cacheRowsMap.set(key, getFormItem(deepCopy({...row})))
  }

  get propertyHasChanged() {
    return this.chageDetails || [...this.rowsMap].some(([key, row]) => differs(row, this.cacheRowsMap.get(key)))
  }
}

/** A style's fabrics are edited in place: there the number of lines counts as well. */
const differs = (row: FormItem, before?: FormItem) =>
  row.paramValue !== before?.paramValue ||
  (row.key === 'fabric' && row.addtionValue?.length !== before?.addtionValue?.length)
