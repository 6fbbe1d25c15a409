import {networkInterfaces} from 'node:os'
import {startServer} from './main'

const {PORT = '8300', HOST = '127.0.0.1', DATA = 'data', SEED = '1'} = process.env

try {
  const {url, ownerMobile, close} = await startServer({
    port: Number(PORT),
    host: HOST,
    data: DATA,
    seed: SEED !== '0',
    print: line => console.log(line),
  })
  console.log(`打开 ${url}`)
  if (HOST === '0.0.0.0') for (const address of networkAddresses()) console.log(`手机打开 http://${address}:${PORT}`)
  console.log(`厂长的手机号 ${ownerMobile}，验证码会显示在这里和 ${url}/outbox`)
  for (const signal of ['SIGINT', 'SIGTERM'] as const) process.once(signal, close)
} catch (error) {
  const isTaken = (error as {code?: string}).code === 'EADDRINUSE'
  console.error(isTaken ? `端口 ${PORT} 已被占用，请换一个：PORT=8301 npm start` : error)
  process.exitCode = 1
}

function networkAddresses() {
  const all = Object.values(networkInterfaces()).flatMap(addresses => addresses ?? [])
  return all.filter(({family, internal}) => family === 'IPv4' && !internal).map(({address}) => address)
}
