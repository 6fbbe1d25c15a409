/**
 * How long the app takes to show its first screen, on a processor slowed four times. The browser is told directly what
 * to do: a test tool watches the page's console and errors, which makes every start slower by a tenth of a second.
 */
import {type ChildProcess, spawn} from 'node:child_process'
import {mkdtempSync, rmSync} from 'node:fs'
import {tmpdir} from 'node:os'
import WebSocket from 'ws'
import {startServer} from '../server/main'
import {chromiumPath} from '../tools/chromium'

const limit = 1000
const slowdown = 4
const visits = 7
const longest = 4000

const profile = mkdtempSync(`${tmpdir()}/bench-`)
const server = await startServer({seed: false})
const browser = spawn(
  chromiumPath,
  ['--headless=new', '--no-sandbox', '--remote-debugging-port=0', `--user-data-dir=${profile}`, 'about:blank'],
  {stdio: ['ignore', 'ignore', 'pipe']},
)
const ask = await connect(browser)

const first: number[] = []
const again: number[] = []
for (let i = 0; i < visits; i++) {
  // Each with empty stores.
  const {browserContextId} = await ask('Target.createBrowserContext')
  const {targetId} = await ask('Target.createTarget', {url: 'about:blank', browserContextId, width: 375, height: 812})
  const {sessionId} = await ask('Target.attachToTarget', {targetId, flatten: true})
  await ask('Page.enable', {}, sessionId)
  await ask('Emulation.setCPUThrottlingRate', {rate: slowdown}, sessionId)
  await ask('Page.addScriptToEvaluateOnNewDocument', {source: `(${noteFirstScreen})()`}, sessionId)
  for (const times of [first, again]) {
    await ask('Page.navigate', {url: server.url}, sessionId)
    await new Promise(resolve => setTimeout(resolve, longest))
    const {result} = await ask('Runtime.evaluate', {expression: 'window.shownAt'}, sessionId)
    times.push(result.value ?? Number.POSITIVE_INFINITY)
  }
  await ask('Target.disposeBrowserContext', {browserContextId})
}
await new Promise(resolve => browser.once('exit', resolve).kill())
await server.close()
rmSync(profile, {recursive: true, force: true})

const median = (times: number[]) => Math.round(times.sort((a, b) => a - b)[Math.floor(times.length / 2)] ?? 0)
const isQuick = median(first) <= limit
console.log(
  `first screen: ${median(first)} ms, ${median(again)} ms when opened again; the limit is ${limit} ms${isQuick ? '' : ': TOO SLOW'}`,
)
process.exit(isQuick ? 0 : 1)

/** Runs in the page: the moment at which the login's first field has been drawn. */
function noteFirstScreen() {
  new MutationObserver((_changes, observer) => {
    if (!document.querySelector('input[type=tel]')) return
    observer.disconnect()
    requestAnimationFrame(() => setTimeout(() => Object.assign(window, {shownAt: performance.now()})))
  }).observe(document, {childList: true, subtree: true})
}

async function connect({stderr}: ChildProcess) {
  const address = await new Promise<string>(resolve =>
    stderr?.on('data', text => {
      const found = /ws:\S+/.exec(String(text))
      if (found) resolve(found[0])
    }),
  )
  const socket = new WebSocket(address)
  await new Promise(resolve => socket.once('open', resolve))
  const waiting: ((result: any) => void)[] = []
  socket.on('message', text => {
    const {id, result} = JSON.parse(String(text))
    waiting[id]?.(result)
  })
  return (method: string, params: object = {}, sessionId?: string) =>
    new Promise<any>(resolve => {
      const id = waiting.push(resolve) - 1
      socket.send(JSON.stringify({id, method, params, sessionId}))
    })
}
