/*
 * Checks how the server signs people in, keeps or ends their sessions, grants rights and answers
 * odd input. The tests of codes and passwords drive a Codes directly with a clock moved by hand;
 * most others get a factory from testFactory and send requests to it. The factory's `ask` throws a
 * refusal, whereas `answer` returns it as a negative code with a msgId, and puts the result of
 * slow operations such as password checks under `later`, which has to be awaited. Within a test
 * the order of lines matters, since tries, codes and sessions left by earlier lines count in later
 * ones.
 */
import fc from 'fast-check'
import {expect, test, vi} from 'vitest'
import {apiKeys} from '@/core/api/operations'
import {onlyReads} from '@/core/api/operations/reads'
import {forgetOld, ownerMobile} from '../../server/house'
import {operations} from '../../server/ops'
import {Codes} from '../../server/people/codes'
import {ownerOf} from '../../server/people/sessions'
import {perform} from '../../server/request/api'
import {sql} from '../../server/store/db'
import {Refusal} from '../../server/store/refusal'
import {sentBy} from '../../server/store/sent'
import {allTables} from '../../server/store/tables'
import {now} from '../../server/time'
import {checkSums, purchaseData, testFactory} from './factory'

test('only a valid code signs in, once, in time, with few tries from one address', () => {
  let time = 0
  const codes = new Codes(() => time)
  const use = (code: string, mobile = '1', ip = 'home') => codes.use(mobile, code, ip)
  const code = codes.make('1')
  // The code may happen to be 000000 itself, so the wrong one has to be picked after it is known.
  const wrong = code === '000000' ? '000001' : '000000'
  expect(() => codes.make('1')).toThrow('60秒后')
  expect(() => use(code, '2')).toThrow('失效')
  // Three wrong tries from this address stay below the five that would shut it out, so the right
  // code still works next. Full-width digits count as wrong and are not converted.
  for (const text of [wrong, '', '１２３４５６']) expect(() => use(text)).toThrow('错误')
  use(code)
  expect(() => use(code)).toThrow('失效')

  time += 60_000
  const second = codes.make('1')
  // Five wrong tries use up what this address has for the mobile: even the right code is then
  // refused there, as if it had expired.
  for (let i = 0; i < 5; i++) expect(() => use('wrong', '1', 'elsewhere')).toThrow('错误')
  expect(() => use(second, '1', 'elsewhere')).toThrow('失效')
  time += 60_000
  const third = codes.make('1')
  // Neither a stranger's guesses nor his wish for another code end the one that was sent.
  use(second)
  // Both codes were good until one was used. Signing in with the second ends the third as well.
  expect(() => use(third)).toThrow('失效')

  time += 60_000
  const fourth = codes.make('1')
  // One millisecond past five minutes, the first moment at which this test expects the code to be
  // dead.
  time += 5 * 60_000 + 1
  expect(() => use(fourth)).toThrow('失效')
})

test('who guesses is slowed down by his address, and locks nobody else out', async () => {
  let time = 0
  const codes = new Codes(() => time)
  const guess = (mobile: number, ip = 'elsewhere') => codes.tryPassword(`${mobile}`, ip, async () => false)
  // The limit belongs to mobile and address together: after five failures here a sixth has to
  // wait, while the same mobile gets in from `home` at once.
  for (let i = 0; i < 5; i++) await expect(guess(1)).rejects.toThrow('手机号或密码错误')
  await expect(guess(1)).rejects.toThrow('3分钟后')
  await codes.tryPassword('1', 'home', async () => true)

  // Now the address alone is counted, over different mobiles: 5 + 24 = 29 wrong passwords and the
  // refused sixth try come before mobile 30, which has to wait although it was never tried.
  for (let i = 2; i < 26; i++) await expect(guess(i)).rejects.toThrow('手机号或密码错误')
  await expect(guess(30)).rejects.toThrow('1分钟后')
  // Codes are counted apart from passwords: the address that may not try another password still
  // gets 30 tries with codes, and only the 31st is held off.
  for (let i = 0; i < 30; i++) expect(() => codes.use(`${i}`, '123456', 'elsewhere')).toThrow('失效')
  expect(() => codes.use('1', '123456', 'elsewhere')).toThrow('1分钟后')
  await expect(guess(30, 'home')).rejects.toThrow('手机号或密码错误')
  // Half a minute gives the address one more try, not a whole new set: mobile 30 is checked again,
  // and 31 has to wait.
  time += 30_000
  await expect(guess(30)).rejects.toThrow('手机号或密码错误')
  await expect(guess(31)).rejects.toThrow('1分钟后')
})

