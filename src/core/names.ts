/** Names that travel in one text, with commas between them: "平车,锁边" stays one. */
export const joinNames = (names: readonly (string | null | undefined)[]) =>
  names.map(name => (name ?? '').replaceAll(',', '，')).join(',')

/** A style or material as people call it: many have no number. */
export const titleOf = (goods?: {code?: string | null; name?: string | null}, between = ' ') =>
  [goods?.code, goods?.name].filter(Boolean).join(between)

/** Where disabled records are offered too, they say so. */
export const markedName = (name: string | undefined, isDisabled: boolean | undefined) =>
  isDisabled ? `${name}（已停用）` : (name ?? '')
