import {barcodeModules} from '@/core/codes'
import type {Labels} from './document'
import {drawCode, newPdf, type Pdf} from './drawing'

const millimetre = 72 / 25.4
const width = 60 * millimetre
const height = 40 * millimetre
const edge = 3 * millimetre

/** One page of 60 × 40 mm for each label. How many of it are printed stands below. */
export function labelPdf({title, labels}: Labels): Pdf {
  const pdf = newPdf({size: [width, height + 5 * millimetre], margin: 0, info: {Title: title}, autoFirstPage: false})
  for (const {title, lines, barcode, copies} of labels) {
    pdf.addPage()
    const room = {width: width - 2 * edge, ellipsis: true}
    const top = height - edge - 30
    pdf
      .font('bold')
      .fontSize(9)
      .fillColor('black')
      .text(title, edge, edge, {...room, height: 9})
    pdf
      .font('normal')
      .fontSize(7)
      .text(lines.join('\n'), edge, edge + 14, {...room, height: top - edge - 14})
    drawCode(pdf, barcodeModules(barcode, 'EAN13'), {x: edge + 8, y: top, width: width - 2 * edge - 16, height: 20})
    pdf.fontSize(7).text(barcode, edge, top + 21, {...room, align: 'center'})
    pdf.moveTo(0, height).lineTo(width, height).dash(2).lineWidth(0.5).stroke('#86909C').undash()
    pdf
      .fontSize(7)
      .fillColor('#86909C')
      .text(`打印 ${copies} 张`, edge, height + 2, room)
  }
  pdf.end()
  return pdf
}
