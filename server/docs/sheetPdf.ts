import {barcodeModules, qrModules} from '@/core/codes'
import type {Sheet, Table} from './document'
import {drawCode, newPdf, type Pdf} from './drawing'

const margin = 40
const width = 595 - 2 * margin
const bottom = 842 - margin - 20
/** On each side of a cell's text. */
const gap = 5
const [ink, grey, line, shade] = ['#1D2129', '#86909C', '#D5D9E0', '#F4F5F7']

/** A4 with facts and tables, the number of a bill also as bar code and QR code. */
export function sheetPdf(sheet: Sheet, printedAt: string, picture?: Buffer): Pdf {
  const {company, title, no, facts, tables} = sheet
  const pdf = newPdf({size: 'A4', margin, info: {Title: `${title} ${no}`}})
  pdf
    .fontSize(9)
    .fillColor(grey)
    .text(company, margin, margin, {width: width - 230, height: 9, ellipsis: true})
  pdf
    .font('bold')
    .fontSize(20)
    .fillColor(ink)
    .text(title, margin, margin + 14)
  pdf
    .font('normal')
    .fontSize(10)
    .text(no, margin, margin + 46)
  drawNumber(pdf, no)

  const known = facts.filter(([, value]) => value)
  let y = drawFacts(pdf, known, margin + 78, picture ? width - 116 : width)
  if (picture) {
    pdf.image(picture, margin + width - 100, margin + 76, {fit: [100, 100], align: 'right'})
    y = Math.max(y, margin + 184)
  }
  for (const table of tables) y = drawTable(pdf, table, y + 10)
  drawFooters(pdf, `${title} ${no}　打印于 ${printedAt.slice(0, 16)}`)
  pdf.end()
  return pdf
}

/** The numbers of styles are free text, of which a bar code holds only some. */
function drawNumber(pdf: Pdf, no: string) {
  if (!/^[ -~]+$/.test(no)) return
  drawCode(pdf, barcodeModules(no), {x: margin + width - 216, y: margin + 6, width: 150, height: 36})
  drawCode(pdf, qrModules(no), {x: margin + width - 54, y: margin + 4, width: 54, height: 54})
  pdf.fontSize(8).fillColor(grey)
  pdf.text(no, margin + width - 216, margin + 45, {width: 150, align: 'center'})
}

/** Two beside each other, each as high as its text needs. */
function drawFacts(pdf: Pdf, facts: Sheet['facts'], top: number, room: number): number {
  const column = room / 2
  let y = top
  for (let i = 0; i < facts.length; i += 2) {
    const pair = facts.slice(i, i + 2)
    const heights = pair.map(([name, value], at) => {
      const x = margin + at * column
      pdf
        .fontSize(9)
        .fillColor(grey)
        .text(name, x, y + 1, {width: 56})
      pdf
        .fontSize(10)
        .fillColor(ink)
        .text(value, x + 58, y, {width: column - 70})
      return pdf.heightOfString(value || ' ', {width: column - 70})
    })
    y += Math.max(...heights) + 6
  }
  return y
}

function drawTable(
  pdf: Pdf,
  {title, head, rows, total, widths = head.map(() => 1), texts}: Table,
  top: number,
): number {
  const unit = width / widths.reduce((sum, part) => sum + part, 0)
  const columns = widths.map(part => part * unit)
  const inner = (at: number) => ({
    width: (columns[at] ?? 0) - 2 * gap,
    align: at < texts ? ('left' as const) : ('right' as const),
  })
  // A number broken over two lines would be read as another one: many columns are set smaller.
  const size = Math.min(10, ...[...rows, total ?? []].map(cells => sizeThatFits(pdf, cells, texts, inner)))
  let y = top
  const draw = (cells: string[], isHead = false) => {
    pdf.font(isHead ? 'bold' : 'normal').fontSize(isHead ? size * 0.9 : size)
    const height = Math.max(...cells.map((cell, at) => pdf.heightOfString(cell || ' ', inner(at)))) + 8
    if (y + height > bottom) {
      pdf.addPage()
      y = margin
      if (!isHead) draw(head, true)
      pdf.font('normal').fontSize(size)
    }
    if (isHead) pdf.rect(margin, y, width, height).fill(shade)
    let x = margin
    cells.forEach((cell, at) => {
      pdf.fillColor(ink).text(cell, x + gap, y + 4, inner(at))
      x += columns[at] ?? 0
    })
    y += height
    pdf
      .moveTo(margin, y)
      .lineTo(margin + width, y)
      .lineWidth(0.5)
      .stroke(line)
  }
  if (title) {
    if (y + 60 > bottom) {
      pdf.addPage()
      y = margin
    }
    pdf.font('bold').fontSize(11).fillColor(ink).text(title, margin, y)
    y += 22
  }
  draw(head, true)
  for (const row of rows) draw(row)
  if (total) draw(total, true)
  pdf.font('normal')
  return y
}

/** The largest size in which each of a row's numbers stands on one line. */
function sizeThatFits(pdf: Pdf, cells: string[], texts: number, inner: (at: number) => {width: number}): number {
  pdf.font('bold').fontSize(10)
  const sizes = cells.map((cell, at) => (at < texts ? 10 : (9.9 * inner(at).width) / pdf.widthOfString(cell)))
  return Math.min(...sizes)
}

function drawFooters(pdf: Pdf, text: string) {
  const {count} = pdf.bufferedPageRange()
  for (let page = 0; page < count; page++) {
    pdf.switchToPage(page)
    // Otherwise a text this low would begin a new page.
    pdf.page.margins.bottom = 0
    pdf
      .fontSize(8)
      .fillColor(grey)
      .text(text, margin, 842 - margin, {lineBreak: false})
    pdf.text(`${page + 1} / ${count}`, margin, 842 - margin, {width, align: 'right', lineBreak: false})
  }
}
