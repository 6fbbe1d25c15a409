import {lines, type Value} from './builders'

/** A bare quote would end the text, and the rest would run as commands. */
const quoted = (text: string) => `"${text.replaceAll('"', '\\["]')}"`

/** TSPL, for label printers, as text. It is sent in GB18030, by which the Chinese font knows its characters. */
export const tsc = {
  size: (width: Value, height: Value) => lines(`SIZE ${width} mm, ${height} mm`),
  gap: (height: Value) => lines(`GAP ${height} mm`),
  direction: (direction: Value = 0) => lines(`DIRECTION ${direction}`),
  reference: (x: Value = 0, y: Value = 0) => lines(`REFERENCE ${x},${y}`),
  cls: () => lines('CLS '),
  text: (x: Value, y: Value, text: string, timesWidth: Value = 1, timesHeight: Value = 1) =>
    lines(`TEXT ${x},${y},"TSS24.BF2", 0,${timesWidth},${timesHeight},${quoted(text)}`),
  print: (copies: Value = 1) => lines(`PRINT ${copies}`),
  sound: (level: Value = 2, interval: Value = 100) => lines(`SOUND ${level},${interval}`),
  drawBox: (x: Value, y: Value, endX: Value, endY: Value, thickness: Value) =>
    lines(`BOX ${x},${y},${endX},${endY},${thickness}`),
  drawBar: (x: Value, y: Value, width: Value, height: Value) => lines(`BAR ${x},${y},${width},${height}`),
  drawQrcode: (x: Value, y: Value, errorLevel: string, cellWidth: Value, mode: string, rotation: Value, text: string) =>
    lines(`QRCODE ${x},${y},${errorLevel},${cellWidth},${mode},${rotation},${quoted(text)}`),
}
