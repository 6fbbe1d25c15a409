import {ProductionPlanListScreen} from './plan-list'

export const produceScreens = {
  ProductionPlanListScreen: () => ProductionPlanListScreen,
}
