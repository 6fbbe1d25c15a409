import {constants, DatabaseSync, type StatementSync} from 'node:sqlite'
import {setImmediate, setTimeout} from 'node:timers/promises'
import {type Many, Recall} from './recall'
import {Refusal} from './refusal'
import {type Sql, sql} from './sql'

export * from './sql'

export type Row = Record<string, any>

/** The lower byte of SQLite's codes says what went wrong, the upper one why. */
const isOneOf = (error: any, sqlite: number[], system: string[] = []) =>
  sqlite.includes((error?.errcode ?? 0) & 255) || system.includes(error?.code)
/** Of the memory that its connections share, which is a file, too. */
const noRoomToShare = 4874
export const isBusy = (error: unknown) => isOneOf(error, [5])
const isFull = (error: any) => isOneOf(error, [13], ['ENOSPC', 'EDQUOT']) || error?.errcode === noRoomToShare

/** What keeps the machine from its data, as the user can be told. */
export function troubleOf(error: unknown): Refusal | undefined {
  if (isBusy(error)) return new Refusal('数据正被另一个程序占用（如备份），暂时无法保存，请稍后再试')
  if (isFull(error)) return new Refusal('服务器磁盘已满，暂时无法保存，请联系管理员清理磁盘')
  if (isOneOf(error, [3, 8, 14], ['EACCES', 'EPERM', 'EROFS']))
    return new Refusal('服务器没有权限读写它的目录，请联系管理员检查目录属于哪个用户')
  if (isOneOf(error, [11, 26])) return new Refusal('数据库已损坏，请联系管理员用备份恢复')
}

/** Until another program has let go of the file this is done again and again, and others read meanwhile. */
export async function whenFree<T>(work: () => T, patience = 10_000): Promise<T> {
  const end = performance.now() + patience
  for (;;)
    try {
      return work()
    } catch (error) {
      if (!isBusy(error) || performance.now() > end) throw error
      await setTimeout(50)
    }
}

/** Of a refusal where an answer needs more than a view that only reads. */
export const elsewhere = 'elsewhere'

/** What was done together and isn't on the disk yet. */
type Group = {saved: Promise<void>; end: (error?: unknown) => void}

/** In milliseconds: whoever came first doesn't wait longer for the others. */
const longestGroup = 50

/**
 * `reads` and `writes` are `table.column`, and `table` for the rows that there are, also by way of views, triggers and
 * foreign keys. SQLite doesn't name what tables are joined by with `using`: what is recalled joins them with `on`.
 */
type Prepared = {statement: StatementSync; reads: Set<string>; writes: Set<string>}

export class Db {
  private connection: DatabaseSync
  private statements = new Map<string, Prepared>()
  /** Of the statement that SQLite prepares: it names them. */
  private reads = new Set<string>()
  private writes = new Set<string>()
  private inTransaction = false
  private group?: Group
  /** When the last one began. */
  private gathered = 0
  private inLine = 0
  private lastTurn = Promise.resolve()
  /** What was done beside the database for what isn't on the disk yet: how to take it back. */
  private besides: (() => void)[] = []
  private answers = new Recall()
  private version: unknown

  constructor(
    file: string,
    private options: {readOnly?: boolean} = {},
  ) {
    // Another server or a backup may hold the file for a moment.
    this.connection = new DatabaseSync(file, {timeout: 5000, ...options})
    this.connection.setAuthorizer((action, table, column) => {
      if (action === constants.SQLITE_READ) this.reads.add(`${table}`).add(`${table}.${column}`)
      if (action === constants.SQLITE_UPDATE) this.writes.add(`${table}.${column}`)
      if (action === constants.SQLITE_INSERT || action === constants.SQLITE_DELETE) this.writes.add(`${table}`)
      return constants.SQLITE_OK
    })
    // So much is also sorted before a file is needed for it, for which there may be no room.
    this.connection.exec('pragma cache_size = -64000')
    if (options.readOnly) return
    this.exec('pragma journal_mode = wal; pragma synchronous = full; pragma foreign_keys = on')
    // What one of several together has changed, should it be refused.
    this.exec('pragma temp_store = memory')
  }
  /** From now on whoever can't write is told so at once: waiting here would keep all others waiting too. */
  waitNoMore() {
    this.exec('pragma busy_timeout = 0')
  }
  exec(text: string) {
    this.write()
    this.connection.exec(text)
    this.answers.forget()
    this.statements.clear()
  }
  all<T = Row>(query: Sql) {
    return this.statement(query).all(...query.values) as T[]
  }
  get<T = Row>(query: Sql) {
    return this.statement(query).get(...query.values) as T | undefined
  }
  /**
   * What `make` has read before, as long as nobody has written to what it was made of. All get the same: nobody may
   * change it. `key` says all on which it depends beside them.
   */
  recall<T>(key: string, make: () => T): T {
    this.forgetIfOthersWrote()
    return this.answers.get(key, make)
  }
  /** The same of many things at once, of which few change: `Recall.each`. */
  recallEach<T>(key: string, many: Many<T>): Map<number, T> {
    this.forgetIfOthersWrote()
    return this.answers.each(key, many)
  }
  private forgetIfOthersWrote() {
    // What is made of several answers comes from one state of the file.
    if (this.inTransaction || this.answers.isMaking) return
    const version = this.get(sql`pragma data_version`)?.data_version
    if (version !== this.version) this.answers.forget()
    this.version = version
  }
  run(query: Sql) {
    return this.statement(query).run(...query.values)
  }
  close() {
    this.write()
    this.connection.close()
  }

