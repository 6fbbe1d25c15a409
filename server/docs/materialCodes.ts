/*
 * Sets the caption of one material field in each line to its record's title, changing the lines in
 * place.
 */
import {titleOf} from '@/core/names'
import type {Material} from '../fixed/goods'
import type {Books} from '../store/books'
import type {Row} from '../store/db'

/** Suppliers and storekeepers know materials by their codes. */
export function addCodes(lines: Row[], material: Material, field: string, books: Books) {
  const records = books.referred(material, lines, field)
  // The other captions are kept.
  for (const line of lines) line.qzCaption = {...line.qzCaption, [field]: titleOf(records.get(line[field]))}
}
