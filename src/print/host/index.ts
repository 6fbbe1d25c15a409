/** Screens of printing for a host that has none of its own. It tells `PrintDeviceSvc` how it keeps its printers. */
import {printing} from '@/print/printing'

export {PrintDeviceSvc} from 'print-module/service/printDeviceSvc'
export {addPrinter} from './addPrinter'
export {PrintBleAddDeviceView} from './printBleAddDeviceView'
export {PrintBleDeviceView} from './printBleDeviceView'
export {type BleSettings, PrintBleSettingView} from './printBleSettingView'
export {PrintBleTemplateView} from './printBleTemplateView'
export {PrinterConfigView} from './printerConfigView'
export {PrintTaskView} from './printTaskView'

export default printing.svc
