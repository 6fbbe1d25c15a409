export const codePauseSeconds = 60

/**
 * Tells each second how long it takes until another code may be asked for; answers how to stop that. It goes by the
 * clock: timers stand still while the user reads the code in another app.
 */
export function countDown(tell: (secondsLeft: number) => void): () => void {
  const end = Date.now() + codePauseSeconds * 1000
  const timer = setInterval(() => {
    const left = Math.max(0, Math.round((end - Date.now()) / 1000))
    if (!left) clearInterval(timer)
    tell(left)
  }, 1000)
  return () => clearInterval(timer)
}
