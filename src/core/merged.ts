import {grouped} from './grouped'

type Item = {id?: unknown; [field: string]: unknown}

/** Tells what an item of a list is: its `id`, or of a line of cloth its material and colour. */
export type KeyOf = (item: any) => unknown
export const byId: readonly KeyOf[] = [({id}) => id]

/** A form holds numbers as texts, nothing as an empty one, and fields in an order of its own. */
function plain(_name: string, value: unknown) {
  if (isRecord(value)) return Object.fromEntries(Object.entries(value).sort(([a], [b]) => (a < b ? -1 : 1)))
  return typeof value === 'number' ? String(value) : value === '' || value === null ? undefined : value
}
const textOf = (value: unknown) => JSON.stringify(value, plain)
const isSame = (a: unknown, b: unknown) => textOf(a) === textOf(b)

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)
const isItems = (value: unknown): value is Item[] => Array.isArray(value) && value.every(isRecord)
/** Each one once. */
const isNames = (value: unknown): value is string[] =>
  Array.isArray(value) && value.every(name => typeof name === 'string') && new Set(value).size === value.length

/** Some records travel as texts. */
function recordIn(text: unknown): Record<string, unknown> | undefined {
  if (typeof text !== 'string' || !text.startsWith('{')) return
  try {
    return JSON.parse(text)
  } catch {
    return
  }
}

/**
 * What two people have made of one thing: `theirs` is saved already, `mine` is laid on top, value by value. Where both
 * have changed the same one, mine stands. Items of a list are told apart by the first of the `keys`, and where that
 * doesn't help by the next.
 */
export function merged<T>(before: T, theirs: T, mine: T, keys?: readonly KeyOf[]): T
export function merged(before: unknown, theirs: unknown, mine: unknown, keys = byId): unknown {
  if (isSame(mine, before) || isSame(mine, theirs)) return theirs
  if (isSame(theirs, before)) return mine
  const [old, other, own] = [before, theirs, mine].map(recordIn)
  if (old && other && own) return JSON.stringify(merged(old, other, own, keys))
  if (isRecord(before) && isRecord(theirs) && isRecord(mine)) {
    const names = [...new Set([...Object.keys(theirs), ...Object.keys(mine)])]
    const fields = names.map(name => [name, merged(before[name], theirs[name], mine[name], keys)])
    // What one of the two has taken out isn't there any more.
    return Object.fromEntries(fields.filter(([, value]) => value !== undefined))
  }
  if (isNames(before) && isNames(theirs) && isNames(mine)) {
    const kept = mine.filter(name => theirs.includes(name) || !before.includes(name))
    return [...kept, ...theirs.filter(name => !before.includes(name) && !mine.includes(name))]
  }
  if (!isItems(before) || !isItems(theirs) || !isItems(mine)) return mine
  const isKnown = (item: Item) => keys.some(keyOf => keyOf(item) !== undefined)
  return [...before, ...theirs].every(isKnown) ? mergedItems(before, theirs, mine, keys) : mine
}

/** In my order, those that they have added behind. What one of the two has removed stays away, unless I changed it. */
function mergedItems(before: Item[], theirs: Item[], mine: Item[], keys: readonly KeyOf[]): Item[] {
  const [old, other] = [pairs(before, mine, keys), pairs(theirs, mine, keys)]
  const kept = mine.flatMap<Item>(item => {
    const [was, is] = [old.get(item), other.get(item)]
    const {id: _gone, ...again} = item
    if (is) return {...merged<Item>(was ?? {}, is, item, keys), ...(is.id !== undefined && {id: is.id})}
    return was && isSame({...was, id: 0}, {...item, id: 0}) ? [] : was ? again : item
  })
  const [shown, known] = [new Set(other.values()), pairs(before, theirs, keys)]
  return [...kept, ...theirs.filter(item => !shown.has(item) && !known.has(item))]
}

/** To each of the `mine` the one of the others that is the same thing, each of them once. */
export function pairs<T extends object>(others: T[], mine: T[], keys: readonly KeyOf[]) {
  const found = new Map<T, T>()
  for (const keyOf of keys) {
    const taken = new Set(found.values())
    const left = grouped(
      others.filter(item => !taken.has(item)),
      item => String(keyOf(item) ?? ''),
    )
    for (const item of mine) {
      const key = String(keyOf(item) ?? '')
      const other = key && !found.has(item) && left.get(key)?.shift()
      if (other) found.set(item, other)
    }
  }
  return found
}
