/*
 * Checks the app's print host against a real HTTP server on the local machine, which notes each
 * body it gets and answers by path. The server listens before the tests begin, since its address
 * is built from the port it was given.
 */
import {createServer} from 'node:http'
import type {AddressInfo} from 'node:net'
import {afterAll, expect, test} from 'vitest'
import {request} from '@/core/request/client'
import {appPrintHost} from '@/print/printHost'

const bodies: unknown[] = []
const server = createServer(async (asked, answer) => {
  bodies.push(JSON.parse(Buffer.concat(await asked.toArray()).toString()))
  // Only the path /full fails, which shows that a report rejects on an HTTP error.
  answer.statusCode = asked.url === '/full' ? 507 : 200
  answer.end('{"code": 0}')
})
await new Promise<void>(done => server.listen(0, '127.0.0.1', done))
afterAll(() => server.close())
const url = `http://127.0.0.1:${(server.address() as AddressInfo).port}`

test('the app’s own servers learn whose request it is, others nothing beyond the report', async () => {
  request.setRequestConfig({requestInterceptor: params => ({...params, sessionid: 's1'})})
  await appPrintHost.post(`${url}/api.do`, {mac: 'm'})
  await appPrintHost.report(url, {eventName: 'connect'})
  // The interceptor added the session to the post, while the report went out unchanged.
  expect(bodies).toEqual([{mac: 'm', sessionid: 's1'}, {eventName: 'connect'}])

  await expect(appPrintHost.report(`${url}/full`, {})).rejects.toThrow('HTTP 507')
  for (const open of [
    'http://telemetry.test/md',
    'http://localhost.telemetry.test',
    'http://127.0.0.1:80@telemetry.test',
  ])
    await expect(appPrintHost.report(open, {}), open).rejects.toThrow('https')
})

test('what was never stored has no value', async () => {
  expect(await appPrintHost.store.load('printers')).toBeUndefined()
})
