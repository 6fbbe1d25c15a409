import {networkInterfaces} from 'node:os'
import {startServer} from './main'
import {troubleOf} from './store/db'
import {Refusal} from './store/refusal'
import {Sent} from './store/sent'

const {PORT = '8300', HOST = '127.0.0.1', DATA = 'data', SEED, OWNER} = process.env

// Where these go to a file on a full disk, the server goes on without them.
for (const output of [process.stdout, process.stderr]) output.on('error', () => {})

try {
  const mobile = OWNER && new Sent({OWNER}).mobile('OWNER')
  const {url, outbox, ownerMobile, house, close} = await startServer({
    port: Number(PORT),
    host: HOST,
    data: DATA,
    seed: SEED !== '0',
    mobile,
    print: line => console.log(line),
  })
  const decided = `没有作用：数据目录 ${DATA} 第一次启动时就定了，要另建一个工厂请换一个 DATA`
  if (SEED && (SEED !== '0') !== house.isExample) console.log(`SEED=${SEED} ${decided}`)
  if (mobile && mobile !== ownerMobile) console.log(`OWNER=${OWNER} ${decided}`)
  console.log(`打开 ${url}`)
  if (HOST === '0.0.0.0') for (const address of networkAddresses()) console.log(`手机打开 http://${address}:${PORT}`)
  console.log(`厂长的手机号 ${ownerMobile}，验证码会显示在这里和 ${outbox}`)
  for (const signal of ['SIGINT', 'SIGTERM'] as const) process.once(signal, close)
} catch (error) {
  const isTaken = (error as {code?: string}).code === 'EADDRINUSE'
  const refusal = error instanceof Refusal ? error : troubleOf(error)
  console.error(isTaken ? `端口 ${PORT} 已被占用，请换一个：PORT=8301 npm start` : (refusal?.message ?? error))
  process.exitCode = 1
}

function networkAddresses() {
  const all = Object.values(networkInterfaces()).flatMap(addresses => addresses ?? [])
  return all.filter(({family, internal}) => family === 'IPv4' && !internal).map(({address}) => address)
}
