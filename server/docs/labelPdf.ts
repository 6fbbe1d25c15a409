import {barcodeModules, qrModules} from '@/core/codes'
import type {Labels} from './document'
import {drawCode, newPdf, type Pdf} from './drawing'

const millimetre = 72 / 25.4
const width = 60 * millimetre
const height = 40 * millimetre
const edge = 3 * millimetre
const qrSize = 20 * millimetre

/** One page of 60 × 40 mm for each label. How many of it are printed stands below. */
export function labelPdf({title, labels}: Labels): Pdf {
  const pdf = newPdf({size: [width, height + 5 * millimetre], margin: 0, info: {Title: title}, autoFirstPage: false})
  for (const {title, lines, barcode, qr, copies} of labels) {
    pdf.addPage()
    const room = {width: width - 2 * edge, ellipsis: true}
    const top = barcode ? height - edge - 30 : height
    pdf
      .font('bold')
      .fontSize(9)
      .fillColor('black')
      .text(title, edge, edge, {...room, height: 9})
    pdf
      .font('normal')
      .fontSize(7)
      .text(lines.join('\n'), edge, edge + 14, {
        ...room,
        width: room.width - (qr ? qrSize + edge : 0),
        height: top - edge - 14,
      })
    if (qr) {
      const place = {x: width - edge - qrSize, y: height - edge - qrSize - 8}
      drawCode(pdf, qrModules(qr), {...place, width: qrSize, height: qrSize})
      pdf.fontSize(6).text(qr, place.x, place.y + qrSize + 2, {width: qrSize, align: 'center'})
    }
    if (barcode) {
      drawCode(pdf, barcodeModules(barcode, 'EAN13'), {x: edge + 8, y: top, width: width - 2 * edge - 16, height: 20})
      pdf.fontSize(7).text(barcode, edge, top + 21, {...room, align: 'center'})
    }
    pdf.moveTo(0, height).lineTo(width, height).dash(2).lineWidth(0.5).stroke('#86909C').undash()
    pdf
      .fontSize(7)
      .fillColor('#86909C')
      .text(`打印 ${copies} 张`, edge, height + 2, room)
  }
  pdf.end()
  return pdf
}
