/*
 * Sets signs, figures and labels on a sheet that grows with the paper fed, and hands it to `print`
 * as a ticket when it is cut. Signs gather in `line` until `endLine` knows their width and
 * greatest height; only then can they be aligned and drawn. Feeding, placing, pasting and tearing
 * off end a begun line first.
 */
import {type Align, type Face, type Figure, shift, textFigure, widthOf} from './figures'
import {Sheet, type Ticket} from './sheet'

/** Three metres. A longer one is torn off there. */
const longest = 24_000

/** Paper from a roll, printed line by line. Lengths are dots. */
export class Receipt {
  align: Align = 'left'
  margin = 0
  width: number
  lineHeight = 30
  private sheet: Sheet
  private line: {x: number; text: string; face: Face}[] = []
  private x = 0

  constructor(
    private paperWidth: number,
    private print: (ticket: Ticket) => void,
  ) {
    this.width = paperWidth
    this.sheet = new Sheet(paperWidth, 0)
  }

  get isBlank() {
    return !this.line.length && !this.sheet.drawing
  }
  get isAtLineStart() {
    return !this.line.length
  }

  reset() {
    // A begun line and the sheet stay as they are.
    Object.assign(this, {align: 'left', margin: 0, width: this.paperWidth, lineHeight: 30})
  }

  write(sign: string, face: Face) {
    const width = widthOf(sign, face)
    // An empty line isn't ended, even for a sign wider than the room: that would only feed blank
    // paper.
    if (this.x + width > this.room && this.line.length) this.endLine()
    const last = this.line.at(-1)
    // Signs join into one piece when the face is the same object and no gap lies between; after a
    // tab a new piece begins.
    const isNext = last?.face === face && last.x + widthOf(last.text, face) === this.x
    if (isNext) last.text += sign
    else this.line.push({x: this.x, text: sign, face})
    this.x += width
  }

  moveTo(x: number) {
    this.x = Math.min(x, this.room)
  }

  /** To the next column of eight signs. */
  tab(sign: number) {
    // With signs 12 wide a column is 96 dots: from 100, and also from exactly 96, it goes to 192.
    this.moveTo((Math.floor(this.x / sign / 8) + 1) * sign * 8)
  }

  endLine() {
    const height = Math.max(0, ...this.line.map(({face}) => face.height * face.down))
    const start = this.margin + shift(this.align, this.room - this.x)
    // Comes before any `put`, as it may cut and start a new sheet, where the line then stands at
    // 0.
    const y = this.advance(Math.max(height, this.lineHeight))
    let text = ''
    let end = 0
    for (const piece of this.line) {
      const {svg, ...size} = textFigure(piece.text, piece.face)
      const isSeen = piece.text.trim() || piece.face.isInverse || piece.face.isUnderlined
      // Pieces share their lower edge: one 24 high beside one of 48 starts 24 lower. The text is
      // left out because `put` would record each piece as a line of its own.
      if (isSeen) this.sheet.put(start + piece.x, y + height - size.height, {...size, svg, text: undefined})
      text += (piece.x > end ? ' ' : '') + piece.text
      end = piece.x + size.width
    }
    if (text.trim()) this.sheet.lines.push(text.trim())
    this.line = []
    this.x = 0
  }

  feed(dots: number) {
    if (this.line.length) this.endLine()
    this.advance(dots)
  }

  /** On a line of its own. */
  place(figure: Figure) {
    if (this.line.length) this.endLine()
    if (figure.code && figure.width > this.room) throw new Error(`条码比纸宽，没有打印 ${figure.code}`)
    const y = this.advance(figure.height)
    this.sheet.put(this.margin + shift(this.align, this.room - figure.width), y, figure)
  }

  paste(label: Sheet) {
    if (this.line.length) this.endLine()
    this.sheet.paste(this.advance(label.height), label)
  }

  tearOff() {
    if (this.line.length) this.endLine()
    this.cut()
  }

  private cut() {
    // Paper that was fed but has no print on it gives no ticket.
    if (this.sheet.drawing) this.print(this.sheet.ticket('小票'))
    this.sheet = new Sheet(this.paperWidth, 0)
  }

  /** Answers where the paper stood before. */
  private advance(dots: number): number {
    if (this.sheet.height + dots > longest) this.cut()
    const {height} = this.sheet
    this.sheet.height += dots
    return height
  }

  private get room() {
    // At least 1, even when the margin is wider than the paper.
    return Math.max(Math.min(this.width, this.paperWidth - this.margin), 1)
  }
}
