import type {Books} from '../../store/books'
import {sql} from '../../store/db'

const letters = 'BCDFGHJKLMNPQRST'

/** Two servers count their tickets from the same number on: this tells whose one is. */
function signOf({db, who}: Books) {
  const {epid} = db.get(sql`select epid from factory where id = ${who.factoryId}`) as {epid: string}
  return [...epid.slice(0, 4)].map(digit => letters[Number.parseInt(digit, 16)]).join('')
}

/** What stands on tickets of a kind as a QR code, by their id: "FP1234-KXQT". */
export function codesOf(books: Books, kind: string) {
  const sign = signOf(books)
  return (id: number) => `${kind}${id}-${sign}`
}

/**
 * The id of the own ticket with that code. Where no camera can read it any more, a hand may leave out its letters, type
 * spaces or signs of full width. Older tickets don't say whose they are.
 */
export function idOfCode(books: Books, kind: string, code: string): number | undefined {
  const plain = code.normalize('NFKC').replace(/\s/g, '').toUpperCase()
  const [, id, sign] = new RegExp(`^(?:${kind})?(\\d{1,15})(?:-([A-Z]*))?$`).exec(plain) ?? []
  return id && (!sign || sign === signOf(books)) ? Number(id) : undefined
}
