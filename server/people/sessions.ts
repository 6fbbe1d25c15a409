import {createHash, randomBytes, scrypt, timingSafeEqual} from 'node:crypto'
import {promisify} from 'node:util'
import {joinNames} from '@/core/names'
import {anyFunction, everyone, generalManager, type Right} from '../request/operation'
import {anyOf, type Db, type Row, sql} from '../store/db'
import {idsIn} from '../store/fields'
import {Refusal} from '../store/refusal'
import {now} from '../time'

/** The user of a request. Operations take factory and user from here, never from what was sent. */
export type Who = {
  factoryId: number
  userId: number
  sessionId: string
  /** When the session began, or was last renewed; absent where nobody has signed in. */
  signedIn?: string
  /** For the addresses of files. */
  epid: string
  /** The server as this user reaches it: "http://192.168.1.5:8300/". */
  address: string
  /** His phone's own address, as the server sees it. */
  ip?: string
  /** Whether one of the user's roles gives him this right. */
  may: (right: Right) => boolean
  /** The server's own words as his factory says them. */
  named?: (text: string) => string
}

const slowHash = promisify<string, Buffer, number, Buffer>(scrypt)

/** A hash is slow on purpose. It runs beside the requests, one after another, so that guessing delays nobody else. */
let lastHash: Promise<unknown> = Promise.resolve()
function hash(password: string, salt: Buffer): Promise<Buffer> {
  const next = lastHash.then(() => slowHash(password, salt, 32))
  lastHash = next.catch(() => {})
  return next
}

export async function hashPassword(password: string): Promise<string> {
  const salt = randomBytes(16)
  return `${salt.toString('hex')}:${(await hash(password, salt)).toString('hex')}`
}

/** As slow for an unknown user as for a known one. */
export async function isPassword(password: string, stored: string | undefined): Promise<boolean> {
  const [salt = '', secret = ''] = (stored ?? `00:${'00'.repeat(32)}`).split(':')
  const isEqual = timingSafeEqual(await hash(password, Buffer.from(salt, 'hex')), Buffer.from(secret, 'hex'))
  return isEqual && !!stored
}

export function startSession(db: Db, {id, factoryId}: {id: number; factoryId: number}): string {
  const sessionId = randomBytes(24).toString('base64url')
  db.run(sql`insert into session values(${sessionId}, ${id}, ${factoryId}, ${now()})`)
  return sessionId
}

/** The name of a signed-in phone among others. It tells nothing of the session id. */
export const deviceOf = (sessionId: string) => createHash('sha256').update(sessionId).digest('hex').slice(0, 32)

/** One of the windows of a browser, which share a session. */
export const newWindow = (sessionId: string) => `${deviceOf(sessionId)}-${randomBytes(6).toString('hex')}`

/** Whether a name is that of this session's phone, or of one of its windows. */
export const isOwnName = (name: unknown, sessionId: string) =>
  /^(\w+)(-\w+)?$/.exec(String(name))?.[1] === deviceOf(sessionId)

/** Who works with the app stays signed in: a session that ended in the middle of a bill would take it along. */
export function renewSession(db: Db, {sessionId, signedIn = now()}: Pick<Who, 'sessionId' | 'signedIn'>) {
  if (signedIn < now(-1)) db.run(sql`update session set at = ${now()} where id = ${sessionId}`)
}

export const endSessions = (db: Db, userId: number, but = '') =>
  db.run(sql`delete from session where userId = ${userId} and id <> ${but}`)

/** The staff member behind a session; none when it has ended or was forgotten, or when he was disabled or may no longer sign in. */
export function userOf(db: Db, sessionId: string): Row | undefined {
  return db.recall(`session ${sessionId}`, () =>
    db.get(sql`select staff.*, at signedIn from session join staff on staff.id = userId
      where session.id = ${sessionId} and flag = 1 and authPhone <> ''`),
  )
}

/** The one who has been here longest of those who may do everything: others may have left. */
export const ownerOf = (db: Db): string =>
  db.get(sql`select authPhone from staff join role on ',' || roleIds || ',' like '%,' || role.id || ',%'
    where role.code = 'gm' and role.flag = 1 and staff.flag = 1 and authPhone <> '' order by staff.id`)?.authPhone ?? ''

