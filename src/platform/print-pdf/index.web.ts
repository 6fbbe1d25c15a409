/**
 * The browser shows the PDF itself, and prints all of its pages: of a page that draws it, it would print what is in sight.
 * Answers whether it opens, which some allow only while a button is pressed.
 */
export const printPdf: ((url: string) => boolean) | undefined = url => !!window.open(url, '_blank')
