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
  /** Codes joined by commas. */
  initialColorIds = ''
  selectedColors: ColorSize[] = []
  allColors: ColorSize[] = []
  searchColors: ColorSize[] = []
  searchText = ''

  constructor(private dictApi: DictApi) {}

  setInitialColorIds(ids?: string) {
    this.initialColorIds = ids ?? ''
  }
  async fetchColors() {
    const query = {typeId: DictCodes.Color, wrapper: 'true', flag: 1, pageSize: 0}
    const {data} = await this.dictApi.fetchDictList(query)
    this.show(data?.rows ?? [])
  }
  private show(rows: ColorSize[]) {
    this.allColors = rows
    this.searchColors = rows
  }
  async open() {
    await this.fetchColors()
    this.chooseByCode(this.initialColorIds.split(','))
  }
  private chooseByCode(codes: string[]) {
    this.selectedColors = this.allColors.filter(({codeValue}) => codes.includes(String(codeValue)))
  }
  /** After one was added on the way: it comes last. */
  async addNew(id: string) {
    await this.fetchColors()
    this.append(this.allColors.filter(color => String(color.id) === id))
  }
  private append(colors: ColorSize[]) {
    this.selectedColors = [...this.selectedColors, ...colors]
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
