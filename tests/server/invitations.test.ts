/*
 * Checks invitation links from their making to their end, over HTTP against one seeded server that
 * runs in the same process. A test asks for a link as the owner, then opens it or posts a form to
 * it without a session, as the invited person would. The tests share the server and its database,
 * so what one leaves behind is there for the next: the factory accepted in the third is unbound
 * again before the fourth invites it.
 */
import {afterAll, expect, test, vi} from 'vitest'
import {startServer} from '../../server/main'
import {startSession} from '../../server/people/sessions'
import {type Row, sql} from '../../server/store/db'
import {now} from '../../server/time'
import {codesIn} from './barcodes'
import {asOwner} from './factory'

const server = await startServer({seed: true})
afterAll(() => server.close())
const {owner} = asOwner(server.house)
const sessionId = startSession(server.house.db, owner)

/**
 * Without a body the options are undefined and fetch sends a GET; with one it posts JSON.
 */
const json = (url: string, body?: Row): Promise<Row> =>
  fetch(url, body && {method: 'POST', headers: {'content-type': 'application/json'}, body: JSON.stringify(body)}).then(
    answer => answer.json(),
  )
/**
 * Gives the whole answer, so that the message of a refusal can be read; ask keeps only the data.
 */
const answerOf = (operation: string, fields: Row) =>
  json(`${server.url}/api.do`, {apiKey: `qz-fact-erp-${operation}`, sessionId, ...fields})
const ask = async (operation: string, fields: Row = {}) => (await answerOf(operation, fields)).data

test('a worker joins by the link that the code holds', async () => {
  const {val} = await ask('wx-createMpInviterWxCode')
  const {webPageUrl} = await ask('wx-getMpInviterShareParam')
  // The operation gives the address of a picture, so the picture is fetched and decoded to show
  // that it holds the very link that is shared.
  expect(await codesIn(await (await fetch(val)).blob())).toEqual([`QRCode ${webPageUrl}`])
  expect(await (await fetch(webPageUrl)).text()).toContain('<title>南口制衣厂邀请您加入</title>')

  const {data} = await json(`${webPageUrl}/invitation`)
  const processIds = `${data.processes[0].id},${data.processes[1].id}`
  // The mark stands for one filled in form. It is how a form sent again is told from somebody
  // else's with the same phone.
  const person = {name: '新来的', phone: '139 0000 0001', processIds, mark: 'his form'}
  expect((await json(webPageUrl, {...person, phone: '139'})).msg).toBe('请输入有效的手机号')
  expect((await json(webPageUrl, {...person, name: ''})).msg).toBe('请填写姓名')
  // Where the answer was lost he sends it again, perhaps put right; nobody else has his form.
  for (const phone of ['13900000009', person.phone, person.phone])
    expect((await json(webPageUrl, {...person, phone})).code).toBe(0)
  // The phone is registered by now, so neither an empty mark nor a different one may touch it.
  for (const mark of ['', 'another form']) expect((await json(webPageUrl, {...person, mark})).msg).toContain('登记过')
  // His mate is handed the same phone.
  expect((await json(webPageUrl, {...person, name: '同来的', phone: '13900000008'})).code).toBe(0)
  // The three sendings left one person: the wrong first phone was replaced, and the spaces typed
  // in the second are gone.
  const {rows} = await ask('staff-list', {staffType: 2, searchToken: '新来的', wrapper: true})
  expect(rows).toMatchObject([{phone: '13900000001', processIds, flag: 1}])
  // Once he is disabled even his own mark does not let him in again.
  await ask('staff-disableStaff', {id: rows[0].id})
  expect((await json(webPageUrl, person)).msg).toContain('请联系工厂重新启用')

  // A new factory has no processes yet.
  const {books} = asOwner(server.house)
  // Every active process is switched off, and stays so for the tests that follow.
  for (const {id} of books.where('process', {flag: 1})) books.setFlag('process', id, 0)
  expect((await json(webPageUrl, {name: '第一位', phone: '13900000002', processIds: ''})).code).toBe(0)
  expect(server.house.db.get(sql`select count(*) n from staff where phone = '13900000002'`)?.n).toBe(1)
})

