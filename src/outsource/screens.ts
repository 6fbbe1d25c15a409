import {WattingForPurInDetailScreen} from './awaiting/detail'
import {WattingForPurInEditScreen} from './awaiting/edit'
import {WattingForPurInScreen} from './awaiting/list'
import {ProduceBatchPurInScreen} from './batch-in'
import {ProcessOutSourceListScreen} from './bills/list'
import {ProcessPurInDetailScreen} from './bills/outDetail'
import {ProcessOutSourceDetailScreen} from './bills/receiveDetail'
import {ProductionPlanPurinDetailScreen} from './stock-in/record'

export const outsourceScreens = {
  ProcessOutSourceListScreen: () => ProcessOutSourceListScreen,
  ProcessPurInDetailScreen: () => ProcessPurInDetailScreen,
  ProcessOutSourceDetailScreen: () => ProcessOutSourceDetailScreen,
  ProductionPlanPurinDetailScreen: () => ProductionPlanPurinDetailScreen,
  ProduceBatchPurInScreen: () => ProduceBatchPurInScreen,
  WattingForPurInScreen: () => WattingForPurInScreen,
  WattingForPurInDetailScreen: () => WattingForPurInDetailScreen,
  WattingForPurInEditScreen: () => WattingForPurInEditScreen,
}
