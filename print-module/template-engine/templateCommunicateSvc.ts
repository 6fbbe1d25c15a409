import {cut, fromBase64, join, toBase64} from '../engine/bytes'
import {whole} from '../engine/models'
import {Notifier} from '../engine/notifier'
import {endOf} from '../engine/taskCommands'
import type {PrinterDevice} from '../engine/types'
import {LogUtl} from './log'
import {BTType, type TemplatePrinterType, type Write} from './types'

export type ScanCallBack = (isFound: true, found: unknown) => void

async function missing(): Promise<never> {
  LogUtl.e('需要子类实现')
  throw new Error('需要子类实现')
}

/** A way to one printer, with what the renderers and the facade keep about it. */
export abstract class TemplateCommunicateSvc extends Notifier {
  abstract readonly type: BTType
  abstract readonly currConnDevice?: PrinterDevice
  isScanning = false
  /** Empty unless a connection is being made. */
  connectingDeviceId = ''
  currDefaultPrinterType: TemplatePrinterType = ''
  /** Which of the logos that the printer keeps a bill begins with. */
  logoType = 2
  firstWriteTime = 0
  /** Milliseconds that the last bill took: for its pictures, and to be built. */
  imageDownloadTime = 0
  parseTime = 0

  /** What printers must hear first, because a job broke off there. */
  private ends = new Map<string, Uint8Array>()

  /** Bytes in one write. */
  get pieceSize() {
    return this.type === BTType.SPP ? whole : 120
  }

  /** Ends one that broke off there, and answers how the next one is written. */
  async beginJob(): Promise<Write> {
    const id = this.currConnDeviceId
    for (const piece of cut(this.ends.get(id) ?? new Uint8Array(), this.pieceSize))
      await this.write(toBase64(piece), true)
    this.ends.delete(id)
    const sent: Uint8Array[] = []
    return async (command, ...flags) => {
      sent.push(fromBase64(command))
      try {
        await this.write(command, ...flags)
      } catch (error) {
        this.ends.set(id, endOf(toBase64(join(sent))))
        throw error
      }
    }
  }

  /** Empty when none is connected. */
  get currConnDeviceId() {
    return this.currConnDevice?.id ?? ''
  }

  start(): Promise<void> {
    return missing()
  }
  startScan(_callback?: ScanCallBack): Promise<void> {
    return missing()
  }
  stopScan(): Promise<void> {
    return missing()
  }
  connect(_id: string, _flag?: boolean): Promise<void> {
    return missing()
  }
  isBleConnect(_id: string): Promise<boolean> {
    return missing()
  }
  write(_command: string, _flag?: boolean, _otherFlag?: boolean): Promise<void> {
    return missing()
  }
  getDeviceMac(_id: string): Promise<string | undefined> {
    return missing()
  }
  disconnect(_isForced?: boolean): Promise<void> {
    return missing()
  }
  stopService(): Promise<void> {
    return missing()
  }
}
