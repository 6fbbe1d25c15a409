import type {Books} from '../store/books'
import {type Row, sql} from '../store/db'

/**
 * Workers who share their name with another, by id. They are called by the last digits of their phone too: bundles and
 * wages must not go to the wrong one.
 */
export function namesakes({db, who}: Books): Map<number, string> {
  const own = sql`factoryId = ${who.factoryId} and staffType = 2`
  const rows = db.all(sql`select id, name || ' ' || substr(phone, -4) name from staff
    where ${own} and length(phone) >= 4
      and name in (select name from staff where ${own} group by name having count(*) > 1)`)
  return new Map(rows.map(({id, name}) => [id, name]))
}

/** Names them so in these rows, where `field` names a worker; `texts` are those of its fields that hold his name, too. */
export function tellApart(books: Books, rows: Row[], field: string, ...texts: string[]) {
  const names = namesakes(books)
  for (const row of rows) {
    const name = names.get(row[field])
    if (!name) continue
    if (row.qzCaption?.[field]) row.qzCaption[field] = name
    for (const text of texts) row[text] = name
  }
}
