import {permissionMap} from '@/core/permissionMap'
import type {Right} from '../../request/operation'
import type {Books} from '../../store/books'
import {type Sql, sql} from '../../store/db'

const {finBill, recBill} = permissionMap.workbench.fin

/** What clients owe is seen by a right on 应收; what suppliers and factories are owed by one on 应付. */
export const accountReaders = [finBill, recBill]

/** A condition: `trader` is one whose account the user may see. */
export const isSeen = (trader: Sql, {who}: Books): Sql =>
  sql`iif(${trader} in (select id from client), ${Number(who.may(recBill))}, ${Number(who.may(finBill))})`

/** Who may read what a trader is owed, and how that was adjusted. */
export const readerOf = (traderId: number, {db}: Books): Right =>
  db.get(sql`select 1 from client where id = ${traderId}`) ? recBill : finBill

/** A right on 应付 changes no client's account for who may not see it. */
export const onAccount = (right: Right, traderId: number, books: Books): Right =>
  readerOf(traderId, books) === recBill && !books.who.may(recBill) ? recBill : right
