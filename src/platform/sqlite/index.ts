import {openDatabaseAsync} from 'expo-sqlite'
import type {Sqlite} from './sqlite'

export type {Sqlite, SqlValue} from './sqlite'

export async function openSqlite(name: string): Promise<Sqlite> {
  const database = await openDatabaseAsync(name)
  return {
    async run(statement, values = []) {
      await database.runAsync(statement, values)
    },
    all: (query, values = []) => database.getAllAsync(query, values),
    transaction: work => database.withTransactionAsync(work),
  }
}