test('who works with the app stays signed in, who has not for a month signs in anew', () => {
  const {ask, db, sessionId} = testFactory()
  // Moves the last use of the sessions into the past instead of moving the clock.
  const rest = (days: number) => db.run(sql`update session set at = ${now(-days)}`)
  rest(29)
  ask('client-save', {jsonParam: {name: '林记服饰', hashKey: 'k1'}})
  expect(db.get(sql`select at from session`)?.at > now(-1)).toBe(true)
  // Who only looks, too: the app asks whenever it is taken up again.
  rest(29)
  ask('checkSession', {sessionId})
  expect(db.get(sql`select at from session`)?.at > now(-1)).toBe(true)
  // A month of the factory's work, whatever the clock says: one start with a wrong one ends nothing.
  const workOn = (days: number[]) => {
    // Stands for a day's work by a bill number of that day: 2027-02-03 becomes CG270203.
    for (const day of days)
      db.run(sql`insert into last_number values(1, ${`CG${now(day).slice(2, 10).replaceAll('-', '')}`}, 1)`)
    forgetOld(db)
  }
  rest(31)
  // The days are 0 to -28, which is 29 of them, and one a year ahead. That single day from a wrong
  // clock must not count as a year gone by, so the session of 31 days ago is still valid.
  workOn([365, ...Array.from({length: 29}, (_, day) => -day)])
  expect(ask('checkSession', {sessionId})).toMatchObject({validFlag: 1})
  rest(31)
  // With two more days of work the month is full, and the same age now ends the session.
  workOn([-29, -30])
  expect(ask('checkSession', {sessionId})).toEqual({validFlag: 0})
  expect(() => ask('client-save', {jsonParam: {name: '周记服饰', hashKey: 'k2'}})).toThrow('会话已失效')
})

test('the owner whom a start names is one who is still there', () => {
  const {books, db, owner} = testFactory()
  const {roleIds} = books.find('staff', owner.id)
  const hire = (name: string, authPhone: string, roleIds = '') => {
    const {id} = books.save('staff', {mainBean: {staffType: 1, name}})
    books.change('staff', id, {authPhone, roleIds})
  }
  hire('裁床', '13900000001')
  // Only this one gets the owner's roles. 裁床 was hired earlier and can sign in too, but must not
  // be named as owner below.
  hire('新厂长', '13900000002', roleIds ?? '')
  expect(ownerOf(db)).toBe(ownerMobile)
  books.setFlag('staff', owner.id, 0)
  expect(ownerOf(db)).toBe('13900000002')
})

test('sessions end with logout, a new password elsewhere, and the user being disabled', async () => {
  const {answer, house, books, owner, signIn, sessionId} = testFactory()
  const ask = (operation: string, fields = {}) => answer({apiKey: `qz-fact-erp-${operation}`, ...fields})
  const isValid = (sessionId: string) => ask('checkSession', {sessionId}).data.validFlag === 1
  expect(ask('checkSession', {sessionId: 'none'})).toMatchObject({code: 0, data: {validFlag: 0}})
  expect(ask('fin-account-list')).toMatchObject({code: -1, msgId: 'session_expired', msg: '会话已失效，请重新登录'})
  expect(ask('sendCaptcha', {mobile: '13900000000'}).code).toBe(-1)

  // A fresh Codes remembers no code made for this mobile; otherwise the next one would be refused
  // for 60 seconds. The same goes for the replacements below.
  house.codes = new Codes()
  const elsewhere = signIn(ownerMobile)
  house.codes = new Codes()
  ask('sendCaptcha', {mobile: ownerMobile})
  const captcha = house.outbox.entries[0]?.text
  // A password that is refused must not use up the captcha, because the next line sends the same
  // one again.
  expect(await ask('user-setPassword', {sessionId, pwd: '123', captcha}).later).toMatchObject({code: -1})
  expect((await ask('user-setPassword', {sessionId, pwd: 'blue-cotton', captcha}).later)?.code).toBe(0)
  // The session that set the password goes on, and the owner's other one ends.
  expect([isValid(sessionId), isValid(elsewhere)]).toEqual([true, false])
  // The mobile is written with blanks on purpose: the login has to find the owner all the same.
  const logIn = (pwd: string) => ask('userPwdLogin', {mobile: '138 0000 0001', pwd}).later
  const second = (await logIn('blue-cotton'))?.data.sessionId
  ask('logout', {sessionId})
  expect([isValid(sessionId), isValid(second)]).toEqual([false, true])

  // All at once: the right one comes too late.
  const guesses = await Promise.all(['a', 'b', 'c', 'd', 'e', 'blue-cotton'].map(logIn))
  // Eight characters are just the length of both messages, so whatever follows them is not
  // compared. The sixth password is correct but still refused, so tries must be counted when they
  // begin, not when their check is done.
  expect(guesses.map(answer => answer?.msg.slice(0, 8))).toEqual([
    ...Array(5).fill('手机号或密码错误'),
    '密码错误次数过多',
  ])

  books.setFlag('staff', owner.id, 0)
  expect(isValid(second)).toBe(false)
  // Without this the sign-in might fail merely because a code was made a moment ago, and would
  // prove nothing about the disabled user.
  house.codes = new Codes()
  expect(() => signIn(ownerMobile)).toThrow()
})

