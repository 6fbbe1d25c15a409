import {readFileSync} from 'node:fs'
import PDFDocument from 'pdfkit'
import type {Modules} from '@/core/codes'
import {wrapped as linesOf, type Measure, withoutEmoji} from './textWidth'

export type Pdf = PDFKit.PDFDocument
export type Box = {x: number; y: number; width: number; height: number}

const read = (font: string) => readFileSync(`node_modules/@expo-google-fonts/noto-sans-sc/${font}.ttf`)

/** The whole ones: smaller Chinese fonts lack signs of people's names. They are large, so each is read once. */
let fonts: {normal: Buffer; bold: Buffer} | undefined

export function newPdf(options: PDFKit.PDFDocumentOptions): Pdf {
  fonts ??= {normal: read('400Regular/NotoSansSC_400Regular'), bold: read('700Bold/NotoSansSC_700Bold')}
  const pdf = new PDFDocument({...options, bufferPages: true})
  pdf.registerFont('normal', fonts.normal)
  pdf.registerFont('bold', fonts.bold)
  pdf.font('normal')
  const {text: draw} = pdf
  const {font} = (pdf as unknown as {_font: {font: {hasGlyphForCodePoint: (code?: number) => boolean}}})._font
  const drawable = (text: string) => withoutEmoji(text, sign => font.hasGlyphForCodePoint(sign.codePointAt(0)))
  pdf.text = ((text: string, ...place: []) => draw.call(pdf, drawable(text), ...place)) as typeof draw
  return pdf
}

export function drawCode(pdf: Pdf, {width, height, isDark}: Modules, box: Box) {
  const [w, h] = [box.width / width, box.height / height]
  for (let y = 0; y < height; y++)
    for (let x = 0; x < width; x++) if (isDark(x, y)) pdf.rect(box.x + x * w, box.y + y * h, w, h)
  pdf.fill('black')
}

/** In the font that is set. */
export const measure =
  (pdf: Pdf): Measure =>
  text =>
    pdf.widthOfString(text)

/** The lines of a text, in the font that is set. */
export const wrapped = (pdf: Pdf, text: string, width: number) => linesOf(text, width, measure(pdf))
