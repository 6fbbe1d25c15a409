import {GroupChoiceStore} from '@/basedata/groupChoiceStore'
import {DictApi} from '@/core/api'
import {DictCodes} from '@/core/enums'
import {store} from '@/core/store'
import type {SizeGroup} from './sizeGroupStores'

/** Its id is its code. */
type Size = {id: string; name?: string}

export const parts = (text?: string) => (text ? text.split(',') : [])

/** The size groups, one of them chosen with some of its sizes. */
@store
export class ChooseSizeStore extends GroupChoiceStore<Size> {
  constructor(private dictApi: DictApi) {
    super()
  }
  protected async fetchGroups(query: object) {
    const {data} = await this.dictApi.fetchDictGroupList({...query, typeId: DictCodes.Size})
    return (data?.rows ?? []).map(({id, groupName = '', childNames, childCodeValues}: SizeGroup) => {
      const names = parts(childNames)
      return {id: String(id), name: groupName, members: parts(childCodeValues).map((id, i) => ({id, name: names[i]}))}
    })
  }
  /** As a style keeps it. */
  get selectedItem() {
    if (!this.selectedGroup) throw new Error('请选择尺码组')
    const {id, name, members} = this.selectedGroup
    return {id, name, data: [{data: members.map(size => size.name), value: members.map(size => size.id)}]}
  }
}
