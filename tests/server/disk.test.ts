/*
 * Puts the server through what can go wrong around its data: a locked database, a full disk, a
 * backup under load, copies put back, a refused start, a wrong clock and a stop amid a save. Some
 * tests start it in this process and ask it over HTTP, some run it or the backup as a child
 * process, and others call the factory's `answer` directly. What counts in the end is mostly read
 * from the database or asked of the server again, not taken from the first answer alone. Tests
 * that need files get a temporary folder, which must outlive whatever has it open.
 */
import {spawn} from 'node:child_process'
import {existsSync, mkdtempSync, openSync, rmSync, writeFileSync} from 'node:fs'
import {createServer} from 'node:http'
import type {AddressInfo} from 'node:net'
import {tmpdir} from 'node:os'
import {relative} from 'node:path'
import sharp from 'sharp'
import {expect, onTestFinished, test, vi} from 'vitest'
import {clockTrouble} from '../../server/house'
import {startServer} from '../../server/main'
import {startSession} from '../../server/people/sessions'
import {markCopy, takeUpCopy} from '../../server/store/copies'
import {Db, type Row, sql} from '../../server/store/db'
import {now} from '../../server/time'
import {asOwner, checkSums, purchaseData, testFactory} from './factory'

function dataFolder() {
  const folder = mkdtempSync(`${tmpdir()}/disk-`)
  // Vitest runs these hooks in reverse order, so a server whose `close` is registered after this
  // call lets go of the folder before it is removed.
  onTestFinished(() => rmSync(folder, {recursive: true}))
  return folder
}

/**
 * Gives back the parsed answer whatever the HTTP status, so refusals show in `code` and `msg`. It
 * rejects only if there is no connection or no JSON.
 */
async function ask(url: string, operation: string, fields: Row = {}): Promise<Row> {
  const headers = {'content-type': 'application/json'}
  const body = JSON.stringify({apiKey: `qz-fact-erp-${operation}`, ...fields})
  return (await fetch(`${url}/api.do`, {method: 'POST', headers, body})).json()
}

const warehouse = (name: string) => ({jsonParam: {name, typeId: 1}})

test('another program that holds the database keeps nobody from reading; who saves waits for it', async () => {
  const data = dataFolder()
  const {url, house, close} = await startServer({data})
  onTestFinished(close)
  const sessionId = startSession(house.db, asOwner(house).owner)
  const other = new Db(`${data}/data.db`)
  // Takes the write lock and keeps it until the commit below, so the save can't get through in the
  // meantime.
  other.exec('begin immediate; update last_id set id = id + 1')
  let isSaved = false
  const saved = ask(url, 'inventory-save', {sessionId, ...warehouse('一号仓')}).finally(() => {
    isSaved = true
  })
  // Five reads are answered one after another while the save still hangs. They find 0 warehouses,
  // as nothing of it may show yet.
  for (let i = 0; i < 5; i++)
    expect((await ask(url, 'inventory-list', {sessionId, searchToken: '号仓'})).data.total).toBe(0)
  expect(isSaved).toBe(false)
  other.exec('commit')
  expect(await saved).toMatchObject({code: 0})
  other.close()
})

test('who has waited for another program is answered when his save is on the disk, too', async () => {
  const file = `${dataFolder()}/data.db`
  const {house, answer, sessionId} = testFactory(file)
  house.db.waitNoMore()
  const other = new Db(file)
  other.exec('begin immediate; update last_id set id = id + 1')
  const save = (name: string, isThere?: () => boolean) =>
    answer({apiKey: 'qz-fact-erp-inventory-save', sessionId, ...warehouse(name)}, undefined, isThere).later
  // Both saves are asked for while the lock is held, and the commit sets them free. The second
  // sender says he is gone, so he gets -1 and his warehouse must not be in the table.
  const answers = [save('一号仓'), save('二号仓', () => false)]
  other.exec('commit')
  // Who has hung up meanwhile may have been refused since, on another connection.
  expect(await Promise.all(answers)).toMatchObject([{code: 0}, {code: -1}])
  expect(other.all(sql`select name from inventory`)).toEqual([{name: '一号仓'}])
  other.close()
  house.db.close()
})

