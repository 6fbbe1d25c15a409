/**
 * Ends what nothing has been heard of for so long; a photo on a bad network may take its time. Its steps don't count
 * while an iPhone sleeps, and the system goes on sending.
 */
export function patience(timeout: number, end: () => void) {
  const step = Math.min(timeout, 1000)
  let left = timeout
  const clock = setInterval(() => {
    left -= step
    if (left <= 0) end()
  }, step)
  return {
    renew() {
      left = timeout
    },
    stop: () => clearInterval(clock),
  }
}
