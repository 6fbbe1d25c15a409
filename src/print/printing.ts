import {setPrintHost} from 'print-module/engine/host'
import {printerTypes} from 'print-module/engine/models'
import {typeOfName} from 'print-module/engine/prefixes'
import {PrintSvc} from 'print-module/service'
import {onGlobalDataClear} from '@/core/inject'
import {appPrintHost} from './printHost'
import {MqttLogUtl} from './relay/log'
import {MqttSvc} from './relay/mqttSvc'

setPrintHost(appPrintHost)

/** All that talks to printers. It is large: `AppPrintSvc` loads it when somebody has a printer, or looks for one. */
export const printing = {svc: PrintSvc.getInstance(), relay: MqttSvc.getInstance(), printerTypes, typeOfName}

MqttLogUtl.setDebug(true, line => qxlog(`mqtt->${line}`))

// The next user may belong to another factory: nobody prints here in the name of the last one.
onGlobalDataClear(() => {
  printing.relay.stop()
  printing.svc.disConnectByDevice()
})
