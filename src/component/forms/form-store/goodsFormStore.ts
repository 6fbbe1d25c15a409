import {EditStore} from './editStore'
import type {FormItem, RowChange} from './formItem'

/**
 * A record whose rows stand in sections and may hold lines of their own (`addtionValue`): styles, materials. All else is
 * as in every `EditStore`.
 */
export abstract class GoodsFormStore<Key extends string, R extends object = any, Answer = R> extends EditStore<
  Key,
  R,
  Answer
> {
  /** Set by every change of a row, and by screens that change what stands outside the rows. */
  chageDetails = false
  protected readonly snapshotPaths = ['value', 'paramValue', 'subValue', 'paramSubValue', 'addtionValue']

  /** To read: rows come from `rows`, and change by `updateItemPropsForKey`. */
  get rowsMap(): ReadonlyMap<Key, FormItem<Key>> {
    return new Map(this.mainItems.map(row => [row.key, row]))
  }

  updateItemPropsForKey(key: Key, fields: RowChange = {}) {
    this.chageDetails = true
    super.updateItemPropsForKey(key, fields)
  }

  /** Clears a choice. */
  resetItemForKey(key: Key) {
    const nothing = {value: '', paramValue: undefined, chosen: undefined, subValue: undefined, paramSubValue: undefined}
    super.updateItemPropsForKey(key, nothing)
  }

  /** Groups named by whole numbers come first, in their order, as an object keeps its keys. */
  get sections() {
    const groups: Record<string, FormItem<Key>[]> = {}
    for (const row of this.mainItems) {
      const group = row.group ?? ''
      groups[group] ??= []
      if (!row.hidden) groups[group].push(row)
    }
    return Object.entries(groups).map(([groupName, data]) => ({groupName, data}))
  }

  /** From here on `propertyHasChanged` tells whether the user has changed anything. */
  handleCatchRowsMap() {
    this.keepAsSaved()
  }
  protected keepAsSaved() {
    super.keepAsSaved()
    this.chageDetails = false
  }
  get propertyHasChanged() {
    return this.hasChanged
  }
  get hasChanged() {
    return this.chageDetails || super.hasChanged
  }
}