test('with a full disk the server says so to whoever saves, and all else can be read', async () => {
  const {url, house, close} = await startServer()
  onTestFinished(close)
  const sessionId = startSession(house.db, asOwner(house).owner)
  // SQLite keeps this limit per connection, so it has to be set on the server's own.
  house.db.exec('pragma max_page_count = 1') // no more than it has
  const answers = []
  // Room left in the existing pages may still take some saves, so it goes on until the first one
  // is refused, at most 200 times. If the last of 12 answers is the refusal, the list must hold
  // 11.
  for (let i = 0; i < 200 && !answers.at(-1)?.code; i++)
    answers.push(await ask(url, 'inventory-save', {sessionId, ...warehouse(`${i}号仓`)}))
  expect(answers.at(-1)?.msg).toContain('服务器磁盘已满')
  expect((await ask(url, 'inventory-list', {sessionId, searchToken: '号仓'})).data.total).toBe(answers.length - 1)
})

test('a save too large for the disk takes along neither the others of its moment nor those who only read', async () => {
  const {house, answer, sessionId} = testFactory(`${dataFolder()}/data.db`)
  const send = (operation: string, fields: Row) => {
    const answered = answer({apiKey: `qz-fact-erp-${operation}`, sessionId, ...fields})
    // An answer is either there at once or promised in `later`; awaiting the result works for
    // both.
    return answered.later ?? answered
  }
  // Sent twice with the same `hashKey`. The second time must give the same `data` again and add no
  // second warehouse.
  const first = {...warehouse('一号仓'), hashKey: 'first'}
  const {data} = await send('inventory-save', first)
  // Set only after the first save, whose `id` and `ver` are needed to rename it below.
  house.db.exec('pragma max_page_count = 1') // no more than it has
  const remark = '字'.repeat(1000)
  // Half a million characters of remarks in all, far more than the free room in the pages. They
  // are sent together with four small requests, which must succeed all the same.
  const tooLarge = Array.from({length: 500}, (_, i) => ({...warehouse(`${i}号仓`).jsonParam, remark}))
  const answers = await Promise.all([
    send('inventory-save', {jsonParam: {id: data.id, ver: data.ver, name: '二号仓', typeId: 1}}),
    send('inventory-save', first),
    send('inventory-list', {}),
    send('wx-getMpInviterShareParam', {}),
    ...tooLarge.map(jsonParam => send('inventory-save', {jsonParam})),
  ])
  expect(answers.at(-1)?.msg).toContain('服务器磁盘已满')
  expect(answers.slice(0, 4)).toMatchObject([{code: 0}, {code: 0, data}, {code: 0}, {code: 0}])
  // A link leaves the house once, for what was saved.
  expect(house.outbox.entries.filter(({kind}) => kind === '分享')).toHaveLength(1)
  // Counts the large saves that got through; the first four answers are left out. The 1 added
  // below is the first warehouse, which was renamed and not doubled.
  const saved = answers.filter(({code}, i) => !code && i > 3).length
  expect((await send('inventory-list', {})).data.total).toBe(1 + saved)
  house.db.close()
})

test.runIf(existsSync('/dev/full'))('a full disk under its own log does not stop the server', async () => {
  // Port 0 lets the system choose a free port, which is then released for the child. It has to be
  // known beforehand, because the child can't print it: its output goes to a device that refuses
  // every write.
  const free = createServer().listen(0)
  const {port} = free.address() as AddressInfo
  await new Promise(done => free.close(done))
  const full = openSync('/dev/full', 'w')
  // Named from where the server is started, as by default.
  const env = {...process.env, PORT: String(port), DATA: relative(process.cwd(), dataFolder()), SEED: '0'}
  const running = spawn(process.execPath, ['--import', 'tsx', 'server/index.ts'], {
    env,
    stdio: ['ignore', full, full],
  })
  const ended = new Promise(done => running.once('exit', done))
  // Until the child listens, the connection is refused. That becomes undefined, so the poll simply
  // tries again.
  const wish = () => ask(`http://127.0.0.1:${port}`, 'sendCaptcha', {mobile: '13800000001'}).catch(() => undefined)
  await expect.poll(wish, {timeout: 120_000}).toMatchObject({code: 0})
  // Asking again for the same number is answered with a wait in seconds, so the first request was
  // taken and the process is still running.
  expect(await wish()).toMatchObject({msg: expect.stringContaining('秒后')})
  running.kill()
  await ended
})

