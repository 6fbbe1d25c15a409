/*
 * Holds the entries of one code table and changes them together with the server. `setTable` comes
 * first, because fetching and adding send the `typeId` it sets. Adding and disabling touch the
 * local list only after the request has succeeded, so a failed one leaves the list as it was.
 */
import {type Answered, DictApi} from '@/core/api'
import type {DictCodes} from '@/core/enums'
import {SaveKey} from '@/core/saveKey'
import {store} from '@/core/store'

export type Entry = Pick<Answered<'dict'>, 'id' | 'codeValue' | 'codeName'>

/** A short code table that is kept where it is needed: entries are added and disabled there. */
@store
export class CodeTableStore {
  typeId?: DictCodes
  /** Those that are enabled. */
  source: Entry[] = []
  private saveKey = new SaveKey()

  constructor(private dictApi: DictApi) {}

  setTable(typeId: DictCodes, source: readonly Entry[] = []) {
    this.typeId = typeId
    // A copy, so the caller's array is not the one held here.
    this.source = [...source]
  }
  async fetchData() {
    const {data} = await this.dictApi.fetchDictList({flag: 1, typeId: this.typeId, wrapper: 'true', pageSize: 0})
    this.setSource(data?.rows ?? [])
  }
  private setSource(source: Entry[]) {
    this.source = source
  }

  async add(codeName: string): Promise<Entry> {
    const {data} = await this.saveKey.send({
      content: () => ({typeId: this.typeId, codeName}),
      post: (jsonParam, hashKey) => this.dictApi.saveOrEnableDict({jsonParam, hashKey}),
    })
    // Put together from the answer and the given name, then placed at the front, so the list
    // needn't be fetched again.
    const entry = {id: data.val, codeValue: data.codeValue, codeName}
    this.setSource([entry, ...this.source])
    return entry
  }
  async disable({id}: Entry) {
    await this.dictApi.disableDict({id})
    this.setSource(this.source.filter(entry => entry.id !== id))
  }
}
