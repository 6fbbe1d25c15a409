import type {Books} from '../store/books'
import {anyOf, join, type Sql, sql} from '../store/db'
import {rangeOf} from '../store/list'
import type {Sent} from '../store/sent'

/**
 * What was done in the days that a request names (`billTimeGte`, `billTimeLte` for the name `billTime`), by bills of these
 * types: for `planProgress`, `processCells` and others in place of all that was ever done.
 */
export const movesIn = ({who}: Books, sent: Sent, name: string, types: number[]): Sql => {
  const when = [sql`factoryId = ${who.factoryId}`, sql`billType ${anyOf(types)}`, ...rangeOf(sent, name, sql`time`)]
  return sql`(select * from progress_move where ${join(when, ' and ')})`
}
