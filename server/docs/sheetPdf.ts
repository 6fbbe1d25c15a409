import {barcodeModules, qrModules} from '@/core/codes'
import {folded, type Sheet, type Table} from './document'
import {drawCode, newPdf, type Pdf, wrapped} from './drawing'
import {words} from './textWidth'

const margin = 40
const width = 595 - 2 * margin
const bottom = 842 - margin - 14
/** Above and below a cell's text. */
const pad = 3
const [ink, grey, line, shade, red] = ['#1D2129', '#86909C', '#D5D9E0', '#F4F5F7', '#D92D20']

/** A colour's name and the like stays on one line. */
const shortText = 52
/** What is longer without a gap, such as an address, is broken. */
const longWord = 120

/** Files by their ids. */
type Pictures = Map<string, Buffer>

/** A4 with facts and tables, the number of a bill also as bar code and QR code. */
export function sheetPdf(sheet: Sheet, printedAt: string, pictures: Pictures = new Map()): Pdf {
  const {company, title, no, facts, tables, sums = [], sign, isVoid, isFinished} = sheet
  const state = isVoid ? '作废' : isFinished && '已终结'
  const pdf = newPdf({size: 'A4', margin, info: {Title: `${title} ${no}`}})
  pdf
    .fontSize(9)
    .fillColor(grey)
    .text(company, margin, margin, {width: width - 230, height: 9, ellipsis: true})
  pdf
    .font('bold')
    .fontSize(20)
    .fillColor(ink)
    .text(title, margin, margin + 14, {continued: !!state})
  if (state) pdf.fillColor(red).text(`　${state}`).fillColor(ink)
  pdf
    .font('normal')
    .fontSize(10)
    .text(no, margin, margin + 46)
  drawNumber(pdf, no)

  const picture = pictures.get(sheet.picture ?? '')
  let y = drawFacts(
    pdf,
    facts.filter(([, value]) => value),
    margin + 78,
    picture ? width - 100 : width,
  )
  if (picture) {
    pdf.image(picture, margin + width - 84, margin + 76, {fit: [84, 84], align: 'right'})
    y = Math.max(y, margin + 166)
  }
  for (const table of tables.flatMap(folded)) if (table.rows.length) y = drawTable(pdf, table, y + 10, pictures)
  if (sums.length) {
    y = roomFor(pdf, y + 12, 20)
    const text = sums.map(([name, value]) => `${name} ${value}`).join('　　')
    pdf.font('bold').fontSize(12).fillColor(ink).text(text, margin, y, {width, align: 'right'})
    y = pdf.y
  }
  if (sign) drawSignature(pdf, sign.title, y + 24, pictures.get(sign.picture ?? ''))
  drawEveryPage(pdf, `${title} ${no}　打印于 ${printedAt.slice(0, 16)}`, isVoid)
  pdf.end()
  return pdf
}

/** Where something so high can stand: here, or on a new page. */
function roomFor(pdf: Pdf, y: number, height: number): number {
  if (y + height <= bottom) return y
  pdf.addPage()
  return margin
}

/** The numbers of styles are free text, of which a bar code holds only some. */
function drawNumber(pdf: Pdf, no: string) {
  if (!/^[ -~]+$/.test(no)) return
  drawCode(pdf, barcodeModules(no), {x: margin + width - 216, y: margin + 6, width: 150, height: 36})
  drawCode(pdf, qrModules(no), {x: margin + width - 54, y: margin + 4, width: 54, height: 54})
  pdf.fontSize(8).fillColor(grey)
  pdf.text(no, margin + width - 216, margin + 45, {width: 150, align: 'center'})
}

/** Two beside each other; a long one has a line of its own. */
function drawFacts(pdf: Pdf, facts: Sheet['facts'], top: number, room: number): number {
  const half = room / 2
  let [y, x, next] = [top, 0, top]
  for (const [name, value] of facts) {
    pdf.fontSize(10)
    const isLong = pdf.widthOfString(value) > 1.9 * (half - 70)
    if (isLong && x) [x, y] = [0, next]
    const lines = wrapped(pdf, value, (isLong ? room : half) - 70)
    const height = pdf.fillColor(ink).currentLineHeight(true)
    for (const [i, text] of lines.entries()) pdf.text(text, margin + x + 58, y + i * height, {lineBreak: false})
    next = Math.max(next, y + lines.length * height + 6)
    pdf.fontSize(9).fillColor(grey)
    pdf.text(name, margin + x, y + 1, {lineBreak: false})
    if (isLong || x) [x, y] = [0, next]
    else x = half
  }
  return next
}

