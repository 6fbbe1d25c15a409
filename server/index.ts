import {randomBytes} from 'node:crypto'
import {once} from 'node:events'
import {existsSync, mkdirSync, rmSync, truncateSync, writeFileSync} from 'node:fs'
import {createServer} from 'node:net'
import {networkInterfaces} from 'node:os'
import {resolve} from 'node:path'
import {hold, isInUse} from './hold'
import {noFactory} from './house'
import {startServer} from './main'
import {troubleOf} from './store/db'
import {Refusal} from './store/refusal'
import {Sent} from './store/sent'

const {PORT = '8300', HOST = '127.0.0.1', DATA = 'data', SEED, OWNER} = process.env
const folder = resolve(DATA)
/** Its room is for the next start: on a full disk not even who only reads could be let in. */
const reserve = `${folder}/reserve`

// Where these go to a file on a full disk, the server goes on without them.
for (const output of [process.stdout, process.stderr]) output.on('error', () => {})

try {
  const mobile = OWNER && new Sent({OWNER}).mobile('OWNER')
  // Where a disk isn't there or a name is mistyped, nobody should enter his day into another factory.
  const isOld = !!process.env.DATA && !SEED && !OWNER
  if (isOld && !existsSync(`${folder}/data.db`)) throw new Refusal(noFactory)
  mkdirSync(folder, {recursive: true})
  // The first versions held nothing but the database, and one may still be running.
  const isOlder = existsSync(`${folder}/data.db`) && !existsSync(`${folder}/running`)
  const letGo = hold(`${folder}/running`)
  if (!letGo) throw new Refusal('这个工厂已经在运行，不用再启动')
  process.on('exit', letGo) // and not before: what nobody names any more is let go
  if (isOlder && isInUse(`${folder}/data.db`)) {
    rmSync(`${folder}/running`)
    throw new Refusal('工厂的数据正被另一个程序使用：请先停止还在运行的旧版本，或等备份结束')
  }
  rmSync(reserve, {force: true})
  await findPort()
  if (process.argv.includes('build')) (await import('../tools/build')).build()

  const {url, outbox, ownerMobile, house, close} = await startServer({
    port: Number(PORT),
    host: HOST,
    data: DATA,
    seed: SEED !== '0',
    mobile,
    isOld,
    print: line => console.log(line),
  })
  keepRoom()
  const decided = `没有作用：数据目录 ${DATA} 第一次启动时就定了，要另建一个工厂请换一个 DATA`
  if (SEED && (SEED !== '0') !== house.isExample) console.log(`SEED=${SEED} ${decided}`)
  if (mobile && mobile !== ownerMobile) console.log(`OWNER=${OWNER} ${decided}`)
  console.log(`打开 ${url}`)
  if (HOST === '0.0.0.0') for (const address of networkAddresses()) console.log(`手机打开 http://${address}:${PORT}`)
  console.log(`厂长的手机号 ${ownerMobile}，验证码会显示在这里和 ${outbox}`)
  // A service's end is told to npm and to this process, and npm tells it once more: what is being saved ends first.
  for (const signal of ['SIGINT', 'SIGTERM'] as const) process.once(signal, close).on(signal, () => {})
} catch (error) {
  const refusal = error instanceof Refusal ? error : troubleOf(error)
  console.error(refusal ? `没有启动：${refusal.message}（DATA=${folder}）` : error)
  process.exit(1)
}

/** Where there is as much again: on a full disk this start needs it. */
function keepRoom() {
  const megabyte = 1_000_000
  try {
    writeFileSync(reserve, randomBytes(2 * megabyte))
    truncateSync(reserve, megabyte)
  } catch {
    rmSync(reserve, {force: true})
  }
}

/** Before anything is done to the data: the version before may still be running. */
async function findPort() {
  const server = createServer()
  try {
    await once(server.listen(Number(PORT), HOST), 'listening')
  } catch (error) {
    const {code, message} = error as Error & {code?: string}
    if (code !== 'EADDRINUSE') throw new Refusal(`不能使用 HOST=${HOST} PORT=${PORT}：${message}`)
    const asked = ['HOST', 'SEED', 'OWNER'].map(name => (process.env[name] ? `${name}=${process.env[name]} ` : ''))
    const command = `PORT=${Number(PORT) + 1} ${asked.join('')}DATA=${DATA} npm start`
    throw new Refusal(`端口 ${PORT} 已被另一个程序占用。请停止它，或换一个端口：${command}`)
  }
  await new Promise(done => server.close(done))
}

function networkAddresses() {
  const all = Object.values(networkInterfaces()).flatMap(addresses => addresses ?? [])
  return all.filter(({family, internal}) => family === 'IPv4' && !internal).map(({address}) => address)
}
