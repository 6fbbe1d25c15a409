/*
 * Runs a real server over a temporary folder and asks it for app updates over HTTP, the way a
 * phone would. `publish` writes a small export and hands it to `publishUpdate`; `ask` fetches the
 * manifest, and the tests follow its links to the files. Server, folder and key pair are shared,
 * so what one test publishes is still there for the next, and the first test needs a folder in
 * which nothing has been published. The last two tests go further: one starts a second server on a
 * backup, the other runs the release tool as a process of its own.
 */
import {execFileSync, spawnSync} from 'node:child_process'
import {createHash, createVerify, generateKeyPairSync} from 'node:crypto'
import {mkdirSync, mkdtempSync, readdirSync, rmSync, utimesSync, writeFileSync} from 'node:fs'
import {tmpdir} from 'node:os'
import {afterAll, expect, onTestFinished, test, vi} from 'vitest'
import {backUp} from '../../server/backup'
import {startServer} from '../../server/main'
import {publishUpdate} from '../../server/outside/updates'

const data = mkdtempSync(`${tmpdir()}/updates-`)
const server = await startServer({data})
afterAll(async () => {
  // Closed before its folder is deleted, so that it isn't still serving from files that vanish.
  await server.close()
  rmSync(data, {recursive: true})
})

const pem = {type: 'pkcs8', format: 'pem'} as const
const {publicKey, privateKey} = generateKeyPairSync('rsa', {modulusLength: 2048})
const phone = {platform: 'android', runtimeVersion: '1.0.0'}
const address = `${server.url}/dadurad/updates`

/** As the app's own library asks. */
const ask = ({platform, runtimeVersion, deployment}: {platform: string; runtimeVersion: string; deployment?: string}) =>
  fetch(address, {
    headers: {
      accept: 'multipart/mixed,application/expo+json,application/json',
      'expo-protocol-version': '1',
      'expo-platform': platform,
      'expo-runtime-version': runtimeVersion,
      'expo-expect-signature': 'sig, keyid="root", alg="rsa-v1_5-sha256"',
      ...(deployment && {'expo-extra-params': `deployment="${deployment}"`}),
    },
  })

/**
 * Overwrites the same export folder each time, so an earlier release can't be read from there
 * afterwards. The icon has the same content in each release; what differs is the code.
 */
function publish(code: string, deployment?: string) {
  const root = `${data}/export`
  mkdirSync(root, {recursive: true})
  writeFileSync(`${root}/app.hbc`, code)
  writeFileSync(`${root}/icon`, 'a picture')
  const exported = {root, bundle: 'app.hbc', assets: [{path: 'icon', ext: 'png'}]}
  publishUpdate(`${data}/updates`, {...phone, deployment}, exported, privateKey.export(pem).toString())
}

test('a phone gets the newest code that was published for its build, signed by the maker', async () => {
  // Holds only while nothing has been published, so this must stay ahead of the first `publish`.
  expect([(await ask(phone)).status, (await ask(phone)).headers.get('expo-protocol-version')]).toEqual([204, '1'])
  publish('first')
  publish('second')
  // The newest of the three, but for a named deployment: a phone that names none must still get
  // 'second'.
  publish('trial', 'T1')
  const answer = await ask(phone)
  expect(answer.headers.get('content-type')).toContain('application/expo+json')
  // Kept as text, because the signature covers these exact characters; parsing and writing them
  // again could change them.
  const manifest = await answer.text()
  const [, signature = ''] = /^sig="(.+)", keyid="root"$/.exec(answer.headers.get('expo-signature') ?? '') ?? []
  const isSigned = (text: string) => createVerify('RSA-SHA256').update(text).verify(publicKey, signature, 'base64')
  // One digit changed must break the signature, which shows that the check is able to fail.
  expect([isSigned(manifest), isSigned(manifest.replace('1.0.0', '1.0.1'))]).toEqual([true, false])

  const {launchAsset, assets, runtimeVersion} = JSON.parse(manifest)
  expect([runtimeVersion, assets[0].fileExtension]).toEqual(['1.0.0', '.png'])
  for (const [{url, hash}, content] of [
    [launchAsset, 'second'],
    [assets[0], 'a picture'],
  ]) {
    const file = await (await fetch(new URL(url, address))).text()
    expect([file, createHash('sha256').update(file).digest('base64url')]).toEqual([content, hash])
  }
  const trial = JSON.parse(await (await ask({...phone, deployment: 'T1'})).text())
  expect(await (await fetch(new URL(trial.launchAsset.url, address))).text()).toBe('trial')
})

