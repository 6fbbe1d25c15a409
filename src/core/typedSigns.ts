// By itself: the login needs no exact numbers, whose library would be read before the first screen.

/** Chinese keyboards write digits and signs as wide as a Chinese character, and 。 where a point is meant. */
export const plainSigns = (text: string) =>
  text.replace(/[！-～]/g, sign => String.fromCharCode(sign.charCodeAt(0) - 0xfee0)).replace(/[。｡]/g, '.')

/** Whether a field with that keyboard is for numbers. */
export const isNumberKeyboard = (keyboard = '') => /^num|^decimal/.test(keyboard)
