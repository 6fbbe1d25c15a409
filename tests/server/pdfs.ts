import type {Pdf} from '../../server/docs/drawing'

export async function bytesOf(pdf: Pdf): Promise<Uint8Array> {
  const parts: Buffer[] = []
  for await (const part of pdf) parts.push(part as Buffer)
  return new Uint8Array(Buffer.concat(parts))
}

/** The pieces of text on the first or last page as another program reads them, in points from its upper left corner. */
export async function piecesIn(data: Uint8Array, isLast = false) {
  const {getDocument} = await import('pdfjs-dist/legacy/build/pdf.mjs')
  const pdf = await getDocument({data, useSystemFonts: false}).promise
  const page = await pdf.getPage(isLast ? pdf.numPages : 1)
  const {height} = page.getViewport({scale: 1})
  const {items} = await page.getTextContent()
  return items.flatMap(item => {
    if (!('str' in item)) return []
    const [x, y] = item.transform.slice(4) as [number, number]
    return [{text: item.str, left: x, right: x + item.width, base: height - y}]
  })
}
