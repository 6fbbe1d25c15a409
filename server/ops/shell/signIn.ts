import {everyone, type House, type Operations} from '../../operation'
import {endSessions, functionCodes, hashPassword, isPassword, loginInfo, startSession, userOf} from '../../sessions'
import {type Row, sql} from '../../store/db'
import {idsIn} from '../../store/fields'
import {Refusal} from '../../store/refusal'
import {now} from '../../time'

const staffWith = ({db}: House, mobile: string): Row | undefined =>
  db.get(sql`select * from staff where authPhone = ${mobile} and flag = 1`)

function signIn({db}: House, user: Row) {
  return loginInfo(db, user, startSession(db, {id: user.id, factoryId: user.factoryId}))
}

export const signInOperations = {
  'qz-fact-erp-sendCaptcha': {
    open(sent, house) {
      const mobile = sent.mobile('mobile')
      if (!staffWith(house, mobile)) throw new Refusal('该手机号未开通登录，请联系管理员')
      house.outbox.add({kind: '验证码', title: '登录验证码', to: mobile, text: house.codes.make(mobile)})
    },
  },
  'qz-fact-erp-userCaptchaLogin': {
    open(sent, house) {
      const mobile = sent.mobile('mobile')
      house.codes.use(mobile, sent.text('captcha'))
      const user = staffWith(house, mobile)
      if (!user) throw new Refusal('该手机号未开通登录，请联系管理员')
      return signIn(house, user)
    },
  },
  'qz-fact-erp-userPwdLogin': {
    open(sent, house) {
      const mobile = sent.mobile('mobile')
      const user = staffWith(house, mobile)
      const kept = house.db.get(sql`select secret from password where userId = ${user?.id ?? 0}`)
      house.codes.tryPassword(mobile, () => isPassword(String(sent.fields.pwd ?? ''), kept?.secret) && !!user)
      return signIn(house, user as Row)
    },
  },
  /** A session that has ended is no error here: the app then shows its sign-in screen. */
  'qz-fact-erp-checkSession': {
    open(sent, {db}) {
      const sessionId = sent.text('sessionId')
      const user = userOf(db, sessionId)
      return user ? {validFlag: 1, sessionBean: loginInfo(db, user, sessionId)} : {validFlag: 0}
    },
  },
  'qz-fact-erp-logout': {
    open(sent, {db}) {
      db.run(sql`delete from session where id = ${sent.text('sessionId')}`)
    },
  },
  'qz-fact-erp-get-sys-environment': {
    open: (_sent, _house, address) => ({doc_center_url: address}),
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
      const cid = sent.text('cid')
      if (!cid) return
      const {deviceType, osType, osVersion, deviceName} = sent.fields
      const facts = JSON.stringify({deviceType, osType, osVersion, deviceName})
      db.run(sql`insert into device values(${cid}, ${who.userId}, ${facts}, ${now()})
        on conflict do update set userId = excluded.userId, facts = excluded.facts, at = excluded.at`)
    },
  },
  'qz-fact-erp-user-setPassword': {
    right: everyone,
    run(sent, books) {
      const {db, who, house} = books
      const password = String(sent.fields.pwd ?? '')
      if (password.length < 6) throw new Refusal('密码至少6位')
      house.codes.use(books.find('staff', who.userId).authPhone, sent.text('captcha'))
      db.run(sql`insert or replace into password values(${who.userId}, ${hashPassword(password)})`)
      endSessions(db, who.userId, who.sessionId)
    },
  },
} satisfies Operations
