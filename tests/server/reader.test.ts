import {mkdtempSync, rmSync} from 'node:fs'
import {tmpdir} from 'node:os'
import {expect, test, vi} from 'vitest'
import {Reader} from '../../server/request/reader'
import {seed} from '../../server/seed'
import {testFactory} from './factory'

test('the thread that reads says what the server itself would, with all that was saved a moment ago', async () => {
  const folder = mkdtempSync(`${tmpdir()}/reader-`)
  const file = `${folder}/data.db`
  const {house, answer, sessionId, books} = testFactory(file, seed)
  const reader = new Reader(file)
  const caller = {address: '', ip: ''}
  const plans = {apiKey: 'qz-fact-erp-produce-plan-summaryByProduct', sessionId, pageNo: 1, pageSize: 20}
  await expect.poll(() => reader.answer(plans, caller), {timeout: 40_000}).toBeTruthy()
  const ordered = async () => {
    const {data} = JSON.parse((await reader.answer(plans, caller)) ?? '')
    expect(data).toEqual(answer(plans).data)
    return data.sum.plannedNum
  }

  const before = await ordered()
  expect(before).toBeGreaterThan(0)
  const [plan] = books.where('producePlan', {flag: 1})
  const [cell] = books.lines('style', 'skus', plan?.productId ?? 0)
  const details = [{spec1Id: cell?.spec1Id, spec2Id: cell?.spec2Id, num: 7}]
  books.save('planRecord', {mainBean: {planId: plan?.id}, details})
  expect(await ordered()).toBe(before + 7)
  expect(await reader.answer({...plans, sessionId: 'other'}, caller)).toContain('session_expired')
  // The messages for users stand in a file of the house.
  expect(await reader.answer({apiKey: 'qz-market-getExamUrl', sessionId}, caller)).toBeUndefined()
  // A statement is kept as a document.
  const traderId = books.where('provider', {})[0]?.id
  const statement = {apiKey: 'qz-fact-erp-fin-report-trader-statement-pdf-get', sessionId, traderId}
  const days = {billTimeGte: '2020-01-01', billTimeLte: '2099-01-01'}
  expect(await reader.answer({...statement, ...days}, caller)).toBeUndefined()

  // A list needn't wait until a year is added up: the server answers it by itself.
  const report = reader.answer(plans, caller, true)
  const list = {apiKey: 'qz-fact-erp-produce-plan-findBill', sessionId}
  expect(reader.answer(list, caller)).toBeUndefined()
  expect(await Promise.all([report, reader.answer(plans, caller, true)])).toEqual([
    expect.any(String),
    expect.any(String),
  ])
  expect(await reader.answer(list, caller)).toContain('"code":0')

  // Whoever still waits when the server stops has lost his connection: that's nothing for the log.
  const failed = vi.fn()
  reader.answer(plans, caller, true)?.catch(failed)
  await reader.close()
  expect(failed).not.toHaveBeenCalled()
  house.db.close()
  rmSync(folder, {recursive: true})
})