/** Whatever is changed of a user, his roles and their rights holds with the next request. */
export function findUser(db: Db, sessionId: string, address: string): Who {
  const user = userOf(db, sessionId)
  if (!user) throw new Refusal('会话已失效，请重新登录', 'session_expired')
  const factory = db.recall(`factory ${user.factoryId}`, () =>
    db.get(sql`select epid from factory where id = ${user.factoryId}`),
  )
  let rights: ReadonlySet<string> | undefined
  return {
    factoryId: user.factoryId,
    userId: user.id,
    sessionId,
    signedIn: user.signedIn,
    epid: factory?.epid ?? '',
    address,
    may: ({id}) => {
      rights ??= rightsOf(db, idsIn(user.roleIds))
      return rights.has(id)
    },
  }
}

/** The ids of all rights that somebody with these roles has. */
export const rightsOf = (db: Db, roleIds: number[]): ReadonlySet<string> =>
  db.recall(`rights ${roleIds}`, () => readRights(db, roleIds))

/** Another whenever somebody's rights have changed: each answer says it, so that the app reads them anew. */
export function rightsMark(db: Db, sessionId: string): string | undefined {
  const user = sessionId ? userOf(db, sessionId) : undefined
  if (!user) return
  const markOf = (rights: ReadonlySet<string>) =>
    createHash('sha256')
      .update([...rights].sort().join())
      .digest('hex')
  const roleIds = idsIn(user.roleIds)
  return db.recall(`mark of rights ${roleIds}`, () => markOf(rightsOf(db, roleIds)).slice(0, 12))
}

function readRights(db: Db, roleIds: number[]) {
  const codes = functionCodes(db, roleIds)
  const isManager = db.get(sql`select 1 from role where code = 'gm' and flag = 1 and id ${anyOf(roleIds)}`)
  const further = [everyone, ...(codes.length ? [anyFunction] : []), ...(isManager ? [generalManager] : [])]
  const columns = Object.entries(columnRightsOf(db, roleIds)).flatMap(([column, bits]) => (bits & 1 ? column : []))
  return new Set([...codes, ...further.map(({id}) => id), ...columns])
}

/** The rights to sensitive columns that these roles have together, as bits: 1 read, 2 fill in, 4 change. */
export function columnRightsOf(db: Db, roleIds: number[]): Record<string, number> {
  const together: Record<string, number> = {}
  for (const {columnRights} of db.all(sql`select columnRights from role where flag = 1 and id ${anyOf(roleIds)}`))
    for (const [column, bits] of Object.entries<number>(JSON.parse(columnRights ?? '{}')))
      together[column] = (together[column] ?? 0) | bits
  return together
}

/** What any of these roles may do; disabled ones grant nothing. */
export function functionCodes(db: Db, roleIds: number[]): string[] {
  const rows = db.all(sql`select funcCodes from role where flag = 1 and id ${anyOf(roleIds)}`)
  return [...new Set(rows.flatMap(row => (row.funcCodes ? String(row.funcCodes).split(',') : [])))]
}

/** What the app keeps of its user (`LoginInfo`). */
export function loginInfo(db: Db, user: Row, sessionId: string): Row {
  const factory = db.get(sql`select epid, unitId, uniCode, partialCode, tenantName from factory
    where id = ${user.factoryId}`)
  const roles = db.all(sql`select code, name from role where flag = 1 and id ${anyOf(idsIn(user.roleIds))}`)
  const department = db.get(sql`select name from department where id = ${user.depId}`)
  return {
    ...factory,
    sessionId,
    userId: user.id,
    mobile: user.authPhone,
    userName: user.name,
    loginName: user.code ?? '',
    depName: department?.name ?? '',
    roleIds: user.roleIds ?? '',
    roleCodes: roles.flatMap(role => role.code ?? []).join(','),
    roleNames: joinNames(roles.map(role => role.name)),
  }
}

/** Acts for the server itself: may do anything in this factory. */
export const serverOf = (factoryId: number, userId = 0): Who => ({
  factoryId,
  userId,
  sessionId: '',
  epid: '',
  address: '',
  may: () => true,
})

/** Somebody of the factory who asks nothing himself: what is made for him shows what he may see today. */
export function readerOf(db: Db, factoryId: number, userId: number): Who {
  const user = db.get(sql`select roleIds from staff where id = ${userId} and factoryId = ${factoryId} and flag = 1`)
  const rights = rightsOf(db, idsIn(user?.roleIds))
  return {...serverOf(factoryId, userId), may: ({id}) => rights.has(id)}
}
