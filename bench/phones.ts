/**
 * Fifty phones at once: lists, of which some were scrolled far, and each fifth time a save. For each day that it is told of it
 * says how quickly.
 */
import type {Row} from '../server/store/db'

const phones = 50
const each = 40

const headers = {'content-type': 'application/json'}

process.on('message', async ({url, sessionId, saves, purchases, day}: Row) => {
  let errors = 0
  let slowest = 0

  async function ask(fields: object) {
    const body = JSON.stringify({sessionId, ...fields})
    const start = performance.now()
    const answer = await (await fetch(`${url}/api.do`, {method: 'POST', headers, body})).json()
    slowest = Math.max(slowest, performance.now() - start)
    if (answer.code !== 0) errors++
  }

  async function use(phone: number) {
    const pageSize = phone % 10 ? 20 : 320
    for (let i = 0; i < each; i++)
      if (i % 5) await ask({apiKey: 'qz-fact-erp-fabric-pur-bill-list', ...purchases, pageNo: 1, pageSize})
      else {
        const {mainBean, details} = saves[(phone + i) % saves.length]
        const jsonParam = {mainBean: {...mainBean, hashKey: `day${day}-phone${phone}-${i}`}, details}
        await ask({apiKey: 'qz-fact-erp-fabric-pur-bill-saveBill', jsonParam})
      }
  }

  const start = performance.now()
  await Promise.all(Array.from({length: phones}, (_, phone) => use(phone)))
  const seconds = (performance.now() - start) / 1000
  process.send?.({answered: phones * each, errors, seconds, slowest})
})
