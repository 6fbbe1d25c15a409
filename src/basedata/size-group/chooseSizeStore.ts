import {DictApi} from '@/core/api'
import {DictCodes} from '@/core/enums'
import {permissionMap} from '@/core/permissionMap'
import {PermissionSvc} from '@/core/permissionSvc'
import {store} from '@/core/store'
import {GroupChoiceStore} from '../groupChoiceStore'
import type {SizeGroup} from './sizeGroupStores'

/** Its id is its code. */
type Size = {id: string; name?: string; flag?: number}

export const parts = (text?: string) => (text ? text.split(',') : [])

/** The size groups, one of them chosen with some of its sizes. */
@store
export class ChooseSizeStore extends GroupChoiceStore<Size> {
  constructor(
    private dictApi: DictApi,
    private permissionSvc: PermissionSvc,
  ) {
    super()
  }
  get canAdd() {
    return this.permissionSvc.hasPermission(permissionMap.workbench.basic.sizeGroup.add.id)
  }
  protected async fetchGroups(query: object) {
    const {data} = await this.dictApi.fetchDictGroupList({...query, typeId: DictCodes.Size})
    return (data?.rows ?? []).map(
      ({id, groupName: name = '', flag, childNames, childCodeValues, childFlags}: SizeGroup) => {
        const [names, flags] = [parts(childNames), parts(childFlags)]
        const members = parts(childCodeValues).map((id, i) => ({id, name: names[i], flag: Number(flags[i] ?? 1)}))
        return {id: String(id), name, flag, members}
      },
    )
  }
  /** A group that was just made is meant as a whole, whatever was looked for before. */
  async chooseAdded(id: number | string) {
    this.setSearchToken('')
    await this.load({})
    const group = this.source.find(group => group.id === String(id))
    if (group) this.selectGroup(group)
  }
  /** As a style keeps it. */
  get selectedItem() {
    if (!this.selectedGroup) throw new Error('请选择尺码组')
    const {id, name, members} = this.selectedGroup
    return {id, name, data: [{data: members.map(size => size.name), value: members.map(size => size.id)}]}
  }
}
