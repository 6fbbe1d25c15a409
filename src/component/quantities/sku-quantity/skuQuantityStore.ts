import {Screen} from '@/component/basics/theme'
import {FormStore} from '@/component/forms/form-store'
import type {DataTableColumn, TableRow} from '@/component/quantities/data-table-view'
import {
  cellKey,
  getAddtionValueTemplate,
  getHeaderTemplate,
  named,
} from '@/component/quantities/size-table-input/templates'
import {numberUtil} from '@/core/numberUtil'
import {store} from '@/core/store'

/** A style's colours and sizes: ids and names in the order in which they are shown, with commas between them. */
type ColorsAndSizes = {spec1Ids: string; spec1Names: string; spec2Ids: string; spec2Names: string}

/** In points. */
const margins = 24
const leastColumnWidth = 72

/** Whole numbers for the colours and sizes of one style. Sheets that ask for such quantities derive their store from it. */
@store
export class SkuQuantityStore<Key extends string = string> extends FormStore<Key> {
  /** By cell; an empty text is no quantity. */
  skus = new Map<string, string>()
  productInfo?: ColorsAndSizes
  /** The cells that may be edited; all of them when it is absent. */
  enableSkus?: string[]
  screenWidth = Screen.width

  get header(): DataTableColumn[] {
    if (!this.productInfo) return []
    const {spec2Ids, spec2Names} = this.productInfo
    const evenWidth = (this.screenWidth - margins) / (named(spec2Ids, spec2Names).length + 1)
    return getHeaderTemplate(spec2Ids, spec2Names, Math.max(evenWidth, leastColumnWidth))
  }

  get addtionValue(): TableRow[] {
    if (!this.productInfo) return []
    return getAddtionValueTemplate(this.productInfo.spec1Ids, this.productInfo.spec1Names, this.header, this.skus)
  }

  /** Whether the sheet has a save button. */
  get canSave(): boolean {
    return false
  }

  setScreenWidth(width: number) {
    this.screenWidth = width
  }

  /** Keeps the whole number of what was typed; what is no number changes nothing. */
  updateSKUItem(key: string, text: string) {
    if (text === '') this.skus.set(key, '')
    else if (numberUtil.isNumber(text)) this.skus.set(key, String(Number.parseInt(text, 10) || 0))
  }

  /** One quantity for all cells of a colour (`isRow`) or of a size that may be edited. */
  batchUpdateSKUItem(key: string, text: string, isRow: boolean) {
    const {spec1Ids, spec2Ids} = this.productInfo ?? {}
    for (const color of spec1Ids?.split(',') ?? [])
      for (const size of spec2Ids?.split(',') ?? []) {
        const cell = cellKey(color, size)
        const isAsked = (isRow ? color : size) === key
        if (isAsked && (!this.enableSkus || this.enableSkus.includes(cell))) this.updateSKUItem(cell, text)
      }
  }

  /** Sends the quantities, and rejects with what the user is to be told. */
  async save(): Promise<unknown> {
    return undefined
  }
}
