import type {NativeDevice} from '../service/nativeDevice'
import type {BleCentral, SppClient} from './radio'

type Params = Record<string, unknown>
type Size = {width: number; height: number}

/** What the app gives to the print module, which knows nothing of the app. */
export type PrintHost = {
  /** A browser stands in for an Android phone. */
  platform: 'android' | 'ios'
  settings: {
    /** Written to the printers that want one after connecting. */
    printerPassword: string
    /** Takes the telemetry; none is sent without an address. */
    telemetryUrl?: string
    /** A chat's robot, which tells there how long prints take. */
    robotUrl?: string
    /** Knows the makers' firmware. */
    firmwareServerUrl: string
  }
  /** The phone, as the telemetry names it. */
  device: {devicetype: string; productversion: string; systemversion: string}
  /** A request to one of the app's own servers, with the common fields and the session. Rejects on a refusal. */
  post: (url: string, params: Params, milliseconds?: number) => Promise<{data?: any}>
  /** JSON to somebody else's server: nothing is added to it. Rejects when it did not arrive. */
  report: (url: string, body: Params) => Promise<unknown>
  /** Puts the file into the app's own folder, in place of one of that name, and reads it. */
  download: (url: string, name: string) => Promise<{status: number; base64: string}>
  /** A picture as large as fits into this size: four bytes a pixel, for red, green, blue and how opaque it is. */
  pixels: (url: string, size: Size) => Promise<Size & {rgba: ArrayLike<number>}>
  /** A copy without sessions and passwords, at any depth and in texts: for logs and reports. */
  withoutSecrets: <T>(value: T) => T
  /** Lasting values; no value where nothing is stored. */
  store: {
    load: (key: string) => Promise<any>
    save: (key: string, value: unknown) => Promise<void>
    remove: (key: string) => Promise<void>
  }
  /** Tells the whole app. */
  emit: (event: string, data?: unknown) => void
  /** Runs on while the app is in the background, where the platform allows it. Answers how to stop it. */
  after: (milliseconds: number, action: () => void) => () => void
  /** The phone's screen stays on until the answered function is called: with it Bluetooth would go. */
  keepScreenOn?: () => () => void
  /** A printer takes nothing more. The answered function is called when it goes on, or is given up. */
  tellStuck?: () => () => void
  spp: SppClient
  ble: BleCentral
  /** Of an iPhone; other phones ask when Bluetooth is used. */
  requestBluetoothPermission?: () => Promise<boolean>
  nativeDevice?: NativeDevice
}

let current: PrintHost | undefined

/** Called once, before anything is printed. */
export function setPrintHost(host: PrintHost) {
  current = host
}

export function printHost(): PrintHost {
  if (!current) throw new Error('The print module has no host yet')
  return current
}
