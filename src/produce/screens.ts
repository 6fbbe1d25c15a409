import {ProductionPlanDetailScreen} from './plan-detail'
import {ProductionPlanEditScreen} from './plan-edit'
import {ProductionPlanListScreen} from './plan-list'
import {PrintFenFaCardScreen} from './plan-operations/fenFaCard'
import {ProductionPlanSumDetailScreen} from './plan-summary'

export const produceScreens = {
  ProductionPlanEditScreen: () => ProductionPlanEditScreen,
  ProductionPlanListScreen: () => ProductionPlanListScreen,
  ProductionPlanDetailScreen: () => ProductionPlanDetailScreen,
  PrintFenFaCardScreen: () => PrintFenFaCardScreen,
  ProductionPlanSumDetailScreen: () => ProductionPlanSumDetailScreen,
}
