/*
 * Drives running servers from outside, over HTTP and MQTT, as phones and browsers would. Most
 * tests share one server started at the top and one session, gained with the sign-in code read
 * from its outbox. They also share that outbox, and one test expects exact entries in it, so the
 * order of the tests matters. The last two start servers of their own on temporary folders; the
 * killed one runs as a separate process, whose printed lines give its address and code.
 */
import {type ChildProcess, spawn} from 'node:child_process'
import {mkdtempSync, rmSync} from 'node:fs'
import {get} from 'node:http'
import {createRequire} from 'node:module'
import {tmpdir} from 'node:os'
import sharp from 'sharp'
import {afterAll, expect, test} from 'vitest'
import {startServer} from '../../server/main'
import {topicsOf} from '../../server/outside/phones'
import {deviceOf, startSession} from '../../server/people/sessions'
import {type Row, sql} from '../../server/store/db'
import {asOwner, checkSums, purchaseData} from './factory'

// An import would find the package's part for browsers.
const mqtt: typeof import('mqtt') = createRequire(import.meta.url)('mqtt')
const server = await startServer({plays: true})
afterAll(() => server.close())

/**
 * The code exists only after the first request, so codeOf is a function, called when the login is
 * put together.
 */
async function signIn(url: string, mobile: string, codeOf: () => string | undefined): Promise<string> {
  await post(url, {apiKey: 'qz-fact-erp-sendCaptcha', mobile})
  const {data} = await post(url, {apiKey: 'qz-fact-erp-userCaptchaLogin', mobile, captcha: codeOf()})
  return data.sessionId
}

async function post(url: string, fields: Row): Promise<Row> {
  const headers = {'content-type': 'application/json'}
  return (await fetch(`${url}/dadurad/api.do`, {method: 'POST', headers, body: JSON.stringify(fields)})).json()
}

/**
 * The newest entry of the outbox stands first, so right after the request for a code, entry 0
 * holds it.
 */
const sessionId = await signIn(server.url, server.ownerMobile, () => server.house.outbox.entries[0]?.text)

test('requests come as JSON, as a form or by GET, under each of the addresses', async () => {
  const fields = {apiKey: 'qz-fact-erp-fin-account-list', sessionId, jsonParam: '{"wrapper":true}'}
  const form = new URLSearchParams(fields)
  const headers = {'content-type': 'application/json'}
  // The same fields travel in each request; in the last one the form turns into the query string.
  const requests: [string, RequestInit?][] = [
    ['/api.do', {method: 'POST', body: form}],
    ['//api.do', {method: 'POST', headers, body: JSON.stringify(fields)}],
    ['/dadurad//api.do', {method: 'POST', headers, body: JSON.stringify(fields)}],
    [`/print/api.do?${form}`],
  ]
  for (const [path, init] of requests)
    expect(await (await fetch(server.url + path, init)).json()).toMatchObject({code: 0, data: {rows: []}})

  // Read as an object, these bytes would keep the server busy for ten seconds.
  const bytes = {method: 'POST', headers: {'content-type': 'application/octet-stream'}, body: Buffer.alloc(4_900_000)}
  // The limit is half of the ten seconds, so reading the bytes as fields fails here instead of
  // just being slow.
  const signal = AbortSignal.timeout(5000)
  // An expired session is the answer to a request without fields: the bytes were passed over, not
  // refused.
  expect((await (await fetch(`${server.url}/api.do`, {...bytes, signal})).json()).msgId).toBe('session_expired')

  // The first body is JSON cut off inside a string. The second is valid JSON but 6,000,002 bytes
  // long, so only its size can be the reason. In both the code in the answer is the status made
  // negative.
  for (const [body, status] of [
    ['{"half', 400],
    [`"${'x'.repeat(6_000_000)}"`, 413],
  ] as const) {
    const answer = await fetch(`${server.url}/api.do`, {method: 'POST', headers, body})
    expect([answer.status, (await answer.json()).code]).toEqual([status, -status])
  }
})

