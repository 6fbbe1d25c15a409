/** The list with one entry at another place, or nothing where there is no such place. */
export const moved = <T>(list: readonly T[], from: number, to: number): T[] | undefined =>
  to >= 0 && to < list.length ? list.toSpliced(from, 1).toSpliced(to, 0, list[from] as T) : undefined
