/** Answers whether it opens. Phones have nothing that prints all pages of a PDF by itself. */
export const printPdf: ((url: string) => boolean) | undefined = undefined
