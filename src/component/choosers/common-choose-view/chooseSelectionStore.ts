import {store} from '@/core/store'
import type {ChosenRecord} from './commonChooseStore'

/** What is ticked in an open list, and what stands in its search box. */
@store
export class ChooseSelectionStore {
  selectIds: string[] = []
  searchText?: string
  /** Every row the list has shown: a tick outlives the search that found its row. */
  private seen = new Map<string, ChosenRecord>()

  setSearchText(text: string) {
    this.searchText = text
  }

  setSelectIds(ids: string[]) {
    this.selectIds = ids
  }

  toggleSelect(id: string) {
    this.selectIds = this.selectIds.includes(id)
      ? this.selectIds.filter(other => other !== id)
      : [...this.selectIds, id]
  }

  singleSelect(id: string) {
    this.selectIds = [id]
  }

  see(rows: readonly ChosenRecord[]) {
    for (const row of rows) this.seen.set(String(row.id), row)
  }

  /** The ticked records: those of earlier searches, then those of the list as it stands. */
  ticked(rows: readonly ChosenRecord[]): ChosenRecord[] {
    const shown = new Set(rows.map(row => String(row.id)))
    const earlier = [...this.seen.values()].filter(row => !shown.has(String(row.id)))
    return [...earlier, ...rows].filter(row => this.selectIds.includes(String(row.id)))
  }
}
