import {DatabaseSync, type SQLInputValue, type StatementSync} from 'node:sqlite'
import {setTimeout} from 'node:timers/promises'
import {Refusal} from './refusal'

export type Row = Record<string, any>

/** A piece of SQL with its values. Only sql`…` makes one, so text from a request can never become SQL. */
export class Sql {
  constructor(
    public text: string,
    public values: SQLInputValue[],
  ) {}
}

export function sql(texts: TemplateStringsArray, ...parts: (Sql | SQLInputValue)[]): Sql {
  let text = texts[0] ?? ''
  const values: SQLInputValue[] = []
  parts.forEach((part, i) => {
    text += (part instanceof Sql ? part.text : '?') + texts[i + 1]
    if (part instanceof Sql) values.push(...part.values)
    else values.push(part)
  })
  return new Sql(text, values)
}

export const join = (parts: Sql[], by: string) =>
  new Sql(
    parts.map(part => part.text).join(by),
    parts.flatMap(part => part.values),
  )

/** A table or column of our own descriptions. */
export function name(word: string) {
  if (!/^[a-zA-Z_]\w*$/.test(word)) throw new Error(`bad name ${word}`)
  return new Sql(`"${word}"`, [])
}

/** Any number of values as one, so that one statement serves them all. */
export const anyOf = (values: Iterable<unknown>) =>
  sql`in (select value from json_each(${JSON.stringify([...values])}))`

/** A text anywhere in a column; the text's own % and _ stand for themselves. */
export function contains(text: string) {
  if (text.length > 1000) throw new Refusal('搜索的内容过长')
  return sql`like ${`%${text.replace(/[\\%_]/g, '\\$&')}%`} escape '\\'`
}

/** The lower byte of SQLite's codes says what went wrong, the upper one why. */
export const isBusy = (error: any) => ((error?.errcode ?? 0) & 255) === 5
const isFull = (error: any) => ((error?.errcode ?? 0) & 255) === 13 || error?.code === 'ENOSPC'

/** What keeps the machine from writing, as the user can be told. */
export function troubleOf(error: unknown): Refusal | undefined {
  if (isBusy(error)) return new Refusal('数据正被另一个程序占用（如备份），暂时无法保存，请稍后再试')
  if (isFull(error)) return new Refusal('服务器磁盘已满，暂时无法保存，请联系管理员清理磁盘')
}

/** Until another program has let go of the file this is done again and again, and others read meanwhile. */
export async function whenFree<T>(work: () => T, patience = 10_000): Promise<T> {
  const end = Date.now() + patience
  for (;;)
    try {
      return work()
    } catch (error) {
      if (!isBusy(error) || Date.now() > end) throw error
      await setTimeout(50)
    }
}

export class Db {
  private connection: DatabaseSync
  private statements = new Map<string, StatementSync>()
  private inTransaction = false
  private remembered = new Map<string, Row | undefined>()
  private rememberedAt = ''

  constructor(file: string, {readOnly = false} = {}) {
    // Another server or a backup may hold the file for a moment.
    this.connection = new DatabaseSync(file, {timeout: 5000, readOnly})
    if (!readOnly) this.exec('pragma journal_mode = wal; pragma synchronous = full; pragma foreign_keys = on')
  }
  /** From now on whoever can't write is told so at once: waiting here would keep all others waiting too. */
  waitNoMore() {
    this.exec('pragma busy_timeout = 0')
  }
  exec(text: string) {
    this.connection.exec(text)
  }
  all<T = Row>(query: Sql) {
    return this.statement(query).all(...query.values) as T[]
  }
  get<T = Row>(query: Sql) {
    return this.statement(query).get(...query.values) as T | undefined
  }
  /** The same row again as long as nobody has written: a list is counted once and not for each of its pages. */
  getOnce(query: Sql) {
    const changes = this.get(sql`select total_changes() n`)?.n
    const at = `${changes} ${this.get(sql`pragma data_version`)?.data_version}`
    if (at !== this.rememberedAt || this.remembered.size > 500) this.remembered.clear()
    this.rememberedAt = at
    const key = JSON.stringify([query.text, query.values])
    if (!this.remembered.has(key)) this.remembered.set(key, this.get(query))
    return this.remembered.get(key)
  }
  run(query: Sql) {
    return this.statement(query).run(...query.values)
  }
  close() {
    this.connection.close()
  }

  /**
   * All or nothing. `work` must not wait for anything: no other request can then come in between. It locks the file from
   * its first change on, so that whoever only reads never waits. If another program has written since it began to read,
   * it begins anew.
   */
  transaction<T>(work: () => T): T {
    if (this.inTransaction) return work()
    try {
      return this.attempt('begin', work)
    } catch (error) {
      if (!isBusy(error)) throw error
      return this.attempt('begin immediate', work)
    }
  }

  private attempt<T>(begin: string, work: () => T): T {
    this.exec(begin)
    this.inTransaction = true
    try {
      const result = work()
      if (result instanceof Promise) throw new Error('async function in a transaction')
      this.exec('commit')
      return result
    } catch (error) {
      this.remembered.clear() // what was counted meanwhile has never been
      if (this.connection.isTransaction) this.exec('rollback')
      throw error
    } finally {
      this.inTransaction = false
    }
  }

  private statement({text}: Sql) {
    const known = this.statements.get(text)
    if (known) return known
    // Filters and orders can be combined in more ways than there is memory.
    if (this.statements.size >= 2000) this.statements.clear()
    const made = this.connection.prepare(text)
    this.statements.set(text, made)
    return made
  }
}
