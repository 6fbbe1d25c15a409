import {modelOf} from 'print-module/engine/models'
import type {Label} from './document'

/** Dots to a millimetre, as label printers have them. The labels are 60 × 40 mm. */
const [width, height, edge] = [480, 320, 24]
const line = 34
/** Each field of the QR code. A short text has 21 of them in a row. */
const field = 6
const codeSize = 21 * field
const code = {x: width - edge - codeSize, y: height - edge - codeSize}

type Font = {name: number; times: number; height: number}
const normal: Font = {name: 24, times: 1, height: 24}
const small: Font = {name: 55, times: 1, height: 16}
/** The largest first. */
const fonts = [{name: 24, times: 2, height: 48}, normal, small]

/** Chinese signs are as wide as they are high, others half as wide. */
const widthOf = (text: string, {height}: Font) =>
  [...text].reduce((sum, sign) => sum + (/[ -~]/.test(sign) ? height / 2 : height), 0)

function cut(text: string, room: number, font: Font): string {
  if (widthOf(text, font) <= room) return text
  const signs = [...text]
  while (signs.length && widthOf(`${signs.join('')}…`, font) > room) signs.pop()
  return `${signs.join('').trimEnd()}…`
}

/** Nothing stands on the code, or on what is written above it. */
const roomAt = (y: number, {height}: Font, hasCode: boolean) =>
  hasCode && y + height > code.y - 28 ? code.x - 2 * edge : width - 2 * edge

const textAt = (y: number, written: string, hasCode: boolean, font = normal) => {
  const text = cut(written.replaceAll(/\s+/g, ' '), roomAt(y, font, hasCode), font)
  const command = `T ${font.name} 0 ${edge} ${y} ${text}`
  return font.times > 1 ? [`SETMAG ${font.times} ${font.times}`, command, 'SETMAG 1 1'] : [command]
}

/** Each as large as it fits; answers also where the next line begins. */
function marksFrom(top: number, marks: string[], hasCode: boolean) {
  let y = top
  const commands = marks.flatMap(mark => {
    const text = mark.replaceAll(/\s+/g, ' ')
    const font = fonts.find(font => widthOf(text, font) <= roomAt(y, font, hasCode)) ?? small
    y += font.height + 8
    return textAt(y - font.height - 8, text, hasCode, font)
  })
  return {commands, y}
}

/**
 * Labels as the commands (CPCL) that each of the known printers beside a phone understands: a page for each, with its
 * height and copies first.
 */
export const labelCommands = (labels: Label[], printerType?: number | null): string =>
  labels
    .flatMap(({title, marks = [], lines, qr, copies}) => {
      const {commands, y} = marksFrom(edge + line, marks, !!qr)
      return [
        `! 0 200 200 ${height} ${copies}`,
        ...(modelOf(printerType).needsLabelWidth ? [`PAGE-WIDTH ${width}`] : []),
        'SETMAG 1 1',
        'SETBOLD 0',
        'LEFT',
        ...textAt(edge, title, !!qr),
        ...commands,
        ...lines.flatMap((text, i) => textAt(y + 4 + line * i, text, !!qr)),
        // Above its code, for whom no camera can read that any more.
        ...(qr ? [`T ${normal.name} 0 ${code.x} ${code.y - 28} ${qr}`] : []),
        ...(qr ? [`B QR ${code.x} ${code.y} M 2 U ${field}`, `MA,${qr}`, 'ENDQR'] : []),
        'FORM',
        'PRINT',
      ]
    })
    .map(command => `${command}\r\n`)
    .join('')
