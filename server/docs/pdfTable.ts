import {sum} from '@/core/sum'
import {bottom, grey, ink, line, margin, type Pictures, roomFor, shade, width} from './a4'
import {folded, type Table} from './document'
import {type Pdf, wrapped} from './drawing'
import {words} from './textWidth'

/** Above and below a cell's text. */
const pad = 3
/** A colour's name and the like stays on one line. */
const shortText = 52
/** What is longer without a gap, such as an address, is broken. */
const longWord = 120

/** A row that is higher begins where so much of it fits. */
const mostKept = 300

/** The lines of each cell. */
type Row = string[][]

type Place = {
  y: number
  /** So much of what follows stands on the same page as its last row: nobody signs an empty page. */
  below: number
}

/** A table that goes on below its head on the next page. Answers where it ends. */
export function drawTable(pdf: Pdf, table: Table, {y, below}: Place, pictures: Pictures): number {
  const {title, head, rows, remarks = [], total} = table
  const drawing = new TableDrawing(pdf, table)
  const lines = rows.map((row, at) => ({row: drawing.linesOf(row), remark: drawing.remarkOf(remarks[at])}))
  const foot = total && drawing.linesOf(total, true)
  const footHeight = foot ? drawing.heightOf(foot, true) : 0
  const heights = lines.map(({row, remark}) => drawing.heightOf(row) + remark.length * drawing.rowLine)

  const picture = pictures.get(table.picture ?? '')
  const titleLeft = picture ? 44 : 0
  const titleLines = title ? wrapped(pdf.font('bold').fontSize(11), title, width - titleLeft) : []
  const titleHeight = title ? Math.max(picture ? 42 : 0, titleLines.length * 16 + 4) : 0
  // What fits on half a page isn't torn apart, and no head stands without a row.
  const whole = heights.reduce((sum, height) => sum + height, footHeight + below)
  const needed = whole < bottom / 2 ? whole : Math.min(heights[0] ?? 0, mostKept)
  drawing.y = roomFor(pdf, y, titleHeight + drawing.heightOf(drawing.linesOf(head, true), true) + needed)
  if (title) {
    if (picture) pdf.image(picture, margin, drawing.y, {fit: [36, 36]})
    pdf.font('bold').fontSize(11).fillColor(ink)
    // Beside the middle of its picture.
    const top = drawing.y + (picture ? Math.max(18 - titleLines.length * 8, 0) : 0)
    for (const [i, text] of titleLines.entries()) pdf.text(text, margin + titleLeft, top + i * 16, {lineBreak: false})
    drawing.y += titleHeight
  }
  drawing.drawHead()
  lines.forEach(({row, remark}, at) => {
    // The total never stands alone on a page.
    const height = (heights[at] ?? 0) + (at === lines.length - 1 ? footHeight + below : 0)
    drawing.keep(Math.min(height, mostKept))
    drawing.drawRow(row)
    drawing.drawRemark(remark)
    drawing.rule()
  })
  if (foot) {
    drawing.keep(footHeight + below)
    drawing.drawLines(foot, true)
    drawing.rule()
  }
  pdf.font('normal')
  return drawing.y
}

class TableDrawing {
  /** Where the next row begins. */
  y = 0
  readonly rowLine: number
  private headLine: number
  private columns: number[]
  private size: number
  private gap: number

  constructor(
    private pdf: Pdf,
    private table: Table,
  ) {
    const {columns, size, gap} = columnsOf(pdf, table)
    this.columns = columns
    this.size = size
    this.gap = gap
    this.rowLine = this.setFont().currentLineHeight(true)
    this.headLine = this.setFont(true).currentLineHeight(true)
  }

  private setFont(isHead = false) {
    return this.pdf.font(isHead ? 'bold' : 'normal').fontSize(isHead ? this.size * 0.9 : this.size)
  }
  linesOf(cells: string[], isHead = false): Row {
    this.setFont(isHead)
    const roomIn = (column: number) => (this.columns[column] ?? 0) - 2 * this.gap
    return cells.map((cell, at) => (at < this.table.texts ? wrapped(this.pdf, cell, roomIn(at)) : cell.split('\n')))
  }
  remarkOf(remark?: string): string[] {
    return remark ? wrapped(this.setFont(), `备注：${remark}`, width - 2 * this.gap) : []
  }
  heightOf(row: Row, isHead = false): number {
    const count = row.reduce((most, lines) => Math.max(most, lines.length), 1)
    return count * (isHead ? this.headLine : this.rowLine) + 2 * pad
  }

