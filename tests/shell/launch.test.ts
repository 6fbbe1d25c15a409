// @vitest-environment happy-dom
import {beforeEach, expect, test, vi} from 'vitest'
import {DocSvc} from '@/core/doc/docSvc'
import {container, useGlobalData} from '@/core/inject'
import {PermissionSvc} from '@/core/permissionSvc'
import {AppLaunchState, kLoginDataKey, UserStore} from '@/core/session/userStore'
import {appStorage} from '@/core/storage'
import {LaunchStore} from '@/shell/launch/launchStore'
import {kServerInput} from '@/shell/login/storedValues'
import {ownerMobile} from '../../server/house'
import {appWithServer, refusal} from './appWithServer'

/**
 * Checks how the app decides at its start between the main app, the login and staying where it is.
 * `storeLogin` makes a real session on the test server and saves it as an earlier login would
 * have. `start` then runs the session check, and the tests look at the launch state, the requests
 * and the stored record.
 */
let app: ReturnType<typeof appWithServer>

beforeEach(() => {
  app = appWithServer()
})

/** What the last login left on the phone. */
async function storeLogin() {
  // Calls the server directly, so that preparing the login does not touch the stores under test.
  const ask = async (apiKey: string, fields: object) => {
    const body = JSON.stringify({apiKey: `qz-fact-erp-${apiKey}`, mobile: ownerMobile, ...fields})
    return (await (await fetch('http://server/', {body})).json()).data
  }
  // The code has to be sent first, since the login below reads it from the server's outbox.
  await ask('sendCaptcha', {})
  const data = await ask('userCaptchaLogin', {captcha: app.house.outbox.entries[0]?.text})
  await appStorage.save({key: kLoginDataKey, data})
  // Only requests of the start itself should be counted later.
  app.sent.length = 0
  return data
}

const start = () => container.resolve(LaunchStore).checkSession()
const launchState = () => useGlobalData(UserStore).launchState

test('a valid session opens the main app, at the server that was typed', async () => {
  const {sessionId} = await storeLogin()
  await appStorage.save({key: kServerInput, data: 'http://own'})
  await start()
  expect(launchState()).toBe(AppLaunchState.AppLaunchStateLogIn)
  // The order matters: first the session is checked, then the rights are loaded, then the address
  // of the files.
  expect(app.sentKeys()).toEqual(['checkSession', 'getCurrentRoleFuncList', 'get-sys-environment'])
  expect(app.sent.every(({address}) => address === 'http://own/api.do')).toBe(true)
  expect(useGlobalData(UserStore).user).toMatchObject({mobile: ownerMobile, sessionId})
  expect(useGlobalData(PermissionSvc).permissionIds).toContain('2013-1')
  expect(useGlobalData(DocSvc).baseURLDoc).toBe('http://files/readFile.do')
})

test('the first start asks the server nothing', async () => {
  // Without a stored record there is nothing to check, so the start fails at once and leads to the
  // login.
  await expect(start()).rejects.toThrow()
  expect([launchState(), app.sent]).toEqual([AppLaunchState.AppLaunchStateLogOut, []])
})

test('an ended session, and any failure on the way, lead to the login and leave the stored record', async () => {
  const login = await storeLogin()
  // Each of the three steps is refused in turn. The prepared answer is deleted before the next
  // round, so that the start gets past that step and fails at the following one.
  for (const key of ['checkSession', 'getCurrentRoleFuncList', 'get-sys-environment']) {
    app.answers[`qz-fact-erp-${key}`] = refusal
    await expect(start()).rejects.toThrow(refusal.msg)
    delete app.answers[`qz-fact-erp-${key}`]
    expect([key, launchState()]).toEqual([key, AppLaunchState.AppLaunchStateLogOut])
  }
  // Here the server itself ends the session, instead of a prepared answer.
  app.house.db.run({text: 'delete from session', values: []})
  await expect(start()).rejects.toThrow('会话过期')
  expect(launchState()).toBe(AppLaunchState.AppLaunchStateLogOut)
  expect(await appStorage.load({key: kLoginDataKey})).toEqual(login)
})

test('a lost answer is no reason to sign in anew', async () => {
  await storeLogin()
  const {fetch} = globalThis
  const met = new Set<string>()
  vi.stubGlobal('fetch', async (address: string, options: {body: string}) => {
    // The request is awaited before the error is thrown, so the server has done its work and only
    // the answer is lost. The first answer to each key is lost and a repeated request gets
    // through; three keys were met, so all three steps were repeated.
    const answer = await fetch(address, options)
    const {apiKey} = JSON.parse(options.body)
    if (met.has(apiKey)) return answer
    met.add(apiKey)
    throw new TypeError('Failed to fetch')
  })
  await start()
  expect([launchState(), met.size]).toEqual([AppLaunchState.AppLaunchStateLogIn, 3])
})

test('a start without the network says so and leads nowhere; a later try opens the main app', async () => {
  await storeLogin()
  const {fetch} = globalThis
  vi.stubGlobal('fetch', () => Promise.reject(new TypeError('Failed to fetch')))
  const store = container.resolve(LaunchStore)
  await expect(store.checkSession()).rejects.toThrow()
  // The launch state stays undefined: being offline says nothing about the session, so the user is
  // not sent to the login.
  expect([store.failure, launchState()]).toEqual(['网络不可用，请检查网络后重试', undefined])
  vi.stubGlobal('fetch', fetch)
  // The same store is used again, so its earlier message has to be cleared by the good try.
  await store.checkSession()
  expect([store.failure, launchState()]).toEqual(['', AppLaunchState.AppLaunchStateLogIn])
})
