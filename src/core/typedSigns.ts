// By itself: the login needs no exact numbers, whose library would be read before the first screen.

/** 1,000 as a bank or a spreadsheet writes it. 12,5 is none, and 0,125 may be meant as 0.125. */
const grouped = /^\s*-?[1-9]\d{0,2}(,\d{3})+(\.\d*)?\s*$/

/**
 * Chinese keyboards write digits and signs as wide as a Chinese character, and 。 where a point is meant. The commas
 * between thousands go.
 */
export function plainSigns(text: string) {
  const narrow = text
    .replace(/[！-～]/g, sign => String.fromCharCode(sign.charCodeAt(0) - 0xfee0))
    .replace(/[。｡]/g, '.')
  return grouped.test(narrow) ? narrow.replaceAll(',', '') : narrow
}

/** Whether a field with that keyboard is for numbers. */
export const isNumberKeyboard = (keyboard = '') => /^num|^decimal/.test(keyboard)
