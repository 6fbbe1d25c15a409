/** Reads commands. It yields when it needs bytes that haven't arrived. */
export type Reading<T = void> = Generator<void, T, void>

/** As receipts are read. */
export const gb18030 = new TextDecoder('gb18030')

/** Text as the fonts for labels take it: of a sign in four bytes they print the two digits among these. */
export function decode(bytes: Uint8Array) {
  const known: number[] = []
  for (let i = 0; i < bytes.length; i++) {
    const [lead = 0, next = 0] = bytes.subarray(i)
    if (lead < 0x81) known.push(lead)
    else if (next >= 0x40) known.push(lead, bytes[++i] ?? 0)
  }
  return gb18030.decode(Uint8Array.from(known))
}

/** Of a command line, in which each byte is one character. */
export const bytesOf = (line: string) => Buffer.from(line, 'latin1')

/** Of a command line. Nothing is further away than ten metres. */
export function numberOf(text = ''): number {
  const number = Number(text)
  if (!text || Math.abs(number) > 80_000 || Number.isNaN(number)) throw new Error(`数字有误 ${text}`)
  return number
}

/** What a table holds under a name from outside, which may be one that every object has. */
export const lookUp = <Value>(table: Record<string, Value>, name: string): Value | undefined =>
  Object.hasOwn(table, name) ? table[name] : undefined

/** The bytes on their way through a printer. */
export class Input {
  /** No more will come. */
  isOver = false
  private bytes = Buffer.alloc(0)
  private later: Uint8Array[] = []
  private length = 0

  push(bytes: Uint8Array) {
    this.later.push(bytes)
    this.length += bytes.length
  }

  /** Waits until that many bytes are there. Answers whether they came. */
  *has(count: number): Reading<boolean> {
    while (this.length < count && !this.isOver) yield
    // Joined only when they are needed: a large picture comes in many pieces.
    if (this.bytes.length < count) this.bytes = Buffer.concat([this.bytes, ...this.later.splice(0)])
    return this.length >= count
  }

  *take(count: number): Reading<Buffer> {
    const isWhole = yield* this.has(count)
    const taken = this.bytes.subarray(0, count)
    this.bytes = this.bytes.subarray(count)
    this.length -= taken.length
    if (!isWhole) throw new Error('最后一条指令不完整')
    return taken
  }

  *byte(): Reading<number> {
    return (yield* this.take(1))[0] ?? 0
  }

  /** The next byte, left in its place. */
  *peek(): Reading<number> {
    yield* this.has(1)
    return this.bytes[0] ?? 0
  }

  /** Two bytes, the low one first. */
  *word(): Reading<number> {
    return (yield* this.take(2)).readUInt16LE()
  }

  /** Up to this byte, which is taken too but not answered. */
  *until(end: number): Reading<Buffer> {
    let count = 0
    while ((yield* this.has(count + 1)) && this.bytes[count] !== end) count++
    return (yield* this.take(count + 1)).subarray(0, -1)
  }

  *line(): Reading<string> {
    return (yield* this.until(10)).toString('latin1').trimEnd()
  }

  /** The text before the next control character. It stays where it is. */
  *ahead(): Reading<string> {
    let count = 0
    while ((yield* this.has(count + 1)) && (this.bytes[count] ?? 0) >= 32) count++
    return this.bytes.toString('latin1', 0, count)
  }
}
