import {DeviceType, modelOf} from 'print-module/engine/models'
import {wantsPassword} from 'print-module/engine/prefixes'
import type {SimulatedPhone, SimulatedPrinter} from '@/platform/bluetooth/messages'
import type {Outbox} from '../../outside/outbox'
import {Refusal} from '../../store/refusal'
import {newest} from './firmware'
import {Printer} from './printer'

const models = [
  {name: 'SP-TL54-01', type: DeviceType.SPRT_TL54, paperWidth: 480},
  {name: 'JV98-01', type: DeviceType.JV_98, paperWidth: 576},
  {name: 'SP-L36-02', type: DeviceType.SPRT_TL_36, paperWidth: 576},
  {name: 'CC3-7', type: DeviceType.ZK_CC3, paperWidth: 576},
  {name: 'XT423-1', type: DeviceType.PRINTER_ZK_80, paperWidth: 576},
  {name: 'SPP-R418', type: DeviceType.SPP_418, paperWidth: 832, bufferSize: 16_384},
]

/** The printers that the server plays, for machines without one. */
export class Printers {
  readonly all: Printer[]
  /** The phones that use them. */
  readonly phone: SimulatedPhone = {isBluetoothOff: false, isForbidden: false}

  constructor(
    outbox: Outbox,
    /** Some printers print nothing before they have heard it. */
    public password = '',
  ) {
    this.all = models.map(({type, ...model}, i) => {
      const id = `DC:0D:30:00:00:0${i + 1}`
      const password = () => (wantsPassword(model.name) ? this.password : '')
      return new Printer({...model, id, model: modelOf(type).name ?? ''}, outbox, password)
    })
  }

  find(idOrName: unknown): Printer {
    const found = this.all.find(({model}) => model.id === idOrName || model.name === idOrName)
    if (!found) throw new Refusal('没有这台打印机')
    return found
  }

  /** The version that there is for a printer, unless it has it already. Of real ones nobody here knows any. */
  firmwareFor(id: string): string | undefined {
    const printer = this.all.find(({model}) => model.id === id)
    return printer && printer.version !== newest ? newest : undefined
  }

  /** Those that a phone finds around itself. */
  search(): SimulatedPrinter[] {
    return this.all
      .filter(({condition}) => !condition.isOff)
      .map(({model: {id, name}}) => ({id, name, manufacturerData: advertised(id)}))
  }
}

/** The maker's number, then the address. */
const advertised = (id: string) => Buffer.from(`0D00${id.replaceAll(':', '')}`, 'hex').toString('base64')
