import {CurInvScreen} from './current-stock'
import {ProductInvScreen} from './garment-stock'
import {AccessoriesCurInvScreen, FabricCurInvScreen, ProductCurInvScreen} from './kind-stock'
import {MoveoutListScreen, MoveoutScreen} from './transfer'

export const inventoryScreens = {
  CurInvScreen: () => CurInvScreen,
  ProductInvScreen: () => ProductInvScreen,
  FabricCurInvScreen: () => FabricCurInvScreen,
  AccessoriesCurInvScreen: () => AccessoriesCurInvScreen,
  ProductCurInvScreen: () => ProductCurInvScreen,
  MoveoutScreen: () => MoveoutScreen,
  MoveoutListScreen: () => MoveoutListScreen,
}
