/**
 * What libraries take for granted and browsers of five years ago lack. Code of our own does without whatever is newer. The
 * server puts it before the PDF viewer's programs, too: it stands by itself.
 */
function add(owner: object, missing: Record<string, unknown>) {
  for (const [name, value] of Object.entries(missing))
    if (!(name in owner)) Object.defineProperty(owner, name, {value, writable: true, configurable: true})
}

type List = ArrayLike<unknown>
type Test = (item: unknown, place: number, list: List) => unknown

function at(this: List, place: number) {
  const from = Math.trunc(place) || 0
  return this[from < 0 ? this.length + from : from]
}

function findLastIndex(this: List, test: Test, self?: unknown) {
  let place = this.length - 1
  while (place >= 0 && !test.call(self, this[place], place, this)) place--
  return place
}

const lists = {
  at,
  findLastIndex,
  findLast(this: List, test: Test, self?: unknown) {
    return this[findLastIndex.call(this, test, self)]
  },
}
add(Array.prototype, {
  ...lists,
  toSpliced(this: unknown[], ...change: [number, number, ...unknown[]]) {
    const list = [...this]
    list.splice(...change)
    return list
  },
})
add(Object.getPrototypeOf(Uint8Array.prototype), lists)
add(String.prototype, {at})
add(Object, {hasOwn: (owner: object, key: PropertyKey) => !!Object.getOwnPropertyDescriptor(owner, key)})

add(Promise, {
  withResolvers() {
    let settle: object = {}
    const promise = new Promise((resolve, reject) => {
      settle = {resolve, reject}
    })
    return {promise, ...settle}
  },
})

add(AbortSignal, {
  any(signals: Iterable<AbortSignal>) {
    const all = new AbortController()
    for (const signal of signals) {
      if (signal.aborted) all.abort()
      else signal.addEventListener('abort', () => all.abort(), {signal: all.signal})
    }
    return all.signal
  },
})

/** Of records, lists and maps; all else stays the same. */
function copy(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(copy)
  if (value instanceof Map) return new Map([...value].map(([key, item]) => [key, copy(item)]))
  if (typeof value !== 'object' || value === null || Object.getPrototypeOf(value) !== Object.prototype) return value
  return Object.fromEntries(Object.entries(value).map(([key, item]) => [key, copy(item)]))
}
add(globalThis, {structuredClone: copy})
