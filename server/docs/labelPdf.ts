import {barcodeModules, qrModules} from '@/core/codes'
import type {Label, Labels} from './document'
import {drawCode, newPdf, type Pdf, shortened} from './drawing'

const millimetre = 72 / 25.4
const width = 60 * millimetre
const height = 40 * millimetre
const edge = 3 * millimetre
const room = width - 2 * edge
const bottom = height - edge
/** A reader wants white beside a code. */
const quiet = 8

/** One page of 60 × 40 mm for each label. How many of it are printed stands below. */
export function labelPdf({title, labels}: Labels): Pdf {
  const pdf = newPdf({size: [width, height + 5 * millimetre], margin: 0, info: {Title: title}, autoFirstPage: false})
  for (const label of labels) {
    pdf.addPage().fillColor('black')
    drawLabel(pdf, label)
    pdf.moveTo(0, height).lineTo(width, height).dash(2).lineWidth(0.5).stroke('#86909C').undash()
    pdf.font('normal').fontSize(7).fillColor('#86909C')
    pdf.text(`打印 ${label.copies} 张`, edge, height + 2, {lineBreak: false})
  }
  pdf.end()
  return pdf
}

function drawLabel(pdf: Pdf, {title, marks = [], lines, steps = [], barcode, qr}: Label) {
  pdf.font('bold').fontSize(8.5)
  pdf.text(shortened(pdf, title, room), edge, edge - 2, {lineBreak: false})
  const top = edge + 12
  const code = (steps.length ? 15 : 20) * millimetre
  const beside = qr ? room - code - quiet : room
  if (qr) {
    const [x, y] = [width - edge - code, top + 2]
    drawCode(pdf, qrModules(qr), {x, y, width: code, height: code})
    pdf.font('normal').fontSize(6)
    pdf.text(qr, x + (code - pdf.widthOfString(qr)) / 2, y + code + 1, {lineBreak: false})
  }
  let y = top
  pdf.font('bold')
  for (const [i, mark] of marks.entries()) {
    const size = sizeInWidth(pdf, [mark], beside, i ? 11 : 15)
    pdf.text(mark, edge, y - size * 0.2, {lineBreak: false})
    y += size * 1.2
  }
  if (barcode) {
    const place = {x: edge + 8, y: bottom - 30, width: room - 16, height: 20}
    drawCode(pdf, barcodeModules(barcode, 'EAN13'), place)
    pdf
      .font('normal')
      .fontSize(7)
      .text(barcode, edge, bottom - 9, {width: room, align: 'center', lineBreak: false})
  }
  const below = steps.length ? top + code + 11 : bottom
  drawLines(pdf, lines, {y, width: beside, end: barcode ? bottom - 32 : below})
  drawSteps(pdf, steps, below)
}

/** All of them, as large as there is room: what a garment is made of must not lose its end. */
function drawLines(pdf: Pdf, lines: string[], {y, width, end}: {y: number; width: number; end: number}) {
  const text = lines.join('\n')
  pdf.font('normal').fontSize(7.5)
  for (let size = 7.5; size > 3 && pdf.heightOfString(text, {width}) > end - y; size -= 0.25) pdf.fontSize(size)
  pdf.text(text, edge, y, {width, height: end - y + 1, ellipsis: true})
}

/** In two columns where there are many. A factory's name may lose its end, its work never. */
function drawSteps(pdf: Pdf, steps: string[], top: number) {
  if (!steps.length) return
  const columns = steps.length > 3 ? 2 : 1
  const rows = Math.ceil(steps.length / columns)
  const column = (room - 4 * (columns - 1)) / columns
  const line = Math.min((bottom + 3 - top) / rows, 10)
  pdf.font('normal')
  sizeInWidth(pdf, steps, column, Math.min(line / 1.25, 7), Math.min(line / 1.25, 5))
  for (const [i, step] of steps.entries()) {
    const x = edge + Math.floor(i / rows) * (column + 4)
    pdf.text(shortened(pdf, step, column), x, top + (i % rows) * line, {lineBreak: false})
  }
}

/** Sets and answers the largest size in which each of these texts stands on one line. */
function sizeInWidth(pdf: Pdf, texts: string[], width: number, most: number, least = 3): number {
  pdf.fontSize(10)
  const widest = Math.max(...texts.map(text => pdf.widthOfString(text)), 1)
  const size = Math.max(Math.min(most, (9.9 * width) / widest), least)
  pdf.fontSize(size)
  return size
}
