import type {Sqlite} from './sqlite'

export type {Sqlite, SqlValue} from './sqlite'

export async function openSqlite(_name: string): Promise<Sqlite> {
  throw new Error('浏览器中没有本地数据库')
}