test('a backup made under load is a data folder that opens, with all that was saved before it', async () => {
  const data = dataFolder()
  const {url, house, close} = await startServer({data})
  onTestFinished(close)
  const sessionId = startSession(house.db, asOwner(house).owner)
  const {providers, warehouses, fabrics, colors} = purchaseData(asOwner(house))
  const picture = await sharp({create: {width: 9, height: 9, channels: 3, background: '#f50'}})
    .png()
    .toBuffer()
  const upload = {method: 'POST', headers: {'content-type': 'application/octet-stream'}, body: new Uint8Array(picture)}
  const {data: file} = await (await fetch(`${url}/v3/upload.do?sessionid=${sessionId}`, upload)).json()

  const details = [{fabricId: fabrics[0], colorId: colors[0], num: 3, price: 2.5}]
  const bill = {mainBean: {providerId: providers[0], invId: warehouses[0]}, details}
  const buy = async (): Promise<number> =>
    (await ask(url, 'fabric-pur-bill-saveBill', {sessionId, jsonParam: bill})).data.id
  // These twenty are saved before the backup begins, so all of them must be in the copy. Those
  // bought while it runs may be missing.
  const before = await Promise.all(Array.from({length: 20}, buy))
  const target = `${dataFolder()}/copy`
  const env = {...process.env, DATA: data}
  const running = spawn(process.execPath, ['--import', 'tsx', 'server/backup.ts', target], {env, stdio: 'inherit'})
  // Listened for before the loop: the exit may come while purchases are awaited, and a listener
  // added later would miss it.
  const ended = new Promise(done => running.once('exit', done))
  // `exitCode` is null while the child runs, so eight purchases at a time go on for as long as the
  // backup takes.
  while (running.exitCode === null) await Promise.all(Array.from({length: 8}, buy))
  expect(await ended).toBe(0)

  const again = await startServer({data: target})
  onTestFinished(again.close)
  // A ticket that was printed since means nothing here, rather than another bundle, and a number of today no other bill.
  const printed = asOwner(house).books.where('fabricPurBill', {})
  // The session was begun on the first server and is accepted here, so it came along with the
  // copy.
  const {id} = (await ask(again.url, 'fabric-pur-bill-saveBill', {sessionId, jsonParam: bill})).data
  // The first server went on giving ids after the copy was made. The copy must start more than a
  // million above the highest of them, so that the two never mean different things by one id.
  expect(id).toBeGreaterThan(Math.max(...printed.map(bill => bill.id)) + 1_000_000)
  const {billNo} = asOwner(again.house).books.find('fabricPurBill', id)
  expect(printed.map(bill => bill.billNo)).not.toContain(billNo)
  checkSums(again.house.db)
  const saved = new Set(
    asOwner(again.house)
      .books.where('fabricPurBill', {})
      .map(({id}) => id),
  )
  expect(before.filter(id => !saved.has(id))).toEqual([])
  // The link names the first server, so its address is exchanged to ask the copy for the picture.
  expect((await fetch(file.org[0].replace(url, again.url))).status).toBe(200)

  // As a power cut may have left the small copy of an older version.
  const small = file.h120[0].replace(url, again.url)
  const size = async () => (await (await fetch(small)).arrayBuffer()).byteLength
  const whole = await size()
  // An empty file stands where the small picture was. The server must not hand it out but give as
  // many bytes as before.
  writeFileSync(`${target}/files/${file.id}.120`, '')
  expect([whole > 0, await size()]).toEqual([true, whole])
})

test('whichever copies are put back one after another, none gives an id that was given before', () => {
  onTestFinished(() => void vi.useRealTimers())
  const lastIdOf = (db: Db) => db.get<{id: number}>(sql`select id from last_id`)?.id as number
  const begun = Date.now()
  /** The ids with which a copy of so many minutes ago begins, once it is put back after so many more. */
  const begins = (entered: number, madeAt: number, backAt: number) => {
    const {db} = testFactory()
    db.run(sql`update last_id set id = id + ${entered}`)
    vi.useFakeTimers({now: begun + madeAt * 60_000, toFake: ['Date']})
    db.exec(markCopy())
    vi.setSystemTime(begun + backAt * 60_000)
    takeUpCopy(db)
    return lastIdOf(db)
  }
  const day = 24 * 60
  const [monday, tuesday] = [
    [0, 0],
    [5000, day],
  ] as const
  const mondays = begins(...monday, 2 * day)
  // Half an hour later once more; or another copy, after as long as lies between both.
  expect(begins(...monday, 2 * day + 30)).toBeGreaterThan(mondays + 5000)
  // Both copies are put back 2 × 1440 = 2880 minutes after they were made. A leap that depended on
  // this span alone would set them only 5000 apart, the ids entered in between, and not the 50,000
  // asked for here.
  expect(begins(...tuesday, 3 * day)).toBeGreaterThan(mondays + 50_000)
})

