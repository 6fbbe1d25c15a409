import {DictApi} from '@/core/api'
import {DictCodes} from '@/core/enums'
import {store} from '@/core/store'
import type {ColorSize} from './entry'

const isSame = (a: ColorSize, b: ColorSize) => String(a.codeValue) === String(b.codeValue)

/** Colours without a place of their own stay where they are. */
const byShowOrder = (a: ColorSize, b: ColorSize) => (a.showOrder && b.showOrder ? a.showOrder - b.showOrder : 0)

/** A style's colours, chosen from the factory's. */
@store
export class ChooseColorStore {
  /** Codes joined by commas: chosen when the colours have come. */
  initialColorIds = ''
  /** The id of one that was added on the way, which is then chosen too. */
  private addedId = ''
  selectedColors: ColorSize[] = []
  allColors: ColorSize[] = []
  searchColors: ColorSize[] = []
  searchText = ''

  constructor(private dictApi: DictApi) {}

  setInitialColorIds(ids?: string) {
    this.initialColorIds = ids ?? ''
  }
  setAddedId(id: string) {
    this.addedId = id
  }
  async fetchColors() {
    const query = {typeId: DictCodes.Color, wrapper: 'true', flag: 1, pageSize: 0}
    const {data} = await this.dictApi.fetchDictList(query)
    this.take(data?.rows ?? [])
  }
  private take(rows: ColorSize[]) {
    this.allColors = rows
    this.searchColors = rows
    const codes = this.initialColorIds.split(',')
    const wanted = rows.filter(({id, codeValue}) => codes.includes(String(codeValue)) || String(id) === this.addedId)
    this.selectedColors = [...this.selectedColors, ...wanted]
    this.initialColorIds = ''
    this.addedId = ''
  }

  selectItem(color: ColorSize) {
    if (this.selectedColors.some(other => isSame(color, other))) return
    this.selectedColors = [...this.selectedColors, color].sort(byShowOrder)
  }
  unSelectItem(color: ColorSize) {
    this.selectedColors = this.selectedColors.filter(other => !isSame(color, other))
  }
  updateSearchColor(text: string) {
    this.searchText = text
    const pinyin = text.toLowerCase()
    this.searchColors = this.allColors.filter(
      ({codeName, namepy}) => !text || codeName.includes(text) || !!namepy?.includes(pinyin),
    )
  }
}
