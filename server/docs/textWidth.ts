/** How wide a text is in the font that is meant. */
export type Measure = (text: string) => number

const emoji = /\p{Extended_Pictographic}|\p{Emoji_Modifier}|\p{Regional_Indicator}|\p{Cf}|[\ufe00-\ufe0f\u20e3]/gu

/** In place of those that can't be drawn there would be boxes, or question marks. */
export const withoutEmoji = (text: string, isDrawn: (sign: string) => boolean) =>
  text.replace(emoji, sign => (isDrawn(sign) ? sign : ''))

/** As much of a text as stands on one line. */
export function shortened(text: string, width: number, widthOf: Measure): string {
  if (widthOf(text) <= width) return text
  const signs = [...text]
  while (signs.length && widthOf(`${signs.join('')}…`) > width) signs.pop()
  return `${signs.join('').trimEnd()}…`
}

/** A number with as much of its name behind it as there is room for: a few signs of it say nothing. */
export function withName(title: string, name: string, width: number, widthOf: Measure): string {
  const whole = [title, name].filter(Boolean).join(' ')
  const cut = shortened(whole, width, widthOf)
  return cut === whole || cut.length > title.length + 3 ? cut : shortened(title, width, widthOf)
}

/** What stays on one line: a Chinese sign with the marks behind it, or all up to the next one, such as "20×60mm". */
export const words = /[\u2e80-\uffff][，。、；：！？）》」…,;:!?)]*|[^\s\u2e80-\uffff]+|\s+/gu

/** The lines of a text. Only a word that is wider than the line is broken. */
export function wrapped(text: string, width: number, widthOf: Measure): string[] {
  return text.split(/\r?\n/).flatMap(paragraph => {
    if (widthOf(paragraph) <= width) return [paragraph]
    const lines: string[] = []
    let [line, taken] = ['', 0]
    const begin = () => {
      lines.push(line.trimEnd())
      ;[line, taken] = ['', 0]
    }
    for (const word of paragraph.match(words) ?? []) {
      const pieces = widthOf(word) > width ? [...word] : [word]
      for (const piece of pieces) {
        const wide = widthOf(piece)
        if (line && taken + wide > width) begin()
        if (!line && !piece.trim()) continue
        line += piece
        taken += wide
      }
    }
    return [...lines, line.trimEnd()]
  })
}
