import {OrderByProductDetailScreen, OrderByProductScreen} from './client-orders/byStyle'
import {ShopOrderScreen, UnBindSKUListScreen} from './client-orders/demands'
import {RelationProviderListScreen} from './client-orders/shopProviders'
import {ProductionPlanDetailScreen} from './plan-detail'
import {ProductionPlanEditScreen} from './plan-edit'
import {ProductionPlanListScreen} from './plan-list'
import {FabricListScreen} from './plan-needs'
import {PrintFenFaCardScreen} from './plan-operations/fenFaCard'
import {ProductionPlanSumDetailScreen} from './plan-summary'
import {ProductionProgressScreen} from './samples/progress'

export const produceScreens = {
  FabricListScreen: () => FabricListScreen,
  OrderByProductScreen: () => OrderByProductScreen,
  OrderByProductDetailScreen: () => OrderByProductDetailScreen,
  ProductionProgressScreen: () => ProductionProgressScreen,
  RelationProviderListScreen: () => RelationProviderListScreen,
  ShopOrderScreen: () => ShopOrderScreen,
  UnBindSKUListScreen: () => UnBindSKUListScreen,
  ProductionPlanEditScreen: () => ProductionPlanEditScreen,
  ProductionPlanListScreen: () => ProductionPlanListScreen,
  ProductionPlanDetailScreen: () => ProductionPlanDetailScreen,
  PrintFenFaCardScreen: () => PrintFenFaCardScreen,
  ProductionPlanSumDetailScreen: () => ProductionPlanSumDetailScreen,
}
