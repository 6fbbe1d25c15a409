import {WattingForPurInDetailScreen} from './awaiting/detail'
import {WattingForPurInEditScreen} from './awaiting/edit'
import {WattingForPurInScreen} from './awaiting/list'
import {ProduceBatchPurInScreen} from './batch-in'
import {ProcessOutSourceListScreen} from './bills/list'
import {ProcessPurInDetailScreen} from './bills/outDetail'
import {ProcessOutSourceDetailScreen} from './bills/receiveDetail'
import {AddDefectiveRepairScreen} from './repair/add'
import {DefectiveRepairDetailScreen} from './repair/detail'
import {DefectiveRepairListScreen} from './repair/list'
import {DefectiveRepairStatisticScreen} from './repair/statistics'
import {ScanPurInScreen} from './scanning'
import {ProductionPlanPurinDetailScreen} from './stock-in/record'

export const processScreens = {
  ProcessOutSourceListScreen: () => ProcessOutSourceListScreen,
  ProcessPurInDetailScreen: () => ProcessPurInDetailScreen,
  ProcessOutSourceDetailScreen: () => ProcessOutSourceDetailScreen,
  ProductionPlanPurinDetailScreen: () => ProductionPlanPurinDetailScreen,
  ProduceBatchPurInScreen: () => ProduceBatchPurInScreen,
  WattingForPurInScreen: () => WattingForPurInScreen,
  WattingForPurInDetailScreen: () => WattingForPurInDetailScreen,
  WattingForPurInEditScreen: () => WattingForPurInEditScreen,
  ScanPurInScreen: () => ScanPurInScreen,
  DefectiveRepairListScreen: () => DefectiveRepairListScreen,
  AddDefectiveRepairScreen: () => AddDefectiveRepairScreen,
  DefectiveRepairDetailScreen: () => DefectiveRepairDetailScreen,
  DefectiveRepairStatisticScreen: () => DefectiveRepairStatisticScreen,
}
