/**
 * What a phone whose processor is four times slower needs to show its first screen: the login page, and home where
 * somebody is signed in. It counts what the page itself takes of the processor, whoever else wants it. The browser is
 * told directly what to do: a test tool watches the page's console and errors, which makes every start slower by a tenth
 * of a second.
 */
import {type ChildProcess, spawn} from 'node:child_process'
import {mkdtempSync, rmSync} from 'node:fs'
import {tmpdir} from 'node:os'
import WebSocket from 'ws'
import {startServer} from '../server/main'
import {startSession} from '../server/people/sessions'
import {sql} from '../server/store/db'
import {chromiumPath} from '../tools/chromium'
import {judge} from './judge'

const slowdown = 4
const visits = 5

const profile = mkdtempSync(`${tmpdir()}/bench-`)
const server = await startServer({seed: true})
const {db} = server.house
const owner = db.get(sql`select id, factoryId from staff`) as {id: number; factoryId: number}
const login = JSON.stringify({sessionId: startSession(db, owner)})
const browser = spawn(
  chromiumPath,
  ['--headless=new', '--no-sandbox', '--remote-debugging-port=0', `--user-data-dir=${profile}`, 'about:blank'],
  {stdio: ['ignore', 'ignore', 'pipe']},
)
const ask = await connect(browser)

judge('login page', await quickest('input[type=tel]'), 1000)
const signIn = `localStorage.setItem('vuzavad-logindataKey', ${JSON.stringify(login)})`
judge('home, signed in, with its tabs', await quickest('[role=tab]', signIn), 1000)

await new Promise(resolve => browser.once('exit', resolve).kill())
await server.close()
rmSync(profile, {recursive: true, force: true})
process.exit()

/** Of several visits, in milliseconds: a busy machine can only make them slower. */
async function quickest(shown: string, before = ''): Promise<number> {
  const times: number[] = []
  for (let i = 0; i < visits; i++) times.push(await visit(shown, before))
  return Math.min(...times)
}

/** With empty stores. */
async function visit(shown: string, before: string): Promise<number> {
  const {browserContextId} = await ask('Target.createBrowserContext')
  const {targetId} = await ask('Target.createTarget', {url: 'about:blank', browserContextId, width: 375, height: 812})
  const {sessionId} = await ask('Target.attachToTarget', {targetId, flatten: true})
  const source = `${before};(${noteFirst})(${JSON.stringify(shown)})`
  await ask('Page.enable', {}, sessionId)
  await ask('Performance.enable', {timeDomain: 'threadTicks'}, sessionId)
  await ask('Page.addScriptToEvaluateOnNewDocument', {source}, sessionId)
  // Meanwhile the browser loads pages of its own, which would slow this one down.
  await new Promise(resolve => setTimeout(resolve, 800))
  const begun = await taken(sessionId)
  await ask('Page.navigate', {url: server.url}, sessionId)
  // Answered by the page as soon as it is there.
  await ask('Runtime.evaluate', {expression: 'window.isShown', awaitPromise: true}, sessionId)
  const time = (await taken(sessionId)) - begun
  await ask('Target.disposeBrowserContext', {browserContextId})
  return time * slowdown * 1000
}

/** Of the processor by the page until now, in seconds. */
async function taken(sessionId: string): Promise<number> {
  const {metrics} = await ask('Performance.getMetrics', {}, sessionId)
  return metrics.find(({name}: {name: string}) => name === 'TaskDuration').value
}

/** Runs in the page: notes when such an element has been drawn first. */
function noteFirst(shown: string) {
  const isShown = new Promise<void>(resolve =>
    new MutationObserver((_changes, observer) => {
      if (!document.querySelector(shown)) return
      observer.disconnect()
      requestAnimationFrame(() => window.setTimeout(resolve))
    }).observe(document, {childList: true, subtree: true}),
  )
  Object.assign(window, {isShown})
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