test('the phone whose answer was lost may use its code again for a minute, and nobody else', () => {
  const {answer, house, db} = testFactory()
  let clock = 0
  house.codes = new Codes(() => clock)
  const ask = (operation: string, fields: object, ip = '1') =>
    answer({apiKey: `qz-fact-erp-${operation}`, mobile: ownerMobile, ...fields}, {address: '', ip}).code
  ask('sendCaptcha', {})
  const captcha = house.outbox.entries[0]?.text
  const logIn = (hashKey?: string, ip?: string) => ask('userCaptchaLogin', {captcha, hashKey}, ip)
  // What can't be written leaves the code good.
  const said = vi.spyOn(console, 'error').mockImplementation(() => {})
  // Makes the login fail at its last step, when the session is written, after the code has been
  // found right.
  db.exec(`create trigger full before insert on session begin select raise(abort, 'full'); end`)
  expect(logIn('mine')).toBeLessThan(0)
  db.exec('drop trigger full')
  said.mockRestore()
  // The repeat is granted only to the same hashKey from the same address. Another key, no key, or
  // address 2 with the right key is refused.
  expect([logIn('mine'), logIn('mine'), logIn('other'), logIn(), logIn('mine', '2')]).toEqual([0, 0, -1, -1, -1])
  clock += 61_000
  expect(logIn('mine')).toBe(-1)
})

test('a role may do what it was granted, from the next request on', () => {
  const {answer, books, signIn} = testFactory()
  const roleId = books.save('role', {mainBean: {name: '出纳'}}).id
  const staff = books.save('staff', {mainBean: {name: '小王', staffType: 1, roleIds: roleId}})
  books.change('staff', staff.id, {authPhone: '13900000001'})
  // The session begins before the role has any rights and is kept to the end, so each change below
  // must take effect without a new sign-in.
  const sessionId = signIn('13900000001')
  const save = () =>
    answer({apiKey: 'qz-fact-erp-fin-account-save', sessionId, jsonParam: {typeId: 0, name: '现金', acctNo: '1'}})
  expect(save()).toMatchObject({code: -1, msgId: 'no_right'})
  books.change('role', roleId, {funcCodes: '2010-70-60-1'})
  const saved = save()
  expect(saved.code).toBe(0)
  // The granted code covers new accounts only. With an id the same operation is an edit, which
  // needs a right of its own.
  const edit = {typeId: 0, name: '现金', acctNo: '2', id: saved.data.id}
  expect(answer({apiKey: 'qz-fact-erp-fin-account-save', sessionId, jsonParam: edit}).msgId).toBe('no_right')
  books.setFlag('role', roleId, 0)
  expect(save().msgId).toBe('no_right')
})

test('whatever the app can ask for is answered, and nothing else', () => {
  const {answer, sessionId} = testFactory()
  expect(apiKeys.filter(apiKey => !operations[apiKey])).toEqual([])
  // `toString` and `constructor` exist on every plain object, so a bare lookup by key would find a
  // function for them.
  for (const apiKey of ['toString', '', 'constructor', undefined])
    expect(answer({apiKey, sessionId}).msg).toBe('此功能尚未开放')
})

test('nothing is too long, too deep or too odd to be answered', async () => {
  const {answer, sessionId} = testFactory()
  // Built as text and parsed, which gives arrays nested 20,000 deep that a recursive walk may not
  // survive. `{toString: 1}` in the cases below throws as soon as it is turned into text.
  const nested = (depth: number): unknown => JSON.parse('['.repeat(depth) + ']'.repeat(depth))
  const many = Array.from({length: 5000}, (_, i) => i + 1)
  const cases = {
    searchToken: ['长'.repeat(20_000)],
    orderBy: ['id desc,'.repeat(3000)],
    processIds: [many, many.join()],
    roleIds: [many],
    hashKey: [nested(20_000), {toString: 1}],
    id: [nested(20_000), {toString: 1}, [{toString: 1}]],
    targetApiKey: ['constructor'],
  }
  // Logout is left out because it would end the session that the other requests share.
  for (const apiKey of apiKeys.filter(apiKey => apiKey !== 'qz-fact-erp-logout'))
    for (const [field, values] of Object.entries(cases))
      for (const value of values) {
        const answered = answer({apiKey, sessionId, [field]: value})
        // The key and field are in the list only so that a failure names its case; what counts is
        // that no msgId is `error`.
        expect([apiKey, field, ((await answered.later) ?? answered).msgId]).not.toContain('error')
      }
  expect(answer({apiKey: {toString: 1}, sessionId}).msgId).toBe('not_open')
  const lines = {details: many.map(() => ({})), formFields: many.map(i => `details.${i}`).join()}
  expect(answer({apiKey: 'qz-fact-erp-provider-save', sessionId, ...lines}).msg).toBe('请求格式有误')
})

