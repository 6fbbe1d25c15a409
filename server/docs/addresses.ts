import type {Books} from '../store/books'
import type {Row} from '../store/db'
import {Sent} from '../store/sent'

/** Whoever drives must find him, and the phone of whom to call there. The factory's own workshops need neither. */
export function addAddress(table: 'client' | 'provider' | 'processingFactory', bill: Row, id: number, books: Books) {
  const partner = id ? books.referred(table, [{id}], 'id').get(id) : undefined
  if (!partner || (table === 'processingFactory' && 'typeId' in partner && partner.typeId === inHouse)) return
  const [{phone, addressDetail} = {}] = books.answer(table, [partner], new Sent({}))
  Object.assign(bill, {phone, addressDetail})
}

const inHouse = 2
