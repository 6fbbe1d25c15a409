import {Screen} from '@/component/basics/theme'
import {FormStore} from '@/component/forms/form-store'
import type {DataTableColumn, TableRow} from '@/component/quantities/data-table-view'
import {type ColorsAndSizes, Quantities} from '@/component/quantities/quantity-grid'
import {getAddtionValueTemplate, getHeaderTemplate} from '@/component/quantities/size-table-input'
import {numberUtil} from '@/core/numberUtil'
import {store} from '@/core/store'

/** In points. */
const margins = 24
const leastColumnWidth = 72

/** Whole numbers for the colours and sizes of one style. Sheets that ask for such quantities derive their store from it. */
@store
export class SkuQuantityStore<Key extends string = string> extends FormStore<Key> {
  quantities = new Quantities()
  screenWidth = Screen.width

  /** By cell; an empty text is no quantity. */
  get skus() {
    return this.quantities.cells
  }
  set skus(cells: Map<string, string>) {
    this.quantities.cells = cells
  }
  get productInfo() {
    return this.quantities.style
  }
  set productInfo(style: ColorsAndSizes | undefined) {
    this.quantities.style = style
  }
  /** The cells that may be edited; all of them when it is absent. */
  get enableSkus() {
    return this.quantities.open
  }
  set enableSkus(cells: readonly string[] | undefined) {
    this.quantities.open = cells
  }

  get header(): DataTableColumn[] {
    const {sizes, style} = this.quantities
    const evenWidth = (this.screenWidth - margins) / (sizes.length + 1)
    return getHeaderTemplate(style?.spec2Ids, style?.spec2Names, Math.max(evenWidth, leastColumnWidth))
  }
  get addtionValue(): TableRow[] {
    const {style, cells} = this.quantities
    return getAddtionValueTemplate(style?.spec1Ids, style?.spec1Names, this.header, cells)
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
    if (isTaken(text)) this.quantities.keep(key, text)
  }

  /** One quantity for all cells of a colour (`isRow`) or of a size that may be edited. */
  batchUpdateSKUItem(key: string, text: string, isRow: boolean) {
    if (isTaken(text)) this.quantities.setAll(key, text, isRow)
  }

  /** Sends the quantities, and rejects with what the user is to be told. */
  async save(): Promise<unknown> {
    return undefined
  }
}

const isTaken = (text: string) => text === '' || numberUtil.isNumber(text)
