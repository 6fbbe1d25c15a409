import {join, toGb18030, toUtf8, withLookalikes} from '../engine/bytes'
import {choices} from '../engine/commands/esc'
import type {PrinterTraits} from '../engine/models'
import type {TemplateElement} from './document'
import {templateEsc} from './templateCommandSvc'
import type {TemplateCommunicateSvc} from './templateCommunicateSvc'

/** A bill on its way to a printer. */
export type BillPrint = {
  model: PrinterTraits
  transport: TemplateCommunicateSvc
  /** Texts that go by themselves go without the flag. */
  send: (command: Uint8Array, isText?: 'isText') => Promise<void>
  onImageFailed?: (url: string) => void
}

/** A picture or a code in a row. */
export type Image = {
  imagetype?: string
  /** The picture's address, or what the code says. */
  url: string
  toprem?: string
  cacheable?: string
  imageSubType?: string
}

/** A text must not hold commands. */
const harmless = (text: string) => text.replace(/[^\P{Cc}\t\r\n]/gu, '')

export const newLine = templateEsc.printNewLine()
const {align, font} = choices(templateEsc)

export const imagesOf = (row: TemplateElement): Image[] =>
  row.all('image').map(({attributes}) => ({url: '', ...attributes}))

/** Copies count from 0. */
export function isInCopy({attributes: {showInNum}}: TemplateElement, copy: number) {
  return !showInNum || showInNum.split(',').some(shown => Number.parseInt(shown, 10) === copy)
}

const isCommand = ({attributes}: TemplateElement) => attributes.cpcl !== undefined

export function alignmentOf(row: TemplateElement): Uint8Array[] {
  const command = align(row.attributes.align)
  return command && !isCommand(row) ? [command()] : []
}

/** Chinese characters and others take their size from different commands, so it is set anew wherever they meet. */
export function textOf(row: TemplateElement): Uint8Array {
  if (isCommand(row)) return toGb18030(row.text)
  const size = font(row.attributes.font)
  // Every other one is sent as Chinese, its punctuation too.
  const runs = `${withLookalikes(harmless(row.text))}\n`.split(/(\P{ASCII}+)/u)
  return join(runs.flatMap((run, i) => (run ? [size(i % 2 === 1), toGb18030(run, true)] : [])))
}

export const captionOf = ({toprem}: Image) => (toprem ? [toGb18030(harmless(toprem), true), newLine] : [])

/** In bytes. Of a longer text a printer prints the end as signs, or all of it. */
const longestCode = 1663

export function qrCodeOf({imagetype, url}: Image, {onImageFailed}: BillPrint) {
  if (imagetype !== 'qrcode' || !url) return []
  if (toUtf8(url).length <= longestCode) return [templateEsc.printQRCode(url)]
  onImageFailed?.(url)
  return []
}

export const barcodesOf = (images: Image[]) =>
  images.flatMap(({imagetype, url}) =>
    imagetype === 'barcode' && url ? [templateEsc.printBarCode(harmless(url))] : [],
  )
