import {UserApi} from '@/core/api'
import {BizParam, BizParamsStore} from '@/core/bizParamsStore'
import {readAnew} from '@/core/session/readAnew'
import {UserStore} from '@/core/session/userStore'
import {store} from '@/core/store'
import {ClothPicture, ClothYarnPicture, YarnPicture} from './pictures'

@store
export class IndustryStore {
  selectedType = 1
  readonly source = [
    {title: '布料', icon: ClothPicture, type: 1},
    {title: '毛纱', icon: YarnPicture, type: 2},
    {title: '布料+毛纱', icon: ClothYarnPicture, type: 3},
  ]

  constructor(
    private bizParamsStore: BizParamsStore,
    private userApi: UserApi,
    private userStore: UserStore,
  ) {}

  get selectedItem() {
    return this.source.find(({type}) => type === this.selectedType) ?? this.source[0]
  }

  select(type: number) {
    this.selectedType = type
  }

  async save() {
    const code = BizParam.productionType
    const val = String(this.selectedType)
    const {unitId} = this.userStore.user
    await this.userApi.updateSysParam({
      jsonParam: {ownerKind: '7', data: [{code, domainKind: 'business', ownerId: unitId, val}]},
    })
    this.bizParamsStore.updateParam(code, val)
    // What the main material is called follows, until somebody has set it.
    readAnew('parameters', () => this.bizParamsStore.fetchBizParamByCode(BizParam.mainMaterialName))
  }

  /** Whether somebody has chosen meanwhile, on another phone. */
  async isChosenElsewhere() {
    await this.bizParamsStore.fetchBizParamByCode(BizParam.productionType)
    return ['1', '2', '3'].includes(this.bizParamsStore.paramValue(BizParam.productionType))
  }
}
