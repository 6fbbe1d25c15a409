/*
 * Small helpers for texts, most of which take a missing text for an empty one, so callers needn't
 * check first.
 */
import {isNull} from '../engine/util'

/**
 * Has no `g` flag: with it, `test` would go on from the last match, and the same text could give
 * different answers.
 */
const special = /[!#$&'()*,./:;<=>?@[\]^`{|}~！￥…（）—【】‘；：“”。，、？]/

/** The text without one separator at its start and one at its end. */
function deleteExtraSymbol(text?: string, separator = ''): string {
  if (!text || !separator) return text ?? ''
  const start = text.startsWith(separator) ? 1 : 0
  const rest = text.slice(start)
  return rest.endsWith(separator) ? rest.slice(0, -separator.length) : rest
}

export const textUtil = {
  isNull,
  deleteExtraSymbol,
  // Stripping first avoids empty parts at the ends: ',a,b,' gives ['a', 'b']. Empty parts in the
  // middle stay.
  splitByWholeSeperator: (text?: string, separator?: string) =>
    text && separator ? deleteExtraSymbol(text, separator).split(separator) : [],
  getFirstStringFromSplitString: (text?: string) => text?.split(',')[0] ?? '',
  getFileNameFromPath: (path?: string) => path?.split('/').at(-1) ?? '',
  isContainSpecialChar: (text = '') => special.test(text),
  /** Addresses come with six-per-em spaces. */
  filterChineseSpace: (text = '') => text.replaceAll('\u2006', ''),
  filterSpaceChar: (text = '') => text.replace(/\s/g, ''),
  // Drops whatever is falsy, so 0 goes as well as '': ('a', 0, '', 'b') gives 'a, b'.
  stringWithComma: (...values: unknown[]) => values.filter(Boolean).join(', '),
}
