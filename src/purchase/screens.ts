import {BatchPurchaseDetailScreen} from './batch'
import {BatchPurchaseScreen} from './batch/sample'
import {FabricPurchaseScreen} from './bill'
import {FabricPurchaseDetailScreen} from './detail'
import {FabricPurchaseListScreen} from './list'

export const purchaseScreens = {
  BatchPurchaseScreen: () => BatchPurchaseScreen,
  BatchPurchaseDetailScreen: () => BatchPurchaseDetailScreen,
  FabricPurchaseScreen: () => FabricPurchaseScreen,
  FabricPurchaseDetailScreen: () => FabricPurchaseDetailScreen,
  FabricPurchaseListScreen: () => FabricPurchaseListScreen,
}
