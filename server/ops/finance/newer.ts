import type {Books} from '../../store/books'
import {type Sql, sql} from '../../store/db'
import {Refusal} from '../../store/refusal'
import type {Sent} from '../../store/sent'

/**
 * Whoever enters money names as `seen` the last id that there was when he looked: somebody else may have entered the same
 * of these `entries` since.
 */
export function refuseNewer(sent: Sent, {db}: Books, entries: Sql, message: string) {
  if (sent.has('seen') && db.get(sql`select 1 from ${entries} and id > ${sent.id('seen')} and flag > 0`))
    throw new Refusal(message, 'stale')
}
