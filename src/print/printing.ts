import {setPrintHost} from 'print-module/engine/host'
import {PrintSvc} from 'print-module/service'
import {appPrintHost} from './printHost'

setPrintHost(appPrintHost)

/** All that talks to printers. It is large: `AppPrintSvc` loads it when somebody has a printer, or looks for one. */
export const printing = {svc: PrintSvc.getInstance()}
