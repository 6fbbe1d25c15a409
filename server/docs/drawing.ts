import PDFDocument from 'pdfkit'
import type {Modules} from '@/core/codes'
import {wrapped as linesOf, type Measure} from './textWidth'

export type Pdf = PDFKit.PDFDocument
export type Box = {x: number; y: number; width: number; height: number}

const fonts = `${process.cwd()}/node_modules/@expo-google-fonts/noto-sans-sc`

/** With the whole font: smaller Chinese ones lack signs of people's names. */
export function newPdf(options: PDFKit.PDFDocumentOptions): Pdf {
  const pdf = new PDFDocument({...options, bufferPages: true})
  pdf.registerFont('normal', `${fonts}/400Regular/NotoSansSC_400Regular.ttf`)
  pdf.registerFont('bold', `${fonts}/700Bold/NotoSansSC_700Bold.ttf`)
  return pdf.font('normal')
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
