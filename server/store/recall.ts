/** A table, or what a view or a trigger of that name has to do with. */
export type Described = {name: string; type: string; tbl_name: string; sql: string | null}

type Answer = {value: unknown; tables: Set<string>; at: number}

/**
 * The same answer for many things, each by its id. Their `states` tell of all that the tables `told` have to say of them: these
 * may be written to as often as one likes, and only what has another state is made anew.
 */
export type Many<T> = {
  states: ReadonlyMap<number, string>
  told: string[]
  make: (ids: number[]) => ReadonlyMap<number, T>
}

/** So many answers are kept. */
const most = 2000
/** In signs: a list can be asked for with megabytes of ids, and each of them would be kept. */
const longestKey = 10_000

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
    const known = this.known<T>(key)
    if (known) return known.value
    const {value, tables, at} = this.made(make)
    // Nothing is found for whatever a stranger thinks up, as often as he likes.
    if (value !== undefined) this.keep(key, {value, tables, at})
    return value
  }

  each<T>(key: string, {states, told, make}: Many<T>): Map<number, T> {
    const known = this.known<Map<number, {state?: string; value?: T}>>(key)
    const kept = known?.value ?? new Map()
    const changed = [...states].flatMap(([id, state]) => (kept.get(id)?.state === state ? [] : id))
    if (changed.length) {
      const {value, tables, at} = this.made(() => make(changed))
      for (const id of changed) kept.set(id, {state: states.get(id), value: value.get(id)})
      for (const table of told) tables.delete(table)
      this.keep(key, {value: kept, tables: new Set([...tables, ...(known?.tables ?? [])]), at})
    }
    return new Map([...states.keys()].flatMap(id => (kept.get(id)?.value ? [[id, kept.get(id).value]] : [])))
  }

  private known<T>(key: string) {
    const known = this.answers.get(key)
    if (!known || [...known.tables].some(table => (this.written.get(table) ?? 0) > known.at)) return
    this.hasRead(known.tables)
    return known as Answer & {value: T}
  }
  private made<T>(make: () => T) {
    const tables = new Set<string>()
    const at = this.writes
    this.making.push(tables)
    try {
      return {value: make(), tables, at}
    } finally {
      this.making.pop()
      this.hasRead(tables)
    }
  }
  private keep(key: string, answer: Answer) {
    if (this.answers.size >= most) this.answers.clear()
    this.answers.set(key, answer)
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
