import {openSqlite, type Sqlite} from '@/platform/sqlite'
import {migrations} from './migrations'

const connections = new Map<string, Connection>()

/** An open database that knows which of its migrations have run. */
export class Connection {
  private constructor(readonly sqlite: Sqlite) {}

  static async open(name: string): Promise<Connection> {
    const connection = new Connection(await openSqlite(name))
    connections.set(name, connection)
    return connection
  }

  async pendingMigrations() {
    await this.sqlite.run('CREATE TABLE IF NOT EXISTS migrations (name varchar PRIMARY KEY NOT NULL)')
    const done = await this.sqlite.all<{name: string}>('SELECT name FROM migrations')
    return migrations.filter(({name}) => !done.some(one => one.name === name))
  }

  /** Answers the names of those that it ran. */
  async runMigrations(): Promise<string[]> {
    const pending = await this.pendingMigrations()
    await this.sqlite.transaction(async () => {
      for (const {name, up} of pending) {
        await this.sqlite.run(up)
        await this.sqlite.run('INSERT INTO migrations (name) VALUES (?)', [name])
      }
    })
    return pending.map(({name}) => name)
  }
}

/** Throws when no such database is open. */
export function getConnection(name: string): Connection {
  const connection = connections.get(name)
  if (!connection) throw new Error(`Connection "${name}" was not found.`)
  return connection
}
