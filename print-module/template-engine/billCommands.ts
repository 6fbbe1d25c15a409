/*
 * Sends one copy of a bill command by command, each awaited before the next. A row without images
 * gives its alignment and text; a row with images gives captions and QR codes image by image, then
 * its barcodes.
 */
import {cut, toBase64} from '../engine/bytes'
import {sleep} from '../engine/util'
import {alignmentOf, type BillPrint, barcodesOf, captionOf, imagesOf, newLine, qrCodeOf, textOf} from './billRows'
import type {TemplateElement} from './document'
import {templateEsc} from './templateCommandSvc'

/** One copy of a bill for a printer that wants its commands one by one. Codes are printed by its own commands. */
export async function writeCommands(rows: TemplateElement[], print: BillPrint) {
  const {send} = print
  const sendTexts = async (commands: Uint8Array[]) => {
    if (commands.length) await sleep(5)
    for (const command of commands) await send(command, 'isText')
  }
  await send(templateEsc.printInit())
  for (const row of rows) {
    const images = imagesOf(row)
    if (!images.length) {
      await sendTexts(alignmentOf(row))
      await sendRow(textOf(row), send)
      continue
    }
    await send(newLine)
    for (const image of images) {
      await sendTexts(captionOf(image))
      for (const code of qrCodeOf(image, print)) await send(code)
    }
    for (const barcode of barcodesOf(images)) await send(barcode)
  }
}

async function sendRow(text: Uint8Array, send: BillPrint['send']) {
  // 90 bytes make 120 Base64 characters and still go whole, as text. A row of 250 bytes goes in
  // pieces of 120, 120 and 10, without the text mark.
  if (toBase64(text).length <= 120) return send(text, 'isText')
  for (const piece of cut(text, 120)) await send(piece)
}