test('any text in any parameter gets an answer or a refusal', async () => {
  const factory = testFactory()
  const {house, db, books} = factory
  const ids = Object.values(purchaseData(factory)).flat()
  const fields = allTables().flatMap(({all, lists}) =>
    [all, ...lists.map(list => list.columns)].flat().map(f => f.name),
  )
  // Adds the forms that filters take, so billTime also gives billTimes, billTimeGte and
  // billTimeLte.
  const suffixed = fields.flatMap(name => [name, `${name}s`, `${name}Gte`, `${name}Lte`])
  const common = [
    'id',
    'ids',
    'ver',
    'pageNo',
    'pageSize',
    'searchToken',
    'orderBy',
    'wrapper',
    'mobile',
    'captcha',
    'pwd',
  ]
  // The common keys are listed twice to come up more often among the many column names.
  const key = fc.constantFrom(...common, ...common, ...new Set([...suffixed, 'jsonParam', 'columns', 'roleId']))
  const text = fc.oneof(
    fc.string({unit: 'binary'}),
    fc.constantFrom(
      `' or 1=1 --`,
      '%',
      '\0',
      '\ud800',
      '1e9',
      '-1',
      '0',
      '1',
      '2',
      'NaN',
      '99999999999999999999',
      '2027-02-30',
    ),
    fc.constantFrom('2027-01-01', 'id desc', 'billTime desc,id', '13800000001', '1,2,,3', '0.00001', '__proto__'),
  )
  // By weight, 4 of 9 values are text, 4 are ids of existing records, which get a request further
  // than noise would, and 1 is of an odd type.
  const value = fc.oneof(
    {arbitrary: text, weight: 4},
    {arbitrary: fc.constantFrom(...ids, ...ids.map(String)), weight: 4},
    fc.constantFrom(null, true, 1.5, -0, 1e300, [], {}, [1, null], {a: {b: []}}),
  )
  const record = fc.dictionary(key, value, {maxKeys: 8})
  const bill = fc.record({mainBean: record, details: fc.array(record, {maxLength: 3})}, {requiredKeys: []})
  const sent = fc.record(
    {
      jsonParam: fc.oneof(
        record,
        bill,
        bill.map(bill => JSON.stringify(bill)),
        value,
      ),
      mainBean: record,
    },
    {requiredKeys: []},
  )
  const operation = fc.constantFrom(...Object.entries(operations))
  const statements = new Set<string>()
  // Bound to db, since the replacement below calls the real method by itself.
  const all = db.all.bind(db)
  db.all = query => {
    statements.add(query.text)
    return all(query)
  }
  let answered = 0
  // SQLite's count of rows changed on this connection; it stays the same if a request wrote
  // nothing.
  const isWritten = () => db.get(sql`select total_changes() n`)?.n
  await fc.assert(
    fc.asyncProperty(operation, record, sent, async ([apiKey, operation], top, inner) => {
      const before = isWritten()
      try {
        // `inner` comes last, so its jsonParam and mainBean win over keys of the same name in
        // `top`.
        const request = sentBy({...top, ...inner})
        if ('open' in operation) await operation.open(request, house, {address: '', ip: ''})
        else await perform(house, apiKey as never, operation, request, books.who)
        answered++
        // The app asks these again unasked. A statement is kept as a document, once.
        if (onlyReads(apiKey) && !apiKey.endsWith('pdf-get')) expect([apiKey, isWritten()]).toEqual([apiKey, before])
      } catch (error) {
        // Anything but a Refusal fails the run, including the failed expectation just above, which
        // lands here too. A refusal must carry a Chinese message that users can read.
        if (!(error instanceof Refusal)) throw error
        expect(error.message).toMatch(/[一-龥]/)
      }
    }),
    {numRuns: 6000},
  )
  // Guards the test itself: if nearly all of the 6000 requests were refused early, the checks
  // above would hardly have run.
  expect(answered).toBeGreaterThan(500)
  // All runs share one database, so this looks at what their writes have left together.
  checkSums(db)
  // Nothing from a request became SQL, or there would be thousands.
  expect(statements.size).toBeLessThan(1500)
})
