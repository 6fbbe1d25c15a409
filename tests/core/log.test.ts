import {createDecipheriv} from 'node:crypto'
import {afterEach, expect, test, vi} from 'vitest'
import {LogLibrary} from '@/core/log/logLibrary'
import {withoutSecrets} from '@/core/log/withoutSecrets'
import {memoryLogFiles} from '@/platform/log-files/memory'
import {startServer} from './docServer'

afterEach(() => {
  vi.useRealTimers()
})

const onDay = (day: string) => vi.useFakeTimers({now: new Date(`${day}T09:00:00`), toFake: ['Date']})

/** Three days of two types each, with what is sent for the second day. */
async function threeDays(limits?: {days: number; size: number}) {
  const files = memoryLogFiles()
  for (const day of ['2026-03-01', '2026-03-02', '2026-03-03']) {
    onDay(day)
    // A new one each day, as after a restart of the app.
    const log = new LogLibrary(files, limits)
    log.write('CodeLog', `code of ${day}`)
    log.write('NetworkLog', `request of ${day}`)
    await log.flush()
  }
  vi.useRealTimers()
  return {files, log: new LogLibrary(files, limits)}
}

test('days are listed newest first, also those still waiting to be written, and the oldest are dropped', async () => {
  expect(await new LogLibrary(memoryLogFiles()).days()).toEqual([])

  const {log} = await threeDays()
  onDay('2026-03-04')
  log.write('CodeLog', 'not yet written')
  expect(await log.days()).toEqual(['2026-03-04', '2026-03-03', '2026-03-02', '2026-03-01'])

  expect(await (await threeDays({days: 2, size: 1e6})).log.days()).toEqual(['2026-03-03', '2026-03-02'])
  expect(await (await threeDays({days: 9, size: 160})).log.days()).toEqual(['2026-03-03'])
})

test('a day that grows too large loses its older lines only', async () => {
  const files = memoryLogFiles()
  const log = new LogLibrary(files, {days: 9, size: 1000})
  for (let line = 0; line < 100; line++) {
    log.write('CodeLog', `line ${line}.`)
    await log.flush()
  }
  const [file] = await files.list()
  expect(file?.size).toBeLessThan(1200)
  const text = await files.read(file?.name ?? '')
  expect(text).toContain('line 99.')
  expect(text).toMatch(/^\d\d:\d\d:\d\d\.\d{3} CodeLog line \d+\.\n/)
})

test('one day is sent with all its types; what the server does not take is an error', async () => {
  let reply = '{"code":0}'
  const server = await startServer(() => ({text: reply}))
  const {log} = await threeDays()
  log.setup({url: server.address, product: 'app', userId: ''})

  await log.upload('2026-03-02')
  const sent = JSON.parse(server.received[0]?.body ?? '')
  expect(sent).toMatchObject({product: 'app', key: '2026-03-02'})
  expect(sent.text).toMatch(/ CodeLog code of 2026-03-02\n.* NetworkLog request of 2026-03-02\n$/)
  expect(sent.text).not.toContain('2026-03-01')

  reply = '{"code":-1,"msg":"日志太大"}'
  await expect(log.upload('2026-03-02')).rejects.toThrow('日志太大')
  reply = 'Bad gateway'
  await expect(log.upload('2026-03-02')).rejects.toThrow('日志服务器没有收下日志')
  await server.stop()
  await expect(log.upload('2026-03-02')).rejects.toThrow('网络不可用')
})

test('with a key, texts are encrypted where they are kept', async () => {
  const files = memoryLogFiles()
  const log = new LogLibrary(files)
  log.setup({aesKey: '0123456789abcdef', aesIV: 'fedcba9876543210'})
  for (const line of ['裁剪 first', 'second']) {
    log.write('CodeLog', line)
    await log.flush()
  }
  const [file] = await files.list()
  const batches = (await files.read(file?.name ?? '')).trim().split('\n')
  const texts = batches.map(batch => {
    const decipher = createDecipheriv('aes-128-cbc', '0123456789abcdef', 'fedcba9876543210')
    return decipher.update(batch, 'base64', 'utf8') + decipher.final('utf8')
  })
  expect(texts).toEqual([expect.stringMatching(/ CodeLog 裁剪 first\n$/), expect.stringMatching(/ CodeLog second\n$/)])
})

test('a store that fails neither stops the caller nor the lines that follow', async () => {
  const files = memoryLogFiles()
  const warn = vi.spyOn(console, 'warn').mockReturnValue()
  vi.spyOn(files, 'append').mockRejectedValueOnce(new Error('disk full'))
  const log = new LogLibrary(files)
  log.write('CodeLog', 'lost')
  await log.flush()
  expect(warn).toHaveBeenCalledOnce()
  log.write('CodeLog', 'kept')
  expect(await log.days()).toHaveLength(1)
})

test.each([
  ['a login', {mobile: '138', pwd: 'x', captcha: '1'}, {mobile: '138'}],
  [
    'deep fields',
    {urlParams: {apiKey: 'a', sessionId: 's'}, rows: [{sessionid: 's', n: 0}]},
    {urlParams: {apiKey: 'a'}, rows: [{n: 0}]},
  ],
  ['JSON text', {jsonParam: '{"user":{"pwd":"x","name":"李"}}'}, {jsonParam: '{"user":{"name":"李"}}'}],
  ['JSON in JSON', {a: JSON.stringify({b: JSON.stringify({captcha: '1', c: 2})})}, {a: '{"b":"{\\"c\\":2}"}'}],
  ['an address', 'GET https://a/x?sessionId=abc&id=1', 'GET https://a/x?sessionId=&id=1'],
  ['all else', {big: '{"id": 12345678901234567890}', none: null}, {big: '{"id": 12345678901234567890}', none: null}],
])('no secret is left in %s', (_, value: unknown, shown) => {
  expect(withoutSecrets(value)).toEqual(shown)
})
