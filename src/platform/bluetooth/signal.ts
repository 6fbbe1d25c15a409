/** Something that happens, and who wants to hear of it. */
export function signal<Args extends unknown[]>() {
  const listeners = new Set<(...args: Args) => void>()
  return {
    on: (heard: (...args: Args) => void) => {
      listeners.add(heard)
      return () => void listeners.delete(heard)
    },
    tell: (...args: Args) => {
      for (const heard of [...listeners]) heard(...args)
    },
  }
}
