/*
 * Answers the questions that `Reader` posts, from a read-only view of the database file. Whatever
 * needs another part of the house, or would be answered later, goes back with its id alone, and so
 * without an answer.
 */
import {parentPort, workerData} from 'node:worker_threads'
import '../house' // tells the store what there is to keep
import {operations} from '../ops'
import {Db, elsewhere} from '../store/db'
import {Refusal} from '../store/refusal'
import {createApi} from './api'
import type {House} from './operation'
import type {Question, Reply} from './reader'

/** Of the house it has nothing but the database. */
const house = new Proxy({db: new Db(workerData, {readOnly: true})} as House, {
  get(own, part: keyof House) {
    if (part in own) return own[part]
    throw new Refusal(part, elsewhere)
  },
})
const answer = createApi(house, operations)

parentPort?.on('message', ({id, fields, caller}: Question) => {
  const answered = answer(fields, caller)
  const isElsewhere = answered.later || answered.msgId === elsewhere
  const reply = isElsewhere ? {id} : {id, answer: JSON.stringify(answered)}
  parentPort?.postMessage(reply satisfies Reply)
})
// Posted last, once the listener stands: until it arrives, `Reader.answer` gives nothing.
parentPort?.postMessage('ready')
