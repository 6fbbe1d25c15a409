import {barcodeModules, qrModules} from '@/core/codes'
import {type Label, type Labels, typedOf} from './document'
import {drawCode, measure, newPdf, type Pdf, wrapped} from './drawing'
import {shortened, withName} from './textWidth'

const millimetre = 72 / 25.4
const width = 60 * millimetre
const height = 40 * millimetre
const edge = 3 * millimetre
const room = width - 2 * edge
const bottom = height - edge
/** A reader wants white beside a code. */
const quiet = 8
/** A text of this size can still be read without a glass. */
const readable = 6

/** A page of 60 × 40 mm for each label, as a label printer wants it. */
export function labelPdf({title, labels}: Labels): Pdf {
  const pdf = newPdf({size: [width, height], margin: 0, info: {Title: title}, autoFirstPage: false})
  for (const label of labels) {
    pdf.addPage().fillColor('black')
    drawLabel(pdf, label)
    // Drawn once, however many there are: a plan has thousands.
    const drawn = pdf.page.dictionary.data
    for (let copy = 1; copy < label.copies; copy++) Object.assign(pdf.addPage().page.dictionary.data, drawn)
  }
  pdf.end()
  return pdf
}

function drawLabel(pdf: Pdf, {title, name = '', marks = [], lines, steps = [], barcode, qr}: Label) {
  pdf.font('bold')
  sizeInWidth(pdf, [title], room, 8.5, 6)
  pdf.text(withName(title, name, room, measure(pdf)), edge, edge - 2, {lineBreak: false})
  const top = edge + 12
  const code = (steps.length ? 15 : 20) * millimetre
  const beside = qr ? room - code - quiet : room
  if (qr) {
    const [x, y] = [width - edge - code, top + 2]
    drawCode(pdf, qrModules(qr), {x, y, width: code, height: code})
    pdf.font('normal').fontSize(6)
    const text = typedOf(qr)
    pdf.text(text, x + (code - pdf.widthOfString(text)) / 2, y + code + 1, {lineBreak: false})
  }
  const below = steps.length ? top + code + 11 : bottom
  drawTexts(pdf, {marks, lines}, {y: top, width: beside, end: barcode ? bottom - 32 : below})
  if (barcode) {
    const place = {x: edge + 8, y: bottom - 30, width: room - 16, height: 20}
    drawCode(pdf, barcodeModules(barcode, 'EAN13'), place)
    pdf
      .font('normal')
      .fontSize(7)
      .text(barcode, edge, bottom - 9, {width: room, align: 'center', lineBreak: false})
  }
  drawSteps(pdf, steps, below)
}

type Place = {y: number; width: number; end: number}

/** From line to line, in sizes of the font. */
const pitch = 1.2
/** Below what is bold. */
const gap = 1.5

/** Size and colour are as large as what stands below them can still be read. */
function drawTexts(pdf: Pdf, {marks, lines}: {marks: string[]; lines: string[]}, {y, width, end}: Place) {
  const layIn = (scale: number) => {
    const laid = marks.map((mark, i) => layMark(pdf, mark, width, (i ? 11 : 15) * scale))
    const height = laid.reduce((sum, {rows, size}) => sum + rows.length * size * pitch, gap)
    return {laid, below: layLines(pdf, lines, width, end - y - height)}
  }
  let chosen = layIn(1)
  for (const scale of [0.8, 0.6]) if (chosen.below.size < readable) chosen = layIn(scale)
  const draw = ({rows, size}: Laid) => {
    pdf.fontSize(size)
    for (const row of rows) {
      pdf.text(row, edge, y - size * 0.2, {lineBreak: false})
      y += size * pitch
    }
  }
  pdf.font('bold')
  for (const mark of chosen.laid) draw(mark)
  pdf.font('normal')
  y += gap
  draw(chosen.below)
}

type Laid = {rows: string[]; size: number}

/** As large as it fits, a long one on several lines: it must neither lose its end nor stand on the code. */
function layMark(pdf: Pdf, mark: string, width: number, most: number): Laid {
  pdf.font('bold')
  for (let size = most; ; size -= 0.25) {
    const rows = wrapped(pdf.fontSize(size), mark, width)
    if (size <= 3 || rows.length === 1 || rows.length * size <= Math.max(most, 13)) return {rows, size}
  }
}

/** The largest size in which all have room: what a garment is made of must not lose its end. */
function layLines(pdf: Pdf, lines: string[], width: number, height: number): Laid {
  pdf.font('normal')
  for (let size = 7.5; ; size -= 0.25) {
    const rows = lines.flatMap(line => wrapped(pdf.fontSize(size), line, width))
    if (rows.length * size * pitch <= height) return {rows, size}
    if (size <= 3) return {rows: rows.slice(0, Math.max(Math.floor(height / size / pitch), 0)), size}
  }
}

/** In as many columns as make them largest. A factory's name may lose its end, its work never. */
function drawSteps(pdf: Pdf, named: string[], top: number) {
  if (!named.length) return
  // Numbered: whoever holds the card must not read across the columns.
  const steps = named.length > 1 ? named.map((step, i) => `${i + 1}. ${step}`) : named
  pdf.font('normal')
  const choices = [1, 2, 3].map(columns => {
    const rows = Math.ceil(steps.length / columns)
    const column = (room - 4 * (columns - 1)) / columns
    const line = Math.min((bottom + 3 - top) / rows, 10)
    return {rows, column, line, size: sizeInWidth(pdf, steps, column, Math.min(line / 1.25, 7), 0)}
  })
  const {rows, column, line, size} = choices.reduce((best, choice) => (choice.size > best.size ? choice : best))
  pdf.fontSize(Math.max(size, Math.min(line / 1.25, 5)))
  for (const [i, step] of steps.entries()) {
    const x = edge + Math.floor(i / rows) * (column + 4)
    pdf.text(shortened(step, column, measure(pdf)), x, top + (i % rows) * line, {lineBreak: false})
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
