/*
 * Gives each print screen's name a getter that returns its component when called.
 */
import {PrinterListScreen} from './printers'
import {BLESettingScreen} from './settings'
import {PrinterSettingScreen} from './settings/printProgram'

export const printScreens = {
  PrinterListScreen: () => PrinterListScreen,
  PrinterSettingScreen: () => PrinterSettingScreen,
  BLESettingScreen: () => BLESettingScreen,
}
