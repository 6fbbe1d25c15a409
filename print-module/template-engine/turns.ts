/** Runs what it is given one after another, whatever becomes of those before. */
export function turns() {
  let last: Promise<unknown> = Promise.resolve()
  return <T>(action: () => Promise<T>): Promise<T> => {
    const done = last.then(action)
    last = done.catch(() => {}) // whoever asked for it hears of it
    return done
  }
}

/** Two bills at once would take each other's answers, two labels each other's printer; firmware bears no company. */
export const inPrinterTurn = turns()
