import type {TreeItem} from '@/component/choosers/tree'
import {DictApi} from '@/core/api'
import {store} from '@/core/store'

type ServerEntry = {code: number | string; value: string; items?: ServerEntry[]}

/** A garment category. */
export type ClassEntry = TreeItem & {
  code: number | string
  value: string
  /** The names of those above it: 衬衫 stands below 男装 / 上装 and below 女装 / 上装. */
  parent?: string
  items?: ClassEntry[]
  child?: ClassEntry[]
}

const levels = 3

function prepared(entries: ServerEntry[], level = 1, parent?: string): ClassEntry[] {
  return entries.map(({items, ...entry}) => {
    const below =
      items && level < levels
        ? prepared(items, level + 1, parent ? `${parent} / ${entry.value}` : entry.value)
        : undefined
    return {...entry, parent, key: String(entry.code), title: entry.value, isExpand: false, items: below, child: below}
  })
}

@store
export class ClassTreeStore {
  source: ClassEntry[] = []
  searchToken = ''

  constructor(readonly dictApi: DictApi) {}

  setSearchToken(text: string) {
    this.searchToken = text
  }

  /** What the search finds on every level, parents before their children. */
  get filterSource(): ClassEntry[] {
    const {searchToken} = this
    if (!searchToken) return []
    const matches = (entries: ClassEntry[]): ClassEntry[] =>
      entries.flatMap(entry => [...(entry.title.includes(searchToken) ? [entry] : []), ...matches(entry.child ?? [])])
    return matches(this.source)
  }

  async fetchData() {
    const {data} = await this.dictApi.fetchClassTree({includeSubs: 'true'})
    this.take(data?.options)
  }

  private take(options?: ServerEntry[]) {
    if (options) this.source = prepared(options)
  }
}
