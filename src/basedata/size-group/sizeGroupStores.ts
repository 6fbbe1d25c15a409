import {inputRow} from '@/component/forms/form-store'
import {BillStore} from '@/component/screens/bill-screen'
import type {Id, SaveRequest} from '@/component/screens/edit-screen'
import {MasterStore} from '@/component/screens/master-list'
import {type Answered, DictApi} from '@/core/api'
import {DictCodes} from '@/core/enums'
import {permissionMap} from '@/core/permissionMap'
import {PermissionSvc} from '@/core/permissionSvc'
import {store} from '@/core/store'

const {sizeGroup: rights, sizeManger} = permissionMap.workbench.basic
const typeId = DictCodes.Size

/** Its sizes in the same order, with commas between them: their names, their codes, and 1 for each that is enabled. */
export type SizeGroup = Answered<'dictGroup'> & {childNames?: string; childCodeValues?: string; childFlags?: string}

export type DictEntry = {codeValue: number | string; codeName?: string}

@store
export class SizeGroupListStore extends MasterStore<SizeGroup> {
  protected rights = rights

  constructor(private dictApi: DictApi) {
    super()
  }
  protected get operations() {
    const {fetchDictGroupList: list, enableDictGroup: enable, disableDictGroup: disable} = this.dictApi
    return {list, enable, disable}
  }
  protected params() {
    return {typeId}
  }
}

@store
export class SizeGroupDetailStore extends BillStore<'groupName', DictEntry> {
  protected rights = rights
  protected noLines = '请选择尺码'
  protected readonly lineKeys = [({codeValue}: DictEntry) => codeValue]
  protected hasKeyInHeader = false

  constructor(
    private dictApi: DictApi,
    private permissionSvc: PermissionSvc,
  ) {
    super()
  }
  get canAddSizes() {
    return this.permissionSvc.hasPermission(sizeManger.add.id)
  }
  protected rows(group?: {groupName?: string}) {
    return [inputRow('groupName', '尺码组名称', group?.groupName, {isRequired: true, missing: '请输入尺码组名称'})]
  }
  protected lineOf({codeValue, qzCaption}: {codeValue: number; qzCaption?: {codeValue?: string}}) {
    return {codeValue, codeName: qzCaption?.codeValue}
  }
  protected nameOf({codeName}: DictEntry) {
    return codeName ?? ''
  }
  protected lineToSend({codeValue}: DictEntry) {
    return {codeValue}
  }
  protected header() {
    return {...this.params, typeId}
  }
  protected read(id: Id) {
    return this.dictApi.fetchDictGroupDetail({id, wrapper: true})
  }
  protected write(request: SaveRequest) {
    return this.dictApi.saveDictGroup(request)
  }
}
