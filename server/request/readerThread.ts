import {parentPort, workerData} from 'node:worker_threads'
import '../house' // tells the store what there is to keep
import {operations} from '../ops'
import {Db} from '../store/db'
import {Refusal} from '../store/refusal'
import {createApi} from './api'
import type {House} from './operation'
import type {Question, Reply} from './reader'

/** Thrown where an answer needs more of the house than its database. */
const elsewhere = 'elsewhere'

const house = new Proxy({db: new Db(workerData, {readOnly: true})} as House, {
  get(own, part: keyof House) {
    if (part in own) return own[part]
    throw new Refusal(part, elsewhere)
  },
})
const answer = createApi(house, operations)

parentPort?.on('message', ({id, fields, caller}: Question) => {
  const answered = answer(fields, caller)
  const reply = answered.msgId === elsewhere ? {id} : {id, answer: JSON.stringify(answered)}
  parentPort?.postMessage(reply satisfies Reply)
})
parentPort?.postMessage('ready')
