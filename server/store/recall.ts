type Answer = {value: unknown; reads: Set<string>; at: number}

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
 * somebody writes to what it was made of.
 */
export class Recall {
  private answers = new Map<string, Answer>()
  /** When a column, or a table's rows, were last written to, in writes. */
  private written = new Map<string, number>()
  /** What was written since anybody last asked: a save writes the same columns a thousand times. */
  private unseen = new Set<Set<string>>()
  /** Statements that wrote something. */
  writes = 0
  /** What was read for the answers that are being made, the innermost last. */
  private making: Set<string>[] = []

  get<T>(key: string, make: () => T): T {
    if (key.length > longestKey) return make()
    const known = this.known<T>(key)
    if (known) return known.value
    const {value, reads, at} = this.made(make)
    // Nothing is found for whatever a stranger thinks up, as often as he likes.
    if (value !== undefined) this.keep(key, {value, reads, at})
    return value
  }

  each<T>(key: string, {states, told, make}: Many<T>): Map<number, T> {
    const known = this.known<Map<number, {state?: string; value?: T}>>(key)
    const kept = known?.value ?? new Map()
    const changed = [...states].flatMap(([id, state]) => (kept.get(id)?.state === state ? [] : id))
    if (changed.length) {
      const {value, reads, at} = this.made(() => make(changed))
      for (const id of changed) kept.set(id, {state: states.get(id), value: value.get(id)})
      for (const read of reads) if (told.some(table => `${read}.`.startsWith(`${table}.`))) reads.delete(read)
      this.keep(key, {value: kept, reads: new Set([...reads, ...(known?.reads ?? [])]), at})
    }
    return new Map([...states.keys()].flatMap(id => (kept.get(id)?.value ? [[id, kept.get(id).value]] : [])))
  }

  private known<T>(key: string) {
    for (const writes of this.unseen) for (const write of writes) this.written.set(write, this.writes)
    this.unseen.clear()
    const known = this.answers.get(key)
    if (!known) return
    if (known.at < this.writes) for (const read of known.reads) if ((this.written.get(read) ?? 0) > known.at) return
    known.at = this.writes
    this.hasRead(known.reads)
    return known as Answer & {value: T}
  }
  private made<T>(make: () => T) {
    const reads = new Set<string>()
    const at = this.writes
    this.making.push(reads)
    try {
      return {value: make(), reads, at}
    } finally {
      this.making.pop()
      this.hasRead(reads)
    }
  }
  private keep(key: string, answer: Answer) {
    if (this.answers.size >= most) this.answers.clear()
    this.answers.set(key, answer)
  }

  get isMaking() {
    return this.making.length > 0
  }
  hasRead(reads: Iterable<string>) {
    const made = this.making.at(-1)
    if (made) for (const read of reads) made.add(read)
  }
  hasWritten(writes: Set<string>) {
    this.writes++
    this.unseen.add(writes)
  }
  forget() {
    this.answers.clear()
  }
}