function drawTable(pdf: Pdf, table: Table, top: number, pictures: Pictures): number {
  const {title, head, rows, remarks = [], total, texts} = table
  const {columns, size, gap} = columnsOf(pdf, table)
  const fontOf = (isHead: boolean) => pdf.font(isHead ? 'bold' : 'normal').fontSize(isHead ? size * 0.9 : size)
  const lineHeight = (isHead = false) => fontOf(isHead).currentLineHeight(true)
  const linesOf = (cells: string[], isHead = false) => {
    fontOf(isHead)
    return cells.map((cell, at) => (at < texts ? wrapped(pdf, cell, (columns[at] ?? 0) - 2 * gap) : cell.split('\n')))
  }
  const countOf = (cells: string[][]) => Math.max(...cells.map(lines => lines.length), 1)
  const heightOf = (cells: string[][], isHead = false) => countOf(cells) * lineHeight(isHead) + 2 * pad
  const remarkOf = (row: number) =>
    remarks[row] ? wrapped(fontOf(false), `备注：${remarks[row]}`, width - 2 * gap) : []

  const headLines = linesOf(head, true)
  const totalLines = total && linesOf(total, true)
  const foot = totalLines ? heightOf(totalLines, true) : 0
  const picture = pictures.get(table.picture ?? '')
  const titleHeight = title ? (picture ? 42 : 20) : 0
  // What fits on half a page isn't torn apart.
  const isSmall = rows.length < 20
  const whole = isSmall
    ? rows.reduce((sum, row, at) => sum + heightOf(linesOf(row)) + remarkOf(at).length * lineHeight(), foot)
    : bottom
  let y = roomFor(pdf, top, titleHeight + heightOf(headLines, true) + (whole < bottom / 2 ? whole : 40))
  if (title) {
    if (picture) pdf.image(picture, margin, y, {fit: [36, 36]})
    pdf.font('bold').fontSize(11).fillColor(ink)
    const place = {x: margin + (picture ? 44 : 0), y: y + (picture ? 10 : 0)}
    pdf.text(title, place.x, place.y, {width: width - 44, height: 11, ellipsis: true})
    y += titleHeight
  }

  const drawLines = (cells: string[][], isHead = false) => {
    const height = heightOf(cells, isHead)
    if (isHead) pdf.rect(margin, y, width, height).fill(shade)
    pdf.fillColor(ink)
    let x = margin
    cells.forEach((lines, at) => {
      const column = columns[at] ?? 0
      lines.forEach((text, i) => {
        const left = at < texts ? gap : column - gap - pdf.widthOfString(text)
        pdf.text(text, x + left, y + pad + i * lineHeight(isHead), {lineBreak: false})
      })
      x += column
    })
    y += height
  }
  const rule = () =>
    pdf
      .moveTo(margin, y)
      .lineTo(margin + width, y)
      .lineWidth(0.5)
      .stroke(line)
  const drawHead = (lines: string[][]) => {
    drawLines(lines, true)
    rule()
  }
  const newPage = () => {
    pdf.addPage()
    y = margin
    drawHead(headLines)
  }
  /** What is longer than a page goes on below the head of the next one; the numbers stand where it begins. */
  const drawRow = (cells: string[][]) => {
    let rest = cells
    while (y + heightOf(rest) > bottom) {
      const fitting = Math.floor((bottom - y - 2 * pad) / lineHeight())
      drawLines(rest.map(lines => lines.slice(0, fitting)))
      rest = rest.map(lines => lines.slice(fitting))
      newPage()
    }
    drawLines(rest)
  }
  const drawRemark = (lines: string[]) => {
    if (lines.length) y -= pad / 2
    for (const text of lines) {
      if (y + lineHeight() + pad > bottom) newPage()
      fontOf(false)
      pdf.fillColor(grey).text(text, margin + gap, y, {lineBreak: false})
      y += lineHeight()
    }
    if (lines.length) y += pad
  }

  drawHead(headLines)
  rows.forEach((row, at) => {
    const [cells, remark] = [linesOf(row), remarkOf(at)]
    const isLast = at === rows.length - 1
    const needed = heightOf(cells) + remark.length * lineHeight() + (isLast ? foot : 0)
    if (y + Math.min(needed, 300) > bottom) newPage()
    drawRow(cells)
    drawRemark(remark)
    rule()
  })
  if (totalLines) {
    if (y + foot > bottom) newPage()
    drawHead(totalLines)
  }
  pdf.font('normal')
  return y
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
  const sum = (numbers: number[]) => numbers.reduce((sum, number) => sum + number, 0)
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

/** Who hasn't signed on a page yet signs here by hand. */
function drawSignature(pdf: Pdf, title: string, top: number, picture?: Buffer) {
  const y = roomFor(pdf, top, 70)
  pdf.font('normal').fontSize(10).fillColor(ink)
  if (picture) {
    pdf.text(title, margin, y, {lineBreak: false})
    pdf.image(picture, margin + 70, y - 10, {fit: [180, 70]})
    return
  }
  const place = `${title}：${'_'.repeat(24)}　　日期：${'_'.repeat(16)}`
  pdf.text(place, margin, y, {width, align: 'right', lineBreak: false})
}

function drawEveryPage(pdf: Pdf, text: string, isVoid = false) {
  const {count} = pdf.bufferedPageRange()
  for (let page = 0; page < count; page++) {
    pdf.switchToPage(page)
    // Otherwise a text this low would begin a new page.
    pdf.page.margins.bottom = 0
    pdf
      .font('normal')
      .fontSize(8)
      .fillColor(grey)
      .text(text, margin, 842 - margin, {lineBreak: false})
    pdf.text(`${page + 1} / ${count}`, margin, 842 - margin, {width, align: 'right', lineBreak: false})
    if (!isVoid) continue
    pdf
      .save()
      .rotate(-35, {origin: [297, 421]})
      .fillOpacity(0.14)
    pdf.font('bold').fontSize(150).fillColor(red).text('作废', 147, 310, {lineBreak: false})
    pdf.restore()
  }
}
