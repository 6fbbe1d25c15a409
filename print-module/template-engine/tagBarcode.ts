import type {PrinterTraits} from '../engine/models'
import {numberOf, type TemplateElement} from './document'
import {templateCpcl as cpcl} from './templateCommandSvc'

/** In dots. */
type Place = {left: number; y: number}
type Bars = Place & {width: number; height: number}

/** The three groups of digits below the code, each under its bars. */
function eanDigits(digits: string, {left, y, width, height}: Bars) {
  const below = y + height - 15
  const [first, start, end] = [digits.slice(0, 1), digits.slice(1, 7), digits.slice(7, 13)]
  const isNarrow = width === 1
  return [
    cpcl.text(24, 1, left, below, first),
    cpcl.text(24, 1, left + 24, below, isNarrow ? `${start} ` : `  ${start}   `),
    cpcl.text(24, 1, left + (isNarrow ? 120 : 169), below, isNarrow ? end : `  ${end}  `),
  ]
}

/** A code with its digits, and how much of the label it takes. */
export function barcodeOf({attributes}: TemplateElement, {hasNoEanDigits}: PrinterTraits, place: Place) {
  const {imagetype, url, codetype, barcodeWidth, barcodeHeight} = attributes
  if (imagetype !== 'barcode' || !url) return {commands: [cpcl.resetFont()], height: 0}
  const width = Math.min(6, Math.max(1, numberOf(barcodeWidth, 1)))
  const height = numberOf(barcodeHeight, 50)
  const {left, y} = place
  const code =
    codetype === 'EAN-13' && hasNoEanDigits
      ? [
          cpcl.barCode('EAN13', width, 1, height, left + 16, y, false, 0, 0, 0, url),
          ...eanDigits(url, {...place, width, height}),
        ]
      : [cpcl.barCode(128, width, 1, height, left, y, true, 7, 0, 5, url)]
  return {commands: [cpcl.resetFont(), ...code], height: height + 40}
}
