import PDFDocument from 'pdfkit'
import type {Modules} from '@/core/codes'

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

/** As much of a text as stands on one line, in the font that is set. */
export function shortened(pdf: Pdf, text: string, width: number): string {
  if (pdf.widthOfString(text) <= width) return text
  const signs = [...text]
  while (signs.length && pdf.widthOfString(`${signs.join('')}…`) > width) signs.pop()
  return `${signs.join('').trimEnd()}…`
}

/** What stays on one line: a Chinese sign with the marks behind it, or all up to the next one, such as "20×60mm". */
export const words = /[\u2e80-\uffff][，。、；：！？）》」…]*|[^\s\u2e80-\uffff]+|\s+/gu

/** The lines of a text, in the font that is set. Only a word that is wider than the line is broken. */
export function wrapped(pdf: Pdf, text: string, width: number): string[] {
  return text.split(/\r?\n/).flatMap(paragraph => {
    if (pdf.widthOfString(paragraph) <= width) return [paragraph]
    const lines: string[] = []
    let [line, taken] = ['', 0]
    const begin = () => {
      lines.push(line.trimEnd())
      ;[line, taken] = ['', 0]
    }
    for (const word of paragraph.match(words) ?? []) {
      const pieces = pdf.widthOfString(word) > width ? [...word] : [word]
      for (const piece of pieces) {
        const wide = pdf.widthOfString(piece)
        if (line && taken + wide > width) begin()
        if (!line && !piece.trim()) continue
        line += piece
        taken += wide
      }
    }
    return [...lines, line.trimEnd()]
  })
}
