/*
 * Keeps the printer being set up as one `device` record and turns scanned text, links and typed
 * numbers into its fields. `open` has to run first: it resets the record, takes over what the host
 * gave and asks which kinds and scenes are offered. Later changes to the record go through `set`,
 * which also remembers the binding under the current kind so that `chooseKind` can bring it back.
 * `read` sorts a text into binding, link or label, and `printTest` feeds a print program's answer
 * into the same path.
 */
import {setStringAsync} from 'expo-clipboard'
import {type ConnectKind, connectKinds, type DeviceInfo, PrintDeviceSvc} from 'print-module/service/printDeviceSvc'
import {scenes} from 'print-module/service/types'
import {store} from '@/core/store'
import {printing} from '@/print/printing'
import {askPrintProgram} from './printProgram'

/** Read from a Bluetooth printer's label. */
type LabelledPrinter = {name: string; password: string; mac?: string}
/** By which a printer is found. */
type Bound = Pick<DeviceInfo, 'code' | 'printConfig' | 'clientId'>
const unbound: Bound = {code: undefined, printConfig: undefined, clientId: undefined}

/**
 * Stays as it is between openings, because `set` builds a new object instead of writing into this
 * one.
 */
const start = {
  connectTypeId: '1' as ConnectKind,
  scene: '1',
  printnum: '1',
  tempPrintnum: '1',
  pauseTime: '0',
  ipaddr: '127.0.0.1',
  port: '35555',
  rfid: 0,
  rfidTpl: '0',
}
/**
 * Counted from the end of a read, so the same code delivered again right after it is dropped.
 */
const lockMilliseconds = 2000

/**
 * A failed question counts as off; otherwise it would fail the `Promise.all` in `open`, and the
 * supported scenes would be lost with it.
 */
const isOn = (flag: Promise<string>) =>
  flag.then(
    answer => answer === '1',
    () => false,
  )

/** One printer of the host, as its user sets it up. It saves nothing itself: the host takes `device`. */
@store
export class AddDeviceStore {
  device: DeviceInfo = start
  printerTypeName?: string
  tempName = ''
  bleInfo?: LabelledPrinter
  private offersServer = false
  private offersApp = false
  private supported: string[] = []
  /** What was entered for each kind, for when the user comes back to it. */
  private bound: Partial<Record<ConnectKind, Bound>> = {}
  private isLocked = false

  private change(changed: Partial<Omit<AddDeviceStore, 'kinds' | 'uses'>>) {
    Object.assign(this, changed)
  }
  set(fields: Partial<DeviceInfo>) {
    this.device = {...this.device, ...fields}
    // Taken after the merge: `{connectTypeId: '3', code: 'A12'}` is remembered under '3' even if
    // the device was '1' until now.
    const {connectTypeId, code, printConfig, clientId} = this.device
    this.bound[connectTypeId] = {code, printConfig, clientId}
  }

  async open(given?: DeviceInfo) {
    this.bound = {}
    this.device = start
    // What the host doesn't say is as for a new one.
    this.set(Object.fromEntries(Object.entries(given ?? {}).filter(([, value]) => value !== undefined)))
    const {connectTypeId, code, printConfig} = this.device
    if (connectTypeId === '3' && code) this.setCloudPrinter(code)
    // The type's name is no part of the record, so `bind` looks it up again from the stored JSON.
    const binding = connectTypeId === '4' && printConfig && readBinding(printConfig)
    if (binding) await this.bind(binding)
    if (connectTypeId === '1') await this.findPrinter()
    const [offersServer, offersApp, supported] = await Promise.all([
      isOn(PrintDeviceSvc.getEnableBTServer()),
      isOn(PrintDeviceSvc.getEnablePrintApp()),
      PrintDeviceSvc.getSupportScene(),
    ])
    this.change({offersServer, offersApp, supported: supported.map(String)} as object)
    await this.loadTemplate()
  }

  /** The one that its scene is printed on. */
  private async findPrinter() {
    const {scene, code} = this.device
    await printing.svc.getBleDeviveIdByScene(scene)
    // Set once the lookup has finished, so that the device's own printer is the one left as
    // current.
    if (code) printing.svc.currentPrintName = code
  }

  get kinds() {
    const offered: [ConnectKind, boolean][] = [
      ['1', true],
      ['2', this.offersServer],
      ['4', this.offersApp],
      ['3', true],
    ]
    return offered.flatMap(([type, isOffered]) => (isOffered ? [{type, name: connectKinds[type]}] : []))
  }
  /** What it may print, in the host's order. */
  get uses() {
    if (this.device.connectTypeId === '2') return scenes.slice(0, 1)
    // An empty list means no restriction.
    if (!this.supported.length) return scenes
    return this.supported.flatMap(scene => scenes.filter(({type}) => type === scene))
  }
  get hasTemplate() {
    const {id, printerTypeId, code, scene, rfid} = this.device
    return !!id && !!(printerTypeId || code) && scene !== '3' && rfid !== 1
  }

