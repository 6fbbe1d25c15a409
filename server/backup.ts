import {cpSync, existsSync, mkdirSync, renameSync, rmSync} from 'node:fs'
import {DatabaseSync} from 'node:sqlite'
import {copyUpdates} from './outside/updates'
import {markCopy} from './store/copies'
import {troubleOf} from './store/db'

/**
 * Copies a data folder while its server goes on: the database as it is at one moment, then all files that it names, and the
 * newest code for phones.
 */
export function backUp(data: string, target: string) {
  if (!existsSync(`${data}/data.db`)) return `没有备份：目录 ${data} 里没有数据，请用 DATA 说明数据目录`
  if (existsSync(target)) return `没有备份：${target} 已存在，请换一个新目录`
  // Only what is whole gets the name under which somebody will look for it.
  const begun = `${target}.part`
  rmSync(begun, {recursive: true, force: true})
  try {
    copy(data, begun)
    renameSync(begun, target)
  } catch (error) {
    rmSync(begun, {recursive: true, force: true})
    throw error
  }
}

function copy(data: string, begun: string) {
  mkdirSync(`${begun}/files`, {recursive: true})
  const db = new DatabaseSync(`${data}/data.db`, {readOnly: true, timeout: 60_000})
  try {
    db.prepare('vacuum into ?').run(`${begun}/data.db`)
  } finally {
    db.close()
  }
  const copied = new DatabaseSync(`${begun}/data.db`)
  const files = copied.prepare('select id from file').all()
  copied.exec(markCopy())
  copied.close()
  for (const name of ['notices.json', ...files.map(({id}) => `files/${id}`)])
    if (existsSync(`${data}/${name}`)) cpSync(`${data}/${name}`, `${begun}/${name}`)
  copyUpdates(`${data}/updates`, `${begun}/updates`)
}

if (import.meta.main) {
  const [target] = process.argv.slice(2)
  try {
    const problem = target ? backUp(process.env.DATA ?? 'data', target) : '备份到哪里？npm run backup -- 新目录'
    if (problem) process.exitCode = 1
    console.log(problem ?? `已备份到 ${target}`)
  } catch (error) {
    const trouble = troubleOf(error)
    console.error(trouble ? `没有备份到 ${target}：${trouble.message}` : error)
    process.exitCode = 1
  }
}
