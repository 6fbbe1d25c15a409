/*
 * Lays a sheet out from top to bottom on A4. From the facts on, each step starts from the height
 * at which the one before it ended, so facts, tables, sums and signature must be drawn in this
 * order. The footer waits until the content is complete, because only then is the number of pages
 * known. The document handed back has been ended already: it can be read, but not drawn on.
 */
import {barcodeModules, qrModules} from '@/core/codes'
import {grey, ink, margin, type Pictures, red, roomFor, width} from './a4'
import type {Sheet} from './document'
import {drawCode, measure, newPdf, type Pdf, wrapped} from './drawing'
import {drawTable, legible} from './pdfTable'
import {shortened} from './textWidth'

/** A4 with facts and tables, the number of a bill also as bar code and QR code. */
export function sheetPdf(sheet: Sheet, printedAt: string, pictures: Pictures = new Map()): Pdf {
  const {company, title, no, facts, tables, sums = [], isVoid, isFinished} = sheet
  // A void bill offers no line to sign any more, but a signature already given is still drawn.
  const sign = isVoid && !sheet.sign?.picture ? undefined : sheet.sign
  const state = isVoid ? '作废' : isFinished && '已终结'
  const pdf = newPdf({size: 'A4', margin, info: {Title: `${title} ${no}`}})
  // A company's name stays whole beside the codes: the longer, the smaller.
  const room = width - 230
  pdf.fontSize(9)
  // The width is measured at the size set before, hence the 9 first. A name 1.25 times as wide as
  // room - 1 is set at 7.2; one twice as wide stops at 5 and ends in an ellipsis.
  pdf
    .fontSize(Math.max(5, 9 * Math.min(1, (room - 1) / pdf.widthOfString(company))))
    .fillColor(grey)
    .text(company, margin, margin, {width: room, height: 9, ellipsis: true})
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
    margin + (no ? 78 : 56),
    picture ? width - 100 : width,
  )
  if (picture) {
    pdf.image(picture, margin + width - 84, margin + 76, {fit: [84, 84], align: 'right'})
    // The picture's box ends 160 below the margin, so after few facts the tables must still wait
    // for it.
    y = Math.max(y, margin + 166)
  }
  const drawn = tables.filter(table => table.rows.length).flatMap(table => legible(pdf, table))
  // Space wanted below the last table: 32 is the gap of 12 and the 20 asked for the sums, 94 the
  // gap of 24 and the 70 asked for in drawSignature. They have to change together.
  const end = (sums.length && 32) + (sign ? 94 : 0)
  for (const table of drawn) y = drawTable(pdf, table, {y: y + 10, below: table === drawn.at(-1) ? end : 0}, pictures)
  if (sums.length) {
    y = roomFor(pdf, y + 12, 20)
    const text = sums.map(([name, value]) => `${name} ${value}`).join('　　')
    pdf.font('bold').fontSize(12).fillColor(ink).text(text, margin, y, {width, align: 'right'})
    y = pdf.y
  }
  if (sign) drawSignature(pdf, sign, y + 24, pictures.get(sign.picture ?? ''))
  // Pages get mixed up: without a number it is the one whom the first line names.
  const name = [title, no || facts[0]?.[1]].filter(Boolean).join(' ')
  drawEveryPage(pdf, `${name}　打印于 ${printedAt.slice(0, 16)}`, isVoid)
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

/** Two beside each other; a long one has a line of its own. */
function drawFacts(pdf: Pdf, facts: Sheet['facts'], top: number, room: number): number {
  const half = room / 2
  let [y, x, next] = [top, 0, top]
  for (const [name, value] of facts) {
    pdf.fontSize(10)
    // The 70 holds the name, 58 wide, and a gap. With a room of 500 a half leaves 180 for the
    // value: up to 342 it wraps there, beyond that it gets the full width.
    const isLong = pdf.widthOfString(value) > 1.9 * (half - 70)
    if (isLong && x) [x, y] = [0, next]
    const lines = wrapped(pdf, value, (isLong ? room : half) - 70)
    const height = pdf.fillColor(ink).currentLineHeight(true)
    for (const [i, text] of lines.entries()) pdf.text(text, margin + x + 58, y + i * height, {lineBreak: false})
    // The taller of two neighbours decides where the next row begins.
    next = Math.max(next, y + lines.length * height + 6)
    pdf.fontSize(9).fillColor(grey)
    pdf.text(name, margin + x, y + 1, {lineBreak: false})
    if (isLong || x) [x, y] = [0, next]
    else x = half
  }
  return next
}

/** Who hasn't signed on a page yet signs here by hand. */
function drawSignature(pdf: Pdf, {title, at}: NonNullable<Sheet['sign']>, top: number, picture?: Buffer) {
  const y = roomFor(pdf, top, 70)
  pdf.font('normal').fontSize(10).fillColor(ink)
  if (picture) {
    pdf.text(title, margin, y, {lineBreak: false})
    pdf.image(picture, margin + 70, y - 10, {fit: [180, 70]})
    if (at) pdf.text(`日期：${at}`, margin + 270, y, {lineBreak: false})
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
      .text(shortened(text, width - 60, measure(pdf)), margin, 842 - margin, {lineBreak: false})
    pdf.text(`${page + 1} / ${count}`, margin, 842 - margin, {width, align: 'right', lineBreak: false})
    if (!isVoid) continue
    pdf
      .save()
      .rotate(-35, {origin: [297, 421]})
      .fillOpacity(0.14)
    // Two characters of 150 are 300 wide, so a start at 147 centres them on 297, the point around
    // which the page was turned.
    pdf.font('bold').fontSize(150).fillColor(red).text('作废', 147, 310, {lineBreak: false})
    pdf.restore()
  }
}
