/*
 * Provides the print module with a host that lives in memory: storage, timers, network answers and
 * both radios. Calls to the network and events are recorded first and then passed to an override
 * if there is one, so a call is on record even when its override fails. Making a host also
 * installs it, which replaces the one before.
 */
import {type PrintHost, setPrintHost} from 'print-module/engine/host'
import {withoutSecrets} from '@/core/log/withoutSecrets'
import {fakeBle, fakeSpp, Printers} from './printers'

type Overrides = Partial<Omit<PrintHost, 'settings'>> & {settings?: Partial<PrintHost['settings']>}
type Params = Record<string, unknown>

const settings = {
  printerPassword: '888888',
  telemetryUrl: 'https://telemetry.test/md',
  firmwareServerUrl: 'https://firmware.test/',
}

/**
 * A host for tests, set as the current one. It keeps what the print module asks of it, and both radios reach its
 * `printers`. Overridden functions are recorded too.
 */
export function testHost({settings: otherSettings, ...overrides}: Overrides = {}) {
  const printers = new Printers()
  const posts: {url: string; params: Params}[] = []
  const reports: {url: string; body: any}[] = []
  const events: {event: string; data?: any}[] = []
  const downloads: {url: string; name: string}[] = []
  const stored = new Map<string, string>()
  /** Base64 by address, for the downloads. */
  const files: Record<string, string> = {}

  const host: PrintHost = {
    platform: 'android',
    withoutSecrets,
    device: {devicetype: 'Handset', productversion: '1.0.0', systemversion: '15'},
    store: {
      // A missing key is read as the text null and ends up as undefined. Values are kept as JSON,
      // so changing a loaded object does not change the store.
      load: async key => JSON.parse(stored.get(key) ?? 'null') ?? undefined,
      save: async (key, value) => void stored.set(key, JSON.stringify(value)),
      remove: async key => void stored.delete(key),
    },
    // setTimeout is looked up at each call, so a mocked clock applies to it.
    after: (milliseconds, action) => {
      const timer = setTimeout(action, milliseconds)
      return () => clearTimeout(timer)
    },
    pixels: async url => {
      throw new Error(`No picture at ${url}`)
    },
    spp: fakeSpp(printers),
    ble: fakeBle(printers),
    ...overrides,
    settings: {...settings, ...otherSettings},
    // The recorders come after the spread, so an override cannot displace them; they call it
    // themselves. Without one the answer is an empty object.
    post: async (url, params) => {
      posts.push({url, params})
      return overrides.post?.(url, params) ?? {}
    },
    report: async (url, body) => {
      reports.push({url, body})
      return overrides.report?.(url, body)
    },
    emit: (event, data) => {
      events.push({event, data})
      overrides.emit?.(event, data)
    },
    download: async (url, name) => {
      downloads.push({url, name})
      // An unknown address gives a 404 with no content instead of a rejection.
      return overrides.download?.(url, name) ?? {status: url in files ? 200 : 404, base64: files[url] ?? ''}
    },
  }
  // The records are added to the host object itself, so a function that a test replaces later is
  // the one the print module calls.
  const testHost = Object.assign(host, {printers, posts, reports, events, downloads, stored, files})
  setPrintHost(testHost)
  return testHost
}