  drawHead() {
    this.drawLines(this.linesOf(this.table.head, true), true)
    this.rule()
  }
  /** Begins a new page where there isn't so much room. */
  keep(height: number) {
    if (this.y + height <= bottom) return
    this.pdf.addPage()
    this.y = margin
    this.drawHead()
  }
  /** What is longer than a page goes on below the head of the next one; the numbers stand where it begins. */
  drawRow(row: Row) {
    let rest = row
    while (this.y + this.heightOf(rest) > bottom) {
      const fitting = Math.floor((bottom - this.y - 2 * pad) / this.rowLine)
      this.drawLines(rest.map(lines => lines.slice(0, fitting)))
      rest = rest.map(lines => lines.slice(fitting))
      this.keep(bottom)
    }
    this.drawLines(rest)
  }
  drawRemark(lines: string[]) {
    if (!lines.length) return
    this.y -= pad / 2
    for (const text of lines) {
      this.keep(this.rowLine + pad)
      this.setFont().fillColor(grey)
      this.pdf.text(text, margin + this.gap, this.y, {lineBreak: false})
      this.y += this.rowLine
    }
    this.y += pad
  }
  drawLines(row: Row, isHead = false) {
    const {pdf, y, gap} = this
    const [height, lineHeight] = [this.heightOf(row, isHead), isHead ? this.headLine : this.rowLine]
    if (isHead) pdf.rect(margin, y, width, height).fill(shade)
    this.setFont(isHead).fillColor(ink)
    let x = margin
    row.forEach((lines, at) => {
      const column = this.columns[at] ?? 0
      lines.forEach((text, i) => {
        const left = at < this.table.texts ? gap : column - gap - pdf.widthOfString(text)
        pdf.text(text, x + left, y + pad + i * lineHeight, {lineBreak: false})
      })
      x += column
    })
    this.y += height
  }
  rule() {
    const {pdf, y} = this
    pdf
      .moveTo(margin, y)
      .lineTo(margin + width, y)
      .lineWidth(0.5)
      .stroke(line)
  }
}

/**
 * Each column as wide as its longest number, measure or word, since one that is broken over two lines would be read as
 * another; where that is too much for the page, everything is smaller. Longer texts share what is left.
 */
function columnsOf(pdf: Pdf, {head, rows, total = [], widths, texts}: Table) {
  pdf.font('bold').fontSize(10)
  const cells = (at: number) => [head, total, ...rows].flatMap(row => (row[at] ?? '').split('\n'))
  const longest = (texts: string[]) => Math.max(...texts.map(text => pdf.widthOfString(text)), 1) + 0.5
  const all = head.map((_, at) => longest(cells(at)))
  const least = all.map((whole, at) => {
    if (at >= texts) return whole
    const word = longest([...new Set(cells(at).flatMap(cell => cell.match(words) ?? []))])
    return Math.max(Math.min(word, longWord), Math.min(whole, shortText))
  })
  const gap = head.length > 9 ? 3 : 5
  const room = width - head.length * 2 * gap
  const scale = Math.min(1, room / sum(least))
  const granted = shared(
    room - sum(least) * scale,
    all.map((column, at) => column - (least[at] ?? 0)),
  )
  const spare = room - sum(least) * scale - sum(granted)
  const shares = widths ?? head.map(() => 1)
  const columns = least.map(
    (column, at) => column * scale + (granted[at] ?? 0) + (spare * (shares[at] ?? 1)) / sum(shares) + 2 * gap,
  )
  return {columns, size: 10 * scale, gap}
}

/** In points: what is smaller nobody reads in a workshop. */
const leastSize = 7

/** A grid whose text would get too small goes on below itself: there is room enough on the page. */
export function legible(pdf: Pdf, table: Table): Table[] {
  const mostParts = Math.ceil((table.head.length - 1) / 2)
  for (let parts = 1; ; parts++) {
    const tables = folded(table, parts)
    const isSmall = tables.some(part => columnsOf(pdf, part).size < leastSize)
    if (!isSmall || table.texts !== 1 || parts >= mostParts) return tables
  }
}

/** To each as much as it wants, those that want least first: one long text doesn't squeeze all others. */
function shared(room: number, wanted: number[]): number[] {
  const granted = wanted.map(() => 0)
  let left = room
  const order = wanted.map((_, at) => at).sort((a, b) => (wanted[a] ?? 0) - (wanted[b] ?? 0))
  order.forEach((at, place) => {
    granted[at] = Math.min(wanted[at] ?? 0, left / (order.length - place))
    left -= granted[at] ?? 0
  })
  return granted
}
