import {FabricPurchaseScreen} from './bill'
import {FabricPurchaseDetailScreen} from './detail'
import {FabricPurchaseListScreen} from './list'

export const purchaseScreens = {
  FabricPurchaseScreen: () => FabricPurchaseScreen,
  FabricPurchaseDetailScreen: () => FabricPurchaseDetailScreen,
  FabricPurchaseListScreen: () => FabricPurchaseListScreen,
}
