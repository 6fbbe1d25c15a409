import {isDisabledRow, SearchFilterStore} from '@/component/lists/search-filter-store'
import {MasterStore} from '@/component/screens/master-list'
import {DictApi} from '@/core/api'
import {permissionMap} from '@/core/permissionMap'
import {store} from '@/core/store'
import type {ColorCard} from './entries'

@store
export class ColorCardFilterStore extends SearchFilterStore {
  setUpSearchData() {
    this.setRows([isDisabledRow()])
  }
}

@store
export class ColorCardManageStore extends MasterStore<ColorCard> {
  protected rights = permissionMap.workbench.basic.colorCard

  constructor(
    private dictApi: DictApi,
    public filterStore: ColorCardFilterStore,
  ) {
    super()
  }
  protected request(query: object) {
    return this.dictApi.fetchColorCardList(query)
  }
  protected setFlag(id: string, enable: boolean) {
    return enable ? this.dictApi.enableDict({id}) : this.dictApi.disableDict({id})
  }
}
