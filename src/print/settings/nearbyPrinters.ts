import type {DeviceSection, FoundPrinter, PrinterTypeInfo, PrintSvc} from 'print-module/service'
import {messageOf} from '@/component/dialogs/busy'
import {store} from '@/core/store'
import {after} from '@/platform/background-timer'
import {AppPrintSvc} from '@/print/appPrintSvc'
import type {PrinterConfig} from '@/print/printStore'

const again = 5000

/** The printers around the phone, and the one that the user has chosen among them. */
@store
export class NearbyPrinters {
  sections: DeviceSection[] = []
  isSearching = false
  /** Why there can be no search, and what to do. */
  failure?: string
  isShared = true
  /** Whether the user has chosen here, beyond what was saved. */
  hasChosen = false
  private stopTimer?: () => void
  private isOpen = false

  constructor(private printSvc: AppPrintSvc) {}

  private change(changed: Partial<NearbyPrinters>) {
    Object.assign(this, changed)
  }
  private async use<T>(work: (svc: PrintSvc) => Promise<T> | T): Promise<T> {
    const {svc} = await this.printSvc.printing()
    const done = await work(svc)
    this.change({sections: await svc.bleSectionData(true), isShared: svc.bleOne2MoreModel})
    return done
  }
  private rows<Type extends DeviceSection['type']>(type: Type) {
    const section = this.sections.find(section => section.type === type)
    return (section?.data ?? []) as Extract<DeviceSection, {type: Type}>['data']
  }

  get matched() {
    return (this.rows('PrinterPair' as DeviceSection['type']) as FoundPrinter[])[0]
  }
  get type() {
    return (this.rows('PrinterType' as DeviceSection['type']) as Partial<PrinterTypeInfo>[])[0]
  }

  /** Begins with the printer that was saved. */
  async open(saved?: PrinterConfig) {
    this.isOpen = true
    this.failure = undefined
    try {
      await this.use(async svc => void (saved ? await svc.useSaved(saved) : svc.forgetCurrent()))
    } catch (error) {
      return this.change({failure: messageOf(error)})
    }
    this.use(svc => svc.loadMySelefBlePrintMacs()).catch(error => qxlog(messageOf(error)))
    await this.search()
  }
  close() {
    this.isOpen = false
    this.stopTimer?.()
    this.printSvc.printing().then(
      ({svc}) => svc.stopScan(),
      () => {},
    )
  }

  /** Goes on until a printer is found: somebody may only now be switching it on. */
  async search() {
    this.stopTimer?.()
    if (this.isSearching) return
    this.change({isSearching: true, failure: undefined})
    try {
      await this.use(svc => svc.startScan(() => void this.use(() => {})))
      if (this.isOpen && !this.hasFound) this.stopTimer = after(again, this.search)
    } catch (error) {
      this.change({failure: messageOf(error)})
    } finally {
      this.change({isSearching: false})
    }
  }
  private get hasFound() {
    return !!this.matched || this.sections.some(({type, data}) => type.startsWith('PrinterSearch') && data.length > 0)
  }

  async match(printer: FoundPrinter) {
    await this.use(svc => svc.detectBleDevice(printer))
    this.change({hasChosen: true})
  }
  async unmatch() {
    await this.use(svc => svc.disMatchBleDevice())
    this.change({hasChosen: true})
  }
  async types() {
    return this.use(svc => svc.getAllPrinterTypes())
  }
  async chooseType(type: PrinterTypeInfo) {
    await this.use(svc => svc.chooseType(type))
    this.change({hasChosen: true})
  }
  async share(isShared: boolean) {
    this.change({isShared})
    await this.use(svc => svc.setBleOne2MoreModel(isShared))
  }
  printTest() {
    return this.use(svc => svc.printerTest())
  }

  /** This phone prints tickets there from now on. */
  bind() {
    return this.use(svc => svc.setBleDeviveIdByScene('2'))
  }
}
