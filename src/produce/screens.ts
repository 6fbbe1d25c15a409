import {ProductionPlanEditScreen} from './plan-edit'
import {ProductionPlanListScreen} from './plan-list'

export const produceScreens = {
  ProductionPlanEditScreen: () => ProductionPlanEditScreen,
  ProductionPlanListScreen: () => ProductionPlanListScreen,
}
