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
  /** So many were there before: they keep their order, by which costs are reckoned for the first one. */
  private had = 0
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
    const query = {typeId: DictCodes.Color, wrapper: 'true', pageSize: 0}
    const {data} = await this.dictApi.fetchDictList(query)
    this.take(data?.rows ?? [])
  }
  private take(rows: ColorSize[]) {
    this.allColors = rows.filter(({flag}) => flag === 1)
    this.searchColors = this.allColors
    // Those that were disabled since stay, until somebody takes them out.
    const initial = this.initialColorIds
      .split(',')
      .flatMap(code => rows.find(row => String(row.codeValue) === code) ?? [])
    const added = rows.filter(({id}) => String(id) === this.addedId)
    this.had += initial.length
    this.selectedColors = [...this.selectedColors, ...initial, ...added]
    this.initialColorIds = ''
    if (added.length) this.addedId = ''
  }

  selectItem(color: ColorSize) {
    if (this.selectedColors.some(other => isSame(color, other))) return
    const [before, since] = [this.selectedColors.slice(0, this.had), this.selectedColors.slice(this.had)]
    this.selectedColors = [...before, ...[...since, color].sort(byShowOrder)]
  }
  unSelectItem(color: ColorSize) {
    if (this.selectedColors.slice(0, this.had).some(other => isSame(color, other))) this.had--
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
