import {createHash} from 'node:crypto'
import {renewSession, type Who} from '../people/sessions'
import {type Db, type Row, sql} from '../store/db'
import {flagOf, isVoid, titleOfAny} from '../store/names'
import {Refusal} from '../store/refusal'
import type {Sent} from '../store/sent'
import {textFrom} from '../store/wire'
import {now} from '../time'

/** The key by which a save counts once stands in the record's header, whatever its name, or beside it. */
function hashKeyOf({fields}: Sent): string {
  const places = [fields, ...Object.values(fields)] as (Row | null | undefined)[]
  return textFrom(places.map(place => place?.hashKey || place?.shahKey).find(Boolean) ?? '', 'hashKey')
}

/** What every request has beside its content. */
const common = ['sessionId', 'productCode', 'productVersion']

/** Who takes back or ends what he sees says by its `ver` what that is, and nothing else: it can be done only once. */
const versionSeen = ({fields: {id, ver}}: Sent) => (id && ver ? `${id} ${ver}` : '')

const printOf = ({fields}: Sent, besides = common) => {
  const content = Object.entries(fields).filter(([name]) => !besides.includes(name))
  return createHash('sha256').update(JSON.stringify(content)).digest('base64url')
}

type Key = {userId: number; operation: string; hashKey: string}

const doneBefore = (db: Db, {userId, operation, hashKey}: Key) =>
  db.get<{answer: string; content: string}>(sql`select answer, content from done
    where userId = ${userId} and operation = ${operation} and hashKey = ${hashKey}`)

const keepDone = (db: Db, {userId, operation, hashKey}: Key, answer: string, content = '') =>
  db.run(sql`insert or replace into done(userId, operation, hashKey, answer, at, content)
    values(${userId}, ${operation}, ${hashKey}, ${answer}, ${now()}, ${content})`)

/**
 * What was saved may be void by now: to call it saved again would promise what isn't there. Under another key the same
 * content is entered anew.
 */
function refuseVoid(db: Db, {id, ids, rows}: Row) {
  const saved = [id, ids, rows].flat().filter(id => typeof id === 'number')
  const titles = saved.map(id => (isVoid(db, id) ? titleOfAny(db, id) : ''))
  if (titles.length && titles.every(Boolean))
    throw new Refusal(`之前提交的内容已保存为“${titles.join('、')}”，后来被作废了，请核对后再保存`, 'void')
}

/**
 * A repeated request gets the first answer again and changes nothing. A refused one may be sent again. Another content
 * under the same key is no repetition: to call it saved would lose it.
 */
export function once<T>(db: Db, operation: string, sent: Sent, who: Who, work: () => T): T {
  const own = hashKeyOf(sent)
  const hashKey = own || versionSeen(sent)
  if (!hashKey) return work()
  // Whoever asks for it again hasn't been asked yet whether he is sure.
  const content = own ? printOf(sent) : printOf(sent, [...common, 'sure'])
  // Somebody may have undone since what was done.
  const print = () => (own ? content : `${content} ${flagOf(db, sent.id('id'))}`)
  const key = {userId: who.userId, operation, hashKey}
  const done = doneBefore(db, key)
  if (done) {
    const answer = JSON.parse(done.answer)
    if (!done.content || done.content === print()) {
      refuseVoid(db, answer)
      return answer
    }
    const saved = answer.id ? titleOfAny(db, answer.id) : ''
    if (own) throw new Refusal(`之前提交的内容已保存${saved && `为“${saved}”`}，请打开它再修改`, 'saved_before')
  }
  const answer = work()
  // What reads or saves has an answer.
  if (!own && answer !== undefined) return answer
  renewSession(db, who)
  keepDone(db, key, JSON.stringify(answer ?? {}), print())
  return answer
}

/**
 * Who has no session sends a mark of his own with each form: with it he finds what has come of the form when he sends it
 * again, since the answer was lost.
 */
export const cameOf = (db: Db, mark: string): string | undefined => doneBefore(db, formOf(mark))?.answer

export function keepWhatCame(db: Db, mark: string, answer: string) {
  if (mark) keepDone(db, formOf(mark), answer)
}

const formOf = (mark: string): Key => ({userId: 0, operation: 'form', hashKey: mark})
