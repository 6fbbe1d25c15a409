type Hear = (code: string) => void

let hear: Hear | undefined

/** While a screen scans: a scanner types into whatever has the focus, also where a number is asked for. */
export function hearCodes(listener: Hear) {
  hear = listener
  return () => {
    if (hear === listener) hear = undefined
  }
}

export const isScanning = () => !!hear

let isTaking = false

/** From a field whose input method would make other signs of a code. */
export function takeFocus(field: HTMLElement) {
  isTaking = true
  field.blur()
  isTaking = false
}
/** Told while a field loses the focus: what its input method still writes into it is none of its text. */
export const isFocusTaken = () => isTaking

/** Where in a number's field a code begins: no number has a letter. -1 without one, and where nobody scans. */
export const codeStart = (text: string) => (hear ? text.search(/\p{L}/u) : -1)

export const tellCode = (code: string) => hear?.(code)
