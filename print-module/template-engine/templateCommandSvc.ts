import {toUtf8} from '../engine/bytes'
import {lines, type Value} from '../engine/commands/builders'
import {cpcl} from '../engine/commands/cpcl'
import {esc} from '../engine/commands/esc'
import {commandSvc} from '../engine/printerCommandSvc'

/** Seconds that the printer waits, by the interval that a bill asks for. */
const pauses = new Map([
  [2, 3],
  [4, 4],
])

/** The receipt commands as bytes, for those who join many. */
export const templateEsc = {
  ...esc,
  printNewLine: (count = 1) => toUtf8('\n'.repeat(count)),
  setCD41PageWidth: (low: number, high: number) => Uint8Array.of(0x1d, 0x4c, low, high),

  /** Nothing for an interval that the printer can't wait by itself. */
  pause(interval: number) {
    const seconds = pauses.get(interval)
    if (!seconds) return new Uint8Array()
    return toUtf8(`! 0 200 200 5 1\nWAIT ${8 * seconds} \nTEXT 5 0 0 20 DELAY ${seconds} SECONDS \nPRINT \n`)
  },
}

/** The label commands, in the same way. */
export const templateCpcl = {
  ...cpcl,
  barCode(
    type: Value,
    width: Value,
    ratio: Value,
    height: Value,
    x: Value,
    y: Value,
    hasText: boolean,
    textFont: Value,
    textSize: Value,
    textOffset: Value,
    content: string,
  ) {
    const code = `BARCODE ${type} ${width} ${ratio} ${height} ${x} ${y} ${content}`
    if (!hasText) return toUtf8(lines(code))
    return toUtf8(lines(`BARCODE-TEXT ${textFont} ${textSize} ${textOffset} `, code, ' BARCODE-TEXT OFF '))
  },
  qrcCode: (x: Value, y: Value, model: Value, _size: unknown, data: string) =>
    toUtf8(lines(`B QR ${x} ${y} M ${model} U 6 `, `MA, ${data}`, 'ENDQR')),
}

const troubles = ['开盖', '缺纸', '有不可恢复错误', '打印头过热']

/** What the printer's answer to the status query tells: one bit for each trouble, the highest names the state. */
function printerStateCheck(hex: string) {
  const bits = Number.parseInt(hex.slice(-1), 16)
  const found = troubles.filter((_, i) => bits & (1 << i))
  const state = troubles.indexOf(found.at(-1) ?? '') + 1
  return {state, val: state ? `打印机 ${found.map(trouble => `${trouble}\n`).join('')}` : ''}
}

export const TemplateCommandSvc = {...commandSvc(templateEsc, templateCpcl), printerStateCheck}
