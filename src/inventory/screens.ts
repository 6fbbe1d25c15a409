import {InvAdjustChooseMatScreen, InvAdjustDetailScreen, InvAdjustListScreen} from './count'
import {CurInvScreen} from './current-stock'
import {ProductPurInListScreen, ProductPurInScreen} from './garment-purchase'
import {ProductInvScreen} from './garment-stock'
import {FabricProcessDetailScreen, FabricProcessListScreen, FabricProcessScreen} from './in-out'
import {InvOutDetailScreen, InvOutRecordDetailScreen, InvOutRecordScreen, InvOutScreen} from './issue'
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
  InvAdjustDetailScreen: () => InvAdjustDetailScreen,
  InvAdjustChooseMatScreen: () => InvAdjustChooseMatScreen,
  InvAdjustListScreen: () => InvAdjustListScreen,
  FabricProcessScreen: () => FabricProcessScreen,
  FabricProcessListScreen: () => FabricProcessListScreen,
  FabricProcessDetailScreen: () => FabricProcessDetailScreen,
  InvOutScreen: () => InvOutScreen,
  InvOutDetailScreen: () => InvOutDetailScreen,
  InvOutRecordScreen: () => InvOutRecordScreen,
  InvOutRecordDetailScreen: () => InvOutRecordDetailScreen,
  ProductPurInScreen: () => ProductPurInScreen,
  ProductPurInListScreen: () => ProductPurInListScreen,
}
