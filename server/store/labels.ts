import {type Db, sql} from './db'

/**
 * What workers are called wherever they are named. Those who share their name with another have the last digits of their
 * phone with it: bundles and wages must not go to the wrong one. All are set, since another's name may have been the same.
 */
export function labelStaff(db: Db) {
  const isShared = sql`staffType = 2 and length(phone) >= 4 and exists (select 1 from staff other
    where other.factoryId = staff.factoryId and other.name = staff.name and other.staffType = 2 and other.id <> staff.id)`
  const label = sql`iif(${isShared}, name || ' ' || substr(phone, -4), name)`
  db.run(sql`update staff set label = ${label} where label <> ${label}`)
}
