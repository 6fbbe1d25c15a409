import {cellKey} from '@/core/cell'
import type {Row} from './db'
import {toInt} from './num'
import {Refusal} from './refusal'
import {isObject, type Sent} from './sent'

/** How much of what a form proposes: pieces by colour and size, cloth by SKU, what is owed. */
export type Proposed = ReadonlyMap<string, number>

/** Travels to the form with what it proposes, and comes back as `seen` with what is saved. */
export const seenOf = (proposed: Proposed): string => JSON.stringify(Object.fromEntries(proposed))

/**
 * What is left of something. Once nothing is, more of it may still be done, on purpose: then `done` tells whether somebody
 * else has done just that.
 */
export const leftOrDone = (left: number, done: number) => (left > 0 ? left : -done)

/** Nothing where an older version of the app sends something else. */
export function wasProposed(sent: Sent): Record<string, unknown> | undefined {
  try {
    const proposed = JSON.parse(sent.text('seen'))
    return isObject(proposed) ? proposed : undefined
  } catch {
    return undefined
  }
}

/**
 * A figure was proposed to whoever saves, and a colleague may have changed it since: refused where less is there, needed
 * or owed now of what he uses (`keys`). What came in meanwhile stops nobody.
 */
export function refuseLess(sent: Sent, now: () => Proposed, keys: Iterable<string>, message: string) {
  if (!sent.has('seen')) return
  const proposed = wasProposed(sent)
  const figures = proposed && now()
  const isLess = (key: string) => (figures?.get(key) ?? 0) < Number(proposed?.[key] ?? 0)
  if (!figures || [...keys].some(isLess)) throw new Refusal(message, 'stale')
}

/** The same where each line of a bill brings along the figure that stood beside it. An empty line uses nothing of it. */
export function refuseLessInLines(lines: Sent[], now: (line: Sent) => number, message: string) {
  const isUsed = (line: Sent) => line.has('seen') && Number(line.text('num')) !== 0
  if (lines.some(line => isUsed(line) && now(line) < toInt(line.text('seen'), 4, '数量')))
    throw new Refusal(message, 'stale')
}

/** What lines come to by colour and size. */
export function cellsIn(lines: Row[]): Map<string, number> {
  const cells = new Map<string, number>()
  for (const {spec1Id, spec2Id, num} of lines) {
    const cell = cellKey(spec1Id, spec2Id)
    cells.set(cell, (cells.get(cell) ?? 0) + num)
  }
  return cells
}

/** The colours and sizes of which what was sent takes more than the bill did `before` it was changed. */
export function cellsOfMore(sent: Row[], before: Row[] = []): string[] {
  const old = cellsIn(before)
  const now = cellsIn(sent.map(line => ({...line, num: toInt(line.num || 0, 4, '数量')})))
  return [...now].flatMap(([cell, num]) => (num > (old.get(cell) ?? 0) ? [cell] : []))
}
