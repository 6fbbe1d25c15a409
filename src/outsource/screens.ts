import {ProcessOutSourceListScreen} from './bills/list'
import {ProcessPurInDetailScreen} from './bills/outDetail'
import {ProcessOutSourceDetailScreen} from './bills/receiveDetail'
import {ProductionPlanPurinDetailScreen} from './stock-in/record'

export const outsourceScreens = {
  ProcessOutSourceListScreen: () => ProcessOutSourceListScreen,
  ProcessPurInDetailScreen: () => ProcessPurInDetailScreen,
  ProcessOutSourceDetailScreen: () => ProcessOutSourceDetailScreen,
  ProductionPlanPurinDetailScreen: () => ProductionPlanPurinDetailScreen,
}
