import {MasterStore} from '@/component/screens/master-list'
import {type Answered, DictApi} from '@/core/api'
import {BizParamsStore} from '@/core/bizParamsStore'
import {DictCodes} from '@/core/enums'
import {PermissionSvc} from '@/core/permissionSvc'
import {store} from '@/core/store'
import {type CodeTable, type CodeTableKey, codeTables} from '@/entries/codeTables'

/** One line of a code table. Other records refer to it by `codeValue`. */
export type CodeEntry = Answered<'dict'>

const noRights = {add: {id: ''}, update: {id: ''}}

/** The entries of one code table. */
@store
export class CommonFormStore extends MasterStore<CodeEntry> {
  key?: CodeTableKey = undefined

  constructor(
    private dictApi: DictApi,
    private permissionSvc: PermissionSvc,
    private bizParamsStore: BizParamsStore,
  ) {
    super()
  }
  setKey(key?: CodeTableKey) {
    this.key = key
  }
  private get table(): CodeTable | undefined {
    return this.key && codeTables[this.key]
  }
  protected get rights() {
    return this.table?.rights ?? noRights
  }
  /** What the form is told of the table. */
  get typeInfo() {
    const {table} = this
    if (!table) return undefined
    return {
      name: this.bizParamsStore.titleOf(table.name),
      typeId: table.typeId,
      canUpdate: this.permissionSvc.hasPermission(table.rights.update.id),
    }
  }

  protected get operations() {
    const {workmanshipList, fetchDictList, enableDict: enable, disableDict: disable} = this.dictApi
    const list = this.typeInfo?.typeId === DictCodes.SpecialProcess ? workmanshipList : fetchDictList
    return {list, enable, disable}
  }
  protected async request(query: {searchToken?: string}) {
    const typeId = this.typeInfo?.typeId
    if (!typeId) return {code: 0, data: {}}
    return this.operations.list({...query, typeId: Number(typeId), codeNameLike: query.searchToken})
  }
}
