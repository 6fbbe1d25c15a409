import {isKnown, withLookalikes} from 'print-module/engine/bytes'
import {modelOf} from 'print-module/engine/models'
import {type Label, typedOf} from './document'
import {type Measure, shortened, withName, withoutEmoji, wrapped} from './textWidth'

/** In dots, eight of them a millimetre. The labels are 60 × 40 mm, or as wide as the printer prints. */
const [mostWidth, height, edge] = [480, 320, 24]
const line = 34
/** Each field of the QR code. A short text has 21 of them in a row. */
const field = 6
const codeSize = 21 * field
const codeTop = height - edge - codeSize

type Font = {name: number; times: number; height: number}
const large: Font = {name: 24, times: 2, height: 48}
const normal: Font = {name: 24, times: 1, height: 24}
const small: Font = {name: 55, times: 1, height: 16}

/** Chinese signs are as wide as they are high, others half as wide. */
const widthIn =
  ({height}: Font): Measure =>
  text =>
    [...text].reduce((sum, sign) => sum + (/[ -~]/.test(sign) ? height / 2 : height), 0)

/** As it will be printed, on one line. */
const plain = (text: string) => withoutEmoji(withLookalikes(text), isKnown).replaceAll(/\s+/g, ' ')

/** How wide a line is that ends so far down: nothing stands on the code, or on what is written above it. */
type Room = (bottom: number) => number

const textAt = (y: number, text: string, font = normal) => {
  const command = `T ${font.name} 0 ${edge} ${y} ${text}`
  return font.times > 1 ? [`SETMAG ${font.times} ${font.times}`, command, 'SETMAG 1 1'] : [command]
}

function headOf({title, name = ''}: Label, room: number) {
  const font = widthIn(normal)(plain(title)) <= room ? normal : small
  return textAt(edge, withName(plain(title), plain(name), room, widthIn(font)), font)
}

/** In how many lines of this font a text has room: as few as it can. */
function rowsIn(font: Font, most: number, y: number, text: string, roomAt: Room) {
  const rowsOf = (count: number) => wrapped(text, roomAt(y + count * stepOf(font) - 8), widthIn(font))
  for (let count = 1; count <= most; count++) if (rowsOf(count).length <= count) return rowsOf(count)
}
const stepOf = ({height}: Font) => height + 8

/** Each as large as it fits, a long one on several lines; answers also where the next line begins. */
function marksFrom(top: number, marks: string[], roomAt: Room) {
  let y = top
  const commands = marks.flatMap(mark => {
    const text = plain(mark)
    const [one, two] = [rowsIn(large, 1, y, text, roomAt), rowsIn(normal, 2, y, text, roomAt)]
    const font = one ? large : two ? normal : small
    const four = rowsIn(small, 4, y, text, roomAt) ?? [shortened(text, roomAt(y), widthIn(small))]
    return (one ?? two ?? four).flatMap(row => {
      y += stepOf(font)
      return textAt(y - stepOf(font), row, font)
    })
  })
  return {commands, y}
}

/**
 * Labels as the commands (CPCL) that each of the known printers beside a phone understands: a page for each, with its
 * height and copies first.
 */
export function labelCommands(labels: Label[], printerType?: number | null): string {
  const {needsLabelWidth, printWidth = mostWidth} = modelOf(printerType, 'template')
  const width = Math.min(printWidth, mostWidth)
  const codeLeft = width - edge - codeSize
  return labels
    .flatMap(label => {
      const {marks = [], lines, qr, copies} = label
      const roomAt: Room = bottom => (qr && bottom > codeTop - 28 ? codeLeft : width) - 2 * edge
      const {commands, y} = marksFrom(edge + line, marks, roomAt)
      const lineAt = (y: number, text: string) =>
        textAt(y, shortened(plain(text), roomAt(y + normal.height), widthIn(normal)))
      return [
        `! 0 200 200 ${height} ${copies}`,
        ...(needsLabelWidth ? [`PAGE-WIDTH ${width}`] : []),
        'SETMAG 1 1',
        'SETBOLD 0',
        'LEFT',
        ...headOf(label, width - 2 * edge),
        ...commands,
        ...lines.flatMap((text, i) => lineAt(y + 4 + line * i, text)),
        // Above its code, for whom no camera can read that any more.
        ...(qr ? [`T ${normal.name} 0 ${codeLeft} ${codeTop - 28} ${typedOf(qr)}`] : []),
        ...(qr ? [`B QR ${codeLeft} ${codeTop} M 2 U ${field}`, `MA,${qr}`, 'ENDQR'] : []),
        'FORM',
        'PRINT',
      ]
    })
    .map(command => `${command}\r\n`)
    .join('')
}
