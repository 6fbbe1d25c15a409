/** Names that travel in one text, with commas between them: "平车,锁边" stays one. */
export const joinNames = (names: readonly (string | null | undefined)[]) =>
  names.map(name => (name ?? '').replaceAll(',', '，')).join(',')
