export {type PlanRow, ProductionPlanItemView} from './plan-item'
