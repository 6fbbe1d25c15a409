import type {Pdf} from './drawing'

/** A page of A4, in points. */
export const margin = 40
export const width = 595 - 2 * margin
export const bottom = 842 - margin - 14
export const [ink, grey, line, shade, red] = ['#1D2129', '#86909C', '#D5D9E0', '#F4F5F7', '#D92D20']

/** Files by their ids. */
export type Pictures = Map<string, Buffer>

/** Where something so high can stand: here, or on a new page. */
export function roomFor(pdf: Pdf, y: number, height: number): number {
  if (y + height <= bottom) return y
  pdf.addPage()
  return margin
}
