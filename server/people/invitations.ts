import {secretWord, sharedDays} from '../docs/document'
import {outsideAddress} from '../outside/outsideAddress'
import {cameOf, keepWhatCame} from '../request/once'
import type {House} from '../request/operation'
import {Books} from '../store/books'
import {sql} from '../store/db'
import {digitsOf} from '../store/list'
import {Refusal} from '../store/refusal'
import type {Sent} from '../store/sent'
import {newId} from '../store/write'
import {now} from '../time'
import {serverOf} from './sessions'

/** For so long an invitation takes the last link again: each ends with its time, whoever was invited by it. */
const freshDays = 7

/** The link by which a processing factory accepts to work with this one, or, without `processorId`, workers join. */
export const invitationTo = (books: Books, processorId = 0) =>
  `${outsideAddress(books.who)}join/${tokenOf(books, processorId)}`

/** The same as a picture, for the phone that asks for it. */
export const invitationCode = (books: Books) => `${books.who.address}join/${tokenOf(books, 0)}/code.png`

function tokenOf({db, who}: Books, processorId: number): string {
  const last = db.get(sql`select token from invitation where factoryId = ${who.factoryId}
    and processorId = ${processorId} and at > ${now(-freshDays)} order by at desc limit 1`)?.token
  const token = last ?? secretWord()
  if (!last) db.run(sql`insert into invitation values(${token}, ${who.factoryId}, ${processorId}, ${now()})`)
  return token
}

/** No old link works any longer. */
export const withdraw = ({db, who}: Books, processorId: number) =>
  db.run(sql`delete from invitation where factoryId = ${who.factoryId} and processorId = ${processorId}`)

type Invitation = {factoryId: number; processorId: number; tenantName: string}

function find(house: House, token: string) {
  const found = house.db.get<Invitation>(sql`select invitation.factoryId, processorId, tenantName from invitation
    join factory on factory.id = invitation.factoryId left join processingFactory invited on invited.id = processorId
    where token = ${token} and at > ${now(-sharedDays)} and ifnull(invited.flag, 1) = 1`)
  if (!found) throw new Refusal('邀请已失效：如已接受过，无需再操作；否则请联系邀请您的工厂')
  const {factoryId, processorId, tenantName} = found
  return {books: new Books(house, serverOf(factoryId)), processorId, tenantName}
}

/** The name of the factory that invites. */
export const inviting = ({db}: House, token: string): string =>
  db.get(sql`select tenantName from invitation join factory on factory.id = factoryId where token = ${token}`)
    ?.tenantName ?? ''

/** What the invited see: who invites them, and to do what. */
export function readInvitation(house: House, token: string) {
  const {books, processorId, tenantName} = find(house, token)
  if (processorId) return {tenantName, processorName: books.find('processingFactory', processorId).name}
  const processes = books.where('process', {flag: 1}).map(({id, name}) => ({id, name}))
  return {tenantName, processes: processes.toReversed()}
}

/**
 * A processing factory is linked to an account of its own; a worker joins the workers. Whoever sends the same form again, by
 * its `mark`, has lost the answer: what he has changed meanwhile holds.
 */
export const acceptInvitation = (house: House, sent: Sent) =>
  house.db.transaction(() => {
    const {db} = house
    const mark = sent.text('mark')
    const own = Number(cameOf(db, mark)) || 0
    if (db.get(sql`select 1 from processingFactory where id = ${own} and relTenantId > 0`)) return
    const {books, processorId} = find(house, sent.text('token'))
    if (processorId) {
      books.change('processingFactory', processorId, {relTenantId: newId(db)})
      withdraw(books, processorId)
    }
    keepWhatCame(db, mark, String(processorId || saveWorker(books, sent, own)))
  })

function saveWorker(books: Books, sent: Sent, saved: number): number {
  const [name, phone] = [sent.text('name'), sent.mobile('phone')]
  // Another name and another number are another person's, who was handed the phone.
  const own =
    books.db.get(sql`select id from staff where id = ${saved} and (name = ${name} or phone = ${phone})`)?.id ?? 0
  // A new factory may have none yet.
  const hasProcesses = books.where('process', {flag: 1}).length > 0
  if (hasProcesses && !sent.ids('processIds').length) throw new Refusal('请选择会做的工序')
  const known = books.db.get(sql`select max(flag) flag from staff
    where factoryId = ${books.who.factoryId} and staffType = 2 and ${digitsOf(sql`phone`)} = ${phone} and (id <> ${own} or flag = 0)`)?.flag
  if (known === 0) throw new Refusal('该手机号登记过，但已停用，请联系工厂重新启用')
  if (known) throw new Refusal('该手机号已经登记过了')
  const worker = {staffType: 2, name, phone, processIds: sent.text('processIds')}
  return books.save('staff', {mainBean: {...worker, ...(own && {id: own})}}, {keepsAll: true}).id
}
