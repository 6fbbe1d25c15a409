import {now} from '../time'
import {type Db, sql} from './db'

/** More than a factory enters until a backup is put back, should the clock be wrong then. */
const idsAhead = 10_000_000
/** More than it enters on average. */
const idsAMinute = 2000
const firstMinute = Date.UTC(2026, 0) / 60_000

/** What a backup's copy of the database gets. */
export const markCopy = () => `update last_id set id = id + ${idsAhead}; pragma application_id = 1`

/**
 * What was printed after a copy was made is still read once it was put back, perhaps not for the first time, nor the same
 * copy: no ticket may then mean another bundle, nor a number of today another bill. So ids go on by the time.
 */
export function takeUpCopy(db: Db) {
  if (!db.get(sql`pragma application_id`)?.application_id) return
  const minute = Math.floor(Date.now() / 60_000) - firstMinute
  const [day, time] = [now().slice(2, 10), now().slice(11, 16)].map(text => text.replace(/\D/g, ''))
  db.exec(`update last_id set id = max(id, ${minute * idsAMinute});
    insert into last_number
      select distinct factoryId, substr(prefix, 1, length(prefix) - 6) || '${day}', 1000 + ${Number(time)} from last_number where true
      on conflict do update set number = excluded.number + number;
    pragma application_id = 0`)
}
