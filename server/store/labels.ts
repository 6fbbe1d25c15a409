import {type Db, sql} from './db'

/**
 * What workers are called wherever they are named. Those who share their name with another have the last digits of their
 * phone with it, as many as tell them apart: bundles and wages must not go to the wrong one. All are set, since another's
 * name may have been the same.
 */
export function labelStaff(db: Db) {
  const others = sql`select 1 from staff other
    where other.factoryId = staff.factoryId and other.name = staff.name and other.staffType = 2 and other.id <> staff.id`
  const digits = sql`(select min(value) from json_each('[4, 6, 8, 11]')
    where not exists (${others} and substr(other.phone, -value) = substr(staff.phone, -value)))`
  const isShared = sql`staffType = 2 and length(phone) >= 4 and exists (${others})`
  const label = sql`iif(${isShared}, name || ' ' || substr(phone, -ifnull(${digits}, 4)), name)`
  db.run(sql`update staff set label = ${label} where label <> ${label}`)
}
