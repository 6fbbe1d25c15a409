export const filterSpaceChar = (text: string) => text.replace(/\s/g, '')

/** 13800000000 is shown as 138 0000 0000. What holds more than digits is shown as it was typed, without blanks. */
export function mobileFormat(text: string) {
  const bare = filterSpaceChar(text)
  if (!/^\d+$/.test(bare)) return bare
  return [bare.slice(0, 3), bare.slice(3, 7), bare.slice(7)].filter(Boolean).join(' ')
}
