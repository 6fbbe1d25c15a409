import {chooseRow, isDisabledRow, oneOfRow, SearchFilterStore} from '@/component/lists/search-filter-store'
import {MaterialType} from '@/core/enums'
import {store} from '@/core/store'

@store
export class FabricInvFilterStore extends SearchFilterStore {
  materialType?: MaterialType
  /** The stock view, which can be narrowed to a warehouse. */
  isInv = false

  setUp(materialType: MaterialType, isInv: boolean) {
    this.materialType = materialType
    this.isInv = isInv
  }
  setUpSearchData() {
    const isFabric = this.materialType === MaterialType.Fabric
    this.setRows([
      isDisabledRow({withAll: true}),
      ...(isFabric
        ? [
            oneOfRow('typeId', '面料类型', [
              {title: '全部', isSelected: true},
              {title: '布料', paramValue: '1'},
              {title: '毛纱', paramValue: '2'},
            ]),
          ]
        : []),
      ...(this.isInv ? [chooseRow('invId', '仓库', isFabric ? 'fabricInv' : 'accessoriesInv')] : []),
    ])
  }
}