test('an uploaded picture comes back, small too, to its own factory only', async () => {
  const painted = (width: number, height: number) =>
    sharp({create: {width, height, channels: 3, background: '#f50'}})
      .png()
      .toBuffer()
  const photo = await painted(900, 600)
  const upload = async (session: string, name: string, content: Buffer) => {
    const body = new FormData()
    // As a phone writes it.
    body.append(name, new Blob([new Uint8Array(content)]), encodeURIComponent(name))
    return (await fetch(`${server.url}/dadurad//v3/upload.do?sessionid=${session}`, {method: 'POST', body})).json()
  }
  expect(await upload('none', 'a.png', photo)).toMatchObject({code: -1, msgId: 'session_expired'})
  const {data} = await upload(sessionId, '样衣.png', photo)
  // Behind a proxy for https the addresses are the proxy's.
  const proxied = {'x-forwarded-proto': 'https', 'x-forwarded-host': 'erp.example'}
  const asked = await fetch(`${server.url}/api.do?apiKey=qz-fact-erp-get-sys-environment`, {headers: proxied})
  expect((await asked.json()).data.doc_center_url).toBe('https://erp.example/')
  const small = await fetch(data.h120[0])
  // The height is set and the width follows: 900 × 120 / 600 = 180.
  expect(await sharp(await small.arrayBuffer()).metadata()).toMatchObject({format: 'jpeg', width: 180, height: 120})
  const large = await fetch(data.org[0])
  // Two quotes before a percent-encoded name are the header's extended form for names beyond
  // ASCII. A name left encoded from the upload would be encoded twice here, with %25 in it, and
  // not match.
  expect(large.headers.get('content-disposition')).toContain(`''${encodeURIComponent('样衣.png')}`)
  expect(Buffer.from(await large.arrayBuffer())).toEqual(photo)
  const bySession = `${server.url}/readFile.do?sessionid=${sessionId}&fileid=${data.id}&thumbFlag=1&thumbType=h240`
  expect((await fetch(bySession)).status).toBe(200)
  expect((await fetch(data.org[0].replace(/epid=.*/, 'epid=other'))).status).toBe(404)
  // %2F is a slash, so the id reads ../data.db and points out of the folder; it has to be as
  // unknown as any wrong id.
  expect((await fetch(`${server.url}/readFile.do?nosession=1&fileid=..%2Fdata.db`)).status).toBe(404)

  // These are 72 million pixels, but being of one colour they pack into a small file: it is the
  // pixels that are too many, not the bytes.
  expect((await upload(sessionId, 'poster.png', await painted(9000, 8000))).msg).toContain('图片过大')

  // Half a logo with a transparent ground: what is there is shown, on white.
  const logo = await sharp({create: {width: 300, height: 300, channels: 4, background: '#0000'}})
    .png({compressionLevel: 0})
    .toBuffer()
  const damaged = await upload(sessionId, 'logo.png', logo.subarray(0, logo.length / 2))
  const shown = sharp(await (await fetch(damaged.data.h120[0])).arrayBuffer())
  // 255 is the most a channel can hold, so a mean of 255 leaves no room for a single darker pixel,
  // as black in place of the transparent or lost part would be.
  expect((await shown.stats()).channels[0]?.mean).toBe(255)

  // The names promise pictures and the content is none, so they are refused, while the page below,
  // which claims to be no picture, is taken.
  for (const name of ['IMG_1.heic', 'IMG_1.avif'])
    expect((await upload(sessionId, name, Buffer.from('nothing'))).msg).toContain('图片无法识别')
  const page = await upload(sessionId, 'page.html', Buffer.from('<script>alert(1)</script>'))
  const handedOut = await fetch(page.data.org[0])
  // As an attachment the page is saved by a browser rather than opened, so its script doesn't run
  // under the server's address.
  expect(handedOut.headers.get('content-disposition')).toContain('attachment')
})

