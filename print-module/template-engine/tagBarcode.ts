import type {PrinterTraits} from '../engine/models'
import {numberOf, type TemplateElement} from './document'
import {TemplateCommandSvc} from './templateCommandSvc'

const {CPCL} = TemplateCommandSvc

/** In dots. */
type Place = {left: number; y: number}
type Bars = Place & {width: number; height: number}

/** The three groups of digits below the code, each under its bars. */
async function printEanDigits(digits: string, {left, y, width, height}: Bars) {
  const below = y + height - 15
  const [first, start, end] = [digits.slice(0, 1), digits.slice(1, 7), digits.slice(7, 13)]
  const isNarrow = width === 1
  await CPCL.text(24, 1, left, below, first)
  await CPCL.text(24, 1, left + 24, below, isNarrow ? `${start} ` : `  ${start}   `)
  await CPCL.text(24, 1, left + (isNarrow ? 120 : 169), below, isNarrow ? end : `  ${end}  `)
}

/** Answers its height with its digits. */
export async function printBarcode({attributes}: TemplateElement, {hasNoEanDigits}: PrinterTraits, place: Place) {
  const {imagetype, url, codetype, barcodeWidth, barcodeHeight} = attributes
  await CPCL.resetFont()
  if (imagetype !== 'barcode' || !url) return 0
  const width = Math.min(6, Math.max(1, numberOf(barcodeWidth, 1)))
  const height = numberOf(barcodeHeight, 50)
  const {left, y} = place
  if (codetype === 'EAN-13' && hasNoEanDigits) {
    await CPCL.barCode('EAN13', width, 1, height, left + 16, y, false, 0, 0, 0, url)
    await printEanDigits(url, {...place, width, height})
  } else {
    await CPCL.barCode(128, width, 1, height, left, y, true, 7, 0, 5, url)
  }
  return height + 40
}
