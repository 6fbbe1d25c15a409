import {modelOf} from 'print-module/engine/models'
import type {Label} from './document'

/** Dots to a millimetre, as label printers have them. The labels are 60 × 40 mm. */
const [width, height, edge] = [480, 320, 24]
const [font, line] = [24, 34]
/** Each field of the QR code. A short text has 21 of them in a row. */
const field = 6
const codeSize = 21 * field

/** As much of a text as fits, in a font whose Chinese signs are twice as wide as others. */
function cut(text: string, room: number): string {
  let [width, fitting] = [0, '']
  for (const sign of text.replaceAll(/\s+/g, ' ')) {
    width += /[ -~]/.test(sign) ? 12 : 24
    if (width > room) break
    fitting += sign
  }
  return fitting
}

/**
 * Labels as the commands (CPCL) that each of the known printers beside a phone understands: a page for each, with its
 * height and copies first.
 */
export const labelCommands = (labels: Label[], printerType?: number | null): string =>
  labels
    .flatMap(({title, lines, qr, copies}) => {
      const code = {x: width - edge - codeSize, y: height - edge - codeSize}
      const beside = (y: number) => (qr && y + line > code.y ? code.x - 2 * edge : width - 2 * edge)
      const textAt = (y: number, text: string) => `T ${font} 0 ${edge} ${y} ${cut(text, beside(y))}`
      return [
        `! 0 200 200 ${height} ${copies}`,
        ...(modelOf(printerType).needsLabelWidth ? [`PAGE-WIDTH ${width}`] : []),
        'SETMAG 1 1',
        'SETBOLD 0',
        'LEFT',
        textAt(edge, title),
        ...lines.map((text, i) => textAt(edge + line * (i + 1.5), text)),
        // Above its code, for whom no camera can read that any more.
        ...(qr ? [`T ${font} 0 ${code.x} ${code.y - 28} ${qr}`] : []),
        ...(qr ? [`B QR ${code.x} ${code.y} M 2 U ${field}`, `MA,${qr}`, 'ENDQR'] : []),
        'FORM',
        'PRINT',
      ]
    })
    .map(command => `${command}\r\n`)
    .join('')
