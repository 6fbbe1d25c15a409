import {at, type Figure} from './figures'

/** What came out of a printer, cut or torn off. */
export type Ticket = {
  kind: '小票' | '标签'
  /** In dots, eight of them a millimetre. */
  width: number
  height: number
  copies: number
  text: string
  /** What a reader finds in its bar codes and QR codes, such as "Code128 A-001". */
  codes: string[]
  drawing: string
}

/** Black becomes white, and white black. */
export const inverse = ' fill="#fff" style="mix-blend-mode:difference"'

/** The paper under the print head. */
export class Sheet {
  drawing = ''
  lines: string[] = []
  codes: string[] = []

  constructor(
    public width: number,
    public height: number,
  ) {}

  /** `turn` is clockwise, around the upper left corner. What would stand beside the paper isn't printed. */
  put(x: number, y: number, {svg, text, code}: Figure, turn = 0) {
    if (x >= this.width || y >= this.height) return
    if (text?.trim()) this.lines.push(text.trim())
    if (code) this.codes.push(code)
    this.drawing += at(x, y, svg, turn ? ` rotate(${turn})` : '')
  }

  bar(x: number, y: number, width: number, height: number, fill = '') {
    if (width > 0 && height > 0) this.drawing += `<rect x="${x}" y="${y}" width="${width}" height="${height}"${fill}/>`
  }

  /** Its width lies to the right of it, or below it when it is level. */
  line(x: number, y: number, toX: number, toY: number, width: number, fill = '') {
    const [left, top] = [Math.min(x, toX), Math.min(y, toY)]
    if (y === toY) this.bar(left, top, Math.abs(toX - x), width, fill)
    else if (x === toX) this.bar(left, top, width, Math.abs(toY - y), fill)
    else this.drawing += `<path d="M${x} ${y}L${toX} ${toY}h${width}L${x + width} ${y}z"${fill}/>`
  }

  frame(x: number, y: number, width: number, height: number, line: number) {
    this.bar(x, y, width, line)
    this.bar(x, y + height - line, width, line)
    this.bar(x, y, line, height)
    this.bar(x + width - line, y, line, height)
  }

  /** Puts another sheet's print on this one. */
  paste(y: number, {width, height, drawing, lines, codes}: Sheet) {
    this.drawing += `<svg y="${y}" width="${width}" height="${height}">${drawing}</svg>`
    this.lines.push(...lines)
    this.codes.push(...codes)
  }

  ticket(kind: Ticket['kind'], copies = 1): Ticket {
    const {width, height, drawing, lines, codes} = this
    return {kind, width, height, copies, text: lines.join('\n'), codes: [...codes], drawing}
  }
}

const chinese = '"Noto Sans SC", "Noto Sans CJK SC", "PingFang SC", "Microsoft YaHei", sans-serif'

/** Of a size that shows a dot as a dot. */
export const pictureOf = ({width, height, drawing}: Ticket) =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}">
<style>text{text-anchor:middle}.wide{font-family:${chinese}}.narrow{font-family:monospace}</style>
<rect width="100%" height="100%" fill="#fff"/>${drawing}</svg>`
