import {DatabaseSync} from 'node:sqlite'
import type {Sqlite} from './sqlite'

/** A database in memory, for tests. */
export async function openSqlite(_name: string): Promise<Sqlite> {
  const database = new DatabaseSync(':memory:')
  return {
    async run(statement, values = []) {
      database.prepare(statement).run(...values)
    },
    all: async <Row>(query: string, values = []) => database.prepare(query).all(...values) as Row[],
    async transaction(work) {
      database.exec('BEGIN')
      try {
        await work()
        database.exec('COMMIT')
      } catch (error) {
        database.exec('ROLLBACK')
        throw error
      }
    },
  }
}
