import {filterOf, isDisabledRow} from '@/component/lists/search-filter-store'
import {MasterStore} from '@/component/screens/master-list'
import {DictApi} from '@/core/api'
import {permissionMap} from '@/core/permissionMap'
import {store} from '@/core/store'
import type {ColorCard} from './entries'

@store
export class ColorCardManageStore extends MasterStore<ColorCard> {
  protected rights = permissionMap.workbench.basic.colorCard

  readonly filterStore = filterOf(() => [isDisabledRow()])

  constructor(private dictApi: DictApi) {
    super()
  }
  protected get operations() {
    const {fetchColorCardList: list, enableDict: enable, disableDict: disable} = this.dictApi
    return {list, enable, disable}
  }
}
