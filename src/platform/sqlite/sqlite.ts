export type SqlValue = string | number | null

/** One open database. The question marks of a statement are filled from its values. */
export type Sqlite = {
  run(statement: string, values?: SqlValue[]): Promise<void>
  all<Row>(query: string, values?: SqlValue[]): Promise<Row[]>
  /** All that `work` writes is kept, or none of it. */
  transaction(work: () => Promise<void>): Promise<void>
}
