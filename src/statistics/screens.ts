import {DashBoardScreen} from './dash-board'
import {StatisticsScreen} from './overview'
import {FabricStatisticsScreen, FabricSumDetailScreen, FabricSumScreen} from './reports/materials'
import {MatSumDetailScreen} from './reports/matSumDetail'
import {MatSumScreen, ProcessOutScreen, ProductPlanSumScreen} from './reports/production'

export const statisticsScreens = {
  DashBoardScreen: () => DashBoardScreen,
  StatisticsScreen: () => StatisticsScreen,
  ProductPlanSumScreen: () => ProductPlanSumScreen,
  MatSumScreen: () => MatSumScreen,
  MatSumDetailScreen: () => MatSumDetailScreen,
  ProcessOutScreen: () => ProcessOutScreen,
  FabricSumScreen: () => FabricSumScreen,
  FabricSumDetailScreen: () => FabricSumDetailScreen,
  FabricStatisticsScreen: () => FabricStatisticsScreen,
}