test('what is sent out leads to the address for outside, from wherever in the house', async () => {
  // Set after the server has started: the address is read when a link is made, not once at the
  // start.
  vi.stubEnv('ADDRESS', 'fabrik.example.com')
  const {webPageUrl} = await ask('wx-getMpInviterShareParam')
  const {val} = await ask('wx-createMpInviterWxCode')
  expect(webPageUrl).toMatch(/^https:\/\/fabrik\.example\.com\/join\/\w+$/)
  // The phone that shows the code stands in the house.
  expect(val.startsWith(server.url)).toBe(true)
  // The picture comes from the server in the house, but the link in it is the one for outside.
  expect(await codesIn(await (await fetch(val)).blob())).toEqual([`QRCode ${webPageUrl}`])
  const {rows} = await ask('process-out-bill-list', {flag: 1})
  const shared = await ask('process-out-bill-shareBillParams', {id: rows[0].id})
  expect(shared.webPageUrl).toMatch(/^https:\/\/fabrik\.example\.com\/document\/\w+$/)
  // The next tests fetch the links they get, which must lead to the running server again.
  vi.unstubAllEnvs()
})

test('a factory accepts once, and no old link works after it was unbound', async () => {
  // Reads the list anew at each call, so relTenantId is that of the moment.
  const factory = async () => (await ask('processing-factory-list', {searchToken: '大朗'})).rows[0]
  const {id} = await factory()
  const {webPageUrl, miniProgramType} = await ask('processing-factory-inviterProFactMpParams', {id})
  expect(miniProgramType).toBe(0)
  expect((await json(`${webPageUrl}/invitation`)).data.processorName).toContain('大朗')
  // The second round sends the same mark, as after a lost answer, and is accepted without harm.
  for (const _ of ['', 'again']) expect((await json(webPageUrl, {mark: 'its form'})).code).toBe(0)
  expect((await factory()).relTenantId).toBeGreaterThan(0)
  // Without the mark it counts as another's attempt, and the link is used up.
  expect((await json(webPageUrl, {})).msg).toContain('邀请已失效')
  // A list that was opened before still offers to invite it.
  expect((await answerOf('processing-factory-inviterProFactMpParams', {id})).msg).toContain('已接受邀请')

  await ask('processing-factory-unbindProcessVuzavad', {id})
  expect((await factory()).relTenantId).toBe(0)
  // Unbinding does not revive the link, not even for the form that was accepted.
  expect((await json(webPageUrl, {mark: 'its form'})).msg).toContain('邀请已失效')
})

test('an invitation ends with its time, and while its factory is disabled', async () => {
  const {db} = server.house
  const {rows} = await ask('processing-factory-list', {searchToken: '大朗'})
  const [{id}] = rows
  const invite = async () => (await ask('processing-factory-inviterProFactMpParams', {id})).webPageUrl
  // An invitation that still holds gives an empty message, which is what the checks below compare
  // with.
  const read = async (url: string) => (await json(`${url}/invitation`)).msg
  const url = await invite()
  await ask('processing-factory-disable', {id})
  expect(await read(url)).toContain('邀请已失效')
  await ask('processing-factory-enable', {id})
  // Being disabled only suspended the factory's link: the same one works again without a new
  // invitation.
  const worker = (await ask('wx-getMpInviterShareParam')).webPageUrl
  expect([await read(url), await read(worker)]).toEqual(['', ''])

  // The same link serves all who are invited within a week; each ends with its time.
  const inviteWorker = async () => (await ask('wx-getMpInviterShareParam')).webPageUrl
  // Moves the invitations six days back, within the week in which a link is given out again.
  db.exec(`update invitation set at = '${now(-6)}'`)
  expect(await inviteWorker()).toBe(worker)
  db.exec(`update invitation set at = '${now(-8)}'`)
  const newer = await inviteWorker()
  // At eight days a new link is made, yet the old one still opens: a link is handed out for a week
  // but lives longer.
  expect([newer === worker, await read(newer), await read(worker)]).toEqual([false, '', ''])
  // Ages all but the newest, which is known by the last part of its link. At 89 days the old one
  // still opens.
  db.exec(`update invitation set at = '${now(-89)}' where token <> '${newer.split('/').at(-1)}'`)
  expect([await inviteWorker(), await read(worker)]).toEqual([newer, ''])

  // Two days more and they have ended, so the limit lies between 89 and 91 days.
  db.exec(`update invitation set at = '${now(-91)}'`)
  for (const old of [url, worker]) expect(await read(old)).toContain('邀请已失效')
  // Who is invited again gets a link that works.
  expect(await read(await invite())).toBe('')
})
