import dayjs from 'dayjs'

const minute = 60_000
const china = 8 * 60

/** By how much the server's clock is ahead of this phone's. */
let ahead = 0

/** The `date` of an answer. What lies within a minute is only the way that it took. */
export function hearServerTime(date?: string | null) {
  const difference = Date.parse(date ?? '') - Date.now()
  if (!Number.isNaN(difference)) ahead = Math.abs(difference) > minute ? difference : 0
}

/** Now, where the factory is: a phone that is wrong or abroad would look for today's bills among yesterday's. */
export const factoryTime = () => dayjs(Date.now() + ahead + (china + new Date().getTimezoneOffset()) * minute)
