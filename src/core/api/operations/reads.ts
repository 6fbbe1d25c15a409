const asked = new Set<string>()
const aside = new Set<string>()

const markedIn =
  (keys: Set<string>) =>
  <const Names extends Record<string, string>>(operations: Names): Names => {
    for (const apiKey of Object.values(operations)) keys.add(apiKey)
    return operations
  }

/** Operations that change nothing: what the network has lost of them is asked for again. All that a screen loads by. */
export const reads = markedIn(asked)
/** Those that change nothing that a screen shows: printing, logs, signing in. */
export const unseen = markedIn(aside)

export const onlyReads = (apiKey: string) => asked.has(apiKey)
export const isUnseen = (apiKey: string) => aside.has(apiKey)
