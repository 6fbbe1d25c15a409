let past = 0

/** Lets what `work` enters happen so many days ago: the example factory has a past. */
export function inThePast<T>(daysAgo: number, work: () => T): T {
  past = daysAgo
  try {
    return work()
  } finally {
    past = 0
  }
}

/** China's time, whatever the machine's: "2027-01-01 09:30:00". Texts of this form sort by time. */
export const now = (daysFromNow = 0) =>
  new Date(Date.now() + (8 + 24 * (daysFromNow - past)) * 3600_000).toISOString().slice(0, 19).replace('T', ' ')

export const today = (daysFromNow = 0) => now(daysFromNow).slice(0, 10)

/** The moment of a bill that names only its day: now for today's, the day's begin for any other. */
export const momentOf = (day: string) => (day === today() ? now() : `${day} 00:00:00`)

/**
 * What is sent as the time of a bill that is entered along with one of that time: its day. Today's is of now, as any bill
 * without one: a moment would be taken for the phone's own.
 */
export const alongWith = (time?: string | null) =>
  time && time.slice(0, 10) !== today() ? time.slice(0, 10) : undefined
