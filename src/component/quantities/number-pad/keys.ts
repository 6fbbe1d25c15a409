import {quantityProblem, wholeNumber} from '@/core/typedNumber'
import {plainSigns} from '@/core/typedSigns'

const steps = ['next', 'previous', 'up', 'down'] as const
const acts = ['back', 'clear', 'fillRow'] as const

/** Leads to another cell. */
export type StepKey = (typeof steps)[number]
/** Besides these: any sign that is typed. "back" takes the last one away. */
export type PadKey = StepKey | (typeof acts)[number] | (string & {})

export const isStep = (key: PadKey): key is StepKey => (steps as readonly string[]).includes(key)

/** In points: a key, the space between two, the line above the keys, and all of it without the phone's own bar below. */
export const size = {key: 46, gap: 6, bar: 38}
export const padHeight = size.bar + 4 * (size.key + size.gap)

/** The text after one more key. */
export function typed(text: string, key: PadKey): string {
  if (key === 'clear') return ''
  if (key === 'back') return text.slice(0, -1)
  if (key === '.' && text.endsWith('.')) return text
  return `${text}${key}`.replace(/^0+(?=\d)/, '').replace(/^(?=\.)/, '0')
}

/**
 * While a cell is typed into it shows the typed text, as long as its owner took it: "12." is 12 to the owner, and 3.7
 * is 3 where there are no decimals. A quantity that was changed from elsewhere is shown at once.
 */
export function shownText(draft: string | undefined, kept: string, decimals = true) {
  if (draft === undefined) return kept
  const isTaken = decimals ? Number(draft || 0) === Number(kept || 0) : (wholeNumber(draft) ?? '0') === (kept || '0')
  return isTaken || quantityProblem(draft) ? draft : kept
}

const ofKeyboard: Record<string, PadKey> = {
  Backspace: 'back',
  Delete: 'clear',
  Enter: 'next',
  Tab: 'next',
  ArrowRight: 'next',
  ArrowLeft: 'previous',
  ArrowDown: 'down',
  ArrowUp: 'up',
}

/** What a key of a real keyboard means here. Signs that are in no number are typed too: left out, 1e3 would be 13. */
export function keyOf({key, shiftKey}: {key: string; shiftKey: boolean}): PadKey | undefined {
  if (shiftKey && ofKeyboard[key] === 'next') return 'previous'
  return ofKeyboard[key] ?? (key.length === 1 && key !== ' ' ? plainSigns(key) : undefined)
}
