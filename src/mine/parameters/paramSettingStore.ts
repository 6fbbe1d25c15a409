import {PagedStore} from '@/component/lists/paged-store'
import {UserApi} from '@/core/api'
import {BizParamsStore} from '@/core/bizParamsStore'
import {UserStore} from '@/core/session/userStore'
import {store} from '@/core/store'

export enum InputType {
  input = 1,
  radio = 2,
  check = 3,
  switch = 4,
}

export type Parameter = {
  code: string
  name: string
  inputType: InputType
  val?: string
  opts?: {name: string; optVal: string}[]
}

const domainKind = 'business'
const ownerKind = '7'

/** What the factory has switched on, and the values that it has set. */
@store
export class ParamSettingStore extends PagedStore<Parameter> {
  pageSize = 0

  constructor(
    private userApi: UserApi,
    private userStore: UserStore,
    private bizParamStore: BizParamsStore,
  ) {
    super()
  }
  /** Somebody else may have changed them since the app has asked for them. */
  protected async request() {
    const answer = await this.userApi.productParams({readOnly: 0, domainKind, ownerKind})
    for (const parameter of answer.data?.rows ?? []) this.bizParamStore.adopt(parameter)
    return answer
  }

  /** What the whole app reads changes with it. */
  async save(code: string, val: string) {
    const data = [{code, domainKind, ownerId: this.userStore.user.unitId, val}]
    await this.userApi.updateSysParam({jsonParam: {ownerKind, data}})
    this.keep(code, val)
  }
  private keep(code: string, val: string) {
    this.source = this.source.map(row => (row.code === code ? {...row, val} : row))
    for (const row of this.source) if (row.code === code) this.bizParamStore.adopt(row)
  }
}
