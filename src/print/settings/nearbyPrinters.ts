import {matchAdvice} from 'print-module/engine/constants'
import type {DeviceSection, FoundPrinter, PrinterTypeInfo, PrintSvc} from 'print-module/service'
import {messageOf} from '@/component/dialogs/busy'
import {store} from '@/core/store'
import {after} from '@/platform/background-timer'
import {AppPrintSvc} from '@/print/appPrintSvc'
import type {PrinterConfig} from '@/print/printStore'

const again = 5000
const matchMilliseconds = 15_000

const sleep = (milliseconds: number) => new Promise<void>(done => void after(milliseconds, done))

/** The printers around the phone, and the one that the user has chosen among them. */
@store
export class NearbyPrinters {
  sections: DeviceSection[] = []
  isSearching = false
  isMatching = false
  /** Why there can be no search, and what to do. */
  failure?: string
  failureCode?: string
  isShared = true
  /** Whether the user has chosen here, beyond what was saved. */
  hasChosen = false
  private stopTimer?: () => void
  private round = 0
  private isOpen = false
  /** What is matched here counts only once it is saved. */
  private isTrial = false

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

  /** Begins with the printer that was saved, `null` for none yet. A host goes on with the one that it has. */
  async open(saved?: PrinterConfig | null) {
    this.isOpen = true
    this.isTrial = saved !== undefined
    this.failure = undefined
    try {
      await this.use(async svc => {
        if (saved) await svc.useSaved(saved)
        else if (saved === null) svc.disMatchBleDevice()
      })
    } catch (error) {
      return this.change({failure: messageOf(error)})
    }
    this.use(svc => svc.loadMySelefBlePrintMacs()).catch(error => qxlog(messageOf(error)))
    if (this.isOpen) await this.search()
  }
  close() {
    this.isOpen = false
    this.stopTimer?.()
    const end = async () => {
      const {svc} = await this.printSvc.printing()
      await svc.stopScan()
      if (this.isTrial && !this.isOpen) await this.printSvc.returnToOwn()
    }
    end().catch(error => qxlog(messageOf(error)))
  }

  /** Goes on until a printer is found: somebody may only now be switching it on. */
  async search() {
    if (!this.isSearching) await this.searchAnew()
  }
  /** Also while a search is going on, which may have passed by a printer that was still off. */
  async searchAnew() {
    this.stopTimer?.()
    const round = ++this.round
    const isLast = () => round === this.round
    this.change({isSearching: true})
    let [failure, failureCode]: (string | undefined)[] = []
    try {
      await this.use(svc => svc.startScan(() => void this.use(() => {})))
    } catch (error) {
      failure = messageOf(error)
      failureCode = (error as {code?: string}).code
    }
    if (!isLast()) return
    this.change({isSearching: false, failure, failureCode})
    // What else fails has asked the user something, who would be asked again and again.
    const isQuiet = !failure || failureCode === 'LOCATION_OFF'
    if (isQuiet && this.isOpen && !this.hasFound) this.searchLater()
  }
  private searchLater() {
    this.stopTimer = after(again, this.search)
  }
  private get hasFound() {
    return !!this.matched || this.sections.some(({type, data}) => type.startsWith('PrinterSearch') && data.length > 0)
  }

  private get found() {
    return this.sections.flatMap(({type, data}) =>
      type.startsWith('PrinterSearch') || type === 'PrinterPair' ? (data as FoundPrinter[]) : [],
    )
  }
  /** As its label names it. */
  async matchByName(name: string) {
    const printer = this.found.find(found => found.name === name)
    if (!printer) throw new Error(`连接失败\n${matchAdvice}`)
    await this.match(printer)
  }
  /** Looks for it for a while: it may only now be switched on. */
  async matchByAddress(address: string) {
    const wanted = address.toLowerCase()
    const {svc} = await this.printSvc.printing()
    for (const end = Date.now() + matchMilliseconds; Date.now() < end; await sleep(500)) {
      for (const printer of this.found)
        if ((await svc.getDeviceMacWithDeviceId(printer.id)).toLowerCase() === wanted) return this.match(printer)
      void this.search() // what it finds counts at once
    }
    throw new Error(`连接失败请重试\n${matchAdvice}`)
  }

  async match(printer: FoundPrinter) {
    this.change({isMatching: true})
    try {
      await this.use(svc => svc.detectBleDevice(printer))
      this.change({hasChosen: true})
    } finally {
      this.change({isMatching: false})
    }
  }
  async unmatch() {
    await this.use(svc => svc.disMatchBleDevice())
    this.change({hasChosen: true})
  }
  /** What its name tells. */
  async typeOf(name?: string) {
    return (await this.printSvc.printing()).typeOfName(name)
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
    this.isTrial = false
    return this.use(svc => svc.setBleDeviveIdByScene('2'))
  }
}
