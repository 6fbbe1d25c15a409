type Item = {id?: unknown}

const isSame = (a: unknown, b: unknown) => JSON.stringify(a) === JSON.stringify(b)
const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)
const isItems = (value: unknown): value is Item[] =>
  Array.isArray(value) && value.every(item => isRecord(item) && item.id !== undefined)

/**
 * What two people have made of one thing: `theirs` is saved already, `mine` is laid on top. Where both have changed the
 * same value, mine stands. Items of a list are told apart by their `id`.
 */
export function merged<T>(before: T, theirs: T, mine: T): T
export function merged(before: unknown, theirs: unknown, mine: unknown): unknown {
  if (isSame(mine, before) || isSame(mine, theirs)) return theirs
  if (isSame(theirs, before)) return mine
  if (isRecord(before) && isRecord(theirs) && isRecord(mine)) {
    const names = [...new Set([...Object.keys(theirs), ...Object.keys(mine)])]
    const all = names.map(name => [name, merged(before[name], theirs[name], mine[name])])
    // What one of the two has taken out isn't there any more.
    return Object.fromEntries(all.filter(([, value]) => value !== undefined))
  }
  return isItems(before) && isItems(theirs) && Array.isArray(mine) ? mergedItems(before, theirs, mine) : mine
}

/** In my order, those that they have added behind. What one of the two has removed stays away, unless I changed it. */
function mergedItems(before: Item[], theirs: Item[], mine: Item[]): Item[] {
  const find = (items: Item[], id: unknown) => items.find(item => id !== undefined && item.id === id)
  const kept = mine.flatMap(item => {
    const [old, other] = [find(before, item.id), find(theirs, item.id)]
    if (old && other) return merged(old, other, item)
    if (!old || isSame(old, item)) return old ? [] : item
    const {id: _gone, ...again} = item
    return again
  })
  const added = theirs.filter(({id}) => !find(before, id) && !find(mine, id))
  return [...kept, ...added]
}
