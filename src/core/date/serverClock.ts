import dayjs from 'dayjs'

const minute = 60_000
const china = 8 * 60 * minute

/** By how much the server's clock is ahead of this phone's. */
let ahead = 0

/**
 * The `date` of an answer to what was asked then, by this phone's clock. What lies within a minute is only the way that
 * it took; one that took longer, as while the phone slept, says nothing.
 */
export function hearServerTime(date: string | null | undefined, asked: number) {
  const difference = Date.parse(date ?? '') - Date.now()
  if (Number.isNaN(difference) || Math.abs(Date.now() - asked) > minute) return
  ahead = Math.abs(difference) > minute ? difference : 0
}

/** Now, where the factory is: a phone that is wrong or abroad would look for today's bills among yesterday's. */
export const factoryTime = () => dayjs(new Date(Date.now() + ahead + china).toISOString().slice(0, -1))
