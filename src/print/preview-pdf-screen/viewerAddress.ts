/** The server that made the file also has the page that draws it, so the page may read the file. */
export function viewerAddress(pdfUrl: string) {
  const file = new URL(pdfUrl, globalThis.location?.href)
  return `${file.origin}/pdf/view.html?file=${encodeURIComponent(file.href)}`
}