test('a start that would harm says why, and leaves everything as it is', async () => {
  const [data, missing] = [dataFolder(), `${dataFolder()}/factory`]
  const start = (more: object) => {
    // `more` comes last, so a test can replace the port or host given here.
    const env = {...process.env, PORT: '0', HOST: '127.0.0.1', ...more}
    return spawn(process.execPath, ['--import', 'tsx', 'server/index.ts'], {env})
  }
  // Gathers both outputs from the start, as the message may come on either, and gives back all the
  // text once `end` matches.
  const sayOf = async ({stdout, stderr}: ReturnType<typeof start>, end: RegExp) => {
    let text = ''
    for (const output of [stdout, stderr]) output.on('data', chunk => (text += chunk))
    await expect.poll(() => text, {timeout: 120_000}).toMatch(end)
    return text
  }
  const running = start({DATA: data, OWNER: '13912345678', SEED: '0'})
  // The port was chosen by the system, so it is read from what the server prints. A later start
  // uses it to run into a port already taken.
  const port = /:(\d+)/.exec(await sayOf(running, /手机号/))?.[1]
  // The dot doesn't match a line break, so the refusal and the `DATA=` it names must stand on one
  // line.
  const refused = async (more: object) => sayOf(start(more), /没有启动.*DATA=/)
  // A disk that isn't there: nobody enters his day into another factory.
  expect(await refused({DATA: missing})).toContain('没有工厂的数据')
  expect(existsSync(missing)).toBe(false)
  // A copy that found no room.
  const empty = dataFolder()
  writeFileSync(`${empty}/data.db`, '')
  expect(await refused({DATA: empty})).toContain('没有工厂的数据')
  expect(await refused({DATA: data})).toContain('已经在运行')
  // With an owner given, a new factory would be allowed in the missing folder, but the port is
  // taken. The message repeats the command to use, and no database may be left behind.
  expect(await refused({DATA: missing, OWNER: '13912345678', PORT: port})).toContain(
    `OWNER=13912345678 DATA=${missing} npm start`,
  )
  expect(existsSync(`${missing}/data.db`)).toBe(false)
  // Whatever held the folder is gone with its process.
  const ended = new Promise(done => running.once('exit', done))
  // This signal can't be caught, so the server has no chance to tidy up after itself.
  running.kill('SIGKILL')
  await ended
  // The first versions hold nothing but the database.
  const older = new Db(`${data}/data.db`)
  // Without `force` this throws if the file is missing, so it also shows that the killed server
  // left it there.
  rmSync(`${data}/running`)
  // Tried twice, because a refused start must not leave anything that would change the answer to
  // the next one.
  for (const _ of [1, 2]) expect(await refused({DATA: data})).toContain('旧版本')
  older.close()
  // No owner is passed this time; the number printed must come from the data.
  const next = start({DATA: data})
  expect(await sayOf(next, /手机号/)).toContain('13912345678')
  next.kill()
})

test('a clock that can’t be right is told, by what was entered last', () => {
  const {books, db} = testFactory()
  expect(clockTrouble(db)).toBeUndefined()
  const {id} = books.save('client', {mainBean: {name: '林记服饰'}})
  // Written straight into the table, so that the last entry can be given any time.
  const enteredAt = (time: string) => db.run(sql`update client set createdDate = ${time} where id = ${id}`)
  // An entry later than the clock means that the clock is behind. In the other direction 30 back
  // is still accepted and 32 is not, so the limit lies between them.
  enteredAt(now(1))
  expect(clockTrouble(db)).toContain('还早')
  enteredAt(now(-30))
  expect(clockTrouble(db)).toBeUndefined()
  enteredAt(now(-32))
  expect(clockTrouble(db)).toContain('最后一次录入')
})

test('a server that stops finishes what was asked of it before it lets go of the database', async () => {
  const data = dataFolder()
  const {url, house, close} = await startServer({data})
  const sessionId = startSession(house.db, asOwner(house).owner)
  // A promise runs its executor at once, so the real function is in place before `turn` can call
  // it.
  let isAsked = () => {}
  const asked = new Promise<void>(done => {
    isAsked = done
  })
  // Holds the save for 300 ms before its turn and reports that it has got there. `close` is thus
  // called while the save is under way and not yet written.
  house.db.turn = async () => {
    isAsked()
    await new Promise(done => setTimeout(done, 300)) // as behind many others
  }
  // The connection may end before the answer arrives, which is no failure here: what counts is the
  // row in the database.
  const saved = ask(url, 'inventory-save', {sessionId, ...warehouse('一号仓')}).catch(() => {})
  await asked
  await close()
  await saved
  // Opened only after `close` has finished, so it sees what the server had really written by then.
  const left = new Db(`${data}/data.db`)
  expect(left.all(sql`select name from inventory where name like '%号仓'`)).toEqual([{name: '一号仓'}])
  left.close()
})
