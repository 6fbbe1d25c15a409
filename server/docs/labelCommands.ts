import type {Label} from './document'

/** Dots to a millimetre, as label printers have them. The labels are 60 × 40 mm. */
const [dots, width, height, edge] = [8, 480, 320, 24]
const [font, line] = ['TSS24.BF2', 34]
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

/** A bare quotation mark would end the text, and the rest would run as commands. */
const quoted = (text: string) => `"${text.replaceAll('"', '\\["]')}"`

/** Above its code, for whom no camera can read that any more. */
const inWords = ({x, y}: {x: number; y: number}, qr: string) => `TEXT ${x},${y - 28},"${font}",0,1,1,${quoted(qr)}`

/**
 * Labels as the commands (TSPL) that a printer beside the phone understands. The empty line ends half a command that a
 * phone may have left in the printer.
 */
export const labelCommands = (labels: Label[]): string =>
  [
    '',
    ...labels.flatMap(({title, lines, qr, copies}) => {
      const textAt = (y: number, text: string, room: number) =>
        `TEXT ${edge},${y},"${font}",0,1,1,${quoted(cut(text, room))}`
      const code = {x: width - edge - codeSize, y: height - edge - codeSize}
      const beside = (y: number) => (qr && y + line > code.y ? code.x - 2 * edge : width - 2 * edge)
      return [
        `SIZE ${width / dots} mm,${height / dots} mm`,
        'GAP 2 mm',
        'CLS',
        textAt(edge, title, width - 2 * edge),
        ...lines.map((text, i) => textAt(edge + line * (i + 1.5), text, beside(edge + line * (i + 1.5)))),
        ...(qr ? [`QRCODE ${code.x},${code.y},M,${field},A,0,${quoted(qr)}`, inWords(code, qr)] : []),
        `PRINT 1,${copies}`,
      ]
    }),
  ]
    .map(command => `${command}\r\n`)
    .join('')
