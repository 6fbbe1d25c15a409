/*
 * Builds one copy of a bill as a single run of bytes, then sends it in pieces. Rows become
 * commands in order, their images as pictures or, on a model without raster, as captions and QR
 * codes. Sending starts after the last row is built, so an error while building leaves nothing of
 * this copy sent.
 */
import {cut, join} from '../engine/bytes'
import {printHost} from '../engine/host'
import type {PrinterTraits} from '../engine/models'
import {
  alignmentOf,
  type BillPrint,
  barcodesOf,
  captionOf,
  type Image,
  imagesOf,
  newLine,
  qrCodeOf,
  textOf,
} from './billRows'
import type {TemplateElement} from './document'
import {LogUtl} from './log'
import {pictureCommands} from './pictures'
import {lowHigh} from './raster'
import {templateEsc} from './templateCommandSvc'

/**
 * A left margin takes the place of the init command, so no logo is chosen then. The page width, if
 * the model has one, comes last.
 */
function beginningOf({leftMargin, billWidth, choosesLogo}: PrinterTraits, logoType: number) {
  const width = billWidth ? [templateEsc.setPageWidth(...lowHigh(billWidth))] : []
  if (leftMargin) return [templateEsc.setCD41PageWidth(...lowHigh(leftMargin)), ...width]
  return [choosesLogo ? templateEsc.printInitWithLogo(logoType) : templateEsc.printInit(), ...width]
}

async function pictures(images: Image[], print: BillPrint) {
  const commands: Uint8Array[] = []
  for (const image of images) {
    if (image.imagetype === 'barcode') continue // the printer draws it
    // A picture that fails is logged, reported and left out; the rest of the row still prints.
    try {
      commands.push(await pictureCommands(image, print))
    } catch (error) {
      LogUtl.e(`图片打印失败 ${image.url} ${(error as Error).message}`)
      print.onImageFailed?.(image.url)
    }
  }
  return [...commands, newLine]
}

const codes = (images: Image[], print: BillPrint) => [
  newLine,
  ...images.flatMap(image => [...captionOf(image), ...qrCodeOf(image, print)]),
]

async function imageRow(images: Image[], print: BillPrint) {
  const start = Date.now()
  const commands = print.model.hasNoRaster ? codes(images, print) : await pictures(images, print)
  print.transport.imageDownloadTime += Date.now() - start
  return [...commands, ...barcodesOf(images)]
}

function pieceSize({model, transport}: BillPrint) {
  if (model.takesLargePieces && printHost().platform === 'ios') return 1024 * 1024
  return transport.pieceSize
}

/** One copy of a bill, built first and written then. */
export async function writeCopy(rows: TemplateElement[], print: BillPrint) {
  const start = Date.now()
  const commands: Uint8Array[] = beginningOf(print.model, print.transport.logoType)
  for (const row of rows) {
    const images = imagesOf(row)
    commands.push(...(images.length ? await imageRow(images, print) : [...alignmentOf(row), textOf(row)]))
  }
  const copy = join([...commands, newLine])
  // Includes the wait for pictures but not the sending. Each copy overwrites the value of the one
  // before.
  print.transport.parseTime = Date.now() - start
  for (const piece of cut(copy, pieceSize(print))) await print.send(piece)
}