test('the outbox opens at its own address only; logs and crash reports arrive, and push nothing else out', async () => {
  const hand = async (path: string, body?: string) => {
    const headers = body ? {'content-type': 'application/json'} : undefined
    return (await fetch(`${server.url}/dadurad/clog/${path}`, {method: 'POST', headers, body})).json()
  }
  // The two characters of the text take three bytes each in UTF-8, which gives the 6 bytes in the
  // entry expected below.
  expect(await hand('upload', '{"key":"../x","text":"今天"}')).toMatchObject({code: 0})
  expect(await hand('upload', '{"key":"2027-01-01"}')).toMatchObject({code: -400})
  expect(await hand('crash')).toMatchObject({code: -400})
  expect(await hand('crash', '{"name":"TypeError","message":"x"}')).toMatchObject({code: 0})
  const entries = await (await fetch(`${server.outbox}/entries`)).json()
  // The length of the list is compared too: exactly these three, newest first, the oldest being
  // the code from the sign-in at the top. A test placed before this one that adds an entry breaks
  // it.
  expect(entries).toMatchObject([
    {kind: '日志', text: expect.stringContaining('crashes')},
    {kind: '日志', text: '6 字节，已存入数据目录的 logs'},
    {kind: '验证码', to: server.ownerMobile},
  ])
  // A client's shop orders something, once there are clients and styles.
  const order = async () => (await fetch(`${server.outbox}/shops`, {method: 'PATCH'})).json()
  // This has to come before the client and the style are saved, as the refusal depends on there
  // being none.
  expect(await order()).toMatchObject({msg: expect.stringContaining('还没有客户和款号')})
  const {books} = asOwner(server.house)
  books.save('client', {mainBean: {name: '云裳'}})
  const [color, size] = ['601', '605'].map(typeId => books.save('dict', {mainBean: {typeId, codeName: '均色'}}).id)
  books.save('style', {mainBean: {name: '围巾', spec1Ids: color, spec2Ids: size}})
  expect(await order()).toEqual({order: '云裳：MD-围巾 围巾 均色'})
  expect(books.where('orderDemand', {flag: 0})).toHaveLength(1)

  for (const guessed of ['outbox', 'outbox/entries', 'outbox/x/entries'])
    expect(await (await fetch(`${server.url}/${guessed}`)).text()).not.toContain('验证码')
  for (let i = 0; i < 25; i++) await hand('crash', '{}')
  // With the two from above, 27 logs and crash reports were handed in; 20 of them stay.
  expect(Map.groupBy(server.house.outbox.entries, ({kind}) => kind).get('日志')).toHaveLength(20)
})

test('a signed-in phone reads and writes its own messages, and nobody else’s', async () => {
  const {house} = server
  // Both sessions belong to the owner, so what keeps them apart below is the device, not the
  // person.
  const [mine, others] = [sessionId, startSession(house.db, asOwner(house).owner)]
  // The session id is the password, and the device derived from it serves as both user name and
  // client id. With a reconnectPeriod of 0 the client doesn't try again, so a refusal rejects at
  // once and a closed connection stays closed.
  const connect = (password: string, name = deviceOf(password), more = {}) =>
    mqtt.connectAsync(`${server.url.replace('http', 'ws')}/mqtt`, {
      username: name,
      clientId: name,
      password,
      reconnectPeriod: 0,
      clean: false,
      ...more,
    })
  // Refused in turn: an unknown session, a good session under another device's name, and a good
  // session and name with another device's client id.
  await expect(connect('wrong')).rejects.toThrow()
  await expect(connect(mine, deviceOf(others))).rejects.toThrow()
  await expect(connect(mine, deviceOf(mine), {clientId: deviceOf(others)})).rejects.toThrow()

  const [phone, other] = [await connect(mine), await connect(others)]
  const topic = `${topicsOf(deviceOf(mine))}sys/messages/down`
  const heard: string[] = []
  other.on('message', (_topic, text) => heard.push(String(text)))
  // The subscription may be refused or not; what counts is that nothing is heard through it, which
  // is checked at the end.
  for (const forbidden of [topic, '#', '$oc/#', '$oc/devices/+/sys/messages/down'])
    await other.subscribeAsync(forbidden).catch(() => {})
  await phone.subscribeAsync(topic)
  // The listener is set before the message is published, so that it can't be missed.
  const received = new Promise(resolve => phone.on('message', (_topic, text) => resolve(String(text))))
  await phone.publishAsync(topic, '一张小票')
  expect(await received).toBe('一张小票')
  const putOut = new Promise(resolve => other.on('close', () => resolve(true)))
  other.publish(topic, '假的')
  await putOut
  // Checked only once the connection is closed, when nothing more can arrive on it.
  expect(heard).toEqual([])

  // Signed out, it is heard no more.
  house.db.run(sql`delete from session where id = ${others}`)
  // The same password connected above, so the deleted session is what refuses it now.
  await expect(connect(others)).rejects.toThrow()
  await phone.endAsync()
})

test('no other address takes a socket', async () => {
  const headers = {connection: 'Upgrade', upgrade: 'websocket'}
  // Taken as a relative address, // announces a host and names none, so parsing it as a URL
  // throws. The request still has to end in a closed socket, which Node's client reports as a hang
  // up.
  const noAddress = get({port: new URL(server.url).port, path: '//', headers})
  await expect(new Promise((_, reject) => noAddress.on('error', reject))).rejects.toThrow('hang up')
})

test('a new factory has a warehouse for each kind of goods, and none a second time', async () => {
  const data = mkdtempSync(`${tmpdir()}/new-`)
  // Both rounds use the same folder, so the second start finds the warehouses of the first; adding
  // them again would give six names.
  for (let start = 0; start < 2; start++) {
    const {house, close} = await startServer({data})
    const names = house.db.all(sql`select name, typeId from inventory order by typeId`).map(({name}) => name)
    expect([names, house.isExample]).toEqual([['面料仓', '辅料仓', '成品仓'], false])
    await close()
  }
})

