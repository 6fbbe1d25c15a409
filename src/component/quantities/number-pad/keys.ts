export type PadKey =
  | `${number}`
  | '.'
  | '-'
  /** Takes the last sign away. */
  | 'back'
  | 'clear'
  | 'next'
  | 'previous'
  | 'up'
  | 'down'
  | 'fillRow'

/** In points: a key, the space between two, the line above the keys, and all of it without the phone's own bar below. */
export const size = {key: 46, gap: 6, bar: 38}
export const padHeight = size.bar + 4 * (size.key + size.gap)

/** Enough for any quantity, and too few to lose digits. */
const mostSigns = 8

/** The text after one more key; the same text when the key adds nothing. */
export function typed(text: string, key: PadKey): string {
  if (key === 'clear') return ''
  if (key === 'back') return text.slice(0, -1)
  if (key === '.') return text.includes('.') ? text : `${text || 0}.`
  const longer = `${text}${key}`.replace(/^0+(?=\d)/, '')
  return longer.length > mostSigns ? text : longer
}

/**
 * While a field is typed into it shows the typed text, as long as its owner took it: "12." is 12 to the owner. Where
 * the owner kept another quantity, that one is shown.
 */
export const shownText = (draft: string | undefined, kept: string) =>
  draft !== undefined && Number(draft || 0) === Number(kept || 0) ? draft : kept

const ofKeyboard: Record<string, PadKey> = {
  ',': '.',
  '.': '.',
  '-': '-',
  Backspace: 'back',
  Delete: 'clear',
  Enter: 'next',
  Tab: 'next',
  ArrowRight: 'next',
  ArrowLeft: 'previous',
  ArrowDown: 'down',
  ArrowUp: 'up',
}

/** What a key of a real keyboard means here. */
export function keyOf({key, shiftKey}: {key: string; shiftKey: boolean}): PadKey | undefined {
  if (shiftKey && ofKeyboard[key] === 'next') return 'previous'
  return /^\d$/.test(key) ? (key as PadKey) : ofKeyboard[key]
}
