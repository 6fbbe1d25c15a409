import {CutSheetPackScanScreen} from './bundle-scan'
import {ProcessTrackScreen, ScanScreen} from './bundle-track'
import {CutSheetPackScreen} from './bundles'
import {CutSheetsScreen} from './cut-sheets'
import {CutSheetsDetailScreen} from './cut-sheets/cutSheetDetail'
import {CutSheetsCroppingScreen} from './cutting-entry'
import {CutSheetsCroppingDetailScreen} from './cutting-record'
import {MatProcessPriceScreen} from './piece-prices'
import {WorkerSalaryDetailScreen, WorkerSalaryScreen} from './wages'

export const cuttingScreens = {
  CutSheetsScreen: () => CutSheetsScreen,
  CutSheetsDetailScreen: () => CutSheetsDetailScreen,
  CutSheetsCroppingScreen: () => CutSheetsCroppingScreen,
  CutSheetsCroppingDetailScreen: () => CutSheetsCroppingDetailScreen,
  CutSheetPackScreen: () => CutSheetPackScreen,
  CutSheetPackScanScreen: () => CutSheetPackScanScreen,
  ScanScreen: () => ScanScreen,
  ProcessTrackScreen: () => ProcessTrackScreen,
  MatProcessPriceScreen: () => MatProcessPriceScreen,
  WorkerSalaryScreen: () => WorkerSalaryScreen,
  WorkerSalaryDetailScreen: () => WorkerSalaryDetailScreen,
}
