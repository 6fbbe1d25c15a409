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

/** Where in a number's field a code begins: no number has a letter. -1 without one, and where nobody scans. */
export const codeStart = (text: string) => (hear ? text.search(/\p{L}/u) : -1)

export const tellCode = (code: string) => hear?.(code)
