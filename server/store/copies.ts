import {now} from '../time'
import {type Db, sql} from './db'

/** More than a factory enters until a backup is put back. */
const idsAhead = 10_000_000
/** More than it enters in an hour. */
const idsAnHour = 100_000
const year = 365 * 24

const hour = () => Math.floor(Date.now() / 3_600_000)

/** What a backup's copy of the database gets: it says when it was made. */
export const markCopy = () => `update last_id set id = id + ${idsAhead}; pragma application_id = ${hour()}`

/**
 * What was printed after a copy was made is still read once it was put back, perhaps not for the first time: no ticket may
 * then mean another bundle, nor a number of today another bill.
 */
export function takeUpCopy(db: Db) {
  const madeAt = db.get(sql`pragma application_id`)?.application_id
  if (!madeAt) return
  const hours = Math.min(Math.max(hour() - madeAt, 0), year)
  const [day, time] = [now().slice(2, 10), now().slice(11, 16)].map(text => text.replace(/\D/g, ''))
  db.exec(`update last_id set id = id + ${hours * idsAnHour};
    insert into last_number
      select distinct factoryId, substr(prefix, 1, length(prefix) - 6) || '${day}', 1000 + ${Number(time)} from last_number where true
      on conflict do update set number = excluded.number + number;
    pragma application_id = 0`)
}
