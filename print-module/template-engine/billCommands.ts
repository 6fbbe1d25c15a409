import {cut, toBase64} from '../engine/bytes'
import {sleep} from '../engine/util'
import {alignmentOf, barcodesOf, captionOf, imagesOf, newLine, qrCodeOf, textOf} from './billRows'
import type {TemplateElement} from './document'
import {templateEsc} from './templateCommandSvc'

type Send = (command: Uint8Array, isText?: 'isText') => Promise<void>

/** One copy of a bill for a printer that wants its commands one by one. Codes are printed by its own commands. */
export async function writeCommands(rows: TemplateElement[], send: Send) {
  const sendText = async (command: Uint8Array) => {
    await sleep(5)
    await send(command, 'isText')
  }
  await send(templateEsc.printInit())
  for (const row of rows) {
    const images = imagesOf(row)
    if (!images.length) {
      for (const alignment of alignmentOf(row)) await sendText(alignment)
      await sendRow(textOf(row), send)
      continue
    }
    await send(newLine)
    for (const image of images) {
      for (const caption of captionOf(image)) await sendText(caption)
      for (const code of qrCodeOf(image)) await send(code)
    }
    for (const barcode of barcodesOf(images)) await send(barcode)
  }
}

async function sendRow(text: Uint8Array, send: Send) {
  if (toBase64(text).length <= 120) return send(text, 'isText')
  for (const piece of cut(text, 120)) await send(piece)
}
