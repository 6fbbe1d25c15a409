import {parentPort, workerData} from 'node:worker_threads'
import '../house' // tells the store what there is to keep
import {operations} from '../ops'
import {Db} from '../store/db'
import {createApi} from './api'
import type {House} from './operation'
import type {Question, Reply} from './reader'

/** Reports ask the house for nothing but its database. */
const answer = createApi({db: new Db(workerData, {readOnly: true})} as House, operations)

parentPort?.on('message', ({id, fields, caller}: Question) =>
  parentPort?.postMessage({id, answer: answer(fields, caller)} satisfies Reply),
)
parentPort?.postMessage('ready')
