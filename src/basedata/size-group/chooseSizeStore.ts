import {DictApi} from '@/core/api'
import {DictCodes} from '@/core/enums'
import {store} from '@/core/store'
import type {SizeGroup} from './sizeGroupStores'

type Group = {id: string; name: string; childs: string[]; childValues: string[]}

const parts = (text?: string) => (text ? text.split(',') : [])

/** What the caller has chosen so far. Every load brings it back. */
type GivenSizes = {selectedIds?: string; selectedGroupId?: string}

/** The size groups, one of them chosen with some of its sizes. */
@store
export class ChooseSizeStore {
  source: Group[] = []
  selectGroupId?: string
  /** Codes of sizes. */
  selectedIds: string[] = []
  searchToken = ''
  private newestLoad = 0

  constructor(private dictApi: DictApi) {}

  async load(given: GivenSizes) {
    const load = ++this.newestLoad
    const query = {typeId: DictCodes.Size, pageSize: 0, flag: 1, wrapper: 'true', searchToken: this.searchToken}
    const {data} = await this.dictApi.fetchDictGroupList(query)
    if (load === this.newestLoad) this.show(data?.rows ?? [], given)
  }
  private show(rows: SizeGroup[], {selectedIds, selectedGroupId}: GivenSizes) {
    this.source = rows.map(({id, groupName = '', childNames, childCodeValues}) => ({
      id: String(id),
      name: groupName,
      childs: parts(childNames),
      childValues: parts(childCodeValues),
    }))
    if (selectedIds) this.selectedIds = parts(selectedIds)
    if (selectedGroupId) this.selectGroupId = String(selectedGroupId)
  }
  setSearchToken(text: string) {
    this.searchToken = text
  }

  get sections() {
    return this.source.map(({id, name, childs, childValues}) => ({
      id,
      name,
      data: [{data: childs, value: childValues}] as const,
    }))
  }
  get selectedGroupItem() {
    return this.sections.find(({id}) => id === this.selectGroupId)
  }
  /** The chosen sizes, in the order of their group. */
  get selectedItem() {
    const group = this.selectedGroupItem
    if (!group) return undefined
    const [{data, value}] = group.data
    const isChosen = (_: string, place: number) => this.selectedIds.includes(value[place] ?? '')
    return {id: group.id, name: group.name, data: [{data: data.filter(isChosen), value: value.filter(isChosen)}]}
  }

  selectGroup({id, childValues}: Group) {
    this.selectGroupId = id
    this.selectedIds = [...childValues]
  }
  toggleSize(code: string) {
    const {selectedIds} = this
    this.selectedIds = selectedIds.includes(code) ? selectedIds.filter(id => id !== code) : [...selectedIds, code]
  }
}