  /**
   * All or nothing, and on the disk when it returns. `work` must not wait for anything: no other request can then come in
   * between. It locks the file from its first change on, so that whoever only reads never waits. If another program has
   * written since it began to read, it begins anew.
   */
  transaction<T>(work: () => T): T {
    if (this.inTransaction) return work()
    this.write()
    return this.alone(work, () => this.commit())
  }

  /**
   * The same, but written with all that others do at this moment: for the disk, fifty saves at once are hardly more than
   * one. Whoever tells somebody of it, or of what he has read, waits for `saved` before.
   */
  together<T>(work: () => T): T {
    if (this.inTransaction) return work()
    if (this.group && this.isGroupFull) this.write()
    if (this.group)
      return this.attempt('savepoint one', 'rollback to one; release one', work, () =>
        this.connection.exec('release one'),
      )
    const before = this.answers.writes
    return this.alone(work, () => {
      if (this.answers.writes === before) this.commit()
      else this.gather()
    })
  }

  /** Until what was done so far is on the disk. Refused if it can't be: then it has never been. */
  get saved(): Promise<void> | undefined {
    return this.group?.saved
  }

  /** Whoever may change something waits for his turn: in between the server hears who only reads. */
  async turn() {
    this.inLine++
    this.lastTurn = this.lastTurn.then(() => setImmediate())
    await this.lastTurn
    this.inLine--
  }

  /** Whether somebody waits until his changes are made, or on the disk. */
  get isSaving() {
    return this.inLine > 0 || !!this.group
  }

  /** `takeBack` is called if what is being done now is undone. */
  ifUndone(takeBack: () => void) {
    if (this.inTransaction) this.besides.push(takeBack)
  }

  private gather() {
    let end: Group['end'] = () => {}
    const saved = new Promise<void>((resolve, reject) => {
      end = error => (error ? reject(error) : resolve())
    })
    saved.catch(() => {}) // nobody may be waiting
    this.group = {saved, end}
    this.gathered = performance.now()
    this.writeSoon()
  }

  /** After all that has come in by now. */
  private async writeSoon() {
    do await setImmediate()
    while (this.inLine && !this.isGroupFull)
    this.write()
  }

  private get isGroupFull() {
    return performance.now() - this.gathered > longestGroup
  }

  /** Brings the group to the disk. */
  private write() {
    const {group} = this
    if (!group || this.inTransaction) return
    this.group = undefined
    try {
      this.commit()
      group.end()
    } catch (error) {
      this.undo('rollback')
      group.end(error)
    }
  }

  private commit() {
    this.connection.exec('commit')
    this.besides = []
  }

  private alone<T>(work: () => T, end: () => void): T {
    try {
      return this.attempt('begin', 'rollback', work, end)
    } catch (error) {
      if (!isBusy(error)) throw error
      return this.attempt('begin immediate', 'rollback', work, end)
    }
  }

  private attempt<T>(begin: string, undo: string, work: () => T, end: () => void): T {
    this.connection.exec(begin)
    this.inTransaction = true
    const before = this.besides.length
    try {
      const result = work()
      if (result instanceof Promise) throw new Error('async function in a transaction')
      end()
      return result
    } catch (error) {
      this.undo(undo, before)
      // A full disk takes back all that was done together.
      if (this.group && !this.connection.isTransaction) {
        this.group.end(error)
        this.group = undefined
      }
      throw error
    } finally {
      this.inTransaction = false
    }
  }

  private undo(how: string, from = 0) {
    this.answers.forget() // what was read meanwhile has never been
    const isOne = this.connection.isTransaction
    if (isOne) this.connection.exec(how)
    for (const takeBack of this.besides.splice(isOne ? from : 0)) takeBack()
  }

  private statement({text}: Sql) {
    const {statement, reads, writes} = this.statements.get(text) ?? this.prepared(text)
    if (writes.size) {
      if (this.options.readOnly) throw new Refusal('此处只能读取', elsewhere)
      this.write() // who changes something outside of a transaction takes it for saved
      this.answers.hasWritten(writes)
    } else this.answers.hasRead(reads)
    return statement
  }

  private prepared(text: string): Prepared {
    // Filters and orders can be combined in more ways than there is memory.
    if (this.statements.size >= 2000) this.statements.clear()
    this.reads.clear()
    this.writes.clear()
    const statement = this.connection.prepare(text)
    const made = {statement, reads: new Set(this.reads), writes: new Set(this.writes)}
    this.statements.set(text, made)
    return made
  }
}
