import {requireNativeModule} from 'expo'

/** The half minute that an iPhone grants an app that leaves the screen. */
const backgroundTime = requireNativeModule<{begin: () => Promise<void>; end: () => Promise<void>}>('BackgroundTime')

let waiting = 0

/** While something waits, such as a ticket for its printer, the app asks to go on in the background. */
export function after(milliseconds: number, action: () => void): () => void {
  if (!waiting++) backgroundTime.begin()
  let isOver = false
  function finish() {
    if (isOver) return false
    isOver = true
    if (!--waiting) backgroundTime.end()
    return true
  }
  const timer = setTimeout(() => {
    try {
      // What it begins may wait again.
      action()
    } finally {
      finish()
    }
  }, milliseconds)
  return () => {
    if (finish()) clearTimeout(timer)
  }
}
