import {randomUUID} from 'node:crypto'
import type {ApiKey} from '@/core/api/operations'
import {inItsWords} from '../kinds/basedata/parameter'
import {askAboutCounts} from '../ledger/counts'
import {findUser, rightsMark, type Who} from '../people/sessions'
import {Books} from '../store/books'
import {isBusy, type Row, troubleOf, whenFree} from '../store/db'
import {nameOfAny} from '../store/names'
import {Refusal} from '../store/refusal'
import {type Sent, sentBy, withEmptyFields} from '../store/sent'
import {once} from './once'
import {
  anyFunction,
  type Caller,
  generalManager,
  type House,
  type Operation,
  type Operations,
  type SignedIn,
  type Waiting,
} from './operation'

export type Answer = {
  code: number
  msg: string
  msgId: string
  globalId: string
  data?: any
  /** Of whoever asks: another than before when he may do more or less since. */
  rights?: string
}

/** An operation that has to wait for something is answered `later`. */
export type Answered = Answer & {later?: Promise<Answer>}

/** What an operation answers. It may be told once all that it rests on is `saved`. */
type Done = {data: unknown; saved?: Promise<void>}

/** Answers one request of the app: {apiKey, sessionId, …} → {code, msg, msgId, globalId, data}. */
export function createApi(house: House, operations: Operations) {
  return ({apiKey, ...fields}: Row, caller: Caller = {address: '', ip: ''}, isThere = () => true): Answered => {
    const globalId = randomUUID()
    // The app takes `null` for "there is none", and nothing at all for "done".
    let rights: string | undefined
    const answered = (data: unknown = {}): Answer => ({
      ...{code: 0, msg: '', msgId: '', globalId, data},
      ...(rights && {rights}),
    })
    function failed(error: unknown): Answer {
      const refusal = error instanceof Refusal ? error : troubleOf(error)
      if (refusal) {
        const {message: msg, msgId, data} = refusal
        return {code: -1, msg, msgId, globalId, ...(data && {data})}
      }
      console.error(globalId, apiKey, error)
      return {code: -500, msg: '服务器出错，请稍后再试', msgId: 'error', globalId}
    }
    const key = (typeof apiKey === 'string' ? apiKey : '') as ApiKey
    const operation = Object.hasOwn(operations, key) ? operations[key] : undefined
    const bare = () => {
      const data = answer(house, key, operation, sentBy(fields), caller)
      // Read with it: by the time that it is on the disk the server may be stopping.
      rights = rightsMark(house.db, typeof fields.sessionId === 'string' ? fields.sessionId : '')
      return data
    }
    const work = () => ({data: bare(), saved: house.db.saved})
    // Who has hung up may have asked again meanwhile, and been refused: that must stay true.
    const workIfThere = () => {
      if (!isThere()) throw new Refusal('连接已断开')
      return work()
    }
    // What was done together has never been where the disk was too full for it: there may be room for this alone.
    const alone = () => house.db.transaction(bare)
    const later = async (done: Done | Promise<Done>) => {
      try {
        const {data, saved} = await done
        if (data instanceof Promise) await Promise.all([data, saved])
        return answered(await (saved ? saved.then(() => data, alone) : data))
      } catch (error) {
        return failed(error)
      }
    }
    try {
      const done = work()
      if (done.data instanceof Promise) return {...answered(), later: later(done)}
      return done.saved ? {...answered(done.data), later: later(done)} : answered(done.data)
    } catch (error) {
      return isBusy(error) ? {...answered(), later: later(whenFree(workIfThere))} : failed(error)
    }
  }
}

function answer(house: House, key: ApiKey, operation: Operation | undefined, sent: Sent, caller: Caller) {
  if (operation && 'open' in operation) return operation.open(sent, house, caller)
  const who = {...findUser(house.db, sent.text('sessionId'), caller.address), ip: caller.ip}
  if (!operation) throw new Refusal('此功能尚未开放', 'not_open')
  return perform(house, key, operation, withEmptyFields(sent), who)
}

export function perform(house: House, key: ApiKey, operation: SignedIn | Waiting, sent: Sent, user: Who) {
  const named = (text: string): string => inItsWords(books, text)
  const who = {...user, named}
  const {right, others} = operation
  // An older app sends none, and couldn't ask.
  const sure = sent.fields.sure === undefined ? undefined : sent.ids('sure')
  const books = new Books(house, who, sure, sent.has('formFields'))
  // Who has no function at all isn't even told whether there is such a record.
  const byRecord = typeof right === 'function' && who.may(anyFunction)
  const rights = [typeof right !== 'function' ? right : byRecord ? right(sent, books) : []].flat()
  if (!rights.some(who.may)) {
    if (others) return others
    throw new Refusal(
      rights.includes(generalManager) ? '只有总经理可以进行此操作' : '您没有此操作的权限，请联系管理员',
      'no_right',
    )
  }
  if ('wait' in operation) return operation.wait(sent, books)
  const work = () => {
    const answer = operation.run(sent, books)
    if (sure) askAboutCounts(house.db, books.stockChanges, sure, id => nameOfAny(house.db, id))
    return answer
  }
  try {
    return house.db.together(() => once(house.db, key, sent, who, work))
  } catch (error) {
    if (error instanceof Refusal) error.message = named(error.message)
    throw error
  }
}