  /** Takes the Bluetooth printer that was just matched. */
  takeMatched() {
    const {currDefaultPrinterType: type, currentPrintName: code} = printing.svc
    this.set({...unbound, connectTypeId: '1', printerTypeId: type?.id, code})
    // A label's password belongs to one printer, so it goes when a different one was matched.
    if (code !== this.bleInfo?.name) this.change({bleInfo: undefined})
  }

  chooseKind(kind: ConnectKind) {
    const place = {ipaddr: start.ipaddr, port: kind === '4' ? start.port : '22222'}
    const scene = kind === '2' ? '1' : this.device.scene
    // The order of the spreads matters: `unbound` clears the former kind's binding, then the
    // remembered one fills in. With 'A12' entered for '3', going to '1' empties the code and
    // coming back restores it. Address and port aren't remembered and start over.
    this.set({connectTypeId: kind, ...place, scene, ...unbound, ...this.bound[kind]})
  }

  /** By its number alone. */
  setCloudPrinter(code: string) {
    const clientId = code || undefined
    // 'A12' gives the printConfig {"clientId":"A12"}; an emptied field gives neither clientId nor
    // printConfig, so nothing shows as bound.
    this.set({connectTypeId: '3', code, clientId, printConfig: clientId && JSON.stringify({clientId})})
  }

  async loadTemplate() {
    if (!this.device.id) return
    const template = await printing.svc.loadPrinterTemplate(this.device).catch(() => undefined)
    this.change({tempName: template?.name ?? ''})
  }

  /** Of a scanned code, or a print program's answer. Fails with the message for the user. */
  async read(content: string): Promise<'bound' | 'label' | undefined> {
    if (!content || this.isLocked) return undefined
    this.isLocked = true
    try {
      // JSON is tried first, then a link, and what is left has to be a label. JSON without
      // clientId or code therefore lands there too.
      const binding = readBinding(content)
      if (binding) await this.bind(binding)
      else if (content.startsWith('http')) this.bindLink(content)
      else return await this.readLabel(content)
      return 'bound'
    } finally {
      // Runs after a failure as well, so a bad code doesn't block reading for good.
      setTimeout(() => this.change({isLocked: false} as object), lockMilliseconds)
    }
  }

  private async bind(content: Record<string, unknown>) {
    const {clientId = content.code, printType, serverIp, serverPort = start.port, connectTypeId} = content
    // Awaited before anything is changed, so a failing lookup leaves the device as it was.
    const type = printType ? await printing.svc.getCurrentPrinterType(Number(printType)) : undefined
    const id = String(clientId)
    const common = {
      printConfig: JSON.stringify(content),
      clientId: id,
      ...(serverIp ? {ipaddr: String(serverIp)} : {}),
      port: String(serverPort),
    }
    // The field's presence decides, not its value. `{code: 7, serverPort: 9000}` has none and
    // becomes kind '4' with clientId '7' and port '9000'.
    if (connectTypeId !== undefined) this.set({...common, connectTypeId: '3', code: id})
    else this.set({...common, connectTypeId: '4', code: undefined, printerTypeId: type?.id})
    this.change({printerTypeName: type?.name})
  }
  private bindLink(link: string) {
    // A link without a query ends in the same error as one without deviceId.
    const code = new URLSearchParams(link.split('?')[1]).get('deviceId')
    if (!code) throw new Error('二维码数据异常')
    this.setCloudPrinter(code)
  }
  private async readLabel(text: string) {
    if (text.length <= 5) throw new Error('无效的二维码')
    const [name = '', password, mac] = text.split('&')
    if (password === undefined) throw new Error(`扫码内容[${text}]，不包含打印机信息`)
    // Line breaks go first, so that an L before them counts as the last letter: 'AB12L\r\n&8888'
    // gives the name AB12 and the password 8888, without a mac.
    this.change({bleInfo: {name: name.replace(/[\r\n]/g, '').replace(/L$/, ''), password, mac}})
    // The phone's own dialog will ask for it.
    await setStringAsync(password).catch(() => false)
    return 'label' as const
  }

  /** Has the print program on a PC print a page. One that answers who it is gets bound. */
  async printTest() {
    const {id, ipaddr, port, clientId, scene} = this.device
    if (!ipaddr || !port) throw new Error('请先扫描打印程序二维码进行绑定，或手动输入打印程序IP地址')
    printing.svc.onPrinterTest({proxyId: clientId, ...(id && {printerConfigId: id}), scene})
    if (!printing.svc.needLocalPrintTest()) return
    const answer = await askPrintProgram(ipaddr, Number(port))
    if (answer) await this.read(answer)
  }
}

function readBinding(content: string): Record<string, unknown> | undefined {
  try {
    const binding = JSON.parse(content)
    // Digits alone are valid JSON too: '123456' parses, has neither field and is passed on as
    // other text.
    return binding?.clientId || binding?.code ? binding : undefined
  } catch {
    return undefined
  }
}
