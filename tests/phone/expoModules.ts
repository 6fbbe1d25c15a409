/*
 * Builds `globalThis.expo` inside the app's own world, so that Expo's JavaScript finds native
 * modules there. A few modules have fixed values, and the one for fetch passes requests to `send`;
 * the others are made by proxies when they are first asked for, if the native sources know their
 * names. Code is evaluated in that world as text, and values cross over through `hand` and
 * `promise`. It has to run before the app's bundle does.
 */
import {readFileSync} from 'node:fs'
import type {Platform} from './natives'

type Tools = {
  platform: Platform
  isNative: (name: string) => boolean
  send: typeof fetch
  run: (code: string) => any
  hand: (value: unknown) => any
  promise: (work: () => Promise<unknown>) => Promise<unknown>
  /** Whether the user allows what needs it, such as the camera. */
  leave: {isGiven: boolean}
}

/**
 * Kept as text because classes must be created in the app's world. It is evaluated twice, so the
 * fetch module's `SharedObject` is another class than the one on `globalThis.expo`.
 */
const classes = `
  class EventEmitter {
    addListener() { return {remove() {}} }
    removeListener() {}
    removeAllListeners() {}
    emit() {}
    listenerCount() { return 0 }
  }
  class NativeModule extends EventEmitter {}
  class SharedObject extends EventEmitter { release() {} }
  class SharedRef extends SharedObject {}
`

/** Expo's modules: `fetch` goes out into the network, all else answers with nothing. */
export function expoModules({platform, isNative, send, run, hand, promise, leave}: Tools) {
  // `leave.isGiven` is read when the call is made, so a test can change it while the app runs and
  // the next question about a permission gets the new answer.
  const answer = (name: string) =>
    promise(async () => hand(/Permission/.test(name) ? {granted: leave.isGiven, canAskAgain: false} : undefined))
  const known: Record<string, object> = {
    ExponentConstants: {manifest: readFileSync('app.json', 'utf8'), executionEnvironment: 'bare'},
    ExpoApplication: {nativeApplicationVersion: '1.0.0'},
    ExpoDevice: {osName: platform, osVersion: '17', deviceName: 'Phone', deviceType: 1},
    ExpoLocalization: {
      getLocales: () => hand([{languageTag: 'zh-Hans-CN', languageCode: 'zh', regionCode: 'CN', textDirection: 'ltr'}]),
      getCalendars: () => hand([{timeZone: 'Asia/Shanghai', calendar: 'gregory'}]),
    },
    ExpoFetchModule: run(`(send => {
      ${classes}
      class NativeResponse extends SharedObject {
        get status() { return this.answer.status }
        get url() { return this.answer.url }
        get _rawHeaders() { return [] }
        get bodyUsed() { return false }
        async text() { return this.answer.text }
        async arrayBuffer() { return new Uint8Array(this.answer.bytes).buffer }
      }
      class NativeRequest extends SharedObject {
        constructor(response) { super(); this.response = response }
        async start(url, {method}, body) { this.response.answer = await send(url, method, body) }
        cancel() {}
      }
      return {NativeResponse, NativeRequest}
    })`)(async (url: string, method: string, body?: Uint8Array) => {
      // The body is copied into a `Uint8Array` of this world, since the app's belongs to another
      // one. Without a body it stays undefined.
      const answer = await send(url, {
        method,
        headers: {'Content-Type': 'application/json'},
        body: body && new Uint8Array(body),
      })
      const bytes = Buffer.from(await answer.arrayBuffer())
      // The bytes go over as plain numbers, from which `arrayBuffer` builds a buffer of the app's
      // own world.
      return {status: answer.status, url, text: bytes.toString(), bytes: [...bytes]}
    }),
  }
  const module = run(`((known, isNative, answer) => {
    ${classes}
    const modules = new Proxy({}, {get: (made, name) => {
      if (typeof name === 'symbol' || (!known[name] && !isNative(name))) return
      return made[name] ??= new Proxy(Object.assign(new NativeModule(), known[name]), {get(own, key) {
        if (key in own || typeof key === 'symbol' || key === 'then' || !isNative(key)) return own[key]
        // Classes begin with a capital.
        return own[key] = /^[A-Z]/.test(key) ? class extends SharedObject {} : () => answer(key)
      }})
    }})
    globalThis.expo = {EventEmitter, NativeModule, SharedObject, SharedRef, modules, uuidv4: () => String(Math.random()),
      getViewConfig: () => ({validAttributes: {}, directEventTypes: {}}), installOnUIRuntime() {}}
  })`)
  // The cache `made` keeps one object per module, so repeated lookups get the same one. `then` is
  // left out of the made-up functions, or awaiting a module would treat it as a promise.
  module(known, isNative, answer)
}
