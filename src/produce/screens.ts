import {ProductionPlanDetailScreen} from './plan-detail'
import {ProductionPlanEditScreen} from './plan-edit'
import {ProductionPlanListScreen} from './plan-list'
import {ProductionPlanSumDetailScreen} from './plan-summary'

export const produceScreens = {
  ProductionPlanEditScreen: () => ProductionPlanEditScreen,
  ProductionPlanListScreen: () => ProductionPlanListScreen,
  ProductionPlanDetailScreen: () => ProductionPlanDetailScreen,
  ProductionPlanSumDetailScreen: () => ProductionPlanSumDetailScreen,
}
