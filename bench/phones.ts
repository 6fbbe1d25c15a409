/** Fifty phones at once: lists, page by page, and each fifth time a save. Says how many requests were answered. */
import {parentPort, workerData} from 'node:worker_threads'

const phones = 50
const each = 40

const {url, sessionId, saves, purchases, day} = workerData
const headers = {'content-type': 'application/json'}
let errors = 0

async function ask(fields: object) {
  const body = JSON.stringify({sessionId, ...fields})
  const answer = await (await fetch(`${url}/api.do`, {method: 'POST', headers, body})).json()
  if (answer.code !== 0) errors++
}

async function use(phone: number) {
  for (let i = 0; i < each; i++)
    if (i % 5) await ask({apiKey: 'qz-fact-erp-fabric-pur-bill-list', ...purchases, pageNo: 1 + (i % 9)})
    else {
      const {mainBean, details} = saves[(phone + i) % saves.length]
      const jsonParam = {mainBean: {...mainBean, hashKey: `day${day}-phone${phone}-${i}`}, details}
      await ask({apiKey: 'qz-fact-erp-fabric-pur-bill-saveBill', jsonParam})
    }
}

await Promise.all(Array.from({length: phones}, (_, phone) => use(phone)))
parentPort?.postMessage({answered: phones * each, errors})
