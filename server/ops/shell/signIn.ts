/*
 * Signs staff in by a code sent to their phone or by password, keeps sessions alive and ends them,
 * and lets a user change his password. Both ways of signing in look up an enabled staff row by
 * phone number and finish in `signIn`, which starts the session and builds the login info from it.
 * Codes and password attempts go through `house.codes`. The `open` handlers get the house and look
 * up any user themselves, while `run` and `wait` work for the user in `who`.
 */
import {
  endSessions,
  findUser,
  functionCodes,
  hashPassword,
  isPassword,
  loginInfo,
  renewSession,
  startSession,
  userOf,
} from '../../people/sessions'
import {everyone, type House, type Operations} from '../../request/operation'
import {type Row, sql, whenFree} from '../../store/db'
import {idsIn} from '../../store/fields'
import {Refusal} from '../../store/refusal'
import {textFrom} from '../../store/wire'
import {now} from '../../time'

const staffWith = ({db}: House, mobile: string): Row | undefined =>
  db.get(sql`select * from staff where authPhone = ${mobile} and flag = 1`)

/** Nobody signs in with this number: why, in words that help. */
function refuseLogin({db}: House, mobile: string): never {
  // Called only after `staffWith` found nobody enabled, so a row that turns up here without the
  // flag condition is a disabled one.
  const isDisabled = db.get(sql`select 1 from staff where authPhone = ${mobile}`)
  throw new Refusal(
    isDisabled ? '该员工已停用，请联系管理员启用' : '该手机号未开通登录，请联系管理员在“授权管理”中开通',
  )
}

/**
 * Gives undefined where the number has no staff row or no password. The flag isn't looked at here:
 * that is left to `staffWith`.
 */
const secretOf = (house: House, mobile: string): string | undefined =>
  house.db.get(sql`select secret from password join staff on staff.id = userId where authPhone = ${mobile}`)?.secret

function signIn({db}: House, user: Row) {
  return loginInfo(db, user, startSession(db, {id: user.id, factoryId: user.factoryId}))
}

export const signInOperations = {
  'qz-fact-erp-sendCaptcha': {
    open(sent, house) {
      const mobile = sent.mobile('mobile')
      if (!staffWith(house, mobile)) refuseLogin(house, mobile)
      house.outbox.add({kind: '验证码', title: '登录验证码', to: mobile, text: house.codes.make(mobile)})
    },
  },
  'qz-fact-erp-userCaptchaLogin': {
    open: (sent, house, {ip}) =>
      house.db.transaction(() => {
        const mobile = sent.mobile('mobile')
        const user = staffWith(house, mobile)
        // The session is written before the code is used. Should `use` throw, the transaction
        // takes the session back with it.
        const info = user && signIn(house, user)
        // What `use` returns undoes it: if the transaction fails later, as by the refusal in the
        // next line, the code isn't spent.
        house.db.ifUndone(house.codes.use(mobile, sent.text('captcha'), ip, sent.text('hashKey')))
        return info ?? refuseLogin(house, mobile)
      }),
  },
  'qz-fact-erp-userPwdLogin': {
    async open(sent, house, {ip}) {
      const mobile = sent.mobile('mobile')
      const before = secretOf(house, mobile)
      await house.codes.tryPassword(mobile, ip, () => isPassword(sent.raw('pwd'), before))
      // Read only after the wait, because a row fetched before it could be out of date by now.
      const user = staffWith(house, mobile)
      // The number or the password may have been taken from him while it was compared.
      if (secretOf(house, mobile) !== before) throw new Refusal('手机号或密码错误')
      if (!user) refuseLogin(house, mobile)
      return whenFree(() => signIn(house, user))
    },
  },
  /**
   * A session that has ended is no error here: the app then shows its sign-in screen. It asks whenever it is opened or
   * taken up again: who only reads for a month isn't signed out in the middle of his next bill.
   */
  'qz-fact-erp-checkSession': {
    open(sent, {db}) {
      const sessionId = sent.text('sessionId')
      const user = userOf(db, sessionId)
      if (!user) return {validFlag: 0}
      renewSession(db, {sessionId, signedIn: user.signedIn})
      return {validFlag: 1, sessionBean: loginInfo(db, user, sessionId)}
    },
  },
  'qz-fact-erp-logout': {
    open(sent, {db}) {
      db.run(sql`delete from session where id = ${sent.text('sessionId')}`)
    },
  },
  'qz-fact-erp-get-sys-environment': {
    open: (_sent, _house, {address}) => ({doc_center_url: address}),
  },
  'qz-fact-erp-getCurrentRoleFuncList': {
    right: everyone,
    run: (_sent, books) => ({
      rows: functionCodes(books.db, idsIn(books.find('staff', books.who.userId).roleIds)),
    }),
  },
  'qz-fact-erp-device-info-save': {
    right: everyone,
    run(sent, {db, who}) {
      const cid = textFrom(sent.text('cid'), 'cid')
      // Without a `cid` there is nothing to file the device under, so the request ends quietly.
      if (!cid) return
      const known = ['deviceType', 'osType', 'osVersion', 'deviceName']
      const facts = JSON.stringify(Object.fromEntries(known.map(key => [key, textFrom(sent.text(key), key)])))
      // A device that is known already keeps its row: when somebody else signs in on it, the row
      // passes to him with the new facts.
      db.run(sql`insert into device values(${cid}, ${who.userId}, ${facts}, ${now()})
        on conflict do update set userId = excluded.userId, facts = excluded.facts, at = excluded.at`)
    },
  },
  'qz-fact-erp-user-setPassword': {
    right: everyone,
    async wait(sent, books) {
      const {db, who, house} = books
      const password = sent.raw('pwd')
      // Checked before the code is used, so a password that is too short doesn't cost the user his
      // code.
      if (password.length < 6) throw new Refusal('密码至少6位')
      const {authPhone} = books.find('staff', who.userId)
      const giveBack = house.codes.use(authPhone, sent.text('captcha'), who.ip ?? '', sent.text('hashKey'))
      const secret = await hashPassword(password)
      const change = () => {
        // His session may have been ended meanwhile, for good reason.
        findUser(db, who.sessionId, who.address)
        db.run(sql`insert or replace into password values(${who.userId}, ${secret})`)
        endSessions(db, who.userId, who.sessionId)
      }
      try {
        // The check of the session, the new secret and the ending of sessions succeed or fail
        // together.
        await whenFree(() => db.transaction(change))
      } catch (error) {
        // The password is unchanged, so the same code may serve for another try.
        giveBack()
        throw error
      }
    },
  },
} satisfies Operations
