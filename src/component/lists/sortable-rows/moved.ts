/** The list with one entry at another place, or nothing where there is no such place. */
export function moved<T>(list: readonly T[], from: number, to: number): T[] | undefined {
  if (to < 0 || to >= list.length) return
  const others = list.filter((_, place) => place !== from)
  return [...others.slice(0, to), list[from] as T, ...others.slice(to)]
}
