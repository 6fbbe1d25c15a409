import type {TextStyle} from 'react-native'
import {withFixFontSize} from '@/component/basics/theme'

/** In a browser no single character is left for the last line; React Native's types do not know the style. */
export const balanced = {textWrap: 'balance'} as unknown as TextStyle

/** Of a text in a table's cell: its lines stand closer than elsewhere. */
export function cellText(size: number) {
  const fontSize = withFixFontSize(size)
  return {fontSize, lineHeight: Math.round(fontSize * 1.25)}
}

/** In signs as wide as they are high. */
export const lengthOf = (text: string) => [...text].reduce((length, sign) => length + (sign < '\u2000' ? 0.6 : 1), 0)

/** What stays together at a line's end: a Chinese sign alone, others up to a space or a hyphen. */
const unbroken = /[^\u2000-\uffff\s-]*[\s-]+|[^\u2000-\uffff\s-]+|[\s\S]/gu

/** How much of it must have room in one line, if it is not to break in the middle of a code. */
export const longestPart = (text: string) =>
  Math.max(0, ...[...text.matchAll(unbroken)].map(([part]) => lengthOf(part.trimEnd())))

/** In how many lines a text stands, where one holds `signs`. */
export function linesOf(text: string, signs: number) {
  // Narrower than a sign, as before the page is laid out, a line holds one all the same.
  const room = Math.max(1, signs || 0)
  // Most texts do, and a long table asks for all of its own with each digit.
  if (text.length <= room) return 1
  let lines = 1
  let filled = 0
  for (const [part] of text.matchAll(unbroken)) {
    const length = lengthOf(part)
    // A space at the end needs no room.
    if (filled && filled + lengthOf(part.trimEnd()) > room) {
      lines++
      filled = 0
    }
    filled += length
    // What is longer than a line breaks anywhere.
    while (filled > room && length > room) {
      lines++
      filled -= room
    }
  }
  return lines
}
