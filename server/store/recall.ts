/** A table, or what a view or a trigger of that name has to do with. */
export type Described = {name: string; type: string; tbl_name: string; sql: string | null}

type Answer = {value: unknown; tables: Set<string>; at: number}

/** So many answers are kept. */
const most = 2000
/** In signs: a list can be asked for with megabytes of ids, and each of them would be kept. */
const longestKey = 2000

/**
 * Answers that are asked for with nearly every request, such as who somebody is and what he may do. Each is kept until
 * somebody writes to a table from which it came.
 */
export class Recall {
  private answers = new Map<string, Answer>()
  /** When a table was last written to, in writes. */
  private written = new Map<string, number>()
  /** Statements that wrote something. */
  writes = 0
  /** The tables of the answers that are being made, the innermost last. */
  private making: Set<string>[] = []
  private reach?: Map<string, Set<string>>

  /** `described` says what there is in the database. */
  constructor(private described: () => Described[]) {}

  get<T>(key: string, make: () => T): T {
    if (key.length > longestKey) return make()
    const known = this.answers.get(key)
    if (known && [...known.tables].every(table => (this.written.get(table) ?? 0) <= known.at)) {
      this.hasRead(known.tables)
      return known.value as T
    }
    const tables = new Set<string>()
    const at = this.writes
    this.making.push(tables)
    try {
      const value = make()
      // Nothing is found for whatever a stranger thinks up, as often as he likes.
      if (value === undefined) return value
      if (this.answers.size >= most) this.answers.clear()
      this.answers.set(key, {value, tables, at})
      return value
    } finally {
      this.making.pop()
      this.hasRead(tables)
    }
  }

  get isMaking() {
    return this.making.length > 0
  }
  hasRead(tables: Iterable<string>) {
    const made = this.making.at(-1)
    if (made) for (const table of tables) made.add(table)
  }
  hasWritten(tables: Iterable<string>) {
    this.writes++
    for (const table of tables) this.written.set(table, this.writes)
  }
  forget() {
    this.answers.clear()
    this.reach = undefined
  }

  /** All tables that a statement may read or write, by its words: rather one too many. */
  tablesOf(text: string): Set<string> {
    this.reach ??= reachOf(this.described())
    return new Set((text.match(/\w+/g) ?? []).flatMap(word => [...(this.reach?.get(word) ?? [])]))
  }
}

/** Each table with those that its triggers write to, each view with those that it reads. */
function reachOf(described: Described[]) {
  const names = new Set(described.filter(({type}) => type === 'table' || type === 'view').map(({name}) => name))
  const next = Map.groupBy(
    described.filter(({type}) => type === 'view' || type === 'trigger'),
    thing => thing.tbl_name,
  )
  const reach = (name: string, found = new Set<string>()): Set<string> => {
    if (found.has(name)) return found
    found.add(name)
    const words = (next.get(name) ?? []).flatMap(({sql}) => sql?.match(/\w+/g) ?? [])
    for (const word of words) if (names.has(word)) reach(word, found)
    return found
  }
  return new Map([...names].map(name => [name, reach(name)]))
}
