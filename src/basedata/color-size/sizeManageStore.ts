import {DictApi} from '@/core/api'
import {PermissionSvc} from '@/core/permissionSvc'
import {store} from '@/core/store'
import {type ColorSize, kindOf} from './entry'

export type ColorSizeType = 'size' | 'color'

/** The factory's colours or its sizes, with their order in all lists. */
@store
export class SizeManageStore {
  tabIndex = 0
  sizes: ColorSize[] = []
  colorSizeType: ColorSizeType = 'size'
  isSort = false
  /** The order of the last drag, until it is saved. */
  sortedArr?: ColorSize[]
  searchToken = ''
  /** What was last searched for; the field may say another text already. */
  searchedToken = ''
  private newestLoad = 0

  constructor(
    private dictApi: DictApi,
    private permissionSvc: PermissionSvc,
  ) {}

  setColorSizeType(type: ColorSizeType = 'size') {
    this.colorSizeType = type
  }
  setTabIndex(index: number) {
    this.tabIndex = index
  }
  setSort(isSort: boolean) {
    this.isSort = isSort
  }
  setSearchToken(text: string) {
    this.searchToken = text
  }
  submitSearch() {
    this.searchedToken = this.searchToken
  }

  get isSize() {
    return this.colorSizeType === 'size'
  }
  get kind() {
    return kindOf(this.isSize)
  }
  get canAdd() {
    return this.permissionSvc.hasPermission(this.kind.rights.add.id)
  }
  get canUpdate() {
    return this.permissionSvc.hasPermission(this.kind.rights.update.id)
  }
  get sections() {
    return {
      all: this.sizes.filter(({flag}) => flag === 1),
      disabled: this.sizes.filter(({flag}) => flag !== 1),
    }
  }

  async fetchSizes() {
    const load = ++this.newestLoad
    const rows = await this.readAll(this.searchedToken)
    if (load === this.newestLoad) this.show(rows)
  }
  private async readAll(codeNameLike: string): Promise<ColorSize[]> {
    const query = {typeId: this.kind.typeId, pageSize: 0, orderBy: 'showOrder', codeNameLike}
    const {data} = await this.dictApi.fetchDictList(query)
    return data?.rows ?? this.sizes
  }
  private show(rows: ColorSize[]) {
    this.sizes = rows
  }

  sort(ids: unknown[]) {
    const {all, disabled} = this.sections
    this.sortedArr = ids.flatMap(id => all.find(size => size.id === id) ?? [])
    this.sizes = [...this.sortedArr, ...disabled]
  }
  async saveSort() {
    if (this.sortedArr) {
      const sorted = [...this.sortedArr]
      const found = new Set(sorted.map(({id}) => id))
      // What a search found shares its own old places: the others stay where they are.
      const all = (await this.readAll('')).filter(({flag}) => flag === 1)
      const order = all.map(entry => (found.has(entry.id) ? (sorted.shift() ?? entry) : entry))
      const jsonParam = order.map(({id}, place) => ({id, showOrder: place + 1}))
      await this.dictApi.setShoworderBatch({jsonParam})
      this.keepAsSaved()
    }
    this.setSort(false)
  }
  private keepAsSaved() {
    this.sortedArr = undefined
  }
}
