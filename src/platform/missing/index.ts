import {deepCopy} from '@/core/deepCopy'

/** What libraries take for granted and browsers of five years ago lack. Code of our own does without whatever is newer. */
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
add(Array.prototype, lists)
add(Object.getPrototypeOf(Uint8Array.prototype), lists)
add(String.prototype, {at})
add(Object, {hasOwn: (owner: object, key: PropertyKey) => !!Object.getOwnPropertyDescriptor(owner, key)})
add(globalThis, {structuredClone: deepCopy})