test('a server killed while it writes loses no acknowledged bill and leaves no half one', async () => {
  const data = mkdtempSync(`${tmpdir()}/killed-`)
  const prepared = await startServer({data})
  const {providers, warehouses, fabrics, colors} = purchaseData(asOwner(prepared.house))
  // Closed before the other process opens the same folder.
  await prepared.close()
  const bill = {
    mainBean: {providerId: providers[0], invId: warehouses[0]},
    details: Array.from({length: 5}, (_, i) => ({fabricId: fabrics[0], colorId: colors[0], num: i + 1, price: 2.5})),
  }
  const acknowledged = new Set<number>()
  // The set grows over both runs, so the second run stops at 90 in all, not at 90 of its own.
  for (const killAfter of [40, 90]) await writeUntilKilled(data, bill, killAfter, acknowledged)

  const {house, close} = await startServer({data})
  const {db} = house
  const bills = new Set(db.all(sql`select id from fabricPurBill`).map(bill => bill.id))
  // The first run ends with at most 47: the 40 at which it is killed and one more answer for each
  // of the other seven writers. More than 60 shows that the second run wrote too, on the data the
  // first kill left.
  expect(acknowledged.size).toBeGreaterThan(60)
  // Only this direction is checked: a bill may be stored and its answer cut off by the kill.
  expect([...acknowledged].filter(id => !bills.has(id))).toEqual([])
  // The left join keeps bills without a single line, which count as 0 and so are caught as well.
  const half = db.all(sql`select bill.id, count(line.id) n from fabricPurBill bill
    left join fabricPurBill_details line on billId = bill.id group by bill.id having n <> 5`)
  expect(half).toEqual([])
  expect(db.get(sql`pragma integrity_check`)).toMatchObject({integrity_check: 'ok'})
  checkSums(db)
  await close()
  rmSync(data, {recursive: true})
})

async function writeUntilKilled(data: string, bill: Row, killAfter: number, acknowledged: Set<number>) {
  const env = {...process.env, PORT: '0', DATA: data, SEED: '0'}
  const running = spawn(process.execPath, ['--import', 'tsx', 'server/index.ts'], {env})
  const output = linesOf(running)
  const url = (await output.find(/打开 (\S+)/)) ?? ''
  const mobile = (await output.find(/手机号 (\d+)/)) ?? ''
  await post(url, {apiKey: 'qz-fact-erp-sendCaptcha', mobile})
  const captcha = await output.find(/验证码 \d+ (\d+)/)
  const {data: session} = await post(url, {apiKey: 'qz-fact-erp-userCaptchaLogin', mobile, captcha})
  const save = {apiKey: 'qz-fact-erp-fabric-pur-bill-saveBill', sessionId: session.sessionId, jsonParam: bill}
  // Listened for before the writing starts, since the process may be gone before the last writer
  // returns, and an exit already past would not be reported again.
  const exited = new Promise(resolve => running.once('exit', resolve))
  const write = async () => {
    // A process ended by a signal keeps an exitCode of null, so after the kill it is killed that
    // ends the loop.
    while (running.exitCode === null && !running.killed) {
      // Requests cut off by the kill reject; they count as not acknowledged.
      const answer = await post(url, save).catch(() => undefined)
      if (answer?.data?.id) acknowledged.add(answer.data.id)
      if (acknowledged.size >= killAfter) running.kill('SIGKILL')
    }
  }
  // Eight write at once, so that the kill is likely to fall into the middle of others' bills.
  await Promise.all(Array.from({length: 8}, write))
  await exited
}

/** Waits for a line of the server's output. */
function linesOf({stdout}: ChildProcess) {
  // All output is kept, so a line printed before anybody asked for it is still found.
  let text = ''
  const waiting = new Set<() => void>()
  stdout?.on('data', chunk => {
    text += chunk
    for (const look of waiting) look()
  })
  return {
    find: (pattern: RegExp) =>
      new Promise<string | undefined>(resolve => {
        const look = () => {
          const found = pattern.exec(text)
          if (!found) return
          waiting.delete(look)
          resolve(found[1])
        }
        waiting.add(look)
        // Looks at once as well, for the line may be there already and no further output may come.
        // It is added first, so that a hit can take it out again.
        look()
      }),
  }
}