test('other builds get nothing, and no other file of the data folder', async () => {
  publish('code')
  // Lies one level above the updates folder, and its name begins as the platform '../secret' ends.
  // If the platform went into a path unchecked, that request could find this file.
  writeFileSync(`${data}/secret_1.0.0_all.json`, '{"manifest":"secret","signature":""}')
  for (const other of [
    {...phone, platform: 'ios'},
    {...phone, runtimeVersion: '2.0.0'},
    {...phone, platform: '../secret'},
    {...phone, deployment: 'T2'},
  ])
    expect((await ask(other)).status, JSON.stringify(other)).toBe(204)
})

test('each release is newer than the last, though a clock was wrong', async () => {
  const created = async () => JSON.parse(await (await ask(phone)).text()).createdAt
  // The server runs in this process too, so the clock is put right before it is asked. The second
  // release then carries a real time decades before the first one's.
  const clock = vi.spyOn(Date, 'now').mockReturnValue(Date.parse('2050-01-01'))
  publish('code of the future')
  clock.mockRestore()
  const first = await created()
  publish('code')
  expect((await created()) > first).toBe(true)
})

test('code that nobody is told of goes after a day: what is young may be another release’s', async () => {
  const files = `${data}/updates/files`
  publish('old')
  const before = readdirSync(files)
  // Dates the files to 1970, far beyond a day. 'half-written' is made afterwards and keeps the
  // present time, so it has to stay.
  for (const file of before) utimesSync(`${files}/${file}`, 0, 0)
  writeFileSync(`${files}/half-written`, '')
  publish('new')
  const {launchAsset, assets} = JSON.parse(await (await ask(phone)).text())
  // The new release has the same icon as the old one, so a file that looks old may still be
  // needed.
  for (const {url} of [launchAsset, ...assets]) expect((await fetch(new URL(url, address))).status).toBe(200)
  const after = readdirSync(files)
  expect(after).toContain('half-written')
  const gone = before.filter(file => !after.includes(file))
  // A lower bound, since code from earlier tests was aged along with 'old' and may go too.
  expect(gone.length, 'the old program, also packed').toBeGreaterThanOrEqual(2)
})

test('a restored backup offers the same code and package', async () => {
  publish('code')
  writeFileSync(`${data}/updates/app.apk`, 'a package')
  expect(backUp(data, `${data}/copy`)).toBeUndefined()
  const restored = await startServer({data: `${data}/copy`})
  // Registered at once, so that the second server closes even if an expectation below fails.
  onTestFinished(restored.close)
  const headers = {'expo-platform': phone.platform, 'expo-runtime-version': phone.runtimeVersion}
  const {launchAsset} = JSON.parse(await (await fetch(`${restored.url}/updates`, {headers})).text())
  expect(await (await fetch(`${restored.url}/${launchAsset.url}`)).text()).toBe('code')
  const app = await fetch(`${restored.url}/dadurad/updates/app.apk`)
  expect([await app.text(), app.headers.get('content-type')]).toEqual(['a package', expect.stringContaining('android')])
})

test('nothing is released that phones would refuse, or that would cost them their server', () => {
  const maker = `${data}/maker`
  // As the README has it done.
  const outputs = ['--key-output-directory', `${maker}/key`, '--certificate-output-directory', `${maker}/certificate`]
  const name = ['--certificate-validity-duration-years', '20', '--certificate-common-name', 'Factory']
  execFileSync('node_modules/.bin/expo-updates', ['codesigning:generate', ...outputs, ...name])
  // A valid key, but not the one for which the certificate was made.
  writeFileSync(`${data}/other.pem`, privateKey.export(pem))
  const settings = {
    UPDATE_KEY: `${maker}/key/private-key.pem`,
    UPDATE_CERTIFICATE: `${maker}/certificate/certificate.pem`,
    EXPO_PUBLIC_SERVERS: '192.168.1.5:8300',
    DATA: `${data}/nothing`,
  }
  // Each case spoils one setting; the empty one leaves them as they are and ends at the missing
  // data folder.
  for (const [changed, said] of [
    [{UPDATE_KEY: `${data}/other.pem`}, '私钥与证书不是一对'],
    [{EXPO_PUBLIC_SERVERS: ''}, 'EXPO_PUBLIC_SERVERS'],
    [{}, `目录 ${data}/nothing 里没有数据`],
  ] as const) {
    // The settings come after `process.env`, so that values from the developer's own shell don't
    // decide the outcome.
    const env = {...process.env, ...settings, ...changed}
    const {status, stderr} = spawnSync('node_modules/.bin/tsx', ['tools/release.ts'], {env, encoding: 'utf8'})
    expect([status, stderr]).toEqual([1, expect.stringContaining(said)])
  }
})
