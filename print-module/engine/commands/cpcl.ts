/*
 * Builds single CPCL commands as bytes for the caller to send in order; printed text passes
 * through GB18030, the numeric commands through UTF-8.
 */
import {fromHex, toGb18030, toUtf8} from '../bytes'
import {lines, type Value} from './builders'

/**
 * Size and boldness are set anew before each text, so placed('LEFT')(8, 2, 10, 20, 'A') ends in "T
 * 8 0 10 20 A" after SETMAG 2 2.
 */
const placed = (place: string) => (font: Value, magnification: Value, x: Value, y: Value, text: string) =>
  toGb18030(lines(`SETMAG ${magnification} ${magnification}`, 'SETBOLD 0', place, `T ${font} 0 ${x} ${y} ${text}`))

/** CPCL, for portable label printers. Lengths are in dots. */
export const cpcl = {
  printAreaSize: (offset: Value = 0, dpiX: Value, dpiY: Value, height: Value, copies: Value) =>
    toUtf8(lines(`! ${offset} ${dpiX} ${dpiY} ${height} ${copies} `)),
  printPageWidth: (width: Value = 600) => toUtf8(lines(`PAGE-WIDTH ${width}`)),
  print: () => toUtf8(lines('PRINT')),
  form: () => toUtf8(lines('FORM')),
  centerText: placed('CENTER'),
  text: placed('LEFT'),
  resetFont: () => toUtf8(lines('SETMAG 0 0')),
  hexStr: (hex: string) => fromHex(hex),
  clear: () => toUtf8('  '),
}
